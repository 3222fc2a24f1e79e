/*
 * Checks how CMotionDataManager takes a binary motion table apart. Record writes one motion, and
 * File puts an index and the number of its entries behind the records, so a reader has to start
 * from the end. The fixture hands its manager to DataMgrs::MotionData before a test loads it,
 * because the lookups by FindOneData are static and name no table.
 */
#include <gtest/gtest.h>

#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "engine/core/World.h"
#include "tests/client/base/data/Tables.h"

namespace {

// With something in every list, also in those that nobody uses.
std::string Record(int hit) {
    // A float goes out as its 32 bits, so 1.5f travels as a uint32_t and comes back as
    // FirstJumpHeight 1.5.
    const auto single = [](float value) { return std::bit_cast<uint32_t>(value); };
    PacketWriter out;
    out.Write<uint16_t>(9).Write<uint8_t>(9, 1, 0).Write<int32_t>(3000).Write<uint32_t>(single(1.5f),
                                                                                        single(2));
    out.Write<uint8_t>(9).Write<uint16_t>(hit).Write<int32_t>(250).Write<uint8_t>(9);
    out.Write<uint8_t>(1).Write<int32_t>(2).Write<uint8_t>(100);         // damage
    // Two steps with holds of 70 and 80, which HoldTime adds up to 150; StepAt counts them from 1.
    out.Write<uint8_t>(2, 35, 1).Write<double>(0.5).Write<int32_t>(70);  // steps
    out.Write<uint8_t>(37, 2).Write<double>(0).Write<int32_t>(80).Write<uint8_t>(5).Write<int32_t>(500, 0,
                                                                                                   520, -7);
    out.Write<uint8_t>(1)
        .Write<int32_t>(12)
        .Write<uint8_t>(2)
        .Write<int32_t>(1, 2, 3, 4)
        .Write<double>(0.25);  // lights
    out.Write<int32_t>(40)
        .Write<uint8_t>(6, 1, 5, 9)
        .Write<int32_t>(2)
        .Write<uint8_t>(1, 2, 3, 1, 4)
        .Write<uint32_t>(single(0.75f));
    out.Write<uint8_t>(9, 9);                                                            // layers
    out.Write<uint8_t>(1).Write<uint16_t>(12345).Write<int32_t>(300).Write<uint8_t>(9);  // sounds
    out.Write<uint8_t>(9, 1).WriteBytes({std::string(21, 9)});                           // camera
    out.Write<uint8_t>(9, 1).Write<int32_t>(9, 9).Write<uint8_t>(1, 9, 9);               // shadow
    out.Write<uint8_t>(1, 2).Write<int32_t>(3, 4);                                       // surfaces
    // Six rows of six, so SWaveName[2][1] is entry 2 * 6 + 1 = 13. The 30 values further down are
    // five rows of six from 100 on, and HSoundName[4][5] is 100 + 29 = 129.
    for (int i = 0; i < 36; ++i) out.Write<uint16_t>(i);
    out.Write<int32_t>(0, 1, 2, 3, 4, 5).Write<uint8_t>(9, 9, 9, 9, 9, 9).Write<uint8_t>(0, 1, 0, 1, 0, 1);
    for (int i = 0; i < 30; ++i) out.Write<uint16_t>(100 + i);
    return PacketText(out.Write<int32_t>(0, 6, 7, 8, 9, 10).Write<uint8_t>(9, 9, 9, 9, 9, 9)).bytes;
}

Bytes File(const std::string& records, const std::vector<std::pair<int, int>>& index) {
    PacketWriter out;
    for (const auto& [id, position] : index) out.Write<uint16_t>(id).Write<int32_t>(position, 1);
    return Raw(records + PacketText(out.Write<uint16_t>(index.size())).bytes);
}

class Motions : public testing::Test {
protected:
    Motions() { DataMgrs::MotionData = table; }
    World world;
    Ref<CMotionDataManager> table = MakeManager<CMotionDataManager>();
};

// Half a megabyte that asks for a gigabyte: all entries name the same motion.
TEST_F(Motions, MoreThanAnybodyNeedsAreRefused) {
    CH_TMotionInfo_RunTime motion;
    motion.Lights.resize(255);
    for (auto& light : motion.Lights) light.LightPath.resize(255);
    // The index that Write makes ends up in the middle, where it no longer counts: the 2000
    // entries behind it name position 0. One motion has 255 * 255 = 65025 points of 8 bytes, about
    // 520 KB, and 2000 copies would take about 1 GB.
    const Bytes single = CMotionDataManager::Write({{1, motion}});
    std::vector<std::pair<int, int>> index;
    for (int id = 1; id <= 2000; ++id) index.emplace_back(id, 0);
    EXPECT_FALSE(table->Load(File({single.begin(), single.end()}, index)));
}

TEST_F(Motions, AreReadFieldByField) {
    const int second = static_cast<int>(Record(0).size());
    // Entry 0 with position -1 is passed over without failing the load. Number 7 comes twice and
    // keeps its first record, with hit 60011, which needs an unsigned 16-bit read: as a signed
    // value it would be -5525.
    ASSERT_TRUE(table->Load(File(Record(60011) + Record(2), {{0, -1}, {7, 0}, {7, second}, {8, second}})));
    EXPECT_EQ(CMotionDataManager::FindOneData(8).HitID, 2);
    EXPECT_TRUE(CMotionDataManager::FindOneData(9).Steps.empty());
    const auto& m = CMotionDataManager::FindOneData(7);
    EXPECT_EQ(std::tuple(m.FirstKind, m.LastKind, m.UseTime, m.FirstJumpHeight, m.HitID, m.HitTime,
                         m.MotionTotalPoint),
              std::tuple(1, 0, 3000, 1.5f, 60011, 250, 5));
    EXPECT_EQ(
        std::tuple(m.StepAt(1).MotionSpeed, m.StepAt(2).MotionRj, m.StepAt(2).MotionPath.y, m.HoldTime()),
        std::tuple(0.5, 37, -7, 150));
    const auto& light = m.Lights.at(0);
    EXPECT_EQ(std::tuple(light.LightPath.at(1).x, light.LightEnded, light.LightWaite, light.LightPlayOlder,
                         light.LightPositionKind, light.LightCurveHeight),
              std::tuple(3, 5, 2, 3, E_LightPicDirKind::Behind, 0.75f));
    EXPECT_EQ(std::tuple(m.Bloods.at(0).BloodTime, m.Sound.at(0).WaveTime, m.Surfaces.at(0).SurfaceEnd),
              std::tuple(2, 300, 4));
    EXPECT_EQ(
        std::tuple(m.SWaveName[2][1], m.SWaveTime[5], m.WeaponKind[3], m.HSoundName[4][5], m.HSoundTime[1]),
        std::tuple(13, 5, 1, 129, 6));
}

TEST_F(Motions, WhatLeadsOutOfTheFileIsRefused) {
    const std::string record = Record(1);
    // No index, a position before the file, one behind it, a record cut at 100 bytes, two counts
    // without entries, and a file too short for a count.
    for (const Bytes& file :
         {File(record, {}), File(record, {{1, -4}}), File(record, {{1, 100000}}),
          File(record.substr(0, 100), {{1, 0}}), Raw("\xD1\x07"), Raw("\x05\x01"), Raw("x")})
        EXPECT_FALSE(table->Load(file));
    EXPECT_EQ(table->Count(), 0u);
}

}  // namespace
