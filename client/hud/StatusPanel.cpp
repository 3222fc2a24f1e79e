/*
 * Mirrors the player's record on the main screen by polling: OnCreate looks up the widgets, and
 * OnFrame compares the values with those last seen and rewrites only the labels and bars whose
 * values differ. Points come from the shop's manager instead of the player. The face and the VIP
 * level are handed on in each frame.
 */
#include "client/hud/StatusPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/chars/CVIPNumberShow.h"
#include "client/chars/Cplayer.h"
#include "client/hud/PlayerFace.h"
#include "client/shop/CShoppingManager.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<StatusPanel> kName;

namespace {

// A value of a most; the first part of the bar lies behind the player's picture.
void ShowBar(Ref<Sprite> bar, Ref<Label> label, int value, int most) {
    constexpr float kHidden = 0.3f;
    // The range starts at 0.3 so that small values can be seen: a fill of 0 gives 0.3, one of 0.5
    // gives 0.3 + 0.7 * 0.5 = 0.65, and a full one 1.
    SetFill(bar, kHidden + (1 - kHidden) * FillOf(value, most));
    g_Func::SetLabelShow(label, Format("{0}/{1}", value, most));
}

}  // namespace

void StatusPanel::OnCreate() {
    CSingleView::OnCreate();
    Name = Child<Label>("Status/Name");
    Lv = Child<Label>("Status/LV");
    Hp = Child<Label>("Status/HP");
    Sp = Child<Label>("Status/SP");
    Exp = Child<Label>("Status/EXP");
    Gold = Child<Label>("Gold");
    GP = Child<Label>("GP");
    PGP = Child<Label>("PGP");
    Element = Child<Sprite>("Status/Element");
    JobIcon = Child<Sprite>("Status/Job");
    HeadPic = Child<Sprite>("Status/Head");
    Hp_Bar = Child<Sprite>("Status/Sprite/Hp");
    Sp_Bar = Child<Sprite>("Status/Sprite/Sp");
    Exp_Bar = Child<Sprite>("Status/EXP/Black");
    // The same object is looked up twice, here for other forms to copy and below for its
    // component.
    VIPNumberObj = Child("Status/VIPNumber");
    m_VIPShow = Child<CVIPNumberShow>("Status/VIPNumber");
}

void StatusPanel::OnFrame() {
    const auto found = QZ::InGamePlayer();
    // Without a player the panel keeps what it showed last.
    if (!found) return;
    const Cplayer& player = *found;
    if (m_who.Changed(player.Name, player.Lv(), player.Element, player.Job)) RefreshAllPlayerInfo(player);
    if (m_hp.Changed(player.Hp, player.MaxHp())) ShowBar(Hp_Bar, Hp, player.Hp, player.MaxHp());
    if (m_sp.Changed(player.Sp, player.MaxSp())) ShowBar(Sp_Bar, Sp, player.Sp, player.MaxSp());
    // Level and Degree are watched too, since ShowExp works with all three and the same Exp can
    // mean another fill.
    if (m_exp.Changed(player.Exp, player.Lv(), player.Degree))
        SetFill(Exp_Bar, 1 - ShowExp(Exp, player.Exp, player.Lv(), player.Degree));  // covers what is missing
    // Adds the component the first time; after that PlayerFace itself skips a face that has not
    // changed.
    if (HeadPic) HeadPic->Object().GetOrAdd<PlayerFace>()->Show(player);
    if (m_gold.Changed(player.Gold())) g_Func::SetLabelShow(Gold, std::to_string(player.Gold()));
    if (m_VIPShow) m_VIPShow->VIPLevel = player.VIPLevel;
    const auto shop = Manager<CShoppingManager>();
    if (m_points.Changed(shop->SavePoint())) g_Func::SetLabelShow(GP, std::to_string(shop->SavePoint()));
    if (m_purplePoints.Changed(shop->PurplePoint()))
        g_Func::SetLabelShow(PGP, std::to_string(shop->PurplePoint()));
}

void StatusPanel::RefreshAllPlayerInfo(const Cplayer& player) {
    g_Func::SetLabelShow(Name, player.Name.Shown());
    g_Func::SetLabelShow(Lv, std::to_string(player.Lv()));
    g_Func::SetspriteNameAndNoSnap(Element, Format("Icon_Element_{0:D}_1", player.Element));
    // Without a job the icon is hidden, whatever sprite name the next line gives it.
    g_Func::SetGOActive(JobIcon, player.Job != E_CareerType::None);
    g_Func::SetspriteNameAndNoSnap(JobIcon, gGameRuleFunc::GetJobSpriteName2(player.Job));
}
