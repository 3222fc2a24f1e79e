/*
 * Compares, letter by letter, the text that describes an item with what is expected for it. A test
 * loads its own small item table with Have, passes an item id and the state of one piece to
 * ItemInfoText, and reads the result, mostly through About. The words in the results are the
 * numbered ones that SetUp loads, so a change there changes the expected texts. Some results also
 * depend on the player in the game, whom SetUp creates.
 */
#include <gmock/gmock.h>

#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/gString.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/ItemInfoText.h"
#include "client/items/TEquip.h"
#include "tests/client/base/data/Tables.h"

namespace {

constexpr uint16_t kHp = 25, kExp = 36, kMostHp = 207, kAttack = 210, kDefence = 211, kSpecial = 250;

class ItemInfo : public testing::Test {
protected:
    void SetUp() override {
        // A single \n ends an entry, while \\n reaches the table as a backslash and an n and
        // becomes a line break in the text, as before "Crit 20%".
        gString::ProcseeData(
            "80201=:\n80593=Level\n20355=Needs\n20356=State\n20357=new\n20358=used\n20359=worn\n20360="
            "broken\n"
            "80156=HP\n20035=Exp\n80171=MaxHP\n80166=Atk\n80167=Def\n81253=Spar\n1700047=(+{0})\n1700048=+{0}"
            "\n"
            "72194=d\n72195=soon\n72196=h\n79107=Time\n72275=Uses\n72276=x\n1400291={0} left\n72249=Looks "
            "like\n"
            "73057=Holds\n80507=pledge\n1700055=\\nCrit {0}%\n73033=\\n\n73041=Reborn: "
            "\n73042=!\n80205=<\n80206=>\n"
            "80210=(\n80211=)\n80594=part\n80598=Size\n");
        const auto game = SceneObject::Create("Game");
        game->Add<ServerSettings>();
        game->Add<CHumManage>()->LoginCallCreatePlayer();
        DataMgrs::ItemData = MakeManager<CItemDataManager>();
    }
    // Puts other words in place of these, so that later tests do not meet them.
    void TearDown() override { gString::ProcseeData("0=\n"); }

    // A failed ASSERT leaves only this helper, and the test that called it goes on.
    void Have(const std::vector<COneItemData>& items) {
        ASSERT_TRUE(DataMgrs::ItemData->Load(FileOf(items)));
    }
    // Without what is the same for all items.
    static std::string About(uint16_t item, const ThingState& state, bool worn = false) {
        // Only a level of 0 is cut out, so any other level still shows up in a comparison.
        std::string text = ItemInfoText::PopItemInfo(item, state, worn);
        for (const char* same : {"[FFFF00FF]", "Level:0\n"})
            if (const auto at = text.find(same); at != text.npos) text.erase(at, std::string(same).size());
        return text;
    }

    World m_world;
};

TEST_F(ItemInfo, TellsWhatAnItemIsGoodFor) {
    // Values count from 100: 110 is shown as +10 and 95 as -5. Attribute 99 has no word, so its
    // 103 becomes a bare "+3". The special attribute of the bond gives a line in brackets instead
    // of a number.
    Have({
        {.Name = Big5("Sword"),
         .Kind = 2,
         .ID = 1,
         .Attribute = {kAttack, kDefence},
         .Value = {110, 95},
         .Level = 7,
         .FitType = 3,
         .NeedLV = 20,
         .Desc = Big5("Sharp.")},
        {.Name = Big5("Potion"), .ID = 2, .Attribute = {kHp, 99}, .Value = {150, 103}, .FitType = 8},
        {.Name = Big5("Bond"), .Kind = 21, .ID = 3, .Attribute = {kSpecial, kHp}, .Value = {150, 100}},
    });
    EXPECT_EQ(ItemInfoText::PopItemInfo(1, {}),
              "[FFFF00FF][ Sword ]\nAtk:+10\nDef:-5\nLevel:7\nNeeds20\nState new\nSharp.\n");
    EXPECT_EQ(About(2, {}), "[ Potion ]\nHP:+50\n+3\n\n");
    EXPECT_EQ(About(3, {}), "[ Bond ]\n< pledge >\n\n");
    EXPECT_EQ(ItemInfoText::PopItemInfo(4, {}), "");
    EXPECT_EQ(ItemInfoText::PopMakeThingInfo(1),
              "[FFFF00FF]<Sword>\nAtk:+10\nDef:-5\nNeeds20\nLevel:7\nSharp.\n");
}

TEST_F(ItemInfo, TellsOnePieceFromAnother) {
    Have({
        {.Name = Big5("Sword"),
         .Kind = 2,
         .ID = 1,
         .Attribute = {kAttack, kDefence},
         .Value = {110, 95},
         .FitType = 3},
        {.Name = Big5("Hat"),
         .Kind = 12,
         .ID = 2,
         .Attribute = {kAttack, kMostHp},
         .Value = {110, 120},
         .FitType = 1},
        {.Name = Big5("Ruby"), .Kind = 52, .ID = 3, .Level = 4},
        {.Name = Big5("Brooch"),
         .ID = 11221,
         .Attribute = {kMostHp, kAttack},
         .Value = {110, 95},
         .FitType = 6},
        {.Name = Big5("Claw"),
         .Kind = 6,
         .ID = 5,
         .FitType = 3,
         .SpecialAbility = 161,
         .Desc = Big5("Fast.")},
    });
    struct Case {
        uint16_t item;
        ThingState state;
        const char* text;
    };
    // Differ holds four bits for each attribute, the first in the upper half, and the top bit of
    // each half is the sign. 1001'1010 is -1 and -2, so +10 and -5 become +9 and -7; 0101 adds 5
    // to -5 and gives +0. BeatLv 3 adds 6 to the sword's attack but 3 to each value of the hat.
    const Case cases[] = {
        {1, {.Differ = 0b1001'1010}, "[ Sword ]\nAtk:+9\nDef:-7\nState new\n\n"},
        {1, {.Differ = 0b0000'0101}, "[ Sword ]\nAtk:+10\nDef:+0\nState new\n\n"},
        {1, {.Damage = 150}, "[ Sword ]\nAtk:+10\nDef:-5\nState new\n\n"},
        {1, {.Damage = 250}, "[ Sword ]\nAtk:+10\nDef:-5\nState broken\n\n"},
        {1, {.BeatLv = 3}, "[ Sword+3 ]\nAtk:+10 +6\nDef:-5\nState new\n\n"},
        {2, {.BeatLv = 3, .SaddleBeatLv = 2}, "[ Hat+3+2 ]\nAtk:+10 +3\nMaxHP:+20 +3\nState new\n\n"},
        {2, {.EnhanceLv = 3}, "[ Hat ]\nAtk:+10 +2\nMaxHP:+20 +2\nState new\nSpar: +2\n\n"},
        {1,
         {.MagicSparId = 3, .EnhanceLv = 1},
         "[ Sword ]\nAtk:+10 +8+2\nDef:-5\nState new\nSpar: Ruby(+1)\n\n"},
        {11221, {.EnhanceLv = 3}, "[ Brooch ]\nMaxHP:+10 +12\nAtk:-5 +4\nState new\n\n"},
        {5, {.BeatLv = 41}, "[ Claw+41 ]\nState new\nFast.\nCrit 20%\n"},
        {5, {.BeatLv = 120, .Modeling = 1}, "[ Claw+120 ]\nState new\nLooks like: Sword\nFast.\nCrit 50%\n"},
    };
    for (const Case& one : cases) EXPECT_EQ(About(one.item, one.state), one.text);
}

TEST_F(ItemInfo, TellsHowMuchIsLeft) {
    Have({
        {.Name = Big5("Cape"), .ID = 1, .FitType = 7, .ItemAvailTime = 48},
        {.Name = Big5("Flask"), .ID = 2, .Attribute = {kHp, 0}, .Value = {1100, 0}, .SpecialAbility = 151},
        {.Name = Big5("Kit"), .ID = 3, .SpecialAbility = 130, .UseCount = 5},
        {.Name = Big5("Doll"), .ID = 34442, .UseCount = 8},
        {.Name = Big5("Egg"), .ID = 34194, .FitType = 9},
    });
    // An OleDate counts days, so an hour is a 24th.
    const double now = OleDate::Now(), hour = 1.0 / 24;
    struct Case {
        uint16_t item;
        ThingState state;
        const char* text;
    };
    // The cape lasts 48 hours: after 29.5 there are 18.5 left, shown as 18h. The half hours keep
    // the test's own running time from tipping a result. A start in the future counts as unused.
    // For the kit, 50 points of damage are one use, so 51 still leaves 4 of 5, and the doll stops
    // at 0 when 9 of 8 are gone.
    const Case cases[] = {
        {1, {.AvailTime = now - 29.5 * hour}, "Time: 18h\n"},
        {1, {.AvailTime = now - 23.5 * hour}, "Time: 1d\n"},
        {1, {.AvailTime = now - 47.5 * hour}, "Time: soon\n"},
        {1, {.AvailTime = now + 1000}, "Time: 2d\n"},
        {1, {.AvailTime = -1e300}, "Time: soon\n"},
        {1, {}, "Time: 2d\n"},  // nobody has it yet
        {2, {.Durable = 300}, "700/1000\n"},
        {3, {.Damage = 50}, "Uses: 4x\n"},
        {3, {.Damage = 51}, "Uses: 4x\n"},
        {3, {.Damage = 100}, "Uses: 3x\n"},
        {34442, {.Damage = 3}, "5 left\n"},
        {34442, {.Damage = 9}, "0 left\n"},
        {34194, {.Damage = 160, .GetItemID = 1}, "Holds: Cape\nState used\n"},
        {34194, {}, ""},
    };
    for (const Case& one : cases) {
        // Skips the line with the name.
        const std::string text = About(one.item, one.state);
        EXPECT_EQ(text.substr(text.find('\n') + 1), std::string(one.text) + "\n");
    }
}

TEST_F(ItemInfo, ASetDoublesItsSpars) {
    Have({
        {.Name = Big5("Hat"),
         .Kind = 12,
         .ID = 1,
         .Attribute = {kAttack, 0},
         .Value = {110, 0},
         .FitType = 1},
        {.Name = Big5("Ruby"), .Kind = 52, .ID = 2, .Level = 4},
    });
    const auto player = QZ::InGamePlayer();
    // Doubling takes all five slots and the piece being worn: Ruby gives 8, which becomes 16, and
    // falls back to 8 when slot 3 is emptied.
    for (int slot = 1; slot <= 5; ++slot)
        player->Equip[slot]->AddItem(1, 1, {.Element = 8, .MagicSparId = 2});
    const ThingState& hat = *player->Equip[1];
    EXPECT_THAT(About(1, hat, /*worn=*/true), testing::HasSubstr("Atk:+10 +16\n"));
    EXPECT_THAT(About(1, hat), testing::HasSubstr("Atk:+10 +8\n"));
    player->Equip[3]->Clear();
    EXPECT_THAT(About(1, hat, true), testing::HasSubstr("Atk:+10 +8\n"));
}

TEST_F(ItemInfo, TheRebornLearnMoreFromBooks) {
    Have({{.Name = Big5("Book"),
           .ID = 1,
           .Attribute = {kExp, 0},
           .Value = {105, 0},
           .SpecialAbility = 113,
           .Desc = Big5("Thick.")}});
    EXPECT_EQ(About(1, {}), "[ Book ]\nExp:+5%\nThick.\n");
    QZ::InGamePlayer()->Degree = 1;
    // Neither the book nor its state has changed; the added line comes from the player's Degree
    // and level alone.
    QZ::InGamePlayer()->SetLv(162);
    EXPECT_EQ(About(1, {}), "[ Book ]\nExp:+5%\nThick.\nReborn: 100!\n");
}

}  // namespace
