/*
 * Compares a snapshot of the shown character with the last one drawn in each late frame, and
 * redraws the whole page when they differ. ValuesOf fills what pets and players share, and
 * OnLateFrame adds what they keep in different places. Draw takes its data from the snapshot
 * alone. Anything new on the page therefore has to be put into Values, or a change in it would not
 * cause a redraw.
 */
#include "client/items/forms/CharacterPage.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/growth/CUpgradeAbilityManage.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<CharacterPage> kName;

constexpr int kPotentialText = 1400160;

// What players and pets call by the same names.
CharacterPage::Values CharacterPage::ValuesOf(const auto& one, const auto& worn) {
    // The maxima are not named here and so start at 0; OnLateFrame has to set them before the
    // comparison.
    Values values{.name = one.Name,
                  .level = one.GetAttr(E_AttrKind::Lv),
                  .degree = one.Degree,
                  .element = one.Element,
                  .job = one.Job,
                  .hp = one.GetAttr(E_AttrKind::Hp),
                  .sp = one.GetAttr(E_AttrKind::Sp),
                  .exp = one.Exp,
                  .potential = one.PotentialEnergy,
                  .abilities = {one.Atk, one.Def, one.MAtk, one.MDef, one.Spd, one.Stg, one.Con, one.Int,
                                one.Wis, one.Agi}};
    // Place 0 is skipped: wears[0] stands for worn[1] and wears[5] for worn[6]. Draw relies on the
    // same shift for its names.
    for (size_t i = 0; i < values.wears.size(); ++i) values.wears[i] = worn[i + 1]->ID() != 0;
    return values;
}

void CharacterPage::OnLateFrame() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto pet = Form<CUI_ItemForm>()->FocusHum();
    Values values = pet ? ValuesOf(*pet, pet->Equips) : ValuesOf(*player, player->Equip);
    values.maxHp = pet ? pet->m_iMaxHP : player->MaxHp();
    values.maxSp = pet ? pet->m_iMaxSP : player->MaxSp();
    // Fields of the other kind keep their defaults. A pet thus has no upgrades and shows plain
    // abilities, and a change in the player's gold causes no redraw while a pet is shown.
    if (pet) {
        values.isPet = true;
        values.faith = pet->Faith;
        // All three conditions must hold: the player has no changed body, the pet's Sex is 0 and
        // its kind is 1.
        values.canDeliver = !player->BodyOffId && pet->Sex == 0 && DataMgrs::NpcData->GetKind(pet->ID) == 1;
    } else {
        values.gold = player->Gold();
        values.upgrades = Manager<CUpgradeAbilityManage>()->Levels();
    }
    if (m_drawn.Changed(values)) Draw(values);
}

void CharacterPage::Draw(const Values& values) {
    const auto write = [&](const std::string& label, std::string text) {
        g_Func::SetLabelShow(Child<Label>(label), std::move(text));
    };
    write("Label_PlayerName", values.name.Shown());
    write("Label_Lv", std::to_string(values.level));
    write("Label_potential", gString::STR(kPotentialText, values.potential));
    write("Label_Gold", std::to_string(values.gold));
    write("Label_Faith", std::to_string(values.faith));
    // Gold and faith exclude each other, so the 0 written into the label of the other kind isn't
    // seen.
    g_Func::SetGOActive(Child("Gold"), !values.isPet);
    g_Func::SetGOActive(Child("Faith"), values.isPet);
    g_Func::SetGOActive(Child("Btn_Transport"), values.canDeliver);

    g_Func::SetspriteNameAndNoSnap(Child<Sprite>("Sprite_Element"),
                                   Format("Icon_Element_{0:D}_1", values.element));
    for (const auto& [name, picture] : {std::pair{"Bg_Career", gGameRuleFunc::GetJobSpriteName(values.job)},
                                        {"Sprite_Career", gGameRuleFunc::GetJobSpriteName2(values.job)}}) {
        g_Func::SetspriteNameAndNoSnap(Child<Sprite>(name), picture);
        // Without a picture for the job the sprite is hidden, since it would otherwise go on
        // showing an earlier one.
        g_Func::SetGOActive(Child(name), !picture.empty());
    }

    write("Hp_label", Format("{0} / {1}", values.hp, values.maxHp));
    write("Sp_label", Format("{0} / {1}", values.sp, values.maxSp));
    // The labels above give the raw numbers, while the bars are held between empty and full even
    // if a value exceeds its maximum.
    SetFill(Child<Sprite>("Hp_front"), Clamp01(FillOf(values.hp, values.maxHp)));
    SetFill(Child<Sprite>("Sp_front"), Clamp01(FillOf(values.sp, values.maxSp)));
    SetFill(Child<Sprite>("Exp_front"),
            ShowExp(Child<Label>("Exp_label"), values.exp, values.level, values.degree));

    // The order must match that of abilities in ValuesOf, because the two are joined by index
    // alone.
    constexpr const char* kLabels[] = {"Atk", "Def", "Mat", "Mdf", "Spd", "Str", "Con", "Int", "Wis", "Agi"};
    for (size_t i = 0; i < std::size(kLabels); ++i) {
        // Upgrades exist for the first five abilities only; the index check gives the other five
        // 0.
        const int value = values.abilities[i], upgrade = i < values.upgrades.size() ? values.upgrades[i] : 0;
        const std::string label = std::string("Ability_Labels/Label_") + kLabels[i];
        // The value already contains the upgrade, so it is taken out again: 120 with an upgrade of
        // 20 reads "100+20" here and "120" under LargePoints. An upgrade larger than the value
        // leaves 0 as the first part.
        write("Abilities/" + label,
              upgrade ? Format("{0:D}+{1:D}", std::max(value - upgrade, 0), upgrade) : std::to_string(value));
        write("Abilities/LargePoints/" + label, std::to_string(value));
    }
    // An empty place shows what belongs there.
    for (size_t i = 0; i < values.wears.size(); ++i)
        g_Func::SetGOActive(Child(Format("Empty_{0}", i + 1)), !values.wears[i]);
}
