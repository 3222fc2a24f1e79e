/*
 * Steps a World with one particle effect in it and checks the count and the quads that come out.
 * Set writes fields by name and then restarts the effect, so tests call it before stepping; a step
 * is a sixtieth of a second.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Particles.h"
#include "tests/engine/Fields.h"

namespace {

class ParticlesTest : public testing::Test {
protected:
    ParticlesTest() {
        auto sheet = std::make_shared<Atlas::Sheet>();
        sheet->texture = Texture::Create(32, 32);
        sheet->pictures.push_back({.name = "Spark", .width = 10, .height = 4, .marginLeft = 2});
        sheet->BuildIndex();
        m_atlas->SetSheet(sheet);
        m_particles->SetAtlas(m_atlas);
        m_particles->SetPicture("Spark");
        m_particles->MakeNatural();
    }
    void Set(std::initializer_list<std::pair<const char*, const char*>> fields) {
        for (const auto& [name, value] : fields) SetField(*m_particles, name, value);
        m_particles->Restart();
    }
    void Steps(int count) {
        while (count-- > 0) m_world.Step();
    }
    Quads Drawn() const {
        Quads quads;
        m_particles->Draw(quads);
        return quads;
    }

    World m_world;
    Ref<Atlas> m_atlas = SceneObject::Create("Atlas")->Add<Atlas>();
    Ref<Particles> m_particles = SceneObject::Create("Effect")->Add<Particles>();
};

TEST_F(ParticlesTest, ComeAtTheirRateAndLiveTheirTime) {
    Set({{"rate", "30"}, {"life", "0.5"}});
    // Five seconds, ten lifetimes, let the count settle at 30 × 0.5 = 15.
    Steps(300);
    EXPECT_NEAR(m_particles->Count(), 15, 1);
    m_particles->SetPace(0.5f);  // half as many, for twice as long
    Steps(300);
    EXPECT_NEAR(m_particles->Count(), 15, 1);
    m_particles->Object().SetActive(false);
    m_particles->Object().SetActive(true);
    EXPECT_EQ(m_particles->Count(), 0) << "what is shown again begins anew";
}

TEST_F(ParticlesTest, BurstsFlyAndEnd) {
    Set({{"rate", "0"},
         {"burst", "20"},
         {"life", "1"},
         {"way", "90"},
         {"speed", "60"},
         {"pull", "0,-120"},
         {"end-size", "0"},
         {"end-color", "FFFFFF00"}});
    // Half a second and one step for the burst to come: 60 × 0.5 - 120 × 0.25 / 2 = 15 up.
    Steps(31);
    const Quads half = Drawn();
    ASSERT_EQ(half.vertices.size(), 80u);
    // 10 by 4 units, cut off by 2 on the left, at half its size, half a second up and pulled down again.
    EXPECT_TRUE(Near(half.vertices[0].place, {-2, 14})) << half.vertices[0].place.x;
    // With its margin the picture is 12 wide, halved 6, so it spans -3 to 3 and its visible part
    // starts at -2; the height of 2 lies around 15.
    EXPECT_TRUE(Near(half.vertices[2].place, {3, 16})) << half.vertices[2].place.x;
    // Alpha is the top byte; half way from 255 to 0 rounds to 128.
    EXPECT_EQ(half.vertices[0].color >> 24, 128u);
    Steps(31);
    EXPECT_EQ(m_particles->Count(), 0);
    EXPECT_TRUE(Drawn().vertices.empty());
}

TEST_F(ParticlesTest, BadNumbersDoNoHarm) {
    Set({{"rate", "1e7"}, {"life", "0"}, {"speed", "1e7"}, {"burst", "10000000"}, {"pace", "-3"}});
    Steps(3);
    // One effect holds at most 2000, even when its fields ask for millions.
    EXPECT_LE(m_particles->Count(), 2000u);
}

TEST_F(ParticlesTest, AllTogetherHaveALimit) {
    Set({{"burst", "2000"}, {"life", "100"}});
    std::vector<Ref<Particles>> all;
    // Sixty copies ask for 120000 particles in all, far beyond the shared limit of 50000.
    for (int i = 0; i < 60; ++i) all.push_back(m_particles->Object().Copy(nullptr)->Get<Particles>());
    Steps(2);
    size_t count = 0;
    for (const auto& each : all) count += each->Count();
    EXPECT_LE(count, 50000u);
    EXPECT_GT(count, 40000u);
}

}  // namespace
