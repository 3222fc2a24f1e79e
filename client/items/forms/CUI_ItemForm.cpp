/*
 * Shows the bag beside what the player or a pet wears, and passes on what is done with either.
 * UIType tells which side is open: RP the bag, LP the character, All both. m_pet holds the
 * character shown, with null for the player, and currentPlayer turns this into the order number
 * that uses and changes of equipment are sent with. A tap on a cell builds the buttons of the info
 * box, whose callbacks carry a ChosenThing that is tested again when one is pressed.
 */
#include "client/items/forms/CUI_ItemForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/CUI_ConfuseStoneForm.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CommandRules.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/growth/CUI_PotentialEnergyForm.h"
#include "client/hud/HintMarks.h"
#include "client/items/CEquipManager.h"
#include "client/items/CResourceSystemManager.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemSale.h"
#include "client/items/ItemUse.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_ResourceForm.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "client/items/forms/CustomDragDropItem.h"
#include "client/items/forms/HotKeyStrip.h"
#include "client/items/forms/StatPoints.h"
#include "client/items/trade/CUI_TransportForm.h"

using gGameSysConst::C_SystemFlag_ShowAskQuant;

namespace {

const MainButton<CUI_ItemForm> kButton("Btn_BackGround_2/Btn_1");

constexpr int C_ItemMaxEquipKind = 16;  // capes and charms; the kinds below are weapons and clothes
constexpr int kMostPets = 4;
constexpr int kChooseFirst = 20325, kChooseForSale = 1400312, kNothingChosen = 1950018;
constexpr const char* kWornCells[] = {"Head", "Body", "Hand", "Arm", "Shoes", "Special"};

bool CanBeStrengthened(uint16_t id) {
    constexpr int kNoStrengthening = 4;  // a bit of Restrict
    const CItemDataManager& items = *DataMgrs::ItemData;
    // Of the last kind just two sorts of cape qualify; the weapons and clothes below it, like
    // other items, go by the bit in Restrict.
    if (items.GetKind(id) == C_ItemMaxEquipKind) return items.IsCareerCape(id) || items.IsSpecialCape(id);
    return !(items.GetRestrict(id) & kNoStrengthening);
}

// A camp that stands or a vehicle that is out comes back by the button that has sent it.
bool IsInUse(const CThing& thing) {
    const auto player = QZ::InGamePlayer();
    // For a camp the player's own fields are asked, for other things the mark on the item.
    if (DataMgrs::ItemData->IsCamp(thing.ID())) return player->CampSceneNum || player->CampItemId;
    return thing.isUsed != E_TrafficUse::None;
}

// In a fight for whom a command is chosen, else the player.
int WhoseTurn() {
    const auto player = QZ::InGamePlayer();
    const auto fight = CFightUI::Instance();
    const auto chooser =
        fight && player && player->IsFighter() ? player->FindIDFNpc(fight->GetFighterID()) : nullptr;
    // Order 0 is the player. It is also the answer outside a fight and where no fighter is found.
    return chooser ? chooser->PosOrder : 0;
}

}  // namespace

// --- Opening, and whom it shows

void CUI_ItemForm::TriggerAppear() {
    if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseAtlasBeforeOpenForm(QZ::IsFighting());
    if (CommandRules::FieldForbidsItems()) return Tell(CommandRules::kNoItems);
    // Chooses the character before the form appears, so that the cells find the right equipment
    // from the start.
    SetCurrentHum(WhoseTurn());
    CUI_ItemGridForm::TriggerAppear();
}

// A pet that is no longer in use counts as none, and the form falls back to the player without
// m_pet being cleared.
Ref<CFollowNpc> CUI_ItemForm::FocusHum() const { return m_pet && m_pet->Used ? m_pet : nullptr; }

int CUI_ItemForm::currentPlayer() const {
    // With the bag alone in view, things go to whoever's turn it is in a fight, and to the player
    // elsewhere. This holds even if m_pet is still set from the other page.
    if (Visible() && UIType == E_UIType::RP) return WhoseTurn();  // no page tells whom the things are for
    return FocusHum() ? m_pet->PosOrder : 0;
}

void CUI_ItemForm::SetCurrentHum(int order) {
    const auto player = QZ::InGamePlayer();
    // FindOrderFNpc gives the index into aryFollowNpc for an order; ShowPrevCharacter takes 0 from
    // it as nobody.
    m_pet = player && order ? player->aryFollowNpc.at(player->FindOrderFNpc(order)) : nullptr;
    // The page for points is closed on each call, even when the same character is set again.
    if (m_points) m_points->Close();
}

void CUI_ItemForm::Open() { OpenWithPart(E_UIType::RP); }

void CUI_ItemForm::OpenWithPart(E_UIType part) {
    Visible() ? Appear() : TriggerAppear();
    // TriggerAppear may refuse, so Visible is asked once more. The form keeps the part it had
    // before: if that is the one wanted, or already All, nothing else opens; a form that shows the
    // bag and is asked for the character opens both sides.
    if (Visible() && UIType != part) ShowPart(E_UIType::All);
}

void CUI_ItemForm::TogglePage(int order) {
    const bool isInSight = Visible() && !UIHandle::IsCovered(FShowObj());
    // A second press closes the form only if it already shows this very character in plain sight.
    // If it is covered, shows the bag alone or has someone else on the page, it is opened for the
    // order instead.
    if (isInSight && UIType != E_UIType::RP && currentPlayer() == order) return Disappear();
    OpenWithPart(E_UIType::LP);
    if (Visible()) SetCurrentHum(order);  // not in some fights
}

void CUI_ItemForm::ShowNextCharacter() { SetCurrentHum(currentPlayer() + 1); }

void CUI_ItemForm::ShowPrevCharacter() {
    const auto player = QZ::InGamePlayer();
    // From the player it starts at the highest order and steps down over those that nobody has.
    // With pets at 1 and 2 it goes from the player past 4 and 3 to 2, then to 1, then to 0, the
    // player again.
    int order = FocusHum() ? currentPlayer() - 1 : kMostPets;
    while (player && order > 0 && !player->FindOrderFNpc(order)) --order;
    SetCurrentHum(order);
}

void CUI_ItemForm::OnCreateDo() {
    using Self = CUI_ItemForm;
    if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseAllItemAtlas();
    // Has to be set before LinkBag, which hooks the drags of the bag cells to it.
    m_keys = Child<HotKeyStrip>("HotArea");
    m_points = Child<StatPoints>("Abilities");
    LinkBag();
    LinkWorn();
    for (const std::string frame :
         {"Go_SetActive/Bg_Equipment/", "Go_SetActive/Bg_LeftPart/", "Go_SetActive/Bg_RightPart/"}) {
        OnClick(frame + "Btn_Close1", &Self::Disappear);
        OnClick(frame + "Btn_OpenWholeForm", &Self::ShowPart, E_UIType::All);
    }
    OnClick("Btn_LArrow", &Self::ShowPart, E_UIType::LP);
    OnClick("Btn_RArrow", &Self::ShowPart, E_UIType::RP);
    OnClick("Btn_LeftArrow", &Self::ShowPrevCharacter);
    OnClick("Btn_RightArrow", &Self::ShowNextCharacter);
    for (const char* arrow : {"Btn_LeftArrow", "Btn_RightArrow"})
        DimUnless::On(Child(arrow),
                      [] { return QZ::InGamePlayer() && QZ::InGamePlayer()->FollowNpcNum > 0; });
    OnClick("Btn_Potential", &Self::DoOpenPotenialForm);
    OnClick("Btn_Transport", &Self::DoOpenTransportForm);
    OnClick("Btn_CheckBox", &Self::DoCheck);
    OnSpend("Btn_TrashCan", &Self::B4DeleteItemCheck);
    OnClick("Btn_Sale", &Self::OnPressSellItemBtn);
    OnClick("Btn_Resources", &Self::OpneResourse);
}

void CUI_ItemForm::LinkBag() {
    m_bag = ItemCells::DoCreateGrids(Child("Items"), E_Itemkind::Body);
    if (!m_bag) return;
    m_bag->asksBySwitch = true;
    m_bag->OnTap(Action<Cell>::To(this, &CUI_ItemForm::SetUseItemInfo));
    if (m_keys)
        for (const Cell& cell : m_bag->All())
            cell->onDragStart = Callback::To(m_keys, &HotKeyStrip::ResetHotGridInfo);
    // Only things from the bag count; a drop from elsewhere does nothing. The inner lambda copies
    // `take`, since it lives on after this method has returned.
    const auto onDrop = [&](const char* button, std::function<void(int)> take) {
        DropTarget::On(Child(button), Action<Cell>::Do(this, [take](Cell source) {
                           if (source->Item_Kind() == E_Itemkind::Body) take(source->Index());
                       }));
    };
    // One piece for each drop, like a press of the button.
    onDrop("Btn_TrashCan", [](int slot) { CThingManage::SedThrowThing(slot, 1); });
    onDrop("Btn_Sale", ItemSale::DoSellItem);
    onDrop("Btn_Resources", [this](int slot) { DoSaveToReSystem(slot); });
}

void CUI_ItemForm::LinkWorn() {
    // Shared by the worn cells. It doesn't say on which of them the item fell, just the slot and
    // the character, who is looked up at the time of the drop.
    const auto wear = Action<Cell>::Do(this, [this](Cell source) {
        if (source->Item_Kind() == E_Itemkind::Body && CThingManage::CheckFree(source->Index()))
            CEquipManager::SedFitEquip(source->Index(), currentPlayer());
    });
    // A drop on the figure uses the item, of whatever sort, while a drop on a worn cell puts it
    // on.
    DropTarget::On(Child("Stage"), Action<Cell>::Do(this, [this](Cell source) {
                       if (source->Item_Kind() == E_Itemkind::Body) UseItem(source->Index());
                   }));
    const std::string cells = "Go_SetActive/StateStuffs/Equipments/";  // the figure has a "Body", too
    // Places count from 1 and names from 0: place 1 is "Head", place 6 is "Special". The same
    // number is the index into Equips and Equip.
    for (int place = 1; place <= std::ssize(kWornCells); ++place) {
        const Cell cell =
            CTCY_EquipImage::HandleCreate(Child(cells + kWornCells[place - 1]), E_Itemkind::Equip, place);
        if (!cell) continue;
        // Asked anew at each look, so the cells change over by themselves when another character
        // is shown. Without the form or the player they are empty.
        cell->SetSource([form = Ref(this), place]() -> Ref<CBaseThing> {
            const auto player = QZ::InGamePlayer();
            if (!form || !player) return nullptr;
            return (form->FocusHum() ? form->m_pet->Equips : player->Equip)[place];
        });
        cell->onTap = Action<Cell>::To(this, &CUI_ItemForm::onClickEquipItem);
        cell->OnDrop(wear);
        cell->onDropOnBag = Action<int>::Do(
            this, [this, place](int slot) { CEquipManager::SedUnFitEquip(place, slot, currentPlayer()); });
    }
}

void CUI_ItemForm::OnAppearDo() {
    // The part is the one already set, so this brings the frames in line with it but leaves the
    // info box open.
    ShowPart(UIType);
    ShowQuantCheckBox();
}

void CUI_ItemForm::OnClose() {
    SetCurrentHum(0);
    // Otherwise the form that set it would still be asked about taps when the bag is opened the
    // next time.
    pickItem = {};
    Manager<HintMarks>()->SetRedHint(HintMarks::LevelUp, false);
}

void CUI_ItemForm::ShowPart(E_UIType type) {
    // The box belongs to a cell of the old view, so it goes when the part really changes.
    if (std::exchange(UIType, type) != type) Form<CUI_PopInfo>()->PopInfoClose();
    if (type == E_UIType::RP && m_points) m_points->Close();
    g_Func::SetGOActive(Child("Bg_Equipment"), type == E_UIType::All);
    g_Func::SetGOActive(Child("Bg_LeftPart"), type == E_UIType::LP);
    g_Func::SetGOActive(Child("Bg_RightPart"), type == E_UIType::RP);
    g_Func::SetGOActive(Child("StateStuffs"), type != E_UIType::RP);
    g_Func::SetGOActive(Child("BagStuffs"), type != E_UIType::LP);
}

void CUI_ItemForm::DoCheck() {
    Manager<CSystemFlagManager>()->SwitchFlag(C_SystemFlag_ShowAskQuant);
    Form<CUI_ThrowOrDropNumForm>()->Disappear();
    ShowQuantCheckBox();
}

void CUI_ItemForm::ShowQuantCheckBox() {
    const auto box = Child("Btn_CheckBox");
    g_Func::SetGOActive(box ? box->Child("Mark") : nullptr,
                        Manager<CSystemFlagManager>()->IsOn(C_SystemFlag_ShowAskQuant));
}

// --- Items

uint8_t CUI_ItemForm::m_byUseNo() const {
    // Slots begin at 1, so 0 can stand for nothing chosen; the callers test for it.
    const Cell chosen = m_bag ? m_bag->Selected() : nullptr;
    return chosen ? static_cast<uint8_t>(chosen->Index()) : 0;
}

void CUI_ItemForm::SetUseItemInfo(Cell cell) {
    const ChosenThing thing(cell->Index());
    // The copy keeps the function alive while it runs, even if it closes this form and so clears
    // pickItem. It is asked about real items only, and true means that the tap is dealt with.
    if (const auto pick = pickItem; thing && pick && pick(cell->Index())) return;
    // The item is now the last thing marked, which B4DeleteItemCheck goes by when a key is marked
    // as well.
    if (m_keys) m_keys->isMarkedLast = false;
    const int kind = DataMgrs::ItemData->GetKind(thing.ID());
    // Equipment has the kinds 1 to 16. It can't go on a hot key; other items can, but get no
    // button for strengthening.
    const bool isEquipment = kind >= 1 && kind <= C_ItemMaxEquipKind;
    PopItem buttons{.use = Callback::To(this, &CUI_ItemForm::UseChosen, thing)};
    if (!isEquipment)
        buttons.setHotKey = Callback::To(this, &CUI_ItemForm::SetItemHotKey, thing);
    else if (CanBeStrengthened(thing.ID()))
        buttons.strengthen = Callback::To(this, &CUI_ItemForm::OpenEquipStrengthenUI, thing, false);
    // An empty cell has no thing to dereference, so `thing` is tested first.
    buttons.recover = thing && IsInUse(*CThingManage::ThingAt(thing.Slot()));
    cell->ShowInfo(isEquipment ? E_PopInfoShowkind::BodyEquip : E_PopInfoShowkind::Body, cell->Index() <= 25,
                   buttons);
}

void CUI_ItemForm::onClickEquipItem(Cell cell) {
    if (m_keys) m_keys->ResetHotGridInfo();  // no key takes what is worn
    const ChosenThing worn(cell->Thing(), cell->Index());
    PopItem buttons{.takeOff = Callback::To(this, &CUI_ItemForm::TakeOffEquipment, worn)};
    if (CanBeStrengthened(worn.ID()))
        buttons.strengthen = Callback::To(this, &CUI_ItemForm::OpenEquipStrengthenUI, worn, true);
    Form<CUI_PopInfo>()->MoveTo({-146, 150});
    cell->ShowInfo(E_PopInfoShowkind::Equip, /*onRight=*/true, buttons);
}

void CUI_ItemForm::UseChosen(ChosenThing thing) {
    if (thing) UseItem(thing.Slot());
}

void CUI_ItemForm::UseItem(int slot, int followerOrder) {
    // Slot 0 stands for the item marked in the bag. If none is marked either, the player is told
    // so and nothing begins.
    if (slot == 0) slot = m_byUseNo();
    if (slot == 0) return Tell(kNothingChosen);
    ItemUse::Begin(slot, followerOrder == kShownCharacter ? currentPlayer() : followerOrder);
}

void CUI_ItemForm::SetItemHotKey(ChosenThing thing) {
    // The key gets the item's id and not its slot, so it isn't tied to one place in the bag.
    if (thing && m_keys) m_keys->SetHotKey({thing.ID(), E_HotKeyKind::HotKey_Item});
    Form<CUI_PopInfo>()->PopInfoClose();
}

void CUI_ItemForm::TakeOffEquipment(ChosenThing worn) {
    // Slot 0 names no place in the bag, unlike a drag, which gives the slot it ended on.
    if (worn) CEquipManager::SedUnFitEquip(worn.Slot(), 0, currentPlayer());
}

void CUI_ItemForm::OnPressSellItemBtn() {
    m_byUseNo() ? ItemSale::DoSellItem(m_byUseNo()) : Tell(kChooseForSale);
}

// An item and a key may both be marked, to bring them together. The last one is meant.
void CUI_ItemForm::B4DeleteItemCheck() {
    const int slot = m_byUseNo(), key = m_keys ? m_keys->Chosen() : 0;
    if (!slot && !key) return Tell(kChooseFirst);
    // With just one of them marked, that one goes. With slot 7 and key 2 both marked, isMarkedLast
    // decides: true clears the key, false throws one piece from slot 7.
    const bool takesKey = key && (!slot || m_keys->isMarkedLast);
    takesKey ? m_keys->ClearHotKey(key) : CThingManage::SedThrowThing(slot, 1);
    // The next tap takes more of the same or nothing, not what comes into a slot as the last piece leaves it.
    if (m_keys) m_keys->ResetHotGridInfo();
    // takesKey must come first: with only a key marked the slot is 0, and no thing lies there to
    // be counted.
    if (takesKey || CThingManage::ThingAt(slot)->Quant() == 1) Form<CUI_PopInfo>()->PopInfoClose();
}

// --- On to other forms

void CUI_ItemForm::OpenEquipStrengthenUI(ChosenThing thing, bool isWorn) {
    const auto form = Form<CUI_ConfuseStoneForm>();
    // Worn things need to be told whose they are, by the pet's index or 0 for the player; for a
    // thing in the bag its slot is enough.
    isWorn ? form->ToggleWithWorn(thing, FocusHum() ? m_pet->m_byIndex : 0)
           : form->ToggleWithItem(thing.Slot());
}

void CUI_ItemForm::DoOpenPotenialForm() {
    // Must come before Disappear, since OnClose sets the character back to the player and
    // currentPlayer would no longer give the pet.
    Form<CUI_PotentialEnergyForm>()->Open(CPotentialEnergyManager::FindMaterial(), currentPlayer());
    Disappear();
}

void CUI_ItemForm::DoOpenTransportForm() {
    constexpr int kLeastLevel = 100;
    constexpr int kTooYoung = 2000029, kPlayedTooLittle = 1100044, kPetFights = 90227;
    const auto player = QZ::InGamePlayer();
    const auto pet = FocusHum();
    // Transport is for pets, so with the player shown the button does nothing. The tests below
    // each end with their own text; level 100 is enough, 99 is not.
    if (!player || !pet) return;
    if (player->TrueLv() < kLeastLevel) return Tell(kTooYoung);
    if (!player->isEnoughPlayTime) return Tell(kPlayedTooLittle);
    if (player->m_cGoFightNpc && player->m_cGoFightNpc->ID == pet->ID) return Tell(kPetFights);
    // If the pet is the player's mount, the server gets a message about it before the transport
    // form opens: its index in one byte, then its ID in four.
    if (player->IsMount(*pet))
        Manager<CConnect>()->SedMessage(
            15, 12, PacketWriter().Write<uint8_t>(pet->m_byIndex).Write<int32_t>(pet->ID));
    // The local `pet` is used, as m_pet is cleared when this form closes.
    Form<CUI_TransportForm>()->Open(pet);
    Disappear();
}

void CUI_ItemForm::OpneResourse() {
    Form<CUI_PopInfo>()->PopInfoClose();
    Form<CUI_ResourceForm>()->TriggerAppear();
}

void CUI_ItemForm::DoSaveToReSystem(int slot) {
    // The manager is given the id of the item; which slot it was dragged from isn't passed on.
    Manager<CResourceSystemManager>()->SaveOneFromDrag(CThingManage::IdAt(slot));
}
