/*
 * Builds texts for spans of time from counts and the numbers of their unit texts, which
 * gString::STR supplies.
 */
#include "client/base/types/Times.h"

#include "client/base/types/gString.h"

std::string g_Func::SpanText(std::initializer_list<std::pair<int, int>> parts) {
    std::string text;
    for (const auto& [count, unit] : parts)
        if (count > 0) text += std::to_string(count) + gString::STR(unit);
    return text;
}

std::string g_Func::GetTrainRemainTimeMsg(int minutes) {
    constexpr int kDays = 72194, kHours = 72264, kMinutes = 72263;
    // 1500 minutes give 1 day and 1 hour, without minutes; 0 gives an empty text.
    return SpanText({{minutes / 1440, kDays}, {minutes / 60 % 24, kHours}, {minutes % 60, kMinutes}});
}

std::string g_Func::HoursAndMinutes(int minutes, int hoursText, int minutesText) {
    // The minutes bypass SpanText so that a zero is still shown. Hours don't turn into days: 1500
    // gives 25 hours and 0 minutes.
    return SpanText({{minutes / 60, hoursText}}) + std::to_string(minutes % 60) + gString::STR(minutesText);
}
