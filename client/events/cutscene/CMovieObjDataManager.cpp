/*
 * Takes one cut-scene from its request to its end. CallPlayMovie gets the script, by download or
 * from local data; DoBeforeReadMovie builds an inactive stage and hides the game; Begin starts it
 * after a short wait, and OnFrame plays it until the stage reports its end. Failures and the
 * normal end meet in ResetMovieState, which takes down the stage and shows the game again.
 * FMovieState guards the whole: a value other than None means that there is something to reset.
 */
#include "client/events/cutscene/CMovieObjDataManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/UIHandle.h"
#include "client/events/cutscene/MovieStage.h"
#include "client/hud/CMainForm.h"
#include "client/map/CMap.h"
#include "engine/core/Text.h"
#include "engine/draw/Screen.h"

namespace {
constexpr const char* kWho = "CMovieObjDataManager";
constexpr const char* kFolder = "Data/Sty/";
constexpr double kStartWait = 0.2;  // for the first pictures to come
constexpr double kPatience = 1.5;   // for all of them, while the last picture stays
}  // namespace

bool CMovieObjDataManager::IsMoviePlaying() {
    const auto player = Manager<CMovieObjDataManager>();
    return player && player->FMovieState != E_MovieState::None && player->FMovieState != E_MovieState::End;
}

void CMovieObjDataManager::CallPlayMovie(std::string_view strSty, E_MovieState eCallState) {
    std::string file(Trim(strSty));
    if (eCallState == E_MovieState::None || file.empty()) return;
    // A scene that has ended waits for the next frame to be cleared away. Doing it here lets a new
    // one start at once, without being refused as unfinished.
    if (FMovieState == E_MovieState::End) ResetMovieState();
    if (FMovieState != E_MovieState::None) return Log::Warning(kWho, "Movie NOT finished !");
    // This has to be set before anything can fail, because ResetMovieState does nothing while the
    // state is None, and the loading sign would stay.
    FMovieState = eCallState;
    if (file.find(".sty") == file.npos) file += ".sty";
    if (QZ::IsDeveUseEditorData()) return DoBeforeReadMovie(file, Resources::Data(kFolder + file));
    Manager<CLoadingAnimManager>()->NeedShowLoadAdd(Ref<Tracked>(this));
    FTargetSty = file;
    if (!QZ::CallDownload(file, kFolder, E_TemplateUseType::MovieSty, /*bUseCache=*/false))
        DoBeforeReadMovie(file, std::nullopt);
}

void CMovieObjDataManager::AfterDownloadReadSty(const COneDownloadRec& record) {
    // After a reset the awaited name is empty, so a download that arrives late is ignored.
    if (record.DownloadFileName() != FTargetSty) return;
    // Emptied before reading, so that a reset after a bad script doesn't cancel a download that is
    // already over.
    const std::string file = std::exchange(FTargetSty, {});
    const BundlePtr bundle = record.TakeBundle();
    DoBeforeReadMovie(file, bundle ? bundle->Data(file) : std::nullopt);
}

void CMovieObjDataManager::AfterAtlasDownload() {
    if (m_stage) m_stage->TakeAtlases();
}

void CMovieObjDataManager::DoBeforeReadMovie(const std::string& file, const std::optional<Bytes>& bytes) {
    if (!bytes) {
        Log::Warning(kWho,
                     fmt::runtime(QZ::IsDeveUseEditorData() ? "本地端檔案{}內容資料無效 or 沒有此 Data"
                                                            : "下載檔{}內容資料無效"),
                     file);
        return ResetMovieState();
    }
    const bool built = Log::Guard(file, [&] {
        CutsceneScript script = CutsceneScript::Read(*bytes, file);
        const auto object = QZ::InstanceGameObject("Movie_Map", QZ::GameRootObj());
        if (!object) throw std::runtime_error("there is no stage");
        // Stored before ReadMovie, which may throw: the reset can then strike and destroy a
        // half-built stage.
        m_stage = object->Add<MovieStage>();
        Screen::ShowOnlyWhole(kPatience);
        ShowGame(false);
        m_stage->ReadMovie(std::move(script));
        object->SetActive(false);
    });
    built ? Delay(kStartWait, &CMovieObjDataManager::Begin) : ResetMovieState();
}

void CMovieObjDataManager::Begin() {
    if (!m_stage) return ResetMovieState();
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(Ref<Tracked>(this));
    // While a fight shows, the start is put off by another 0.2 seconds each time, and
    // bPlayingMovie stays false.
    if (QZ::FightShows()) return Delay(kStartWait, &CMovieObjDataManager::Begin);
    bPlayingMovie = true;
    Screen::ShowOnlyWhole(kPatience);
    m_stage->Object().SetActive(true);
    if (const auto map = CMap::Current()) map->StartingMovieSet();
    OnFrame();
}

void CMovieObjDataManager::OnFrame() {
    if (FMovieState == E_MovieState::End) return ResetMovieState();
    ShowScreen(!m_gameIsHidden || QZ::FightShows());  // a fight takes place as always
    if (!bPlayingMovie) {
        if (m_stage && !QZ::FightShows()) Screen::AwaitMore();  // rather than an empty stage
        return;
    }
    if (QZ::FightShows()) return;
    // Stays false when there is no stage or when Play throws, so an error ends the scene instead
    // of repeating in each frame.
    bool goesOn = false;
    if (m_stage) Log::Guard(kWho, [&] { goesOn = m_stage->Play(); });
    if (!goesOn) DebugCallEndMovie();
}

void CMovieObjDataManager::DebugCallEndMovie() {
    bPlayingMovie = false;
    // Only marks the end; the next OnFrame does the clearing. IsMoviePlaying is false from here
    // on.
    if (FMovieState != E_MovieState::None) FMovieState = E_MovieState::End;
}

void CMovieObjDataManager::ResetMovieState() {
    // The state is swapped first, so a second call finds None and returns. That makes it harmless
    // to call from several places.
    if (std::exchange(FMovieState, E_MovieState::None) == E_MovieState::None) return;
    bPlayingMovie = false;
    CancelAllDelayed();
    if (!FTargetSty.empty()) QZ::CancelDownload(std::exchange(FTargetSty, {}));
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(Ref<Tracked>(this));
    if (m_stage) {
        // Strike puts the camera and the forms back, so it must come before the stage is destroyed
        // and before ShowGame adjusts the camera to the map.
        m_stage->Strike();
        Destroy(&m_stage->Object());
    }
    ShowGame(true);
}

void CMovieObjDataManager::OnDestroy() {
    if (m_stage) Destroy(&m_stage->Object());
}

void CMovieObjDataManager::ShowScreen(bool shown) {
    // OnFrame calls this in each frame; the work is done only when the wish differs from the
    // stored state.
    if (std::exchange(m_screenIsHidden, !shown) == !shown) return;
    if (!shown) UIHandle::DisappearAllCanCloseForm();
    if (const auto screen = CMainForm::Instance()) shown ? screen->Appear() : screen->Disappear();
    Manager<CFlyMsgManager>()->Hold(!shown);
}

void CMovieObjDataManager::ShowGame(bool shown) {
    if (std::exchange(m_gameIsHidden, !shown) == !shown) return;
    // The main screen stays during a fight even though the map is hidden; OnFrame corrects this
    // when the fight begins or ends.
    ShowScreen(shown || QZ::FightShows());
    const auto map = CMap::Current();
    if (!map) return;
    map->Object().SetActive(shown);
    if (!shown) return;
    Screen::ShowOnlyWhole(kPatience);
    map->AdjCamera();
    map->RefreshMap();
    map->DoMapRefresh();
}
