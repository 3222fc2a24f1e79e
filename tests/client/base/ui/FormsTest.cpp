/*
 * Tests how forms are registered, stacked, closed and reopened. The first half uses small forms
 * that build their own object, to watch depths and the back key without templates; the second half
 * uses a form with a template that may be there, come late or never come. Forms are made on demand
 * by their type and kept by UIHandle, so each test ends with OnGameFinalize.
 */
#include <gtest/gtest.h>

#include "client/base/app/QZ.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/UIHandle.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "tests/client/fixtures/FormTest.h"

namespace {

// Each brings a visual object of its own, since there are no templates here.
template <int N>
struct TestForm : CBaseForm {
    std::string MyObjName() const override { return "Form_" + std::to_string(N); }
    // Builds the object once but registers it at each call, which is why showing a form again
    // brings it to the front.
    bool TryLoadShowObj(bool) override {
        if (!object) {
            object = SceneObject::Create(MyObjName(), QZ::FormRoot());
            object->Add<Panel>();
            SceneObject::Create("Inner", object)->template Add<Panel>()->SetDepth(2);
        }
        UIHandle::AddOneAppearForm(object);
        return true;
    }
    void OnCreateDo() override {}
    // Form 1 is the one that stays when the others are closed together.
    bool CanBeAllClose() const override { return N != 1; }
    void Show() { SetVisible(true), TryLoadShowObj(false); }
    void Hide() { UIHandle::DelOneDisappearForm(object); }
    int Depth() const { return object->template Get<Panel>()->FullDepth(); }
    int InnerDepth() const { return object->Child("Inner")->template Get<Panel>()->FullDepth(); }
    Ref<SceneObject> object;
};
using A = TestForm<1>;
using B = TestForm<2>;
using C = TestForm<3>;

class FormRegistry : public testing::Test {
protected:
    void SetUp() override {
        QZ::SetGameClosed(false);
        SceneObject::Create("UI Root_Form");
    }
    void TearDown() override { UIHandle::OnGameFinalize(); }
    World m_world;
};

// Each form gets a range of 100 depths by its place in the stack: 0, 100, 200. Panels within keep
// their own depth on top of that, so the inner one of the third form is at 200 + 2.
TEST_F(FormRegistry, TheNewestIsDrawnAboveTheOthers) {
    Form<A>()->Show();
    Form<B>()->Show();
    Form<C>()->Show();
    EXPECT_EQ(Form<A>()->Depth(), 0);
    EXPECT_EQ(Form<B>()->Depth(), 100);
    EXPECT_EQ(Form<C>()->InnerDepth(), 202);

    // The stack is now B, C, A.
    UIHandle::SetFormOnTop("Form_1");
    EXPECT_EQ(Form<A>()->InnerDepth(), 202);
    EXPECT_EQ(Form<B>()->Depth(), 0);
    const auto figure = SceneObject::Create("Figure", Form<A>()->object)->Add<Panel>();  // of another pet
    figure->SetDepth(3);
    EXPECT_EQ(figure->FullDepth(), 203);

    // Now C, A, B: A falls to 100 and takes the figure added later along, to 100 + 3.
    Form<B>()->Show();  // asked for while it stands behind
    EXPECT_EQ(Form<B>()->Depth(), 200);
    EXPECT_EQ(figure->FullDepth(), 103);

    // A hidden form gives its range back, which leaves the inner panel with just its own 2.
    Form<B>()->Hide();
    EXPECT_EQ(Form<B>()->InnerDepth(), 2);
    EXPECT_EQ(UIHandle::GetCurrentAppearForm(), 2);

    // This object has no panel itself; the one within it is raised instead, to the third range,
    // above C and A.
    const auto plain = SceneObject::Create("Plain", QZ::FormRoot());
    const auto within = SceneObject::Create("Within", plain)->Add<Panel>();
    UIHandle::AddOneAppearForm(plain);
    EXPECT_EQ(within->FullDepth(), 200);
}

TEST_F(FormRegistry, CloseWithTheScene) {
    Form<A>()->Show(), Form<B>()->Show(), Form<C>()->Show();
    UIHandle::DisappearAllCanCloseForm();
    EXPECT_EQ((std::vector{Form<A>()->Visible(), Form<B>()->Visible(), Form<C>()->Visible()}),
              (std::vector{true, false, false}));
}

// One press closes the windows from the front backwards until it has closed one with a shade.
// Without a shade it closes all, except those that still have an open window within them.
TEST_F(FormRegistry, TheBackKeyClosesAllWindowsInFrontOfTheForemostShade) {
    std::string closed;
    // Adds a component by the name of its type; the name must be registered, since the result of
    // Find is dereferenced.
    const auto part = [](Ref<SceneObject> object, const char* name) { object->Add(*TypeInfo::Find(name)); };
    const auto shade = [&](Ref<SceneObject> parent) {
        const auto cover = SceneObject::Create("Shade", parent);
        cover->Add<Collider>();
        part(cover, "StopsBackKey");
        return cover;
    };
    // Opens a window whose close button notes the name in "closed" and hides the window. The order
    // of the names thus tells the order of closing.
    const auto open = [&](std::string name, bool shaded, int depth = 0, Ref<SceneObject> parent = nullptr) {
        const auto window = SceneObject::Create(name, parent ? parent : QZ::FormRoot());
        window->Add<Panel>()->SetDepth(depth);
        if (shaded) shade(window);
        const auto button = SceneObject::Create("Close", window)->Add<Button>();
        part(&button->Object(), "PressedByBackKey");
        button->onClick.Set(Callback::Do(window.Get(), [&closed, window] {
            closed += window->Name();
            window->SetActive(false);
        }));
        return window;
    };
    // Presses the back key once. The text is emptied first, so it holds only what this press has
    // closed.
    const auto back = [&] {
        closed.clear();
        return UIHandle::HasCloseOneAppearForm() ? closed : "nothing";
    };
    open("?", true, 9);
    open("late, behind it", true);
    EXPECT_EQ(back(), "?");
    EXPECT_EQ(back(), "late, behind it");

    // The hint lies within "outer", which is opened first as an argument. The first press closes
    // "beside" and the hint, the second one their neighbour around it.
    open("hint", false, 0, open("outer", false));
    open("beside", false);
    EXPECT_EQ(back(), "besidehint");
    EXPECT_EQ(back(), "outer");

    const auto mask = shade(QZ::FormRoot());  // which nobody can close
    mask->Add<Panel>()->SetDepth(99);
    mask->SetActive(false);
    // The second round closes a shaded window first, to show that this leaves nothing behind that
    // changes how the mask or the windows act.
    for (const bool asks : {false, true}) {
        open("A", false);
        open("B", false);
        if (asks) {
            open("?", true);
            EXPECT_EQ(back(), "?");
        }
        // At depth 99 the mask covers A and B. It has no button to press, so the key does nothing
        // until it is gone.
        mask->SetActive(true);
        EXPECT_EQ(back(), "nothing");
        mask->SetActive(false);
        EXPECT_EQ(back(), "BA");
        EXPECT_EQ(back(), "nothing");
    }
}

// Asking for a form makes it if need be, and later calls return the same one. Once the game is
// closed the answer is null, so code that runs during the shutdown can't bring a form back.
TEST_F(FormRegistry, AreMadeOnceAndNotAfterTheEnd) {
    const auto first = Form<A>();
    ASSERT_TRUE(first);
    EXPECT_EQ(Form<A>(), first);
    EXPECT_TRUE(World::Find("LogicUIHandle")->KeptOnLoad());
    QZ::SetGameClosed(true);
    UIHandle::OnGameFinalize();
    EXPECT_FALSE(Form<A>());
    QZ::SetGameClosed(false);
    EXPECT_TRUE(Form<A>());
}

// A second callback for the same name doesn't replace the first. The result tells whether anything
// was waiting for that name.
TEST_F(FormRegistry, TheFirstOneWaitingForADownloadIsCalled) {
    const auto form = Form<A>();
    UIHandle::RegisterDownloadDo("Form_1", Callback::To(form, &A::Show));
    UIHandle::RegisterDownloadDo("Form_1", Callback::To(form, &A::Hide));
    EXPECT_TRUE(UIHandle::DoOnComplete("Form_1"));
    EXPECT_TRUE(form->Visible());
    EXPECT_FALSE(UIHandle::DoOnComplete("Form_2"));
}

// A form with a template, which tells what it is asked to do.
class Notice final : public CBaseForm {
public:
    std::string MyObjName() const override { return "Form_maintain"; }
    void OnCreateDo() override { done += "create "; }
    void OnAppearDo() override { done += "fill "; }
    void AfterShowStateChange() override { done += Visible() ? "shown " : "hidden "; }
    void EndWhenHidden() { SetCloseDestroyed(true); }
    // Returns the notes and clears them, so each check sees only what has happened since the last
    // one.
    std::string Done() { return std::exchange(done, ""); }
    std::string done;
};

class FormBase : public FormTest {};

TEST_F(FormBase, AreFilledInOnceForEachShowing) {
    Download("Form_maintain");
    const auto form = Form<Notice>();
    // The very first showing tells of its state twice, later ones once. Filling happens once per
    // showing either way.
    form->Appear();
    EXPECT_EQ(form->Done(), "create fill shown shown ");
    form->Disappear();
    form->Appear();
    EXPECT_EQ(form->Done(), "hidden fill shown ");

    // From now on hiding destroys the visual object, while the form itself lives on. The next
    // showing therefore creates it again, with "create" and the double "shown".
    form->EndWhenHidden();
    form->Disappear();
    EXPECT_FALSE(form->FShowObj());
    form->Appear();
    EXPECT_EQ(form->Done(), "hidden create fill shown shown ");
}

TEST_F(FormBase, LetTheButtonRestThatHasOpenedThem) {
    const auto button = SceneObject::Create("Btn")->Add<Button>();
    Form<Notice>()->OpenWith(button);
    button->onClick();
    // Visible tells what is wanted, not what is on the screen: it holds although there is no
    // template yet.
    EXPECT_TRUE(Form<Notice>()->Visible());
    EXPECT_FALSE(button->IsEnabled());
    Form<Notice>()->Disappear();
    EXPECT_TRUE(button->IsEnabled());

    button->onClick();
    // Two steps are enough to find out that the download fails. The form then takes its wish back,
    // and the button is free again.
    for (int i = 0; i < 2; ++i) m_world.Step();  // nobody has its template
    EXPECT_FALSE(Form<Notice>()->Visible());
    EXPECT_TRUE(button->IsEnabled());
}

TEST_F(FormBase, CloseWhenAnEventOpensThemAndTheirTemplateCannotBeHad) {
    Form<Notice>()->Appear();
    for (int i = 0; i < 2; ++i) m_world.Step();
    EXPECT_FALSE(Form<Notice>()->Visible());
}

// TriggerAppear closes the form only when it is in front. Behind a window the first tap brings it
// forward, and the next one hides it.
TEST_F(FormBase, ATapClosesThemOnlyInSight) {
    Download("Form_maintain");
    const auto form = Form<Notice>();
    form->TriggerAppear();
    const auto make = [](const char* name, int depth) {
        const auto object = SceneObject::Create(name, QZ::FormRoot());
        object->Add<Panel>()->SetDepth(depth);
        object->Add<Collider>();
        return object;
    };
    UIHandle::AddOneAppearForm(make("Window", 0));
    make("ItemBox", Layer::ItemBox);  // no window itself, it hides neither the form nor what covers that
    form->TriggerAppear();
    EXPECT_EQ(UIHandle::FormInFront(), form->FShowObj());
    form->TriggerAppear();
    EXPECT_FALSE(form->Visible());
}

class PartOfTheScreen final : public CBaseForm {
    std::string MyObjName() const override { return "Form_maintain"; }
    void OnCreateDo() override {}
    bool CanBeAllClose() const override { return false; }
    bool IsPartOfScreen() const override { return true; }
};

// Part of the screen isn't given up when its template can't be had: it is tried again later
// without another call to Appear. The player hears of the failure only if a tap has asked for it.
TEST_F(FormBase, AreAskedForAgainWhenTheyBelongToTheScreen) {
    const auto pass = [this](int seconds) {
        for (int frame = 0; frame < 60 * seconds; ++frame) m_world.Step();
    };
    pass(3600);
    World::Find("Game")->Add<CFlyMsgManager>();
    Form<PartOfTheScreen>()->Appear();
    EXPECT_EQ(Told(), "");
    // A tap needs both phases, each in a frame of its own.
    for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
        Input::FeedPointer(0, phase, {});
        Input::BeginFrame();
    }
    Form<PartOfTheScreen>()->Appear();
    EXPECT_EQ(Told(), "#1600001") << "to a tap";
    // Forgets the tap, so that what follows doesn't count as the player's wish.
    Input::Reset();
    Download("Form_maintain");
    // The arrival of the template alone doesn't show the form; that takes the next try, which
    // comes within the 601 seconds below.
    EXPECT_FALSE(QZ::FormRoot()->Child("Form_maintain"));
    pass(601);
    EXPECT_TRUE(QZ::FormRoot()->Child("Form_maintain"));
}

TEST_F(FormBase, DimAButtonThatHasNothingToDo) {
    const auto button = SceneObject::Create("Btn")->Add<Button>();
    bool hasWork = false;
    DimUnless::On(&button->Object(), [&] { return hasWork; });
    // In the first round there is no work and the button has its disabled tint; in the second it
    // has the plain colour. It can be pressed in both.
    for (const Color& tint : {button->DisabledTint(), Color()}) {
        button->Get<DimUnless>()->OnLateFrame();
        EXPECT_EQ(button->NormalTint(), tint);
        EXPECT_TRUE(button->IsEnabled());
        hasWork = true;
    }
}

// The form was closed while it waited. Its object is still made when the template comes, but stays
// inactive, isn't filled in and doesn't count as the form in front.
TEST_F(FormBase, StayHiddenWhenTheirTemplateComesLate) {
    const auto form = Form<Notice>();
    form->Appear();
    EXPECT_FALSE(form->FShowObj());
    form->Disappear();
    form->Done();
    Download("Form_maintain");
    EXPECT_TRUE(form->TryLoadShowObj(true));
    EXPECT_FALSE(form->FShowObj()->IsActive());
    EXPECT_FALSE(UIHandle::FormInFront());
    EXPECT_EQ(form->Done(), "create hidden ");
    form->Appear();
    EXPECT_TRUE(form->FShowObj()->IsActive());
}

}  // namespace
