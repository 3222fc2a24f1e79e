#pragma once
// The one queue of everything that is fetched from the download server. Some files run at once, the others
// wait; failed ones are tried again. Ask for a file with QZ::CallDownload.
#include <chrono>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/resources/COneDownloadRec.h"
#include "engine/core/Component.h"

using FuncAfterDownloadDo = Action<COneDownloadRec&>;

class CDownloadManager final : public Component {
public:
    static constexpr std::string_view C_Default_BundleDownNameTail = ".bundle";

    // `done` or `failed` is called once for each use that a file was asked for.
    void Initialize(int maxRedownload, FuncAfterDownloadDo done, FuncAfterDownloadDo failed);
    void SetMaxDownloadPerOnceUpdate(int count);  // 1 to 30; anything else counts as 30
    // After which the frame goes on without what else has arrived.
    static inline std::chrono::milliseconds patience{5};

    // A name that is on its way already serves the new caller, too. Empty when the name can't be one.
    Ref<COneDownloadRec> StartNewDownload(rOneDownloadInfo info);
    Ref<COneDownloadRec> FindOneInDownloadSystem(std::string_view name) const;
    bool CancelOneDownload(std::string_view name);  // nobody is told
    // For a picture that nobody else asks for again: false when it can't come later, either. It is fetched
    // after a while, ever more rarely, until the scene ends.
    bool AskAgainLater(const COneDownloadRec& record);
    void LeaveScene();  // the pictures that still wait come after those of the next one
    // What the server didn't have is asked for again at once, and not only after a while.
    void ForgetMissing(const std::string& name) { m_missing.erase(name); }

    // The address of all files, ending with "/"; empty when none is known.
    static std::string DownloadUrlPath();
    static std::string GetFileFullUrlName(const rOneDownloadInfo& info);
    static std::string UnpackedFolder();  // of what came with resource archives
    // A bundle that came with a resource archive; nothing when there is none.
    static WebRequestPtr UnpackedCopy(std::string_view folder, std::string_view name);

    // Fetches all files of the server's list into the cache, bit by bit while the player plays.
    void DownloadAllFiles();
    int DownloadAllFileCount() const { return m_allFilesCount; }  // 0 until the list has come
    int DownloadAllFilesLeft() const { return static_cast<int>(m_allFiles.size()); }
    bool HasAllFiles() const;  // that can be had: asking for them once more would bring none

    int NowDownloadingCount() const { return static_cast<int>(m_running.size()); }
    int WaitingCount() const { return static_cast<int>(m_waiting.size()); }
    int AllDownloadFile() const { return m_arrived; }  // since the start
    float DownloadProgress() const { return m_progress; }
    const std::string& OneDownloadName() const { return m_shownName; }

    void OnFrame() override;

private:
    WebRequestPtr Request(const COneDownloadRec& record) const;
    void Start(const Ref<COneDownloadRec>& record);
    Ref<COneDownloadRec> TestRunning();  // the first one that has ended
    uint64_t Limit(const COneDownloadRec& record) const;
    int MaxRestarts(const COneDownloadRec& record) const;
    bool WaitForNewVersions(COneDownloadRec& record);
    bool TryRedownloadFailed(COneDownloadRec& record);
    void Wait(COneDownloadRec& record, double seconds);  // and leave its place to others
    void Finish(COneDownloadRec& record);
    bool ReadsVersions() const;  // nothing else starts meanwhile
    bool HasPlaceFor(const COneDownloadRec& record) const;
    void AdaptToLine(const COneDownloadRec& record);
    Ref<COneDownloadRec> NextWaiting() const;  // none while all that wait have just failed
    void StartWaiting();
    Routine ReadAllFileList();
    void PrefetchOne();
    void OnDestroy() override;

    std::vector<Ref<COneDownloadRec>> m_running;
    std::deque<Ref<COneDownloadRec>> m_waiting;
    int m_maxRedownload = 0;
    size_t m_maxRunning = 30;
    size_t m_bulkLines = 2;  // how many large pictures may run at once
    FuncAfterDownloadDo m_done, m_failed;

    std::map<std::string, double> m_missing;  // when the server had no such bundle, or a bad one
    std::deque<std::string> m_allFiles;
    int m_allFilesCount = 0;
    std::string m_allFilesList;  // as the server wrote it
    int m_allFilesVersions = 0;  // which list of versions they were fetched with
    bool m_lostSome = false;     // of them, on the way
    RoutineHandle m_readingList;

    uint64_t m_sizeAhead = 0;  // bytes that were fetched before the login
    int m_arrived = 0;
    float m_progress = 0;
    std::string m_shownName;
};
