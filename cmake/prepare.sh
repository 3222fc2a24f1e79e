# Sourced by play, test and cmake/fuzz: installs the Debian packages that are missing, and builds a preset.
set -euo pipefail
cd "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")/.."

# The servers on this machine are no business of a proxy.
export no_proxy=127.0.0.1,127.0.0.2,localhost${no_proxy:+,$no_proxy}

install_missing() {  # those of a list
  local missing=()
  local package
  while read -r package; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done < "${1:-cmake/packages.txt}"
  [ ${#missing[@]} -eq 0 ] && return
  echo "Installing ${#missing[@]} Debian packages: ${missing[*]}"
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  "${root[@]}" apt-get update -qq
  # Nobody sees what a package asks.
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends \
    -o Dpkg::Options::=--force-confold "${missing[@]}" > /dev/null
}

play_tours() {  # preset, folder for the pictures, scripts…; side by side
  printf '%s\0' "${@:3}" | xargs -0 -P "$(nproc)" -I{} cmake/take-core "build/$1/tour" "build/$1/world" {} "$2"
}

build() (  # preset, targets…
  preset=$1
  shift
  mkdir -p "build/$preset"
  exec 9< "build/$preset"  # ninja doesn't notice another one at work in its folder, such as that of ./play while ./test builds
  flock -n 9 || { echo "Another build in build/$preset goes first"; flock 9; }
  [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" > "/tmp/configure-$preset.$$" || { cat "/tmp/configure-$preset.$$"; exit 1; }
  rm -f "/tmp/configure-$preset.$$"
  cmake --build "build/$preset" ${@:+--target "$@"}
)
