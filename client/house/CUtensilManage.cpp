/*
 * Keeps the records of furniture by index and answers questions about them. The Rev handlers read
 * the server's messages and pass each changed record through Store, which refuses bad indexes and
 * places, and then call Show so that the house, if there is one, redraws. FurnitureAry describes
 * the house being visited and m_atHome the player's own as last seen; AtHome picks between them by
 * OwnerId. For that reason the order in which a new list replaces owner and records matters.
 */
#include "client/house/CUtensilManage.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseManager.h"
#include "client/house/CShelfManager.h"
#include "client/house/TGdUtensil.h"

using namespace gFurConst;

namespace {

constexpr int kHouseIsOpen = 80363, kHouseIsClosed = 80364;

// Furniture that stands anywhere must stand in a house; the rest may have any place.
bool MakesSense(const rdRE_Furniture& record) {
    // Measured against the last entry of the size table and not the present house's size, so a
    // record passes whatever HomeSceneSize says. A piece that isn't placed passes with any
    // coordinates.
    const Vec2 cell = TPoint{record.X, record.Y}.ToV2();
    return !record.IsPlaced() || (SizeKindToValidRect.back().Contains(cell.x, cell.y) && record.Z >= 0 &&
                                  record.Z <= FloorPlan::kLevels && record.FloorIdx <= FloorIdx_Max);
}

rdRE_Furniture ReadRecord(PacketReader& in) {
    // Takes exactly one record's bytes, so the reader stands at the next index afterwards.
    const PacketText block = in.ReadBytes(g_Func::RecordSize<rdRE_Furniture>());
    return g_Func::ByteAryToStruct<rdRE_Furniture>(
        {reinterpret_cast<const uint8_t*>(block.bytes.data()), block.bytes.size()});
}

void ReadPlace(PacketReader& in, rdRE_Furniture& record) {
    // The order of the wire: X, Y and Z with four bytes each, then one byte of direction.
    for (int32_t* field : {&record.X, &record.Y, &record.Z}) *field = in.Read<int32_t>();
    record.Direction = in.Read<uint8_t>();
}

void Show() {
    if (const auto house = CHouseManager::Instance()) house->Refresh();
}

}  // namespace

MessageHandler InHouseOnly(MessageHandler handler) {
    return [handler](PacketReader& in) {
        // Tested when a message comes in, not when the table of handlers is built.
        if (CUtensilManage::IsInHouse()) handler(in);
    };
}

bool CUtensilManage::isOwner() const {
    const auto player = QZ::InGamePlayer();
    return player && player->IsMe(OwnerId);
}

bool CUtensilManage::IsInHouse() {
    const auto player = QZ::InGamePlayer();
    // Without a player in the game this is false, so callers needn't test for one first.
    return player && gGameRuleFunc::IsFurSysSceneNum(player->SceneNum());
}

// Its shelves may hold other goods at the next visit.
void CUtensilManage::Leave() {
    // Has to run while the player still has the scene number of the house; after the change
    // IsInHouse would be false and the shelves would stay filled.
    if (IsInHouse()) Manager<CShelfManager>()->Clear();
}

const FloorRegion& CUtensilManage::ValidRect() const { return ValidRectOf(HomeSceneSize); }

uint16_t CUtensilManage::wPillarId() const {
    constexpr uint16_t kPostComesBefore[] = {39064, 39128, 39130, 39136, 39138, 39140, 39142, 39144, 39169,
                                             39171, 39174, 39176, 39181, 39193, 39195, 39197, 39199, 39213};
    // The first rule that fits wins: wall 39042 gives post 39038, wall 39064 gives 39063. Other
    // walls ask the item data, and a 0 from there falls back to DefaultPillarId.
    if (wWallID >= 39041 && wWallID <= 39044) return wWallID - 4;
    if (std::ranges::count(kPostComesBefore, wWallID)) return wWallID - 1;
    const uint16_t named = DataMgrs::ItemData->GetPresentID(wWallID);
    return named ? named : DefaultPillarId;
}

void CUtensilManage::ResetOnLogout() {
    OwnerId = 0;
    HomeSceneSize = OldHomeSceneSize = 0;
    wFloorID = wWallID = 0;
    // Empties both the visited house and the remembered own one, so no furniture passes to the
    // next login.
    FurnitureAry = m_atHome = {};
    SIFItemary = {};
    SIFFNpcAry = {};
    ExhibitFurItem = {};
    MakingThingAry = {};
    m_CantBuyList.clear();
}

// --- Looking for furniture

const rdRE_Furniture& CUtensilManage::Furniture(int furniture) const {
    static const rdRE_Furniture kNone;
    // The shared empty record lets callers read fields such as ID for index 0 or 131 without a
    // test of their own.
    return IsFurIdx(furniture) ? FurnitureAry[furniture] : kNone;
}

uint16_t CUtensilManage::FindFurnitureIdx(uint16_t item) const {
    // Free entries have ID 0, so a search for item 0 must find nothing instead of the first gap.
    for (uint16_t i = 1; item && i <= kMost; ++i)
        if (AtHome()[i].ID == item) return i;
    return 0;
}

bool CUtensilManage::HoldsItem(int platform, uint16_t item) const {
    const auto& contents = Furniture(platform).ContentIdxAry;
    // Place 0 isn't used, hence the start at 1. An empty place leads to Furniture(0), whose ID of
    // 0 can't equal a real item.
    return item && std::any_of(contents.begin() + 1, contents.end(),
                               [&](uint16_t content) { return Furniture(content).ID == item; });
}

uint16_t CUtensilManage::FindFurnitureIdxFromWorkPlatform(uint16_t item) const {
    const uint16_t platform = FindFurnitureIdx(WorkPlatformID);
    return HoldsItem(platform, item) ? platform : 0;
}

uint16_t CUtensilManage::FindFurIdxBeta(int source, uint16_t item, int cells) const {
    const rdRE_Furniture& from = Furniture(source);
    // Steps are counted along both axes: with cells at 3, a piece 2 across and 1 down is found,
    // one 2 across and 2 down is not. The source itself counts if it is of that item. The 64-bit
    // differences can't overflow, whatever coordinates came in.
    for (uint16_t i = 1; from.ID && item && i <= kMost; ++i)
        if (const rdRE_Furniture& one = FurnitureAry[i];
            one.ID == item && one.FloorIdx == from.FloorIdx &&
            std::abs(int64_t{one.X} - from.X) + std::abs(int64_t{one.Y} - from.Y) <= cells)
            return i;
    return 0;
}

bool CUtensilManage::isPCinHouse() const {
    return std::ranges::any_of(AtHome(),
                               [](const auto& one) { return DataMgrs::ItemData->isComputer(one.ID); });
}

// Also on a storey that doesn't show.
bool CUtensilManage::CheckHaveAboveFur(int furniture) const {
    const rdRE_Furniture& record = Furniture(furniture);
    // No such piece counts as covered, so a caller that refuses covered furniture refuses this
    // too.
    if (!record.ID) return true;
    // A plan made just for this question, from the records and not the widgets, with the last
    // entry of the size table.
    FloorPlan storey(*DataMgrs::ItemData, SizeKindToValidRect.size() - 1, {});
    for (uint16_t i = 1; i <= kMost; ++i)
        if (FurnitureAry[i].IsPlaced() && FurnitureAry[i].FloorIdx == record.FloorIdx)
            storey.Add(i, FurnitureAry[i]);
    return storey.CheckHaveAboveFur(record);
}

uint8_t CUtensilManage::AddContentInto(int source, int destination) {
    // A container that itself lies in something takes nothing, so contents are never nested by
    // this method.
    if (!Furniture(source).ID || !Furniture(destination).ID || Furniture(destination).VenderIdx) return 0;
    auto& contents = FurnitureAry[destination].ContentIdxAry;
    const auto place = std::find(contents.begin() + 1, contents.end(), 0);
    // Full: neither record has been touched yet.
    if (place == contents.end()) return 0;
    *place = static_cast<uint16_t>(source);
    // The link is kept on both sides, the place in the container and VenderIdx in the content, and
    // both are written together here.
    FurnitureAry[source].VenderIdx = static_cast<uint16_t>(destination);
    return static_cast<uint8_t>(place - contents.begin());
}

Ref<TGdUtensil> CUtensilManage::GetGdUtensilByFurIdx(int furniture) {
    const auto house = CHouseManager::Instance();
    return house ? house->Utensil(furniture) : nullptr;
}

int CUtensilManage::CheckEmpty() const {
    int free = 0;
    // Counts missing widgets, not free records: without a house the answer is all of kMost.
    for (int i = 1; i <= kMost; ++i) free += !GetGdUtensilByFurIdx(i);
    return free;
}

bool CUtensilManage::CheckCampPetExist(int npc) const {
    return npc >= 1 && std::any_of(SIFFNpcAry.begin() + 1, SIFFNpcAry.end(),
                                   [npc](const auto& slot) { return slot.saveFNpcData.ID == npc; });
}

// --- What the server tells

void CUtensilManage::Store(int furniture, const rdRE_Furniture& record) {
    // A refused record changes nothing; what stood at that index before stays.
    if (!IsFurIdx(furniture) || !MakesSense(record))
        return Log::Warning("CUtensilManage", "furniture {} (item {}) can't be at {},{},{} of storey {}",
                            furniture, record.ID, record.X, record.Y, record.Z, record.FloorIdx);
    FurnitureAry[furniture] = record;
}

void CUtensilManage::RevFurnitureList(PacketReader& in) {
    // Must come before OwnerId is read, because AtHome still goes by the former owner. Coming from
    // the own house this saves its furniture; going from one foreign house to another it keeps
    // what was saved.
    m_atHome = AtHome();
    OwnerId = in.Read<int32_t>();
    FurnitureAry = {};
    // Goes on only while a whole index and record are left, so a cut-off tail is not read.
    while (in.Left() >= sizeof(uint16_t) + g_Func::RecordSize<rdRE_Furniture>()) {
        const auto furniture = in.Read<uint16_t>();
        Store(furniture, ReadRecord(in));
    }
    Show();
}

void CUtensilManage::RevAddFur(PacketReader& in) {
    const auto furniture = in.Read<uint16_t>();
    Store(furniture, ReadRecord(in));
    Show();
}

void CUtensilManage::RevDelFur(PacketReader& in) {
    constexpr int kInUse = 90264;
    const auto furniture = in.Read<uint16_t>();
    const auto player = QZ::InGamePlayer();
    // isOwner is true only when there is a player, so the pointer is good behind it.
    if (isOwner() && player->isDoBathinHome && player->isBathFuridx == furniture) return Tell(kInUse);
    Store(furniture, {});
    Show();
}

void CUtensilManage::RevMoveFur(PacketReader& in) {
    const auto furniture = in.Read<uint16_t>();
    // Works on a copy, so the fields that the message doesn't carry, such as the storey, stay as
    // they were, and a bad place leaves the old record whole.
    rdRE_Furniture record = Furniture(furniture);
    if (!record.IsPlaced()) return;
    ReadPlace(in, record);
    Store(furniture, record);
    Show();
}

void CUtensilManage::RevPutInto(PacketReader& in) {
    const auto furniture = in.Read<uint16_t>();
    // Braces evaluate from left to right, so the item is surely read before the container.
    const rdRE_Furniture record{.ID = in.Read<uint16_t>(), .VenderIdx = in.Read<uint16_t>()};
    Store(furniture, record);
    // Only after Store, because AddContentInto wants a source that has an ID.
    AddContentInto(furniture, record.VenderIdx);
    Show();
}

void CUtensilManage::RevBringUpFur(PacketReader& in) {
    const auto furniture = in.Read<uint16_t>();
    rdRE_Furniture record = Furniture(furniture);
    ReadPlace(in, record);
    record.FloorIdx = in.Read<uint8_t>();
    record.UseStatus = FurUseStatus_Nor;
    Store(furniture, record);
    Show();
}

// Doors to the garden, the beach and the wedding room last for a month.
void CUtensilManage::RevSpecDoorMsg(PacketReader& in) {
    using gString::STR;
    constexpr int kMinutesOfDoor = 43200, kHour = 60, kDay = 24 * kHour;
    constexpr int kPutUp = 1200506, kPutUpEnd = 1200507, kDelivered = 73020, kTakenDown = 1200509,
                  kNoRoom = 73021, kIsOver = 1200505, kDoor = 1200510, kLastsFor = 1200511, kDays = 49031,
                  kHours = 49032, kMinutes = 49033;
    const auto nameOf = [](int item) { return DataMgrs::ItemData->GetName(item); };
    const auto say = [](const std::string& text) { UIHandle::ChatMsgFormAdd(0, text, 0); };
    switch (in.Read<uint8_t>()) {
        case 1:
            say(STR(kPutUp) + nameOf(in.Read<uint16_t>()) + STR(kPutUpEnd));
            if (const auto player = QZ::InGamePlayer())
                UIHandle::ChatMsgFormAdd(player->ID(), STR(kDelivered), 0);
            return QZ::PlaySEB("wav0152");
        case 2:
            return say(STR(kTakenDown) + nameOf(in.Read<uint16_t>()));
        case 3:
            return Tell(kNoRoom);
        case 4:
            return Tell(kIsOver);
        case 5: {
            // The door's kind precedes the minutes in the message, so it has to be read first.
            const std::string door = nameOf(CItemDataManager::getSpecDoorKindToItem(in.Read<uint8_t>()));
            // The message tells the minutes gone by. With 1000 of them 42200 are left, which reads
            // as 29 days, 7 hours and 20 minutes. Clamping keeps the rest between 0 and 30 days.
            const int left = kMinutesOfDoor - std::clamp(in.Read<int32_t>(), 0, kMinutesOfDoor);
            const auto part = [](int number, int unit) { return std::to_string(number) + STR(unit); };
            return say(STR(kDoor) + door + STR(kLastsFor) + (left >= kDay ? part(left / kDay, kDays) : "") +
                       part(left / kHour % 24, kHours) + part(left % kHour, kMinutes));
        }
    }
}

void CUtensilManage::RevSetHomeOpenKind(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const uint8_t kind = player->HomeOpenKind = in.Read<uint8_t>();
    // The flag decides whether the player is told; the kind is stored either way.
    if (in.Read<bool>() && kind <= HomeOpenKind_Close)
        Tell(kind == HomeOpenKind_Close ? kHouseIsClosed : kHouseIsOpen);
}
