/*
 * Lists what the parts of the client do at the turns of its life: each frame, the back key, before
 * and after a scene, on entering a map, and when an account is left. CGame decides when a list
 * runs. Most lists are tables of steps which Run goes through from top to bottom, so the order of
 * the rows is the order of the work. A step made by Let looks up its object at that moment and
 * does nothing if there is none.
 */
#include "client/game/GameSteps.h"

#include <functional>
#include <span>

#include "client/activities/CActivityListManage.h"
#include "client/activities/CActivityManage.h"
#include "client/activities/gifts/CCheckinManage.h"
#include "client/activities/gifts/COnlineLotteryManager.h"
#include "client/activities/sky/CFireWorksManager.h"
#include "client/activities/sky/CStarSystemManager.h"
#include "client/base/app/CBaseManage.h"
#include "client/base/app/MethodMonitor.h"
#include "client/base/app/Owner.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/Session.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/resources/CUI_DownLoadCheck.h"
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/CLoadingScreen.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/SceneEffects.h"
#include "client/events/CEventManage.h"
#include "client/events/CGroundGoodManager.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CJoinFightManager.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fight/show/CFightLight.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"
#include "client/growth/CHangingNetManager.h"
#include "client/house/TGdUtensil.h"
#include "client/household/storage/CStorageManager.h"
#include "client/hud/CMainForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/CUI_Form_Announcement.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/CUI_MaintainForm.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/HintMarks.h"
#include "client/login/CUI_Login.h"
#include "client/map/CFootPrintManager.h"
#include "client/map/CMap.h"
#include "client/map/CUI_MiniMapForm.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "engine/core/World.h"
#include "engine/draw/Screen.h"
#include "engine/resource/Config.h"
#include "engine/widgets/DragItem.h"

namespace {

// The name serves twice in Run, for the time measured and for the guard.
struct Step {
    std::string where;
    std::function<void()> run;
};

// A method of the one object of a class, if there is one.
template <class T, class B>
Step Let(void (B::*method)()) {
    // The owner is looked up inside the function, so a static table never holds an object that has
    // gone meanwhile. T and B are separate because an inherited method such as
    // CBaseForm::Disappear has the type of its base, while the object wanted is of the derived
    // class.
    return {TypeOf<T>().Name(), [method] {
                if (const auto owner = Owner<T>()) (*owner.*method)();
            }};
}

// The map is found by its name until it has made itself the current one.
void PrepareMap() {
    // GetOrAdd, so that a map that already has its component doesn't get a second one. Without a
    // map object nothing is prepared.
    if (const auto map = World::Find("UI Root/Map")) map->GetOrAdd<CMap>()->MainEveScenePrepare();
}

// Each step has its own sample, which ends with its turn of the loop, and its own guard, so time
// and trouble are put down to a single step.
void Run(std::span<const Step> steps) {
    for (const Step& step : steps) {
        const MethodMonitor::Sample sample(step.where);
        Log::Guard(step.where, step.run);
    }
}

}  // namespace

// Called by CGame in every frame, also at the login and while a change of scene waits. The table
// is static, so its functions aren't built again each time.
void GameSteps::EachFrame() {
    static const Step steps[] = {
        Let<CConnect>(&CConnect::DoUpdate),
        Let<CEventManage>(&CEventManage::DoUpdate),
        Let<CHumManage>(&CHumManage::DoUpdate),
        Let<CStorageManager>(&CStorageManager::UpdateCheck),
    };
    Run(steps);
}

// The rules go from the most pressing to the most general: a drag, a fight, the boxes, a choice on
// the map, and the open forms last. If none takes the key, CGame asks whether to quit.
bool GameSteps::GoBack() {
    // The first one that answers true ends it.
    static const std::function<bool()> rules[] = {
        [] { return DragItem::CancelAll() || TGdUtensil::CancelDrag(); },
        [] {
            // While the mask is up the fight isn't asked to end, and the key falls through to the
            // next rule, the one for the box.
            const auto fight = Manager<CFightManager>();
            const bool isOver = Form<CBlackMask>()->Visible();  // with the line: only the box leads on
            return !isOver && fight && fight->RequestQuit();
        },
        [] {
            const auto box = Form<CUI_WarningMsgForm>();
            if (!box->Visible()) return false;
            // A box that can't be cancelled uses up the key all the same. Otherwise the key would
            // close something behind the box, or bring up the question about quitting over it.
            if (box->CanCancel()) box->DoClickCancel();
            return true;
        },
        [] {
            const auto box = Form<CUI_PopInfo>();
            if (!box->Visible()) return false;
            box->PopInfoClose();
            return true;
        },
        CMap::CancelChoosing,  // what the next tap on somebody would be for
        [] {
            // No main screen counts as nothing closed, and the key goes on to the last rule.
            const auto screen = CMainForm::Instance();
            return screen && screen->HasClosePopInfo();
        },
        UIHandle::HasCloseOneAppearForm,
    };
    for (const auto& rule : rules) {
        // Set back for each rule, so one that breaks off before its answer counts as a no and the
        // next gets its turn.
        bool done = false;
        Log::Guard("back key", [&] { done = rule(); });
        if (done) return true;
    }
    return false;
}

// Runs before the new scene is asked for. The five forms moved to a safe parent are the same five
// that AfterScene moves back, so a form added to one list belongs in the other. The loading screen
// comes up only after the remaining forms have been closed.
void GameSteps::BeforeScene() {
    static const Step steps[] = {
        // First, since it shows forms again.
        Let<CMovieObjDataManager>(&CMovieObjDataManager::ResetMovieState),
        Let<CUI_WarningMsgForm>(&CBaseForm::MoveToSafeParent),
        Let<CBlackMask>(&CBaseForm::MoveToSafeParent),
        Let<CShortMsgForm>(&CBaseForm::MoveToSafeParent),
        Let<CUI_DownLoadCheck>(&CBaseForm::MoveToSafeParent),
        Let<CUI_MaintainForm>(&CBaseForm::MoveToSafeParent),
        Let<TSe_TalkMsgFormPlus>(&TSe_TalkMsgFormPlus::ChangeSceneDo),
        Let<CJoinFightManager>(&CJoinFightManager::ClearSelect),
        Let<CUI_HotKeyForm>(&CBaseForm::Disappear),
        Let<CUI_MiniMapForm>(&CBaseForm::Disappear),
        Let<SceneEffects>(&SceneEffects::ForgetDownloads),
        Let<CUI_NewChatMsgForm>(&CBaseForm::Disappear),
        Let<CUI_AutoPlayForm>(&CBaseForm::Disappear),
        Let<CHumManage>(&CHumManage::HideAllOtherPlayer),
        Let<CFireWorksManager>(&CFireWorksManager::ChangeSceneDo),
        Let<CStarSystemManager>(&CStarSystemManager::DoDisappear),
        {"forms", UIHandle::DisappearAllCanCloseForm},
        Let<CLoadingScreen>(&CLoadingScreen::Show),
        Let<CDownloadManager>(&CDownloadManager::LeaveScene),
        Let<CStreamManager>(&CStreamManager::ClearNeedDeleteStreams),
    };
    Run(steps);
}

// Runs after the steps of the login or the map, so the loading screen still covers those. It is
// hidden only when the five forms are back in their place.
void GameSteps::AfterScene() {
    static const Step steps[] = {
        Let<CUI_WarningMsgForm>(&CBaseForm::MoveBackToFormRoot),
        Let<CBlackMask>(&CBaseForm::MoveBackToFormRoot),
        Let<CShortMsgForm>(&CBaseForm::MoveBackToFormRoot),
        {"login", CUI_Login::EndWaiting},
        Let<CStreamManager>(&CStreamManager::ClearNeedDeleteStreams),
        {"fight lights", CFightLight::ClearFightLightStream},
        Let<CUI_DownLoadCheck>(&CBaseForm::MoveBackToFormRoot),
        Let<CUI_MaintainForm>(&CBaseForm::MoveBackToFormRoot),
        Let<CLoadingScreen>(&CLoadingScreen::Hide),
        {"first picture", [] { Screen::ShowOnlyWhole(1.5); }},
        Let<TSe_TalkMsgFormPlus>(&TSe_TalkMsgFormPlus::ChangeSceneDo),
    };
    Run(steps);
}

// CallOffEntry runs this too, without any load, so a step added here must also work on a login
// screen that is already open.
void GameSteps::AfterLoginScene() {
    static const Step steps[] = {
        {"music", [] { QZ::PlayBGM("BGM0013"); }},
    };
    Run(steps);
}

// The order matters: PrepareMap gives the map its component, and only then can the step for CMap
// find it. The events are loaded before the map is given them. A step placed too early would be
// passed over silently, as Let doesn't report a missing object.
void GameSteps::AfterGameScene() {
    static const Step steps[] = {
        Let<CUI_HotKeyForm>(&CBaseForm::Appear),
        {"map", PrepareMap},
        Let<CEventManage>(&CEventManage::LoadEvent),
        Let<CMap>(&CMap::SetEvent),
        Let<CUI_MiniMapForm>(&CUI_MiniMapForm::LoadMiniMap),
        Let<CFootPrintManager>(&CFootPrintManager::LoadFootPrintSetting),
        Let<CHumManage>(&CHumManage::AddOtherPlayersAllToScene),
        Let<COnlineLotteryManager>(&COnlineLotteryManager::CheckAndSetLotteryBtnActive),
        {"GM console",
         [] {
             // The setting is looked at on each entry to a map.
             if (Config::Flag("develop.gmConsole")) QZ::InstanceGameObject("GM_Console", QZ::FormRoot());
         }},
    };
    Run(steps);
}

// Runs 0.3 seconds after each map has been loaded, not just after the first. If the player leaves
// sooner, DoLoadLevel cancels the call.
void GameSteps::InGame() {
    static const Step steps[] = {
        Let<SceneEffects>(&SceneEffects::ShowThoseOfScene),
        Let<CPkManager>(&CPkManager::ShowMainformPKBtnMsg),
        Let<COrgOccupiedBattleMgr>(&COrgOccupiedBattleMgr::ShowMarks),
        Let<CMainForm>(&CMainForm::PlayMarquee),
        Let<HintMarks>(&HintMarks::LoadShopHint),
        {"chat",
         [] {  // the end of a cut-scene shows it with the main screen
             const auto screen = CMainForm::Instance();
             // Only a main screen that exists and is inactive holds the chat back; with none at
             // all it still appears.
             if (!screen || screen->Object().IsActive()) Form<CUI_NewChatMsgForm>()->Appear();
         }},
        Let<CGroundGoodManager>(&CGroundGoodManager::CheckSpecDoorItem),
        Let<CActivityListManage>(&CActivityListManage::SendUpdateActionListInfo),
        {"challenge", CActivityManage::ShowPKSign},
        Let<CCheckinManage>(&CCheckinManage::OnInGame),
        Let<CFightReviewManage>(&CFightReviewManage::LoadSave),
    };
    Run(steps);
}

// Runs once for a login, just before InGame on the first map. What must happen again on later maps
// belongs there instead.
void GameSteps::FirstInGame() {
    static const Step steps[] = {
        Let<CMissionGuideManager>(&CMissionGuideManager::OnCompleteLoginInGame),
        Let<CHangingNetManager>(&CHangingNetManager::OnLogin),
        Let<CAutoPlayManager>(&CAutoPlayManager::DelayDoStartAutoPlayWork),
        Let<HintMarks>(&HintMarks::LoadDupRedHintStatus),
        Let<TSe_TalkMsgFormPlus>(&TSe_TalkMsgFormPlus::GetNews),
    };
    Run(steps);
}

// Also runs when the client starts, as loading the login always leads here. A ResetOnLogout must
// therefore cope with there having been no account at all. The session ends first, then the
// managers are reset, and the forms go last.
void GameSteps::ForgetAccount() {
    static const Step steps[] = {
        {"session", Session::End},
        {"music", QZ::StopBGM},
        Let<CShortMsgForm>(&CBaseForm::Disappear),
    };
    Run(steps);
    // The loop works on a copy of the list, so a reset that adds a component doesn't upset it.
    // Only components derived from CBaseManage are reset; one of another kind keeps its data from
    // one account to the next, unless a step above clears it.
    for (Component* component : std::vector(Managers::Root()->Components()))
        if (auto* manager = dynamic_cast<CBaseManage*>(component))
            Log::Guard(manager->ClassText(), [&] { manager->ResetOnLogout(); });
    // What tells why the player is back at the login stays, and which news have been read.
    UIHandle::EndForms({&TypeOf<CUI_WarningMsgForm>(), &TypeOf<CBlackMask>(), &TypeOf<CUI_DownLoadCheck>(),
                        &TypeOf<CUI_MaintainForm>(), &TypeOf<CUI_Form_Announcement>()});
}
