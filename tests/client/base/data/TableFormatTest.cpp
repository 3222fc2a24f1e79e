/*
 * Pins the byte layout of the binary tables: record widths, scrambling, the version at the head,
 * and how cut or foreign files are taken. Files come from Begin and Append of a TableFormat and go
 * back through Read, which fills the same record again and again and calls a function after each
 * one. The DataFunc tests cover single values, lists and fixed-length texts, read from a position
 * that moves along.
 */
#include <gtest/gtest.h>

#include "client/base/data/COneBuildingData.h"
#include "client/base/data/COneCompoundItemRdData.h"
#include "client/base/data/COneFormulaData.h"
#include "client/base/data/COneItemData.h"
#include "client/base/data/COneMarkData.h"
#include "client/base/data/COneNpcData.h"
#include "client/base/data/COneSceneData.h"
#include "client/base/data/COneSkillData.h"
#include "client/base/data/COneTalkData.h"
#include "client/base/data/OneWMG.h"
#include "client/base/data/ROneWemData.h"
#include "tests/client/base/data/Tables.h"

namespace {

TEST(TableFormat, RecordsHaveTheWidthsOfTheServedFiles) {
    // One byte more or less would shift each record behind the first, so a change to a field list
    // has to keep these sums.
    EXPECT_EQ(COneItemData::Format().Layout().Width(), 451);
    EXPECT_EQ(COneTalkData::Format().Layout().Width(), 292);
    EXPECT_EQ(COneFormulaData::Format().Layout().Width(), 407);
    EXPECT_EQ(COneCompoundItemRdData::Format().Layout().Width(), 65);
    EXPECT_EQ(COneBuildingData::Format().Layout().Width(), 365);
    EXPECT_EQ(COneSceneData::Format().Layout().Width(), 131);
    EXPECT_EQ(COneNpcData::Format().Layout().Width(), 138);
    EXPECT_EQ(COneMarkData::Format().Layout().Width(), 553);
    EXPECT_EQ(COneSkillData::Format().Layout().Width(), 148);
    EXPECT_EQ(OneWMG::Layout().Width(), 29);
    EXPECT_EQ(ROneWemData::Layout().Width(), 22);
}

TEST(TableFormat, ReadsWhatItWrote) {
    COneNpcData cat{};
    cat.ID = 65535;
    cat.Name = Big5("鈴鐺貓");
    cat.Skill = {0, 11, 65535, 13};
    cat.Goods = {0, 1, 2, 3, 4, 5};
    cat.MaxHP = -2000000000;
    cat.GrowKey = 255;
    cat.SpareInt5 = -1;
    const Bytes file = FileOf<COneNpcData>({cat});
    ASSERT_EQ(file.size(), 2 * 138u);  // behind the version

    COneNpcData read{};
    std::pmr::monotonic_buffer_resource texts;
    int taken = 0;
    EXPECT_TRUE(COneNpcData::Format().Read(file, &read, texts, [&] { ++taken; }));
    EXPECT_EQ(taken, 1);
    EXPECT_EQ(read.ID, 65535);
    EXPECT_EQ(read.Name.Big5(), cat.Name.Big5());
    EXPECT_EQ(read.Name.Str(), "铃铛猫");  // as it is shown
    EXPECT_EQ(read.Skill, cat.Skill);
    EXPECT_EQ(read.Goods, cat.Goods);
    EXPECT_EQ(read.MaxHP, -2000000000);
    EXPECT_EQ(read.GrowKey, 255);
    EXPECT_EQ(read.SpareInt5, -1);
}

TEST(TableFormat, InterleavesWhatTheFileInterleaves) {
    COneBuildingData mill{};
    mill.ID = 7;
    mill.StuffId = {0x0101, 0x0202, 0x0303};
    mill.NeedLv = {1, 2, 3};
    mill.Desc = Big5("ab");
    const Bytes file = FileOf<COneBuildingData>({mill});
    // The description isn't mirrored: its text begins the field.
    const std::string_view bytes(reinterpret_cast<const char*>(file.data()), file.size());
    // The widths of what precedes the description, 76 bytes together, counted from the very start
    // of the file.
    EXPECT_EQ(bytes.find("ab"), 15 + 2 + 6 + 2 + 2 + 8 + 3 + 9 + 10 + 16 + 3u);
    COneBuildingData read{};
    std::pmr::monotonic_buffer_resource texts;
    ASSERT_TRUE(COneBuildingData::Format().Read(file, &read, texts, [] {}));
    EXPECT_EQ(read.StuffId, mill.StuffId);
    EXPECT_EQ(read.NeedLv, mill.NeedLv);
    EXPECT_EQ(read.Desc.Str(), "ab");
}

// One field for each way of storing: the three integers have a key each and share the bias, the
// double is stored as it is, and the text is mirrored within its 5 bytes.
struct Small {
    uint8_t Byte;
    uint16_t Word;
    int32_t Int;
    double Double;
    TableText Text;

    static TableFormat Format(gDataFunc::Keys keys) {
        using T = Small;
        return {"Small.dat", keys, {}, {FIELD(Byte), FIELD(Word), FIELD(Int), FIELD(Double), FIELD(Text, 5)}};
    }
};

TEST(TableFormat, ScramblesByKeyAndBias) {
    const TableFormat format = Small::Format({0x0F, 0x00FF, 0x7F, 2});
    const Small small{1, 0x1000, -5, 0.5, TableText("abcd")};
    Bytes file = format.Begin();
    format.Append(file, &small);
    // The bias comes first, then the key: 0x1000 + 2 = 0x1002, and with 0x00FF that is 0x10FD,
    // stored low byte first. -5 + 2 = -3 is 0xFFFFFFFD, whose lowest byte the key 0x7F turns into
    // 0x82. The closing 0 of the text stays last.
    const Bytes expected = {
        (1 + 2) ^ 0x0F, 0x02 ^ 0xFF, 0x10, 0xFD ^ 0x7F, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0, 0, 0,
        0xE0,           0x3F,        'd',  'c',         'b',  'a',  0};
    EXPECT_EQ(file, expected);

    // 0x0E ^ 0x0F = 1, and 1 - 2 is below 0: the reader gives 0 with one warning, and the rest of
    // the record stays good.
    file[0] = 0x0E;  // 1 before the bias of 2 is taken off
    Small read{};
    std::pmr::monotonic_buffer_resource texts;
    Logged logged;
    EXPECT_TRUE(format.Read(file, &read, texts, [] {}));
    EXPECT_EQ(logged.lines.size(), 1u);
    EXPECT_EQ(read.Byte, 0);
    EXPECT_EQ(read.Word, 0x1000);
    EXPECT_EQ(read.Text.Big5(), "abcd");

    // 255 + 2 doesn't fit into a byte, and five letters leave no room for the closing 0 in a field
    // of 5.
    const Small large{255, 0, 0, 0, {}}, wordy{0, 0, 0, 0, TableText("abcde")};
    EXPECT_THROW(format.Append(file, &large), std::invalid_argument);
    EXPECT_THROW(format.Append(file, &wordy), std::invalid_argument);
}

TEST(TableFormat, KeepsWhatIsWholeOfACutFile) {
    const Bytes whole = FileOf<COneTalkData>({{1, Big5("一")}, {2, Big5("二")}});
    Logged logged;
    // The whole file is 3 * 292 = 876 bytes: the version block and two talks. Less than 292 is
    // refused, 583 holds the version and no whole talk, and 875 / 292 - 1 = 1 keeps the first
    // talk.
    for (const size_t size : {0, 1, 291, 292, 293, 583, 584, 875, 876}) {
        const Bytes cut(whole.begin(), whole.begin() + size);  // of its own, so that reading on is noticed
        COneTalkData talk{};
        std::pmr::monotonic_buffer_resource texts;
        size_t taken = 0;
        const bool good = COneTalkData::Format().Read(cut, &talk, texts, [&] { ++taken; });
        EXPECT_EQ(good, size >= 292) << size;
        EXPECT_EQ(taken, good ? size / 292 - 1 : 0) << size;
    }
}

TEST(TableFormat, RefusesAnotherVersion) {
    Bytes file = FileOf<COneSceneData>({{101}});
    file[0] = 5;
    COneSceneData scene{};
    std::pmr::monotonic_buffer_resource texts;
    Logged logged;
    // The callback fails the test, because a wrong version must stop the reader before the first
    // record.
    EXPECT_FALSE(COneSceneData::Format().Read(file, &scene, texts, [] { FAIL(); }));
    EXPECT_EQ(logged.lines, std::vector<std::string>{"SceneData.dat: SceneData.dat檔頭版本錯誤"});
}

TEST(DataFunc, ReadsValuesUpToTheEnd) {
    const Bytes data = {0x01, 0x02, 0x03, 0x04, 0x05};
    size_t position = 0;
    int32_t number = 7;
    EXPECT_TRUE(gDataFunc::ReadData(data, position, number));
    EXPECT_EQ(number, 0x04030201);
    // A value that is cut becomes 0 and fails without moving the position; at the very end the
    // same call succeeds with 0.
    EXPECT_FALSE(gDataFunc::ReadData(data, position, number));  // begins inside, ends outside
    EXPECT_EQ(number, 0);
    EXPECT_EQ(position, 4u);
    bool flag = false;
    EXPECT_TRUE(gDataFunc::ReadData(data, position, flag));
    EXPECT_TRUE(flag);
    EXPECT_TRUE(gDataFunc::ReadData(data, position, number));  // nothing is left
    EXPECT_EQ(number, 0);
    EXPECT_EQ(position, 5u);

    std::vector<uint16_t> words;
    position = 0;
    EXPECT_FALSE(gDataFunc::ReadData(data, position, words, 0));
    // 2^31 words are 2^32 bytes, which is 0 in 32 bits. Neither refused call moves the position,
    // or the next one wouldn't start at 0x01.
    EXPECT_FALSE(gDataFunc::ReadData(data, position, words, 1u << 31));
    EXPECT_TRUE(gDataFunc::ReadData(data, position, words, 2));
    EXPECT_EQ(words, (std::vector<uint16_t>{0x0201, 0x0403}));
}

TEST(DataFunc, ReadsTextsOfFixedLength) {
    using gDataFunc::TextOrder;
    const struct {
        std::string bytes;
        TextOrder order;
        std::string text;
    } cases[] = {
        {{'h', 'i', 0, 'x', 'y'}, TextOrder::Plain, "hi"},
        {"hello", TextOrder::Plain, "hell"},
        {{0, 0, 'i', 'h', 0}, TextOrder::Mirrored, "hi"},
        {{2, 'h', 'i', 'x', 'y'}, TextOrder::Block, "hi"},
        {{char(200), 'h', 'i', 'x', 'y'}, TextOrder::Block, "hixy"},
        {{0, 'h', 'i', 'x', 'y'}, TextOrder::Block, ""},
        {{'x', 'i', 'h', 2, 'y'}, TextOrder::MirroredBlock, "hi"},
    };
    // Plain and mirrored texts leave the last byte out: hello gives hell, and the mirrored one is
    // turned round within the four bytes before it. A block begins with its length, which is held
    // to the bytes that follow, so 200 gives hixy. The position moves on by the full width
    // whatever the text.
    for (const auto& [bytes, order, text] : cases) {
        const Bytes data(bytes.begin(), bytes.end());
        size_t position = 0;
        std::string read;
        EXPECT_TRUE(gDataFunc::ReadData(data, position, read, data.size(), order));
        EXPECT_EQ(read, text);
        EXPECT_EQ(position, data.size());
    }
}

TEST(DataFunc, KnowsTheWordsOfTheGuide) {
    EXPECT_EQ(gDataFunc::OprNameToType(">="), E_ValueCompareType::EqualBigger);
    EXPECT_EQ(gDataFunc::ConditionNameToType("帳篷沒寵="), E_GuideConditionType::NoCampPet);
    EXPECT_EQ(gDataFunc::ConditionNameToType("標記"), E_GuideConditionType::None);
    EXPECT_EQ(gDataFunc::ResultNameToType("換出戰寵="), E_GuideResultType::AskChangePet);
    int32_t id = 0;
    // Empty pieces are dropped, and the first piece has to be the number; otherwise the list is
    // empty and the number 0.
    EXPECT_EQ(gDataFunc::DoSplitDataAndGetID("12;;a;;;;b", ";;", id),
              (std::vector<std::string>{"12", "a", "b"}));
    EXPECT_EQ(id, 12);
    EXPECT_TRUE(gDataFunc::DoSplitDataAndGetID("a;;12", ";;", id).empty());
    EXPECT_EQ(id, 0);
}

}  // namespace
