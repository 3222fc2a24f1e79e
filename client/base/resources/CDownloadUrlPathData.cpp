/*
 * Turns lines of an area and an address into maps from area to address, and looks addresses up in
 * them. The text that ships fills one map when the object is created, a downloaded text fills the
 * other, and both go through DataStringProcess. A lookup asks the downloaded map first and falls
 * back to the shipped one area by area. ShippedPath reads the shipped text again and needs no
 * object.
 */
#include "client/base/resources/CDownloadUrlPathData.h"

#include <strings.h>

#include "client/base/types/TextParts.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/resource/Resources.h"

namespace {

constexpr const char* C_DEFAULT_LOAD_PATH = "Data/DownloadUrlPath";
constexpr int kMaxLines = 100;

// Upper and lower case are the same here: "hk" gives HK. An unknown or empty name gives None,
// which makes the reader skip the line.
E_UrlPathAreaType AreaNameToType(std::string_view name) {
    constexpr std::pair<const char*, E_UrlPathAreaType> kAreas[] = {{"HK", E_UrlPathAreaType::HK},
                                                                    {"outHK", E_UrlPathAreaType::outHK},
                                                                    {"DEVELOP", E_UrlPathAreaType::DEVELOP}};
    for (const auto& [known, area] : kAreas)
        if (strcasecmp(std::string(name).c_str(), known) == 0) return area;
    return E_UrlPathAreaType::None;
}

}  // namespace

void CDownloadUrlPathData::OnCreate() {
    if (const auto text = Resources::Text(C_DEFAULT_LOAD_PATH))
        DataStringProcess(FirstLines(*text, kMaxLines), m_tLocalAreaDownloadMap);
    else
        Log::Warning(C_DEFAULT_LOAD_PATH, "is missing");
}

// Lines like "HK::http://127.0.0.1:8080/".
void CDownloadUrlPathData::DataStringProcess(std::string_view text, Addresses& into) {
    while (!text.empty()) {
        std::string_view address = Trim(NextLine(text));
        // Only a line that begins with "//" is a remark; the slashes inside a web address must not
        // count.
        if (address.starts_with("//")) continue;
        const auto area = AreaNameToType(g_Func::CutStrBeforeKey(address, "::"));
        address = Trim(address);
        if (area == E_UrlPathAreaType::None || address.empty()) continue;
        // The lower-case copy serves the test alone. The address is stored as written, and a later
        // line for the same area replaces it.
        const std::string small = Lower(address);
        if (small.starts_with("http://") || small.starts_with("https://"))
            into[area] = address;
        else
            Log::Error(C_DEFAULT_LOAD_PATH, "\"{}\" is no web address", address);
    }
}

// Adds to what earlier downloads brought: an area that the new text doesn't name keeps its
// address.
bool CDownloadUrlPathData::DoLoadFromDownload(const COneDownloadRec& record) {
    DataStringProcess(FirstLines(record.PureText(), kMaxLines), mAreaDownloadPathMap);
    return true;  // without a readable line, the list that ships still holds
}

std::string CDownloadUrlPathData::GetDownloadUrlPath(E_UrlPathAreaType area) const {
    for (const auto* addresses : {&mAreaDownloadPathMap, &m_tLocalAreaDownloadMap})
        if (const auto found = addresses->find(area); found != addresses->end()) return found->second;
    return {};
}

std::string CDownloadUrlPathData::ShippedPath(E_UrlPathAreaType area) {
    Addresses addresses;
    DataStringProcess(Resources::Text(C_DEFAULT_LOAD_PATH).value_or(""), addresses);
    // An area without a line gets an empty string from the map.
    return addresses[area];
}
