/*
 * Plays scripts against a small form and checks how they end and what the error says. The fixture
 * writes the form into a folder of its own, makes it on a stage and listens to the log. Follow()
 * writes a script and runs the Driver on it, and Failure() hands out the error that the listener
 * caught. The App and its objects live as long as the test, so a later script finds what an
 * earlier one has changed.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/core/Errand.h"
#include "engine/core/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Stage.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/resource/Resources.h"
#include "engine/web/WebRequest.h"
#include "engine/widgets/Button.h"
#include "tests/engine/TestFolder.h"

namespace {

using testing::HasSubstr;

// A window with two of everything that scripts may mix up.
constexpr const char* kScreen = R"(
<panel name="Form">
  <texture name="Back" size="600,300" blocks-taps="true"/>
  <button name="Btn_OK" size="100,40" at="-150,50" text="確定"/>
  <button name="Btn_Off" size="100,40" at="-150,-50" enabled="false"/>
  <button name="Btn_Under" size="100,40" at="0,50"/>
  <texture name="Lid" size="100,40" at="0,50" blocks-taps="true"/>
  <input name="Edit" size="150,30" at="0,-50" default-text="名字"><label name="Label"/></input>
  <object name="Left"><object name="Row"><toggle name="Choice" size="20,20" at="150,50">
    <texture name="Mark" size="10,10"/></toggle></object></object>
  <object name="Right"><object name="Row"><toggle name="Choice" size="20,20" at="200,50">
    <texture name="Mark" size="10,10"/></toggle></object></object>
  <slider name="Slider" size="200,20" at="150,-100"><texture name="Background" size="200,20"/>
    <texture name="Thumb" size="20,20"/></slider>
  <label name="Hidden" text="nobody" active="false"/>
  <label name="Far" text="away" at="900,0"/>
</panel>)";

// The folder has to be known to Resources before the form can be made from it, and the stage has
// to exist as the form's parent. Tests run without a display unless a derived fixture asks for
// one.
class DriverTest : public testing::Test {
protected:
    explicit DriverTest(App::Options::Display display = App::Options::Display::None)
        : m_app({"Test", 800, 450, display}) {
        // Input is shared by the whole process, so a finger left down by an earlier test would
        // count in this one.
        Input::Reset();
        m_folder.Write("Form.xml", kScreen);
        Resources::SetFolders({m_folder.Path()});
        SceneObject::Create("Camera")->Add<Camera>();
        const auto stage = SceneObject::Create("Stage");
        stage->Add<Stage>();
        Resources::Make("Form", stage);
        // Keeps the last error, since each one replaces the one before. Warnings are passed over.
        m_former = Log::Listen([this](Log::Level level, std::string_view where, std::string_view text) {
            if (level == Log::Level::Error) m_error = std::string(where) + " " + std::string(text);
        });
    }
    ~DriverTest() override {
        // The listener holds a pointer to this fixture, so it has to go before m_error does.
        Log::Listen(m_former);
        Resources::SetFolders({});
    }

    // The speed step takes the first line of the file, so line n of the script passed in is
    // reported as n + 1.
    int Follow(const std::string& script) {
        m_error.clear();
        return Driver(m_app, m_folder.Write("script.txt", "speed 3600\n" + script)).Run();
    }
    // The error of a script that has to fail.
    std::string Failure(const std::string& script) { return Follow(script) == 1 ? m_error : "it went well"; }

    // Made before the App and removed after it, as members are destroyed in reverse order.
    TestFolder m_folder;
    App m_app;
    Log::Listener m_former;
    std::string m_error;
};

// With a display to draw on, which the picture step needs.
struct PictureTest : DriverTest {
    PictureTest() : DriverTest(App::Options::Display::Offscreen) {}
};

TEST_F(DriverTest, PlaysLikeAPlayer) {
    // Names may leave out steps between, as Left/Choice does with Row, and both rows hold the same
    // names, so tapping the left one must leave the right mark gone. In the input, Backspace takes
    // 明 from "小 明" but leaves the blank, which is why the expected text is quoted; 華 is then added
    // behind it.
    EXPECT_EQ(Follow(R"(
# A comment, and an empty line.

until shown Form/Btn_OK 1
expect "Btn_OK" text "確定"       # by its label
tap Btn_OK
expect gone Left/Choice/Mark
tap Left/Choice
expect shown Left/Mark
expect gone Right/Mark
expect Edit text 名字
tap Edit
type "小 明"
key backspace
expect Edit text "小 "
type 華
expect Form/Edit has 華
press 150,-100
move 240,-100
release
drag Slider/Thumb 60,-100
expect gone Hidden)"),
              0)
        << m_error;
}

// Or the same script would take a frame more on one machine than on another.
TEST_F(DriverTest, WhatATapAsksForComesInALaterFrame) {
    const auto button = World::Find("Btn_OK")->Get<Button>();
    WebRequestPtr request;
    button->onClick.Add(Callback::Do(button.Get(), [&] {
        request = WebRequest::Get("http://127.0.0.1:1");
        // Even though AwaitAll() runs within the tap, the request must not be done when the script
        // ends. It is done one Step() later, on every machine.
        Errand::AwaitAll();
    }));
    ASSERT_EQ(Follow("tap Btn_OK"), 0) << m_error;
    EXPECT_FALSE(request->Done());
    m_app.Step();
    EXPECT_TRUE(request->Done());
}

TEST_F(DriverTest, EveryTapIsMeantButADoubleTap) {
    const auto button = World::Find("Btn_OK")->Get<Button>();
    // On a button marked like this, two taps in quick succession count as one.
    Collider::MarkSpending(&button->Object());
    int paid = 0;
    button->onClick.Add(Callback::Do(button.Get(), [&] { ++paid; }));
    // Two steps of their own are two meant taps and pay twice. "repeat 2" is a double tap and pays
    // once, while five in a row are no slip and pay five times.
    const std::pair<const char*, int> cases[] = {
        {"tap Btn_OK\ntap Btn_OK", 2}, {"repeat 2 tap Btn_OK", 1}, {"repeat 5 tap Btn_OK", 5}};
    for (const auto& [script, times] : cases) {
        paid = 0;
        EXPECT_EQ(Follow(script), 0) << m_error;
        EXPECT_EQ(paid, times) << script;
    }
}

TEST_F(DriverTest, HasASecondFinger) {
    // The first finger isn't released before the second is chosen, so both are down at the end.
    EXPECT_EQ(Follow("press 0,0\nfinger 2\npress 10,0\nwait 0.1"), 0) << m_error;
    EXPECT_EQ(Input::TouchCount(), 2);
    Input::Reset();
}

TEST_F(DriverTest, TellsWhatIsInTheWay) {
    // The reasons follow from kScreen: Lid has the size and place of Btn_Under and blocks taps,
    // Far lies at 900 on a screen 800 wide, and Choice exists in both rows.
    const struct {
        const char *step, *reason;
    } cases[] = {
        {"tap Nobody", "there is no Nobody"},
        {"tap Hidden", "Hidden is hidden"},
        {"tap Btn_Under", "Btn_Under is covered by Stage/Form/Lid"},
        {"tap Btn_Off", "Btn_Off is disabled"},
        {"tap Form/Choice", "Form/Choice may be Stage/Form/Left/Row/Choice or Stage/Form/Right/Row/Choice"},
        {"tap 9000,0", "9000,0 lies outside the screen"},
        {"tap Far", "Far lies outside the screen"},
        {"until shown Hidden 0.1", "Hidden is hidden"},
        {"expect gone Back", "Back is shown"},
        {"expect Btn_OK text 確", "Btn_OK says \"確定\""},
        {"expect Back text 確", "Back shows no text"},
        {"expect Btn_OK text", "the condition isn't complete"},
        {"type abc", "no input was tapped"},
        {"release", "the finger isn't down"},
        {"finger 3", "there are the fingers 1 and 2"},
        {"key any", "there is no key any"},
        {"wait -1", "not between"},
        {"dance", "there is no step \"dance\""},
        {"tap Btn_OK Btn_OK", "\"tap\" doesn't take 2 words"},
        {"follow other.txt", "can't be read"},
        {"follow script.txt", "follows itself"},
        {"picture a.png", "a.png can't be made"},  // there is no display
    };
    for (const auto& [step, reason] : cases) {
        SCOPED_TRACE(step);
        // The added step shows that a script stops where it fails: if it went on, the error about
        // Nobody would replace the one expected.
        EXPECT_THAT(Failure(std::string("\n") + step + "\ntap Nobody"), HasSubstr(reason));
    }
    EXPECT_THAT(Failure("\nwait 0.1\ntap Hidden"), HasSubstr("script.txt:4 tap Hidden: "));
}

TEST_F(PictureTest, MustShowSomething) {
    const std::string picture = "picture " + m_folder.Path("a.png");
    EXPECT_EQ(Follow(picture + " Form/Btn_OK"), 0) << m_error;
    // Unlike Btn_OK it has neither a text nor a picture.
    EXPECT_THAT(Failure(picture + " Btn_Off"), HasSubstr("Btn_Off draws nothing"));
    EXPECT_THAT(Failure(picture + " Hidden"), HasSubstr("Hidden is hidden"));
    // Takes away the large areas, so that little more than some text is left to draw.
    for (const char* name : {"Form/Back", "Form/Slider"}) World::Find(name)->SetActive(false);
    EXPECT_EQ(Follow(picture), 0) << m_error;  // a little on a dark screen, as while the game loads
    World::Find("Form")->SetActive(false);
    EXPECT_THAT(Failure(picture), HasSubstr("a.png is empty"));
}

TEST_F(PictureTest, WaitsForWhatIsOnItsWay) {
    const std::string picture = "picture " + m_folder.Path("a.png") + " Form";
    const auto sprite = SceneObject::Create("Icon", World::Find("Form"))->Add<Sprite>();
    // The test's folder holds no such picture, so the sprite can't show it, and waiting doesn't
    // help.
    sprite->SetPicture("Sword");
    EXPECT_THAT(Failure(picture), HasSubstr("Form/Icon has no picture \"Sword\""));
    // Now the obstacle goes away after a second, and the same step must hold out until then.
    sprite->Delay(1, Callback::Do(sprite.Get(), [=] { sprite->SetPicture(""); }));
    EXPECT_EQ(Follow(picture), 0) << m_error;
}

TEST_F(DriverTest, CanExpectAQuietLog) {
    EXPECT_EQ(Follow("wait 1\nexpect quiet"), 0) << m_error;
    const auto panel = World::Find("Form")->Get<Panel>();
    panel->Delay(0.5, Callback::Do(panel.Get(), [] { Log::Warning("Bag", "is lost"); }));
    EXPECT_THAT(Failure("expect quiet\nwait 1\nexpect quiet"),
                HasSubstr(":4 expect quiet: the log says \"Bag: is lost\""));
}

TEST_F(DriverTest, FollowsOtherScripts) {
    m_folder.Write("steps/first.txt", "follow second.txt\n");
    m_folder.Write("steps/second.txt", "tap Left/Choice\ntap Nobody\n");
    // second.txt is found beside first.txt, not beside the script that started it all. Its lines
    // count from its own start, with no speed step before them.
    EXPECT_THAT(Failure("follow steps/first.txt"), HasSubstr("steps/second.txt:2 tap Nobody"));
    // The tap before the failing step has taken effect and stays.
    EXPECT_EQ(Follow("expect shown Left/Mark"), 0);
}

TEST_F(DriverTest, FailsWhenTheProgramEnds) {
    // Comes before the script starts, so the wait can't be finished and must not pass for success.
    App::Quit();
    EXPECT_THAT(Failure("wait 1"), HasSubstr("the program has ended"));
}

}  // namespace
