/*
 * Shows the state of the pet that goes with the player. The parts are looked up once on creation.
 * After that the frame handler hides the panel without a pet or during a fight, fills the bars for
 * HP and SP directly, and has the experience and level redone only when one of the values behind
 * them has changed.
 */
#include "client/ui/FollowerPanel.h"

#include "client/actions/CFollowNpc.h"
#include "client/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/types/LevelRules.h"
#include "client/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<FollowerPanel> kName;

namespace {

void ShowBar(Ref<Sprite> bar, int value, int most) {
    // A maximum of zero or less gives an empty bar instead of a division by zero.
    if (bar) bar->SetFill(most > 0 ? static_cast<float>(value) / static_cast<float>(most) : 0);
}

}  // namespace

void FollowerPanel::OnCreate() {
    m_Panel_FNpcStatus = Child("FNpcStatus");
    m_Icon_FNpcHead = Child<Sprite>("FNpcStatus/Icon_Head");
    m_Label_FNpcLv = Child<Label>("FNpcStatus/Label_Lv");
    m_Bar_FNpcHp = Child<Sprite>("FNpcStatus/Bar_Hp");
    m_Bar_FNpcSp = Child<Sprite>("FNpcStatus/Bar_Sp");
    m_Bar_FNpcExp = Child<Sprite>("FNpcStatus/Bar_Exp");
    m_Label_FNpcExp = Child<Label>("FNpcStatus/Label_Exp");
}

void FollowerPanel::OnFrame() {
    const auto player = QZ::InGamePlayer();
    const auto pet = player ? player->m_cGoFightNpc : nullptr;
    const bool shown = pet && !QZ::IsFighting();
    g_Func::SetGOActive(m_Panel_FNpcStatus, shown);
    if (!shown) return;
    ShowBar(m_Bar_FNpcHp, pet->HP, pet->m_iMaxHP);
    ShowBar(m_Bar_FNpcSp, pet->SP, pet->m_iMaxSP);
    if (m_exp.Changed(pet->Exp, pet->Lv, pet->Degree)) RefreshFNpcExp(*pet);
}

void FollowerPanel::RefreshFNpcExp(const CFollowNpc& pet) {
    const float part = Clamp01(gGameRuleFunc::GetExpBarPercent(pet.Exp, pet.Lv, pet.Degree));
    if (m_Bar_FNpcExp) m_Bar_FNpcExp->SetFill(part);
    // The cast cuts off the fraction, so 0.996 shows as 99%.
    g_Func::SetLabelShow(m_Label_FNpcExp, std::to_string(static_cast<int>(part * 100)) + "%");
    g_Func::SetLabelShow(m_Label_FNpcLv, std::to_string(pet.Lv));
}
