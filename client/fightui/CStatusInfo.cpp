/*
 * Draws one player's panel in a fight and, below it, that of the pet. Show fills in what stays the
 * same and keeps the player's id; OnFrame then looks up the fighter's record by that id and
 * redraws the bars from it. ShowPet exchanges the pet's record, which also decides whether the
 * pet's part is visible. SetStatusIcon works apart from the records: it keeps a map from skill to
 * icon for either fighter, which HasStatus reads.
 */
#include "client/fightui/CStatusInfo.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/chars/CBasePlayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/COneFighterInfo.h"
#include "client/hud/NpcFace.h"
#include "client/hud/PlayerFace.h"
#include "engine/core/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/Tween.h"

namespace {

constexpr float kBehindFace = 0.3f;  // of a player's bars
constexpr float kIconStep = 28;  // half of it from three icons on, and less where the next panel would begin
constexpr float kPlayersRoom = 112, kPetsRoom = 70;  // from the first icon to the last one
constexpr int kIcon = 24;

}  // namespace

void CStatusInfo::OnCreate() {
    m_player = {
        .hp = Child<Sprite>("Sprite/Hp"), .sp = Child<Sprite>("Sprite/Sp"), .row = Child<Grid>("StatusIcon")};
    m_pet = {.hp = Child<Sprite>("FNpcStatus/Bar_Hp"),
             .sp = Child<Sprite>("FNpcStatus/Bar_Sp"),
             .row = Child<Grid>("FNpcStatus/StatusIcon")};
    FNPCStatus = Child("FNpcStatus");
    for (const char* hidden : {"StatusIcon/0", "FNpcStatus/StatusIcon/0", "FNpcStatus"})
        g_Func::SetGOActive(Child(hidden), false);
}

void CStatusInfo::Show(const CBasePlayer& player) {
    m_id = player.ID();
    if (const auto head = Child("Head")) head->GetOrAdd<PlayerFace>()->Show(player);
    if (const auto blink = Child<TweenAlpha>("Head/Blink")) blink->duration = RandomFloat(6, 8);
    g_Func::SetLabelShow(Child<Label>("Name"), player.Name.Shown());
    g_Func::SetLabelShow(Child<Label>("LV"), std::to_string(player.Lv()));
    g_Func::SetspriteNameAndNoSnap(Child<Sprite>("Element"), Format("Icon_Element_{0:D}_1", player.Element));
    g_Func::SetspriteNameAndNoSnap(Child<Sprite>("Job"), gGameRuleFunc::GetJobSpriteName2(player.Job));
    OnFrame();
}

void CStatusInfo::ShowPet(Ref<COneFighterInfo> pet) {
    // A repeated call for the same pet ends here, so that its icons of states stay.
    if (pet == m_pet.record) return;
    m_pet.record = pet;
    // The icons belong to the pet before. The exchange leaves the map empty, so HasStatus answers
    // false for the new pet until its own states come.
    for (const auto& [skill, icon] : std::exchange(m_pet.icons, {})) Destroy(icon);
    // Runs before the test for none, since it is OnFrame that hides the pet's part when there is
    // no record.
    OnFrame();
    if (!pet) return;
    g_Func::SetLabelShow(Child<Label>("FNpcStatus/Label_Lv"), std::to_string(pet->LV));
    if (const auto head = Child("FNpcStatus/Icon_Head"))
        head->GetOrAdd<NpcFace>()->Show(pet->PetModelingID());
}

void CStatusInfo::OnFrame() {
    // The search is repeated on later frames until the record is found.
    if (!m_player.record) m_player.record = Manager<CFightManager>()->GetPlayerFighterInfo(m_id);
    // The first part of a player's bar counts as hidden, so the fill moves within the rest: at
    // half of the HP it is 0.3 + 0.7 * 0.5 = 0.65. With hidden at 0, as for the pet, it is the
    // plain share.
    const auto showBars = [](const Fighter& fighter, float hidden) {
        if (!fighter.record) return;
        SetFill(fighter.hp, hidden + (1 - hidden) * FillOf(fighter.record->HP, fighter.record->MaxHP));
        SetFill(fighter.sp, hidden + (1 - hidden) * FillOf(fighter.record->SP, fighter.record->MaxSP));
    };
    showBars(m_player, kBehindFace);
    showBars(m_pet, 0);
    g_Func::SetGOActive(FNPCStatus, static_cast<bool>(m_pet.record));
}

void CStatusInfo::SetStatusIcon(uint16_t skill, bool remove, bool follower) {
    Fighter& fighter = follower ? m_pet : m_player;
    const auto model = fighter.row ? fighter.row->Object().Child("0") : nullptr;
    if (!model || DataMgrs::SkillData->GetSkillIcon(skill) == 0) return;
    // The old icon goes in either case: a state that is set twice keeps one icon, and removing one
    // that isn't there does nothing.
    if (const auto shown = fighter.icons.extract(skill)) Destroy(shown.mapped());
    if (!remove) {
        const auto icon = fighter.icons[skill] = model->Copy(model->Parent(), std::to_string(skill));
        ShowSkillIcon(icon->Get<Sprite>(), skill, /*bright=*/true, kIcon);
        // The model was switched off in OnCreate, and its copy has to be switched on.
        icon->SetActive(true);
    }
    // Two icons stand 28 apart, three 14. A player's tenth icon makes it 112 / 9, about 12.4, and
    // a pet's seventh 70 / 6, about 11.7. The test for fewer than three also keeps a single icon
    // from dividing by zero.
    const auto count = static_cast<float>(fighter.icons.size());
    const float room = follower ? kPetsRoom : kPlayersRoom;
    fighter.row->SetCellSize(
        {count < 3 ? kIconStep : std::min(kIconStep / 2, room / (count - 1)), kIconStep});
}
