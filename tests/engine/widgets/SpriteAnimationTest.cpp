/*
 * Checks which pictures a SpriteAnimation picks from an atlas by their prefix, in which order and
 * how fast it shows them, and what it does at the end. MakeAtlas builds an atlas in memory from a
 * list of names. The animation and the Sprite sit on one object, so the sprite's picture tells how
 * far the animation is.
 */
#include "engine/widgets/SpriteAnimation.h"
#include "tests/engine/input/Finger.h"

namespace {

class SpriteAnimationTest : public FingerTest {
protected:
    static Ref<Atlas> MakeAtlas(std::initializer_list<const char*> names) {
        auto sheet = std::make_shared<Atlas::Sheet>();
        int size = 10;
        for (const char* name : names) {
            AtlasPicture picture;
            picture.name = name;
            // Each picture is one larger than the one before, from 10 on, so a sprite's size shows
            // which one it took.
            picture.width = picture.height = size++;
            sheet->pictures.push_back(picture);
        }
        // The index is built once all the pictures are in, before the atlas gets the sheet.
        sheet->BuildIndex();
        const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
        atlas->SetSheet(std::move(sheet));
        return atlas;
    }

    Ref<SceneObject> m_object = SceneObject::Create("Object", m_panel);
    Ref<Sprite> m_sprite = m_object->Add<Sprite>();
    Ref<SpriteAnimation> m_animation = m_object->Add<SpriteAnimation>();
};

TEST_F(SpriteAnimationTest, PlaysInOrderAtItsRate) {
    m_sprite->SetAtlas(MakeAtlas({"Fire-1", "Fire-10", "Fire-2", "Ice-1"}));
    m_animation->SetPrefix("Fire");
    m_animation->SetFramesPerSecond(5);
    // Numbers in names count as numbers, so 2 comes before 10, and Ice-1 lacks the prefix.
    EXPECT_EQ(m_animation->Frames(), (std::vector<std::string>{"Fire-1", "Fire-2", "Fire-10"}));
    EXPECT_EQ(m_sprite->Picture(), "Fire-1");
    const auto other = m_object->Copy(m_panel)->Get<SpriteAnimation>();
    Frames(1);
    // Compares addresses: the copy has to use the very same list, not an equal one.
    EXPECT_EQ(&other->Frames(), &m_animation->Frames());  // thousands of figures need only one list
    // At 5 pictures a second each lasts 12 frames. After 13 frames the second one shows, with its
    // width of 12, and after 37 the three are through and the first is back.
    Frames(12);
    EXPECT_EQ(m_sprite->Picture(), "Fire-2");
    EXPECT_EQ(m_sprite->Width(), 12);
    Frames(24);
    EXPECT_EQ(m_sprite->Picture(), "Fire-1");
    m_animation->Pause();
    Frames(60);
    EXPECT_EQ(m_sprite->Picture(), "Fire-1");
    m_animation->SetPrefix("Ice-1");
    m_animation->Play();
    m_animation->RebuildFrames();
    Frames(60);
    EXPECT_EQ(m_sprite->Picture(), "Ice-1");
    // An animation of a single picture that loops never counts as ended.
    EXPECT_TRUE(m_animation->IsPlaying());
}

TEST_F(SpriteAnimationTest, OnceStaysOnTheLastOneOrGoesBack) {
    m_sprite->SetAtlas(MakeAtlas({"a1", "a2", "a3"}));
    m_animation->SetPrefix("a");
    m_animation->SetLoops(false);
    Frames(10);
    EXPECT_FALSE(m_animation->IsPlaying());
    EXPECT_EQ(m_sprite->Picture(), "a3");
    m_animation->SetBackToFirst(true);
    m_animation->Restart();
    // Restart shows the first picture at once, without a frame.
    EXPECT_EQ(m_sprite->Picture(), "a1");
    Frames(3);
    EXPECT_EQ(m_animation->Index(), 1);
    Frames(7);
    EXPECT_FALSE(m_animation->IsPlaying());
    // It has ended just as before, but now rests on the first picture instead of the last.
    EXPECT_EQ(m_sprite->Picture(), "a1");
}

TEST_F(SpriteAnimationTest, WaitsForAnAtlasWithoutEnding) {
    m_animation->SetPrefix("a");
    m_animation->SetLoops(false);
    Frames(100);
    // Without pictures there is nothing to play through, so even a run without loops must not end
    // before the atlas arrives. It then starts with the first picture.
    EXPECT_TRUE(m_animation->IsPlaying());
    m_sprite->SetAtlas(MakeAtlas({"a1", "a2"}));
    Frames(1);
    EXPECT_EQ(m_sprite->Picture(), "a1");
    Frames(10);
    EXPECT_FALSE(m_animation->IsPlaying());
}

}  // namespace
