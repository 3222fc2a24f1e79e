/*
 * Reads one title from each line, its fields parted by commas, into a map by number. Questions go
 * through Find, which gives an empty title for an unknown number, so a caller needs no check
 * beforehand.
 */
#include "client/base/data/CPlayerTitleData.h"

#include "engine/core/Log.h"

std::string CPlayerTitleData::GetTitle(uint8_t index, bool useColor) const {
    const COnePlayerTitleData& title = Find(index);
    if (useColor) return title.TitleType == E_PlayetTitleType::Text ? title.Title : std::string();
    // "[x]Hero" gives "Hero"; a title without a bracket gives an empty text, not the whole one.
    const size_t mark = title.Title.find(']');
    return mark == std::string::npos ? std::string() : title.Title.substr(mark + 1);
}

const CPlayerTitleData::COnePlayerTitleData& CPlayerTitleData::Find(uint8_t index) const {
    static const COnePlayerTitleData kNone;
    const auto found = m_titles.find(index);
    return found == m_titles.end() ? kNone : found->second;
}

void CPlayerTitleData::ReadLine(std::string_view line) {
    const Fields fields = Split(line, ',');
    const auto index = Number<uint8_t>(fields, 0);
    // The first line with a number wins.
    if (m_titles.contains(index)) return Log::Warning(DataFileName(), "PlayerTitle ID 重複:{}", index);
    const std::string_view type = fields.size() > 1 ? fields[1] : std::string_view();
    COnePlayerTitleData title;
    title.TitleType = type == "text"  ? E_PlayetTitleType::Text
                      : type == "pic" ? E_PlayetTitleType::Pic
                      : type == "ani" ? E_PlayetTitleType::Ani
                                      : E_PlayetTitleType::None;
    // An animation also needs fields 3 and 4. This must be known before fields[2] is touched.
    if (fields.size() < (title.TitleType == E_PlayetTitleType::Ani ? 5u : 3u))
        throw BadLine("a field is missing");
    title.Title = fields[2];
    if (title.TitleType == E_PlayetTitleType::Ani) {
        title.AtlasName = fields[3];
        title.FramRate = Number<int>(fields, 4);
    }
    m_titles[index] = std::move(title);
}
