// The event archive byte by byte, what becomes of its records, and the table of doors.
#include <gmock/gmock.h>

#include "client/base/data/events/CEveDoorLinkData.h"
#include "client/base/data/events/EventArchive.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/base/net/PacketWriter.h"
#include "engine/core/World.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Fixed-width text filled up with zero bytes. The text must not be longer than the width, since
// the subtraction is unsigned.
PacketText Padded(const std::string& text, size_t width) {
    return {text + std::string(width - text.size(), '\0')};
}
// A name field of 20 bytes that holds its text backwards at the end: "cba" after 17 zeros is read
// as "abc".
const PacketText kMirroredAbc{std::string(17, '\0') + "cba"};

// The head shared by people, doors, mines, goods and fights: slot, a name of 20 bytes, the place,
// and one event, which is number 3 unless a caller says otherwise.
PacketWriter Placed(int slot, int left, int top, int event = 3) {
    PacketWriter out;
    out.Write<uint16_t>(slot).WriteBytes(Padded("it", 20)).Write<uint8_t>(5).Write<int32_t>(left, top);
    return out.Write<uint8_t>(1, event, /*lead events*/ 0, /*sign*/ 6);
}
// Conditions and results share this layout of 22 bytes. A condition is followed by a byte that
// counts its results, so a result is just another run of Codes behind that byte.
PacketWriter Codes(int number, int main, int kind, int style, int type, int value, int group) {
    PacketWriter out;
    out.Write<uint8_t>(number, main)
        .Write<uint16_t>(kind, style, type)
        .Write<uint8_t>(6)
        .Write<int32_t>(value);
    return out.Write<uint8_t>(group).Write<int32_t>(1, 0);
}

// One record of every kind, but two doors.
PacketText Block() {
    PacketWriter out;
    // Bytes 0 and 1 hold 101, bytes 2 and 3 the version 112. SaysWhatIsWrong changes byte 2 and
    // therefore depends on this order.
    out.Write<uint16_t>(101, 112);
    // Each kind of record starts with its count in two bytes, so the first slot number lies at
    // byte 6 of the block.
    out.Write<uint16_t>(1)
        .WriteBytes(Placed(4, 61, 101))
        .Write<int32_t>(11001)
        .Write<uint8_t>(/*right*/ 3, /*walks*/ 2, 2);
    out.Write<uint8_t>(1).Write<int32_t>(200, 300, 1500).Write<uint8_t>(/*speed*/ 11, 1).Write<int32_t>(7, 8);
    out.Write<uint16_t>(10).Write<uint8_t>(/*buys*/ 1, /*paths*/ 1, 2, 1, 0, 1).Write<int32_t>(0, 0, 90, 80);
    out.WriteBytes(Padded("", 72)).Write<uint16_t>(46, 255).Write<int32_t>(-5);
    // Door 1 has its sign at -9 and is dropped when the scene is built; door 7 is complete and
    // must survive beside it.
    out.Write<uint16_t>(2)
        .WriteBytes(Placed(1, 1, 1))
        .Write<int32_t>(1, 1)
        .Write<uint8_t>(3)
        .Write<int32_t>(-9, 0);
    out.WriteBytes(Placed(7, 3, 2)).Write<int32_t>(4, 4).Write<uint8_t>(2).Write<int32_t>(30, 10);
    out.Write<uint16_t>(1).WriteBytes(Placed(1, 1, 1)).Write<int32_t>(2, 2).Write<uint8_t>(2, 33);
    out.Write<uint16_t>(1)
        .WriteBytes(Placed(9, 50, 60))
        .Write<int32_t>(33001)
        .Write<uint16_t>(20)
        .Write<uint8_t>(0)
        .Write<int32_t>(4);
    // One event, number 3, to which all the placed things refer. The byte 2 after its name counts
    // the conditions.
    out.Write<uint16_t>(1, 3).Write<uint8_t>(/*tap and touch*/ 3).WriteBytes(kMirroredAbc).Write<uint8_t>(2);
    out.WriteBytes(Codes(1, 2, 1, 1, 33001, 5, 2))
        .Write<uint8_t>(1)
        .WriteBytes(Codes(1, 2, 4, 1, 1001, 0, 0));
    out.WriteBytes(Codes(2, 5, 501, 1, 9, 1, 0)).Write<uint8_t>(0);
    // The second mirrored name in the block. IsWrittenAsItIsRead finds it by that position, so a
    // name inserted earlier would break that test.
    out.Write<uint16_t>(1, 150)
        .WriteBytes(kMirroredAbc)
        .Write<uint8_t>(1)
        .Write<uint16_t>(3)
        .Write<uint8_t>(1, 50);
    out.Write<uint16_t>(1, 2).Write<uint8_t>(70);
    out.Write<uint16_t>(1, 1)
        .WriteBytes(kMirroredAbc)
        .Write<uint16_t>(102)
        .Write<int32_t>(11, 12)
        .Write<uint8_t>(9)
        .Write<uint16_t>(1);
    out.Write<uint16_t>(1, 50)
        .WriteBytes(kMirroredAbc)
        .Write<uint8_t>(3)
        .Write<uint16_t>(1)
        .Write<uint8_t>(2);
    out.Write<uint8_t>(1).Write<uint16_t>(1002).Write<uint8_t>(1, 1, 2).Write<uint16_t>(33001).Write<uint8_t>(
        2, 3);
    out.Write<uint16_t>(1)
        .WriteBytes(Placed(12, 0, 0))
        .Write<uint8_t>(2)
        .Write<uint16_t>(1)
        .Write<uint8_t>(1);
    out.Write<uint8_t>(1).Write<uint16_t>(12001).Write<uint8_t>(13, /*on the right*/ 0, 0);
    return out.Write<uint16_t>(0, 0);
}

std::vector<uint8_t> File(const PacketText& block = Block(), int count = 2, double made = 1) {
    const size_t size = block.bytes.size();
    PacketWriter out;
    out.Write<double>(made).Write<int32_t>(count);
    // Two entries with the same number 5 and different grounds share one block. It starts at 32:
    // 12 bytes for the time and count, and twice 10 for the entries. The count argument may
    // disagree with the two entries on purpose.
    for (const int ground : {77, 78}) out.Write<uint16_t>(5, ground).Write<int32_t>(32).Write<uint16_t>(size);
    const PacketText whole =
        out.WriteBytes(block).Write<uint16_t>(1, 5).Write<uint8_t>(9).WriteBytes(Padded("town", 21));
    return {whole.bytes.begin(), whole.bytes.end()};
}

class EventFile : public testing::Test {
protected:
    // The listener holds this fixture, so the former one has to be back before the fixture is
    // gone.
    ~EventFile() override { Log::Listen(m_former); }

    // Goes through all three stages: the list of entries, the stored block, and the scene built
    // from it. A failure in any of them gives nullopt, so the tests tell them apart by the log.
    std::optional<SceneEvents> Read(std::vector<uint8_t> file) {
        const TBk_EveMrgInfo* block = archive.LoadMergeList(std::move(file)) ? archive.FindOne(5) : nullptr;
        const auto stored = block ? archive.ReadEve(*block) : std::nullopt;
        // Mark 501 alone counts as a bit, which changes how conditions and results about it are
        // translated.
        return stored ? std::optional(SceneEvents::From(*stored, [](uint16_t mark) { return mark == 501; }))
                      : std::nullopt;
    }

    EventArchive archive;
    std::string logged;
    // Declared after logged, so the string exists before the first message can be appended to it.
    Log::Listener m_former = Log::Listen([this](auto, auto, std::string_view text) { logged += text; });
};

TEST_F(EventFile, GivesEveryKindOfRecord) {
    const SceneEvents scene = Read(File()).value();
    EXPECT_EQ(archive.FindOne(5)->MapFileNo, 77);  // the first entry of a number
    EXPECT_EQ(archive.SceneInfoArray().at(5).Name, "town");
    EXPECT_EQ(archive.ReadEve(*archive.FindOne(5))->EveAry.at(3).Name, "abc");

    ASSERT_EQ(scene.NPCCount(), 1);  // slot 4 is the first one
    const TRole& npc = *scene.Role(1);
    EXPECT_EQ(std::tie(npc.NPCID, npc.BeginningDirection, npc.MotionType, npc.MotionBack,
                       npc.MotionSpeedLevel, npc.AssignPose, npc.BaseOffSetY),
              std::tuple(11001, 6, 4, 2, 2, 46, -5));
    EXPECT_EQ(npc.RoleGrid, TPoint(4, 3));
    // The first node of the walk is the place of the person itself; the stored node with the wait
    // of 1500 comes second.
    EXPECT_EQ(npc.MotionNode.at(0).At, TPoint(61, 101));
    EXPECT_EQ(npc.MotionNode.at(1).Wait, 1500);
    EXPECT_EQ(npc.ParaNodeAry.at(2).Position[1], TPoint(90, 80));
    EXPECT_EQ(npc.SaleKind.size(), 16u);
    EXPECT_FALSE(npc.IsMonsterNpc());

    EXPECT_FALSE(scene.DoorArray.contains(1));  // its sign lies outside the map, which costs nobody else
    const TDoor& door = scene.DoorArray.at(7);
    // Cells are 20 wide and counted from 1, and the last cell is included. Left 3 gives (3 - 1) *
    // 20 = 40 and right 4 ends at 80, so the width is 40; top 2 gives 20 and bottom 4 also ends at
    // 80, so the height is 60.
    EXPECT_EQ(std::tie(door.DoorGridX, door.DoorGridY, door.DoorGridWidth, door.DoorGridHeight),
              std::tuple(40, 20, 40, 60));
    EXPECT_EQ(std::tie(door.DoorImg.ImgKind, door.DoorImg.PosX, door.DoorImg.PosY), std::tuple(2, 50, 49));
    EXPECT_EQ(scene.MineArray.at(1).OccurPercent, 33);
    EXPECT_EQ(scene.GoodsArray.at(9).HideTime, 20);
    EXPECT_THAT(scene.RGroupArray.at(150).ProbabilityRate, ElementsAre(70));
    EXPECT_EQ(scene.SceneInfoArray.at(1).Direction, 4);
    const TSurface& store = scene.SurfaceArray.at(50);
    EXPECT_EQ(std::tie(store.ListActMode, store.ListHeadPos, store.ListItemNum), std::tuple(3, 2, 1));
    EXPECT_EQ(scene.FightArray.at(12).EnemyArray.at(0).LocationPos, 13);

    EXPECT_TRUE(scene.Happens(npc.EventNo, &FEventHappenState::OnStrokeObject));
    const auto codes = [](const TCondition& c) {
        return std::vector<int>{c.ConditionClass, c.Parameter, c.ParameterStyle, c.ConditionOps,
                                c.ConditionValue, c.AndNum,    c.ToResult};
    };
    const auto& conditions = scene.NPCEventArray.at(3).ConditionArray;
    // Built from Codes(1, 2, 1, 1, 33001, 5, 2): the stored type becomes the parameter, 5 the
    // value and the group 2 the AndNum.
    EXPECT_THAT(codes(conditions.at(0)), ElementsAre(1, 33001, 1, 6, 5, 2, 1));
    // Here the stored kind 501 becomes the parameter. Its style is 4 because 501 is a bit.
    EXPECT_THAT(codes(conditions.at(1)), ElementsAre(2, 501, 4, 6, 1, 0, 1));
}

TEST_F(EventFile, LacksOnlyWhatIsCutOffItsNames) {
    auto file = File();
    // The removed byte is one of the zeros that fill up "town" to 21 bytes, so the name itself is
    // still whole.
    file.pop_back();
    EXPECT_TRUE(Read(file));
    EXPECT_EQ(archive.SceneInfoArray().at(5).Name, "town");
}

TEST_F(EventFile, IsWrittenAsItIsRead) {
    ASSERT_TRUE(Read(File()));
    const auto written = EventArchive::Write({{{5}, *archive.ReadEve(*archive.FindOne(5))}}, 1);
    std::string expected = Block().bytes;
    // Searching on from one past the first "cba" finds the second, which is that of the group.
    // Three zeros replace it and keep the length.
    expected.replace(expected.find("cba", expected.find("cba") + 1), 3, 3, '\0');  // a group keeps no name
    // With a single entry the head is 12 + 10 = 22 bytes. The names take 26 at the end: two
    // numbers of two bytes, one byte and 21 characters.
    EXPECT_EQ(std::string(written.begin() + 22, written.end() - 26), expected);
}

TEST_F(EventFile, SaysWhatIsWrong) {
    const auto changed = [](size_t at, char byte) {
        PacketText block = Block();
        block.bytes[at] = byte;
        return File(block);
    };
    // The byte right after the first name, which counts the conditions of event 3. The first
    // condition fills the next 22 bytes, so the count of its results lies 23 further on.
    const size_t conditions = Block().bytes.find("cba") + 3;
    const std::pair<std::vector<uint8_t>, const char*> cases[] = {
        {File(Block(), 0, 0), "總筆數=0"},
        {File(Block(), 65536), "總筆數=65536"},
        {File(Block(), 2, 0), "建立時間=0"},
        {changed(2, 113), "版本: 113"},
        {changed(6, 101), "Read Npc.; ErrNo1: 1"},
        {changed(conditions, 31), "Fail!! When Read Eve."},
        {changed(conditions + 23, 31), "Read Eve->Cdn.; ErrNo1: 1; ErrNo2: 1"},
    };
    for (const auto& [file, message] : cases) {
        // Without this, the message of an earlier case could satisfy a later one.
        logged.clear();
        EXPECT_FALSE(Read(file)) << message;
        EXPECT_THAT(logged, HasSubstr(message));
    }
}

TEST_F(EventFile, FailsWhereverItIsCutAndSurvivesAnyChange) {
    const std::string block = Block().bytes;
    for (size_t size = 0; size < block.size(); ++size) {
        auto file = File({block.substr(0, size)});
        // Cuts off the names too. Otherwise their bytes would follow directly on the shortened
        // block.
        file.resize(32 + size);
        EXPECT_FALSE(Read(file)) << size;
    }
    const auto whole = File();
    for (size_t at = 0; at < whole.size(); ++at)
        for (const uint8_t byte : {0x00, 0x7F, 0x80, 0xFF}) {
            // Whether such a file is still readable is left open; no value of a count, offset or
            // size may end in an exception.
            auto file = whole;
            file[at] = byte;
            EXPECT_NO_THROW(Read(file)) << at;
        }
}

TEST(EventCodes, StoredResultsBecomeThoseThatTheServerSends) {
    struct Case {
        rdResult stored;
        std::vector<int> expected;  // type, class, parameter, style, value, meaning
    };
    // Fills in the fields that matter to a case; the number is 1 and the two fields left out are
    // 0.
    const auto of = [](uint8_t main, uint16_t kind, uint16_t style, uint16_t type = 0, int value = 0,
                       int class1 = 0) { return rdResult{1, main, kind, style, type, 0, value, 0, class1}; };
    const Case cases[] = {
        {of(1, 1, 2, 0, -30), {0, 5, 0, 2, 30, 0}},
        {of(1, 1, 5, 4, 2), {0, 7, 1, 8, 2, 4}},
        {of(2, 3, 7, 4, 5, 2), {9, 3, 3, 3, 4, 205}},
        {of(2, 3, 9, 4), {0, 0, 0, 0, 0, 0}},
        {of(2, 3, 10, 2, 0, 6), {11, 3, 10, 2, 6, 0}},
        {of(3, 1, 9, 0, 7), {0, 8, 9, 1, 7, 1}},
        {of(4, 1, 12), {3, 0, 0, 0, 0, 12}},
        {of(5, 501, 2, 1, 3), {0, 2, 501, 1, 3, 1}},
        {of(5, 502, 2, 1, 3), {0, 2, 502, 3, 0, 1}},
        {of(7, 2, 0), {7, 7, 0, 3, 0, 0}},
        {of(7, 13, 4, 5, 6, 51), {19, 1, 4, 25, 6, 5}},
        {of(7, 27, 0), {7, 7, 0, 39, 0, 0}},
        {of(9, 13, 2, 3), {10, 7, 2, 15, 2, 3}},
    };
    const auto isBit = [](uint16_t mark) { return mark == 501; };
    for (const auto& [stored, expected] : cases) {
        TEvent event;
        ASSERT_TRUE(EveUtilityFuncs::TransNewEveToOld({.CdnAry = {{{}, {stored}}}}, event, isBit));
        const TResult& r = event.ConditionArray[0].ResultArray[0];
        EXPECT_EQ((std::vector<int>{int(r.ResultType), r.ResultClass, r.Parameter, r.ParameterStyle,
                                    r.ResultValue, r.ResultMeanNo}),
                  expected);
    }
    TEvent event;
    EXPECT_FALSE(EveUtilityFuncs::TransNewEveToOld({.CdnAry = {{{}, {of(1, 6, 256)}}}}, event, isBit));

    // The times are packed into bytes: 0x0119 is kind 1 and year 25, the low byte of 0x0607 is day
    // 7, and in 0x1E1A0102 the highest byte is second 30 of the start and the lowest is day 2 of
    // the end.
    const rd_TimeRd span =
        EveUtilityFuncs::CdnRdTransTimeRd({0, 18, 0x0119, 0x0607, 0, 0, 0, 0, 0x1E1A0102, -1});
    EXPECT_EQ(std::tie(span.Kind, span.Year1, span.Day1, span.Sec1, span.Day2, span.Kind2),
              std::tuple(1, 25, 7, 30, 2, 0));
}

TEST(DoorLinks, NameTheNearestDoorIntoAScene) {
    World world;
    const auto links = SceneObject::Create("Links")->Add<CEveDoorLinkData>();
    // The number in the heading is the scene that the following doors leave from, until the next
    // heading. Text after the two slashes is ignored.
    ASSERT_TRUE(links->LoadDataFromTextResource(R"([事件ID]=12
        原場景位置[X:0,Y:0] 目標場景:[305],位置[X:30,Y:40]
        原場景位置[X:100,Y:0] 目標場景:[305],位置[X:50,Y:60] // the back door
        [事件ID]=3
        原場景位置[X:1,Y:2] 目標場景:[305],位置[X:3,Y:4])"));
    const auto sources = links->GetLinkSceneID(305);
    EXPECT_THAT(std::vector(sources.begin(), sources.end()), ElementsAre(12, 3));
    // Links count in one direction: scene 12 leads into 305, but no line leads into 12.
    EXPECT_TRUE(links->GetLinkSceneID(12).empty());
    TPoint near{10, 0}, far{90, 0};
    EXPECT_EQ(links->FindLinkPos(305, 12, near), TPoint(0, 0));
    // The last argument goes in as the player's place and may come out changed. 90,0 is nearest to
    // the door at 100,0 and turns into 50,60, where that door leads; 10,0 finds the door at 0,0
    // and stays as it was.
    EXPECT_EQ(links->FindLinkPos(305, 12, far), TPoint(100, 0));
    EXPECT_EQ(std::pair(near, far), std::pair(TPoint(10, 0), TPoint(50, 60)));
    EXPECT_FALSE(links->FindLinkPos(305, 4, near));
    // A scene number beyond 16 bits, a coordinate that is no number, and a door without a target
    // each make the whole text fail.
    for (const char* bad :
         {"[事件ID]=65536", "原場景位置[X:1,Y:b] 目標場景:[305],位置[X:3,Y:4]", "原場景位置[X:1,Y:2]"})
        EXPECT_FALSE(links->LoadDataFromTextResource(bad)) << bad;
}

}  // namespace
