/*
 * Shows a pet beside what it would become: two cards, five attributes, and the bonuses that would
 * be added. The form stores only what it drew last. Each frame Show reads the pet, the new NPC and
 * the bonuses from CPetCareerManager and writes the labels again if they differ. The buttons only
 * pass requests to that manager, so a new roll reaches the screen through a later frame.
 */
#include "client/growth/CUI_PetCareerForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/growth/CPetCareerManager.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"

static const TypeName<CUI_PetCareerForm> kName;

namespace {

constexpr int kValue = 1400342, kBonus = 1400343;
constexpr int kLevelsGivenUp = 99, kDirection = 6;
constexpr const char* kAttributes[] = {"STR", "CON", "INT", "WIS", "AGI"};

CPetCareerManager& Change() { return *Manager<CPetCareerManager>(); }

// A look equal to the pet's own ID is passed as 0, so the card of the new NPC does not carry the
// old NPC as its look. A look that differs goes onto both cards.
PetCard CardOf(int npc, const CFollowNpc& pet, int level) {
    const COneNpcData& kind = DataMgrs::NpcData->FindOne(npc);
    const uint16_t look = pet.ModelingID() == pet.ID ? 0 : pet.ModelingID();
    const auto name = GivenName::OfTable(DataMgrs::NpcData->GetName(npc));
    return {kind.ID, look, name, level, kind.Element, kDirection};
}

}  // namespace

void CUI_PetCareerForm::OnCreateDo() {
    // Forgetting what was drawn makes the next Show fill the newly created widgets.
    m_cards = {};
    m_attributes = {};
    OnClick("Btn_Close", &CUI_PetCareerForm::Disappear);
    OnSpend("Btn_determine", &CUI_PetCareerForm::DoCareer);
    for (const char* button : {"LPet/Btn_RandAttr", "RPet/Btn_RandAttr"})
        OnSpend(button, &CUI_PetCareerForm::DoRandAttr);
}

void CUI_PetCareerForm::OnAppearDo() {
    Show();
    DoRandAttr();
}

void CUI_PetCareerForm::AfterShowStateChange() {
    if (!Visible()) Change().ClearUseItemData();
}

void CUI_PetCareerForm::DoRandAttr() { Change().AskForBonuses(); }
void CUI_PetCareerForm::DoCareer() { Change().AskForCareer(); }

void CUI_PetCareerForm::OnFrame() {
    if (Visible()) Change().IsStillPossible() ? Show() : Disappear();
}

void CUI_PetCareerForm::Show() {
    const auto pet = Change().Pet();
    if (!pet || !FShowObj()) return;
    // The level falls by 99 but not below 1: level 120 becomes 21, level 60 becomes 1.
    const PetCard now = CardOf(pet->ID, *pet, pet->Lv),
                  then = CardOf(Change().NewNpcID(), *pet, std::max(pet->Lv - kLevelsGivenUp, 1));
    if (m_cards.Changed(now, then)) {
        now.ShowOn(Child("LPet"));
        then.ShowOn(Child("RPet"));
    }
    // The order must match kAttributes and the bonuses, since all three are read with the same
    // index.
    const std::array<int, 5> values{pet->Stg, pet->Con, pet->Int, pet->Wis, pet->Agi};
    const auto& bonuses = Change().Bonuses();
    if (!m_attributes.Changed(values, bonuses)) return;
    // However quickly one taps: the next roll throws these away, and the change keeps them for good.
    for (const char* button : {"LPet/Btn_RandAttr", "RPet/Btn_RandAttr", "Btn_determine"})
        WidgetEvents::LetRead(Child(button));
    // With 50 of an attribute and a bonus of 3, the left shows 50, the right 53 and the extra
    // label 3.
    for (size_t i = 0; i < values.size(); ++i) {
        const auto write = [&](const std::string& label, int text, int value) {
            g_Func::SetLabelShow(Child<Label>(label + kAttributes[i]), gString::STR(text, value));
        };
        write("LPet/Label_", kValue, values[i]);
        write("RPet/Label_", kValue, values[i] + bonuses[i]);
        write("RPet/Label_Extra", kBonus, bonuses[i]);
    }
}
