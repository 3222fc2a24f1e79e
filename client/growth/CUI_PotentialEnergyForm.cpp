/*
 * Lists the player and the pets, shows the potential and attributes of the chosen one, and uses a
 * material on it. The choice and the material live in CPotentialEnergyManager; clicks change them
 * there, and hiding the form clears them. Each frame OnFrame collects the records afresh and
 * redraws all the parts if anything differs from the last drawing. The form itself remembers the
 * kind of material, so that it can go on with another stack.
 */
#include "client/growth/CUI_PotentialEnergyForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/chars/Cplayer.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/hud/NpcFace.h"
#include "client/hud/PlayerFace.h"
#include "client/items/BaseStats.h"
#include "client/items/CBaseThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/FigurePreview.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<CUI_PotentialEnergyForm> kName;

using namespace g_Func;

namespace {

// One row for the player, who has place 0, and one for each pet place from 1 to 4.
constexpr int C_MaxTargetNum = 5, kTop = CPotentialEnergyManager::C_MaxFireNum;
constexpr const char* kAttributes[] = {"STR", "CON", "INT", "WIS", "AGI"};

CPotentialEnergyManager& Choice() { return *Manager<CPotentialEnergyManager>(); }
std::string RowPath(int row) { return Format("List/List_{0:D}", row + 1); }

// Serves the player and pets alike, as both answer GetAttr. ShowChosen pairs these values with
// kAttributes by index, so BaseStats::kAll must keep the same order and no more than five entries.
template <class Record>
std::array<int, 5> AttributesOf(const Record& one) {
    std::array<int, 5> values;
    std::ranges::transform(BaseStats::kAll, values.begin(),
                           [&](auto stat) { return one.GetAttr(stat.kind); });
    return values;
}

}  // namespace

void CUI_PotentialEnergyForm::Open(int slot, int order) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const int place = player->FindOrderFNpc(order);
    Choice().material = ChosenThing(slot);
    // Kept apart from the material itself, whose slot may be empty once the stack is used up.
    m_item = Choice().material.ID();
    // A place of 0 from the search means that no such pet was found. It must become kNobody,
    // because 0 as a choice means the player.
    Choice().Choose(order == 0 ? 0 : place ? place : CPotentialEnergyManager::kNobody);
    Appear();
}

void CUI_PotentialEnergyForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_PotentialEnergyForm::Disappear);
    OnSpend("Btn_Use", &CUI_PotentialEnergyForm::DoDetermine);
    for (int row = 0; row < C_MaxTargetNum; ++row)
        OnClick(RowPath(row), &CUI_PotentialEnergyForm::DoClickTarget, row);
    // The figure gets a function to ask instead of a pet, so it can follow a later choice.
    if (const auto figure = Child<FigurePreview>("Figure")) figure->SeatWhom([] { return Choice().Pet(); });
}

void CUI_PotentialEnergyForm::OnAppearDo() {
    m_shown = {};
    OnFrame();
}

void CUI_PotentialEnergyForm::AfterShowStateChange() {
    if (!Visible()) Choice().Clear();
}

void CUI_PotentialEnergyForm::DoClickTarget(int row) {
    const auto targets = Targets();
    // A row is an index into the list, not a place: with pets at places 1 and 3, row 2 stands for
    // place 3. Tapping a row without anyone chooses nobody.
    Choice().Choose(row < std::ssize(targets) ? targets[row].place : CPotentialEnergyManager::kNobody);
}

void CUI_PotentialEnergyForm::DoDetermine() { Choice().UseMaterial(); }

std::vector<CUI_PotentialEnergyForm::Target> CUI_PotentialEnergyForm::Targets() {
    const auto me = QZ::InGamePlayer();
    if (!me) return {};
    std::vector<Target> all{{0, me->BodyOffId, me->Name, me->Lv(), me->PotentialEnergy, AttributesOf(*me)}};
    // Empty places are left out, so the rows close up. The player stays first.
    for (int place = 1; place < C_MaxTargetNum; ++place)
        if (const auto pet = ChosenPet(place).Pet())
            all.push_back(
                {place, pet->ModelingID(), pet->Name, pet->Lv, pet->PotentialEnergy, AttributesOf(*pet)});
    return all;
}

void CUI_PotentialEnergyForm::OnFrame() {
    if (!Visible() || !FShowObj()) return;
    // Comes before the material is read, so a new stack is drawn in the same frame.
    TakeNextMaterial();
    const auto targets = Targets();
    const int chosen = Choice().NowNo();
    const auto thing = Choice().material.Thing();
    const uint16_t item = thing ? thing->ID() : 0;
    const int quantity = thing ? thing->Quant() : 0;
    if (!m_shown.Changed(targets, chosen, item, quantity)) return;
    // The chosen one may be nobody or a pet that has left. Then nothing is found and ShowChosen
    // gets null, which empties its part.
    const auto found = std::ranges::find(targets, chosen, &Target::place);
    for (int row = 0; row < C_MaxTargetNum; ++row) {
        const Target* target = row < std::ssize(targets) ? &targets[row] : nullptr;
        ShowRow(row, target, target && target->place == chosen);
    }
    ShowChosen(found == targets.end() ? nullptr : &*found);
    ShowMaterial(item, quantity);
}

// Only more of the kind that the player has chosen: another may cost a hundred times as much.
void CUI_PotentialEnergyForm::TakeNextMaterial() {
    ChosenThing& material = Choice().material;
    // Asked every frame, so once the stack is gone, more of the same kind that turns up in the bag
    // is taken as well.
    if (!material) material = ChosenThing(CThingManage::FindIDX(m_item));
}

// Without a target the texts become empty and both heads are hidden, so a row that lost its pet
// keeps nothing of it.
void CUI_PotentialEnergyForm::ShowRow(int row, const Target* target, bool isChosen) {
    const std::string path = RowPath(row) + "/";
    const auto write = [&](const char* name, std::string text) {
        SetLabelShow(Child<Label>(path + name), std::move(text));
    };
    write("Label_Name", target ? target->name.Shown() : "");
    write("Label_Level", target ? std::to_string(target->level) : "");
    write("Label_Potential", target ? Format("{0:D}/{1:D}", target->potential, kTop) : "");
    SetspriteNameAndNoSnap(Child<Sprite>(path + "background"), isChosen ? "Row_On" : "Row");
    const auto head = Child(path + "HeadPic"), own = Child(path + "OwnHead");
    SetGOActive(Child(path + "Signs"), target != nullptr);
    SetGOActive(head, target && target->face);
    SetGOActive(own, target && !target->face);
    // Everything below reads the target. Just one of the two heads is shown: an NPC's when face is
    // set, otherwise the player's own.
    if (!target) return;
    if (head && target->face) head->GetOrAdd<NpcFace>()->Show(target->face);
    if (own && !target->face) own->GetOrAdd<PlayerFace>()->Show(*QZ::InGamePlayer());
}

void CUI_PotentialEnergyForm::ShowChosen(const Target* target) {
    const int level = target ? target->potential : 0, bonus = BaseStats::PotentialBonus(level);
    SetGOActive(Child("Figure"), target != nullptr);
    for (size_t i = 0; i < std::size(kAttributes); ++i) {
        const std::string path = Format("Potential_excitation/Label_{0}", kAttributes[i]);
        // The attribute is split into what it is without the bonus and the bonus itself: 120 with
        // a bonus of 20 shows "100" and "+20". The first part does not go below 0.
        SetLabelShow(Child<Label>(path),
                     target ? std::to_string(std::max(target->attributes[i] - bonus, 0)) : "");
        SetLabelShow(Child<Label>(path + "plus"), bonus ? Format("+{0}", bonus) : "");
    }
    // At level 3 the flames 1 to 3 are big and 4 is small, as the next to come. At level 0 none is
    // lit, and at the top level there is no next one.
    for (int flame = 1; flame <= kTop; ++flame) {
        SetGOActive(Child(Format("convey/anchor_{0:D}/Big", flame)), flame <= level);
        SetGOActive(Child(Format("convey/anchor_{0:D}/Small", flame)), level > 0 && flame == level + 1);
    }
}

void CUI_PotentialEnergyForm::ShowMaterial(uint16_t item, int quantity) {
    constexpr int kBox = 44;
    const auto picture = Child<Sprite>("Potential_excitation/ItemPic");
    // Item 0 means no material at hand: the picture is hidden and the quantity left blank.
    SetGOActive(picture, item != 0);
    if (item) ShowItemIcon(picture, item, kBox);
    SetLabelShow(Child<Label>("Potential_excitation/ItemQuant"), item ? std::to_string(quantity) : "");
}
