/*
 * Packs the sample's tables and reads them back with the client's own data managers, which holds
 * writer and reader to one format. Two tests walk the tables below a DataMgrs object, one with
 * whole files and one with damaged ones; the others look at single tables, the source texts or the
 * reports of mistakes. Where a small input is needed, a test writes its own items.txt next to a
 * copy of the real words.txt and hands the folder to MakeTables, which throws a Mistake when a
 * text is wrong.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "client/base/data/CDataBehaviour.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gItemConst.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "engine/text/Utf8.h"
#include "sample/pack/Tables.h"
#include "sample/server/shop/ShopGoods.h"
#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"

namespace fs = std::filesystem;
using testing::HasSubstr;

namespace {

TEST(SampleTables, TheClientReadsAllOfThem) {
    const TestFolder out;
    Packer packer(out.Path());
    PackTables(packer, fs::path(ProjectPath()) / "sample/content");
    ASSERT_EQ(packer.Run(), 0);

    World world;
    // A warning while loading counts as a failure. Unless the former listener is put back at the
    // end, this one stays and fails later tests that cause warnings on purpose.
    const auto former = Log::Listen([](Log::Level level, std::string_view where, std::string_view text) {
        if (level >= Log::Level::Warning) ADD_FAILURE() << where << ": " << text;
    });
    const auto registry = SceneObject::Create("DataManagerObj")->Add<DataMgrs>();
    for (const Ref<CDataBehaviour> table : registry->Object().GetAllBelow<CDataBehaviour>()) {
        // The packer leaves a table in one of three places, tried in this order: a bundle, a
        // served text, a shipped text. A table in none of them ends the test by an exception from
        // value().
        const std::string name = table->DataFileName(), served = out.Path("served/Android/Data/" + name);
        if (fs::exists(served + ".bundle"))
            table->Load(Bundle::OpenFile(served + ".bundle")->Data(name).value());
        else if (const auto text = Files::Read(served + ".txt"))
            table->Load(*text);
        else
            table->Load(Files::Read(out.Path("shipped/Data/" + name + ".txt")).value());
        EXPECT_TRUE(table->IsLoadOk()) << name;
        EXPECT_GT(table->Count(), 0u) << name;
    }
    Log::Listen(former);
}

// Shortens and scrambles each table thirty times. A shortened file may give fewer records than the
// whole one but not more; for a scrambled one it is enough that loading comes to an end.
TEST(SampleTables, BrokenFilesGiveWhatIsStillGood) {
    const auto files = MakeTables(fs::path(ProjectPath()) / "sample/content/tables");
    std::mt19937 random(1);
    World world;
    const auto registry = SceneObject::Create("DataManagerObj")->Add<DataMgrs>();
    for (const Ref<CDataBehaviour> table : registry->Object().GetAllBelow<CDataBehaviour>()) {
        const std::string name = table->DataFileName();
        const Bytes& whole = files.contains(name) ? files.at(name) : files.at(name + ".txt");
        // Reads into a fresh object of the table's own type, so that records of an earlier load
        // can't add to the count, which is taken before the object is destroyed.
        const auto countOf = [&](const Bytes& file) {
            const auto object = SceneObject::Create(name);
            const Ref<CDataBehaviour> read(static_cast<CDataBehaviour*>(object->Add(table->Type()).Get()));
            read->Load(file);
            const size_t count = read->Count();
            Destroy(object);
            return count;
        };
        const size_t all = countOf(whole);
        for (int i = 0; i < 30; ++i) {
            // The remainder is at most size - 1, so at least one byte is missing, and a cut of 0
            // bytes is possible. An empty table would mean a division by zero.
            Bytes cut(whole.begin(), whole.begin() + random() % whole.size());
            EXPECT_LE(countOf(cut), all) << name << " of " << cut.size() << " bytes";
            Bytes changed = whole;
            for (int j = 0; j < 10; ++j) changed[random() % changed.size()] = random();
            countOf(changed);
        }
    }
}

TEST(SampleTables, RoughOnesHaveTheLongestTexts) {
    const TestFolder folder;
    fs::copy(fs::path(ProjectPath()) / "sample/content/tables/words.txt", folder.Path());
    folder.Write("items.txt", "1 茶\n    Text 燙\n");
    CItemDataManager items;
    ASSERT_TRUE(items.Load(MakeTables(folder.Path(), /*rough=*/true).at("Item.Dat")));
    // Seven characters of two Big5 bytes make 14, the most that fits into a name: 茶 is kept and
    // numerals fill the rest.
    EXPECT_EQ(items.GetName(1), "茶一二三四五六");
    EXPECT_EQ(Utf8::Count(items.GetOneItem(1).Desc.Str()), 127u);
}

TEST(SampleTables, NoTwoItemsOfTheWorldLookAlike) {
    CItemDataManager items;
    ASSERT_TRUE(items.Load(MakeTables(fs::path(ProjectPath()) / "sample/content/tables").at("Item.Dat")));
    std::map<uint16_t, std::string> byIcon;
    for (int id = 1; id <= 65535; ++id) {
        const COneItemData& item = items.GetOneItem(id);
        if (item.ID == 0) continue;
        // try_emplace leaves the first item with an icon in place, so on a clash entry->second is
        // the name of the earlier one.
        const auto& [entry, isNew] = byIcon.try_emplace(item.BoySGID, item.Name.Str());
        EXPECT_TRUE(isNew) << item.Name.Str() << " looks like " << entry->second;
    }
    EXPECT_GT(byIcon.size(), 300u);
}

TEST(SampleTables, AStoneFitsIntoAllClothesAndArms) {
    CItemDataManager items;
    ASSERT_TRUE(items.Load(MakeTables(fs::path(ProjectPath()) / "sample/content/tables").at("Item.Dat")));
    for (int id = 1; id <= 65535; ++id) {
        if (!items.IsEquipItemId(id) || items.GetFitType(id) >= gItemFitType::EquipSpecial) continue;
        EXPECT_EQ(items.IsCanCompound(id), 0) << items.GetName(id);
    }
}

// The mall's tiles have no room for it.
TEST(SampleTables, WhatTheMallSellsForPointsCanBeWornByAnybody) {
    CItemDataManager items;
    ASSERT_TRUE(items.Load(MakeTables(fs::path(ProjectPath()) / "sample/content/tables").at("Item.Dat")));
    for (const ShopGoods::Article& article : ShopGoods::kForPoints)
        EXPECT_EQ(items.GetOneItem(article.item).NeedLV, 0) << items.GetName(article.item);
}

// Holds two source texts together: the store lines of the event files and the digit behind each
// {items/...} of ResourceSystem.txt. Selling a further item in a store needs a change in both.
TEST(SampleTables, TheDepotKnowsWhatMerchantsSell) {
    std::string stores;
    for (const auto& file : fs::directory_iterator(ProjectPath("sample/content/events"))) {
        const std::string text = Files::ReadText(file.path().string()).value();
        for (std::string_view rest = text; !rest.empty();)
            if (const auto line = Trim(NextLine(rest)); line.starts_with("store "))
                stores += std::string(line) + " ";
    }
    const std::string resources =
        Files::ReadText(ProjectPath("sample/content/tables/ResourceSystem.txt")).value();
    for (std::string_view rest = resources; !rest.empty();) {
        std::string_view line = NextLine(rest);
        // Each cut returns what stands before the key and leaves line behind it: the first drops
        // everything up to the name, the second yields the name, and line then begins after the
        // brace.
        g_Func::CutStrBeforeKey(line, "{items/");
        const auto name = g_Func::CutStrBeforeKey(line, "}");
        // The spaces keep a name from matching inside a longer one. The space added after each
        // store line lets the last name of a line match too.
        const bool isSold = stores.find(fmt::format(" {} ", name)) != stores.npos;
        if (name.empty()) continue;
        EXPECT_EQ(line.substr(3, 1), isSold ? "1" : "0") << name;
    }
}

// Record 0 passes its price on to item 1 of the same file but not to item 2 in shop/, while
// PresentID finds the name b across files.
TEST(SampleTables, FeaturesShareNumbersButNoPatterns) {
    const TestFolder folder;
    fs::copy(fs::path(ProjectPath()) / "sample/content/tables/words.txt", folder.Path());
    folder.Write("items.txt", "0 dear\n    Price 900\n1 a\n    PresentID b\n");
    folder.Write("shop/items.txt", "2 b\n");
    CItemDataManager items;
    ASSERT_TRUE(items.Load(MakeTables(folder.Path()).at("Item.Dat")));
    EXPECT_EQ(items.GetPresentID(1), 2);
    EXPECT_EQ(items.GetPrice(1), 900);
    EXPECT_EQ(items.GetPrice(2), 0);
    folder.Write("town/items.txt", "2 c\n");
    EXPECT_THAT([&] { MakeTables(folder.Path()); },
                testing::ThrowsMessage<Mistake>(HasSubstr("shop/items.txt:1")));
}

TEST(SampleTables, AMistakeIsNamedWithItsLine) {
    // 70000 is above 65535, the highest 16-bit number, and 5000000000 needs more than 32 bits.
    // Eight Chinese characters make 16 Big5 bytes. A missing pattern is reported at the line where
    // the record begins, a wrong field at its own line.
    const struct {
        const char *items, *mistake;
    } cases[] = {
        {"1 a\n    Price 5\n", ""},
        {"1 a\n    Prise 5\n", "items.txt:2: there is no field Prise"},
        {"1 a\n    Price five\n", "items.txt:2: Price can't be \"five\""},
        {"1 a\n    Price 5000000000\n", "items.txt:2: Price can't be 5000000000"},
        {"1 a\n    Level 1 2\n", "items.txt:2: what is \"2\"?"},
        {"1 a\n    Price 1\n    Price 2\n", "items.txt:3: Price was given before"},
        {"1 a\n    Cells 1 1, 2 2\n", "items.txt:2: Cells has 1 values at most"},
        {"1 a\n    PresentID b\n", "items.txt:2: there is no \"b\" in items.txt"},
        {"1 a\n2 a\n3 b\n    PresentID a\n", "items.txt:4: \"a\" is the name of two"},
        {"1 a\n1 b\n", "items.txt:2: the number 1 is taken"},
        {"1 a\n    Like b\n", "items.txt:1: there is no pattern b"},
        {"70000 a\n", "items.txt:1: ID can't be 70000"},
        {"1 一二三四五六七八\n", "items.txt:1: Name has 16 Big5 bytes, but 14 fit"},
        {"1 \xF0\x9F\x98\xBA\n", "items.txt:1: Big5 lacks a character"},
        {"    Price 5\n", "items.txt:1: belongs to no record"},
        {"a 1\n", "items.txt:1: a record begins with its number"},
    };
    for (const auto& [items, mistake] : cases) {
        const TestFolder folder;
        fs::copy(fs::path(ProjectPath()) / "sample/content/tables/words.txt", folder.Path());
        folder.Write("items.txt", items);
        try {
            MakeTables(folder.Path());
            // Reached only when MakeTables threw nothing, so each case that names a mistake fails
            // here.
            EXPECT_STREQ(mistake, "") << items;
        } catch (const Mistake& found) {
            EXPECT_THAT(found.what(), HasSubstr(mistake)) << items;
        }
    }
}

}  // namespace
