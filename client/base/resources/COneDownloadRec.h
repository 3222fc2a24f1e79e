#pragma once
// One file on its way from the download server, or waiting for its turn. What handles a finished download
// gets it, and takes the text or the bundle along: the record ends with the call.
#include <algorithm>
#include <string>
#include <vector>

#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/CBaseClientObj.h"
#include "engine/web/WebRequest.h"

struct rOneDownloadInfo {
    std::string strFileName;  // as the caller says it; the key of the download everywhere
    std::string strDirName;   // the folder below the download address: "Form/"
    E_DownloadType eType = E_DownloadType::None;
    int iUseKind = 0;
    bool bIsFullPath = false;  // the name is a whole address
    bool bDownInCache = true;  // else it comes from the server each time, and isn't kept
};

class COneDownloadRec final : public CBaseClientObj {
public:
    explicit COneDownloadRec(rOneDownloadInfo info);

    const std::string& DownloadFileName() const { return m_info.strFileName; }
    E_DownloadType DataType() const { return m_info.eType; }
    int UseKind() const { return m_info.iUseKind; }
    template <class E>
    E UseKindAs() const {
        return static_cast<E>(m_info.iUseKind);
    }
    bool DownToCache() const { return m_info.bDownInCache; }
    bool IsText() const { return m_info.eType == E_DownloadType::PureTextFile; }
    bool IsPreloaded() const;                             // only the server's lists want it, before the login
    bool IsOfAllFiles() const { return m_isOfAllFiles; }  // fetched ahead of time, perhaps for others as well
    // Who starts first. The player waits for the next map, a form or a film, and looks at himself and at who
    // is in that form. What is kept on the disk needs no line. The ground and what a crowd wears take minutes
    // on a slow one. Nobody sees what is fetched ahead of time, nor the pictures of the last scene.
    enum class Turn { Awaited, Kept, LookedAt, Usual, Bulk, Unseen };
    void ComeBy(Turn turn) { m_turn = std::min(m_turn, turn); }

    E_DownloadStatus DownloadStatus() const { return m_status; }
    float DownloadProgress() const { return m_request ? m_request->Progress() : 0; }
    const std::string& Error() const { return m_error; }    // why it hasn't arrived
    bool IsNotFound() const { return m_isNotFound; }        // the server has no such file
    const std::string& PureText() const { return m_text; }  // of a text file that has arrived
    BundlePtr TakeBundle() const { return m_bundle; }       // of anything else that has arrived
    // After an error: the line or the server has failed, and not the file.
    bool MayComeLater() const {
        return m_request && (m_request->Status() == 0 || m_request->Status() >= 500);
    }

private:
    friend class CDownloadManager;
    void Start(WebRequestPtr request);
    void DoUpdateDownloadStatus();
    void LogAnswer() const;
    void AlsoFor(E_DownloadType type, int useKind);

    rOneDownloadInfo m_info;
    std::vector<int> m_uses;  // all that it was asked for
    WebRequestPtr m_request;  // the last one
    E_DownloadStatus m_status = E_DownloadStatus::NotStart;
    std::string m_error, m_text;
    BundlePtr m_bundle;
    bool m_isNotFound = false;
    bool m_askedForVersions = false;
    Turn m_turn;
    bool m_isOfAllFiles;
    double m_notBefore = 0;  // when it may start
    double m_pause = 0;      // seconds for which it has waited after all tries had failed
    int m_restarts = 0, m_notFound = 0;
};
