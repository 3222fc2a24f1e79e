// Training at a post: experience by the minute, and for the time away as long as there are dolls in the bag.
#include "client/base/data/CTransferPointData.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fighter.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialTeams.h"

namespace {

// Pays experience for training at a post, minute by minute while the player is there and in one
// sum for the time away. Offer notes where the character stands, Start checks the conditions and
// sets the first timer, and Stop ends it all, on request, on walking off or on leaving the scene.
// Training belongs to the visit; the moment of leaving goes into the character's Away, from which
// ComeBack reckons the minutes. Both ways pay through Earn, but only the time away uses up dolls.
constexpr uint8_t kTraining = 105;
constexpr uint16_t kDoll = 34442;
constexpr uint8_t kWayToThePost = 4;  // in MobileMap.txt, which also has the post's level
// The limit of minutes holds for a training in the scene and for one absence, each by itself.
constexpr int kMostMinutes = 480, kExpPerLevel = 3, kReach = 40;

struct Gains {
    int minutes = 0, own = 0, pets = 0;
};
struct Training {  // of a visit
    bool isOffered = false, isOn = false;
    int round = 0;  // tells the timer of an earlier training from this one's
    // Where the offer was made; HasStrayed measures from here.
    int x = 0, y = 0;
    Gains gains;
};
struct Away {  // of a character who left while training
    // Empty unless the character left in the middle of a training. Seconds of the server's clock.
    std::optional<double> since;
};

const rOneTransferPointData& Place(Visitor& one) {
    return one.server.Table<CTransferPointData>().GetData(kWayToThePost);
}

// Experience is minutes * level of the post * 3, and a fighting pet gets half, rounded down. At a
// post of level 25 one minute brings 75 and 37; two minutes at once bring 150 and 75, a point more
// for the pet than two single ones.
Gains Earn(Visitor& one, int minutes) {
    Pet* pet = one.character->State<Pets>().Fighting();
    const int amount = minutes * Place(one).TargetObjLv * kExpPerLevel;
    GiveExperience(one, amount);
    if (pet) GivePetExperience(one, *pet, amount / 2);
    return {minutes, amount, pet ? amount / 2 : 0};
}

void SendSummary(Visitor& one, bool isResult, const Gains& gains, int dollsUsed = 0, int dollMinutes = 0) {
    constexpr int kLevelsApart = 20;
    PacketWriter out = PacketWriter().Write<uint8_t>(isResult ? 2 : 1, kLevelsApart);
    out.Write<uint16_t>(gains.minutes).Write<bool>(true).Write<int32_t>(gains.own);
    out.Write<bool>(true).Write<int32_t>(gains.pets, dollsUsed).Write<uint16_t>(dollMinutes, 0);
    one.Send(kTraining, 1, out);
}

PacketWriter Trainee(Visitor& one) {
    const Fighter fighter = Fighter::Of(one);
    return PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(Limit<uint16_t>(fighter.attack),
                                                                   Limit<uint16_t>(fighter.magic));
}

// Each timer sets the next one, so a training has one chain of them, begun by Start.
void WaitAMinute(Visitor& trainee) {
    trainee.After(60, [round = trainee.State<Training>().round](Visitor& one) {
        Training& training = one.State<Training>();
        // Stop raises the round, so a timer left over from before finds another number and ends
        // its chain. After 480 minutes the chain ends as well, though the training stays on.
        if (training.round != round || training.gains.minutes >= kMostMinutes) return;
        const Gains more = Earn(one, 1);
        Gains& all = training.gains;
        all = {all.minutes + 1, all.own + more.own, all.pets + more.pets};
        one.Send(kTraining, 7, PacketWriter().Write<int32_t>(more.own, more.pets));
        WaitAMinute(one);
    });
}

// Exactly 40 away still counts as near.
bool HasStrayed(Visitor& one) {
    const Training& training = one.State<Training>();
    return std::hypot(one.character->x - training.x, one.character->y - training.y) > kReach;
}

Then Offer(Visitor& one, CommandWords&) {
    Training& training = one.State<Training>();
    if (training.isOn) {
        SendSummary(one, false, training.gains);
    } else {
        // Fields not named here start afresh, the gains among them. The round is carried over on
        // purpose: set back to 0, it could match a timer that still waits.
        training = {.isOffered = true, .round = training.round, .x = one.character->x, .y = one.character->y};
        one.Send(kTraining, 4, PacketWriter().Write<uint8_t>(Place(one).TargetObjLv));
    }
    return Then::End;
}

void Start(Visitor& one, PacketReader&) {
    enum Refusal { kNone, kInFight, kInTeam, kRiding = 5, kTooFar = 7 };
    Training& training = one.State<Training>();
    // A second start would set a second chain of timers and pay double.
    if (training.isOn) return;
    const Refusal refusal = IsFighting(one)                          ? kInFight
                            : IsInTeam(one)                          ? kInTeam
                            : one.character->State<Pets>().ridden    ? kRiding
                            : !training.isOffered || HasStrayed(one) ? kTooFar
                                                                     : kNone;
    // Cleared only after the refusal was worked out, which reads it. The offer is used up either
    // way, so a refused player has to ask at the post again.
    training.isOffered = false;
    if (refusal) return one.Send(kTraining, 6, PacketWriter().Write<uint8_t>(refusal));
    training.isOn = true;
    one.SendToScene(kTraining, 2, Trainee(one));
    WaitAMinute(one);
}

// May be called at any time: it withdraws an open offer, and does no more if no training is on.
void Stop(Visitor& one) {
    Training& training = one.State<Training>();
    training.isOffered = false;
    if (!std::exchange(training.isOn, false)) return;
    ++training.round;
    one.SendToScene(kTraining, 3, PacketWriter().Write<int32_t>(one.Id()));
}

// A doll lasts as many minutes as it has uses.
void SettleTimeAway(Visitor& one, int minutes) {
    const int life = Items(one).GetOneItem(kDoll).UseCount;
    // Without a doll the time away brings nothing; -1 in place of the number of dolls says so in
    // the summary.
    if (CountOf(one, kDoll) == 0) return SendSummary(one, true, {}, -1);
    auto& bag = one.character->bag;
    int trained = 0, used = 0, left = 0;
    // Goes through the time minute by minute. If a doll has 60 uses, 150 minutes with three fresh
    // ones use up two and leave 30 on the third; with only two, training ends after 120.
    for (minutes = std::min(minutes, kMostMinutes); trained < minutes; ++trained) {
        // Looked up anew each minute, because TakeAt may have removed the entry of the last doll.
        const auto doll = std::ranges::find_if(bag, [](const auto& at) { return at.second.item == kDoll; });
        if (doll == bag.end()) break;
        // Damage counts the minutes spent and stays on a doll that isn't finished, so the next
        // absence goes on from there.
        left = life - ++doll->second.damage;
        if (left > 0) continue;
        doll->second.damage = 0;  // of the next one in the stack
        TakeAt(one, doll->first);
        ++used;
    }
    // The loop wrote the damage straight into the bag, which the client hasn't heard of yet.
    SendBag(one);
    SendSummary(one, true, Earn(one, trained), used, std::max(left, 0));
}

void ComeBack(Visitor& one) {
    // Reading the mark also removes it, so the same absence is never paid twice. Less than a full
    // minute counts as none.
    const auto since = std::exchange(one.character->State<Away>().since, std::nullopt);
    const int minutes = since ? static_cast<int>((one.server.clock.Now() - *since) / 60) : 0;
    if (minutes > 0) SettleTimeAway(one, minutes);
}

void ShowTheWay(Visitor& one, PacketReader& in) {
    if (one.character->ItemAt(in.Read<uint8_t>()) == kDoll)
        one.Send(kTraining, 9, PacketWriter().Write<uint8_t>(kWayToThePost));
}

// A doll must be in the bag for the journey, but it isn't used up.
void GoThere(Visitor& one, PacketReader&) {
    if (CountOf(one, kDoll) && !IsFighting(one))
        one.MoveTo(Place(one).SceneID, Place(one).MapX, Place(one).MapY);
}

const Answers kAnswers{{105, 2, Start},
                       {105, 3, [](Visitor& one, PacketReader&) { Stop(one); }},
                       {105, 9, GoThere},
                       {105, 10, ShowTheWay}};
const EventActions kActions{{"train", Offer}};

const On kWalk{Hooks::Walk, [](Visitor& one) {
                   // Walking off also ends an offer that wasn't taken up. For somebody without
                   // either, Stop does nothing that others see.
                   if (HasStrayed(one)) Stop(one);
               }};
// Leaving the scene is the first half of leaving the game; a journey takes the mark back.
const On kLeave{Hooks::LeaveScene, [](Visitor& one) {
                    // Must come before Stop, which clears isOn.
                    if (one.State<Training>().isOn)
                        one.character->State<Away>().since = one.server.clock.Now();
                    Stop(one);
                }};
const On kTravel{Hooks::Travel, [](Visitor& one) { one.character->State<Away>().since.reset(); }};
const On kArrive{Hooks::Arrive, ComeBack};
// Start told only those who were in the scene then; whoever meets the trainee later learns of it
// here.
const On kIntroduce{Hooks::Introduce, [](Visitor& viewer, Visitor& one) {
                        if (one.State<Training>().isOn)
                            viewer.Send(kTraining, 5, Trainee(one).Write<bool>(true));
                    }};

const Commands kCommands{
    {"trained-away", [](Visitor& one, CommandWords& words) { SettleTimeAway(one, words.Number()); }}};

}  // namespace
