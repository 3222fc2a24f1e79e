/*
 * Checks bars that show a value from 0 to 1 and those that a finger can set. MakeBar builds the
 * parts as children before the bar itself and notes the values that onChange tells, so a test sees
 * which changes were told and in what order.
 */
#include <limits>

#include "engine/widgets/Bars.h"
#include "tests/engine/input/Finger.h"

namespace {

class BarsTest : public FingerTest {
protected:
    // 200 units long, unless upright.
    template <class T>
    Ref<T> MakeBar(Vec2 size = {200, 20}) {
        const auto object = Box("Bar", {}, size);
        // The parts take no touches, so that the finger reaches the bar itself.
        Box("Foreground", {-100, 0}, size, object)->Get<Collider>()->SetEnabled(false);
        Box("Thumb", {0, 3}, {20, 20}, object)->Get<Collider>()->SetEnabled(false);
        const auto bar = object->template Add<T>();
        bar->onChange.Add(Action<float>::Do(object.Get(), [this](float value) { m_told.push_back(value); }));
        return bar;
    }
    std::vector<float> m_told;
};

TEST_F(BarsTest, ShowsByScaleOrFilling) {
    const auto bar = MakeBar<ProgressBar>();
    bar->SetValue(0.25f);
    bar->SetValue(0.25f);
    EXPECT_EQ(bar->Foreground()->Object().Scale(), Vec3(0.25f, 1, 1));
    bar->SetValue(7);
    bar->SetValue(std::numeric_limits<float>::quiet_NaN());
    // The second 0.25 is no change and isn't told; 7 is cut to 1, and NaN becomes 0.
    EXPECT_EQ(m_told, (std::vector<float>{0.25f, 1, 0}));

    const auto filled = SceneObject::Create("Filled", m_panel);
    const auto sprite = SceneObject::Create("Foreground", filled)->Add<Sprite>();
    sprite->SetKind(SpriteKind::Filled);
    filled->Add<ProgressBar>()->SetValue(0.5f);
    EXPECT_EQ(sprite->Fill(), 0.5f);
    EXPECT_EQ(sprite->Object().Scale().x, 1);
}

TEST_F(BarsTest, SlidersFollowTheFinger) {
    const auto slider = MakeBar<Slider>();
    const auto thumb = slider->Object().Child("Thumb");
    Press({-50, 0});
    // The slider reaches from -100 to 100, so -50 gives (-50 + 100) / 200 = 0.25.
    EXPECT_NEAR(slider->Value(), 0.25f, 1e-5);
    EXPECT_NEAR(thumb->Position().x, -50, 1e-3);
    EXPECT_EQ(thumb->Position().y, 3);
    MoveTo({300, 100});
    EXPECT_EQ(slider->Value(), 1);
    slider->onChange.Set(Action<float>::Do(slider.Get(), [&](float) {
        slider->SetValue(0.5f);  // ends by itself
    }));
    // The middle gives 0.5 already, so what the handler sets is no change and doesn't call it
    // again.
    MoveTo({0, 0});
    EXPECT_EQ(slider->Value(), 0.5f);
}

TEST_F(BarsTest, UprightOnesGrowUpwards) {
    const auto slider = MakeBar<Slider>({20, 200});
    Press({0, 50});
    EXPECT_NEAR(slider->Value(), 0.75f, 1e-5);
    const auto bar = MakeBar<ScrollBar>({20, 200});  // but lists begin at the top
    Press({0, 50});
    EXPECT_EQ(bar->Value(), 0);  // everything is in sight
    Release({0, 50});
    bar->SetBarSize(0.5f);
    Press({0, 0});
    // At half size the bar takes 100 of the 200. With its middle at 0, 50 of the other 100 are
    // above it, which makes 0.5.
    EXPECT_NEAR(bar->Value(), 0.5f, 1e-5);
    EXPECT_EQ(bar->Foreground()->Height(), 100);
}

}  // namespace
