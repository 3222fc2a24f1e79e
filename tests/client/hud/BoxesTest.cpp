/*
 * Drives the message boxes: the warning, which holds one message and replaces it, and the dialogue
 * with its short form, which keep a queue. Callbacks made by Says write their word into m_said, so
 * one string shows which answers ran and in what order. Numbers returned when a message is shown
 * identify it later for withdrawing, asking whether it waits or changing its pictures, and 0 means
 * it was not accepted. Time passes only through m_world.Step(), so timed messages and the pause
 * before a new question can be counted in steps.
 */
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/CUI_MaintainForm.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Widget.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/WidgetEvents.h"
#include "tests/client/fixtures/FormTest.h"

namespace {

class Boxes : public FormTest {
protected:
    // Ties the callback to the Game object rather than to a form, so closing a box doesn't take
    // the answer with it. The space after each word keeps answers apart: "heard no " is two of
    // them.
    Callback Says(std::string word) {
        return Callback::Do(&World::Find("Game").operator*(), [this, word] { m_said += word + " "; });
    }

    std::string m_said;
};

// The callback looks at the box while it runs. It must find it closed, so that an answer can open
// the same box again without having it shut afterwards.
TEST_F(Boxes, AWarningRunsTheAnswerAfterItHasClosed) {
    const auto box = Form<CUI_WarningMsgForm>();
    box->showMsg(Callback::Do(box.Get(), [&] { m_said += box->FormVisible() ? "open" : "closed"; }),
                 Says("no"), "#r危險/#r!");
    EXPECT_EQ(Text<CUI_WarningMsgForm>("Lab_Msg"), "[FF0000]危險[-]!");
    EXPECT_TRUE(Shows<CUI_WarningMsgForm>("Btn_Cancel"));
    box->DoClickConfirm();
    EXPECT_EQ(m_said, "closed");
}

// The replaced message is dropped for good and neither of its answers runs. Cancelling a message
// without a second answer closes the box and runs nothing, since the back key can do that even
// where no button is shown.
TEST_F(Boxes, ANewWarningTakesThePlaceOfTheOldOne) {
    const auto box = Form<CUI_WarningMsgForm>();
    box->showMsg(Says("first"), Says("never"), "one");
    box->showMsg(Says("second"), {}, "");
    EXPECT_EQ(Text<CUI_WarningMsgForm>("Lab_Msg"), "");
    EXPECT_FALSE(Shows<CUI_WarningMsgForm>("Btn_Cancel"));
    box->DoClickCancel();  // as the back key does
    EXPECT_EQ(m_said, "");
    EXPECT_FALSE(box->FormVisible());

    // With no answers at all the confirm button still has to appear, or the player could not close
    // the box.
    box->showMsg({}, {}, "nothing to choose");
    EXPECT_TRUE(Shows<CUI_WarningMsgForm>("Btn_Confirm"));
}

// Pose gives way to a message that has only one answer and returns 0, while showMsg replaces even
// that. Once it has been confirmed, Pose is accepted again and returns a number.
TEST_F(Boxes, AMessageThatLeavesNoChoiceStaysBeforeAQuestion) {
    const auto box = Form<CUI_WarningMsgForm>();
    box->showMsg(Says("to the login"), {}, "lost");
    EXPECT_EQ(box->Pose(Says("yes"), Says("no"), "flee?", {}), 0);
    EXPECT_EQ(Text<CUI_WarningMsgForm>("Lab_Msg"), "lost");
    box->showMsg(Says("to the new version"), {}, "too old");
    box->DoClickConfirm();
    EXPECT_EQ(m_said, "to the new version ");
    EXPECT_NE(box->Pose(Says("yes"), Says("no"), "flee?", {}), 0);
}

// The callback belongs to the asking form, and the question lasts as long as that form is open.
// The check comes after a step because that is when the end of the form is noticed.
TEST_F(Boxes, WhatAnOpenFormAsksGoesWithIt) {
    const auto asker = Form<CShortMsgForm>();
    asker->Appear();
    const Question question = Ask("Sell it?", {}, Callback::Do(asker.Get(), [] {}));
    EXPECT_TRUE(question.Open());
    asker->Disappear();
    m_world.Step();
    EXPECT_FALSE(question.Open());
}

TEST_F(Boxes, EachNewQuestionTakesATimeToRead) {
    const auto warning = Form<CUI_WarningMsgForm>();
    const auto dialogue = Form<TSe_TalkMsgFormPlus>();
    // Slips tells whether a tap on the button would be ignored, so its opposite means the button
    // is ready.
    const auto takesTaps = [&](const auto& form, const char* button) {
        return !WidgetEvents::Slips(form->FShowObj()->Find(button), {});
    };
    const auto ask = [&](const char* text) {
        warning->showMsg(Says("yes"), Says("no"), text);
        dialogue->showMsg(Says("yes"), Says("no"), text, false);
    };
    ask("one");
    EXPECT_FALSE(takesTaps(warning, "Btn_Confirm") || takesTaps(dialogue, "btn_ok_1"));
    for (int i = 0; i < 20; ++i) m_world.Step();
    EXPECT_TRUE(takesTaps(warning, "Btn_Confirm") && takesTaps(dialogue, "btn_ok_1"));
    // The warning replaces its text at once, so its pause starts anew. The dialogue queues the
    // second question, and its pause begins only when the first has been answered.
    ask("two");
    EXPECT_FALSE(takesTaps(warning, "Btn_Cancel"));
    EXPECT_TRUE(takesTaps(dialogue, "btn_ok_1"));  // which still shows the first one
    dialogue->OnClickBtn_OK();
    EXPECT_FALSE(takesTaps(dialogue, "btn_ok_1"));
}

// The height has to return to exactly the first value, so it must be worked out from each text
// anew and not only grow.
TEST_F(Boxes, AWarningGrowsWithItsText) {
    const auto box = Form<CUI_WarningMsgForm>();
    const auto height = [&] { return box->FShowObj()->Find("Background")->Get<Widget>()->Height(); };
    box->showMsg(Says("ok"), {}, "short");
    const int least = height();
    box->showMsg(Says("ok"), {}, std::string("1\n2\n3\n4\n5\n6\n7\n8\n9\n10"));
    EXPECT_GT(height(), least + 50);
    box->showMsg(Says("ok"), {}, "short");
    EXPECT_EQ(height(), least);
}

TEST_F(Boxes, TheDialogueShowsOneMessageAfterTheOther) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->showMsg(Says("heard"), "Hello", nullptr, false);
    box->showMsg(Says("yes"), Says("no"), "Really?", true);
    // The same question is already waiting, so it is refused with 0. If it were queued again, the
    // box would still be open after the cancel below.
    EXPECT_EQ(box->showMsg(Says("yes"), Says("no"), "Really?", true), 0);
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("MsgText"), "Hello");
    EXPECT_TRUE(Shows<TSe_TalkMsgFormPlus>("Icon_Nextone"));
    box->OnClickScreenToContinue();
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("MsgText"), "Really?");
    EXPECT_TRUE(Shows<TSe_TalkMsgFormPlus>("btn_ok_1"));
    box->OnClickScreenToContinue();  // a question needs a button
    box->OnClickBtn_Cancel();
    EXPECT_EQ(m_said, "heard no ");
    EXPECT_FALSE(box->Visible());
}

TEST_F(Boxes, NobodyIsHiddenByTheHotKeys) {
    Download("Form_HotKey");
    // Lets the form appear before reading its depth, so the numbers compared are those of forms on
    // show.
    const auto depth = [](Ref<CBaseForm> form) {
        form->Appear();
        return form->FShowObj()->Get<Panel>()->Depth();
    };
    const int keys = depth(Form<CUI_HotKeyForm>());
    EXPECT_GT(depth(Form<TSe_TalkMsgFormPlus>()), keys);
    EXPECT_GT(depth(Form<CShortMsgForm>()), depth(Form<TSe_TalkMsgFormPlus>()));
    EXPECT_GT(depth(Form<CUI_WarningMsgForm>()), depth(Form<CBlackMask>()));
}

// One answer stands at 0 and two at equal distances on either side. A third takes the middle,
// where the pair left room, so the outer buttons don't move. The box is closed between messages
// because the next would otherwise wait in the queue with the old layout showing.
TEST_F(Boxes, AnswersStandAroundTheMiddle) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const auto x = [&](const char* button) { return Part<TSe_TalkMsgFormPlus>(button)->Position().x; };
    box->showMsg(Says("ok"), {}, "Alone", true);
    EXPECT_EQ(x("btn_ok_1"), 0);
    box->Disappear();
    box->showMsg(Says("ok"), Says("no"), "Two", true);
    const float left = x("btn_ok_1");
    EXPECT_LT(left, 0);
    EXPECT_EQ(left, -x("Btn_Close_1"));
    box->Disappear();
    box->showMsg(Says("ok"), Says("no"), Says("closed"), "Three", true);
    EXPECT_EQ(x("btn_cancel_1"), 0);
    EXPECT_EQ(x("btn_ok_1"), left) << "a third answer has room between the two";
    EXPECT_EQ(x("btn_ok_1"), -x("Btn_Close_1"));
}

// The answer runs while the box is finishing its message. What the answer shows must survive that,
// even when it closes the box itself first, so the dialogue may not close or advance blindly after
// the callback. Neither B nor D has been tapped, hence the empty m_said.
TEST_F(Boxes, AnAnswerMayAskTheNextQuestionOrCloseTheBox) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->showMsg(Callback::Do(box.Get(), [&] { box->showMsg(Says("b"), "B", nullptr, false); }), "A", nullptr,
                 false);
    box->OnClickScreenToContinue();
    EXPECT_TRUE(box->Visible());
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("MsgText"), "B");

    box->Disappear();
    box->showMsg(Callback::Do(box.Get(),
                              [&] {
                                  box->Disappear();
                                  box->showMsg(Says("d"), "D", nullptr, false);
                              }),
                 "C", nullptr, false);
    box->OnClickScreenToContinue();
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("MsgText"), "D");
    EXPECT_EQ(m_said, "");
}

TEST_F(Boxes, ChoicesAnswerWithTheirPlaceAndNeverExceedTheirLines) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    int chosen = -1;
    box->showMsg(Action<int>::Do(box.Get(), [&](int choice) { chosen = choice; }), Says("closed"), "Which?",
                 {"0", "1", "2", "3", "4", "5", "6", "7"});
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("Selection 6"), "5");
    box->FShowObj()->Find("Selection 4")->Get<Button>()->onClick();
    EXPECT_EQ(chosen, 3);
    EXPECT_EQ(m_said, "");
}

// The invitation waits behind the talk when it is withdrawn. Its third callback runs, its yes
// doesn't, and the message on show stays untouched.
TEST_F(Boxes, AnExpiredInvitationTakesOnlyItself) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->showMsg(Says("talk"), "Talk", nullptr, false);
    const int invitation = box->showMsg(Says("join"), {}, Says("expired"), "Join us?", false);
    box->Withdraw(invitation);
    EXPECT_EQ(m_said, "expired ");
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("MsgText"), "Talk");
    EXPECT_TRUE(box->Visible());
}

// Numbers must not start over after the forms have ended. Otherwise the new question could get the
// former number and be answered or withdrawn in its name.
TEST_F(Boxes, NoMessageIsTakenForOneOfBeforeTheLogout) {
    const int former = Form<TSe_TalkMsgFormPlus>()->showMsg(Says("yes"), Says("no"), "Then?", true);
    UIHandle::EndForms({});
    Form<TSe_TalkMsgFormPlus>()->showMsg(Says("yes"), Says("no"), "Now?", true);
    EXPECT_FALSE(Form<TSe_TalkMsgFormPlus>()->Waits(former));
}

// An empty callback must not make a message impossible to leave. One tap ends one message, so
// after two taps both the queue and the box are done, in either form.
TEST_F(Boxes, ATapEndsAMessageThatOffersNothing) {
    for (const Ref<TSe_TalkMsgFormPlus> box :
         {Form<TSe_TalkMsgFormPlus>(), Ref<TSe_TalkMsgFormPlus>(Form<CShortMsgForm>())}) {
        box->showMsg(Callback(), "Listen", nullptr, false);
        box->showMsg(Callback(), "And go", true);
        for (int taps = 0; taps < 2; ++taps) {
            EXPECT_TRUE(box->Visible());
            box->FShowObj()->Get<EventTrigger>()->onClick();
        }
        EXPECT_FALSE(box->Visible());
    }
}

TEST_F(Boxes, TheNewestQuestionOfAnObjectCountsWhileItsSubjectHolds) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const auto asker = Form<CShortMsgForm>();
    bool holds = true;
    // The text is captured by value because the callback runs after this call has returned. The
    // condition reads holds by reference, so changing it later affects questions already open.
    const auto ask = [&](std::string about) {
        return box->Ask(
            "Sell it?", [&] { return holds; }, Callback::Do(asker.Get(), [this, about] { m_said += about; }));
    };
    // The second question has the same asker and takes the first one's place. Were the vase only
    // pushed back, the box would still be open after the answer.
    ask("vase");
    ask("flour");
    box->OnClickBtn_OK();
    EXPECT_EQ(m_said, "flour");
    EXPECT_FALSE(box->Visible());

    ask("cake");
    // The condition is checked again at the moment of the answer, so a yes given too late does
    // nothing. An open question whose condition fails also closes by itself within a step.
    holds = false;
    box->OnClickBtn_OK();
    EXPECT_EQ(m_said, "flour");
    ask("cake");
    m_world.Step();
    EXPECT_FALSE(box->Visible());
}

TEST_F(Boxes, ButtonsKeepTheirPicturesWhileAnotherMessageShows) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const auto picture = [&] {
        return Part<TSe_TalkMsgFormPlus>("btn_cancel_1/Background")->Get<Sprite>()->Picture();
    };
    box->showMsg(Says("ok"), Says("no"), Says("closed"), "First", true);
    const std::string usual = picture();
    // The pictures are set by the number of a message that still waits. They must be kept with it
    // and put on the button when it shows, not at once, or the first message would wear them.
    box->setBtnPic(box->showMsg(Says("ok"), Says("no"), Says("aborted"), "Second", true),
                   {.close = "Btn_Abort_1"});
    EXPECT_EQ(picture(), usual);
    box->OnClickBtn_OK();
    EXPECT_EQ(picture(), "Btn_Abort_1-01");
}

// "Later" waits behind "Tap" for 60 steps, far more than its half second needs. The time starts
// only when it shows: after 25 steps it is still there, and after 35 it has gone.
TEST_F(Boxes, TimedMessagesCountOnlyWhileTheyShow) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->showMsg(Says("tap"), "Tap", nullptr, false);
    box->showMsg("Later", 0.5f, nullptr, false);
    for (int i = 0; i < 60; ++i) m_world.Step();
    box->OnClickScreenToContinue();
    for (int i = 0; i < 25; ++i) m_world.Step();
    EXPECT_EQ(Text<TSe_TalkMsgFormPlus>("MsgText"), "Later");
    for (int i = 0; i < 10; ++i) m_world.Step();
    EXPECT_FALSE(box->Visible());
}

TEST_F(Boxes, ShortQuestionsHaveABoxOfTheirOwnThatSurvivesScenes) {
    const auto box = Form<CShortMsgForm>();
    Form<TSe_TalkMsgFormPlus>()->showMsg(Says("talk"), "Talk", nullptr, false);
    box->showMsg(Says("yes"), Says("no"), "Done?", true);
    for (int i = 0; i < 3; ++i) m_world.Step();
    EXPECT_TRUE(box->Visible());
    EXPECT_TRUE(Form<TSe_TalkMsgFormPlus>()->Visible());

    // The answers made by Says belong to this object, so it has to outlast the scene for the yes
    // to be heard. The box itself is moved to a safe parent before the scene is dropped and can
    // return only once a new form root exists.
    World::Find("Game")->KeepOnLoad();
    box->MoveToSafeParent();
    World::DropScene();
    SceneObject::Create("UI Root_Form");
    box->MoveBackToFormRoot();
    EXPECT_EQ(box->FShowObj()->Parent(), QZ::FormRoot());
    box->OnClickBtn_OK();
    EXPECT_EQ(m_said, "yes ");

    // Timed notes are joined in the short box, one line each, instead of waiting for one another.
    box->showMsg("one", 1, nullptr, false);
    box->showMsg("two", 2, nullptr, false);
    EXPECT_EQ(Text<CShortMsgForm>("MsgText"), "one\ntwo");
}

// The mask remembers who wants it, not how often. One object registers twice and leaves once, and
// that must be enough, or the mask would stay up after both have gone.
TEST_F(Boxes, TheMaskStaysWhileAnybodyWantsIt) {
    const auto mask = Form<CBlackMask>();
    const Ref<Tracked> one = World::Find("Game").Get(), other = QZ::FormRoot().Get();
    mask->RegisterAppear(one);
    mask->RegisterAppear(one);
    mask->RegisterAppear(other);
    mask->LeaveRegDisappear(one);
    EXPECT_TRUE(mask->Visible());
    mask->LeaveRegDisappear(other);
    EXPECT_FALSE(mask->Visible());
}

TEST_F(Boxes, LoseOnlyWhatTheirTemplateLacks) {
    const auto talk = [&](TSe_TalkMsgFormPlus& box) {
        box.showMsg(Says("ok"), Says("no"), Says("closed"), "Well?", true);
        box.OnClickBtn_OK();
        box.showMsg(Action<int>::Do(&box, [](int) {}), Says("closed"), "Which?", {"this", "that"});
        box.OnClickSelection(1);
        box.showMsg("Later", 0.01f, nullptr, false);
        m_world.Step();
        EXPECT_FALSE(box.Visible());
    };
    WithoutEachPart("Prefabs/se_TalkMsgFormPlus", [&] { talk(*Form<TSe_TalkMsgFormPlus>()); });
    WithoutEachPart("Prefabs/se_TalkMsgFormPlus", [&] { talk(*Form<CShortMsgForm>()); });
    WithoutEachPart("Prefabs/Form_WarningMsg", [&] {
        // The body runs once for each template, so words from the round before have to go. The no
        // must be heard even where the cancel button itself is lacking.
        m_said.clear();
        Form<CUI_WarningMsgForm>()->showMsg(Says("yes"), Says("no"), "Really?");
        Form<CUI_WarningMsgForm>()->DoClickCancel();
        EXPECT_EQ(m_said, "no ");
    });
    WithoutEachPart("Form/Form_maintain", [&] {
        Form<CUI_MaintainForm>()->ShowNotice("Soon");
        Form<CUI_MaintainForm>()->DoConfirm();
    });
}

}  // namespace
