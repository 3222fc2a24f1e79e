/*
 * A TextList keeps paragraphs and gives its label on the same object those that are in sight,
 * joined by U+2029. The tests add numbers as paragraphs and read the label's text to see which
 * lines show. The view follows the newest line unless it was scrolled up; Scrolled goes from 0 at
 * the oldest to 1 at the newest. Scrolling comes by call, finger or wheel, and a new label size
 * takes effect with the next world step.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"

namespace {

// Four lines of five ideographs are in sight.
class TextListTest : public testing::Test {
protected:
    TextListTest() { label->SetSize(100, 20 + 3 * 24); }
    void AddNumbered(int from, int to) {
        for (int i = from; i <= to; ++i) list->Add(std::to_string(i));
    }
    std::string Seen() const { return label->Text(); }

    World world;
    Ref<SceneObject> object = SceneObject::Create("List");
    // The order counts: the object comes first, and the label is there before the list that writes
    // to it.
    Ref<Label> label = object->Add<Label>();
    Ref<TextList> list = object->Add<TextList>();
};

TEST_F(TextListTest, ShowsTheNewestUnlessScrolledUp) {
    AddNumbered(1, 3);
    EXPECT_EQ(Seen(), "1\u20292\u20293");
    EXPECT_EQ(list->Scrolled(), 1);
    AddNumbered(4, 10);
    EXPECT_EQ(Seen(), "7\u20298\u20299\u202910");
    list->ScrollLines(-2);
    // Two lines up from 7 to 10.
    EXPECT_EQ(Seen(), "5\u20296\u20297\u20298");
    AddNumbered(11, 12);
    EXPECT_EQ(Seen(), "5\u20296\u20297\u20298");
    list->SetScrolled(0);
    EXPECT_EQ(Seen(), "1\u20292\u20293\u20294");
    list->ScrollLines(1000);
    EXPECT_EQ(list->Scrolled(), 1);
    AddNumbered(13, 13);
    EXPECT_EQ(Seen(), "10\u202911\u202912\u202913");
}

TEST_F(TextListTest, KeepsTheLatestAndThePlaceOfTheReader) {
    AddNumbered(1, 100);
    list->SetScrolled(0.5);
    const std::string before = Seen();
    AddNumbered(101, 110);
    // The oldest ten were dropped, yet the reader in the middle sees the same lines.
    EXPECT_EQ(list->Count(), 100);
    EXPECT_EQ(Seen(), before);
    list->Clear();
    EXPECT_EQ(Seen(), "");
    AddNumbered(1, 1);
    EXPECT_EQ(Seen(), "1");
}

TEST_F(TextListTest, CutsLongParagraphsByLinesAndEndsTheirMarks) {
    list->Add("[FF0000][b]一二三四五六七八九十一二三四五");  // three lines
    AddNumbered(1, 3);
    EXPECT_EQ(label->LineCount(), 4);
    const auto widthOf = [&](int first, int last) { return label->RangeRects(first, last).at(0).Width(); };
    // The paragraph has 15 characters and a separator, so the "1" behind it is at 16.
    const float plain = widthOf(16, 17);
    list->Clear();
    AddNumbered(1, 1);
    EXPECT_EQ(widthOf(0, 1), plain);  // no longer bold
}

TEST_F(TextListTest, FollowsTheShapeOfItsLabel) {
    list->Add("一二三四五六七八九十");
    AddNumbered(1, 3);
    EXPECT_EQ(label->LineCount(), 4);
    // At 100 wide there were five lines for four places. Now the ten ideographs fit on one line,
    // and all four lines have room.
    label->SetSize(200, 20 + 4 * 24);
    world.Step();
    EXPECT_EQ(label->LineCount(), 4);
    EXPECT_EQ(list->Scrolled(), 1);
}

TEST_F(TextListTest, FollowsTheFinger) {
    Input::Reset();
    Screen::SetPixelSize(800, 450);
    SceneObject::Create("Camera")->Add<Camera>();
    const auto stage = SceneObject::Create("Stage");
    stage->Add<Stage>();
    stage->Add<Panel>();
    object->SetParent(stage);
    object->Add<Collider>();
    AddNumbered(1, 10);
    const auto drag = [&](Input::Phase phase, float y) {
        // Input takes what was fed when its frame begins, and the step then lets the objects act
        // on it.
        Input::FeedPointer(0, phase, {400, y});
        Input::BeginFrame();
        world.Step();
    };
    drag(Input::Phase::Began, 225);
    drag(Input::Phase::Moved, 225 + 24);
    drag(Input::Phase::Moved, 225 + 48);
    // 48 pixels are two lines of 24, and pulling down brings older ones.
    EXPECT_EQ(Seen(), "5\u20296\u20297\u20298");
    drag(Input::Phase::Moved, 225);
    EXPECT_EQ(list->Scrolled(), 1);
    drag(Input::Phase::Ended, 225);
    Input::FeedWheel(1);
    // The wheel has no place of its own, so the pointer is put over the list.
    Input::FeedPointer(-1, Input::Phase::Moved, {400, 225});
    Input::BeginFrame();
    EXPECT_EQ(Seen(), "6\u20297\u20298\u20299");
}

}  // namespace
