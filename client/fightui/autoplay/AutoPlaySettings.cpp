#include "client/fightui/autoplay/AutoPlaySettings.h"

#include <algorithm>
#include <type_traits>

#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "engine/core/Text.h"

namespace {

constexpr std::string_view C_SaveSplit = ",";

// The two directions of Layout.
struct Writer {
    std::string text;

    template <class T>
    void Field(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            text += value ? "True" : "False";
        else
            text += std::to_string(static_cast<int>(value));
        text += C_SaveSplit;
    }
    void Last(uint16_t value) { Field(value); }
};

struct Reader {
    std::string_view text;

    // A field without its comma was cut off: half of an item's number is that of another item.
    template <class T>
    void Field(T& value) {
        if (text.find(C_SaveSplit) != text.npos)
            Last(value);
        else
            text = {};
    }

    template <class T>
    void Last(T& value) {
        const std::string_view field = g_Func::CutStrBeforeKey(text, C_SaveSplit);
        if constexpr (std::is_same_v<T, bool>) {
            const std::string word = Lower(Trim(field));
            if (word == "true" || word == "false") value = word == "true";
        } else if (const auto number =
                       ParseNumber<std::conditional_t<std::is_enum_v<T>, uint8_t, T>>(field)) {
            value = static_cast<T>(*number);
        }
    }
};

template <class Text, class... T>
void Fields(Text& text, T&... values) {
    const auto one = [&](auto& value) {
        if constexpr (requires { value.EIDKind; })
            Fields(text, value.EIDKind, value.ID, value.EToWho);
        else
            text.Field(value);
    };
    (one(values), ...);
}

// The older layout has fewer switches and rule sets.
template <class Text, class Settings>
void Layout(Text& text, Settings& all, bool older) {
    using enum E_AutoFlags;
    for (int flag = 1; flag <= static_cast<int>(older ? Relogin : Max); ++flag)
        Fields(text, all.m_bBaseAutoFlag[flag]);
    Fields(text, all.m_iEatGridStart, all.m_iEatGridEnd);
    for (int kind = 1; kind <= 4; ++kind) Fields(text, all.m_byCheckPercentAry[kind]);
    Fields(text, all.m_bBaseAutoFlag[static_cast<int>(NoneFoodLeave)], all.m_iPlayerDieLimit,
           all.m_iFNpcDieLimit);
    for (int kind = 1; kind <= (older ? 2 : 4); ++kind) {
        auto& set = all.m_AdvSettingInfoList[kind];
        Fields(text, set.UseAssignSkill, set.IDList_Order[0], set.IDList_Order[1]);
        Fields(text, set.UseOnRound, set.IDList_Round[0], set.IDList_Round[1], set.IDList_Round[2]);
        Fields(text, set.UseOnWhenHPSP, set.ESideType_LessThanHP, set.HPValue, set.ID_LessThanHP);
        Fields(text, set.ESideType_LessThanSP, set.SPValue, set.ID_LessThanSP);
        Fields(text, set.UseOnWhenHPSP_Enemy, set.ECompareKind_HP_Enemy, set.HPValue_Enemy,
               set.ID_LessThanHP_Enemy);
        Fields(text, set.UseOnDie, set.ID_OnDie);
    }
    for (auto& item : all.m_RepairTools) Fields(text, item);
    for (auto& item : all.m_ThrowIDList) Fields(text, item);
    for (auto& item : all.m_DisposeIDList)
        &item == &all.m_DisposeIDList.back() ? text.Last(item) : text.Field(item);
}

}  // namespace

std::string AutoPlaySettings::CombineAllToSaveStr() const {
    Writer writer;
    writer.Field(C_SaveVer);
    Layout(writer, *this, /*older=*/false);
    return std::move(writer.text);
}

// A later version is taken to have added its fields at the end.
AutoPlaySettings AutoPlaySettings::ReadFromSave(std::string_view text) {
    AutoPlaySettings all;
    Reader reader{text};
    int FCurrSaveVer = 0;
    reader.Field(FCurrSaveVer);
    Layout(reader, all, /*older=*/FCurrSaveVer < C_SaveVer);

    all.m_iEatGridStart = std::clamp<uint8_t>(all.m_iEatGridStart, 1, kLastSlot);
    if (all.m_iEatGridEnd < 1 || all.m_iEatGridEnd > kLastSlot) all.m_iEatGridEnd = kLastSlot;
    for (rAdvSettingInfo& set : all.m_AdvSettingInfoList)
        for (E_SideType* side : {&set.ESideType_LessThanHP, &set.ESideType_LessThanSP})
            if (*side == E_SideType{}) *side = E_SideType::My;
    return all;
}
