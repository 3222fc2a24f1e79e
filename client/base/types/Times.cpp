#include "client/base/types/Times.h"

#include "client/base/types/gString.h"

std::string g_Func::GetTrainRemainTimeMsg(int minutes) {
    const struct {
        int count, unit;
    } parts[] = {{minutes / 1440, 72194}, {minutes / 60 % 24, 72264}, {minutes % 60, 72263}};
    std::string text;
    for (const auto& [count, unit] : parts)
        if (count > 0) text += std::to_string(count) + gString::STR(unit);
    return text;
}
