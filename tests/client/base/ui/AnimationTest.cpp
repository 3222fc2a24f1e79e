/*
 * Plays sprite animations in a bare world and reads from the sprite which picture is shown. Each
 * layer gets an atlas with named pictures of its own; time passes only through Steps, at 60 steps
 * a second.
 */
#include <gtest/gtest.h>

#include "client/base/ui/CSpriteAnimationGroup.h"
#include "client/base/ui/UISpriteAnimation2.h"
#include "engine/core/World.h"

namespace {

class Animations : public testing::Test {
protected:
    Ref<Atlas> MakeAtlas(std::vector<std::string> names) {
        auto sheet = std::make_shared<Atlas::Sheet>();
        for (auto& name : names) sheet->pictures.push_back({.name = name, .width = 10, .height = 10});
        sheet->BuildIndex();
        const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
        atlas->SetSheet(sheet);
        return atlas;
    }
    template <class T>
    Ref<T> Layer(std::vector<std::string> names, Ref<SceneObject> parent = nullptr) {
        const auto object = SceneObject::Create("Layer", parent);
        object->Add<Sprite>()->SetAtlas(MakeAtlas(std::move(names)));
        return object->Add<T>();
    }
    static std::string Picture(Ref<Component> layer) { return layer->Get<Sprite>()->Picture(); }
    void Steps(int count) {
        while (count-- > 0) m_world.Step();
    }
    World m_world;
};

TEST_F(Animations, FramesStayAsLongAsTheyAreTold) {
    // The number in the name gives the order: sorted as text, a-10 would come before a-2.
    const auto animation = Layer<UISpriteAnimation2>({"a-1", "a-2", "a-10"});
    animation->SetSecondsPerFrame(0.5f);
    // Half a second is 30 steps. The checks come after 29, 32 and 62 of them, close to each change
    // but not on it.
    Steps(29);
    EXPECT_EQ(Picture(animation), "a-1");
    Steps(3);
    EXPECT_EQ(Picture(animation), "a-2");
    Steps(30);
    EXPECT_EQ(Picture(animation), "a-10");
}

TEST_F(Animations, LayersKeepStepAndHideWhatTheyLack) {
    const auto figure = SceneObject::Create("Figure");
    const auto body = Layer<UISpriteAnimation3>({"b-1", "b-2", "b-3", "b-4"}, figure);
    const auto hat = Layer<UISpriteAnimation3>({"h-2", "h-3"}, figure);
    hat->SetFramesPerSecond(10);
    const auto group = figure->Add<CSpriteAnimationGroup>();
    group->ResetAndSyncPlay();
    EXPECT_EQ(Picture(body), "b-1");
    EXPECT_EQ(hat->Get<Sprite>()->Alpha(), 0);
    // At 10 frames a second a picture stays for 6 steps: after 8 steps the second one shows, after
    // 20 the fourth. The hat has no picture 1 or 4 and is transparent then.
    Steps(8);
    EXPECT_EQ(Picture(body), "b-2");
    EXPECT_EQ(Picture(hat), "h-2");
    EXPECT_EQ(hat->Get<Sprite>()->Alpha(), 1);
    Steps(12);
    EXPECT_EQ(Picture(body), "b-4");
    EXPECT_EQ(hat->Get<Sprite>()->Alpha(), 0);
    group->Pause();
    // Running on, the body would be five pictures further, which in a round of four isn't b-4
    // again.
    Steps(30);
    EXPECT_EQ(Picture(body), "b-4");
}

}  // namespace
