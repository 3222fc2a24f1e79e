/*
 * Lets a couple marry before the officiant, keeps who is married to whom, and serves what the two
 * can do afterwards. Propose or AskForDivorce opens one question for both through AskBoth; when
 * both have agreed, Answer goes on to Wed or dissolves the marriage, while a no, a departure or
 * the deadline ends the question. Wed takes the fee and reserves the altar, BeginCeremony places
 * the couple, and TakeStep schedules itself by the clock until EndCeremony. The Registry on the
 * server holds the state they share, by player id, because either may leave between two steps.
 */
#include "sample/server/social/Weddings.h"

#include <algorithm>

#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/Ground.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialFriends.h"
#include "sample/server/social/SocialTeams.h"
#include "sample/server/vehicles/Vehicles.h"

using namespace GTransWordsFunc;

namespace {

constexpr uint8_t kWeddings = 45, kMarriageNotice = 20, kDivorceNotice = 24, kOnline = 0, kOffline = 3;
constexpr uint8_t kAnswerMarriage = 11, kAnswerDivorce = 12;
constexpr int kFee = 1314, kPatience = 30;  // seconds for both answers
constexpr uint16_t kBalloon = 34325, kSigil = 34196;
// Before the officiant.
constexpr uint16_t kScene = 101, kGroomX = 1445, kGroomY = 1485, kBrideX = 1385, kBrideY = 1455;
// Until the next step, from step 1 on; a little more than its line shows.
constexpr double kPauses[] = {3.8, 2.3, 2.3, 3.8, 2.3, 2.3, 2.3, 2.3, 3.8, 2.3, 2.3, 3.8, 1,
                              3.3, 3.3, 3.3, 3.3, 2.3, 2.3, 2,   2.3, 0.5, 0.5, 2.3, 2.3};
// At this step the marriage is recorded, so from the next one on a ceremony that breaks off still
// counts as complete.
constexpr int kVowsAreSaid = 18, kBrokenOff = 99;
// clang-format off
enum Marriage : uint8_t {
    kIsMarried = 1, kNotACouple, kNeedsTeam = 4, kDeclines = 6, kIsPaid, kCalledOff = 14, kOfficiantIsBusy, kBegins = 17,
    kEnds, kMusic = 21, kRibbons, kIsRefunded = 28, kAnnouncement, kLacksGold = 31
};
enum Divorce : uint8_t { kBothMustCome = 1, kNotMarried = 3, kDivorceCalledOff, kDivorceDeclined, kParted = 8, kDivorced };
// clang-format on

struct Registry {
    std::map<int32_t, int32_t> spouses;
    std::map<int32_t, PacketText> lastSeen;  // the records of those who are married
    struct Question {
        uint8_t answerKind;
        std::array<int32_t, 2> couple;  // who has come to the officiant first
        std::set<int32_t> agreed;
        ServerClock::Timer deadline;
    };
    // A player is in at most one of these, as AskBoth ends the earlier ones first; QuestionFor
    // relies on it when it returns the first match.
    std::list<Question> questions;
    // Zeros mean that the altar is free. Wed fills it and EndCeremony empties it.
    std::array<int32_t, 2> atAltar{};  // the groom and the bride
    int32_t payer = 0;
};
Registry& RegistryOf(GameServer& server) { return server.State<Registry>(); }

PacketWriter Code(int code) { return PacketWriter().Write<uint8_t>(code); }
// Odd figures are male: 3 leaves 1, 4 leaves 0.
bool IsMale(const Visitor& one) { return one.character->figure % 2 == 1; }

PacketText RecordOf(Visitor& one) {
    const Character& is = *one.character;
    PacketWriter out = About(is.id).Write<uint8_t>(is.figure, is.face, is.hair, is.body, is.element);
    for (const uint16_t item : is.equipment) out.Write<uint16_t>(item);
    out.Write<int32_t>(is.colours1, is.colours2, is.hp).Write<uint16_t>(is.sp);
    for (const uint16_t attribute : is.attributes) out.Write<uint16_t>(attribute);
    out.Write<uint8_t>(is.level)
        .Write<int32_t>(is.experience)
        .Write<uint8_t>(is.degree, is.job)
        .Write<uint16_t>(is.scene);
    PacketText guild;
    Hooks::NameGuild(one, guild);
    for (const PacketText& text : {is.name, guild, PacketText{}})
        out.Write<int32_t>(text.bytes.size()).WriteBytes(text);
    return out.WriteText({});
}

void SendSpouse(Visitor& one) {
    const int32_t id = SpouseOf(one);
    if (id == 0) return;
    Visitor* spouse = one.server.Find(id);
    one.Send(kWeddings, 6, Code(spouse ? kOnline : kOffline));
    // An absent spouse can't be described afresh, so the record that TellSpouse kept when he left
    // is sent.
    one.Send(kWeddings, 3, spouse ? RecordOf(*spouse) : RegistryOf(one.server).lastSeen[id]);
}

void TellSpouse(Visitor& one, uint8_t state) {
    if (SpouseOf(one) == 0) return;
    // Stored before the spouse is looked for, since it is needed just when the two aren't online
    // together.
    RegistryOf(one.server).lastSeen[one.Id()] = RecordOf(one);
    if (Visitor* spouse = one.server.Find(SpouseOf(one))) {
        spouse->Send(kWeddings, 6, Code(state));
        if (state == kOnline) spouse->Send(kWeddings, 28);
    }
}

void Marry(Visitor& one, Visitor& other) {
    // Both entries must be there before anything is sent, because SendSpouse looks up the spouse
    // through them. Whether the two are free isn't checked here.
    RegistryOf(one.server).spouses[one.Id()] = other.Id();
    RegistryOf(one.server).spouses[other.Id()] = one.Id();
    for (Visitor* spouse : {&one, &other}) {
        SendFriends(*spouse);  // a list takes a card only once
        SendSpouse(*spouse);
    }
}

// --- The ceremony

void SetBridal(Visitor& one, bool bridal) {
    one.Send(kWeddings, 22, PacketWriter().Write<bool>(bridal));
    one.SendToOthers(kWeddings, 30, About(one.Id()).Write<bool>(bridal));
    one.Send(kWeddings, kMarriageNotice, Code(kMusic).Write<bool>(bridal));
    one.Send(kWeddings, kMarriageNotice, Code(kRibbons).Write<bool>(bridal));
}

// Those who stand near, and have nothing else to attend to, hear the lines.
void ShowStep(GameServer& server, int step) {
    constexpr int kEarshot = 300;
    const auto [groom, bride] = RegistryOf(server).atAltar;
    // The distance is taken along each axis from the groom's place, so the earshot is a square: at
    // x 1744 a guest can hear the line, at 1745 he can't.
    for (Visitor* guest : server.InScene(kScene))
        if (std::abs(guest->character->x - kGroomX) < kEarshot &&
            std::abs(guest->character->y - kGroomY) < kEarshot && !IsInEvent(*guest))
            guest->Send(kWeddings, 21, Code(step).Write<int32_t>(groom, bride));
}

void EndCeremony(GameServer& server, bool isComplete) {
    if (!isComplete) {
        // Must come before the altar is emptied below, as ShowStep reads the couple from it.
        ShowStep(server, kBrokenOff);
        // RefundWhoLeaves clears the payer, so a fee it has already returned isn't paid a second
        // time here.
        if (Visitor* payer = server.Find(RegistryOf(server).payer); payer && SpouseOf(*payer) == 0) {
            GiveGold(*payer, kFee);
            payer->Send(kWeddings, kMarriageNotice, Code(kIsRefunded).Write<int32_t>(payer->character->gold));
        }
    }
    // Emptying the altar first lets the officiant take another couple, and stops the kIntroduce
    // hook from showing these two as bridal.
    for (const int32_t id : std::exchange(RegistryOf(server).atAltar, {})) {
        Visitor* one = server.Find(id);
        if (!one) continue;
        SetBridal(*one, false);
        if (!isComplete) continue;
        one->Send(kWeddings, kMarriageNotice, Code(kEnds));
        GiveOrDrop(*one, {kBalloon, 3});
        GiveOrDrop(*one, {kSigil});
    }
}

// The ceremony ends with its next step, when he is no longer there.
void RefundWhoLeaves(Visitor& one) {
    Registry& registry = RegistryOf(one.server);
    // He must have paid, the ceremony must be under way, and the marriage must not be recorded
    // yet. Once the vows are said the fee is spent.
    if (registry.payer != one.Id() || !std::ranges::count(registry.atAltar, one.Id()) || SpouseOf(one))
        return;
    registry.payer = 0;
    GiveGold(one, kFee);
}

void TakeStep(GameServer& server, int step) {
    // Looked up anew at each step, since a pointer kept from the step before could belong to
    // somebody who has left.
    Visitor *groom = server.Find(RegistryOf(server).atAltar[0]),
            *bride = server.Find(RegistryOf(server).atAltar[1]);
    const auto isThere = [](const Visitor* one) { return one && one->character->scene == kScene; };
    // If one is missing at step 18, the two aren't married yet and the ceremony is broken off; at
    // step 19 they are, and whoever is still in the game gets the gifts.
    if (!isThere(groom) || !isThere(bride)) return EndCeremony(server, /*isComplete=*/step > kVowsAreSaid);
    // There are 25 pauses, so step 26 ends the ceremony, and the index below stays within the
    // table.
    if (step > std::ssize(kPauses)) return EndCeremony(server, true);
    ShowStep(server, step);
    if (step == kVowsAreSaid) Marry(*groom, *bride);
    // From the vows on, each step is also shown for one of the two in turn: 18 is even and names
    // the bride, 19 the groom.
    if (step >= kVowsAreSaid)
        server.SendToScene(kScene, 23, 220, Code(5).Write<int32_t>((step % 2 ? groom : bride)->Id()));
    server.clock.After(kPauses[step - 1], [&server, step] { TakeStep(server, step + 1); });
}

void BeginCeremony(Visitor& groom, Visitor& bride) {
    GameServer& server = groom.server;
    RegistryOf(server).atAltar = {groom.Id(), bride.Id()};
    for (const auto& [one, x, y] : {std::tuple{&groom, kGroomX, kGroomY}, {&bride, kBrideX, kBrideY}}) {
        one->character->x = x;
        one->character->y = y;
        one->SendToScene(kWeddings, 13, About(one->Id()).Write<uint16_t>(kScene, x, y));
        SetBridal(*one, true);
        one->Send(kWeddings, kMarriageNotice, Code(kBegins));
    }
    const PacketText names =
        Code(kAnnouncement).WriteText(groom.character->name).WriteText(bride.character->name);
    server.SendToAll(kWeddings, kMarriageNotice, names + ToLocalStr("青禾鎮"));
    server.clock.After(2, [&server] { TakeStep(server, 1); });
}

// --- The officiant's question

void TellCouple(GameServer& server, std::array<int32_t, 2> couple, uint8_t kind, const PacketText& notice) {
    for (const int32_t id : couple)
        if (Visitor* one = server.Find(id)) one->Send(kWeddings, kind, notice);
}

auto QuestionFor(GameServer& server, int32_t id) {
    return std::ranges::find_if(RegistryOf(server).questions,
                                [id](const auto& one) { return std::ranges::count(one.couple, id); });
}

std::optional<Registry::Question> EndQuestion(GameServer& server, int32_t id) {
    auto& questions = RegistryOf(server).questions;
    const auto open = QuestionFor(server, id);
    if (open == questions.end()) return std::nullopt;
    // Copied, because the list entry is gone after the erase while the callers still need the
    // couple and the kind.
    const Registry::Question question = *open;
    // The deadline finds its question by player, so a timer left running could call off a later
    // question of the same player.
    server.clock.Cancel(question.deadline);
    questions.erase(open);
    return question;
}

void CallOff(GameServer& server, int32_t id) {
    if (const auto question = EndQuestion(server, id)) {
        const bool marries = question->answerKind == kAnswerMarriage;
        TellCouple(server, question->couple, marries ? kMarriageNotice : kDivorceNotice,
                   marries ? Code(kCalledOff) : Code(kDivorceCalledOff));
    }
}

void Ask(Visitor& to, const Visitor& partner, uint8_t answerKind) {
    answerKind == kAnswerMarriage ? to.Send(kWeddings, 1, About(partner.Id()))
                                  : to.Send(kWeddings, 23, About(partner.Id()).Write<bool>(false));
}

// The partner may have been quicker.
bool AreAsked(Visitor& one, const Visitor& other, uint8_t answerKind) {
    const auto open = QuestionFor(one.server, one.Id());
    return open != RegistryOf(one.server).questions.end() && open->answerKind == answerKind &&
           std::ranges::count(open->couple, other.Id());
}

Then AskBoth(Visitor& one, Visitor& other, uint8_t answerKind) {
    constexpr int kIsAwaited = 1709603, kAwaitsLeader = 1709671;
    GameServer& server = one.server;
    Ask(one, other, answerKind);
    // When the partner has opened the same question already, it is shown to this player and its
    // deadline runs on; there is no second entry.
    if (AreAsked(one, other, answerKind)) return Then::WaitForClient;
    for (const int32_t id : {one.Id(), other.Id()}) EndQuestion(server, id);
    const auto deadline = server.clock.After(kPatience, [&server, id = one.Id()] { CallOff(server, id); });
    // The one who opens the question comes first in the couple, and so becomes the one who pays in
    // Wed.
    RegistryOf(server).questions.push_back({answerKind, {one.Id(), other.Id()}, {}, deadline});
    Ask(other, one, answerKind);
    // A leader sees the question only while he talks with the officiant himself.
    if (&LeaderOf(one) == &other && !other.IsResident() && !IsInEvent(other)) {
        ShowText(other, kIsAwaited);
        ShowText(one, kAwaitsLeader);
    }
    return Then::WaitForClient;
}

// Why they can't marry now; empty when they can.
PacketText Obstacle(Visitor& one, Visitor& other) {
    if (IsMale(one) == IsMale(other)) return Code(kNotACouple);
    for (Visitor* partner : {&one, &other})
        if (SpouseOf(*partner) != 0) return Code(kIsMarried).Write<int32_t>(partner->Id());
    // Gold is asked of the first player alone, as the fee is his.
    if (one.character->gold < kFee) return Code(kLacksGold);
    return RegistryOf(one.server).atAltar[0] != 0 ? Code(kOfficiantIsBusy) : PacketWriter();
}

Then Propose(Visitor& one, CommandWords&) {
    const auto team = TeamOf(one);
    // The comparison serves as an index: for the leader it is 1 and picks the member, for the
    // member it is 0 and picks the leader.
    Visitor* partner = team.size() == 2 ? team[team[0] == &one] : nullptr;
    // Whoever joins a question that is open already skips the obstacles; otherwise he would need
    // the fee too, though the first one pays it.
    const PacketText obstacle = !partner                                   ? Code(kNeedsTeam)
                                : AreAsked(one, *partner, kAnswerMarriage) ? PacketWriter()
                                                                           : Obstacle(one, *partner);
    if (obstacle.bytes.empty()) return AskBoth(one, *partner, kAnswerMarriage);
    one.Send(kWeddings, kMarriageNotice, obstacle);
    return Then::WaitForClient;
}

Then AskForDivorce(Visitor& one, CommandWords&) {
    Visitor* spouse = one.server.Find(SpouseOf(one));
    if (spouse && spouse->SharesSceneWith(one) && RegistryOf(one.server).atAltar[0] == 0)
        return AskBoth(one, *spouse, kAnswerDivorce);
    one.Send(kWeddings, kDivorceNotice, Code(SpouseOf(one) ? kBothMustCome : kNotMarried));
    return Then::WaitForClient;
}

void Wed(Visitor& one, Visitor& other) {
    const std::array couple{one.Id(), other.Id()};
    // Checked again, because up to thirty seconds lie between question and answers: the gold may
    // be spent, or another couple may have come first.
    if (const PacketText obstacle = Obstacle(one, other); !obstacle.bytes.empty())
        return TellCouple(one.server, couple, kMarriageNotice, obstacle);
    TakeGold(one, kFee);
    RegistryOf(one.server).payer = one.Id();
    for (Visitor* partner : {&one, &other})
        partner->Send(kWeddings, kMarriageNotice, Code(kIsPaid).Write<int32_t>(partner->character->gold));
    // Filled before the delay, so that no other couple gets past Obstacle in between. The groom
    // goes first: if the bride 8 asked the groom 5, the couple is 8, 5 and the altar 5, 8.
    RegistryOf(one.server).atAltar = IsMale(one) ? couple : std::array{couple[1], couple[0]};
    // Once the talk with the officiant is over.
    one.server.clock.After(1.5, [&server = one.server] {
        Visitor *groom = server.Find(RegistryOf(server).atAltar[0]),
                *bride = server.Find(RegistryOf(server).atAltar[1]);
        const auto isThere = [](const Visitor* partner) {
            return partner && partner->character->scene == kScene;
        };
        // If either has gone in that time, the ceremony is broken off before its first step.
        isThere(groom) && isThere(bride) ? BeginCeremony(*groom, *bride) : EndCeremony(server, false);
    });
}

void Answer(Visitor& one, PacketReader& in) {
    GameServer& server = one.server;
    // The two ids are passed over: who answers is known from the visitor, and whom it concerns
    // from the open question.
    in.Skip(2 * sizeof(int32_t));
    const bool agrees = in.Read<bool>(), marries = in.Kind() == kAnswerMarriage;
    const auto open = QuestionFor(server, one.Id());
    if (open == RegistryOf(server).questions.end() || open->answerKind != in.Kind()) return;
    // A set, so two answers from the same player count as one.
    if (agrees) open->agreed.insert(one.Id());
    if (agrees && open->agreed.size() < 2) return;
    // This also makes the iterator above invalid; it mustn't be used from here on.
    const auto couple = EndQuestion(server, one.Id())->couple;
    Visitor &first = *server.Find(couple[0]), &second = *server.Find(couple[1]);  // who leaves calls it off
    if (!agrees) {
        Visitor& other = &first == &one ? second : first;
        marries ? other.Send(kWeddings, kMarriageNotice, Code(kDeclines).Write<int32_t>(one.Id()))
                : other.Send(kWeddings, kDivorceNotice, Code(kDivorceDeclined));
    } else if (marries) {
        Wed(first, second);
    } else {
        for (const int32_t id : couple) RegistryOf(server).spouses.erase(id);
        for (const int code : {kParted, kDivorced}) TellCouple(server, couple, kDivorceNotice, Code(code));
    }
}

template <uint8_t answerKind>
void Agree(Visitor& one, PacketReader& in) {
    // The id is read now and captured, since the packet belongs to this call and the answer goes
    // out a second later.
    one.After(1, [partner = in.Read<int32_t>()](Visitor& resident) {
        if (!resident.server.Find(partner)) return;  // has left meanwhile
        resident.Ask(kWeddings, answerKind, About(resident.Id()).Write<int32_t>(partner).Write<bool>(true));
    });
}

// --- Items

void GoToSpouse(Visitor& one, PacketReader& in) {
    const auto thing = one.character->bag.find(in.Read<uint8_t>());
    if (thing == one.character->bag.end() || thing->second.item != kSigil) return;
    Visitor* spouse = one.server.Find(SpouseOf(one));
    if (!spouse) return one.Send(kWeddings, 26);
    // Whoever follows a leader can't travel alone without leaving the team, as Regroup would drop
    // him, so he sees a text instead.
    if (&LeaderOf(one) != &one) return ShowText(one, 40310);
    if (spouse->sceneCopy != 0) return one.Send(kWeddings, 27);
    const auto [scene, x, y] = FootingNear(*spouse);
    one.MoveTo(scene, x, y);
}

void SendBalloon(Visitor& one, PacketReader& in) {
    enum : uint8_t { kRefused = 1, kNoBalloon, kNotNow, kDelivered, kRises };
    constexpr size_t kLongest = 80;  // bytes: twenty characters, of which each may have become two stars
    const auto place = in.Read<uint8_t>();
    Visitor* receiver = one.server.Find(in.Read<int32_t>());
    const PacketText text = in.ReadText();
    const auto thing = one.character->bag.find(place);
    if (thing == one.character->bag.end() || thing->second.item != kBalloon)
        return one.Send(23, 220, Code(kNoBalloon));
    if (!receiver) return one.Send(23, 220, Code(kNotNow));
    if (text.bytes.empty() || text.bytes.size() > kLongest) return one.Send(23, 220, Code(kRefused));
    // Taken after the checks, so a refused greeting costs no balloon.
    TakeAt(one, place);
    const PacketText greeting = Code(kDelivered).Write<int32_t>(one.Id(), receiver->Id()).WriteBytes(text);
    one.Send(23, 220, greeting);
    if (receiver != &one) receiver->Send(23, 220, greeting);
    receiver->SendToScene(23, 220, Code(kRises).Write<int32_t>(receiver->Id()));
}

// Marries without question, fee or ceremony, and unlike Obstacle doesn't look at the figures.
void MarryByCommand(Visitor& one, CommandWords& words) {
    Visitor* other = one.server.Find(words.Text());
    if (!other || other == &one || SpouseOf(one) || SpouseOf(*other))
        throw std::runtime_error("they can't marry");
    Marry(one, *other);
}

const On kEnter{Hooks::EnterGame, [](Visitor& one) {
                    SendSpouse(one);
                    TellSpouse(one, kOnline);
                }};
const On kLeave{Hooks::LeaveGame, [](Visitor& one) {
                    CallOff(one.server, one.Id());
                    RefundWhoLeaves(one);
                    TellSpouse(one, kOffline);
                }};
const On kIntroduce{Hooks::Introduce, [](Visitor& viewer, Visitor& one) {
                        // Whoever first sees one of the couple during the ceremony has missed the
                        // message of SetBridal, and gets it here.
                        if (std::ranges::count(RegistryOf(one.server).atAltar, one.Id()))
                            viewer.Send(kWeddings, 30, About(one.Id()).Write<bool>(true));
                    }};
const Answers kAnswers{
    {45, 4, [](Visitor& one, PacketReader&) { SendSpouse(one); }},
    {45, 8, [](Visitor& one, PacketReader&) { one.SendToScene(kWeddings, 15, About(one.Id())); }},
    {45, 11, Answer},
    {45, 12, Answer},
    {23, 113, GoToSpouse},
    {23, 129, SendBalloon}};
const Reactions kReactions{{45, 1, Agree<kAnswerMarriage>}, {45, 23, Agree<kAnswerDivorce>}};
const EventActions kActions{{"marry", Propose}, {"divorce", AskForDivorce}};
const Commands kCommands{{"marry", MarryByCommand}};

}  // namespace

int32_t SpouseOf(Visitor& one) {
    const auto& spouses = RegistryOf(one.server).spouses;
    // Looks with find rather than by index, which would add an entry with 0 for each unmarried
    // player who is asked about.
    const auto spouse = spouses.find(one.Id());
    return spouse == spouses.end() ? 0 : spouse->second;
}
