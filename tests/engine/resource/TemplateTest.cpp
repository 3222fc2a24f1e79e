/*
 * Templates written as XML in the tests are read into scene objects, and the tests check the
 * objects, their components and the log. Source stands in for the resources and hands out only the
 * XML a test has put in its map. The fixture's Read parses a text under the name F.xml, builds the
 * object, copies it and returns the copy. What goes wrong is expected as a log entry with file and
 * line, while the rest of the template is still made unless the whole text is refused.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/TemplateReader.h"
#include "engine/resource/XmlText.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

struct Badge : Component {
    // The first name is the attribute in the XML, which needn't be that of the field: "tapped"
    // fills onTap.
    static void Describe(Description<Badge>& type) {
        type.Field("level", &Badge::level);
        type.Field("icon", &Badge::icon);
        type.Field("tapped", &Badge::onTap);
    }
    int level = 0;
    Ref<Sprite> icon;
    ActionList<int> onTap;
};
// The templates below can write <Badge> because of this name.
const TypeName<Badge> kBadge("Badge");

struct Listener : Component {
    static void Describe(Description<Listener>& type) { type.Method("Hear", &Listener::Hear); }
    void Hear(Ref<SceneObject> who) { heard.push_back(who->Name()); }
    std::vector<std::string> heard;
};
const TypeName<Listener> kListener("Listener");

struct Source final : ResourceSource {
    Ref<Atlas> GetAtlas(std::string_view) const override { return nullptr; }
    TexturePtr Picture(std::string_view) const override { return nullptr; }
    std::shared_ptr<SoundClip> Sound(std::string_view) const override { return nullptr; }
    std::optional<Xml> FindXml(std::string_view name) const override {
        // A std::map with the default order can't look up a string_view, so the name becomes a
        // string first.
        const auto found = files.find(std::string(name));
        if (found == files.end()) return std::nullopt;
        return Xml{found->first, found->second};
    }
    std::vector<Xml> Styles() const override {
        // Styles come from the same map, under the key "Styles"; a test that sets none has no
        // styles.
        const auto styles = FindXml("Styles");
        return styles ? std::vector{*styles} : std::vector<Xml>();
    }
    std::map<std::string, std::string> files;
};

class Templates : public testing::Test {
protected:
    void SetUp() override {
        // The listener holds a pointer to this fixture, so TearDown has to take it away before the
        // fixture is gone.
        Log::Listen([this](Log::Level, std::string_view where, std::string_view text) {
            log.push_back(fmt::format("{}: {}", where, text));
        });
    }
    void TearDown() override { Log::Listen({}); }

    // Tests see the copy and never the object first made, which is destroyed here. A reference
    // that still led to the first one after copying would therefore fail the checks. Null comes
    // back when the reader refuses the text.
    Ref<SceneObject> Read(std::string_view xml) {
        const auto made = TemplateReader::Read(XmlText(xml, "F.xml"), "F", source);
        if (!made) return nullptr;
        const auto copy = made->Copy(nullptr, "F");
        Destroy(made);
        return copy;
    }
    std::vector<std::string> log;
    Source source;
    World world;
};

TEST_F(Templates, ReadLikeTheScreenTheyMake) {
    const auto form = Read(R"(
        <panel name="Form" depth="300">
          <sprite name="Back" size="300,160" alpha="0.5"/>
          <object name="Group" at="10,-20" scale="2" rotate="0,180,0" active="false">
            <sprite name="Inner" size="20,10"><Badge level="7" icon="../../Back"/></sprite>
          </object>
          <panel name="Top"><sprite name="Front" size="1,1"/></panel>
          <sprite name="Last" size="1,1"/>
        </panel>)");
    ASSERT_TRUE(form);
    EXPECT_THAT(log, ElementsAre());
    EXPECT_EQ(form->Get<Panel>()->Depth(), 300);
    const auto group = form->Child("Group");
    EXPECT_EQ(group->Position(), Vec3(10, -20));
    EXPECT_EQ(group->Scale(), Vec3(2, 2, 2));
    EXPECT_EQ(group->Rotation().y, 180);
    EXPECT_FALSE(group->IsSelfActive());
    const auto badge = form->Find("Inner")->Get<Badge>();
    EXPECT_EQ(badge->level, 7);
    // The path "../../Back" goes from Inner to Group and on to the form, and must end at the
    // sprite in the copy.
    EXPECT_EQ(badge->icon, form->Child("Back")->Get<Sprite>());
    // In front is what stands later, in each panel by itself.
    EXPECT_EQ(form->Find("Inner")->Get<Sprite>()->Depth(), 1);
    EXPECT_EQ(form->Find("Last")->Get<Sprite>()->Depth(), 2);
    EXPECT_EQ(form->Find("Front")->Get<Sprite>()->Depth(), 0);
    // Top has no depth of its own and gets one more than the 300 of the panel around it.
    EXPECT_EQ(form->Find("Top")->Get<Panel>()->Depth(), 301);
}

TEST_F(Templates, StylesBuildOnEachOtherAndYieldToTheTemplate) {
    source.files["Styles"] = R"(<styles>
        <style name="sprite" alpha="0.9"/>
        <style name="Frame" size="48,48" kind="sliced"><sprite name="Icon" size="30,30"/></style>
        <style name="Wide" style="Frame" size="96,48"><Badge level="1"/></style>
    </styles>)";
    const auto form = Read(R"(
        <panel>
          <sprite name="A" style="Wide"/>
          <sprite name="B" style="Wide" height="50"><sprite name="Icon" at="1,2"/><Badge level="2"/></sprite>
          <sprite name="C" style="Nobody" size="5,5"/>
        </panel>)");
    const auto a = form->Child("A"), b = form->Child("B");
    // Wide builds on Frame: its own size of 96 replaces 48, the kind "sliced" comes from Frame,
    // and the alpha of 0.9 from the style named after the element "sprite".
    EXPECT_EQ(a->Get<Sprite>()->Width(), 96);
    EXPECT_EQ(a->Get<Sprite>()->Kind(), SpriteKind::Sliced);
    EXPECT_FLOAT_EQ(a->Get<Sprite>()->Alpha(), 0.9f);
    EXPECT_EQ(a->Get<Badge>()->level, 1);
    EXPECT_EQ(b->Get<Sprite>()->Height(), 50);
    // The Icon in the template has the same name as that of the style, so it adds its place to
    // that child instead of making a second one. The Badge is merged in the same way, which leaves
    // a Sprite and one Badge.
    EXPECT_EQ(b->ChildCount(), 1);
    EXPECT_EQ(b->Child("Icon")->Position(), Vec3(1, 2));
    EXPECT_EQ(b->Child("Icon")->Get<Sprite>()->Width(), 30);
    EXPECT_EQ(b->Get<Badge>()->level, 2);
    EXPECT_EQ(b->Components().size(), 2u);
    EXPECT_EQ(form->Child("C")->Get<Sprite>()->Width(), 5);
    EXPECT_THAT(log, ElementsAre("F.xml:5: there is no style \"Nobody\""));
}

TEST_F(Templates, RepeatsNumberAndPlaceTheirContent) {
    const auto form = Read(R"(
        <panel>
          <repeat count="5" step="10,-20" columns="3">
            <sprite name="Item_{n:D2}" at="100,0" size="8,8"/>
          </repeat>
          <repeat count="2" first="0" as="row" step="0,-5">
            <repeat count="2" step="7,0"><object name="{row}.{n}{other}"/></repeat>
          </repeat>
        </panel>)");
    // Five items and two rows of two objects; the repeats themselves leave no object behind.
    EXPECT_EQ(form->ChildCount(), 9);
    // Numbers start at 1 unless "first" says otherwise. Item_03 is third in its row: 100 + 2 * 10
    // = 120. Item_05 is second in the second row of three: 100 + 10 = 110 and -20.
    EXPECT_EQ(form->Child("Item_03")->Position(), Vec3(120, 0));
    EXPECT_EQ(form->Child("Item_05")->Position(), Vec3(110, -20));
    // The outer repeat counts from 0 as "row", so row 1 adds -5, and the second of the inner one
    // adds 7. A name in braces that no repeat defines stays as it is.
    EXPECT_EQ(form->Child("1.2{other}")->Position(), Vec3(7, -5));
    EXPECT_THAT(log, ElementsAre());
}

TEST_F(Templates, OthersCanBePutThere) {
    source.files["Cell"] = R"(<sprite size="50,50"><sprite name="Icon" size="9,9"/></sprite>)";
    // Each level asks for two more, so the objects double with the depth and 20 levels would
    // already be over a million. The reader has to give up early, not just at some great depth.
    source.files["Endless"] = R"(<object><use template="Endless"/><use template="Endless"/></object>)";
    const auto form = Read(R"(
        <panel>
          <use template="Cell" name="Bag" at="0,-20"><sprite name="Icon" alpha="0.5"/></use>
          <use template="Cell"/>
          <use template="Missing"/>
        </panel>)");
    // The missing template leaves nothing in its place, and the two others stay.
    EXPECT_EQ(form->ChildCount(), 2);
    EXPECT_EQ(form->Child("Bag")->Position(), Vec3(0, -20));
    EXPECT_EQ(form->Child("Bag/Icon")->Get<Sprite>()->Width(), 9);
    EXPECT_FLOAT_EQ(form->Child("Bag/Icon")->Get<Sprite>()->Alpha(), 0.5f);
    // Without a name of its own, the object is called after its template.
    EXPECT_TRUE(form->Child("Cell/Icon"));
    EXPECT_THAT(log, ElementsAre("F.xml:5: there is no template \"Missing\""));
    EXPECT_FALSE(Read(R"(<panel><use template="Endless"/></panel>)"));
    EXPECT_THAT(log.back(), HasSubstr("has no end"));
}

TEST_F(Templates, ActionsFindTheirClassWhenTheyRun) {
    const auto form = Read(
        R"(<object name="Form"><object name="Button"><Badge tapped="Listener.Hear"/></object></object>)");
    const auto badge = form->Child("Button")->Get<Badge>();
    // Nobody listens yet, which is told only now and not when the template was read.
    badge->onTap(1);
    EXPECT_THAT(log, Contains(HasSubstr("nobody of the class Listener")));
    const auto far = SceneObject::Create("Far")->Add<Listener>();
    const auto near = form->Add<Listener>();
    badge->onTap(1);
    // Hear gets the object that holds the action, not the number 1 it was run with. The listener
    // on the form above the button is found, and the one outside the form is left alone although
    // it was made earlier.
    EXPECT_THAT(near->heard, ElementsAre("Button"));
    EXPECT_THAT(far->heard, ElementsAre());
}

TEST_F(Templates, MistakesCostWhatTheyConcern) {
    const auto form = Read(R"(<panel>
        <sprite name="A" size="big" at="nan,1" alpha="0.5" depth="2147483647"/>
        <sprite name="B" colour="FF0000" size="7,7"/>
        <spriet name="C"><sprite name="D" size="7,7"/></spriet>
        <object name="E" parts="Sprite"><Nobody x="1"/><Badge level="99999999999" icon="Gone"/></object>
        <repeat count="-1"><object/></repeat>
        </panel>)");
    // Size, place and depth on this element can't be used, yet the alpha beside them counts.
    EXPECT_FLOAT_EQ(form->Child("A")->Get<Sprite>()->Alpha(), 0.5f);
    EXPECT_EQ(form->Child("A")->Position(), Vec3());
    EXPECT_EQ(form->Child("B")->Get<Sprite>()->Width(), 7);
    // An element of unknown name still becomes an object, so its children aren't lost.
    EXPECT_TRUE(form->Child("C/D"));
    EXPECT_EQ(form->Child("E")->Get<Badge>()->level, 0);
    EXPECT_FALSE(form->Child("E")->Get<Sprite>());  // parts are elements
    for (const int line : {2, 3, 4, 5, 6})
        EXPECT_THAT(log, Contains(HasSubstr(fmt::format("F.xml:{}: ", line))));
    // The total shows mistakes that are told twice or not at all, which the check by lines would
    // let pass.
    EXPECT_EQ(log.size(), 10u);
}

TEST_F(Templates, WhatIsNoXmlGivesNothing) {
    EXPECT_FALSE(Read("<panel>\n<sprite"));
    EXPECT_THAT(log, ElementsAre(HasSubstr("F.xml:2: ")));
    EXPECT_FALSE(Read(""));
    // The length is given because the text begins with a zero, where a plain literal would end.
    EXPECT_FALSE(Read(std::string("\0\xFF\xFE", 3)));
    std::string deep;
    // A reader that calls itself for each level could run out of stack at this depth.
    for (int i = 0; i < 200000; ++i) deep += "<object>";
    for (int i = 0; i < 200000; ++i) deep += "</object>";
    EXPECT_FALSE(Read(deep));
    // Each count could pass by itself, but nested they ask for 1.6 billion objects.
    EXPECT_FALSE(
        Read(R"(<panel><repeat count="40000"><repeat count="40000"><object/></repeat></repeat></panel>)"));
}

}  // namespace
