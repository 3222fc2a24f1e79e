/*
 * Collects bag slots in m_parcels, asks the server to send them off with a pet, and follows the
 * journey until it ends. A slot enters through SetUseItem, DoExpress sends the request, and
 * RevDeliverMode stores the courier in the player's DeliverFNpc or empties it again. IsUnderWay
 * joins the waiting request and the courier into one state; while it holds, parcels can be neither
 * added nor taken out. OnLateFrame watches the courier, so marks and buttons follow even when it
 * goes without a message.
 */
#include "client/items/trade/CUI_TransportForm.h"

#include <map>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/trade/TradeTerms.h"
#include "engine/draw/Panel.h"
#include "engine/widgets/TextInput.h"

using namespace TradeTerms;
using gString::STR;
using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int kReceiver = 1100045, kNotSent = 90157, kVehicleInUse = 60069, kRestyled = 73037, kFull = 90152,
              kSetsOff = 72225, kIsBack = 72226, kGaveUp = 72227;
constexpr uint16_t kNeverSentItem = 34021;

}  // namespace

// A pet already on its way takes the place of the one asked for, so the form then shows the
// running journey and its stop button. Closing first lets OnClose release parcels left from an
// earlier opening.
void CUI_TransportForm::Open(Ref<CFollowNpc> pet) {
    Disappear();
    cFNpc = Courier() ? Courier() : pet;
    Appear();
}

// Kept in the player and not in the form, so a journey outlasts the closing of the form. Without a
// player it is null, which reads as no journey.
Ref<CFollowNpc> CUI_TransportForm::Courier() {
    const auto me = QZ::InGamePlayer();
    return me ? me->DeliverFNpc : nullptr;
}

// --- What it shows

void CUI_TransportForm::OnCreateDo() {
    const auto choose = Action<int>::To(this, &CUI_TransportForm::SetUseItem);
    m_bag = CreateBag(E_PopInfoShowkind::Express, choose);
    if (const auto cells = ItemCells::DoCreateGrids(Child("ExpressItems"), E_Itemkind::None, 2, 2)) {
        cells->largeItemsSpread = false;
        for (int place = 0; place < kPlaces; ++place) {
            const Cell cell = cells->At(place + 1);
            cell->canDrag = cell->showsLock = false;
            cell->SetSource(
                [form = Ref(this), place] { return form ? form->m_parcels[place].Thing() : nullptr; });
            cell->onTap = Action<Cell>::Do(this, [this, place] { CancelUseItem(place); });
            cell->OnDropFromBag(choose);
        }
    }
    if (const auto input = Child<TextInput>("Name_Input")) input->SetDefaultText(STR(kReceiver));
    OnClick("Btn_Close", &CUI_TransportForm::Disappear);
    OnSpend("Btn_Transport", &CUI_TransportForm::DoExpress);
    OnClick("Btn_STOP", &CUI_TransportForm::DoStop);
    m_request.onEnd = Callback::To(this, &CUI_TransportForm::MarkParcels);
}

void CUI_TransportForm::OnAppearDo() {
    if (const auto input = Child<TextInput>("Name_Input"); input && !IsUnderWay()) input->SetValue("");
    TryLoadFNpcRole();
    ShowState();
}

void CUI_TransportForm::OnClose() { ClearUseItem(); }

// Goes on with the form hidden, since held parcels must be freed when the courier goes, whether or
// not anyone looks.
void CUI_TransportForm::OnLateFrame() {
    if (Visible() && !cFNpc) Disappear();  // it was released meanwhile
    // A courier may also end with its record.
    if (!m_delivers.Changed(static_cast<bool>(Courier()))) return;
    MarkParcels();
    if (Visible()) ShowState();
}

void CUI_TransportForm::ShowState() {
    const bool delivers = static_cast<bool>(Courier());
    g_Func::SetGOActive(Child("Btn_Transport"), !delivers);
    g_Func::SetGOActive(Child("Btn_STOP"), delivers);
    if (cNpcAct) cNpcAct->SetPose(delivers ? E_Pose::Walk : E_Pose::Stand);
}

void CUI_TransportForm::TryLoadFNpcRole() {
    constexpr int kDownAndLeft = 3;
    // The old model goes before the checks, so a failed one leaves no model of an earlier pet
    // behind.
    if (cNpcAct) Destroy(Ref(&cNpcAct->Object()));
    const auto me = QZ::InGamePlayer();
    const auto place = Child("pet");
    if (!me || !place || !cFNpc || !cFNpc->ID) return;
    const bool isChanged = me->BodyOffId && me->Sex == 0;
    const int npc = isChanged ? me->BodyOffId : cFNpc->ID;
    const uint16_t look = isChanged ? 0 : cFNpc->ModelingID();
    cNpcAct = CNpcAction::GetShowNpc(nullptr, 0, npc, look, place, /*bNeedClickTrigger=*/false, "FNpc_");
    if (!cNpcAct) return;
    cNpcAct->bUpdateDepth = false;
    if (const auto panel = FShowObj()->Get<Panel>()) cNpcAct->SetCurrDepth(panel->Depth() + 2);
    cNpcAct->Object().SetPosition({});
    cNpcAct->SetNameShow(false);
    cNpcAct->SetShadowActive(false);
    cNpcAct->UpdateFNPCInfo(npc, look, 0, "");
    cNpcAct->SetDirection(kDownAndLeft);
}

// --- The player's steps

void CUI_TransportForm::SetUseItem(int slot) {
    const CThing& thing = *CThingManage::ThingAt(slot);
    if (Refuse(
            {{IsRestricted(thing.ID()), kNotSent},
             {IsVehicle(thing.ID()) && thing.isUsed != E_TrafficUse::None, kVehicleInUse},
             {IsUnderWay() || thing.SelectedKind() == gLockConst::SelectedKind_Express, Refusal::kSilently},
             {thing.Modeling && !thing.BeatLv, kRestyled},
             {IsImproved(thing), kBoundText}}) ||
        !CThingManage::CheckFree(slot))
        return;
    // Slot 0 marks a free parcel, so slots 12, 0, 7, 0 give the second place. With none free the
    // result is end(), and it is used only after the refusal for a full form has ruled that out.
    const auto free = std::ranges::find(m_parcels, 0, &Parcel::Slot);
    if (!Refuse({{thing.ID() == kNeverSentItem, kNotSent}, {free == m_parcels.end(), kFull}}))
        free->Take(slot);
}

void CUI_TransportForm::CancelUseItem(int place) {
    // Read before Release, because the bag is to show this slot after the parcel has let it go.
    const int slot = m_parcels[place].Slot();
    if (!slot) return;
    if (IsUnderWay()) return Tell(CThingManage::kBusyText);
    m_parcels[place].Release();
    m_bag->ShowInfo(slot);
}

// Does nothing during a journey, so OnClose may call it at any time: the parcels then stay held,
// and MarkParcels frees them later.
void CUI_TransportForm::ClearUseItem() {
    if (IsUnderWay()) return;
    for (Parcel& parcel : m_parcels) parcel.Release();
}

// The server knows of them from the request on, until it has refused it or the courier is back.
void CUI_TransportForm::MarkParcels() {
    for (Parcel& parcel : m_parcels)
        parcel.ServerKnows(IsUnderWay() ? gLockConst::Lock_Express : gLockConst::Lock_None);
    // After a refused request an open form keeps its parcels for another try. With a closed one
    // nobody can take them out, so they go here, unless the journey still runs.
    if (!Visible()) ClearUseItem();
}

void CUI_TransportForm::DoExpress() {
    constexpr int kPetFights = 90227, kIsRidden = 50074, kTooYoung = 2000029, kNoName = 90153,
                  kNotNearby = 90154, kHeIsTooYoung = 2000030;
    const auto me = QZ::InGamePlayer();
    if (!me || !cFNpc) return;
    const auto input = Child<TextInput>("Name_Input");
    const std::string name = input ? input->Value() : "";
    const auto people = Manager<CHumManage>();
    const auto receiver = people->FindOther(people->NameFindID(name));
    // The conditions are worked out before Refuse is called, so the last one has to test receiver
    // again: with nobody found, reading his level would go through a null.
    if (Refuse({{me->m_cGoFightNpc && me->m_cGoFightNpc->ID == cFNpc->ID, kPetFights},
                {me->IsMount(*cFNpc), kIsRidden},
                {IsUnderWay(), Refusal::kSilently},
                {me->TrueLv() < kLeastLevel, kTooYoung},
                {name.empty(), kNoName},
                {!receiver, kNotNearby},
                {receiver && TrueLv(*receiver) < kLeastLevel, kHeIsTooYoung}}))
        return;
    // Two IDs of 4 bytes, then slot and quantity in one byte each for every filled parcel, with no
    // count ahead: three stacks make 8 + 6 = 14 bytes.
    PacketWriter out = PacketWriter().Write<int32_t>(cFNpc->ID, receiver->ID());
    for (const Parcel& parcel : m_parcels)
        if (parcel) out.Write<uint8_t>(parcel.Slot(), parcel.Thing()->Quant());
    m_request.Send(25, 20, out);
    MarkParcels();
    Form<CUI_PopInfo>()->PopInfoClose();
}

// Only asks. The courier stays and the parcels stay held until RevDeliverMode reports the end;
// IsCancel merely picks the text for it.
void CUI_TransportForm::DoStop() {
    IsCancel = true;
    Manager<CConnect>()->SedMessage(25, 21);
}

// --- What the server tells

void CUI_TransportForm::RevDeliverMode(PacketReader& in) {
    enum { kStarted = 1, kEnded };
    const auto me = QZ::InGamePlayer();
    const auto pet = me ? me->FindIDFNpc(in.Read<int32_t>()) : nullptr;
    const auto mode = in.Read<uint8_t>();
    if (!pet || (mode != kStarted && mode != kEnded)) return;
    Tell(pet->Name.Shown() + " " + STR(mode == kStarted ? kSetsOff : IsCancel ? kGaveUp : kIsBack));
    IsCancel = false;
    // Must come before ClearUseItem, which looks at the courier: at the start it finds one and
    // keeps the parcels, at the end it finds none and releases them, unless a request still waits.
    me->DeliverFNpc = mode == kStarted ? pet : nullptr;
    ClearUseItem();
}

void CUI_TransportForm::RevDeliverMsg(PacketReader& in) {
    constexpr int kThisItem = 1, kCannotBeSent = 40214;
    static const std::map<int, int> kTexts{{2, 40215}, {3, 40216},   {4, 40217},  {5, 40229},
                                           {6, 40230}, {7, 1200015}, {8, 1300402}};
    const int code = in.Read<uint8_t>();
    // Code 1 alone is followed by an item ID, so that is read only here. Codes 2 to 8 have a fixed
    // text, and others say nothing.
    if (code == kThisItem) Tell(DataMgrs::ItemData->GetName(in.Read<uint16_t>()) + STR(kCannotBeSent));
    if (kTexts.contains(code)) Tell(kTexts.at(code));
}

void CUI_TransportForm::RevDeliverInfo(PacketReader& in) {
    enum { kReceived = 1, kSent };
    constexpr int kHasSentYou = 40219, kPieces = 40220, kSentTo = 40221, kChannel = 10;
    const auto kind = in.Read<uint8_t>();
    const auto other = Manager<CHumManage>()->FindOther(in.Read<int32_t>());
    const std::string item = DataMgrs::ItemData->GetName(in.Read<uint16_t>());
    const int quantity = in.Read<uint8_t>();
    if (!other || (kind != kReceived && kind != kSent)) return;
    // Kind 1 puts the name first, then text, item, quantity and pieces; kind 2 starts with the
    // text and the name follows.
    const auto text = [&](const std::string& name) {
        return (kind == kReceived ? name + STR(kHasSentYou) : STR(kSentTo) + name + " ") + item +
               std::to_string(quantity) + STR(kPieces);
    };
    Tell(text(other->Name.Shown()));
    UIHandle::ChatMsgFormAdd(other->ID(), text(other->Name.Typed()), kChannel);  // where no marks count
}
