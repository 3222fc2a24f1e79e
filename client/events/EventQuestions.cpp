/*
 * Puts the server's questions to the player during an event and sends back what was chosen. Each
 * handler reads its packet in the order of the fields. The callbacks it gives to a prompt run long
 * after the handler has returned, so they hold copies of what they need and never the reader. At
 * the inn a refusal ends the event's turn here, while an accepted night goes to the server, whose
 * reply lets the event go on. Verdicts and hints are just told and wait for nothing.
 */
#include "client/events/EventQuestions.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/EventTurn.h"
#include "client/events/NowScene.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/map/CMap.h"

using gString::STR;

namespace {

constexpr int kNoAnswerGiven = 2000008, kRight = 40029, kWrong = 40030;
constexpr int kNightCosts = 30026, kGoldPieces = 30027, kNightIsFree = 80552, kStay = 80553,
              kNoRestNeeded = 80551, kTooLittleGold = 40004;
constexpr int kDrawForGold = 90417, kDrawForPoints = 90418, kResultIs = 30164, kPoints = 20562;

// An answer belongs to the character who was asked, and ends with its record.
template <class... Args>
Action<Args...> Answer(auto run) {
    return Action<Args...>::Do(QZ::InGamePlayer().Get(), std::move(run));
}

void AnswerQuiz(uint8_t answer) {
    Manager<CConnect>()->SedMessage(16, 1, PacketWriter().Write<uint8_t>(1, answer));
}

void OfferDraw(int question, uint8_t currency) {
    const auto draw = [currency] {
        Manager<CConnect>()->SedMessage(20, 10, PacketWriter().Write<uint8_t>(currency));
    };
    Ask(STR(question), {}, Answer(draw));
}

}  // namespace

void EventQuestions::RevLightGuessQuestion(PacketReader& in) {
    constexpr uint8_t kNoAnswer = 255;
    const auto text = [&] { return ReadLine(in); };
    CMap::StayHere();  // a door would end it unanswered
    QZ::InGamePlayer()->IsBeQ = in.Read<uint8_t>();
    const std::string question = text();
    std::vector<std::string> answers(4);
    // The question comes first, then the answers in index order; reading them otherwise would mix
    // up the texts.
    std::ranges::generate(answers, text);
    // What is sent is one higher than the index the form reports, so index 1 goes out as 2.
    // Closing the box sends 255 instead.
    const auto choose = [](int choice) { AnswerQuiz(Limit<uint8_t>(choice + 1)); };
    const auto close = [] { AnswerQuiz(kNoAnswer), Tell(kNoAnswerGiven); };
    Manager<CEventManage>()->riddle = Form<TSe_TalkMsgFormPlus>()->showMsg(Answer<int>(choose), Answer(close),
                                                                           question, std::move(answers));
}

void EventQuestions::RevLightGuessAns(PacketReader& in) {
    // The second flag is read only if the first says that there is a verdict.
    if (in.Read<bool>()) Tell(in.Read<bool>() ? kRight : kWrong);
}

void EventQuestions::RevPlayerRestINN(PacketReader& in) {
    // The price also carries the outcome: -1 means that no rest is needed and the event goes on at
    // once, other negative numbers end here, 0 is a free night.
    const int price = in.Read<int32_t>();
    if (price == -1) Tell(kNoRestNeeded), Manager<CEventManage>()->GoOn();
    if (price < 0) return;
    // The turn is taken now, while the question belongs to the running event. End changes its
    // object and the captured one is const, hence the copy.
    const auto leave = [turn = EventTurn::Take()] { EventTurn(turn).End(); };
    const auto stay = [price, leave] {
        // Gold is compared when the player answers, as it may have changed since the question
        // came. With a price of 30 and 29 gold nothing is sent and the turn ends.
        if (QZ::InGamePlayer()->Gold() >= price) return Manager<CConnect>()->SedMessage(31, 1);
        Tell(kTooLittleGold);
        leave();
    };
    const std::string cost =
        price ? STR(kNightCosts) + std::to_string(price) + STR(kGoldPieces) : STR(kNightIsFree);
    Ask(cost + STR(Texts::kComma) + STR(kStay), {}, Answer(stay), Answer(leave));
}

void EventQuestions::RevInnResult(PacketReader& in) {
    if (const auto result = in.Read<uint8_t>(); result == 0 || result == 2) Manager<CEventManage>()->GoOn();
}

void EventQuestions::OfferGoldRandom(PacketReader&) { OfferDraw(kDrawForGold, 1); }
void EventQuestions::OfferPointRandom(PacketReader&) { OfferDraw(kDrawForPoints, 2); }

void EventQuestions::RevShowActiveTipMsg(PacketReader&) {
    constexpr int kNpcWithOwnHint = 15162, kOwnHint = 30155;
    static constexpr std::pair<int, int> kHints[] = {
        {3, 30154}, {4, 30116}, {5, 30156}, {8, 30155}, {14, 30159}};
    const int tapped = Manager<CEventManage>()->NPCMousedownNO;
    // This one is known by its ID and goes first; the table goes by the index in the scene.
    if (const auto npc = NowScene::MapNpc(tapped); npc && npc->ID == kNpcWithOwnHint) return Tell(kOwnHint);
    for (const auto& [index, hint] : kHints)
        if (index == tapped) Tell(hint);
}

void EventQuestions::ResultMsg(PacketReader& in) {
    if (in.Read<bool>()) Tell(STR(kResultIs) + " " + std::to_string(in.Read<int32_t>()) + STR(kPoints));
}
