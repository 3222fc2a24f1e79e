/*
 * Checks how the bytes of a ground file become map data. Head writes the sizes and the grid of
 * blocks, Whole adds the sections that may follow, and Read parses the result, if wished without
 * its last bytes. A file may end before a later section but not inside one, and its counts have to
 * agree with its sizes and data.
 */
#include <gmock/gmock.h>

#include "client/base/net/PacketWriter.h"
#include "client/map/COneGroundData.h"

namespace {

PacketWriter Head(int width = 60, int columns = 3) {
    PacketWriter file;
    file.Write<int32_t>(width, 40).Write<uint8_t>(2).Write<uint16_t>(5, 0, 0, 101, 7, 8);
    // The default of 3 columns and 2 rows fits the size 60 by 40, at 20 to a block.
    return file.Write<uint16_t>(columns, 2).Write<uint8_t>(0, 1, 2, 8, 16, 0);
}

PacketWriter Whole() {
    PacketWriter file = Head();
    file.Write<uint16_t>(1).Write<uint16_t>(2, 3).Write<uint8_t>(4, 5);          // a wave
    // 0xFFF6 is -10 when read as a signed 16-bit number.
    file.Write<uint16_t>(1).Write<uint32_t>(20001).Write<uint16_t>(0xFFF6, 30);  // an element
    file.Write<uint8_t>(6, 7, 1).Write<uint8_t>(9).Write<uint16_t>(1, 2, 3, 4);  // a terrain
    file.WriteBytes({"Riverside!"}).Write<int32_t>(11, 12).Write<uint8_t>(13, 14, 15);
    file.Write<uint8_t>(1, 1, 2);
    for (const int y : {-5, 70'000})
        file.Write<uint16_t>(100, 10000).Write<uint8_t>(2, 13, 3).Write<int32_t>(y);
    return file;
}

std::shared_ptr<COneGroundData> Read(const PacketText& file, size_t without = 0) {
    return COneGroundData::LoadGround(std::vector<uint8_t>(file.bytes.begin(), file.bytes.end() - without));
}

TEST(MapFile, IsReadToItsLastField) {
    const auto map = Read(Whole());
    EXPECT_THAT((std::array{map->mMapWidth, map->mMapHeight, int(map->mNewID)}),
                testing::ElementsAre(60, 40, 101));
    EXPECT_EQ(map->arybyTempBlock.At({1, 2}), E_Block::Land);
    EXPECT_EQ(map->arybyTempBlock.At({2, 1}), E_Block::Sea);
    EXPECT_EQ(map->arybyTempBlock.At({3, 1}), E_Block::Sky);
    EXPECT_THAT(map->aryElmInfo, testing::ElementsAre(testing::FieldsAre(20001, -10, 30)));
    EXPECT_EQ(map->PlaceName, "Riverside");
    EXPECT_THAT(map->aryMazeElmInfo, testing::ElementsAre(testing::FieldsAre(100, 10000, 2, 13, 3, -5),
                                                          testing::FieldsAre(100, 10000, 2, 13, 3, 70'000)));
    // The maze takes 3 bytes and two entries of 11, so without 25 the file ends just before it.
    EXPECT_EQ(Read(Whole(), 25)->mMazeKind, 0);
    EXPECT_TRUE(Read(Head())->aryElmInfo.empty());  // older files end early
    EXPECT_EQ(Read(PacketWriter().Write<int32_t>(60, 40))->arybyTempBlock.Columns(), 0);
}

TEST(MapFile, IsRefusedWhenCutOrUntrue) {
    EXPECT_THROW(Read({}), std::runtime_error);
    EXPECT_THROW(Read(Head(), 1), std::runtime_error);
    // One whole entry of the maze is gone, though its size of 1 by 2 asks for two.
    EXPECT_THROW(Read(Whole(), 11), std::runtime_error);
    EXPECT_THROW(Read(Head().Write<uint16_t>(0, 60'000)), std::runtime_error);
    for (const int width : {0, -60, 2'000'000'000}) EXPECT_THROW(Read(Head(width)), std::runtime_error);
    // The bytes suffice for 900 columns of 2 rows, so only their mismatch with the width of 60 is
    // left to be refused.
    EXPECT_THROW(Read(Head(60, 900).WriteBytes({std::string(2000, '\0')})), std::runtime_error);
}

}  // namespace
