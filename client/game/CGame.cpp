/*
 * Takes the client from its start through its scenes and out again. DoLoadLevel runs the steps for
 * leaving a scene, notes the target in m_rGameStatus and starts the load;
 * UpdateCompleteLoadingLevel goes on from there once the SceneLoader reports back. The way to a
 * map is longer: StartChangePlayerGameScene gathers needs as bits, and OnFrame loads the map when
 * the last bit is gone. A change can also end in CallOffSceneChange, by a failed need, the time
 * limit or another session. The ways out end the connection and then lead to the login or to the
 * very first scene.
 */
#include "client/game/CGame.h"

#include <array>
#include <utility>

#include "client/actions/CNpcAction.h"
#include "client/base/app/CDebugLog.h"
#include "client/base/app/CMobileInputZoom.h"
#include "client/base/app/CViewMemory.h"
#include "client/base/app/GameProfile.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/UpgradePage.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/Session.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/game/DownloadRoutes.h"
#include "client/game/GameSteps.h"
#include "client/game/ManagerList.h"
#include "client/hud/Announcements.h"
#include "client/hud/CUI_MaintainForm.h"
#include "client/login/CUI_Login.h"
#include "client/login/LoginRecords.h"
#include "client/login/MemberPage.h"
#include "client/map/CGroundDataManager.h"
#include "client/social/chat/ChatBuffer.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/resource/Config.h"
#include "engine/resource/Resources.h"
#include "engine/resource/Settings.h"

static const TypeName<CGame> kName;

namespace {

constexpr double kNeedLimit = 60, kInGameDelay = 0.3;  // seconds
constexpr double kSaveEvery = 1, kSaveAgain = 60;      // the latter when the disk has refused
constexpr int kMaxRedownload = 3, kDownloadsAtOnce = 20;
constexpr int kAskQuit = 20394, kAskLogout = 20393, kNoMap = 1600001;
const std::string kConnection = "connection";  // covers the screen until the player is back at the login

// A file that isn't there is handled like an empty one, so the callers needn't tell the two apart.
std::string ShippedText(std::string_view name) {
    return GTransWordsFunc::GetFileText(Resources::Text(name).value_or(""));
}

}  // namespace

// --- Start

void CGame::OnCreate() {
    // The object has to outlive the scenes, since its own component loads them and waits for their
    // end.
    Object().KeepOnLoad();
    QZ::SetGameClosed(false);
    if (Config::Flag("develop.showLog"))
        Object().Add<CDebugLog>()->CreateOneDebugLog("DataManagerObj", DataMgrs::IsTable);
    if (Config::Flag("develop.showProfile")) {
        Object().Add<GameProfile>();
        Object().Add<CViewMemory>();
    }
    if (Config::Flag("develop.showMapNpcs") || Config::Flag("develop.showPets"))
        App::AddOverlay(this, CNpcAction::DrawDevelopInfo);
    if (Config::Flag("develop.zoom")) Object().Add<CMobileInputZoom>();
    // Signed up before OnStart loads the first scene, or the end of that load would pass
    // unnoticed. OnDestroy signs off again.
    SceneLoader::Loaded().Add(Action<const std::string&>::To(this, &CGame::UpdateCompleteLoadingLevel));
    gString::ProcessIllegalWords(ShippedText("Data/IllegalWords"));
    gString::ProcessForbidNames(ShippedText("Data/ForbidNames"));
    gString::ProcseeData(ShippedText("Data/Messages"));
}

void CGame::OnStart() {
    const auto data = SceneObject::Create("DataManagerObj");
    data->KeepOnLoad();
    data->Add<DataMgrs>();

    // The managers must exist from here on: the next lines fetch some of them and use them
    // unchecked.
    ManagerList::CreateAll();
    const auto downloads = Manager<CDownloadManager>();
    // Both receivers are in place before the first download is called for below, so its result has
    // somewhere to go.
    downloads->Initialize(kMaxRedownload,
                          FuncAfterDownloadDo::Do(this, DownloadRoutes::ProcessCompleteDownload),
                          FuncAfterDownloadDo::Do(this, DownloadRoutes::ProcessFailDownload));
    downloads->SetMaxDownloadPerOnceUpdate(kDownloadsAtOnce);
    Manager<CPackageVersionManager>()->DoCallDownload();  // the first screen's music waits for it
    DoLoadLevel(E_GameScene::LoginScreen);
    // With an empty address the two extra word lists aren't asked for.
    if (const std::string address = CDownloadManager::DownloadUrlPath(); !address.empty()) {
        Run(GBig5Fun::LoadExtraTWword(address));
        Run(GBig5Fun::LoadExtraCNword(address));
    }
    SaveSettings();
}

// Each run sets up the next one, so the single call in OnStart keeps it going: one second after a
// save that worked, sixty after one that failed.
void CGame::SaveSettings() { Delay(Settings::Save() ? kSaveEvery : kSaveAgain, &CGame::SaveSettings); }

// --- Every frame

void CGame::OnFrame() {
    // The question whether to quit comes only when no rule of GoBack has used the key.
    if (Input::KeyReleased(Input::Key::Back) && !GameSteps::GoBack()) DoAskQuit();
    // Stands before the next line on purpose: a change asked for in an earlier session is dropped
    // here, even if its last need has just been met, and can't load the map any more. A zero in
    // m_changeSession means there is nothing to compare.
    if (m_changeSession && m_changeSession != Session::Number() && InLoginScene()) CallOffEntry();
    // No open needs isn't enough by itself, for the value is also 0 when nobody has asked for a
    // change.
    if (m_bReadyChangePlayerScene && m_iChangePlayerSceneVal == 0) DoLoadLevel(E_GameScene::GameScene);
    GameSteps::EachFrame();
    CheckAndSetFormOnTop();
}

// A press brings the form to the front in which it lands, or the window of a house.
void CGame::CheckAndSetFormOnTop() {
    // With fewer than two forms there is no order to change.
    if (!Input::PressedNow() || UIHandle::GetCurrentAppearForm() < 2) return;
    // The press lands on some inner object, so the names of its parents are tried as well, up to
    // the root.
    for (auto object = Input::Pressed(); object; object = object->Parent())
        UIHandle::SetFormOnTop(object->Name());
}

// --- Scenes

void CGame::DoLoadLevel(E_GameScene eTarget) {
    // The value of the enum is the index, so the names must keep its order. at() throws for a
    // value beyond the third.
    constexpr std::array kScenes{"0_Game", "Login", "Map"};  // houses and fights are shown within the map
    const char* scene = kScenes.at(static_cast<size_t>(eTarget));
    if (eTarget == E_GameScene::LoginScreen) GameSteps::ForgetAccount();
    GameSteps::BeforeScene();
    // Calls still pending belong to the scene being left. Without this, a player who goes back to
    // the login within 0.3 seconds would get the steps of the map there.
    CancelDelayed(&CGame::DelayProcessInGame);
    CancelDelayed(&CGame::GiveUpSceneChange);
    m_bReadyChangePlayerScene = m_bInGame = false;
    m_iChangePlayerSceneVal = m_changeSession = 0;
    // The mark is only ever added here. A load of the map leaves it set, and DelayProcessInGame
    // takes it away.
    m_isNewcomer |= eTarget == E_GameScene::LoginScreen;
    // Must be set before the load starts, since UpdateCompleteLoadingLevel reads from it which
    // scene has come.
    m_rGameStatus = {eTarget, E_LoadingStatus::LoadingLevel};
    SceneLoader::Load(scene);
}

// During these steps IsLoading still answers true, while IsChangingPlayerScene doesn't look at
// them any more. InGame turns true only after the steps of the map have run.
void CGame::UpdateCompleteLoadingLevel() {
    m_rGameStatus.LoadingStatus = E_LoadingStatus::LogicInitialize;
    if (m_rGameStatus.SceneStatus == E_GameScene::LoginScreen) GameSteps::AfterLoginScene();
    if (m_rGameStatus.SceneStatus == E_GameScene::GameScene) {
        GameSteps::AfterGameScene();
        m_bInGame = true;
        Delay(kInGameDelay, &CGame::DelayProcessInGame);
    }
    GameSteps::AfterScene();
    Resources::UnloadAll();
    m_rGameStatus.LoadingStatus = E_LoadingStatus::Complete;
}

// exchange reads the mark and clears it in one go, so the first steps run once for a login, and
// before the ordinary ones. A map left before the delay is over doesn't use it up.
void CGame::DelayProcessInGame() {
    if (std::exchange(m_isNewcomer, false)) GameSteps::FirstInGame();
    GameSteps::InGame();
}

// Needs added before this call stay, as the value isn't reset here. Asking again starts the sixty
// seconds anew. The need for map data is entered before the preparation begins, so that it can't
// be put back after having been met. If the preparation refuses, the change is given up at once
// instead of running into the limit.
void CGame::StartChangePlayerGameScene() {
    m_bReadyChangePlayerScene = true;
    m_changeSession = Session::Number();
    CancelDelayed(&CGame::GiveUpSceneChange);
    Delay(kNeedLimit, &CGame::GiveUpSceneChange);
    AddChangePlayerGameSceneNeed(E_ChangePlrSceneNeed::MapData);
    const auto player = QZ::InGamePlayer();
    if (!Manager<CGroundDataManager>()->PrepareNextGround(player ? player->DataSceneNum : 0))
        GiveUpSceneChange();
}

// A need is a bit and not a count: added twice, it is still gone after one removal. With bits 1
// and 4 the value is 5; taking 4 away leaves 1, and the change goes on waiting.
void CGame::AddChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed) {
    m_iChangePlayerSceneVal |= static_cast<unsigned>(eNeed);
}

// A cancelled need ends the whole change, but only while one is waiting; otherwise just the bit
// goes.
void CGame::DecChangePlayerGameSceneNeed(E_ChangePlrSceneNeed eNeed, bool bCancel) {
    m_iChangePlayerSceneVal &= ~static_cast<unsigned>(eNeed);
    if (bCancel && m_bReadyChangePlayerScene) GiveUpSceneChange();
}

// m_changeSession is left alone, so OnFrame can still call off the entry when the session number
// moves on afterwards.
void CGame::CallOffSceneChange() {
    CancelDelayed(&CGame::GiveUpSceneChange);
    m_bReadyChangePlayerScene = false;
    m_iChangePlayerSceneVal = 0;
    Manager<CGroundDataManager>()->DoClear();
}

// Who has left the login meanwhile, or lost his line there, doesn't get into the game any more. What has come
// of his account is not for the next one.
void CGame::CallOffEntry() {
    // No scene is loaded on this way, so the login must be put right by hand: ForgetAccount stops
    // the music and AfterLoginScene starts it again. The zero keeps OnFrame from doing it all
    // again in the next frame.
    CallOffSceneChange();
    m_changeSession = 0;
    GameSteps::ForgetAccount();
    GameSteps::AfterLoginScene();
}

void CGame::GiveUpSceneChange() {
    CallOffSceneChange();
    Log::Warning("CGame", "what the next map needs could not be fetched");
    ShowWarning(gString::STR(kNoMap), Callback::To(this, &CGame::DisconnectToLogin), {});
}

// --- Ways out

void CGame::Ask(int text, void (CGame::*confirmed)()) {
    // Cancelling gets a callback that does nothing, where GiveUpSceneChange passes an empty one:
    // here the player may simply stay.
    ShowWarning(gString::STR(text), Callback::To(this, confirmed), Callback::Do(this, [] {}));
}

void CGame::DoAskQuit() { Ask(kAskQuit, &CGame::OnQuit); }
void CGame::DoAskLogout() { Ask(kAskLogout, &CGame::OnConfirmLogout); }
void CGame::OnQuit() { App::Quit(); }

// Auto play is stopped and the records are saved while the line and the account are still there.
// DoLoadLevel then forgets the account, so nothing of it can be saved after that.
void CGame::OnConfirmLogout() {
    Manager<CAutoPlayManager>()->DoStopWork(/*bSendGS=*/true);
    Manager<LoginRecords>()->ChangeGSDoSave();
    Manager<CConnect>()->DoDisconnect();
    DoLoadLevel(E_GameScene::LoginScreen);
}

// Clears what the old connection has left on the screen but stays in the scene; where to go next
// is up to the caller.
void CGame::Disconnect() {
    Manager<CConnect>()->DoDisconnect();
    Manager<Announcements>()->Clear();
    Manager<ChatBuffer>()->Clear();
    Manager<CFlyMsgManager>()->OnLogoutClear();
    Form<CBlackMask>()->LeaveRegDisappear(kConnection);
}

// At the login no scene is loaded again. The screen is told instead, if it exists.
void CGame::DisconnectToLogin() {
    Disconnect();
    if (!InLoginScene())
        DoLoadLevel(E_GameScene::LoginScreen);
    else if (const auto screen = CUI_Login::Instance())
        screen->RevConfirmNoAccountExist();
}

void CGame::DisconnectToLoginOther() {
    // Set first, because the next call may already load the login.
    Manager<LoginRecords>()->FStartAtLoginOther = true;
    DisconnectToLogin();
}

// The object is kept over scene loads, so it has to be destroyed by hand. That comes last, since
// OnDestroy takes down the managers used by the lines before.
void CGame::DisconnectTo0_Game() {
    Disconnect();
    DoLoadLevel(E_GameScene::None);
    Destroy(&Object());
}

// The forms are finished while the managers still exist, and the data tables go after the
// managers. The static values at the end don't belong to the object, so they would keep their old
// contents if they weren't reset here.
void CGame::OnDestroy() {
    App::RemoveOverlay(this);
    QZ::SetGameClosed(true);
    SceneLoader::Loaded().Remove(this, &CGame::UpdateCompleteLoadingLevel);
    Settings::Save();
    UIHandle::OnGameFinalize();
    ManagerList::DestroyAll();
    Destroy(World::Find("DataManagerObj"));
    GBig5Fun::Reset();
    gRoleConst::SetServer(0);
    gRoleConst::SetLimits({});
    CBaseClientObj::FreeAll();
    Resources::UnloadAll();
}

// --- For the connection

// Only another scene counts: a new place in the next one waits for that one's map, too.
bool CGame::MovesOn(const PacketText& message) const {
    // The reads depend on their order: the id comes first, then the scene number, and && stops at
    // the first part that doesn't fit. For a player in scene 5, a message about him that names 5
    // gives false, one that names 6 gives true.
    PacketReader in(message);
    in.Skip(1);
    return IsOneOf(in.Type(), {7, 12}) && IsMe(in.Read<int32_t>()) &&
           in.Read<uint16_t>() != QZ::InGamePlayer()->SceneNum();
}

void CGame::ShowWarning(const std::string& text, Callback confirm, Callback cancel) {
    Form<CUI_WarningMsgForm>()->showMsg(std::move(confirm), std::move(cancel), text);
}

// The mask is held under this name, so OnConnected and Disconnect must release it under the same
// one.
void CGame::CoverScreen() { Form<CBlackMask>()->RegisterAppear(kConnection); }
void CGame::EndWaiting() { CUI_Login::EndWaiting(); }

// What was said of the last connection is over.
void CGame::OnConnected() {
    // Only a box without a way to cancel is withdrawn; a question the player can still decline
    // stays open.
    const auto box = Form<CUI_WarningMsgForm>();
    if (!box->CanCancel()) box->Withdraw(this);
    Form<CUI_MaintainForm>()->Disappear();
    Form<CBlackMask>()->LeaveRegDisappear(kConnection);
}

void CGame::CallUpgradeAPK() { UpgradePage::Call(); }
void CGame::OpenMemberPage() { MemberPage::OpenForPlayer(); }

bool CGame::IsRelogin() const { return Manager<CAutoPlayManager>()->m_bIsRelogin; }
void CGame::ClearReloginSetting() { Manager<CAutoPlayManager>()->ClearReloginSetting(); }
bool CGame::HasShownMaintenance() { return Form<CUI_MaintainForm>()->TakeShowMSMsg(); }
