/*
 * Turns taps on numbered buttons into poses and emotions of the player's own figure and reports
 * them to the server. OnCreateDo wires the tabs and buttons; a pose goes through DoSelectAction,
 * which has the pet strike it too, an emotion through DoSelectEmotion. Both change the figure at
 * once, without waiting for an answer. An emotion that comes in from the server goes through
 * RevEmotion, which shows the number as it is.
 */
#include "client/actions/CUI_EmotionActionForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/CAutoGatherManage.h"
#include "engine/widgets/Toggle.h"

namespace {

const MainButton<CUI_EmotionActionForm> kButton("Btn_20");

using enum E_Pose;
// The index is the button's number, so the order must match the buttons: Btn_Action_3 gives
// Prepare, Btn_Action_15 gives Run. Entry 0 only fills the place before the first button.
constexpr E_Pose C_ActionBun_To_RJ[] = {None,  Walk, Stand,     Prepare,  Lie,   Defend, Hit,  Long,
                                        Short, Jump, ShortSpec, LongSpec, Magic, Sit,    Wave, Run};
constexpr int kHandsAreFull = 1709602;
// In messages and for SetEmotion the numbers start at 101: button 5 is emotion 105, and the last
// is 124.
constexpr uint8_t kEmotions = 24, kBeforeFirstEmotion = 100;

bool IsBusy(const Cplayer& me) {
    return me.m_bUseHangingNet || me.m_bisAutoGather || me.isDoFishing || me.isVender || me.isStallPet ||
           me.isStallUtensil || me.wSportFurID != 0 || Manager<CAutoGatherManage>()->IsAutoGather();
}

// Who has no pictures for it stands.
E_Pose Strike(CBaseRoleAction& figure, E_Pose pose) {
    if (!figure.CheckCanChangePose(pose, 0)) pose = Stand;
    figure.SetPose(pose);
    return pose;
}

}  // namespace

void CUI_EmotionActionForm::OnCreateDo() {
    for (const auto& [tabName, page] :
         {std::pair{"Tog_ActionSelect", "Action"}, {"Tog_EmotionSelect", "Emotion"}})
        if (const auto tab = Child<Toggle>(tabName)) {
            tab->onChange.Set(Action<Ref<Toggle>>::To(this, &CUI_EmotionActionForm::ShowPage, Child(page)));
            // Called once by hand, so that the page and the tab's pictures fit the toggle's state
            // before its first change.
            ShowPage(Child(page), tab);
        }
    OnClick("Btn_Close", &CUI_EmotionActionForm::Disappear);
    for (uint8_t n = 1; n < std::size(C_ActionBun_To_RJ); ++n)
        OnClick(Format("Btn_Action_{0:D}", n), &CUI_EmotionActionForm::DoSelectAction, n);
    for (uint8_t n = 1; n <= kEmotions; ++n)
        OnClick(Format("Btn_mood_{0:D}", n), &CUI_EmotionActionForm::DoSelectEmotion, n);
}

void CUI_EmotionActionForm::ShowPage(Ref<SceneObject> page, Ref<Toggle> tab) {
    g_Func::SetGOActive(page, tab->Value());
    g_Func::SetGOActive(tab->Object().Child("parent_PageName_Light"), tab->Value());
    g_Func::SetGOActive(tab->Object().Child("parent_PageName_Dark"), !tab->Value());
}

void CUI_EmotionActionForm::DoSelectAction(uint8_t byAction) {
    const auto me = QZ::InGamePlayer();
    const auto figure = me ? me->Role() : nullptr;
    const E_Pose wanted = byAction < std::size(C_ActionBun_To_RJ) ? C_ActionBun_To_RJ[byAction] : None;
    if (!figure || wanted == None || !me->Arrive()) return;
    if (IsBusy(*me) || figure->NowForcePose() != None) return Tell(kHandsAreFull);
    if (wanted == figure->CurrPose()) return;
    // Strike may fall back to Stand, and the pet and the server get that result, not the wish: if
    // Wave can't be struck, Stand is sent. The pet is checked again for itself, and its own
    // fallback is not sent.
    const E_Pose pose = Strike(*figure, wanted);
    if (const auto pet = me->m_cGoFightNpc ? me->m_cGoFightNpc->CurrentShowObj() : nullptr) {
        Strike(*pet, pose);
        pet->SetDirection(figure->Direction());
    }
    me->C_GSSendChangePose(CBaseRoleAction::GetRj(pose, figure->Direction()));
}

void CUI_EmotionActionForm::DoSelectEmotion(uint8_t byEmotion) {
    const auto me = QZ::InGamePlayer();
    if (!me || !me->Role() || byEmotion < 1 || byEmotion > kEmotions) return;
    me->Role()->SetEmotion(kBeforeFirstEmotion + byEmotion);
    Manager<CConnect>()->SedMessage(32, 1, PacketWriter().Write<uint8_t>(kBeforeFirstEmotion + byEmotion));
}

void CUI_EmotionActionForm::RevEmotion(PacketReader& in) {
    // This has to come first, as it takes the player from the packet; the emotion's byte follows.
    const auto player = ReadPlayer(in);
    if (player && player->Role() && !player->bIsBridal) player->Role()->SetEmotion(in.Read<uint8_t>());
}
