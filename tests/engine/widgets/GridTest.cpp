/*
 * Checks how a Grid places its children in cells, when it lays them out by itself and what it
 * leaves alone. The fixture makes cells of 50 × 20, two per line, and Cells() turns the children's
 * positions back into cell numbers that can be compared as one string. Layout() works at once,
 * while changes to the children are picked up in the next frame.
 */
#include "engine/widgets/DragItem.h"
#include "engine/widgets/Grid.h"
#include "tests/engine/Fields.h"
#include "tests/engine/input/Finger.h"

namespace {

class GridTest : public FingerTest {
protected:
    GridTest() {
        m_grid->SetCellSize({50, 20});
        m_grid->SetPerLine(2);
    }
    Ref<SceneObject> Add(std::string name) {
        return Box(std::move(name), {7, 7}, {40, 16}, &m_grid->Object());
    }
    // Where each child is, in cells.
    std::string Cells() {
        // Names stand in child order, whatever the grid's order is, each followed by column and
        // row: a child "b" at (50, -20) reads "b11". Rows count downwards, hence the minus.
        std::string cells;
        for (const SceneObject* child : m_grid->Object().Children())
            if (child->IsActive())
                cells += fmt::format("{}{}{} ", child->Name(), RoundEven(child->Position().x / 50),
                                     RoundEven(-child->Position().y / 20));
        return cells;
    }
    Ref<Grid> m_grid = SceneObject::Create("Grid", m_panel)->Add<Grid>();
};

TEST_F(GridTest, FollowsItsChildrenByItself) {
    Add("c"), Add("a"), Add("b");
    Frames(1);
    EXPECT_EQ(Cells(), "c00 a10 b01 ");
    // A hidden child gives up its cell and the others move up; with-hidden below makes it hold its
    // cell again, so b goes back to column 1.
    m_grid->Object().ChildAt(0)->SetActive(false);
    Frames(1);
    EXPECT_EQ(Cells(), "a00 b10 ");
    Destroy(m_grid->Object().ChildAt(1));
    m_grid->Layout();
    EXPECT_EQ(Cells(), "b00 ");
    SetField(*m_grid, "with-hidden", "true");
    Frames(1);
    EXPECT_EQ(Cells(), "b10 ");
}

TEST_F(GridTest, LeavesAloneWhatDoesNotChange) {
    const auto row = Add("a");
    Frames(1);
    // Moving a child is no reason for a new layout, but switching it off and on is, even within
    // one frame.
    row->SetPosition({300, 300});
    Frames(5);
    EXPECT_EQ(row->Position(), Vec3(300, 300));
    row->SetActive(false);
    row->SetActive(true);
    Frames(1);
    EXPECT_EQ(row->Position(), Vec3());
    m_grid->SetEnabled(false);
    row->SetPosition({300, 300});
    Add("b");
    Frames(1);
    EXPECT_EQ(row->Position(), Vec3(300, 300));
    m_grid->SetEnabled(true);  // lays out at once
    EXPECT_EQ(Cells(), "a00 b10 ");
}

TEST_F(GridTest, OrdersAndFills) {
    for (const char* name : {"10", "9", "B", "a", "9"}) Add(name);
    m_grid->SetOrder(GridOrder::Name);
    m_grid->Layout();
    // Names compare character by character: "10" before "9", and capitals before small letters.
    // The two equal names keep their child order.
    EXPECT_EQ(Cells(), "1000 910 B11 a02 901 ");
    m_grid->SetOrder(GridOrder::Height);
    m_grid->SetPerLine(1);
    // By height, "a" at 5 comes first. "10" and the first "9" tie at 0, "B" and the last "9" at
    // -20, and ties keep the child order.
    m_grid->Object().ChildAt(3)->SetPosition({0, 5});  // to the top
    m_grid->Layout();
    EXPECT_EQ(Cells(), "1001 902 B03 a00 904 ");
}

TEST_F(GridTest, SlidesWhatWasThrownAbout) {
    const auto card = Add("a");
    m_grid->SetSlide(0.5f);
    // The first layout puts the card in its cell without a slide; later ones take their time.
    Frames(1);
    EXPECT_EQ(card->Position(), Vec3());
    card->SetPosition({-3200, 800});
    m_grid->LayoutLater();
    Frames(10);
    EXPECT_LT(card->Position().x, -100);
    EXPECT_GT(card->Position().x, -3200);
    Frames(21);
    EXPECT_EQ(card->Position(), Vec3());
}

TEST_F(GridTest, ADraggedRowKeepsItsCellAndComesBack) {
    const auto row = Add("a");
    Add("b");
    row->Add<DragItem>();
    Frames(1);
    Press({0, 0});
    MoveTo({0, 100});
    // A layout during the drag neither pulls the row back nor gives its cell to b.
    m_grid->Layout();
    EXPECT_EQ(row->Position(), Vec3(0, 100));
    Release({0, 100});
    EXPECT_EQ(Cells(), "a00 b10 ");
    row->Get<DragItem>()->SetDragsCopy(true);
    Press({0, 0});
    MoveTo({0, 100});
    // The copy is a child of the grid too, but gets no cell: at y 100 it reads as row -5, and b
    // stays where it was.
    EXPECT_EQ(Cells(), "a00 b10 a(Clone)0-5 ");
}

}  // namespace
