/*
 * Shows one character on a form: a standing figure, the portrait, and labels for name, level and
 * numbers. Show sets all of it; ShowValues writes only the labels and the two signs, and leaves
 * the figure and the portrait as they are. The figure is looked up when first needed, and a form
 * without a "Role" object still gets the rest.
 */
#include "client/login/CharacterView.h"

#include "client/actions/CRoleAction.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CBasePlayer.h"
#include "client/hud/PlayerFace.h"
#include "client/items/TEquip.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<CharacterView> kName;

namespace {

constexpr int kDirection = 3;  // down and to the left

}  // namespace

Ref<CRoleAction> CharacterView::Role() {
    // Kept after the first success; while the object is lacking, each call looks again and gives
    // null.
    if (!m_role)
        if (const auto object = Object().Child("Role")) m_role = object->GetOrAdd<CRoleAction>();
    return m_role;
}

void CharacterView::Show(const CBasePlayer& player, const rPallet& colors, bool dressed) {
    if (const auto role = Role()) {
        role->SetSex(player.Sex);
        role->SetHair(player.Sex, player.HeadStyle);
        // The figure is reused, so the pieces of the character shown before must go first. When
        // not dressed it stays without equipment; the portrait does not depend on this.
        role->ClearEquip();
        for (const auto& item : player.Equip)
            if (dressed && item->ID()) role->SetEquip(player.Sex, item->ID());
        role->SetDirection(kDirection);
        role->SetPose(E_Pose::Stand);
        role->SetMaterialChangeColor(colors);
    }
    if (const auto face = Child<Sprite>("HeadPic"))
        face->Object().GetOrAdd<PlayerFace>()->Show(player.Sex, player.HeadStyle, colors);
    ShowValues(player);
}

void CharacterView::ShowValues(const CBasePlayer& player) {
    const auto write = [&](const char* name, std::string text) {
        g_Func::SetLabelShow(Child<Label>(name), std::move(text));
    };
    write("Name", player.Name);
    write("LV", std::to_string(player.Lv()));
    write("HP", Format("{0}/{1}", player.Hp, player.MaxHp()));
    write("SP", Format("{0}/{1}", player.Sp, player.MaxSp()));
    write("EXP", std::to_string(player.Exp));
    write("Gold", std::to_string(player.Gold()));
    const auto sign = [&](const char* name, std::string picture) {
        g_Func::SetspriteNameAndNoSnap(Child<Sprite>(name), std::move(picture));
    };
    sign("Element", Format("Icon_Element_{0:D}_1", player.Element));
    sign("Job", gGameRuleFunc::GetJobSpriteName2(player.Job));
}

void CharacterView::FaceTurnRight(bool bRight) {
    if (const auto role = Role()) role->FaceTurnRight(bRight);
}
