/*
 * Checks where an effect is drawn in relation to the widget it belongs to. Each box has its own
 * red value, which serves as its name: Drawn builds the panel and reads the reds back in drawing
 * order.
 */
#include <gtest/gtest.h>

#include "client/base/ui/RenderQueueModifier.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Stage.h"
#include "engine/draw/TextureWidget.h"

namespace {

class RenderQueueTest : public testing::Test {
protected:
    Ref<TextureWidget> MakeBox(int red, int depth, Ref<SceneObject> parent) {
        const auto box = SceneObject::Create("Box", parent)->Add<TextureWidget>();
        box->SetColor(Color::Bytes(red, 0, 0));
        box->SetDepth(depth);
        return box;
    }
    // The red bytes of what is drawn, from the back to the front.
    std::vector<int> Drawn() {
        for (int i = 0; i < 3; ++i) m_world.Step();
        m_panel->Build();
        std::vector<int> reds;
        // A box has four vertices, so every fourth one gives one box. The lowest byte of the
        // colour is red.
        for (size_t i = 0; i < m_panel->Built().vertices.size(); i += 4)
            reds.push_back(static_cast<int>(m_panel->Built().vertices[i].color & 0xFF));
        return reds;
    }
    World m_world;
    // Must stay below m_world, as its objects are created in that world.
    Ref<Panel> m_panel = [] {
        const auto root = SceneObject::Create("Root");
        root->Add<Stage>();
        return root->Add<Panel>();
    }();
};

using Reds = std::vector<int>;

TEST_F(RenderQueueTest, EffectsFollowTheirWidget) {
    const auto panel = &m_panel->Object();
    MakeBox(1, 1, panel);
    const auto target = MakeBox(5, 5, panel);
    MakeBox(9, 9, panel);
    const auto effect = SceneObject::Create("Effect", &target->Object());
    // By their own depths, 50 and 51, these would come last, after 9. That they follow 5 is the
    // work of the modifier.
    MakeBox(100, 50, effect);
    MakeBox(101, 51, effect);
    const auto order = effect->Add<RenderQueueModifier>();
    order->m_target = target;
    EXPECT_EQ(Drawn(), Reds({1, 5, 100, 101, 9}));
    order->m_type = RenderQueueModifier::BACK;
    EXPECT_EQ(Drawn(), Reds({1, 100, 101, 5, 9}));
    target->SetDepth(20);
    EXPECT_EQ(Drawn(), Reds({1, 9, 100, 101, 5}));
    // A transparent target draws nothing, and the effect below it vanishes as well.
    target->SetAlpha(0);
    EXPECT_EQ(Drawn(), Reds({1, 9}));
    target->SetAlpha(1);
    EXPECT_EQ(Drawn(), Reds({1, 9, 100, 101, 5}));
    // Force puts the effect behind everything, wherever the target stands.
    order->m_type = RenderQueueModifier::Force;
    EXPECT_EQ(Drawn(), Reds({100, 101, 1, 9, 5}));
}

}  // namespace
