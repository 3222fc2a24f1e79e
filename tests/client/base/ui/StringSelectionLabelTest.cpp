/*
 * Marks text in a label with the mouse and checks what Control+C puts on the clipboard. The text
 * is copied without its colour marks, and only while no input field has the keyboard.
 */
#include "client/base/ui/StringSelectionLabel.h"
#include "engine/app/App.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"
#include "tests/engine/input/Finger.h"

namespace {

constexpr int kMouse = -1;

class StringSelectionTest : public FingerTest {
protected:
    // What Control+C copies; "before" when nothing does.
    std::string Copied() {
        // A known text goes in first, so that a key press without effect can be told from a copy.
        App::SetClipboard("before");
        Input::FeedKey({Input::Key::C, true, false, true});
        Frames(1);
        return App::Clipboard();
    }
    Ref<Label> m_label = [this] {
        const auto object = SceneObject::Create("Text", m_panel);
        const auto label = object->Add<Label>();
        label->SetSize(200, 30);
        label->SetText("明天[FF0000]八点[-]维护");
        object->Add<Collider>();
        object->Add<StringSelectionLabel>();
        return label;
    }();
};

TEST_F(StringSelectionTest, CopiesWhatTheMouseHasMarked) {
    Frames(1);
    EXPECT_EQ(Copied(), "before");
    // The label is 200 wide around 0, so a drag from -99 to 99 covers the whole text.
    Press({-99, 0}, kMouse);
    EXPECT_EQ(Copied(), "before") << "nothing is marked yet";
    MoveTo({99, 0}, kMouse);
    Release({99, 0}, kMouse);
    Frames(3);
    EXPECT_EQ(Copied(), "明天八点维护");
}

TEST_F(StringSelectionTest, LeavesTheKeysToWhoTypes) {
    const auto field = Box("Field", {0, 100}, {200, 30});
    field->Add<Label>();
    field->Add<TextInput>();
    Tap({0, 100}, kMouse);
    Press({-99, 0}, kMouse);
    MoveTo({99, 0}, kMouse);
    Release({99, 0}, kMouse);
    EXPECT_EQ(Copied(), "明天八点维护");
    // Tapping the field gives it the keys again, so the label no longer copies.
    Tap({0, 100}, kMouse);
    EXPECT_EQ(Copied(), "before");
}

}  // namespace
