#pragma once
// The addresses of the download servers by area. A list ships with the client; the server's own list goes
// before it once it has come.
#include <map>

#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"

enum class E_UrlPathAreaType { None, HK, outHK, DEVELOP };

class CDownloadUrlPathData final : public CBaseBeforeGameStartDownloadObj {
public:
    std::string MyDownloadFileName() const override { return "DownloadUrlPath.txt"; }
    E_TextKind DataUseKind() const override { return E_TextKind::DownloadUrlPath; }
    bool DoLoadFromDownload(const COneDownloadRec& record) override;

    // Both are empty when no list has it.
    std::string GetDownloadUrlPath(E_UrlPathAreaType area) const;
    static std::string ShippedPath(E_UrlPathAreaType area);

private:
    using Addresses = std::map<E_UrlPathAreaType, std::string>;
    static void DataStringProcess(std::string_view text, Addresses& into);
    void OnCreate() override;

    Addresses m_tLocalAreaDownloadMap, mAreaDownloadPathMap;
};
