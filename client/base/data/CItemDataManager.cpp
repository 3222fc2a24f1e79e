/*
 * Answers questions about an item from its record, from lists of numbers written out here, or from
 * both. The lists go through two helpers: Among says yes or no, and CodeOf gives a code, with 0
 * for a number that isn't listed. Many answers are therefore codes that also serve as a yes or no,
 * while in the IsCan methods 0 means that nothing stands in the way. Body kinds and furniture
 * positions come from other managers, of which DataMgrs::NpcData must be set before the NPC
 * methods are called.
 */
#include "client/base/data/CItemDataManager.h"

#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/TPoint.h"
#include "client/base/types/gItemConst.h"

namespace {

// One item number, or all from the first to the last.
struct Numbers {
    // Not explicit, so that a bare number can stand beside ranges in the lists.
    constexpr Numbers(int only) : first(only), last(only) {}
    constexpr Numbers(int from, int to) : first(from), last(to) {}
    int first, last;
};

// Both ends belong to a range: {34107, 34116} takes in 34116.
bool Among(int id, std::initializer_list<Numbers> list) {
    return std::any_of(list.begin(), list.end(), [id](Numbers n) { return id >= n.first && id <= n.last; });
}

// What stands beside the number, counted up along a range. 0 when it isn't listed.
struct Code {
    Numbers ids;
    int code;
};
// The first entry that holds the number wins. With {{56, 57}, 1} the number 57 gives 1 + 57 - 56 =
// 2. As 0 means not listed, no entry should start at code 0.
int CodeOf(int id, std::initializer_list<Code> list) {
    for (const auto& [ids, code] : list)
        if (id >= ids.first && id <= ids.last) return code + id - ids.first;
    return 0;
}

enum Restriction : uint16_t {
    // Two bits, and a test with & is met by either of them.
    kNoRecycling = 0x81,
    kNoStall = 0x02,
    kNoCompound = 0x04,
    kNoSale = 0x10,
    kShop = 0x200
};

// The weapons of the shop by the steps in which they grow.
constexpr std::initializer_list<std::initializer_list<uint16_t>> kShopWeapons = {
    {11101, 11103, 11105, 11107, 11110, 11048, 11117, 11130, 11133, 11138, 11146},
    {11102, 11104, 11106, 11108, 11111, 11050, 11118, 11131, 11134, 11139, 11147},
    {12072, 12074, 12076, 12078, 12080, 12082, 12504, 12093, 12096, 12099, 12116},
    {12073, 12075, 12077, 12079, 12081, 12083, 12505, 12094, 12097, 12100, 12117},
    {14076, 14079, 14081, 14083, 14085, 14120, 14122, 14131, 14136, 14144, 14161},
    {14078, 14080, 14082, 14084, 14086, 14121, 14123, 14132, 14137, 14145, 14162},
    {18063, 18066, 18067, 18068, 18069},
    {13061, 13062, 13063, 13060, 13068, 13059, 13069},
    {22135, 22163, 22171, 22175, 22210, 22216, 22223, 22240, 22246, 22250, 22507},
    {22157, 22160, 22168, 22172, 22207, 22213, 22220},
    {22158, 22161, 22169, 22173, 22208, 22214, 22221, 22238, 22244, 22248, 22505},
    {22159, 22162, 22170, 22174, 22209, 22215, 22222, 22239, 22245, 22249, 22506},
    {25191, 25204, 25212, 25222, 25589, 25592, 25605, 25611, 25614, 25621, 25633},
    {25192, 25205, 25213, 25223, 25590, 25593, 25606, 25612, 25615, 25622, 25634},
    {25215, 25216, 25217, 25224, 25591, 25595, 25607},
    {15050, 15053, 15054, 15055, 15056, 15057, 15058, 15060, 15061, 15063, 15066},
    {21174, 21175, 21209, 21210, 21211, 21212, 21223, 21283},
    {21213, 21214, 21215, 21216, 21217, 21218, 21224, 21284},
    {25207, 25599, 25600, 25601, 25602, 25603, 25608, 25613, 25616, 25623, 25635},
    {12101, 12102, 12103, 12104, 12105, 12106, 12107, 12108, 12109, 12110, 12115},
    {25658, 25662, 25663, 25664, 25665, 25666, 25667, 25668, 25669, 25670, 25671},
    {25659, 25672, 25673, 25674, 25675, 25676, 25677, 25678, 25679, 25680, 25681},
    {25660, 25682, 25683, 25684, 25685, 25686, 25687, 25688, 25689, 25690, 25691},
};

// The defaults stand for a weapon outside the chains: step 0 and nothing to follow.
struct ShopStep {
    uint8_t level = 0;
    bool last = true;
};
ShopStep ShopStepOf(int id) {
    // Built at the first call and then kept. A step is the place in the chain, from 0: 18063 gets
    // 0, and 18069 gets 4 and is the last of its five.
    static const auto steps = [] {
        std::unordered_map<int, ShopStep> made;
        for (const auto& chain : kShopWeapons) {
            uint8_t level = 0;
            for (const uint16_t weapon : chain) {
                made[weapon] = {level, level + 1u == chain.size()};
                ++level;
            }
        }
        return made;
    }();
    const auto found = steps.find(id);
    return found == steps.end() ? ShopStep{} : found->second;
}

}  // namespace

TPoint CItemDataManager::GetItemSize(int id) const {
    const COneItemData& item = GetOneItem(id);
    return {item.ItemH, item.ItemW};
}

uint16_t CItemDataManager::GetEquipPic(uint8_t sex, int id) const {
    const COneItemData& item = GetOneItem(id);
    switch (sex) {
        case 1:
            return item.BoyGID;
        case 2:
            return item.GirlGID;
        case 3:
            return item.BoyGID2;
        case 4:
            return item.GirlGID2;
        default:
            return 0;
    }
}

// Four numbers padded to nine digits, with nothing between them: 255 becomes 000000255. Sex 1 to 4
// picks element 0 to 3, so the range is checked before the subtraction.
std::string CItemDataManager::GetEquipColorTable(int id, uint8_t sex) const {
    if (sex < 1 || sex > 4 || !Exists(id)) return {};
    const COneItemData& item = GetOneItem(id);
    const size_t i = sex - 1;
    return fmt::format("{:09}{:09}{:09}{:09}", item.TopColorNo[i], item.MiddleColorNo[i],
                       item.BottomColorNo[i], item.WeaponColorNo[i]);
}

// A modeling other than 0 takes the place of the NPC when the body kind is looked up.
// GetFNpcEquipColor does the same, so picture and colours belong to one body.
uint16_t CItemDataManager::GetFNpcEquipPic(uint16_t npc, uint16_t modeling, int id) const {
    return GetEquipPic(DataMgrs::NpcData->GetBodyKind(modeling ? modeling : npc), id);
}

std::string CItemDataManager::GetFNpcEquipColor(int id, uint16_t npc, uint16_t modeling) const {
    return GetEquipColorTable(id, DataMgrs::NpcData->GetBodyKind(modeling ? modeling : npc));
}

// Goes by the spec, not by the item's number: 56 gives 1, 57 gives 2.
uint8_t CItemDataManager::IsButiTool(int id) const {
    return CodeOf(GetSpec(id), {{{56, 57}, 1}, {102, 3}, {148, 4}});
}

uint8_t CItemDataManager::IsMagicBottle(int id) const {
    if (GetSpec(id) != 151) return 0;
    // The first attribute decides before the number does: 25 and 26 give 1 and 2. Without them,
    // 34298 and 34299 give 3 and 4.
    if (const int code = CodeOf(GetOneItem(id).Attribute[0], {{{25, 26}, 1}})) return code;
    return CodeOf(id, {{{34298, 34299}, 3}});
}

// Whatever has fit type 9 gets an answer above 0, on which GetCanOverlap relies; 255 is for those
// without a code of their own.
uint8_t CItemDataManager::IsEggItem(int id) const {
    if (GetFitType(id) != 9) return 0;
    return id == 34059 ? 1 : id == 34194 ? 2 : 255;
}

// Answers the time itself. 0 stands both for another fit type and for an item whose time is 0.
uint16_t CItemDataManager::IsTimeItem(int id) const {
    const COneItemData& item = GetOneItem(id);
    return (item.FitType >= 1 && item.FitType <= 7) || item.FitType == 10 ? item.ItemAvailTime : 0;
}

// Kind 26 answers its own number, kind 17 the one in PresentID.
uint16_t CItemDataManager::IsPresentItem(int id) const {
    const COneItemData& item = GetOneItem(id);
    return item.Kind == 26 ? item.ID : item.Kind == 17 ? item.PresentID : 0;
}

bool CItemDataManager::IsAttrAddItem(int id, int attribute) const {
    const COneItemData& item = GetOneItem(id);
    if (item.Kind == 24 || item.SpecialAbility != 0 || (item.FitType != 7 && item.FitType != 8)) return false;
    // Value and Attribute go in pairs: a slot counts only when its own value is above kNoChange.
    return (item.Value[0] > gItemConst::kNoChange && item.Attribute[0] == attribute) ||
           (item.Value[1] > gItemConst::kNoChange && item.Attribute[1] == attribute);
}

bool CItemDataManager::IsExpPotionItem(int id) {
    return Among(id, {{34107, 34116},
                      34123,
                      34131,
                      34140,
                      34143,
                      34144,
                      34146,
                      34147,
                      34173,
                      {34185, 34190},
                      {34457, 34464}});
}

// Takes in the list above, so a number added there counts here too.
bool CItemDataManager::IsPotionItem(int id) {
    return IsExpPotionItem(id) || Among(id, {32310, 33006, {33017, 33019}, 33022, 33023, 33046, 34040});
}

// TrafficExchangeItemToTrafficId has the same numbers with their targets; a change here needs one
// there.
bool CItemDataManager::IsTrafficExchangeItem(int id) {
    return Among(id, {{30045, 30052}, {30064, 30067}, 30465, 30466, 34075});
}

bool CItemDataManager::IsMarryThing(int id) {
    return Among(id, {18070, 21207, 21208, 22211, 24164, 24165, 25609, 25610});
}

uint8_t CItemDataManager::IsTrainingTicket(int id) {
    return CodeOf(id, {{34181, 1}, {34253, 1}, {34258, 1}, {34762, 2}, {34763, 2}});
}

uint8_t CItemDataManager::EnhanceToolKind(int id) { return CodeOf(id, {{61062, 1}, {{61079, 61080}, 2}}); }

uint8_t CItemDataManager::IsSpecEffectItem(int id) {
    return CodeOf(id, {{34251, 1}, {34261, 1}, {34273, 2}, {34324, 2}, {34393, 2}, {34291, 3}});
}

uint8_t CItemDataManager::istransceiver(int id) { return CodeOf(id, {{39070, 1}, {34076, 2}, {34132, 3}}); }

// The range uses up two codes, 25535 giving 3 and 25536 giving 4, so the next entry begins at 5.
uint8_t CItemDataManager::IsSaddle(int id) {
    return CodeOf(
        id, {{25208, 1}, {25214, 2}, {{25535, 25536}, 3}, {25539, 5}, {25625, 6}, {25540, 7}, {25641, 8}});
}

uint8_t CItemDataManager::IsCushion(int id) {
    return CodeOf(id, {{39116, 1}, {39155, 2}, {39079, 3}, {39080, 3}, {39262, 3}});
}

// 34445 to 34450 become the values 1 to 6 of the enum; other numbers become 0.
E_AbilityKind CItemDataManager::GetAbilityKind(int id) {
    return static_cast<E_AbilityKind>(CodeOf(id, {{{34445, 34450}, 1}}));
}

// Kinds 1, 2 and 3 give 39107, 39108 and 39111. This isn't the inverse of IsFurSpecDoor, which
// answers 1 for both 39107 and 39108.
uint16_t CItemDataManager::getSpecDoorKindToItem(uint8_t kind) {
    return CodeOf(kind, {{{1, 2}, 39107}, {3, 39111}});
}

uint8_t CItemDataManager::IsConfuseStoneID(int id) {
    // Otherwise a row with 0 in its second column could match.
    if (id == 0) return 0;
    const auto& rows = gRoleConst::EquipAttrValueAry;
    // Row 0 is passed over, since its index would read as not found.
    for (size_t row = 1; row < std::size(rows); ++row)
        if (rows[row][1] == id) return row;
    return 0;
}

bool CItemDataManager::IsMedicalItem(int id) const {
    return GetSpec(id) == 113 || GetSpec(id) == 118 || Among(id, {34026, 34029, 34269, 34289});
}

bool CItemDataManager::isShowBodyCape(int id) const {
    return Exists(id) && Among(id, {{25703, 25705}, {25708, 25714}, {25731, 25738}, {25740, 25745}});
}

bool CItemDataManager::IsStairItem(int id) const {
    return Exists(id) && Among(id, {39014, 39031, 39631, 39702});
}

bool CItemDataManager::IsCarpet(int id) const { return Exists(id) && Among(id, {39052, 39083, 39260}); }

// Spec 175 is enough by itself; the list adds numbers that count whatever their spec.
// IsCanPutInHome answers 255 for such furniture.
bool CItemDataManager::IsWallpaperItem(int id) const {
    return Exists(id) && (GetSpec(id) == 175 || Among(id, {{39041, 39044},
                                                           39064,
                                                           39128,
                                                           39130,
                                                           39136,
                                                           39138,
                                                           39140,
                                                           39142,
                                                           39144,
                                                           39169,
                                                           39171,
                                                           39174,
                                                           39176,
                                                           39181,
                                                           39193,
                                                           39195,
                                                           39197,
                                                           39199,
                                                           39213}));
}

bool CItemDataManager::IsSrickItem(int id) const {
    return Exists(id) && (GetSpec(id) == 176 || Among(id, {{39033, 39036},
                                                           39062,
                                                           39067,
                                                           39068,
                                                           39131,
                                                           39133,
                                                           39151,
                                                           39177,
                                                           39178,
                                                           {39189, 39191},
                                                           39214}));
}

// The codes are 1, 10 and 50, and the same plus 100: 34684 gives 10, 34680 gives 110.
uint8_t CItemDataManager::IsForgetItem(int id) const {
    if (!Exists(id)) return 0;
    return CodeOf(id, {{34089, 1},
                       {34122, 1},
                       {34684, 10},
                       {34686, 10},
                       {34683, 50},
                       {34685, 50},
                       {34137, 101},
                       {34139, 101},
                       {34680, 110},
                       {34682, 110},
                       {34679, 150},
                       {34681, 150}});
}

uint16_t CItemDataManager::IsFurSpecDoor(int id) const {
    return Exists(id) ? CodeOf(id, {{39107, 1}, {39108, 1}, {39111, 2}}) : 0;
}

// Ranges count up here as well: 39119 gives 5, 39224 gives 27 and 39264 gives 30.
uint8_t CItemDataManager::IsMaidFur(int id) const {
    if (!Exists(id)) return 0;
    return CodeOf(id, {{39066, 1},
                       {39096, 2},
                       {{39117, 39119}, 3},
                       {{39223, 39224}, 26},
                       {39243, 28},
                       {{39263, 39264}, 29}});
}

// The codes run on from entry to entry: 34243 to 34247 give 3 to 7, 34255 gives 8, 34465 to 34471
// give 9 to 15. A longer range would run into the codes of the next entry.
uint8_t CItemDataManager::IsReinforceItem(int id) const {
    if (!Exists(id)) return 0;
    return CodeOf(id, {{{34238, 34239}, 1},
                       {{34243, 34247}, 3},
                       {34255, 8},
                       {{34465, 34471}, 9},
                       {{34569, 34573}, 24},
                       {30913, 29}});
}

// Needs both the spec and the number; 39019 gives 2.
uint8_t CItemDataManager::IscupboardFur(int id) const {
    return GetSpec(id) == 109 ? CodeOf(id, {{{39018, 39019}, 1}}) : 0;
}

// Each code is a bit of its own.
uint8_t CItemDataManager::isCoolAirTool(int id) const {
    return Exists(id) ? CodeOf(id, {{39053, 1}, {39007, 2}, {39045, 4}, {37202, 8}}) : 0;
}

uint8_t CItemDataManager::isSofa(int id) const {
    if (!Exists(id)) return 0;
    if (const int kind = CodeOf(id, {{39046, 1}, {39256, 1}, {39274, 1}, {39156, 2}, {39258, 2}, {39219, 3}}))
        return kind;
    // Comes after the list, so a listed number keeps its code even with spec 174.
    return GetSpec(id) == 174 ? 4 : 0;
}

uint8_t CItemDataManager::isBedFur(int id) const {
    if (GetSpec(id) != 108) return 0;
    if (const int pets = CodeOf(id, {{39009, 1}, {39271, 1}, {39012, 2}, {39255, 2}, {39279, 2}, {39124, 4}}))
        return pets;
    // A bed that isn't listed answers its use count, so 0 is possible here too.
    return static_cast<uint8_t>(GetUseCount(id));
}

// The last range gives 701 to 703.
uint16_t CItemDataManager::IsAttrAddPlusItem(int id) const {
    if (!Exists(id)) return 0;
    return CodeOf(id, {{34236, 301},
                       {34329, 302},
                       {34264, 401},
                       {34327, 402},
                       {34249, 501},
                       {34326, 502},
                       {34265, 601},
                       {34328, 602},
                       {{34757, 34759}, 701}});
}

uint8_t CItemDataManager::IsShelfFur(int id) const {
    return Exists(id) ? CodeOf(id, {{39059, 1}, {39086, 3}}) : 0;
}

// Two items can lead to one target: 30050 counts up to 48007, which 30066 has as well.
uint16_t CItemDataManager::TrafficExchangeItemToTrafficId(int id) const {
    if (!Exists(id)) return 0;
    return CodeOf(id, {{30045, 48003},
                       {{30046, 30047}, 48001},
                       {30048, 48004},
                       {{30049, 30050}, 48006},
                       {30066, 48007},
                       {30051, 48009},
                       {30065, 48009},
                       {30052, 48010},
                       {34075, 48010},
                       {30064, 48013},
                       {30067, 48012},
                       {30465, 48005},
                       {30466, 48017}});
}

// 0 is the first step, but also the answer for a weapon in no chain.
uint8_t CItemDataManager::ShopWeaponBeatLv(int id) { return ShopStepOf(id).level; }

// False outside the chains, because ShopStep begins with last set.
bool CItemDataManager::HasNextBeatLv(int id) { return !ShopStepOf(id).last; }

// Goes by the record and not by kShopWeapons, so being a shop weapon doesn't imply having steps
// there.
bool CItemDataManager::IsShopWeapon(int id) const {
    return IsEquipItemId(id) && GetOneItem(id).GirlSGID > 1000 && (GetRestrict(id) & kShop);
}

bool CItemDataManager::GetCanOverlap(int id) const {
    const COneItemData& item = GetOneItem(id);
    // One match is enough. A repair tool counts only with more than one use, and a timed item only
    // when IsTimeItem gives a time other than 0.
    const bool single = item.FitType == 10 || IsEquipItemId(id) || IsTrafficTool(id) ||
                        IsTrafficOrgTool(id) || item.Evolution || IsEggItem(id) || IsTimeItem(id) ||
                        (IsRepairTool(id) && item.UseCount > 1) ||
                        Among(id, {34106, 39074, 39097, 34152, 34155, 34163, 34017, 34168, 34180}) ||
                        item.ID == 34164 || IsMagicBottle(id) || IsKungDoll(id);
    return !single;
}

// The first obstacle is the answer, so the order matters: an item with both kNoCompound and
// Evolution gives 1, not 2.
uint8_t CItemDataManager::IsCanCompound(int id) const {
    const COneItemData& item = GetOneItem(id);
    if (item.OpenUsed) return 255;
    if (item.Restrict & kNoCompound) return 1;
    if (item.Evolution) return 2;
    if (IsTrafficTool(id) || IsTrafficOrgTool(id)) return 3;
    // Spare1 may be 0 only for the two sorts of cape.
    if (!item.Spare1 && !IsCareerCape(id) && !IsSpecialCape(id)) return 4;
    if (IsConfuseStoneID(item.ID)) return 5;
    return item.ID == 61062 ? 6 : 0;
}

uint8_t CItemDataManager::IsCanPutInHome(int id) const {
    const COneItemData& item = GetOneItem(id);
    if (!Exists(id)) return 255;
    if (!IsComponent(id) && !IsHomeKind(id)) return 1;
    // The item is a component or of home kind by now. What is no furniture gets past here only
    // with Evolution.
    if (!IsFurniture(id) && !item.Evolution) return IsUtensilId(id) ? 2 : 3;
    if (IsFurniture(id) && (IsWallpaperItem(id) || IsSrickItem(id))) return 255;
    // One size of 0 is enough to refuse it.
    return item.SizeH && item.SizeW && item.SizeL ? 0 : 255;
}

// 0 when it may be sold, 1 when it is barred, 255 when it is no equipment. The comparison turns
// the bit 0x10 into 1.
uint8_t CItemDataManager::IsCanSellEquipToNpc(int id) const {
    return IsEquipItemId(id) ? (GetRestrict(id) & kNoSale) != 0 : 255;
}

// Answers 255 for equipment, so at most one of the two sale methods gives 0 or 1 for an item.
uint8_t CItemDataManager::IsCanSellItemToNpc(int id) const {
    if (!Exists(id) || IsEquipItemId(id) || IsTooBigToSell(id)) return 255;
    return (GetRestrict(id) & kNoSale) != 0;
}

uint8_t CItemDataManager::IsCanPutInItemStall(int id) const {
    if (!Exists(id)) return 255;
    // Tested before the size, so a barred item that is also too big answers 1.
    if (GetRestrict(id) & kNoStall) return 1;
    return IsTooBigToSell(id) || IsOrgDefItem(id) ? 255 : 0;
}

// Traffic tools count at any size; other items must be big and also of home kind or a component.
bool CItemDataManager::IsTooBigToSell(int id) const {
    return IsTrafficTool(id) || IsTrafficOrgTool(id) ||
           (IsBigSizeItem(id) && (IsHomeKind(id) || IsComponent(id)));
}

uint8_t CItemDataManager::IsBeRecycle(int id) const {
    const COneItemData& item = GetOneItem(id);
    // Both restrictions are needed: 0x05 bars, having 0x04 and the low bit of 0x81, while 0x81
    // alone doesn't.
    const bool barred = (item.Restrict & kNoCompound) && (item.Restrict & kNoRecycling);
    return !Exists(id) || item.OpenUsed || barred ? 255 : 0;
}

bool CItemDataManager::IsShowUseCountItem(int id) const {
    // A listed item without uses shows nothing either.
    if (GetUseCount(id) == 0) return false;
    return Among(GetSpec(id), {130, 135, 140}) ||
           Among(id, {25221, 25620, 34132, 34152, 39074, 39097, 34164, 34163, 34168, 34180, 25604, 34442});
}

uint8_t CItemDataManager::GetDefaultFurL(int id) const {
    if (!Exists(id)) return 0;
    // The lists overrule the furniture table: 39107 gives 1 whatever position that table holds.
    if (Among(id, {39014, 39030, 39069, 39087, 39098, 39107, 39108, 39111, 39126, 39172, 39222})) return 1;
    if (Among(id, {39093, 39125, {39146, 39149}, 39221, 39257, 39267})) return 2;
    if (Among(id, {39003, 39055, 39088, 39089, 39152, 39153, 39182, 39183, 39185, 39186, 39216, 39220}))
        return 3;
    if (id == 39053) return 4;
    // 0 without the manager, and also for an item that its table lacks; otherwise 1 to 4.
    return DataMgrs::FurnitureSettingDataMgr ? DataMgrs::FurnitureSettingDataMgr->GetPutPosition(id) : 0;
}
