#include "client/base/types/Times.h"

#include "client/base/types/gString.h"

std::string g_Func::SpanText(std::initializer_list<std::pair<int, int>> parts) {
    std::string text;
    for (const auto& [count, unit] : parts)
        if (count > 0) text += std::to_string(count) + gString::STR(unit);
    return text;
}

std::string g_Func::GetTrainRemainTimeMsg(int minutes) {
    return SpanText({{minutes / 1440, 72194}, {minutes / 60 % 24, 72264}, {minutes % 60, 72263}});
}

std::string g_Func::HoursAndMinutes(int minutes, int hoursText, int minutesText) {
    return SpanText({{minutes / 60, hoursText}}) + std::to_string(minutes % 60) + gString::STR(minutesText);
}
