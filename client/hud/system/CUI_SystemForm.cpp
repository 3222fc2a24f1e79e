/*
 * Runs the system form: switches, volumes, side panels, logging out and the way back to the
 * birthplace or an inn. OnCreateDo ties the buttons to their actions, and OnAppearDo fills in what
 * depends on the server and the player. Switches go through CSystemFlagManager, whose onChange
 * leads back to ShowSwitches, so the pictures follow the flags and not the clicks. The way back
 * asks two questions in the dialogue box, and only the second OK sends the request.
 */
#include "client/hud/system/CUI_SystemForm.h"

#include "client/base/app/CAudioManager.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/fightui/CUI_FightReviewForm.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/hud/system/SystemPanels.h"
#include "client/hud/system/VipPanel.h"
#include "client/login/MemberPage.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace gGameSysConst;
using gString::STR;

namespace {

const MainButton<CUI_SystemForm> kButton("Btn_BackGround_2/Btn_6");

// One click changes a volume by this much, with a minus for the buttons that lower it.
constexpr float C_ChangVolumAmount = 0.05f;
constexpr int kNotOpenYet = 1700011, kNoStory = 2491001;
constexpr int kWhereTo = 1200179, kBirthplace = 1200180, kInn = 1200181, kReallyTo = 1200182,
              kNoInn = 1200183, kQuestionMark = 40202;

// OnCreateDo links the buttons from this table and ShowSwitches draws them from it, so a further
// switch needs just a row. Pictures come as a pair; rows without them are drawn by ShowOnOrOff.
constexpr struct {
    const char* button;
    SystemFlag flag;
    const char *on = nullptr, *off = nullptr;  // for those with pictures of their own
} kSwitches[] = {
    {"Btn_PK", C_SystemFlag_PK, "Btn_On_5-02", "Btn_Off_5-02"},
    {"Btn_JoinFight", C_SystemFlag_JoinFight},
    {"Btn_TradeItem", C_SystemFlag_Trade},
    {"Btn_BGM", C_SystemFlag_BGM},
    {"Btn_SEB", C_SystemFlag_SEB},
    {"Btn_Group", C_SystemFlag_Team},
    {"Btn_tent", C_SystemFlag_CampActiveStatus, "Btn_On_4-01", "Btn_Off_4-01"},
    {"Btn_OthersName", C_SystemFlag_OthersName},
    {"Btn_OthersPlayer", C_SystemFlag_OthersPlayer},
};

// Why the player can't be taken away from here; 0 when nothing is in the way.
int ReturnRefusal(const Cplayer& player) {
    constexpr int kInHouse = 90237, kNotFrom10009 = 90238, kNotFrom10004 = 90239, kKeepsStall = 90232,
                  kInVehicle = 90235, kFishes = 90233, kGathers = 90341, kNoTravel = 60065;
    const uint16_t scene = player.SceneNum();
    // All the conditions are worked out before FirstReason gets them, so none may rely on an
    // earlier one being false. Their order matters when several hold at once.
    return FirstReason({
        {gGameRuleFunc::IsFurSysSceneNum(scene), kInHouse},
        {scene == 10009, kNotFrom10009},
        {scene == 10004, kNotFrom10004},
        {player.KeepsStall(), kKeepsStall},
        {player.isTrafficTool() != E_TrafficUse::None, kInVehicle},
        {player.isDoFishing, kFishes},
        {player.m_bisAutoGather, kGathers},
        {player.m_byTraOrgIdx != 0, Texts::kInCrew},
        {DataMgrs::SceneData->IsNoTravel(scene), kNoTravel},
    });
}

}  // namespace

// Automatic play and the server change switches, too.
void CUI_SystemForm::OnCreate() {
    CBaseForm::OnCreate();
    // ShowSwitches redraws the whole table, so it has no use for the number that comes with the
    // change.
    if (const auto flags = Manager<CSystemFlagManager>())
        flags->onChange.Add(Action<int>::To(this, &CUI_SystemForm::ShowSwitches));
}

template <class View>
void CUI_SystemForm::AddPanel(const char* path, const char* button) {
    // A template that lacks the panel or its button simply goes without the pair. The view is
    // added to the panel's own object, which is why it can be found later under the same path.
    const auto panel = Child(path);
    const auto opener = Child<Button>(button);
    if (!panel || !opener) return;
    const Ref<SystemPanel> view = panel->Add<View>();
    opener->onClick.Set(Callback::To(view, &SystemPanel::Open));
}

void CUI_SystemForm::OnCreateDo() {
    const auto does = [&](const char* name, auto action) {
        if (const auto button = Child<Button>(name)) button->onClick.Set(Callback::Do(this, action));
    };
    // The flag travels as an int with the click, and Switch turns it back.
    for (const auto& one : kSwitches) OnClick(one.button, &CUI_SystemForm::Switch, int{one.flag});
    // The first argument picks the music, false the sounds; the second is the step.
    OnClick("Btn_AddBGM", &CUI_SystemForm::ChangeVolume, true, C_ChangVolumAmount);
    OnClick("Btn_DecBGM", &CUI_SystemForm::ChangeVolume, true, -C_ChangVolumAmount);
    OnClick("Btn_AddSEB", &CUI_SystemForm::ChangeVolume, false, C_ChangVolumAmount);
    OnClick("Btn_DecSEB", &CUI_SystemForm::ChangeVolume, false, -C_ChangVolumAmount);
    OnClick("Btn_Return", &CUI_SystemForm::OnClickReturn);
    OnClick("Btn_fight", &CUI_SystemForm::OnClickReviewFight);
    for (const char* name : {"Btn_Close", "Btn_X"}) OnClick(name, &CUI_SystemForm::Disappear);
    for (const char* name : {"Btn_Channel", "Btn_RoleInfo", "Btn_FightCamera", "Btn_BlackList"})
        does(name, [] { Tell(kNotOpenYet); });
    does("Btn_LogOut", [] { Manager<GameRoot>()->DoAskLogout(); });
    does("Btn_Exit", [] { Manager<GameRoot>()->DoAskQuit(); });
    does("Btn_BindMember", [] { MemberPage::IsOffered() ? MemberPage::OpenForPlayer() : Tell(kNotOpenYet); });
    // The story can only be hurried on while there is a step in progress; otherwise the player is
    // told that there is none.
    does("Btn_ForceDelivery", [] {
        const auto events = Manager<CEventManage>();
        events->Step() ? events->GoOnAtOnce() : Tell(kNoStory);
    });

    AddPanel<ServerPanel>("ChangeServer", "Btn_ChangeServer");
    AddPanel<TitlePanel>("ChangeTitle", "Btn_ShowTitle");
    AddPanel<VipPanel>("VIP_FORM", "Btn_VIP");
    AddPanel<GiftCodePanel>("SerialExchange", "Btn_SerialExchange");
    AddPanel<DownloadPanel>("Form_downloading", "Btn_Download");
    AddPanel<DeleteAccountPanel>("Password_Input", "Btn_Deleteaccount");
}

void CUI_SystemForm::OnAppearDo() {
    const auto server = Manager<ServerSettings>();
    // Asked at each showing, so that a change in the server's settings is seen the next time the
    // form opens.
    g_Func::SetGOActive(Child("Btn_VIP"), server->CheckFunctionSwitch(E_FunctionSwitch::VIP));
    for (const char* name : {"Btn_SerialExchange", "Btn_BindMember"})
        g_Func::SetGOActive(Child(name), !server->isReview());
    // The label goes together with its button, or it would stand there alone.
    for (const char* name : {"Btn_OthersPlayer", "Label_Player"})
        g_Func::SetGOActive(Child(name), server->DBShowAllOtherPlayers());

    const auto player = QZ::InGamePlayer();
    const std::string line = ServerPanel::CurrentName();
    g_Func::SetLabelShow(Child<Label>("Label_Account"), player ? player->m_strAccount : "");
    g_Func::SetLabelShow(Child<Label>("Label_Ver"), Format("[4D6395]目前版本[000000]   v{0}.{1}",
                                                           gConst::C_Version, gConst::C_SubVersion));
    // Without a name the whole label is empty, so the heading doesn't stand with nothing behind
    // it.
    g_Func::SetLabelShow(Child<Label>("Label_Server"),
                         line.empty() ? "" : "[4D6395]目前分流[000000]   " + line);
    // ShowSwitches does nothing while the form is hidden, so changes from that time are caught up
    // here.
    ShowSwitches();
    ShowVolumes();
}

// No password waits in a form that is out of sight.
void CUI_SystemForm::AfterShowStateChange() {
    // Runs for showing as well as for hiding, and only the latter closes the panel.
    if (Visible()) return;
    if (const auto panel = Child<DeleteAccountPanel>("Password_Input")) panel->Close();
}

void CUI_SystemForm::ClearSerialInput() {
    if (const auto panel = Child<GiftCodePanel>("SerialExchange")) panel->Clear();
}

// --- Switches and volumes

void CUI_SystemForm::Switch(int flag) {
    // The picture isn't changed here; that is left to onChange, which OnCreate has tied to
    // ShowSwitches.
    Manager<CSystemFlagManager>()->SwitchFlag(static_cast<SystemFlag>(flag));
}

void CUI_SystemForm::ShowSwitches() {
    if (!Visible()) return;
    for (const auto& [name, flag, on, off] : kSwitches) {
        const auto button = Child<Button>(name);
        const int state = Manager<CSystemFlagManager>()->GetSwitchFlagStatus(flag);
        if (!button) continue;
        // With pictures of its own a switch shows the "on" one for any state but off. Without
        // them, a state that is neither on nor off leaves the button as it is.
        if (const char* picture = state == C_SystemFlag_Off ? off : on)
            button->SetPictures(picture, picture, picture);
        else if (state == C_SystemFlag_On || state == C_SystemFlag_Off)
            ShowOnOrOff(button, state == C_SystemFlag_On);
    }
}

void CUI_SystemForm::ChangeVolume(bool music, float step) {
    const auto audio = Manager<CAudioManager>();
    music ? audio->ChangeBGMVolum(step) : audio->ChangeSEBVolum(step);
    // The bars are read back from the manager, so they show the volume it really has and not the
    // step that was asked for.
    ShowVolumes();
}

void CUI_SystemForm::ShowVolumes() {
    SetFill(Child<Sprite>("Bar_BGMVol"), Manager<CAudioManager>()->BGMVol());
    SetFill(Child<Sprite>("Bar_SEBVol"), Manager<CAudioManager>()->SEBVol());
}

// --- The way back

void CUI_SystemForm::OnClickReturn() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    // Checked before the question is asked, so the player isn't offered a choice that can't be
    // carried out from here.
    if (const int refusal = ReturnRefusal(*player)) return Tell(refusal);
    const auto box = Form<TSe_TalkMsgFormPlus>();
    // This showMsg takes no speaker, so the player has to be named just before it.
    box->SetTalkingHuman(player, /*bShowFacePic=*/false);
    // The order of the two choices gives the index that OnSelectRebornPos gets: 0 is the
    // birthplace, 1 the inn. Close brings this form back.
    box->showMsg(Action<int>::To(this, &CUI_SystemForm::OnSelectRebornPos),
                 Callback::To(this, &CUI_SystemForm::Appear), STR(kWhereTo), {STR(kBirthplace), STR(kInn)});
    Disappear();
}

void CUI_SystemForm::OnSelectRebornPos(int idx) {
    const bool inn = idx == 1;
    // Without an inn nothing is sent, and this form isn't opened again.
    if (inn && !QZ::InGamePlayer()->HasInnScene) return Tell(kNoInn);
    // `inn` is captured by value, because this runs only at the OK, long after the method has
    // returned. The last byte is 2 for the inn and 1 for the birthplace.
    const auto go = [inn] {
        Manager<CConnect>()->SedMessage(5, 17, PacketWriter().Write<uint8_t>(inn ? 2 : 1));
    };
    const std::string question = STR(kReallyTo) + STR(inn ? kInn : kBirthplace) + STR(kQuestionMark);
    // The first question is still in the queue while this runs, since Answer closes it only
    // afterwards; this one then comes up behind it. Cancel leads back to this form, and the same
    // question isn't queued twice.
    Form<TSe_TalkMsgFormPlus>()->showMsg(Callback::Do(this, go), Callback::To(this, &CUI_SystemForm::Appear),
                                         std::string(Trim(question)), /*bNoRepeat=*/true);
}

void CUI_SystemForm::OnClickReviewFight() {
    Form<CUI_FightReviewForm>()->Appear();
    Disappear();
}
