/*
 * Shows two grids of pets, reads both through PetAt, and hands the chosen places to CINNManager to
 * be moved. Click keeps the choice in each Side and shows details; Move works from that choice.
 * SyncData redraws everything and forgets the choice; it runs through OnShowStateChange, which
 * OnFrame calls when the player's side or the bought places change. Places count from 1, so entry
 * 0 of the slots stays empty. Opened in an event, the form holds a turn that Disappear ends.
 */
#include "client/actions/CUI_INNForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CINNManager.h"
#include "client/actions/CNpcAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/hud/NpcFace.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"

using namespace g_Func;

namespace {

constexpr int kNobodyChosen = 1709320, kToBeRented = 1709450;
constexpr int kFreePlaces = 8;  // of the inn; the others have to be bought

bool HasAllPlaces() { return QZ::InGamePlayer() && QZ::InGamePlayer()->ExtraPayToGetInn; }
bool IsLocked(bool inInn, int place) { return inInn && place > kFreePlaces && !HasAllPlaces(); }

}  // namespace

struct CUI_INNForm::PetInfo {
    int npc;
    uint16_t look;
    GivenName name;
    int level, faith, hp, maxHp, sp, maxSp;
};

// Gives nothing for an empty place: at the inn that is ID 0, at the player's side no pet or ID 0.
// An inn pet whose ModelingID is 0 takes its look from its ID.
std::optional<CUI_INNForm::PetInfo> CUI_INNForm::PetAt(const Side& side, int place) {
    if (side.isInn) {
        const CINNFNpc& pet = Manager<CINNManager>()->INNFNpcList().at(place);
        if (pet.ID == 0) return std::nullopt;
        return PetInfo{pet.ID,      pet.ModelingID ? pet.ModelingID : pet.ID,
                       pet.Name,    pet.Lv,
                       pet.Faith,   pet.HP,
                       pet.MaxHp(), pet.SP,
                       pet.MaxSp()};
    }
    const auto pet = QZ::InGamePlayer() ? QZ::InGamePlayer()->GetFollowNpc(place) : nullptr;
    if (!pet || pet->ID == 0) return std::nullopt;
    return PetInfo{pet->ID, pet->ModelingID(), pet->Name, pet->Lv,      pet->Faith,
                   pet->HP, pet->m_iMaxHP,     pet->SP,   pet->m_iMaxSP};
}

void CUI_INNForm::OpenInEvent() {
    // Take may give no turn; then the form stays closed.
    if ((m_turn = EventTurn::Take())) Appear();
}

void CUI_INNForm::Disappear() {
    m_turn.End();
    CBaseForm::Disappear();
}

void CUI_INNForm::OnCreateDo() {
    MakeSlots(m_inn, "Grid_Inn", CINNManager::kPlaces);
    MakeSlots(m_player, "Grid_Player", gGameSysConst::C_MaxFollowNpc);
    for (const char* name : {"Btn_X", "Btn_Close"}) OnClick(name, &CUI_INNForm::Disappear);
    OnClick("Btn_ToInn", &CUI_INNForm::Move, true);
    OnClick("Btn_ToPlayer", &CUI_INNForm::Move, false);
}

// Place 1 uses the grid's model slot itself, the others are copies of it. Without a grid or model
// only the empty entry 0 remains, so SyncData finds no slot to draw.
void CUI_INNForm::MakeSlots(Side& side, const char* gridName, int count) {
    const auto grid = Child<Grid>(gridName);
    const auto model = grid ? grid->Object().Child("OnePetSlot") : nullptr;
    side.slots.assign(1, nullptr);
    if (!model) return;
    grid->SetOrder(GridOrder::Name);
    for (int place = 1; place <= count; ++place) {
        const auto slot =
            side.slots.emplace_back(place == 1 ? model : model->Copy(&grid->Object(), model->Name()));
        if (const auto button = slot->Get<Button>())
            button->onClick.Set(Callback::To(this, &CUI_INNForm::Click, side.isInn, place));
    }
}

void CUI_INNForm::OnShowStateChange() {
    if (!Visible()) return;
    // Only a form that was opened with a turn closes when no event is running; without one the
    // check is skipped.
    if (m_turn && !Manager<CEventManage>()->DoingEvent()) return Disappear();
    if (FShowObj()) SyncData();
}

// The player may let a pet go or rename it meanwhile.
void CUI_INNForm::OnFrame() {
    if (!Visible()) return;
    // Only number and name are compared. A refresh clears the choice, and a change of level or HP
    // alone doesn't trigger one here.
    std::vector<std::pair<int, GivenName>> pets;
    for (int place = 1; place <= gGameSysConst::C_MaxFollowNpc; ++place) {
        const auto pet = PetAt(m_player, place);
        pets.emplace_back(pet ? pet->npc : 0, pet ? pet->name : GivenName());
    }
    if (m_shown.Changed(HasAllPlaces(), pets)) OnShowStateChange();
}

// Other pets may have the places now, so nothing stays chosen.
void CUI_INNForm::SyncData() {
    for (Side* side : {&m_inn, &m_player}) {
        side->chosen.clear();
        for (int place = 1; place < std::ssize(side->slots); ++place) ShowSlot(*side, place);
    }
    // This comes after ShowSlot, as the grids sort by the names that it has just given.
    for (const char* name : {"Grid_Inn", "Grid_Player"})
        if (const auto grid = Child<Grid>(name)) grid->Layout();
    m_byLastChooseIdx.reset();
    ShowClickInfo(std::nullopt);
}

// The grids go by name: pets first, then empty places, last those that weren't bought.
void CUI_INNForm::ShowSlot(const Side& side, int place) {
    const auto slot = side.slots[place];
    const auto pet = PetAt(side, place);
    const bool locked = IsLocked(side.isInn, place);
    // Two digits keep the order within a group: a pet in place 3 is InnNpc_03, an empty place 3 is
    // InnNpc_9903, a locked place 9 is InnNpc_9909.
    slot->SetName(Format("{0}_{1}{2:D2}", side.isInn ? "InnNpc" : "FNpc", pet && !locked ? "" : "99", place));
    SetGOActive(slot->Child("Cover_Gray"), locked);
    SetGOActive(slot->Child("Cover_Blue"), false);
    SetGOActive(slot->Child("InfoPanel"), pet.has_value());
    if (!pet) return;
    SetLabelShow(GetChildComponent<Label>(slot, "InfoPanel/Label_Name"), pet->name.Shown());
    SetLabelShow(GetChildComponent<Label>(slot, "InfoPanel/Label_Lv"), std::to_string(pet->level));
    SetspriteNameAndNoSnap(GetChildComponent<Sprite>(slot, "InfoPanel/Icon_Element"),
                           Format("Icon_Element_{0:D}_1", DataMgrs::NpcData->GetElement(pet->npc)));
    SetFill(GetChildComponent<Sprite>(slot, "InfoPanel/Bar_Hp"), FillOf(pet->hp, pet->maxHp));
    SetFill(GetChildComponent<Sprite>(slot, "InfoPanel/Bar_Sp"), FillOf(pet->sp, pet->maxSp));
    if (const auto head = slot->Child("InfoPanel/Icon_Head")) head->GetOrAdd<NpcFace>()->Show(pet->look);
}

void CUI_INNForm::Click(bool isInn, int place) {
    Side& side = isInn ? m_inn : m_player;
    const auto pet = PetAt(side, place);
    // The first tap on a pet only shows it. Two taps on pet 2 choose it; after a look at pet 5,
    // the next tap on 2 shows it again, and only the one after that drops it from the choice.
    if (pet && m_byLastChooseIdx != std::pair(isInn, place)) {
        m_byLastChooseIdx = {isInn, place};
        return ShowClickInfo(pet);
    }
    // Only an empty locked place is refused; a pet in a locked place can still be chosen.
    if (!pet && IsLocked(isInn, place)) return Tell(kToBeRented);
    // erase returns 0 if the place was not chosen yet, so one call both removes it and tells
    // whether to add it.
    const bool chosen = std::erase(side.chosen, place) == 0;
    if (chosen) side.chosen.push_back(static_cast<uint8_t>(place));
    SetGOActive(side.slots[place]->Child("Cover_Blue"), chosen);
}

void CUI_INNForm::ShowClickInfo(const std::optional<PetInfo>& pet) {
    const auto form = FShowObj();
    const auto write = [&](const char* name, std::string text) {
        SetLabelShow(GetChildComponent<Label>(form, name), std::move(text));
    };
    SetGOActive(Child("Captions"), pet.has_value());
    write("Label_Name", pet ? pet->name.Shown() : "");
    write("Label_Lv", pet ? std::to_string(pet->level) : "");
    write("Label_Hp", pet ? Format("{0}/{1}", pet->hp, pet->maxHp) : "");
    write("Label_Friendly", pet ? std::to_string(pet->faith) : "");

    // The old figure goes first, also when no pet is to be shown; otherwise it would stay in the
    // form.
    if (m_NpcAction) Destroy(&m_NpcAction->Object());
    if (!pet) return;
    m_NpcAction = CNpcAction::GetShowNpc(nullptr, 0, pet->npc, pet->look, form, false, "FNpc");
    if (!m_NpcAction) return;
    m_NpcAction->FollowNpcCheckShow();
    m_NpcAction->Object().SetPosition({111, -96, 0});
    m_NpcAction->SetPose(E_Pose::Prepare);
    m_NpcAction->SetDirection(2);
    m_NpcAction->bUpdateDepth = false;
    if (const auto panel = form->Get<Panel>()) m_NpcAction->SetCurrDepth(panel->Depth() + 2);
    m_NpcAction->SetNameShow(false);
    m_NpcAction->SetShadowActive(false);
}

// With pets chosen on the other side too, both buttons exchange. An empty place there changes nothing.
void CUI_INNForm::Move(bool toInn) {
    if (Input::IsSecondTap()) return;  // the answer to the first leaves nobody chosen
    // Leaves out chosen places that are empty. It works on a copy, so the choice itself stays, and
    // the order of choosing is kept.
    const auto pets = [](const Side& side) {
        auto places = side.chosen;
        std::erase_if(places, [&](int place) { return !PetAt(side, place); });
        return places;
    };
    const auto inn = Manager<CINNManager>();
    const auto there = pets(m_inn), here = pets(m_player);
    if (there.empty() && here.empty()) return Tell(kNobodyChosen);
    // With toInn, place 2 chosen at the inn and 1 and 3 at the player's side, SwapPet gets {2} and
    // {1, 3}. With nobody chosen at the inn, SavePet gets {1, 3}.
    if (!(toInn ? there : here).empty()) return inn->SwapPet(there, here);
    toInn ? inn->SavePet(here) : inn->GetPet(there);
}
