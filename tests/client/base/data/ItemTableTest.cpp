/*
 * Checks the item table and the many questions it answers about an item: pictures, colours, kinds,
 * and what may be done with it. Tests build records in memory, turn them into a file with FileOf
 * and load that, so each answer passes through the real reading of the file. Some answers rest on
 * the number alone and come from static methods, others need the record, and a few also consult
 * the tables of NPCs or furniture settings through DataMgrs. Many results are codes rather than
 * truth values, so they are compared with exact numbers.
 */
#include <gtest/gtest.h>

#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/TPoint.h"
#include "tests/client/base/data/Tables.h"

namespace {

using Item = COneItemData;

class ItemTable : public testing::Test {
protected:
    // Puts items into the table; those that are there stay.
    void Have(const std::vector<Item>& items) { ASSERT_TRUE(m_items->Load(FileOf(items))); }

    // Declared before m_items, so that it is constructed earlier and destroyed later than the
    // manager.
    World m_world;
    Ref<CItemDataManager> m_items = MakeManager<CItemDataManager>();
};

TEST_F(ItemTable, KeepsTheFirstOfANumber) {
    Logged logged;
    // Number 0 marks an empty record and is passed over, while 65535, the highest a 16-bit number
    // can be, is kept.
    Have({{.Name = Big5("甲"), .ID = 5}, {.ID = 0}, {.Name = Big5("乙"), .ID = 5}, {.ID = 65535}});
    EXPECT_EQ(logged.lines, std::vector<std::string>{"Item.Dat: Same ID Exists! ID=5"});
    Have({{.Name = Big5("丙"), .ID = 5}, {.ID = 6}});
    // These are 5, 65535 and 6. The first record of a number stays even when a later file brings
    // another, so the name is still the first one.
    EXPECT_EQ(m_items->Count(), 3u);
    EXPECT_EQ(m_items->GetName(5), "甲");
    // 65536 + 5 would turn into 5 if it were cut to 16 bits, and must not find that item. Numbers
    // without an item give a record whose ID is 0, so callers always get something to read.
    for (const int id : {0, -1, 65536 + 5, 7, 2000000000}) EXPECT_EQ(m_items->GetOneItem(id).ID, 0) << id;
}

TEST_F(ItemTable, AFileWithoutARecordIsNoTable) {
    for (const Bytes& file : {Bytes{}, Bytes{1, 2, 3}}) {
        // In the second pass item 5 is already there; a repeated number does not make loading
        // fail, and a good file sets IsLoadOk again.
        Have({{.ID = 5}});
        EXPECT_TRUE(m_items->IsLoadOk());
        EXPECT_FALSE(m_items->Load(file));
        EXPECT_FALSE(m_items->IsLoadOk());
        // A failed load changes only the state, not the records loaded before it.
        EXPECT_TRUE(m_items->Exists(5));
    }
}

TEST_F(ItemTable, TellsPicturesAndColoursByBody) {
    Have({{.ID = 7,
           .BoySGID = 12,
           .BoyGID = 2201,
           .GirlGID = 3201,
           .BoyGID2 = 4201,
           .GirlGID2 = 5201,
           .TopColorNo = {0, 0, 1, 0},
           .MiddleColorNo = {0, 0, 444444444, 0},
           .BottomColorNo = {0, 0, 30, 0},
           .WeaponColorNo = {0, 0, 4, 9},
           .ItemW = 1,
           .ItemH = 2}});
    const uint16_t pictures[] = {0, 2201, 3201, 4201, 5201, 0};
    // Bodies 1 to 4 have pictures, in the order BoyGID, GirlGID, BoyGID2, GirlGID2; 0 and 5 lie
    // outside and give 0.
    for (int sex = 0; sex < 6; ++sex) EXPECT_EQ(m_items->GetEquipPic(sex, 7), pictures[sex]);
    // Body 3 takes the third colour of each part. Top, middle, bottom and weapon follow one
    // another with nine digits each: 1 becomes 000000001 and 30 becomes 000000030, 36 characters
    // in all.
    EXPECT_EQ(m_items->GetEquipColorTable(7, 3), "000000001444444444000000030000000004");
    EXPECT_EQ(m_items->GetEquipColorTable(7, 5), "");
    EXPECT_EQ(m_items->GetEquipColorTable(8, 3), "");
    // The height comes first: ItemW 1 and ItemH 2 give (2, 1).
    EXPECT_EQ(m_items->GetItemSize(7), (TPoint{2, 1}));
    EXPECT_EQ(m_items->GetBmpIndex(7), 12);
    // Without a record the picture index is 1000 rather than 0.
    EXPECT_EQ(m_items->GetBmpIndex(8), 1000);
    EXPECT_EQ(m_items->GetItemSmallPic(8), 0);
}

TEST_F(ItemTable, APetWearsWhatItsLookDoes) {
    // The pet's body comes from the NPC table, which therefore has to be loaded before items are
    // asked about pets.
    DataMgrs::NpcData = MakeManager<CNpcDataManager>();
    ASSERT_TRUE(
        DataMgrs::NpcData->Load(FileOf<COneNpcData>({{.ID = 1, .BodyKind = 2}, {.ID = 2, .BodyKind = 4}})));
    Have({{.ID = 7, .BoyGID = 1, .GirlGID = 2, .BoyGID2 = 3, .GirlGID2 = 4}});
    // NPC 1 has BodyKind 2 and so gets GirlGID. A second number other than 0 is the NPC whose look
    // it has taken on: NPC 2 has BodyKind 4, which leads to GirlGID2.
    EXPECT_EQ(m_items->GetFNpcEquipPic(1, 0, 7), 2);
    EXPECT_EQ(m_items->GetFNpcEquipPic(1, 2, 7), 4);
    // Here the item comes first and the pet second, unlike in GetFNpcEquipPic.
    EXPECT_EQ(m_items->GetFNpcEquipColor(7, 1, 0).size(), 36u);
    EXPECT_EQ(m_items->GetFNpcEquipColor(7, 3, 0), "");  // nobody
}

TEST_F(ItemTable, SortsByRecord) {
    Have({{.ID = 34194, .FitType = 9},
          {.ID = 34060, .FitType = 9},
          {.ID = 10, .FitType = 7, .ItemAvailTime = 24},
          {.ID = 11, .FitType = 8, .ItemAvailTime = 24},
          {.ID = 12, .Attribute = {26, 0}, .SpecialAbility = 151},
          {.ID = 34299, .SpecialAbility = 151},
          {.Kind = 17, .ID = 13},
          {.Kind = 17, .ID = 14, .PresentID = 10},
          {.Kind = 26, .ID = 15},
          {.ID = 16, .Attribute = {27, 28}, .Value = {50, 200}, .FitType = 8},
          {.ID = 17, .SpecialAbility = 148},
          {.ID = 18, .SpecialAbility = 58}});
    // Both eggs have FitType 9, so the number decides between 2 and 255; an absent item gives 0.
    EXPECT_EQ(m_items->IsEggItem(34194), 2);
    EXPECT_EQ(m_items->IsEggItem(34060), 255);
    EXPECT_EQ(m_items->IsEggItem(34059), 0);  // not in the table
    // ItemAvailTime counts for FitType 7 but not for FitType 8, though both records hold 24.
    EXPECT_EQ(m_items->IsTimeItem(10), 24);
    EXPECT_EQ(m_items->IsTimeItem(11), 0);
    // Both have ability 151. Item 12 gets its 2 with attribute 26, while 34299 has no attribute
    // and gives 4.
    EXPECT_EQ(m_items->IsMagicBottle(12), 2);
    EXPECT_EQ(m_items->IsMagicBottle(34299), 4);
    // Kind 17 answers with its PresentID, which may be 0, whereas kind 26 answers with its own
    // number.
    EXPECT_EQ(m_items->IsPresentItem(13), 0);
    EXPECT_EQ(m_items->IsPresentItem(14), 10);
    EXPECT_EQ(m_items->IsPresentItem(15), 15);
    // Both attributes are in the record, 27 with the value 50 and 28 with 200, so having the
    // attribute is not enough.
    EXPECT_TRUE(m_items->IsAttrAddItem(16, 28));
    EXPECT_FALSE(m_items->IsAttrAddItem(16, 27));
    EXPECT_EQ(m_items->IsButiTool(17), 4);
    EXPECT_EQ(m_items->IsButiTool(18), 0);
    EXPECT_TRUE(m_items->IsOpenUsed(99));  // nothing is known against it
}

TEST_F(ItemTable, KnowsSomeByNumber) {
    // The argument's type picks the overload: an int is judged by its number alone, while the
    // uint16_t one says no as long as the table is empty.
    EXPECT_TRUE(CItemDataManager::IsEmergency(34164));
    EXPECT_FALSE(m_items->IsEmergency(uint16_t{34164}));
    // Asked before and after loading: the number is a known one, but counts only once the item is
    // in the table.
    EXPECT_EQ(m_items->IsForgetItem(34089), 0);
    Have({{.ID = 34089},
          {.ID = 39010, .SpecialAbility = 108, .UseCount = 3},
          {.ID = 39011, .UseCount = 3},
          {.ID = 39046},
          {.ID = 39047, .SpecialAbility = 174},
          {.ID = 39111},
          {.ID = 34470},
          {.ID = 30047}});
    EXPECT_EQ(m_items->IsForgetItem(34089), 1);
    // The answer is the UseCount, given only with ability 108; item 39011 has the same count
    // without it and gives 0.
    EXPECT_EQ(m_items->isBedFur(39010), 3);
    EXPECT_EQ(m_items->isBedFur(39011), 0);
    EXPECT_EQ(m_items->isSofa(39046), 1);
    EXPECT_EQ(m_items->isSofa(39047), 4);
    // The two methods are not inverses: kind 3 leads to an item for which IsFurSpecDoor gives 2.
    // Kind 4 has no item and gives 0.
    EXPECT_EQ(m_items->IsFurSpecDoor(CItemDataManager::getSpecDoorKindToItem(3)), 2);
    EXPECT_EQ(CItemDataManager::getSpecDoorKindToItem(4), 0);
    EXPECT_EQ(m_items->IsReinforceItem(34470), 14);
    EXPECT_EQ(m_items->TrafficExchangeItemToTrafficId(30047), 48002);
    EXPECT_EQ(m_items->TrafficExchangeItemToTrafficId(30050), 0);  // not in the table
    EXPECT_TRUE(CItemDataManager::IsPotionItem(34107));
    EXPECT_TRUE(CItemDataManager::IsPotionItem(33006));
    EXPECT_FALSE(CItemDataManager::IsExpPotionItem(33006));
    EXPECT_EQ(CItemDataManager::IsConfuseStoneID(61078), 16);
    EXPECT_EQ(CItemDataManager::IsConfuseStoneID(0), 0);
    EXPECT_EQ(CItemDataManager::GetAbilityKind(34450), E_AbilityKind::Random);
}

TEST_F(ItemTable, ShopWeaponsGrow) {
    EXPECT_EQ(CItemDataManager::ShopWeaponBeatLv(11048), 5);
    EXPECT_TRUE(CItemDataManager::HasNextBeatLv(11048));
    EXPECT_FALSE(CItemDataManager::HasNextBeatLv(11146));
    EXPECT_EQ(CItemDataManager::ShopWeaponBeatLv(13059), 5);
    EXPECT_FALSE(CItemDataManager::HasNextBeatLv(1));
    Have({{.ID = 1, .GirlSGID = 1000, .FitType = 3, .Restrict = 0x200},
          {.ID = 2, .GirlSGID = 1001, .FitType = 3, .Restrict = 0x200}});
    // The two records differ only in number and GirlSGID: 1000 is still outside the range of shop
    // weapons, 1001 inside.
    EXPECT_FALSE(m_items->IsShopWeapon(1));
    EXPECT_TRUE(m_items->IsShopWeapon(2));
}

TEST_F(ItemTable, RulesWhatMayBeDone) {
    struct Case {
        const char* what;
        Item item;
        bool stacks;
        // Answer codes, not truth values: compound, for one, takes 0 to 6 and 255 below.
        int compound, home, toNpc, stall, recycle;
    };
    // Neighbouring cases differ in little, to show which field decides. Restrict 4 alone gives
    // compound 1, but with OpenUsed set it gives 255, so OpenUsed goes first. 0x17 also changes
    // the answers for selling, stall and recycling, which 0x81 does not. The flat table lacks
    // SizeL and thus stacks, unlike the table. A repair kit stacks with UseCount 1, not with 2.
    const Case cases[] = {
        {"rope", {.Kind = 31, .ID = 1, .Spare1 = 1}, true, 0, 1, 0, 0, 0},
        {"opened", {.Kind = 31, .ID = 2, .OpenUsed = 1, .Restrict = 4}, true, 255, 1, 0, 0, 255},
        {"barred", {.Kind = 31, .ID = 3, .Restrict = 0x17}, true, 1, 1, 1, 1, 255},
        {"only not to be compounded", {.Kind = 31, .ID = 4, .Restrict = 4}, true, 1, 1, 0, 0, 0},
        {"only 0x81", {.Kind = 31, .ID = 5, .Restrict = 0x81}, true, 4, 1, 0, 0, 0},
        {"hat", {.ID = 6, .FitType = 1, .Spare1 = 1}, false, 0, 1, 255, 0, 0},
        {"cape", {.ID = 7, .SpecialAbility = 142}, true, 0, 1, 0, 0, 0},
        {"spar", {.ID = 61063, .Spare1 = 1}, true, 5, 1, 0, 0, 0},
        {"spar powder", {.ID = 61062, .Spare1 = 1}, true, 6, 1, 0, 0, 0},
        {"bike", {.Kind = 39, .ID = 8}, false, 3, 1, 255, 255, 0},
        {"guard stone", {.Kind = 53, .ID = 9}, true, 4, 1, 0, 255, 0},
        {"table",
         {.Kind = 30, .ID = 10, .SizeH = 1, .SizeW = 1, .SizeL = 1, .Evolution = 1},
         false,
         2,
         0,
         255,
         255,
         0},
        {"flat table", {.Kind = 30, .ID = 11, .SizeH = 1, .SizeW = 1}, true, 4, 255, 0, 0, 0},
        {"wallpaper",
         {.Kind = 30, .ID = 12, .SpecialAbility = 175, .SizeH = 1, .SizeW = 1, .SizeL = 1},
         true,
         4,
         255,
         0,
         0,
         0},
        {"pot", {.Kind = 29, .ID = 13}, true, 4, 2, 0, 0, 0},
        {"big pot",
         {.Kind = 29, .ID = 14, .SizeH = 1, .SizeW = 1, .SizeL = 1, .Evolution = 1},
         false,
         2,
         0,
         255,
         255,
         0},
        {"part", {.Kind = 28, .ID = 15}, true, 4, 3, 0, 0, 0},
        {"repair kit", {.ID = 16, .SpecialAbility = 130, .UseCount = 1}, true, 4, 1, 0, 0, 0},
        {"full repair kit", {.ID = 17, .SpecialAbility = 130, .UseCount = 2}, false, 4, 1, 0, 0, 0},
        {"smoke ball", {.ID = 34164}, false, 4, 1, 0, 0, 0},
        {"nothing", {}, true, 4, 255, 255, 255, 255},
    };
    std::vector<Item> items;
    for (const Case& one : cases) items.push_back(one.item);
    Have(items);
    // The names are bound by position and must follow the order of the fields in Case; swapped
    // numbers would still compile.
    for (const auto& [what, item, stacks, compound, home, toNpc, stall, recycle] : cases) {
        // The case without a number asks for 999, which no case uses, and so shows the answers for
        // an item that is not in the table.
        const int id = item.ID ? item.ID : 999;
        EXPECT_EQ(m_items->GetCanOverlap(id), stacks) << what;
        EXPECT_EQ(m_items->IsCanCompound(id), compound) << what;
        EXPECT_EQ(m_items->IsCanPutInHome(id), home) << what;
        EXPECT_EQ(m_items->IsCanSellItemToNpc(id), toNpc) << what;
        EXPECT_EQ(m_items->IsCanPutInItemStall(id), stall) << what;
        EXPECT_EQ(m_items->IsBeRecycle(id), recycle) << what;
    }
    // Equipment has its own question: the hat gives 255 as an item and 0 here, the rope the
    // reverse.
    EXPECT_EQ(m_items->IsCanSellEquipToNpc(6), 0);
    EXPECT_EQ(m_items->IsCanSellEquipToNpc(1), 255);
    EXPECT_TRUE(m_items->IsShowUseCountItem(17));
    EXPECT_FALSE(m_items->IsShowUseCountItem(34164));  // can't be counted
}

TEST_F(ItemTable, FurnitureHangsWhereItsSettingsSay) {
    Have({{.ID = 39014}, {.ID = 39053}, {.ID = 39500}, {.ID = 39501}});
    // These two places go with the item's number and need no settings, only the record.
    EXPECT_EQ(m_items->GetDefaultFurL(39014), 1);
    EXPECT_EQ(m_items->GetDefaultFurL(39053), 4);
    EXPECT_EQ(m_items->GetDefaultFurL(39147), 0);  // not in the table
    EXPECT_EQ(m_items->GetDefaultFurL(39500), 0);  // no settings yet
    // Item 39500 gave 0 while there was no manager for the settings; now its PutPosition decides.
    // Item 39501 is in the table but not in the settings, and stays at 0.
    DataMgrs::FurnitureSettingDataMgr = MakeManager<CFurnitureSettingDataMgr>();
    DataMgrs::FurnitureSettingDataMgr->LoadDataFromTextResource(
        "FurnitureCount 1\nFurnitureID 39500\nPutPosition 3");
    EXPECT_EQ(m_items->GetDefaultFurL(39500), 3);
    EXPECT_EQ(m_items->GetDefaultFurL(39501), 0);
}

}  // namespace
