/*
 * Keeps, for each slot, the record of a pet in bed, its figure, its last place and direction, and
 * whether it is let out. Messages enter through RevGSPacket and update the slot; entering a house
 * builds the figures from the slots after a short delay. Requests go out as message 65, 13, and
 * letting out or calling back takes effect when the answer reaches RevShowNpc. The flags of the
 * player's own pets are also saved in Settings and sent again once per login.
 */
#include "client/household/pets/CIdleNpcInHouseManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/FloorPlan.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CUtensilManage.h"
#include "client/household/ThisHouse.h"
#include "client/household/pets/CIdleFNpcAIInHouse.h"
#include "client/items/CBaseThing.h"
#include "client/map/CMap.h"
#include "engine/core/Random.h"
#include "engine/resource/Settings.h"

namespace {

constexpr double kSecondsUntilTheyShow = 2;
// kCallBack is 5 and kLetOut is 6, counted on from the first. Requests 3 and 7 belong to
// CIdleFNpcAIInHouse, which sends under the same message numbers, so a new value must avoid both
// lists.
enum Request : uint8_t { kLetOutAtLogin = 4, kCallBack, kLetOut, kSitDown = 8 };

std::string SaveKey(int player) { return Format("{0}_BedNpc", player); }

// Picks a cell beside the bed according to its direction. StandOn gives a negative y, which is
// turned back because lastPos holds y as positive. A zero result means that the bed is on another
// storey.
Vec2 FindNearPosOnBed(int furniture) {
    const rdRE_Furniture& bed = Manager<CUtensilManage>()->Furniture(furniture);
    if (!ThisHouse::IsOnPlayersFloor(furniture)) return {};
    const Vec2 place = CIdleFNpcAIInHouse::StandOn(bed.Direction ? TPoint{bed.X + 2, bed.Y + 1}
                                                                 : TPoint{bed.X + 1, bed.Y + 2});
    return {place.x, -place.y};
}

// The braces fix the order of the two reads, x and then y; as arguments in parentheses they could
// be read in either order.
Vec2 ReadPlace(PacketReader& in) { return TPoint{in.Read<uint16_t>(), in.Read<uint16_t>()}.ToV2(); }

}  // namespace

bool CIdleNpcInHouseManager::HasFigure(int look) {
    const COneNpcData& kind = DataMgrs::NpcData->FindOne(look);
    return kind.NpcKind == 0 || kind.Kind == 1;
}

void CIdleNpcInHouseManager::OnCreate() {
    CHouseManager::OnEntered().Add(Callback::To(this, &CIdleNpcInHouseManager::DelayCreateNpcObjInHouse));
}

// --- Figures

void CIdleNpcInHouseManager::DelayCreateNpcObjInHouse() {
    // Entering again within the two seconds restarts the wait, so the figures are built once.
    CancelDelayed(&CIdleNpcInHouseManager::CreateNpcObjInHouse);
    Delay(kSecondsUntilTheyShow, &CIdleNpcInHouseManager::CreateNpcObjInHouse);
}

void CIdleNpcInHouseManager::CreateNpcObjInHouse() {
    for (int slot = 1; slot <= kSlots; ++slot) CreateOneNpcObjInHouse(slot);
}

// In place of the one that the slot may have.
void CIdleNpcInHouseManager::CreateOneNpcObjInHouse(int slot) {
    Slot& one = m_slots[slot];
    const FNpcRdBuf& data = one.record.saveFNpcData;
    const auto map = CMap::Current();
    if (!data.ID || !map || !CUtensilManage::IsInHouse() || !HasFigure(data.ModelingID())) return;
    // The pet object is reused from one build to the next; its figure is what gets replaced.
    if (!one.pet) one.pet = Record::Make<CFollowNpc>();
    if (const auto old = one.pet->CurrentShowObj()) old->Object().SetName("");  // it lasts out this frame
    one.pet->KillShowObj();
    one.pet->SetLook(data.ID, data.m_wModelingID);
    one.pet->Name = data.Name;
    const auto figure = CNpcAction::GetShowNpc(one.pet, 0, data.ID, data.m_wModelingID, &map->Object(), true,
                                               Format("IdleFNpcInHouse_{0}", slot), data.Name);
    if (!figure) return;
    one.pet->SetShowNpc(figure);
    figure->FollowNpcCheckShow();
    if (const rEquipBuf& weapon = data.Equip[gRoleConst::Equip_Hand]; weapon.ID)
        one.pet->FitEquip_FNpc(weapon.ID, {.Modeling = weapon.Modeling}, true);
    // A zero place means that none is known yet, so the pet starts beside its bed; a known one is
    // kept across rebuilding.
    if (one.lastPos == Vec2()) one.lastPos = FindNearPosOnBed(one.record.FurIdx);
    figure->SetPosition(one.lastPos.x, one.lastPos.y);
    figure->SetDirection(one.lastDirection);
    // One that is in bed or on another storey still gets a figure, but an inactive one. This has
    // to precede StartAI, whose first stroll needs an active figure.
    figure->Object().SetActive(one.shown && ThisHouse::IsOnPlayersFloor(one.record.FurIdx));
    one.ai = figure->Object().Add<CIdleFNpcAIInHouse>();
    one.ai->Bind(slot, data.ID, data.Faith);
    // A MarkHuman above kMakersBefore stands for a pet of the house. It is seated before StartAI,
    // which then finds it busy and does not walk it off.
    if (const auto player = QZ::InGamePlayer(); ThisHouse::IsOwn() && player->MarkHuman > kMakersBefore)
        SetMakeNPC(player->MarkHumanID);
    if (m_bSetFNpcAI) one.ai->StartAI();
}

// Direction, last place and the flag stay in the slot, so a pet built again stands where it was.
void CIdleNpcInHouseManager::ClearOne(Slot& one) {
    one.record = {};
    Destroy(one.pet);
}

void CIdleNpcInHouseManager::Clear() {
    for (Slot& one : m_slots) ClearOne(one);
}

void CIdleNpcInHouseManager::ResetOnLogout() {
    Clear();
    // After Clear, which still needs the slots to destroy their pets; this wipes the places and
    // flags that Clear leaves.
    m_slots = {};
    m_bSetFNpcAI = m_bHasFirstOpenCamp = false;
}

Ref<CNpcAction> CIdleNpcInHouseManager::GetNpc(int slot) const {
    return IsSlot(slot) && m_slots[slot].pet ? m_slots[slot].pet->CurrentShowObj() : nullptr;
}

void CIdleNpcInHouseManager::SetNpcLastPos(int slot, Vec2 place) {
    if (IsSlot(slot)) m_slots[slot].lastPos = {place.x, std::abs(place.y)};
}

// A bed or place of 0 means none and matches no slot.
int CIdleNpcInHouseManager::SlotOnBed(int furniture, int place) const {
    for (int slot = 1; furniture && place && slot <= kSlots; ++slot)
        if (m_slots[slot].record.FurIdx == furniture && m_slots[slot].record.FurFnpcIdx == place) return slot;
    return 0;
}

void CIdleNpcInHouseManager::SetWalking(bool walking) {
    // Remembered so that figures built later start walking as well.
    m_bSetFNpcAI = walking;
    for (const Slot& one : m_slots)
        if (one.ai) walking ? one.ai->StartAI() : one.ai->StopAI();
}

// --- Who is let out

bool CIdleNpcInHouseManager::GetIsShowList(int slot) const { return IsSlot(slot) && m_slots[slot].shown; }

void CIdleNpcInHouseManager::SetIsShowList(int player, int slot, bool shown) {
    if (player < 1 || !IsSlot(slot)) return;
    m_slots[slot].shown = shown;
    // The flag above changes for whichever player is named, but the saved string describes the
    // player's own pets alone.
    if (!QZ::InGamePlayer() || !QZ::InGamePlayer()->IsMe(player)) return;
    std::string flags;
    // Entry 0 is written too, so the character at index 3 belongs to slot 3, which is how
    // C_SSendNpcRandomPos reads it back.
    for (const Slot& one : m_slots) flags += one.shown ? '1' : '0';
    Settings::Set(SaveKey(player), flags);
    Settings::Save();
}

void CIdleNpcInHouseManager::C_SSendShowNpc(int furniture, int place, bool shown) {
    const int slot = SlotOnBed(furniture, place);
    const Slot& one = m_slots[slot];
    // Slot 0 means that no pet lies there, and a pet already in the wanted state needs no request.
    // The flag itself is left for RevShowNpc to change.
    if (!slot || one.shown == shown) return;
    PacketWriter out;
    out.Write<uint8_t>(shown ? kLetOut : kCallBack, slot);
    if (shown) out.Write<uint8_t>(one.lastDirection).WriteBytes(CIdleFNpcAIInHouse::PlaceField(one.lastPos));
    Manager<CConnect>()->SedMessage(65, 13, out);
}

void CIdleNpcInHouseManager::C_SSendNpcRandomPos() {
    // Runs once until ResetOnLogout clears the flag.
    if (std::exchange(m_bHasFirstOpenCamp, true)) return;
    const std::string flags = Settings::GetString(SaveKey(QZ::InGamePlayer()->ID()));
    PacketWriter records;
    int count = 0;
    for (int slot = 1; slot <= kSlots; ++slot) {
        Slot& one = m_slots[slot];
        // With no saved string, or one too short for this slot, the flag stays as it was.
        if (slot < std::ssize(flags)) one.shown = flags[slot] == '1';
        if (!one.shown) continue;
        one.lastDirection = static_cast<uint8_t>(RandomInt(0, 7));
        // Gathered apart because the count goes ahead of them and is known only after the loop.
        // Each takes 6 bytes, so two pets make 2 + 12 = 14 bytes.
        records.Write<uint8_t>(slot, one.lastDirection).Write<uint16_t>(0, 0);
        ++count;
    }
    if (count)
        Manager<CConnect>()->SedMessage(
            65, 13, PacketWriter().Write<uint8_t>(kLetOutAtLogin, count).WriteBytes(records));
}

// --- Making things

void CIdleNpcInHouseManager::SetMakeNPC(int npc) {
    for (const Slot& one : m_slots) {
        if (!npc || !one.pet || one.pet->ID != npc || !CHouseForm::Instance()) continue;
        if (one.ai) one.ai->DoMakingThing();
        CHouseForm::Instance()->MakeNpc = one.pet;
        return;
    }
}

// Just after the player has come in it has no figure yet, and will sit down when it gets one.
void CIdleNpcInHouseManager::C_SSendMakeThing(int slot) {
    const uint16_t npc = IsSlot(slot) ? m_slots[slot].record.saveFNpcData.ID : 0;
    // A kind other than 0 cannot make things, and an empty or invalid slot ends here as well.
    if (!npc || DataMgrs::NpcData->GetNpcKind(npc)) return;
    Slot& one = m_slots[slot];
    // A figure knows its place best; without one, the last known place and direction are sent.
    if (const auto figure = GetNpc(slot)) {
        SetNpcLastPos(slot, figure->GetPosition());
        one.lastDirection = figure->Direction();
    }
    Manager<CConnect>()->SedMessage(65, 13,
                                    PacketWriter()
                                        .Write<uint8_t>(kSitDown)
                                        .Write<uint16_t>(npc)
                                        .Write<uint8_t>(slot, one.lastDirection)
                                        .WriteBytes(CIdleFNpcAIInHouse::PlaceField(one.lastPos)));
    if (one.ai) one.ai->DoMakingThing();
    const auto player = QZ::InGamePlayer();
    // Slot 3 is stored as kMakersBefore + 3, and CreateOneNpcObjInHouse tests for this range when
    // it builds the figure. Both marks are set before SedContinueMaking is called.
    player->MarkHuman = kMakersBefore + slot;
    player->MarkHumanID = npc;
    Manager<CUtensilManage>()->SedContinueMaking();
}

void CIdleNpcInHouseManager::ClearMakeThingStatus() {
    for (const Slot& one : m_slots)
        if (one.ai) one.ai->ClearMakeThingStatus();
}

// --- Messages

void CIdleNpcInHouseManager::RevGSPacket(PacketReader& in) {
    // Gives null for an invalid slot or one without a figure, so cases 10 and 11 then do nothing.
    // These codes are separate from the Request values: 4 arriving here carries last places.
    const auto aiOf = [this](int slot) { return IsSlot(slot) ? m_slots[slot].ai : nullptr; };
    switch (in.Read<uint8_t>()) {
        case 1:
            return SetWalking(false);
        case 2:
            return SetWalking(true);
        case 3:
            return RevMove(in);
        case 4:
            return RevSetLastPos(in);
        case 5:
            return RevIdleNpcInfoOnBed(in);
        case 6:
            return RevHideIdleNpc(in);
        case 8:
            return RevShowNpc(in, true);
        case 9:
            return RevShowNpc(in, false);
        case 10:
            if (const auto ai = aiOf(in.Read<uint8_t>())) ai->StopWalk();
            return;
        case 11:
            if (const auto ai = aiOf(in.Read<uint8_t>())) ai->DoMakingThing();
            return;
        case 12:
            return ClearMakeThingStatus();
    }
}

void CIdleNpcInHouseManager::RevMove(PacketReader& in) {
    const int floor = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (!QZ::InGamePlayer() || !IsSlot(slot)) return;
    Slot& one = m_slots[slot];
    one.lastDirection = in.Read<uint8_t>();
    // Kept even when no figure can walk there now, so that one built later stands in the right
    // place.
    one.lastPos = ReadPlace(in);
    if (one.ai && CUtensilManage::IsInHouse() && floor == QZ::InGamePlayer()->NowFloorIdx)
        one.ai->MovePos(one.lastDirection, one.lastPos);
}

void CIdleNpcInHouseManager::RevSetLastPos(PacketReader& in) {
    const auto set = [](Slot& one, uint8_t direction, Vec2 place, bool shown) {
        one.lastDirection = direction;
        one.lastPos = place;
        one.shown = shown;
    };
    // The message lists all pets that are out, so a slot it does not name counts as being in bed.
    for (Slot& one : m_slots) set(one, 0, {}, false);
    for (int count = in.Read<uint8_t>(); count > 0; --count) {
        const uint8_t slot = in.Read<uint8_t>(), direction = in.Read<uint8_t>();
        // The place is read before the slot is tested, so an invalid entry is still consumed whole
        // and the next one starts at the right byte.
        if (const Vec2 place = ReadPlace(in); IsSlot(slot)) set(m_slots[slot], direction, place, true);
    }
}

void CIdleNpcInHouseManager::RevIdleNpcInfoOnBed(PacketReader& in) {
    const bool create = in.Read<bool>();
    const uint16_t bed = in.Read<uint16_t>();
    const uint8_t place = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (!place || place > ThisHouse::BedCapacity(bed) || !IsSlot(slot)) return;
    m_slots[slot].record = {bed, place, ReadPet(in, in.Read<uint8_t>())};
    // Without create the record alone is renewed, and a figure that is already there stays as it
    // is.
    if (create) CreateOneNpcObjInHouse(slot);
}

void CIdleNpcInHouseManager::RevHideIdleNpc(PacketReader& in) {
    const int player = in.Read<int32_t>(), bed = in.Read<uint16_t>(), place = in.Read<uint8_t>();
    const int slot = SlotOnBed(bed, place);
    if (!slot || place > ThisHouse::BedCapacity(bed) || in.Read<uint8_t>() > kSlots) return;
    // Done while the slot is still filled, so the saved flags are updated too; then the pet is
    // destroyed before the slot, with its last place, is wiped.
    SetIsShowList(player, slot, false);
    ClearOne(m_slots[slot]);
    m_slots[slot] = {};
}

void CIdleNpcInHouseManager::RevShowNpc(PacketReader& in, bool shown) {
    const int slot = in.Read<uint8_t>();
    if (!IsSlot(slot)) return;
    SetIsShowList(in.Read<int32_t>(), slot, shown);
    Slot& one = m_slots[slot];
    // Called back, the pet loses its last place, so its next figure starts beside the bed.
    one.lastPos = shown ? FindNearPosOnBed(one.record.FurIdx) : Vec2();
    const auto figure = GetNpc(slot);
    if (!figure) return;
    // Ends a stroll first, or its remaining steps would carry the figure away from the place set
    // below.
    one.ai->StopWalk();
    figure->Object().SetActive(shown && ThisHouse::IsOnPlayersFloor(one.record.FurIdx));
    if (!shown) return;
    figure->SetPosition(one.lastPos.x, one.lastPos.y);
    // Follows SetActive, because an inactive figure does not set off; on another storey the pet
    // therefore stays put.
    one.ai->WalkOutFromBed();
}
