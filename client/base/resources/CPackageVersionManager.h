#pragma once
// The versions of the server's bundles: one that is held in the version of the list isn't fetched again.
#include <string_view>
#include <unordered_map>

#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"

class CPackageVersionManager final : public CBaseBeforeGameStartDownloadObj {
public:
    std::string MyDownloadFileName() const override { return "PackagesVersion.txt"; }
    E_TextKind DataUseKind() const override { return E_TextKind::PackageVer; }
    bool DoLoadFromDownload(const COneDownloadRec& record) override;

    // By the file's name, whatever the folder. 1 when it isn't listed.
    int GetPackageVersion(std::string_view name) const { return Find(name).value_or(Package()).version; }
    // CRC-32 of the file's bytes; 0 when none is listed.
    uint32_t GetPackageCRC(std::string_view name) const { return Find(name).value_or(Package()).checksum; }
    // No list has come yet, or one that has all that there is, and not this one. What the disk has of it may
    // come from somebody else.
    bool Lacks(std::string_view name) const { return m_changes == 0 || (Find("*") && !Find(name)); }
    int Changes() const { return m_changes; }  // how often another list has come

private:
    struct Package {
        int version = 1;
        uint32_t checksum = 0;
        bool operator==(const Package&) const = default;
    };
    std::optional<Package> Find(std::string_view name) const;

    std::unordered_map<std::string, Package> m_packages;
    int m_changes = 0;
};
