/*
 * Gives the current time as a count of days in a double, and turns such counts into text by a
 * pattern. A clock set by UseClock is kept here for the whole program and answers for both Now and
 * Steady until an empty one replaces it. Text works from whole seconds, so the date and the time
 * of day come from the same rounded number.
 */
#include "client/base/types/OleDate.h"

#include <chrono>
#include <cmath>
#include <ctime>

#include "client/base/types/Format.h"

namespace {

using namespace std::chrono;
constexpr sys_days kFirstDay = year(1899) / 12 / 30;

std::function<double()> g_clock;

}  // namespace

void OleDate::UseClock(std::function<double()> now) { g_clock = std::move(now); }

double OleDate::Now() {
    if (g_clock) return g_clock();
    const auto now = system_clock::now();
    const std::time_t seconds = system_clock::to_time_t(now);
    std::tm local{};
    localtime_r(&seconds, &local);
    const auto milliseconds = duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count();
    // sys_days() is 1 January 1970, so the first term is 25569 days. The offset from UTC, such as
    // 28800 seconds for UTC+8, is added before the division and makes the time local.
    return duration<double, days::period>(sys_days() - kFirstDay).count() +
           (static_cast<double>(milliseconds) / 1000 + static_cast<double>(local.tm_gmtoff)) / 86400;
}

double OleDate::Steady() {
    if (g_clock) return g_clock();
    timespec since{};
    // CLOCK_BOOTTIME also runs while the machine sleeps, which CLOCK_MONOTONIC does not on Linux.
    clock_gettime(CLOCK_BOOTTIME, &since);
    return (static_cast<double>(since.tv_sec) + static_cast<double>(since.tv_nsec) / 1e9) / 86400;
}

bool OleDate::IsValid(double time) {
    constexpr double kLastDay = 2958466;  // 1 January 10000
    // NaN fails both comparisons and so is not valid.
    return time >= 0 && time < kLastDay;
}

std::string OleDate::Text(double time, std::string_view pattern) {
    if (!IsValid(time)) time = 0;
    // Rounding comes before the split so that it can carry into the day: 0.999999 is 86399.91
    // seconds, becomes 86400 and reads as 00:00:00 of day 1, not as a 60th second.
    const auto seconds = std::chrono::seconds(std::llround(time * 86400));
    const auto day = floor<days>(seconds);
    const year_month_day date(kFirstDay + day);
    const hh_mm_ss clock(seconds - day);

    std::string text;
    while (!pattern.empty()) {
        const char kind = pattern[0];
        // A run of one character is one field. At the end of the pattern the search gives npos,
        // which min turns into the length that is left.
        const size_t length = std::min(pattern.find_first_not_of(kind), pattern.size());
        const auto number = [&]() -> long {
            switch (kind) {
                case 'y':
                    return int(date.year());
                case 'M':
                    return unsigned(date.month());
                case 'd':
                    return unsigned(date.day());
                case 'H':
                    return clock.hours().count();
                case 'm':
                    return clock.minutes().count();
                case 's':
                    return clock.seconds().count();
            }
            return -1;
        }();
        // -1 marks a run that is no field and is copied as it stands. Otherwise the run's length
        // sets the number of zeros in the format, as "00" for "MM".
        text += number < 0 ? std::string(pattern.substr(0, length))
                           : FormatNumber(number, std::string(length, '0'));
        pattern.remove_prefix(length);
    }
    return text;
}
