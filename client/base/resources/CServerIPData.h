#pragma once
// The databases that one can play on, each with its game servers. A list ships with the client; the server's
// own one comes before the login.
#include <string>
#include <string_view>
#include <vector>

#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"

struct GSInfo {
    std::string Name, IPAddr;
};

struct COneDBInfo {
    int ShowIdx = 0;  // a later database with the same one takes its place; below 0 it is only listed
    int DBNo = 0;
    std::string DBName;
    std::vector<GSInfo> GSIpList;

    bool AddGSIp(std::string_view name, std::string_view address);  // false without an address, or a new one
    std::string GetOneRandomGSIp() const;                           // empty when there is none
};

// What is answered as a pointer holds until a list is read anew.
class CServerIPData final : public CBaseBeforeGameStartDownloadObj {
public:
    using List = std::vector<COneDBInfo>;

    std::string MyDownloadFileName() const override { return "SERVER.INI.txt"; }
    E_TextKind DataUseKind() const override { return E_TextKind::ServerIp; }
    bool DoLoadFromDownload(const COneDownloadRec& record) override;

    // The client is newer than the server knows: it is tried out, with databases of its own.
    bool IsForReveiwer() const { return m_forReviewer; }
    const List& CurrentDBInfoList() const;
    std::vector<const COneDBInfo*> CanSelectDBs() const;  // of these, what the player chooses from
    const COneDBInfo* FindOneByDBNo(int number) const;
    const COneDBInfo* GetLastCanSelect() const;  // the one with the greatest number
    const COneDBInfo* GetReviewerDB() const;

private:
    void OnCreate() override;
    void RevServerIPList(std::string_view text, List& list);
    const List& Known() const;

    List m_tLocalDBList, m_tDnlDBList, m_tReviewDBList;
    bool m_forReviewer = false;
};
