/*
 * Takes the start of the game through kSteps, one step after the other. m_status is the index of
 * the current step and m_eStep tells how far that one is. OnFrame starts it and polls those that
 * have `done`; the others move on when HndCompleteDownload has read their file. A failure halts
 * everything until the player confirms, which begins again at the first step.
 */
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"

#include <algorithm>
#include <array>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CDownloadUrlPathData.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/resources/CSpecPreloadMap.h"
#include "client/base/resources/CSpecPreloadUI.h"
#include "client/base/resources/CStartQuestions.h"
#include "client/base/resources/CStreamingAssetsZipDownloader.h"
#include "client/base/ui/CLoadingAnimManager.h"

namespace {

// With `done` set, OnFrame alone ends the step, even if it has a file: the map list is read
// through `owner`, but its step lasts until the pictures have returned, too.
struct Step {
    E_TextKind file;  // ends when it has been read; None for a step that asks `done`
    Ref<CBaseBeforeGameStartDownloadObj> (*owner)();
    bool (*start)();  // false: not yet
    bool (*done)();
};

// The lambdas capture nothing, so they turn into plain function pointers and the table can be
// constexpr. While the manager isn't there, `start` gives false and is called again in the next
// frame.
template <class T>
constexpr Step File(E_TextKind kind) {
    return {kind, []() -> Ref<CBaseBeforeGameStartDownloadObj> { return Manager<T>(); },
            [] { return Manager<T>() && Manager<T>()->DoCallDownload(); }, nullptr};
}

bool StartTables() {
    return QZ::IsDeveUseEditorData() || (DataMgrs::Handler && DataMgrs::Handler->CallAllDataDownload());
}
bool TablesAreThere() {
    // Archives that are still being fetched or unpacked hold this step up as well, while a missing
    // downloader doesn't. Handler needs no check here, since outside the editor StartTables
    // succeeds only with one.
    const auto archives = Manager<CStreamingAssetsZipDownloader>();
    return (QZ::IsDeveUseEditorData() || DataMgrs::Handler->IsAllDataComplete()) &&
           (!archives || archives->DownloadFinished());
}

constexpr std::array kSteps{
    File<CPackageVersionManager>(E_TextKind::PackageVer),
    File<CServerIPData>(E_TextKind::ServerIp),
    File<CDownloadUrlPathData>(E_TextKind::DownloadUrlPath),
    Step{E_TextKind::None, nullptr, StartTables, TablesAreThere},
    File<CSpecPreloadUI>(E_TextKind::PreloadUI),
    Step{E_TextKind::PreloadMap, File<CSpecPreloadMap>(E_TextKind::PreloadMap).owner,
         [] { return Manager<CSpecPreloadMap>()->StartAllDownload(); },
         [] { return Manager<CSpecPreloadMap>()->IsComplete(); }},
};

}  // namespace

bool UH_CBeforeGameStartDownloadsHandler::IsComplete() {
    const auto handler = Manager<UH_CBeforeGameStartDownloadsHandler>();
    return handler && handler->m_status == kSteps.size();
}

UH_CBeforeGameStartDownloadsHandler::Amount UH_CBeforeGameStartDownloadsHandler::Files() const {
    // With three steps done and 10 of 40 tables loaded, this gives 13 of 46.
    Amount files{static_cast<int>(m_status), kSteps.size()};
    if (DataMgrs::Handler) {
        files.done += DataMgrs::Handler->LoadedCount();
        files.all += DataMgrs::Handler->Count();
    }
    return files;
}

void UH_CBeforeGameStartDownloadsHandler::OnStart() { Manager<CLoadingAnimManager>()->NeedShowLoadAdd(this); }

void UH_CBeforeGameStartDownloadsHandler::OnFrame() {
    if (m_status == kSteps.size()) return;
    const Step& step = kSteps[m_status];
    // In the state FailedUI neither line applies, so nothing moves until OnClickQuestionConfirm
    // sets NotStart.
    if (m_eStep == E_CheckingStep::NotStart && step.start()) m_eStep = E_CheckingStep::Downloading;
    if (m_eStep == E_CheckingStep::Downloading && step.done && step.done()) Advance();
}

void UH_CBeforeGameStartDownloadsHandler::Advance() {
    m_eStep = E_CheckingStep::NotStart;
    // Takes back what OnStart added, once the last step has ended.
    if (++m_status == kSteps.size()) Manager<CLoadingAnimManager>()->NeedShowLoadRemove(this);
}

bool UH_CBeforeGameStartDownloadsHandler::IsCurrent(E_TextKind file) const {
    return m_status < kSteps.size() && kSteps[m_status].file == file;
}

void UH_CBeforeGameStartDownloadsHandler::HndCompleteDownload(const COneDownloadRec& record) {
    const auto kind = record.UseKindAs<E_TextKind>();
    const auto step = std::ranges::find(kSteps, kind, &Step::file);
    if (step == kSteps.end() || !step->owner) return;
    // Stays false if the reading is broken off, which then counts as a failed download.
    bool good = false;
    Log::Guard(record.DownloadFileName(), [&] { good = step->owner()->DoLoadFromDownload(record); });
    // A file that arrives outside its step is still read, but doesn't advance another one's.
    if (!good)
        HndFailedDownload(record);
    else if (IsCurrent(kind) && !step->done)
        Advance();
}

void UH_CBeforeGameStartDownloadsHandler::HndFailedDownload(const COneDownloadRec& record) {
    Log::Error(record.DownloadFileName(), "can't be had, or not be read");
    // Outside its own step a failure is only logged; a question here would halt a step that has
    // nothing to do with it.
    if (!IsCurrent(record.UseKindAs<E_TextKind>())) return;
    m_eStep = E_CheckingStep::FailedUI;
    // No callback for declining is given: the game can't go on without this step.
    Manager<CStartQuestions>()->AskToRetry(
        Callback::To(this, &UH_CBeforeGameStartDownloadsHandler::OnClickQuestionConfirm));
}

// From the first file on: a hotel's network may have answered in the server's place before, too.
void UH_CBeforeGameStartDownloadsHandler::OnClickQuestionConfirm() {
    m_status = 0;
    m_eStep = E_CheckingStep::NotStart;
}
