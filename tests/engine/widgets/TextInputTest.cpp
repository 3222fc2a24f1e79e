/*
 * Types, edits, taps and composes text in a TextInput and checks its value, what its label shows
 * and the events it sends. Keys and text are fed to Input and take effect when Frame() begins the
 * input frame and steps the world, so the helpers each end with a frame. Most tests need no more
 * than the bare object; those that tap call Show() first, which puts it on a stage with camera,
 * panel and collider. The handlers in the fixture collect each changed value in changes and count
 * the submits.
 */
#include <gtest/gtest.h>

#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/input/Collider.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextInput.h"
#include "tests/engine/Fields.h"

namespace {

using Key = Input::Key;

class TextInputTest : public testing::Test {
protected:
    TextInputTest() {
        Input::Reset();
        input->onChange.Add(Action<Ref<TextInput>>::Do(object.Get(), [this](Ref<TextInput> changed) {
            // The bar after each value makes an empty one visible: text, nothing, text reads
            // "小明||小明|".
            changes += changed->Value() + "|";
            if (rewrites) changed->SetValue(changed->Value() + "!");
        }));
        input->onSubmit.Add(Action<Ref<TextInput>>::Do(object.Get(), [this] { ++submits; }));
    }
    void Frame() {
        Input::BeginFrame();
        world.Step();
    }
    void Type(std::string_view text) {
        Input::FeedText(text);
        Frame();
    }
    void Press(Key key, bool shift = false, bool control = false) {
        // Key down and key up are fed together and both belong to the same frame.
        Input::FeedKey({key, true, shift, control});
        Input::FeedKey({key, false, shift, control});
        Frame();
    }

    void Show() {
        const auto stage = SceneObject::Create("Stage");
        SceneObject::Create("Camera")->Add<Camera>();
        stage->Add<Stage>();
        stage->Add<Panel>();
        object->SetParent(stage);
        object->Add<Collider>();
    }
    // The place is given in the object's own units and converted for each phase, in case the
    // object has moved in between.
    void Tap(Vec2 place) {
        for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
            Input::FeedPointer(0, phase, Screen::WorldToPixels(object->ToWorld().Point(place)));
            Frame();
        }
    }

    // The world comes first, as the objects below are created in it, and the label is there before
    // the input that shows its value in it.
    World world;
    Ref<SceneObject> object = SceneObject::Create("Input");
    Ref<Label> label = SceneObject::Create("Label", object)->Add<Label>();
    Ref<TextInput> input = object->Add<TextInput>();
    std::string changes;
    int submits = 0;
    bool rewrites = false;
};

TEST_F(TextInputTest, TellsOfEachChangeOnce) {
    input->SetValue("小明");
    EXPECT_EQ(changes, "小明|");
    input->SetValue("小明");
    EXPECT_EQ(changes, "小明|");
    input->SetValue("");
    input->SetValue("小明");
    EXPECT_EQ(changes, "小明||小明|");

    changes.clear();
    rewrites = true;  // a handler may set the value, and isn't called for that
    input->SetValue("a");
    EXPECT_EQ(input->Value(), "a!");
    EXPECT_EQ(label->Text(), "a!");
    // The handler's own "a!" reaches the value and the label but isn't told, or the handler would
    // call itself without end.
    EXPECT_EQ(changes, "a|");
}

TEST_F(TextInputTest, ItsLabelShowsTheBareValue) {
    input->SetDefaultText("輸入名字");
    EXPECT_EQ(label->Text(), "輸入名字");
    input->Focus();
    Type("[FF0000]a");
    EXPECT_EQ(label->Text(), "[FF0000]a");
    // Far to the right the answer is the end of the text: 8 characters of the mark and the "a"
    // make 9. Were the mark read as a colour, it would be 1.
    EXPECT_EQ(label->CharacterAt({1e6f, 0}), 9);  // marks are text here
    // Text still being composed belongs neither to the value nor to the label's text until it is
    // typed for good.
    Input::FeedComposition("ㄇㄧㄥ");
    Frame();
    EXPECT_EQ(label->Text(), "[FF0000]a");
    EXPECT_EQ(input->Value(), "[FF0000]a");
    Input::FeedComposition("");
    Type("明");
    EXPECT_EQ(input->Value(), "[FF0000]a明");
    input->SetValue("");
    // The default text comes back as soon as the value is empty, even with the focus.
    EXPECT_EQ(label->Text(), "輸入名字");
}

TEST_F(TextInputTest, HidesPasswords) {
    input->SetPassword(true);
    input->Focus();
    Type("密碼1");
    EXPECT_EQ(input->Value(), "密碼1");
    // One star for each character, not for each byte.
    EXPECT_EQ(label->Text(), "***");
    // Type() here is the component's own, which lists its fields, not the fixture's helper. No
    // field may write the password out, wherever fields are saved.
    for (const auto& field : input->Type().Fields())
        EXPECT_EQ(field->Write(*input).find("密碼"), std::string::npos) << field->Name();
    App::SetClipboard("before");
    Press(Key::A, false, true);
    Press(Key::C, false, true);
    Press(Key::X, false, true);
    // Neither copy nor cut touches the clipboard, and the cut leaves the value whole.
    EXPECT_EQ(App::Clipboard(), "before");
    EXPECT_EQ(input->Value(), "密碼1");
}

TEST_F(TextInputTest, EditsAroundTheCaret) {
    input->Focus();
    Type("一二三");
    Press(Key::Left);
    // The caret stands between 二 and 三, and one press removes the whole character in front of it.
    Press(Key::Backspace);
    EXPECT_EQ(input->Value(), "一三");
    Type("ab");
    EXPECT_EQ(input->Value(), "一ab三");
    Press(Key::Home);
    // Delete takes 一 behind the caret, which then stands at the very start.
    Press(Key::Delete);
    Press(Key::Backspace);  // nothing in front
    EXPECT_EQ(input->Value(), "ab三");
    Press(Key::Right, true);
    Press(Key::Right, true);
    Press(Key::X, false, true);
    EXPECT_EQ(input->Value(), "三");
    EXPECT_EQ(App::Clipboard(), "ab");
    Press(Key::End);
    // A line break and other control characters each become a space when pasted: x, space, y,
    // space.
    App::SetClipboard("x\ny\x01");
    Press(Key::V, false, true);
    EXPECT_EQ(input->Value(), "三x y ");
    Press(Key::A, false, true);
    Type("z");
    EXPECT_EQ(input->Value(), "z");
}

TEST_F(TextInputTest, KeepsToItsLimit) {
    input->SetLimit(3);
    input->SetValue("一二三四");
    input->Focus();
    Frame();
    Type("五");
    // At four characters of three allowed, typing adds nothing. One Backspace brings it to three,
    // which is still full, so the next 五 is refused as well.
    EXPECT_EQ(input->Value(), "一二三四") << "what code has set is never cut";
    Press(Key::Backspace);
    Type("五");
    EXPECT_EQ(input->Value(), "一二三");
    // The selected 三 makes room for one character: 五 takes its place and 六 no longer fits.
    Press(Key::Left, true);
    Type("五六");
    EXPECT_EQ(input->Value(), "一二五");
}

TEST_F(TextInputTest, PushesAListAroundItAlongWithItsCaret) {
    const auto list = SceneObject::Create("List")->Add<ScrollView>();
    const auto panel = list->Object().Get<Panel>();
    panel->SetClips(true);
    panel->SetClipSize({200, 60});
    panel->SetClipSoftness({0, 0});
    object->SetParent(&list->Object());
    // With its pivot at the top and its y at 30, the label starts at the window's upper edge and
    // grows downwards as lines are added.
    label->SetPivot(Pivot::Top);
    label->SetOverflow(Overflow::ResizeHeight);
    label->SetSize(200, 60);
    label->Object().SetPosition({0, 30});
    input->Focus();
    Frame();
    Type(std::string(200, 'm'));
    ASSERT_GT(label->Height(), 100);
    // The caret is in the last line, so the list moves up by all that doesn't fit into the window
    // of 60, and Home brings it back.
    EXPECT_NEAR(list->Object().Position().y, label->Height() - 60, 2);
    Press(Key::Home);
    EXPECT_NEAR(list->Object().Position().y, 0, 2);
}

TEST_F(TextInputTest, OnlyTheFocusedOneTakesText) {
    Type("a");
    EXPECT_EQ(input->Value(), "");
    input->Focus();
    Press(Key::Enter);
    EXPECT_EQ(submits, 1);
    EXPECT_TRUE(input->HasFocus());
    input->SetEnabled(false);
    // Disabling takes the focus away at once, and text fed later goes nowhere.
    EXPECT_FALSE(input->HasFocus());
    Type("a");
    EXPECT_EQ(input->Value(), "");
}

TEST_F(TextInputTest, TabGoesAroundTheForm) {
    const auto form = SceneObject::Create("Form");
    form->Add<Panel>();
    Ref<TextInput> inputs[3];
    for (auto& one : inputs) one = SceneObject::Create("Input", form)->Add<TextInput>();
    // The middle one is hidden and gets passed over, so Tab goes from 0 to 2 and around to 0
    // again, and with shift back to 2. The fixture's own input lies outside the form and isn't
    // visited.
    inputs[1]->Object().SetActive(false);
    inputs[0]->Focus();
    const auto tab = [&](bool shift) {
        Press(Key::Tab, shift);
        Frame();
    };
    tab(false);
    EXPECT_TRUE(inputs[2]->HasFocus());
    tab(false);
    EXPECT_TRUE(inputs[0]->HasFocus());
    tab(true);
    EXPECT_TRUE(inputs[2]->HasFocus());
}

TEST_F(TextInputTest, SubmitsOnceWhereTheTemplateEndsTyping) {
    const auto other = SceneObject::Create("Other")->Add<TextInput>();
    SetField(*input, "submits-on-unfocus", "true");
    input->Focus();
    Press(Key::Enter);
    // Enter submits and also takes the focus away; the loss of focus must not submit a second
    // time.
    EXPECT_EQ(submits, 1);
    EXPECT_FALSE(input->HasFocus());
    input->Focus();
    other->Focus();
    EXPECT_EQ(submits, 2);  // before the tap that took the focus does anything else
    input->Focus();
    // Being switched off is no submit, although the focus goes with it.
    object->SetActive(false);
    Frame();
    EXPECT_EQ(submits, 2);
}

TEST_F(TextInputTest, ATapSetsTheCaretWhereTheTextWasSeen) {
    Show();
    label->SetSize(80, 20);
    input->SetValue("0123456789一二三四五六七八九十");  // of which only the beginning is
    for (int i = 0; i < 2; ++i) {
        // The label is 80 wide, so -39 and 39 lie just inside its edges. A tap on the left must
        // put the caret in front of the first character, which works only if the text is seen from
        // its beginning.
        Tap({-39, 0});
        Type("a");
        EXPECT_EQ(input->Value().substr(0, size_t(i) + 2), std::string(size_t(i) + 1, 'a') + "0");
        Press(Key::End);  // which scrolls
        // After End the last characters are in view, so the same label's right edge now means the
        // end of the text.
        Tap({39, 0});
        Type("z");
        EXPECT_TRUE(input->Value().ends_with("z"));
        Press(Key::Backspace);
        // Without the focus the beginning has to be shown again; the second round, which expects
        // "aa0", depends on it.
        input->Unfocus();
    }
}

TEST_F(TextInputTest, ATapTakesAlongWhatIsBeingComposed) {
    Show();
    label->SetSize(200, 20);
    input->Focus();
    Type("一二三四五六");
    const auto tapBefore = [&](int shown) {
        const Rect place = label->CaretRect(shown);
        Tap({place.left, place.Center().y});
    };
    // Tells letters from Chinese characters by their width, the distance between two neighbouring
    // caret places, and so finds where "ni" is shown.
    const auto isLatin = [&](int shown) {
        return label->CaretRect(shown + 1).left - label->CaretRect(shown).left < 15;
    };
    tapBefore(2);
    Input::FeedComposition("ni");
    Frame();
    EXPECT_TRUE(isLatin(2) && isLatin(3));
    // Place 6 counts the two composed letters, so it lies behind 四. The letters leave places 2 and
    // 3, 三 and 四 move up, and "ni" is now at 4 and 5.
    tapBefore(6);  // 一二ni三四|五六
    EXPECT_TRUE(!isLatin(2) && !isLatin(3) && isLatin(4) && isLatin(5));
    // A tap within the composed letters changes nothing; the next one, behind 一, moves them to
    // places 1 and 2.
    tapBefore(5);  // on the syllable itself
    tapBefore(1);
    EXPECT_TRUE(isLatin(1) && isLatin(2) && !isLatin(4));
    Input::FeedComposition("");
    Type("你");
    // The finished character lands where the composition was last taken.
    EXPECT_EQ(input->Value(), "一你二三四五六");
}

TEST_F(TextInputTest, TheSelectionStaysOnItsTextWhileOtherIsComposed) {
    Show();
    label->SetSize(200, 20);
    input->Focus();
    Type("一二三四五六");
    // Two steps left put the caret behind 四, and two more with shift select 三四, which leaves the
    // caret in front of 三.
    for (const Key key : {Key::Left, Key::Left}) Press(key);
    for (const Key key : {Key::Left, Key::Left}) Press(key, /*shift=*/true);
    Input::FeedComposition("ni");
    Frame();  // 一二ni[三四]五六
    Quads quads;
    label->Draw(quads);
    const auto& first = quads.vertices.front();  // the selection lies below the letters
    // The composed "ni" stands before the selected text, so the highlight has to begin at shown
    // place 4, not at 2 as in the value.
    EXPECT_NEAR(first.place.x, label->CaretRect(4).left, 1);
    Type("你");
    // Only the finished text replaces the selection.
    EXPECT_EQ(input->Value(), "一二你五六");
}

TEST_F(TextInputTest, AFirstTapSelectsWhatIsTypedAnewButNotWhatWasJustTyped) {
    Show();
    SetField(*input, "selects-all", "true");
    const auto tap = [&] { Tap({}); };
    input->SetValue("12");
    tap();
    // The first tap gives the focus and selects all, so "3" replaces "12".
    Type("3");
    EXPECT_EQ(input->Value(), "3");
    tap();
    Type("4");
    // Now the field has the focus and was just typed in, so the tap only sets the caret. The size
    // is checked, not the order, which depends on where the tap fell.
    EXPECT_EQ(input->Value().size(), 2u);

    input->Unfocus();
    input->Focus();  // as the tab key does
    Type("56");
    EXPECT_EQ(input->Value(), "56");
    tap();
    Type("7");
    // Focus by code selects all just as a tap does, but a tap after typing doesn't: "7" joins
    // "56".
    EXPECT_EQ(input->Value().size(), 3u);
}

TEST_F(TextInputTest, ACopyHasALabelOfItsOwn) {
    input->SetDefaultText("名字");
    input->SetValue("甲");
    const auto copy = object->Copy(nullptr)->Get<TextInput>();
    copy->SetValue("乙");
    // Had the copy kept a reference to the first label, its 乙 would show up here.
    EXPECT_EQ(label->Text(), "甲");
    EXPECT_EQ(copy->GetLabel()->Text(), "乙");
    copy->SetValue("");
    // The default text is copied too, though the first label showed a value at the time.
    EXPECT_EQ(copy->GetLabel()->Text(), "名字");
}

}  // namespace
