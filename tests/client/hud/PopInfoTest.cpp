/*
 * Checks the box that describes an item and offers buttons for it, and at the end the emblem of a
 * new level. The box is asked to show an item with a place to stand and a set of callbacks, and
 * the tests read back its corner, its text, its buttons and the order in which callbacks ran. Its
 * template has to be downloaded and the item table loaded before the first request.
 */
#include <gmock/gmock.h>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gString.h"
#include "client/hud/CLevelUPAniManager.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Widget.h"
#include "engine/widgets/Toggle.h"
#include "tests/client/base/data/Tables.h"
#include "tests/client/fixtures/FormTest.h"

namespace {

using enum E_PopInfoShowkind;
using Box = CUI_PopInfo;

class PopInfo : public FormTest {
protected:
    void SetUp() override {
        FormTest::SetUp();
        // Puts the edges of the screen at 400 to either side and 225 up and down, which the limits
        // below rely on.
        Screen::SetPixelSize(800, 450);
        DataMgrs::ItemData = MakeManager<CItemDataManager>();
        DataMgrs::ItemData->Load(
            FileOf<COneItemData>({{.Name = Big5("Tea"), .ID = 1, .Desc = Big5("Hot.")}}));
        Download("PopInfo");
    }
    // Notes the word, with a plus if the box is still open at that moment, so m_said tells both
    // the order of the calls and whether the box closed too early.
    Callback Says(std::string word) {
        return Callback::Do(Form<Box>().Get(),
                            [this, word] { m_said += word + (Form<Box>()->Visible() ? "+ " : " "); });
    }
    Vec2 Corner() { return Part<Box>("Sprite")->Position().XY(); }

    std::string m_said;
};

TEST_F(PopInfo, StandsBesideTheFormThatAsked) {
    const auto box = Form<Box>();
    box->ShowPopItemInfo({.item = 1}, Body, true);
    EXPECT_THAT(Text<Box>("Sprite/Label"), testing::HasSubstr("Tea"));
    EXPECT_EQ(Corner(), Vec2(120, 132));
    box->ShowPopItemInfo({.item = 1}, Body, false);
    EXPECT_EQ(Corner(), Vec2(-136, 132));
    box->ShowPopItemInfo({.item = 1}, Equip, true);  // stays
    EXPECT_EQ(Corner(), Vec2(-136, 132));
    box->ShowPopItemInfo({.item = 1}, BossFight, true);
    box->ShowPopItemInfo({.item = 1}, BossFight, false);
    EXPECT_EQ(Corner(), Vec2(-24, 170));
    // The point asked for is far outside, so the box has to be moved in. The corner is the upper
    // left one, hence the width is added and the height taken away.
    box->ShowPopMakeThingInfo(1, {1000, -1000});  // and stays on the screen
    const auto sprite = Part<Box>("Sprite")->Get<Widget>();
    EXPECT_LE(Corner().x + sprite->Width(), 400);
    EXPECT_GE(Corner().y - sprite->Height(), -225);

    // The box is still open from the call before, so an unknown item has to close it and not
    // merely fail to open it.
    box->ShowPopItemInfo({.item = 2}, Body, true);  // there is no such item
    EXPECT_FALSE(box->Visible());
}

TEST_F(PopInfo, DoesNotLieOverAnotherWindow) {
    const auto bag = SceneObject::Create("Bag", QZ::FormRoot()),
               team = SceneObject::Create("Team", QZ::FormRoot());
    const auto isOpenWith = [&](Ref<SceneObject> inFront) {
        UIHandle::AddOneAppearForm(inFront);
        m_world.Step();
        return Form<Box>()->Visible();
    };
    UIHandle::AddOneAppearForm(team);
    UIHandle::AddOneAppearForm(bag);
    // The box remembers that the bag was in front when it opened. The bag coming forward again
    // leaves it open, and the team closes it.
    Form<Box>()->ShowPopItemInfo({.item = 1}, Body, true);
    EXPECT_TRUE(isOpenWith(bag));
    EXPECT_FALSE(isOpenWith(team));
}

TEST_F(PopInfo, HasAButtonForEachThingToDo) {
    const auto box = Form<Box>();
    const auto place = SceneObject::Create("Place")->Add<Toggle>();
    place->Set(true);
    const auto show = [&] {
        m_said.clear();
        box->ShowPopItemInfo({.item = 1, .selection = place, .use = Says("use"), .setHotKey = Says("key")},
                             Body, true);
    };
    show();
    EXPECT_TRUE(Shows<Box>("Btn_Use"));
    // No callback was given for this button, so it stays hidden.
    EXPECT_FALSE(Shows<Box>("Btn_take off"));
    Click<Box>("Btn_SetHotKey");
    Click<Box>("Btn_Use");
    EXPECT_EQ(m_said, "key+ use+ ");
    // Using the item also lets go of its place in the bag.
    EXPECT_FALSE(place->Value());

    show();
    // Only the toggle that was passed as selection may close the box.
    box->ClosePopInfoIfToggle(SceneObject::Create("Other")->Add<Toggle>());
    EXPECT_TRUE(box->Visible());
    box->ClosePopInfoIfToggle(place);
    EXPECT_FALSE(box->Visible());
}

TEST_F(PopInfo, LosesOnlyWhatItsTemplateLacks) {
    WithoutEachPart("Form/PopInfo", [&] {
        Form<Box>()->ShowPopItemInfo({.item = 1, .use = Says("use")}, Body, true);
        Form<Box>()->ChangeUseBtnSprToRecover(true);
        Form<Box>()->PopInfoClose();
    });
}

TEST_F(FormTest, ANewLevelIsShownAnewEachTime) {
    Download("Panel_LevelUP");
    const auto emblem = Form<CLevelUPAniManager>();
    emblem->Appear();
    const auto rises = [&] { return Part<CLevelUPAniManager>("IconLevelUP")->Position().y; };
    const float start = rises();
    for (int i = 0; i < 60; ++i) m_world.Step();
    EXPECT_GT(rises(), start);
    emblem->Appear();
    // Equality is exact, so Appear has to put the emblem back at its start and not just subtract
    // what it rose.
    EXPECT_EQ(rises(), start);
}

}  // namespace
