/*
 * Fetches numbered archives, unpacks them and leaves an empty marker file for each one that is
 * done. Control runs through two small text files: the first carries a version, which voids the
 * markers when it differs from the stored one, the second the number of archives. Then the first
 * archive without a marker is looked for, the sizes are added up and the player is asked. After
 * consent the archives are loaded strictly in order, and a failure leads to the question whether
 * to go on from the one that failed.
 */
#include "client/boot/CStreamingAssetsZipDownloader.h"

#include "client/app/Managers.h"
#include "client/app/QZ.h"
#include "client/boot/CDownloadManager.h"
#include "client/boot/CStartQuestions.h"
#include "client/types/Numbers.h"
#include "client/types/gGameSysConst.h"
#include "client/types/gString.h"
#include "engine/core/Log.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"

namespace {

constexpr const char* kVersionKey = "zipVision";
constexpr uint64_t kArchiveLimit = 4ull << 30, kUnpackedLimit = 8ull << 30;

std::string MarkerFolder() { return CDownloadManager::UnpackedFolder() + "HadLoad/"; }
// An archive has been unpacked when its marker is there.
std::string Marker(int archive) { return fmt::format("{}HadLoad{}.txt", MarkerFolder(), archive); }

// The type says only that the file comes as it is and not in a bundle.
rOneDownloadInfo Archive(int number) {
    return {fmt::format("StreamingAssets_{}.zip", number), gGameSysConst::C_DownloadSubDir_StreamingAssetsZip,
            E_DownloadType::PureTextFile};
}

// The number with which a text begins. A comment takes the character before it along.
std::optional<int> FirstNumber(std::string_view text) {
    std::string_view line = NextLine(text);
    // In "12 //new" the comment starts at 3, so two characters stay. At 0 the max keeps the
    // subtraction from wrapping round, and nothing stays.
    if (const size_t comment = line.find("//"); comment != line.npos)
        line = line.substr(0, std::max<size_t>(comment, 1) - 1);
    line = Trim(line);
    return ParseNumber<int>(line.substr(0, line.find(' ')));
}

std::string SizeText(uint64_t bytes) {
    constexpr std::pair<int, const char*> kUnits[] = {{40, "TB"}, {30, "GB"}, {20, "MB"}, {10, "KB"}};
    // The comparison is strict: 1024 bytes are still "1024B", while 1536 give "1.50KB".
    for (const auto& [power, unit] : kUnits)
        if (bytes > 1ull << power)
            return fmt::format("{:.2f}{}", static_cast<double>(bytes) / std::exp2(power), unit);
    return fmt::format("{}B", bytes);
}

void Tell(const std::string& text) { Log::Info("archives", "{}", text); }

}  // namespace

void CStreamingAssetsZipDownloader::OnStart() {
    if (!QZ::CallDownload("StreamingAssetsVision.txt", gGameSysConst::C_DownloadSubDir_StreamingAssetsZip,
                          E_TextKind::SourseZipVision))
        GiveUp();
}

void CStreamingAssetsZipDownloader::DownloadVisionTxTFiles(std::string_view text) {
    const int version = FirstNumber(text).value_or(1);
    // Markers of another version say nothing about the new archives, so all of them go and the
    // search starts again at 1.
    if (version != Settings::GetInt(kVersionKey, 1)) Files::Remove(MarkerFolder());
    Settings::Set(kVersionKey, version);
    // The version may be stored before any archive has come, since the markers alone tell what has
    // been unpacked.
    Settings::Save();
    if (!QZ::CallDownload("MaxStreamingAssets.txt", gGameSysConst::C_DownloadSubDir_StreamingAssetsZip,
                          E_TextKind::SourseZip))
        GiveUp();
}

void CStreamingAssetsZipDownloader::DownloadTxTFiles(std::string_view text) {
    const int count = FirstNumber(text).value_or(0);
    // Archives are unpacked in order and a run stops at the first failure, so the marker of the
    // last one stands for all. A text without a readable number counts as 0 and ends here too.
    if (count <= 0 || Files::Exists(Marker(count))) return GiveUp();
    int from = 1;
    while (Files::Exists(Marker(from))) ++from;
    // The search ends at count at the latest, because that marker was just found missing.
    Run(AskPlayer(from, count));
}

Routine CStreamingAssetsZipDownloader::AskPlayer(int from, int count) {
    uint64_t size = 0;
    for (int number = from; number <= count; ++number) {
        const auto head = WebRequest::Head(CDownloadManager::GetFileFullUrlName(Archive(number)));
        co_await Until([&] { return head->Done(); });
        // An archive whose size can't be learned adds 0, and the question is asked all the same.
        if (head->Error().empty()) size += ParseNumber<uint64_t>(head->Header("Content-Length")).value_or(0);
    }
    Manager<CStartQuestions>()->Ask(gString::STR(45084, SizeText(size)),
                                    Callback::To(this, &CStreamingAssetsZipDownloader::Confirm, from, count),
                                    Callback::To(this, &CStreamingAssetsZipDownloader::GiveUp));
}

void CStreamingAssetsZipDownloader::Confirm(int from, int count) { Run(DownloadFiles(from, count)); }

Routine CStreamingAssetsZipDownloader::DownloadFiles(int from, int count) {
    for (int number = from; number <= count; ++number) {
        // Counts within this run: with from 3 and count 5, archive 4 is told as 2 of 3.
        Tell(gString::STR(45085, number - from + 1, count - from + 1));
        const auto archive = Archive(number);
        WebRequest::Options options;
        options.limit = kArchiveLimit;
        options.toFile = CDownloadManager::UnpackedFolder() + archive.strFileName;
        const auto request = WebRequest::Get(CDownloadManager::GetFileFullUrlName(archive), options);
        // Looks ten times a second but tells only when the whole percent has changed; 0.424 and
        // 0.428 are both 42.
        for (int shown = 0; !request->Done(); co_await Seconds(0.1))
            if (const int percent = static_cast<int>(request->Progress() * 100); percent != shown)
                Tell(gString::STR(45089, number, shown = percent));

        // The marker is written only after unpacking has succeeded, so an archive that was broken
        // off is loaded again.
        if (!request->Error().empty())
            Log::Error(archive.strFileName, "{}", request->Error());
        else if (Files::Unzip(options.toFile, CDownloadManager::UnpackedFolder(), kUnpackedLimit) &&
                 Files::Write(Marker(number), ""))
            continue;
        // Everything in it can still be fetched one by one.
        Manager<CStartQuestions>()->AskToRetry(
            Callback::To(this, &CStreamingAssetsZipDownloader::Confirm, number, count),
            Callback::To(this, &CStreamingAssetsZipDownloader::GiveUp));
        // A retry starts a new routine at the failed archive, and the markers of those before it
        // remain.
        co_return;
    }
    Tell(gString::STR(45086));
    m_finished = true;
}
