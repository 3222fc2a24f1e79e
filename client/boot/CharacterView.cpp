/*
 * Writes a character's current values into the children of a form, which are found by name, so
 * these names must match those in the form. Nothing is remembered: when the character changes,
 * Show has to be called again.
 */
#include "client/boot/CharacterView.h"

#include "client/chars/CBasePlayer.h"
#include "client/types/Format.h"
#include "client/types/PictureRules.h"
#include "client/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

void CharacterView::Show(const CBasePlayer& player, const rPallet&) {
    const auto write = [&](const char* name, std::string text) {
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(&Object(), name), std::move(text));
    };
    write("Name", player.Name);
    write("LV", std::to_string(player.Lv()));
    write("HP", Format("{0}/{1}", player.Hp, player.MaxHp()));
    write("SP", Format("{0}/{1}", player.Sp, player.MaxSp()));
    write("EXP", std::to_string(player.Exp));
    write("Gold", std::to_string(player.Gold()));
    const auto sign = [&](const char* name, std::string picture) {
        g_Func::SetspriteNameAndNoSnap(g_Func::GetChildComponent<Sprite>(&Object(), name),
                                       std::move(picture));
    };
    // The element goes into the name as a number: 3 gives "Icon_Element_3_1".
    sign("Element", Format("Icon_Element_{0:D}_1", player.Element));
    sign("Job", gGameRuleFunc::GetJobSpriteName2(player.Job));
}

// Facing has no effect here, because the view consists of labels and signs and has no figure to
// turn.
void CharacterView::FaceTurnRight(bool) {}
