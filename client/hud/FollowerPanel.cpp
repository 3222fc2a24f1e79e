/*
 * Shows the pet that fights for the player, or hides its panel. OnCreate looks the widgets up by
 * path; OnFrame then reads the pet afresh, refills the health and spirit bars, and redraws face,
 * experience and level when their watched values change.
 */
#include "client/hud/FollowerPanel.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/chars/Cplayer.h"
#include "client/hud/NpcFace.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<FollowerPanel> kName;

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
    const bool shown = pet && !QZ::FightShows();
    g_Func::SetGOActive(m_Panel_FNpcStatus, shown);
    if (!shown) return;
    const int npc = pet->ModelingID();
    // The icon is tested first, so m_who is not asked while there is nowhere to draw the face.
    if (m_Icon_FNpcHead && m_who.Changed(npc)) m_Icon_FNpcHead->Object().GetOrAdd<NpcFace>()->Show(npc);
    SetFill(m_Bar_FNpcHp, FillOf(pet->HP, pet->m_iMaxHP));
    SetFill(m_Bar_FNpcSp, FillOf(pet->SP, pet->m_iMaxSP));
    // Lv is watched too, because the level label below is refreshed after the same check as the
    // experience bar.
    if (!m_exp.Changed(pet->Exp, pet->Lv, pet->Degree)) return;
    SetFill(m_Bar_FNpcExp, ShowExp(m_Label_FNpcExp, pet->Exp, pet->Lv, pet->Degree));
    g_Func::SetLabelShow(m_Label_FNpcLv, std::to_string(pet->Lv));
}
