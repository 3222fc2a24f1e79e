#include "client/base/resources/CDownloadManager.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadUrlPathData.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "client/base/types/TextParts.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"

namespace {

constexpr std::string_view C_DownPathAdd = "Android/";
constexpr int C_MaxDownloadPerManager = 30;
constexpr int C_ZeroVerFileRetryNum = 1;
constexpr uint64_t kLargestBundle = 256 << 20;  // bytes
constexpr double kMissingFor = 60;              // seconds until it is worth asking again
constexpr double kPause = 5;                    // seconds after an error, where nothing else is said
// Of a bundle that is fetched before the login, and of all of them.
constexpr uint64_t kLargestAhead = 64 << 20, kMostAhead = 512 << 20;
constexpr size_t kMaxAllFiles = 50000;
constexpr size_t kRunningBesidePrefetch = 5;

// What is asked for again only when somebody tries again. Pictures and forms are asked for whenever they are
// missed, which may be on every frame.
constexpr E_TemplateUseType kAskedForOnce[] = {E_TemplateUseType::LoginForms, E_TemplateUseType::OneMapData,
                                               E_TemplateUseType::MovieSty};

template <class List>
auto FindIn(List& list, std::string_view name) {
    return std::find_if(list.begin(), list.end(), [&](const Ref<COneDownloadRec>& record) {
        return record && record->DownloadFileName() == name;
    });
}

bool IsOfAllFiles(const Ref<COneDownloadRec>& record) { return record && record->IsOfAllFiles(); }

std::string WithTail(std::string name) {
    if (name.find(CDownloadManager::C_Default_BundleDownNameTail) == name.npos)
        name += CDownloadManager::C_Default_BundleDownNameTail;
    return name;
}

// Names may have characters that end the path of an address. What a list has escaped already stays.
std::string AsPath(std::string_view name) {
    std::string path;
    for (size_t i = 0; i < name.size(); ++i) {
        const std::string_view one = name.substr(i, 1), code = name.substr(i + 1, 2);
        const bool isCode =
            code.size() == 2 && std::ranges::all_of(code, [](uint8_t c) { return isxdigit(c); });
        const bool isMark = one == "#" || one == "?" || (one == "%" && !isCode);
        path += isMark ? Web::Escape(one) : std::string(one);
    }
    return path;
}

CPackageVersionManager* Versions() { return Manager<CPackageVersionManager>().Get(); }

int GetFileVersion(const std::string& name) {
    const auto* versions = Versions();
    return versions ? versions->GetPackageVersion(name) : 1;
}

// On the disk, in the version that counts.
bool IsKept(const rOneDownloadInfo& info) {
    const std::string& name = info.strFileName;
    const auto* versions = Versions();
    const bool isCached = !(versions && versions->Lacks(name)) &&
                          BundleCache::Has(CDownloadManager::GetFileFullUrlName(info), GetFileVersion(name),
                                           versions ? versions->GetPackageCRC(name) : 0);
    return isCached || CDownloadManager::UnpackedCopy(info.strDirName, name);
}

}  // namespace

void CDownloadManager::Initialize(int maxRedownload, FuncAfterDownloadDo done, FuncAfterDownloadDo failed) {
    m_maxRedownload = maxRedownload;
    m_done = std::move(done);
    m_failed = std::move(failed);
}

void CDownloadManager::SetMaxDownloadPerOnceUpdate(int count) {
    m_maxRunning = count >= 1 && count <= C_MaxDownloadPerManager ? count : C_MaxDownloadPerManager;
}

std::string CDownloadManager::DownloadUrlPath() {
    std::string address = Config::Text("download.address");
    const auto paths = Manager<CDownloadUrlPathData>();
    if (address.empty() && paths)
        address = paths->GetDownloadUrlPath(QZ::IsDeveDownloadUrl() ? E_UrlPathAreaType::DEVELOP
                                                                    : E_UrlPathAreaType::HK);
    if (address.empty()) return {};
    if (!address.ends_with('/')) address += '/';
    return address.append(C_DownPathAdd);
}

std::string CDownloadManager::GetFileFullUrlName(const rOneDownloadInfo& info) {
    const std::string address =
        info.bIsFullPath ? info.strFileName : DownloadUrlPath() + AsPath(info.strDirName + info.strFileName);
    return info.eType == E_DownloadType::PureTextFile ? address : WithTail(address);
}

std::string CDownloadManager::UnpackedFolder() { return Files::CacheFolder() + "/unpacked/"; }

WebRequestPtr CDownloadManager::UnpackedCopy(std::string_view folder, std::string_view name) {
    const std::string file = WithTail(fmt::format("{}{}", folder, name));
    if (!Files::IsSafeName(file)) return nullptr;
    const auto* versions = Versions();
    if (versions && versions->Lacks(name)) return nullptr;
    std::string path = UnpackedFolder() + file;
    std::error_code error;  // makes it the largest of all
    if (std::filesystem::file_size(path, error) > kLargestBundle) return nullptr;
    // Its archive may be older than the server's list, or come from somebody else.
    return WebRequest::BundleOnDisk(std::move(path), versions ? versions->GetPackageCRC(name) : 0);
}

Ref<COneDownloadRec> CDownloadManager::StartNewDownload(rOneDownloadInfo info) {
    if (info.strFileName.empty()) return nullptr;
    std::erase_if(m_missing,
                  [](const auto& missed) { return World::RealTime() >= missed.second + kMissingFor; });
    if (m_missing.contains(info.strFileName)) return nullptr;
    if (!info.bIsFullPath && !Files::IsSafeName(info.strDirName + info.strFileName)) {
        Log::Error("download", "\"{}{}\" can't be a file", info.strDirName, info.strFileName);
        return nullptr;
    }
    if (const auto known = FindOneInDownloadSystem(info.strFileName)) {
        known->AlsoFor(info.eType, info.iUseKind);
        known->m_notBefore = std::min(known->m_notBefore, World::RealTime() + kPause);
        return known;
    }
    const auto record = Record::Make<COneDownloadRec>(std::move(info));
    if (!HasPlaceFor(*record) && IsKept(record->m_info)) record->ComeBy(COneDownloadRec::Turn::Kept);
    if (HasPlaceFor(*record) && !ReadsVersions())
        Start(record);
    else
        m_waiting.push_back(record);
    return record;
}

void CDownloadManager::Start(const Ref<COneDownloadRec>& record) {
    record->Start(Request(*record));
    // What the player waits for is opened first, too.
    using enum COneDownloadRec::Turn;
    const auto isLater = [&](const auto& other) {
        return record->m_turn == Awaited && other && other->m_turn != Awaited;
    };
    m_running.insert(std::ranges::find_if(m_running, isLater), record);
}

Ref<COneDownloadRec> CDownloadManager::FindOneInDownloadSystem(std::string_view name) const {
    if (const auto found = FindIn(m_running, name); found != m_running.end()) return *found;
    if (const auto found = FindIn(m_waiting, name); found != m_waiting.end()) return *found;
    return nullptr;
}

bool CDownloadManager::CancelOneDownload(std::string_view name) {
    const auto record = FindOneInDownloadSystem(name);
    if (!record) return false;
    // Who fetches all files still wants it, later.
    if (record->IsOfAllFiles()) m_allFiles.push_back(record->m_info.strDirName + record->DownloadFileName());
    std::erase(m_running, record);
    std::erase(m_waiting, record);
    Destroy(record);
    return true;
}

bool CDownloadManager::AskAgainLater(const COneDownloadRec& record) {
    if (!record.MayComeLater()) return false;
    if (const auto known = FindOneInDownloadSystem(record.DownloadFileName())) {
        known->AlsoFor(record.DataType(), record.UseKind());
        return true;
    }
    const auto again = Record::Make<COneDownloadRec>(record.m_info);
    again->m_turn = record.m_turn;
    again->m_request = record.m_request;      // goes on where it ended
    again->m_restarts = MaxRestarts(record);  // one of many: the server may be out of breath
    again->m_pause = std::clamp(2 * record.m_pause, 20.0, 600.0);
    Wait(*again, again->m_pause);
    return true;
}

void CDownloadManager::LeaveScene() {
    using enum COneDownloadRec::Turn;
    for (const auto& record : std::vector(m_waiting.begin(), m_waiting.end())) {
        if (!record || record->m_turn <= Kept) continue;
        record->m_turn = Unseen;
        if (record->m_pause > 0) CancelOneDownload(record->DownloadFileName());
    }
}

WebRequestPtr CDownloadManager::Request(const COneDownloadRec& record) const {
    const rOneDownloadInfo& info = record.m_info;
    WebRequest::Options options;
    options.seconds = Config::Number("download.patience", 8, 1, 600);
    const std::string address = GetFileFullUrlName(info);
    if (record.IsText()) return WebRequest::Get(address, options);
    // What came with a resource archive needs no server. Tables never do, so that they are always the newest.
    if (record.m_restarts == 0 && info.strDirName.find("Data") == std::string::npos)
        if (const auto copy = UnpackedCopy(info.strDirName, info.strFileName)) return copy;
    options.limit = Limit(record);
    options.former = record.m_request;
    const auto* versions = Versions();
    if (versions) options.checksum = versions->GetPackageCRC(info.strFileName);
    const bool isKept = info.bDownInCache && !(versions && versions->Lacks(info.strFileName));
    // The last try goes past the cache. After a broken line it fetches the rest instead.
    const bool goesPast = record.m_restarts > MaxRestarts(record) && !record.MayComeLater();
    if (!isKept || goesPast) return WebRequest::Get(address, options);
    return WebRequest::GetBundle(address, GetFileVersion(info.strFileName), options);
}

// How many bytes may come from the server.
uint64_t CDownloadManager::Limit(const COneDownloadRec& record) const {
    return record.IsText()        ? WebRequest::Options().limit
           : record.IsPreloaded() ? std::min(kLargestAhead, kMostAhead - m_sizeAhead)
                                  : kLargestBundle;
}

// What is kept arrives at once, so that a chain of kept files needs no frame for each.
// But it leaves the frame time for the rest, and a slow computer has several frames to a picture.
void CDownloadManager::OnFrame() {
    if (App::IsLate()) return;
    const auto start = std::chrono::steady_clock::now();
    bool arrived = false;
    do {
        const auto ended = TestRunning();
        arrived = static_cast<bool>(ended);
        if (arrived) Finish(*ended);
        StartWaiting();
    } while (arrived && std::chrono::steady_clock::now() - start < patience);
    PrefetchOne();
}

Ref<COneDownloadRec> CDownloadManager::TestRunning() {
    std::erase(m_running, nullptr);
    Ref<COneDownloadRec> ended;
    if (m_running.empty()) return ended;
    float sum = 0;
    m_shownName.clear();
    for (const auto& record : m_running) {
        if (!ended) record->DoUpdateDownloadStatus();  // opens it if it has arrived, which takes a while
        if (record->DownloadStatus() != E_DownloadStatus::NotFinish) ended = record;
        if (record->DownloadStatus() == E_DownloadStatus::Error) continue;
        sum += record->DownloadProgress();
        m_shownName = record->DownloadFileName();
    }
    m_progress = sum / static_cast<float>(m_running.size());
    return ended;
}

void CDownloadManager::Finish(COneDownloadRec& record) {
    const bool arrived = record.DownloadStatus() == E_DownloadStatus::Complete;
    AdaptToLine(record);
    // A text that is just being written to the server is empty for a moment.
    const bool isDoubtful = record.IsText() && record.m_text.empty() && record.m_restarts == 0;
    if (!arrived && WaitForNewVersions(record)) return;
    if ((!arrived || isDoubtful) && TryRedownloadFailed(record)) return;
    // From here on the name is free, and whoever is told may ask for it again.
    std::erase(m_running, Ref<COneDownloadRec>(&record));
    if (arrived) {
        ++m_arrived;
        if (record.IsPreloaded()) m_sizeAhead += std::min(record.m_request->Size(), kMostAhead - m_sizeAhead);
    } else {
        // It is damaged, or far too large. What is only too large for the start comes when somebody needs it.
        const bool isRefused = record.m_request->Status() == 200 && !record.IsPreloaded();
        const bool isMissing = record.m_isNotFound || isRefused;
        m_lostSome |= !isMissing && record.IsOfAllFiles();
        if (isMissing && record.DataType() == E_DownloadType::SingleTemplate &&
            !std::ranges::count(kAskedForOnce, record.UseKindAs<E_TemplateUseType>()))
            m_missing[record.DownloadFileName()] = World::RealTime();
        Log::Warning("download", "{}: {}", GetFileFullUrlName(record.m_info), record.Error());
    }
    for (const int use : record.m_uses) {
        record.m_info.iUseKind = use;
        (arrived ? m_done : m_failed)(record);
    }
    Destroy(&record);
}

int CDownloadManager::MaxRestarts(const COneDownloadRec& record) const {
    const bool listedAsGone = GetFileVersion(record.DownloadFileName()) < 1;
    return listedAsGone ? std::min(C_ZeroVerFileRetryNum, m_maxRedownload) : m_maxRedownload;
}

// The list of versions is as old as the session, and what the server has may be newer. So a file that isn't
// the listed one waits until the list has been read again; nothing else starts meanwhile.
bool CDownloadManager::WaitForNewVersions(COneDownloadRec& record) {
    if (!record.m_request->HasOtherChecksum() || std::exchange(record.m_askedForVersions, true)) return false;
    Wait(record, 0);
    Versions()->DoCallDownload();
    return true;
}

void CDownloadManager::Wait(COneDownloadRec& record, double seconds) {
    std::erase(m_running, Ref<COneDownloadRec>(&record));
    record.m_notBefore = World::RealTime() + seconds;
    m_waiting.push_front(&record);
}

bool CDownloadManager::TryRedownloadFailed(COneDownloadRec& record) {
    const int limit = MaxRestarts(record);
    if (limit == 0 || record.m_restarts > limit || record.m_notFound > limit) return false;
    // It would be too large again, unless somebody asks who may have more.
    if (record.m_request->Size() > Limit(record)) return false;
    // While the server is away, all tries would end within a moment. Who plays has time until it is back, and
    // would lose the game for want of the next map.
    const auto game = Manager<GameRoot>();
    const bool plays = game && (game->InGame() || game->IsChangingPlayerScene());
    if (record.m_restarts++ > 0 && record.MayComeLater() && plays)
        Wait(record, kPause);
    else
        record.Start(Request(record));
    return true;
}

// Without the list, what somebody else has left on the disk would pass for the server's.
bool CDownloadManager::ReadsVersions() const {
    return Versions() && FindIn(m_running, Versions()->MyDownloadFileName()) != m_running.end();
}

// Pictures leave places to what the player waits for, or a form would open when a whole crowd is dressed. So
// does what nobody sees, or two pieces of music that are fetched ahead of time would keep the ground waiting.
bool CDownloadManager::HasPlaceFor(const COneDownloadRec& record) const {
    using enum COneDownloadRec::Turn;
    const size_t places = record.m_turn <= Kept     ? m_maxRunning
                          : record.m_turn <= Usual  ? m_bulkLines + 2
                          : record.m_turn == Unseen ? m_bulkLines - 1
                                                    : m_bulkLines;
    return m_running.size() < std::min(places, m_maxRunning);
}

// On a slow line more files at once bring nothing sooner, but push each other out until all have failed. So
// there are as many as the line can bring with 16 to 32 KB a second each.
void CDownloadManager::AdaptToLine(const COneDownloadRec& record) {
    constexpr double kSlow = 16 << 10, kFast = 32 << 10;
    const double speed = record.m_request->Speed();
    if (record.MayComeLater() || (speed > 0 && speed < kSlow))
        m_bulkLines = std::max<size_t>(m_bulkLines / 2, 2);
    else if (speed * static_cast<double>(m_running.size()) > kFast * static_cast<double>(m_bulkLines))
        m_bulkLines = std::min<size_t>(m_bulkLines * 2, 16);
}

Ref<COneDownloadRec> CDownloadManager::NextWaiting() const {
    Ref<COneDownloadRec> next;
    for (const auto& record : m_waiting)
        if (World::RealTime() >= record->m_notBefore && (!next || record->m_turn < next->m_turn))
            next = record;
    return next;
}

// Takes about half of what waits each time, so that a long list doesn't start in one frame.
void CDownloadManager::StartWaiting() {
    std::erase(m_waiting, nullptr);
    if (ReadsVersions()) return;
    for (size_t started = 0; started < m_waiting.size(); ++started) {
        const auto next = NextWaiting();
        if (!next || !HasPlaceFor(*next)) return;
        std::erase(m_waiting, next);
        Start(next);
    }
}

void CDownloadManager::DownloadAllFiles() {
    if (m_allFiles.empty() && m_readingList.Done()) m_readingList = Run(ReadAllFileList());
}

// The versions are as old as the session, and without new ones no file is fetched again.
Routine CDownloadManager::ReadAllFileList() {
    const auto versions = Manager<CPackageVersionManager>();
    versions->DoCallDownload();
    co_await Until([&] { return !FindOneInDownloadSystem(versions->MyDownloadFileName()); });
    const auto request = WebRequest::Get(DownloadUrlPath() + "AllFileList.txt");
    co_await Until([&] { return request->Done(); });
    if (!request->Error().empty())
        co_return Log::Error("AllFileList.txt", "can't be had: {}", request->Error());
    if (Web::IsPage(request->Text())) co_return Log::Error("AllFileList.txt", "a web page came instead");
    if (!m_lostSome && m_allFilesVersions == versions->Changes() && request->Text() == m_allFilesList)
        co_return;  // nothing is new, and what is still on its way needn't begin again
    m_allFilesList = request->Text();
    m_allFilesVersions = versions->Changes();
    std::string_view text = m_allFilesList;
    while (!text.empty() && m_allFiles.size() < kMaxAllFiles) m_allFiles.emplace_back(NextLine(text));
    m_allFilesCount = static_cast<int>(m_allFiles.size());
    m_lostSome = false;
}

bool CDownloadManager::HasAllFiles() const {
    return m_allFilesCount > 0 && m_allFiles.empty() && !m_lostSome &&
           m_allFilesVersions == Versions()->Changes() && std::ranges::none_of(m_running, IsOfAllFiles) &&
           std::ranges::none_of(m_waiting, IsOfAllFiles);
}

void CDownloadManager::PrefetchOne() {
    const auto game = Manager<GameRoot>();
    if (m_allFiles.empty() || m_running.size() > kRunningBesidePrefetch || NextWaiting() || !game ||
        !game->InGame() || !BundleCache::Ready() || !BundleCache::HasRoom())
        return;
    const std::string line = std::move(m_allFiles.front());
    m_allFiles.pop_front();
    const size_t slash = line.find('/');  // "Role/Atlas_Role_1"
    if (slash == line.npos) return;
    QZ::CallDownload(line.substr(slash + 1), slash ? line.substr(0, slash + 1) : "",
                     E_TemplateUseType::DownloadAll);
}

void CDownloadManager::OnDestroy() {
    for (const auto& record : m_running) Destroy(record);
    for (const auto& record : m_waiting) Destroy(record);
}
