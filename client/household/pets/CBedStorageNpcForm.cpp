/*
 * Shows the player's followers beside the places of one bed and turns taps into requests to the
 * server. Select collects row numbers for each side, and PutIn and TakeOut send one request per
 * number without moving a pet themselves. The answers change the shared records in CUtensilManage
 * and the flags in CIdleNpcInHouseManager; OnFrame compares these with what it saw last and has
 * OnAppearDo redraw the rows when something differs. Rows, places and followers all count from 1.
 */
#include "client/household/pets/CBedStorageNpcForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseForm.h"
#include "client/house/CUtensilManage.h"
#include "client/household/ThisHouse.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/hud/NpcFace.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;

namespace {

constexpr int kIsRidden = 80143, kIsForSale = 73040, kCannotLiveHere = 80144, kIsMercenary = 72188;
constexpr int kMakerStays = 1400729, kStaysInBed = 1400726, kMakerIsBusy = 1400804, kChooseFirst = 1709650;

void ShowPet(Ref<SceneObject> row, int npc, int look, const GivenName& name, int level, float life,
             float spirit) {
    SetLabelShow(GetChildComponent<Label>(row, "Label_Name"), name.Shown());
    SetLabelShow(GetChildComponent<Label>(row, "Label_Lv"), std::to_string(level));
    SetspriteNameAndNoSnap(GetChildComponent<Sprite>(row, "Icon_Element"),
                           Format("Icon_Element_{0}_1", DataMgrs::NpcData->GetElement(npc)));
    SetFill(GetChildComponent<Sprite>(row, "Bar_Hp"), life);
    SetFill(GetChildComponent<Sprite>(row, "Bar_Sp"), spirit);
    if (const auto head = GetChildComponent<Sprite>(row, "Icon_Head"))
        head->Object().GetOrAdd<NpcFace>()->Show(look);
}

// Both requests have the same body, the bed and then one byte: the follower's number for kind 43,
// the place in the bed for kind 44.
void Send(uint8_t kind, uint16_t bed, int which) {
    Manager<CConnect>()->SedMessage(62, kind, PacketWriter().Write<uint16_t>(bed).Write<uint8_t>(which));
}

}  // namespace

void CBedStorageNpcForm::Open(uint16_t bed) {
    furidx = bed;
    Appear();
}

void CBedStorageNpcForm::OnCreateDo() {
    CHouseForm::OnClosePanels().Add(Callback::To(this, &CBaseForm::Disappear));
    OnClick("Btn_Close_s", &CBaseForm::Disappear);
    OnClick("Btn_PutIn", &CBedStorageNpcForm::PutIn);
    OnClick("Btn_TakeOut", &CBedStorageNpcForm::TakeOut);
    // The flag onBed is also the index into m_selected: false is the set of followers, true the
    // set of places.
    DimUnless::On(Child("Btn_PutIn"), [this] { return !m_selected[false].empty(); });
    DimUnless::On(Child("Btn_TakeOut"), [this] { return !m_selected[true].empty(); });
    for (int number = 1; number <= kRows; ++number) {
        OnClick(Format("Info_Storage/{0}", number), &CBedStorageNpcForm::Select, true, number);
        OnClick(Format("Info_player/{0}", number), &CBedStorageNpcForm::Select, false, number);
        if (const auto box = GetChildComponent<Toggle>(Row(true, number), "CheckBox"))
            box->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, number] { ChangeCheckBoxDo(number); }));
    }
}

Ref<SceneObject> CBedStorageNpcForm::Row(bool onBed, int number) {
    return Child(Format("{0}/{1}", onBed ? "Info_Storage" : "Info_player", number));
}

// Looks the pet up by bed and place, since the records are ordered by slot. A bed on another
// storey counts as empty here, so its rows show no pets.
int CBedStorageNpcForm::SlotAt(int place) const {
    const auto& kept = Manager<CUtensilManage>()->SIFFNpcAry;
    if (!ThisHouse::Content(furidx, place) || !ThisHouse::IsOnPlayersFloor(furidx)) return 0;
    // Starts at 1 because 0 is the answer for no pet.
    for (int slot = 1; slot < std::ssize(kept); ++slot)
        if (kept[slot].FurIdx == furidx && kept[slot].FurFnpcIdx == place) return slot;
    return 0;
}

// With no pet at the place this returns entry 0, so callers test the ID before they use the rest.
// The result refers into the shared array, and a later message can change what it holds.
const FNpcRdBuf& CBedStorageNpcForm::PetAt(int place) const {
    return Manager<CUtensilManage>()->SIFFNpcAry[SlotAt(place)].saveFNpcData;
}

void CBedStorageNpcForm::OnFrame() {
    const auto player = QZ::InGamePlayer();
    if (!Visible() || !player) return;
    // Three values per row: the follower's ID, the ID of the pet in bed, and whether that one is
    // let out. Row 2, for example, fills entries 3, 4 and 5.
    std::array<int, 3 * kRows> pets{};
    for (int i = 0; i < kRows; ++i) {
        pets[3 * i] = player->GetFollowNpc(i + 1) ? player->GetFollowNpc(i + 1)->ID : 0;
        pets[3 * i + 1] = PetAt(i + 1).ID;
        pets[3 * i + 2] = Manager<CIdleNpcInHouseManager>()->GetIsShowList(SlotAt(i + 1));
    }
    if (m_pets.Changed(pets)) OnAppearDo();
}

// Other pets may have the rows now, so nothing stays selected.
void CBedStorageNpcForm::OnAppearDo() {
    m_selected = {};
    for (int number = 1; number <= kRows; ++number) {
        const auto place = Row(true, number), follower = Row(false, number);
        if (!place || !follower) continue;
        const FNpcRdBuf& kept = PetAt(number);
        const auto pet = QZ::InGamePlayer()->GetFollowNpc(number);
        // A bed with two places shows rows 1 and 2 and hides 3 and 4.
        place->SetActive(number <= ThisHouse::BedCapacity(furidx));
        for (const auto& [row, filled] : {std::pair{place, kept.ID != 0}, {follower, pet && pet->ID}}) {
            SetGOActive(row->Child("Cover_Blue"), false);
            SetGOActive(row->Child("InfoPanel"), filled);
        }
        if (const auto box = GetChildComponent<Toggle>(place, "CheckBox")) {
            SetGOActive(box, kept.ID != 0);
            // Set silently, so that drawing the box is not taken for a tap and sends no request.
            box->SetSilently(Manager<CIdleNpcInHouseManager>()->GetIsShowList(SlotAt(number)));
        }
        // The bars of a pet in bed need maxima worked out from its record, with this level; a
        // follower brings its own in m_iMaxHP and m_iMaxSP.
        const int level = gGameRuleFunc::CalcTrueLv(kept.Lv, kept.Degree);
        if (kept.ID)
            ShowPet(place, kept.ID, kept.ModelingID(), kept.Name, kept.Lv,
                    FillOf(kept.HP, gGameRuleFunc::CalcMaxHp(level, kept.Con, 0, 0, 0)),
                    FillOf(kept.SP, gGameRuleFunc::CalcMaxSp(level, kept.Wis, 0, 0, 0)));
        if (pet && pet->ID)
            ShowPet(follower, pet->ID, pet->ModelingID(), pet->Name, pet->Lv, FillOf(pet->HP, pet->m_iMaxHP),
                    FillOf(pet->SP, pet->m_iMaxSP));
    }
}

void CBedStorageNpcForm::Select(bool onBed, int number) {
    if (onBed ? !PetAt(number).ID : !QZ::InGamePlayer()->GetFollowNpc(number)) return;
    // Toggles the number. On the first tap of row 2 erase finds nothing, so insert runs and the
    // row is selected; on the second tap erase returns 1, insert is skipped and the row is
    // cleared.
    const bool selected = !m_selected[onBed].erase(number) && m_selected[onBed].insert(number).second;
    SetGOActive(Row(onBed, number)->Child("Cover_Blue"), selected);
}

// Whether the bed has room is for the server to say.
void CBedStorageNpcForm::PutIn() {
    const auto player = QZ::InGamePlayer();
    if (m_selected[false].empty()) return Tell(kChooseFirst);
    bool sent = false;
    for (const int follower : m_selected[false]) {
        const auto pet = player->GetFollowNpc(follower);
        // A follower that is refused is passed over, and the others in the selection are still
        // sent.
        if (!pet || Refuse({{pet == player->FHorse, kIsRidden},
                            {pet->isStall, kIsForSale},
                            {static_cast<int>(pet->CanGrow) != 1, kCannotLiveHere},
                            {DataMgrs::NpcData->IsMercenary(pet->ID) != 0, kIsMercenary}}))
            continue;
        Send(43, furidx, follower);
        sent = true;
    }
    // Redrawing drops the selection, so it is kept when no request went out and the player can
    // change it.
    if (sent) OnAppearDo();
}

void CBedStorageNpcForm::TakeOut() {
    if (m_selected[true].empty()) return Tell(kChooseFirst);
    const auto player = QZ::InGamePlayer();
    for (const int place : m_selected[true]) {
        // MarkHumanID is set by C_SSendMakeThing to the ID of the pet that makes something; that
        // pet has to stay, and meeting it ends the loop.
        if (PetAt(place).ID == player->MarkHumanID) return Tell(kMakerStays);
        Send(44, furidx, place);
    }
    OnAppearDo();
}

// The box shows what holds, and so changes with the answer.
void CBedStorageNpcForm::ChangeCheckBoxDo(int place) {
    const auto pets = Manager<CIdleNpcInHouseManager>();
    // The tap has already flipped the box, so it is put back to the flag now in force. The request
    // asks for the opposite; RevShowNpc later sets the flag, OnFrame sees the change and the box
    // is redrawn.
    const bool isOut = pets->GetIsShowList(SlotAt(place));
    GetChildComponent<Toggle>(Row(true, place), "CheckBox")->SetSilently(isOut);
    const FNpcRdBuf& kept = PetAt(place);
    // The ID is tested first, so an empty place brings up no refusal.
    if (kept.ID && !Refuse({{!pets->HasFigure(kept.ModelingID()), kStaysInBed},
                            {kept.ID == QZ::InGamePlayer()->MarkHumanID, kMakerIsBusy}}))
        pets->C_SSendShowNpc(furidx, place, !isOut);
}
