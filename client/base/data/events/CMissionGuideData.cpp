/*
 * Parses the guide tables into groups of conditions and results under a serial number. ReadLine
 * handles one line at a time: a heading selects the record through m_cTempReadOne, and a later
 * line becomes one group of it, whose parts go to ReadCondition or ReadResult. The helpers report
 * bad text as std::invalid_argument, which ReadLine turns into BadLine with the keyword in front.
 * DoValueCheck applies the numeric tests that ReadTest has stored.
 */
#include "client/base/data/events/CMissionGuideData.h"

#include <fmt/format.h>

#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gDataConst.h"

using namespace gDataConst;
using g_Func::OutKeyInStr;

namespace {

using Pieces = std::vector<std::string_view>;

// Without the empty ones.
Pieces PiecesOf(std::string_view text, std::string_view separator) {
    Pieces pieces;
    while (!text.empty())
        if (const auto piece = g_Func::CutStrBeforeKey(text, separator); !piece.empty())
            pieces.push_back(piece);
    return pieces;
}

[[noreturn]] void Fail(std::string_view text, std::string_view why) {
    throw std::invalid_argument(fmt::format("{}{}", text, why));
}

int Whole(std::string_view piece, std::string_view text, std::string_view otherwise) {
    piece = Trim(piece);
    // The plus sign is taken off before parsing, so +5 reads as 5.
    if (piece.starts_with('+')) piece.remove_prefix(1);
    const auto number = ParseNumber<int>(piece);
    if (!number) Fail(text, otherwise);
    return *number;
}

int IdOf(const Pieces& words, std::string_view text) {
    return Whole(words.empty() ? "" : words[0], text, "目標ID不存在關鍵字之後!");
}

// The index of the key plus one is the comparison type, as 0 means no test. A range is split from
// the whole text instead, and its bounds may come in either order: 20~10 is stored as 10 to 20.
RIntValueJudge ReadTest(std::string_view text) {
    std::string_view rest = text;
    const int opr = OutKeyInStr(rest, C_KeyWords_Opr);
    if (opr < 0) Fail(text, " 找不到比較數值的關鍵字");
    const auto type = static_cast<E_ValueCompareType>(opr + 1);
    if (type != E_ValueCompareType::InRange)
        return {type, Whole(rest, text, fmt::format(" : {}後的數值輸入錯誤!", C_KeyWords_Opr[opr]))};
    const Pieces bounds = PiecesOf(text, "~");
    if (bounds.size() < 2) Fail(text, "取輸入的檢查範圍發生錯誤!");
    const int first = Whole(bounds[0], text, "取輸入的檢查範圍最小值發生錯誤!");
    const int second = Whole(bounds[1], text, "取輸入的檢查範圍最大s值發生錯誤!");
    return {type, std::min(first, second), std::max(first, second)};
}

RGuideCondition ReadCondition(E_GuideConditionType type, std::string_view text) {
    using enum E_GuideConditionType;
    if (type == Lv || type == Gold || type == Money) return {type, 0, ReadTest(text)};
    const Pieces words = PiecesOf(text, " ");
    // The first word has to be the ID; subspan(1) below relies on IdOf to throw when there are no
    // words.
    RGuideCondition condition{type, IdOf(words, text)};
    for (std::string_view word : std::span(words).subspan(1)) {
        const int key = type == Mark   ? OutKeyInStr(word, C_KeyWords_Cond_MarkSub)
                        : type == Item ? OutKeyInStr(word, C_KeyWords_Cond_ItemSub)
                                       : -1;
        if (key == 0) condition.Test = ReadTest(word);
        if (key == 1) condition.MissionFinished = word == "1";
    }
    return condition;
}

RGuideResult ReadResult(E_GuideResultType type, std::string_view text) {
    using enum E_GuideResultType;
    // Split at commas, 12,300,450 becomes target 12 at (300, 450).
    const Pieces pieces = PiecesOf(text, type == GuidePoint ? "," : " ");
    switch (type) {
        case MarkDesc:
            return {type, IdOf(pieces, text)};
        case GuidePoint:
            if (pieces.size() < 3) Fail(text, "導航目的地不完整!");
            return {type,
                    IdOf(pieces, text),
                    {Whole(pieces[1], text, "導航座標X軸輸入錯誤"),
                     Whole(pieces[2], text, "導航座標Y軸輸入錯誤")}};
        case AskChangePet:
            if (pieces.size() < 2) Fail(text, "詢問置換NPC說明不完整!");
            return {type, IdOf(pieces, text), {}, std::string(pieces.back())};
        default:
            if (text.empty()) text = type == ShowOnUI ? C_DefaultGuideTitle : C_DefaultGuideDesc;
            return {type, 0, {}, std::string(text)};
    }
}

}  // namespace

// Works out each comparison and then picks one by type. The type is tested before it indexes the
// array, so one from Max on fails the check. A range includes both ends: 10 to 20 accepts 10 and
// 20.
bool RIntValueJudge::DoValueCheck(int64_t value) const {
    // By E_ValueCompareType.
    const bool holds[] = {true,
                          value != m_iMin,
                          value >= m_iMin,
                          value <= m_iMin,
                          value >= m_iMin && value <= m_iMax,
                          value == m_iMin,
                          value > m_iMin,
                          value < m_iMin};
    return m_eCompType < E_ValueCompareType::Max && holds[static_cast<size_t>(m_eCompType)];
}

void CMissionGuideData::ReadLine(std::string_view line) {
    if (OutKeyInStr(line, {&C_KeyWord_SetID, 1}) == 0) {
        const uint16_t serial = ParseNumber<uint16_t>(line).value_or(0);
        // A serial seen before gets its old record back, and its groups are cleared below, so a
        // later section replaces an earlier one. A bad number leaves the pointer null, and then
        // lines are skipped up to the next good heading.
        m_cTempReadOne = serial ? &m_dictCurrData.try_emplace(serial).first->second : nullptr;
        if (!m_cTempReadOne) throw BadLine(fmt::format("流水號 {} 號碼錯誤", line));
        m_cTempReadOne->groups.clear();
        return;
    }
    if (!m_cTempReadOne) return;
    COneGuideData::Group& group = m_cTempReadOne->groups.emplace_back();
    for (std::string_view part : PiecesOf(line, C_InfoSplitKey)) {
        // A condition key has priority over a result key; a part with neither is passed over.
        const int condition = OutKeyInStr(part, C_KeyWords_Cond_Main);
        const int result = condition < 0 ? OutKeyInStr(part, C_KeyWords_Resu) : -1;
        try {
            if (condition >= 0)
                group.conditions.push_back(ReadCondition(E_GuideConditionType(condition + 1), part));
            if (result >= 0) group.results.push_back(ReadResult(E_GuideResultType(result + 1), part));
        } catch (const std::invalid_argument& error) {
            throw BadLine(condition >= 0
                              ? fmt::format("新增條件 {} {}", C_KeyWords_Cond_Main[condition], error.what())
                              : fmt::format("新增效果 {} {}", C_KeyWords_Resu[result], error.what()));
        }
    }
}
