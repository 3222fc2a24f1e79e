/*
 * Draws a character into whatever form it is attached to. Of finds or adds the view on a scene
 * object, Show builds figure, face and values from a CBasePlayer, and Recolor afterwards changes
 * just the colours of what Show has found. The figure is cached in m_role and the face in m_face,
 * so that later calls work on the same objects.
 */
#include "client/chars/looks/CharacterView.h"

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

CharacterView& CharacterView::Of(SceneObject& form, const char* face) {
    CharacterView& view = *form.GetOrAdd<CharacterView>();
    // Set again by each call: a form whose face has another name must pass it whenever it calls Of
    // before Show, or the default is back.
    view.m_faceName = face;
    return view;
}

Ref<CRoleAction> CharacterView::Role() {
    // Looked for again on later calls as long as the form has shown no such child; null then means
    // that there is no figure to draw.
    if (!m_role)
        if (const auto object = Child("Role")) m_role = object->GetOrAdd<CRoleAction>();
    return m_role;
}

void CharacterView::Show(const CBasePlayer& player) { Show(player, player.OwnPallet()); }

void CharacterView::Show(const CBasePlayer& player, const rPallet& colors, bool dressed) {
    const uint8_t sex = player.OwnSex();
    if (const auto role = Role()) {
        role->SetSex(sex);
        role->SetHair(sex, player.HeadStyle);
        // The figure is used again for the next look, so the clothes of the last one come off
        // first. With dressed false nothing is put on in their stead.
        role->ClearEquip();
        for (const auto& item : player.Equip)
            if (dressed && item->ID()) role->SetEquip(sex, item->ShowID());
        role->SetDirection(kDirection);
        role->SetPose(E_Pose::Stand);
        role->SetMaterialChangeColor(colors);
    }
    // If no child has this name, a face found earlier stays in use.
    if (const auto face = Child<Sprite>(m_faceName)) m_face = face->Object().GetOrAdd<PlayerFace>();
    if (m_face) m_face->Show(sex, player.HeadStyle, colors);
    ShowValues(player);
}

void CharacterView::Recolor(const rPallet& colors) {
    // Nothing is looked up here, so a part that was not found before is passed over.
    if (m_role) m_role->SetMaterialChangeColor(colors);
    if (m_face) m_face->Recolor(colors);
}

void CharacterView::ShowValues(const CBasePlayer& player) {
    const auto write = [&](const char* name, std::string text) {
        g_Func::SetLabelShow(Child<Label>(name), std::move(text));
    };
    write("Name", player.Name.Shown());
    write("LV", std::to_string(player.Lv()));
    write("HP", Format("{0}/{1}", player.Hp, player.MaxHp()));
    write("SP", Format("{0}/{1}", player.Sp, player.MaxSp()));
    write("EXP", std::to_string(player.Exp));
    write("Gold", std::to_string(player.Gold()));
    const auto sign = [&](const char* name, std::string picture) {
        g_Func::SetspriteNameAndNoSnap(Child<Sprite>(name), std::move(picture));
    };
    // The element goes in as its number: a value of 2 gives Icon_Element_2_1.
    sign("Element", Format("Icon_Element_{0:D}_1", player.Element));
    sign("Job", gGameRuleFunc::GetJobSpriteName2(player.Job));
}

void CharacterView::FaceTurnRight(bool bRight) {
    if (const auto role = Role()) role->FaceTurnRight(bRight);
}
