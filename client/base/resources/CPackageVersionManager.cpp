/*
 * Reads the list of bundle versions into a new map, which replaces the former one only when the
 * text is accepted. Lookups reduce a path to the bare bundle name first, so callers may pass a
 * folder and the tail.
 */
#include "client/base/resources/CPackageVersionManager.h"

#include "client/base/resources/CDownloadManager.h"
#include "client/base/types/Numbers.h"

constexpr int C_MaxFileLine = 40000;

// Lines like "Atlas_Role_1;5//123456": name, version and, when there is one, checksum.
bool CPackageVersionManager::DoLoadFromDownload(const COneDownloadRec& record) {
    decltype(m_packages) packages;
    bool strange = false;
    std::string_view text = FirstLines(record.PureText(), C_MaxFileLine);
    while (!text.empty()) {
        std::string_view line = NextLine(text);
        const std::string_view checksum = g_Func::CutStrAfterKey(line, "//");
        if (Trim(line).empty()) continue;
        const std::string_view name = Trim(g_Func::CutStrBeforeKey(line, ";"));
        const auto version = ParseNumber<int>(line);
        // Of two lines with the same name the later one holds. An unreadable checksum becomes 0,
        // the value for none.
        if (!name.empty() && version)
            packages[std::string(name)] = {*version, ParseNumber<uint32_t>(checksum).value_or(0)};
        else
            strange = true;
    }
    // One good line is enough to accept the text. An empty text passes, too, and empties the list.
    if (packages.empty() && strange) return false;  // a page of something else
    // The first list counts even when it is empty, so 0 means that none has come. The comparison
    // needs the old map, hence before the move.
    m_changes += m_changes == 0 || packages != m_packages;
    m_packages = std::move(packages);
    return true;
}

std::optional<CPackageVersionManager::Package> CPackageVersionManager::Find(std::string_view name) const {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name stays.
    // "Form/Atlas_Role_1.bundle" becomes "Atlas_Role_1".
    name = name.substr(name.rfind('/') + 1);
    if (name.ends_with(CDownloadManager::C_Default_BundleDownNameTail))
        name.remove_suffix(CDownloadManager::C_Default_BundleDownNameTail.size());
    const auto found = m_packages.find(std::string(name));
    if (found == m_packages.end()) return std::nullopt;
    return found->second;
}
