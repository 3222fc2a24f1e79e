#pragma once
// Items with rules of their own.
#include <algorithm>
#include <cstdint>

namespace gSpecialItem {

// clang-format off
enum ItemNumber : uint16_t {
    SpItem_Star = 30025, SpItem_GPS = 34006, SpItem_GPS2 = 34195, SpItem_GPS3 = 34373,
    SpItem_MemoryCard = 37257, SpItem_GameTicket = 34007, SpItem_GameCoin = 34008, Apron = 34008,
    Bone = 34017, SpItem_CareerStaff = 34018, SpItem_Palette = 34022, SpItem_Plier = 34152,
    SpItem_Plier2 = 34677, SpItem_Pincer = 34155, SpItem_GiftBox = 34159, SpItem_Clay = 34160,
    SpItem_FishFood = 34161, SpItem_MagicMap = 34163, SpItem_Victor = 34165, SpItem_Wizardly = 34166,
    SpItem_TimeCloak = 34168, SpItem_Alderfly = 34169, SpItem_Alderfly2 = 34332, SpItem_Birth = 34178,
    SpItem_StopExp = 34180, SpItem_Sigil = 34196, SpItem_TransferTool = 34435, SpItem_Exchange = 39114,
    SpItem_Cushion = 39116, SpItem_Piggy_Bank = 39121, SpItem_Skate = 25604, DownSpd = 25540,
    Sport_run = 39105, Sport_Weight = 39100, WaterBag = 34252, CapsultItem = 34270, LuckyStarID = 34360,
    ConfuseStoneID = 61062, ConfuseStoneID2 = 61079, ConfuseStoneID3 = 61080, C_TreasureMapTool = 34441,
    C_kungDollID = 34442, C_AutoGatherItemID = 34451, C_PortableWarehouseID = 34452,
    C_UpgradeATKItemID = 34445, C_UpgradeDEFItemID = 34446, C_UpgradeMATKItemID = 34447,
    C_UpgradeMDEFItemID = 34448, C_UpgradeSPDItemID = 34449, C_UpgradeRandomItemID = 34450,
    // Money that lies in the bag.
    C_CoinItem = 63000, C_Diamond = 63001,
    // Fireworks.
    banger = 34153, banger_DaLang = 34154, banger_2007 = 34156, banger_2008 = 34235, banger_Heart = 34237,
    Moonbanger = 34267, banger_2009 = 34275, NewYear_banger = 34290, banger_2010 = 34323,
    banger_2011 = 34389, banger_2012 = 34414,
    // Gifts of festivals.
    HalloweenGift = 30256, HalloWeenGift2 = 30340, Item_LoveFlower = 34233, Item_2008GiftBox = 34234,
    Item_2008NewBox = 34241, RedPacket = 34242, _2008XmasGift = 34274, TW2009XmasGift = 34322,
    BlessBalloon = 34325, _2010LanternGift = 34334,
    // Held like weapons.
    LoveFlower = 18071, TrueLoveFlower = 18089, BraidedFlower = 18091, LightBlueMemoryFlower = 18092,
    BearBearWand = 14221,
    // Camps and houses.
    SpItem_Shibainu = 34455, SpItem_Portal = 34505, SpItem_WarShip = 34558, SpItem_SkyCastle = 34566,
    SpItem_FallSkyCastle = 34633, SpItem_WinterDay = 34634, SpItem_WitchHouse = 34650,
    SpItem_PumpkinHouse = 34651, SpItem_FairyTale = 34652, SpItem_Christmas = 34653, SpItem_13 = 34673,
    SpItem_14 = 34674, SpItem_15 = 34710, SpItem_16 = 34713,
    // What bride and groom wear.
    MEquip2 = 21207, MEquip5 = 24164, MEquip6 = 25610,
    WEquip1 = 22211, WEquip2 = 21208, WEquip3 = 18070, WEquip5 = 24165, WEquip6 = 25609,
    // Capes that leave the clothes in sight.
    SpItem_ShowBodyCape = 25703, SpItem_ShowBodyCape1 = 25732, SpItem_ShowBodyCape2, SpItem_ShowBodyCape3,
    SpItem_ShowBodyCape4,
};
// clang-format on

// How far items of these kinds can be enhanced.
inline constexpr int C_MaxSaddleBeatLv = 200, C_MaxFriendbroochEnhanceLv = 100;
inline constexpr int C_MaxConcentricBroochEnhanceLv = 200, C_MaxCourageMedalEnhanceLv = 100;

// The piano's picture is its own mask; other furniture has one with "_a" behind the name.
inline constexpr const char* PianoSprNum = "9331";

// Whether a weapon may be given the look of this item; forging allows fewer.
constexpr bool SpecItemWantBeWeaponAppearance(uint16_t item, bool forging) {
    constexpr uint16_t kAlways[] = {10151, 12180, 14240, 14245, 18071, 18089, 18091, 18092, 18098, 18101};
    constexpr uint16_t kNotForging[] = {14221, 17084, 19100, 19101};
    const auto in = [item](const auto& list) {
        return std::find(std::begin(list), std::end(list), item) != std::end(list);
    };
    return in(kAlways) || (!forging && in(kNotForging));
}

}  // namespace gSpecialItem

// Items that a form or a rule belongs to.
namespace gSpecialIDConst {

// clang-format off
enum ItemNumber : uint16_t {
    GoldenKey = 30334, GoldenKey2 = 30371, GoldenChest = 34268,
    MagnetID = 34021, TransmitTicket = 34028, HappinessPackageId = 34078, LightGuessId = 34083,
    EmergencyID = 34164, HussifID = 34167, WeaponMoldID = 34170, vellumID = 34179, PackingBoxID = 34194,
    MagicBoxID = 34198, PackingBox2ID = 34200, PicnicBoxID = 34376, ExpBoxID = 34377, SeparateBox = 34574,
    EquipmentInheritID = 34591, DamagedEquipmentInheritID = 34592, ChangeRoleItemID = 34648,
    EnhanceWeaponItem = 30101, EquipStrongZeus = 30723, EquipStrongHand = 34481, EquipStrongShoe = 34485,
    // Furniture that stores things.
    PledgeBoxID = 39015, IceBoxID = 39023, StoreBoxID = 39132, PotionBoxID = 39157, MedicalBoxID = 39188,
    // The maid of a house, by her clothes.
    MaidID = 39066, MaidPlusID = 39096, MaidSummerID = 39117, MaidRabbitID = 39118, MaidCatID = 39119,
    MaidSpec1ID = 39223, MaidSpec2ID = 39224, MaidSpec3ID = 39243, MaidSpecR1ID = 39263, MaidSpecR2ID = 39264,
    Clothe_Maid = 34175,
};
// clang-format on

}  // namespace gSpecialIDConst
