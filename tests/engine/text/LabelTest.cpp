/*
 * Labels are measured, broken into lines, asked for places and links, and drawn as quads with
 * letters from shared textures. The fixture builds a stage with a panel, and Make puts each label
 * on whatever panel is current, which some tests exchange. Places count the characters left after
 * marks are taken out, and y points up, so later lines lie lower. At the usual font size of 20 an
 * ideograph is 20 wide, and each further line adds 24 to the height. The tests on room for letters
 * also need world steps and frame builds in turn.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"

namespace {

// Every ideograph is as wide as the font size, so widths are easy to tell.
class LabelTest : public testing::Test {
protected:
    LabelTest() {
        stage->Add<Stage>();
        panel = SceneObject::Create("Panel", stage)->Add<Panel>();
    }
    Ref<Label> Make(std::string text, Overflow overflow = Overflow::Resize) {
        const auto label = SceneObject::Create("Label", &panel->Object())->Add<Label>();
        label->SetOverflow(overflow);
        label->SetText(std::move(text));
        return label;
    }
    // What stands on each line, by its characters.
    static std::vector<int> LineEnds(const Label& label) {
        std::vector<int> ends;
        // A point far to the right and below gives the last place of the text. A place starts a
        // line when its caret is lower than the one before, so "一二三四五六" at width 60 gives 0 and 3.
        for (int place = 0; place <= label.CharacterAt({1e6f, -1e6f}); ++place) {
            if (place == 0 || label.CaretRect(place).top < label.CaretRect(place - 1).top)
                ends.push_back(place);
        }
        return ends;
    }

    World world;
    Ref<SceneObject> stage = SceneObject::Create("Stage");
    Ref<Panel> panel;
};

TEST_F(LabelTest, MarksAreTakenOut) {
    const struct {
        std::string text, plain;
    } cases[] = {
        {"[FF0000]紅[-]字", "紅字"},
        {"[ff0000C0]a[FFFFFF]b", "ab"},
        {"[[FF0000]name[FFFFFF]]", "[name]"},
        {"[ name ]", "[ name ]"},
        {"[b]a[/b][i]b[/i][u]c[/u][s]d[/s]", "abcd"},
        {"[u][url=小明]小明[/url][/u]", "小明"},
        {"[url=never closed", "[url=never closed"},
        {"[url=a]never closed", "never closed"},
        {"[GG0000] [FF00] [FF00000] [B] [/x] [] [", "[GG0000] [FF00] [FF00000] [B] [/x] [] ["},
        {"[[[-][[b]", "[[["},
        {"", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(StripMarks(c.text), c.plain);
        // The label must leave out the same marks as StripMarks, or the sizes would differ. In
        // "[[[-][[b]" only "[-]" and "[b]" are marks, and three brackets stay.
        EXPECT_EQ(Make(c.text)->PrintedSize(), Make(c.plain)->PrintedSize()) << c.text;
    }
}

char32_t g_next = U'一';  // a repeated test needs glyphs that are new

std::string NewLetters(size_t count) {
    std::string text;
    while (count--) Utf8::Append(text, g_next++);
    return text;
}

size_t Letters(const Panel& panel) {
    size_t count = 0;
    // Quads with a texture one pixel wide aren't letters, so only those that found room in a real
    // one are counted.
    for (const Quads::Run& run : panel.Built().runs) count += run.texture->Width() > 1 ? run.count : 0;
    return count;
}

TEST_F(LabelTest, NamesThatStayDoNotUseUpTheRoomForLetters) {
    // As on a square where people stay while others chat for hours: each name was drawn with the letters of
    // its time.
    Screen::SetPixelSize(1280, 720);
    constexpr size_t kLetters = 40;
    const auto write = [&](size_t letters) {
        const auto label = Make(NewLetters(letters));
        label->SetFontSize(120);
        return label;
    };
    Frame frame;
    const Ref<Panel> chat = panel;
    std::vector<Ref<Panel>> names;
    for (int people = 0; people < 80; ++people) {
        const auto line = write(kLetters);
        frame.Build();
        ASSERT_EQ(Letters(*chat), kLetters) << people;
        Destroy(line);
        // Make uses the current panel, so it is changed for the name and set back for the next
        // line of chat.
        panel = names.emplace_back(SceneObject::Create("Name", stage)->Add<Panel>());
        write(1);
        panel = chat;
        // A second passes in each round. In all, 3200 letters of chat come and go, while only 80
        // letters of names stay in use.
        for (int i = 0; i < 60; ++i) world.Step(), frame.Build();
    }
    // The names weren't written again, so making room must not have cost them their letters.
    for (const auto& name : names) EXPECT_EQ(Letters(*name), 1u);
}

TEST_F(LabelTest, LettersThatFoundNoRoomComeWhenThereIsSome) {
    Screen::SetPixelSize(1280, 720);
    Frame frame;
    // The title gets a panel of its own, so its letters can be counted apart and it stays when the
    // greedy one is switched off.
    const Ref<Panel> greedy = std::exchange(panel, SceneObject::Create("Panel", stage)->Add<Panel>());
    const auto title = Make("");
    panel = greedy;
    Make(NewLetters(2000))->SetFontSize(120);
    frame.Build();
    EXPECT_LT(Letters(*greedy), 2000u);
    title->SetText(NewLetters(3));
    frame.Build();
    EXPECT_EQ(Letters(*title->GetPanel()), 0u);

    greedy->Object().SetActive(false);
    // The title isn't touched any more: it must try again by itself once the others' letters are
    // no longer used.
    for (int i = 0; i < 130; ++i) world.Step(), frame.Build();
    EXPECT_EQ(Letters(*title->GetPanel()), 3u);
}

TEST_F(LabelTest, SizesAreRightAtOnce) {
    const auto label = Make("一二三");
    EXPECT_EQ(label->Width(), 60);
    EXPECT_EQ(label->Height(), 20);
    label->SetText("一二三四\n五");
    EXPECT_EQ(label->Width(), 80);
    // Two lines: 20 for the first and 24 for the second.
    EXPECT_EQ(label->Height(), 44);
    label->SetFontSize(10);
    EXPECT_EQ(label->Width(), 40);
    // Two ideographs of size 10 fit, so the four take two lines and the one after the line feed a
    // third.
    label->SetMaxWidth(20);
    EXPECT_EQ(label->Width(), 20);
    EXPECT_EQ(label->LineCount(), 3);
    label->SetText("");
    EXPECT_EQ(label->Width(), 0);
    // Without text there is still the height of one line.
    EXPECT_EQ(label->Height(), 10);
}

TEST_F(LabelTest, OverflowDecidesOnBoxAndLetters) {
    const std::string text = "一二三四五六七八九十";  // 200 wide
    auto label = Make(text, Overflow::ResizeHeight);
    label->SetSize(60, 10);
    EXPECT_EQ(label->Width(), 60);
    // Three of the ten fit on a line, which makes four lines.
    EXPECT_EQ(label->Height(), 20 + 3 * 24);

    label = Make(text, Overflow::Clamp);
    label->SetSize(60, 50);
    // Two lines take 44 of the 50, and a third would need 68.
    EXPECT_EQ(label->LineCount(), 2);
    EXPECT_EQ(label->Height(), 50);

    label = Make(text, Overflow::Shrink);
    label->SetSize(100, 20);
    // Half the size makes 200 fit into 100. Two lines at that size would need more than the height
    // of 20, as there is space between them.
    EXPECT_EQ(label->PrintedSize(), (Vec2{100, 10}));
    EXPECT_EQ(label->NaturalSize(), (Vec2{200, 20}));
    label->MakeNatural();
    EXPECT_EQ(label->PrintedSize(), (Vec2{200, 20}));
    label->SetMaxLines(1);
    label->SetSize(50, 50);
    EXPECT_EQ(label->LineCount(), 1);
}

TEST_F(LabelTest, ACursorGoesWhereNobodySawTheText) {
    const auto label = Make("一二三四五六七八九十一二三四五六七八九十", Overflow::Clamp);
    label->SetSize(60, 20);
    const auto left = [&] { return label->CharacterAt(label->Object().ToWorld().Point({-30, 0})); };
    EXPECT_EQ(label->PrintedSize(), (Vec2{400, 20}));
    EXPECT_EQ(left(), 0);
    label->SetCursor(Label::Cursor{.place = 20, .anchor = 20});
    // With the cursor at the end the text moves left until the last three characters fill the box:
    // 20 - 3 = 17.
    EXPECT_EQ(left(), 17);
    EXPECT_EQ(label->RangeRects(0, 20).at(0).left, -30);  // nothing is marked beside the box
    // The first ten now lie wholly to the left of the box.
    EXPECT_EQ(label->RangeRects(0, 10).size(), 0u);
}

TEST_F(LabelTest, LinesEndWhereReadersExpectIt) {
    // In "一二三，四五" three would fit, but the comma would then begin a line, so 三 goes down with it
    // and the second line starts at 2. An opening bracket moves down likewise, and "abc" isn't
    // split between two ideographs.
    const struct {
        std::string text;
        int width;
        std::vector<int> starts;
    } cases[] = {
        {"一二三四五六", 60, {0, 3}},     {"一二三，四五", 60, {0, 2, 5}},  // no comma in front
        {"一二「三」四", 60, {0, 2, 5}},  // and no lonely bracket at the end
        {"，，，，，，", 60, {0, 3}},     // unless nothing else is left
        {"a bb ccc dddd", 50, {0, 5, 9}}, {"一abc二", 40, {0, 1, 4}},
        {"一二\n\n三", 60, {0, 3, 4}},    {"一二三\n四", 60, {0, 4}},  // a full line and its feed are one end
    };
    for (const auto& c : cases) {
        const auto label = Make(c.text);
        label->SetMaxWidth(c.width);
        EXPECT_EQ(LineEnds(*label), c.starts) << c.text;
    }
}

TEST_F(LabelTest, FindsLinksAndCharacters) {
    const auto label = Make("ab[u][url=小明]一二[/url][/u]三\n四[url=x]五[/url]");
    // Now x counts from the left edge and y is negative going down: the first line is from 0 to
    // -20 and the second from -24 to -44.
    label->SetPivot(Pivot::TopLeft);
    const float two = label->CaretRect(2).left;  // where the link begins
    const auto at = [&](float x, float y) { return label->Object().ToWorld().Point({x, y}); };
    EXPECT_EQ(label->LinkAt(at(two - 2, -10)), "");
    EXPECT_EQ(label->LinkAt(at(two + 2, -10)), "小明");
    EXPECT_EQ(label->LinkAt(at(two + 38, -2)), "小明");
    EXPECT_EQ(label->LinkAt(at(two + 42, -10)), "");
    EXPECT_EQ(label->LinkAt(at(30, -34)), "x");
    EXPECT_EQ(label->LinkAt(at(30, 10)), "");
    EXPECT_EQ(label->LinkAt(at(30, -100)), "");
    EXPECT_EQ(label->LinkAt(at(-5, -10)), "");

    // The nearer edge wins: 9 of 20 is still before the character, and 11 is behind it.
    EXPECT_EQ(label->CharacterAt(at(two + 9, -10)), 2);
    EXPECT_EQ(label->CharacterAt(at(two + 11, -10)), 3);
    EXPECT_EQ(label->CharacterAt(at(1000, -10)), 5);  // before the line feed
    EXPECT_EQ(label->CharacterAt(at(1000, -1000)), 8);
    // The range crosses the line feed at 5, so there is a rectangle on each line.
    EXPECT_EQ(label->RangeRects(3, 7).size(), 2u);
    EXPECT_EQ(label->RangeRects(4, 4).size(), 0u);
    // Ends outside the text are moved to its own ends.
    EXPECT_EQ(label->RangeRects(-5, 100).size(), 2u);
}

// Nothing is compared here: it is enough that each call comes back, and in reasonable time.
TEST_F(LabelTest, TakesAnyText) {
    std::string bytes;
    for (int i = 0; i < 20000; ++i) bytes += static_cast<char>((i * 7919) >> 3);
    const std::string brackets(100000, '[');
    std::string links, marks;
    // None of these is closed. Looking for the end anew from each would read about a billion
    // characters.
    for (int i = 0; i < 20000; ++i) links += "[url=";
    for (int i = 0; i < 20000; ++i) marks += "[FF0000][b]x";
    for (const auto& text :
         {bytes, brackets, links, marks, std::string("\0\r\t\x7F", 4), std::string("\xF0")}) {
        for (const auto overflow : {Overflow::Shrink, Overflow::Clamp, Overflow::ResizeHeight}) {
            const auto label = Make(text, overflow);
            Quads quads;
            label->Draw(quads);
            label->CaretRect(1 << 30);
            label->CaretRect(-1);
            label->LinkAt({});
        }
    }
}

TEST_F(LabelTest, DrawsForThePixelsOfTheWindow) {
    const auto quadsAt = [&](int width, int height) {
        Screen::SetPixelSize(width, height);
        Quads quads;
        Make("字")->Draw(quads);
        return quads;
    };
    const Quads small = quadsAt(800, 450), large = quadsAt(1600, 900);
    // One letter is one quad, and its corners 0 and 2 lie opposite each other.
    ASSERT_EQ(small.vertices.size(), 4u);
    const auto size = [](const Quads& quads) { return quads.vertices[2].place - quads.vertices[0].place; };
    const auto pixels = [](const Quads& quads) {
        const Vec2 part = quads.vertices[2].picture - quads.vertices[0].picture;
        return std::abs(part.x) * static_cast<float>(quads.runs[0].texture->Width());
    };
    EXPECT_NEAR(size(small).x, size(large).x, 1);
    // The letter is as large on the stage in both windows, but has one pixel for each unit in the
    // small one and two in the large one, so it stays sharp.
    EXPECT_NEAR(size(small).x, pixels(small), 0.01);
    EXPECT_NEAR(size(large).x, pixels(large) / 2, 0.01);
}

TEST_F(LabelTest, ATextWithoutEndIsCutOff) {
    const std::string text(3000000, 'x');
    Make(text);
    panel->Build();
    // A quad has four vertices, so 100000 letters are drawn of the three million.
    EXPECT_EQ(panel->Built().vertices.size() / 4, 100000u);
    const auto typed = Make(text, Overflow::Clamp);
    typed->SetSize(100, 20);
    // The cursor stands far behind the last letter that would be drawn, and building must still
    // succeed.
    typed->SetCursor(Label::Cursor{.place = 3000000, .anchor = 3000000});
    EXPECT_TRUE(panel->Build());
}

}  // namespace
