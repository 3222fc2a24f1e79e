#!/usr/bin/env bash
# Writes Big5.inc: the characters of Big5 as the C library converts them, a row for each first byte from A1 on and
# a blank where there is none. Codes that it leaves to private use get what Taiwanese systems show for them.
set -euo pipefail
export LC_ALL=C
cd "$(dirname "$0")"

pairs() {
    awk 'BEGIN {
        for (first = 161; first < 250; first++)
            for (second = 64; second < 255; second++)
                if (second < 127 || second > 160) printf "%c%c\n", first, second
    }'
}

paste <(pairs | iconv -c -f BIG5 -t UTF-8) <(pairs | iconv -c -f BIG5-HKSCS -t UTF-8) | awk -F '\t' '{
    private = $1 ~ /^(\356|\357[\200-\243])/
    character = private ? $2 : $1
    row = row (character ~ /^([\302-\337].|[\340-\357]..)$/ ? character : " ")
    if (NR % 157 == 0) { print "u\"" row "\","; row = "" }
}' > Big5.inc
