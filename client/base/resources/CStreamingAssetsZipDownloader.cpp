#include "client/base/resources/CStreamingAssetsZipDownloader.h"

#include <filesystem>
#include <future>
#include <thread>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStartQuestions.h"
#include "client/base/resources/CUI_DownLoadCheck.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"

namespace {

constexpr int kAskToDownload = 45084, kDownloading = 45085, kDownloaded = 45089, kAllDownloaded = 45086;

constexpr const char* kVersionKey = "zipVision";
constexpr int kMostArchives = 1000;
constexpr double kTellEvery = 2;         // seconds
constexpr double kPause = 1;             // after a line has broken
constexpr double kPatience = 30;         // while nothing more comes
constexpr uint64_t kUntold = 100 << 20;  // bytes for all archives together whose size the server doesn't tell
constexpr uint64_t kLargest = 1ull << 50;
// What they may put on the disk, against the size to which the player has agreed; a little more, since a
// small file takes a block of the disk, too.
constexpr int kUnpackedTimes = 10;
constexpr uint64_t kUnpackedMore = 1 << 20;

std::string MarkerFolder() { return CDownloadManager::UnpackedFolder() + "HadLoad/"; }
// An archive has been unpacked when its marker is there.
std::string Marker(int archive) { return fmt::format("{}HadLoad{}.txt", MarkerFolder(), archive); }

rOneDownloadInfo Archive(int number) {
    return {fmt::format("StreamingAssets_{}.zip", number), gGameSysConst::C_DownloadSubDir_StreamingAssetsZip,
            E_DownloadType::PureTextFile};
}

// The number with which a text begins. A comment takes the character before it along.
std::optional<int> FirstNumber(std::string_view text) {
    std::string_view line = NextLine(text);
    if (const size_t comment = line.find("//"); comment != line.npos)
        line = line.substr(0, std::max<size_t>(comment, 1) - 1);
    line = Trim(line);
    return ParseNumber<int>(line.substr(0, line.find(' ')));
}

std::string SizeText(uint64_t bytes) {
    constexpr std::pair<int, const char*> kUnits[] = {{40, "TB"}, {30, "GB"}, {20, "MB"}, {10, "KB"}};
    for (const auto& [power, unit] : kUnits)
        if (bytes > 1ull << power)
            return fmt::format("{:.2f}{}", static_cast<double>(bytes) / std::exp2(power), unit);
    return fmt::format("{}B", bytes);
}

// On a line that breaks again and again, an archive comes piece by piece. Nobody is asked while more of it
// comes.
Routine Fetch(int number, WebRequest::Options options, WebRequestPtr& request) {
    uint64_t came = 0;
    double since = World::RealTime(), told = since;
    for (;; co_await Seconds(kPause)) {
        options.former = request;
        request = WebRequest::Get(CDownloadManager::GetFileFullUrlName(Archive(number)), options);
        for (; !request->Done(); co_await NextFrame()) {
            if (World::RealTime() < told + kTellEvery) continue;
            told = World::RealTime();
            Tell(kDownloaded, number, static_cast<int>(request->Progress() * 100));
        }
        if (request->Status() != 0) co_return;
        if (request->Size() > came) {
            came = request->Size();
            since = World::RealTime();
        }
        if (World::RealTime() > since + kPatience) co_return;
    }
}

}  // namespace

void CStreamingAssetsZipDownloader::GiveUp() {
    m_brokenOff = nullptr;
    m_finished = true;
}

void CStreamingAssetsZipDownloader::OnStart() {
    if (!QZ::CallDownload("StreamingAssetsVision.txt", gGameSysConst::C_DownloadSubDir_StreamingAssetsZip,
                          E_TextKind::SourseZipVision))
        GiveUp();
}

void CStreamingAssetsZipDownloader::DownloadVisionTxTFiles(std::string_view text) {
    // Some other page that a hotel's network sends costs nobody his archives.
    const auto version = FirstNumber(text);
    if (version && *version != Settings::GetInt(kVersionKey, 1)) {
        Files::Remove(CDownloadManager::UnpackedFolder());
        Settings::Set(kVersionKey, *version);
        Settings::Save();
    }
    if (!QZ::CallDownload("MaxStreamingAssets.txt", gGameSysConst::C_DownloadSubDir_StreamingAssetsZip,
                          E_TextKind::SourseZip))
        GiveUp();
}

void CStreamingAssetsZipDownloader::DownloadTxTFiles(std::string_view text) {
    const int count = FirstNumber(text).value_or(0);
    if (count > kMostArchives) Log::Error("archives", "{} of them can't be meant", count);
    if (count <= 0 || count > kMostArchives || Files::Exists(Marker(count))) return GiveUp();
    int from = 1;
    while (Files::Exists(Marker(from))) ++from;
    LookAgain(from, count);
}

Routine CStreamingAssetsZipDownloader::AskPlayer(int from, int count) {
    uint64_t size = 0, largest = 0, untold = 0;
    for (int number = from; number <= count; ++number) {
        const std::string address = CDownloadManager::GetFileFullUrlName(Archive(number));
        const auto head = WebRequest::Head(address);
        co_await Until([&] { return head->Done(); });
        if (head->Status() == 0) co_return AskToRetry(from, count);  // nobody answers, or only very slowly
        const uint64_t bytes =
            head->Error().empty() ? ParseNumber<uint64_t>(head->Header("Content-Length")).value_or(0) : 0;
        if (bytes == 0 || bytes > kLargest) {
            Log::Warning("archives", "{} doesn't tell its size: {}", address, head->Error());
            untold = kUntold;
            continue;
        }
        size += bytes;
        largest = std::max(largest, bytes);
    }
    size += untold;
    // Each one goes once it is unpacked.
    const uint64_t there = m_brokenOff && m_brokenOff->Status() == 0 ? m_brokenOff->Size() : 0;
    const uint64_t missing = size + largest - std::min(there, size);
    if (Files::FreeBytes(Files::CacheFolder()) < missing + 2 * Files::leftToOthers) {
        Log::Error("archives", "the disk has no room for {}", SizeText(size));
        co_return GiveUp();
    }
    m_room = kUnpackedTimes * size + kUnpackedMore;
    if (size <= std::exchange(m_agreed, size)) co_return Confirm(from, count);  // after a failure
    const auto form = Form<CUI_DownLoadCheck>();
    form->ShowMsg(gString::STR(kAskToDownload, SizeText(size)), !Web::UsesMobileNetwork(),
                  Callback::To(this, &CStreamingAssetsZipDownloader::Confirm, from, count),
                  Callback::To(this, &CStreamingAssetsZipDownloader::GiveUp));
    if (!form->FShowObj()) GiveUp();  // or nobody could ever answer
}

void CStreamingAssetsZipDownloader::LookAgain(int from, int count) { Run(AskPlayer(from, count)); }
void CStreamingAssetsZipDownloader::Confirm(int from, int count) { Run(DownloadFiles(from, count)); }

// Everything in them can still be fetched one by one.
void CStreamingAssetsZipDownloader::AskToRetry(int from, int count) {
    Manager<CStartQuestions>()->AskToRetry(
        Callback::To(this, &CStreamingAssetsZipDownloader::LookAgain, from, count),
        Callback::To(this, &CStreamingAssetsZipDownloader::GiveUp));
}

Routine CStreamingAssetsZipDownloader::DownloadFiles(int from, int count) {
    const std::string folder = CDownloadManager::UnpackedFolder();
    for (int number = from; number <= count; ++number) {
        Tell(kDownloading, number - from + 1, count - from + 1);
        const auto archive = Archive(number);
        WebRequest::Options options;
        options.limit = m_agreed;
        options.toFile = folder + archive.strFileName;
        Files::Remove(options.toFile);  // another archive may have made a folder of that name
        WebRequestPtr request = std::exchange(m_brokenOff, nullptr);
        co_await Fetch(number, options, request);
        if (!request->Error().empty()) {
            Log::Error(archive.strFileName, "{}", request->Error());
            m_brokenOff = request;
            co_return AskToRetry(number, count);
        }
        std::error_code error;
        m_agreed -= std::min<uint64_t>(m_agreed, std::filesystem::file_size(options.toFile, error));
        // On a thread of its own: thousands of files take a while, and nobody who leaves waits for it.
        const auto room = std::make_shared<uint64_t>(m_room);
        std::packaged_task<bool()> unpack([=, path = options.toFile, leaving = m_leaving.get_token()] {
            return Files::Unzip(path, folder, CDownloadManager::C_Default_BundleDownNameTail, *room, leaving);
        });
        auto unpacked = unpack.get_future();
        std::thread(std::move(unpack)).detach();
        co_await Until(
            [&] { return unpacked.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        m_room = *room;
        if (!unpacked.get() || !Files::Write(Marker(number), "")) co_return AskToRetry(number, count);
    }
    Tell(kAllDownloaded);
    m_finished = true;
}
