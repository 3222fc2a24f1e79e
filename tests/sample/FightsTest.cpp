// Fights from end to end, where a tour has nothing to show.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/arena/CPkManager.h"
#include "engine/app/App.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/chars/Boosts.h"
#include "sample/server/fight/Fight.h"
#include "sample/server/fight/FightGains.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/pvp/Arena.h"
#include "tests/sample/WorldTest.h"

namespace {

// Starts fights against a single beast and gathers their outcomes. Whatever the plan holds besides
// its enemies and its callback is kept, so tests can set harms, rounds or fleeing in it.
class Fights : public WorldTest {
protected:
    void Start(FightPlan plan, uint16_t beast) {
        plan.enemies = {Fighter::Beast(server, beast)};
        plan.done = [this](Visitor&, const FightOutcome& outcome) { results.push_back(outcome.result); };
        ASSERT_TRUE(StartFight(Me(), plan));
        // A second fight is refused while the first is on. Nobody may be in a fight when Start is
        // called.
        EXPECT_FALSE(StartFight(Me(), plan));
    }
    // One entry for each fight that has ended, in order. A fight that told its outcome twice would
    // show here.
    std::vector<FightOutcome::Result> results;
};

TEST_F(Fights, TellTheirOutcomeOnceHoweverTheyEnd) {
    ASSERT_TRUE(Enter());
    const std::string automatic = "until shown Btn_Auto\ntap Btn_Auto\nplay-out\nwait 0.5";
    const int experience = Me().character->experience;
    Start({}, 12001);
    ASSERT_TRUE(Follow(automatic));
    EXPECT_GT(Me().character->experience, experience);
    EXPECT_EQ(QZ::InGamePlayer()->Exp, Me().character->experience);
    EXPECT_EQ(QZ::InGamePlayer()->Hp, Me().character->hp);

    const int life = Me().character->hp;
    // The limit of two rounds ends this one as lost, and as it does no harm, life is afterwards
    // what it was before.
    Start({.harms = false, .mostRounds = 2}, 12005);
    ASSERT_TRUE(Follow(automatic));
    EXPECT_EQ(Me().character->hp, life);
    EXPECT_EQ(QZ::InGamePlayer()->Hp, life);

    Start({}, 12005);
    // The connection is cut in the middle of the third fight, which counts as having fled.
    ASSERT_TRUE(Follow("until shown Btn_Auto\ntap Btn_Auto\nwait 1\nserver cut\nwait 1"));
    EXPECT_EQ(results, (std::vector{FightOutcome::Won, FightOutcome::Lost, FightOutcome::Fled}));
}

TEST_F(Fights, AreNoPlaceToGoHomeFrom) {
    ASSERT_TRUE(Enter());
    Start({}, 12001);
    // The request goes straight to the server, so the refusal is the server's own and doesn't
    // depend on what the client offers in a fight.
    EXPECT_TRUE(Follow("until shown Panel_FightChoose\nserver ask 5 17 1\nuntil told 战斗中不能这么做"));
    EXPECT_TRUE(IsFighting(Me()));
    EXPECT_THAT(results, testing::IsEmpty());
}

TEST_F(Fights, WaitForNobodyWhenThePetRestsInItsTurn) {
    ASSERT_TRUE(Enter());
    Start({}, 12005);
    // After the player's guard the round still waits for the pet. Sending the pet to rest takes
    // away the last one it waits for, so the round has to be played and the next choice has to
    // appear.
    EXPECT_TRUE(Follow(R"(
        until shown Btn_Gurd
        tap Btn_Gurd
        wait 0.5
        server ask 19 2
        until gone Panel_FightChoose
        until shown Panel_FightChoose 15)"));
}

TEST_F(Fights, AreNotAskedOnceTheClientIsToStartAnew) {
    ASSERT_TRUE(Enter());
    Start({}, 12001);
    ASSERT_TRUE(Follow("until shown Panel_FightChoose\nserver send 0 65\nuntil shown Form_WarningMsg"));
    // This is meant to fail: the back key answers the message, the client quits, and the script
    // can't go on. Were the key taken by the fight, the script would succeed.
    EXPECT_FALSE(Follow("key back\nwait 0.1"));
    EXPECT_TRUE(App::IsQuitting());  // as that offer says
}

TEST_F(Fights, AreOneForTwoWhoSpeakToTheSameEnemyInADungeon) {
    ASSERT_TRUE(Enter("rich") && EnterOther("demo") && Follow(R"(
        server ask 85 3 w:106 t:
        server as 小滿 ask 85 5 w:61501
        server ask 85 7
        server ask 85 9
        server as 小滿 ask 85 9
        until scene 61501
        other until scene 61501
        wait 1)"));
    // Ends with the first player in the fight and the other still before the enemy's words, so
    // each use can decide when the other reads on.
    const std::string bothSpeak = R"(
        tap Map/@灯笼小鬼
        other tap Map/@灯笼小鬼
        until says se_TalkMsgFormPlus 和声
        other until says se_TalkMsgFormPlus 和声
        read 和声
        until shown Panel_FightChoose
        )";
    ASSERT_TRUE(Follow(bothSpeak + "other read 和声\nother until shown Panel_FightChoose"));
    const Visitor& other = *server.Find(GTransWordsFunc::ToLocalStr("小滿"));
    // Both point to one fight: the second to speak joins and doesn't get an enemy of his own.
    EXPECT_EQ(other.State<Fighting>().fight, Me().State<Fighting>().fight);
    ASSERT_TRUE(Follow(R"(
        server leave-fight
        server as 小滿 leave-fight
        until event-over
        other until event-over)"));

    // This time the first wins while the other is still reading. Reading on then has to end his
    // event without a fight against somebody who is beaten.
    ASSERT_TRUE(Follow(bothSpeak + "tap Btn_Auto\nplay-out\nuntil not says DupEnemyList 灯笼小鬼"));
    EXPECT_TRUE(Follow("other read 和声\nother until event-over\nother expect quiet"));
    EXPECT_FALSE(IsFighting(other)) << "the enemy is beaten by now";

    ASSERT_TRUE(Follow(R"(
        walk 940,600
        other walk 1060,600
        tap Map/@蓝甲虫
        other tap Map/@蓝甲虫
        until says se_TalkMsgFormPlus 鼓手
        other until says se_TalkMsgFormPlus 鼓手
        read 鼓手
        until shown Panel_FightChoose
        tap Btn_Auto)"));
    // Steps singly to stop at the moment when the fight is over but its winner hasn't returned
    // yet. The limit makes a fight that never ends fail in the checks below and not hang.
    for (int frame = 0; frame < 6000 && Me().State<Fighting>().fight; ++frame) Step();
    EXPECT_TRUE(Follow("other read 鼓手\nother until event-over"));
    EXPECT_TRUE(IsFighting(Me())) << "the winner isn't even back";
    // The enemy is beaten from the end of the fight on, not only from the winner's return.
    EXPECT_FALSE(IsFighting(other));
}

TEST_F(Fights, ResidentsAreAtFullStrengthInEach) {
    ASSERT_TRUE(Enter());
    for (Visitor* one : server.Players()) {
        if (one->IsResident()) {
            EXPECT_EQ(one->character->hp, one->character->maxHp);
        }
    }
    // Both the resident and the pet are weakened on purpose, since those found at full strength
    // above would prove nothing.
    ASSERT_TRUE(Follow("server resident 阿石\nserver as 阿石 life 5"));
    Visitor& one = *server.Find(GTransWordsFunc::ToLocalStr("阿石"));
    Pet& dog = *GivePet(one, 14081);
    dog.hp = 1;
    ASSERT_TRUE(Follow("server as 阿石 fight 12001\nserver as 阿石 leave-fight\nwait 1"));
    // Checked after leaving a fight, so neither the old wounds nor new ones stay with them.
    EXPECT_EQ(one.character->hp, one.character->maxHp);
    EXPECT_EQ(dog.hp, dog.MaxHp());
}

TEST_F(Fights, ACloverMakesBeastsDropMore) {
    ASSERT_TRUE(Enter());
    EXPECT_EQ(DropChance(Me(), 30), 30);
    ASSERT_TRUE(Follow("server give 35142\nserver ask 23 15 bag:35142 1 0 0"));
    // Using the item doubles the chance: 30 becomes 60.
    EXPECT_EQ(DropChance(Me(), 30), 60);
}

TEST_F(Fights, ABottleIsNotEmptiedByOneDraught) {
    ASSERT_TRUE(Enter() && Follow("server life 40"));
    Start({}, 12003);
    // Goes through the client's bag to use the bottle on oneself, then guards with the pet to
    // complete the round. Afterwards the server still holds the bottle, and the client's bag has
    // to agree with it.
    EXPECT_TRUE(Follow(R"(
        until shown Btn_Item
        tap Btn_Item
        until shown Form_Equipment
        wait 0.3
        tap item:33100
        until shown PopInfo
        tap PopInfo/Btn_Use
        tap fighter:4,2
        tap Btn_Gurd
        until gone Btn_Gurd
        until shown Btn_Gurd 60
        expect server holds 33100 1
        expect same-bag)"));
    EXPECT_GT(Me().State<Fighting>().fight->Fighters().front().hp, 40);
}

TEST_F(Fights, WhatIsEatenWhereNobodyIsHarmedStillHelps) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(Follow("server life 40"));
    Start({.harms = false}, 12003);
    const int spirit = Me().character->sp;
    // A copy, so that the fight which is still on isn't changed by the made-up values.
    Fighter own = Me().State<Fighting>().fight->Fighters().front();
    own.hp = 90;
    own.sp = 0;
    // Life rises from 40 to 90 and that is kept. The spirit of 0 would be a loss, and without harm
    // losses don't count.
    SettleWounds(Me(), std::array{&std::as_const(own)}, /*harms=*/false);
    EXPECT_EQ(std::pair(Me().character->hp, Me().character->sp), std::pair(90, spirit));
}

TEST_F(Fights, TakeNoCommandsForOthersAndNoItemsThatAreNotThere) {
    ASSERT_TRUE(Enter());
    Start({.mayFlee = false}, 12003);
    const auto& fighters = Me().State<Fighting>().fight->Fighters();
    // Sent past the client, which wouldn't offer such commands. The last fighter is the beast, and
    // it must not have taken an order from the player.
    ASSERT_TRUE(Follow("server ask 50 1 2 2 0 0 w:60041 0 0 0\nserver ask 50 1 9 9 9 9 w:0 0 0 0"));
    EXPECT_FALSE(fighters.back().command);
    ASSERT_TRUE(
        Follow("server ask 50 2 4 2 4 2 w:33401 0 0 1 0\nserver ask 50 1 3 2 0 0 w:60041 0 0 0\nwait 6"));
    // Life isn't above what the player came with, so nothing was gained from an item that isn't in
    // the bag, and the second fighter is still in the fight.
    EXPECT_LE(fighters[0].hp, Me().character->hp);
    EXPECT_FALSE(fighters[1].gone);

    // Taking the cap off is the player's turn: the round doesn't wait for another command.
    ASSERT_TRUE(Follow("until shown Btn_Auto\nserver ask 23 12 1 40"));
    EXPECT_TRUE(fighters[0].command);
}

TEST_F(Fights, WhoCannotBeCaughtIsStruckInstead) {
    ASSERT_TRUE(Enter());
    Start({}, 12003);
    const auto& fighters = Me().State<Fighting>().fight->Fighters();
    const Cell enemy = fighters.back().cell;
    // The cell is asked for and not written down, so the tap meets the beast wherever the fight
    // has placed it.
    ASSERT_TRUE(Follow(fmt::format("until shown Btn_Grab\ntap Btn_Grab\ntap fighter:{},{}\nuntil told 抓不走",
                                   enemy.col, enemy.row)));
    // The turn isn't lost with the refusal: a command is there, with skill 0 in place of the
    // catch.
    EXPECT_EQ(fighters.front().command.value().skill, 0);
}

TEST_F(Fights, TellOfWoundsAfterEachRound) {
    ASSERT_TRUE(Enter());
    const int life = Me().character->hp;
    // Six enemies make sure that somebody gets hurt in one round, even behind a guard. Start isn't
    // used because it puts in a single beast.
    ASSERT_TRUE(StartFight(Me(), {.enemies = std::vector(6, Fighter::Beast(server, 12003)), .harms = false}));
    const Fighter& own = Me().State<Fighting>().fight->Fighters().front();
    // The two taps are the commands of the player and of the pet. The button goes while the round
    // is played and comes back for the next one.
    ASSERT_TRUE(
        Follow("until shown Btn_Gurd\ntap Btn_Gurd\nwait 0.5\ntap Btn_Gurd\nuntil gone Btn_Gurd\n"
               "until shown Btn_Gurd 60"));
    EXPECT_LT(own.hp, life);
    // The client shows the fighter's life during the fight. The character's own is still
    // untouched, as this fight does no harm.
    EXPECT_EQ(QZ::InGamePlayer()->Hp, own.hp);  // the bag, which opens in fights, shows it
}

TEST_F(Fights, APetThatFallsPaysOnceThoughAnotherTakesItsPlace) {
    constexpr uint16_t kFox = 14081, kDuck = 14162;
    ASSERT_TRUE(Enter());
    GivePet(Me(), kFox, 5);
    GivePet(Me(), kDuck, 5);
    Pets& pets = Me().character->State<Pets>();
    Pet& fox = *pets.OfKind(kFox);
    // Experience to lose, without which the price of falling couldn't be seen.
    GivePetExperience(Me(), fox, 20);
    // One point of life is left, so the first round against six beasts is enough to fell the pet.
    SetPetLife(Me(), fox, 1, 0);
    SendPetToFight(Me(), fox.place);
    const int experience = fox.experience;
    ASSERT_TRUE(StartFight(Me(), {.enemies = std::vector(6, Fighter::Beast(server, 12003))}));
    // The second place in the fight is the pet's. It is looked at before the change, as the duck
    // stands there afterwards.
    const Fighter& fights = Me().State<Fighting>().fight->Fighters().at(1);
    ASSERT_TRUE(
        Follow("until shown Btn_Gurd\ntap Btn_Gurd\nwait 0.5\ntap Btn_Gurd\nuntil gone Btn_Gurd\n"
               "until shown Btn_Gurd 60"));
    ASSERT_EQ(fights.hp, 0);
    SendPetToFight(Me(), pets.OfKind(kDuck)->place);
    ChangePetInFight(Me());
    // The fallen pet pays when it is replaced.
    EXPECT_EQ(fox.experience, experience - 1);
    ASSERT_TRUE(Follow("server goto 101 1010 1020\nuntil gone FightUI"));
    // Leaving the fight settles it once more, and the fox, which has paid already, must not pay
    // again.
    EXPECT_EQ(fox.experience, experience - 1);
}

TEST_F(Fights, APetGetsBetterAtWhatItDoes) {
    constexpr uint16_t kBell = 16001;
    ASSERT_TRUE(Enter());
    Start({}, 12005);
    // The player guards and the pet uses its skill on the beast, which is one use and so one point
    // of experience.
    ASSERT_TRUE(
        Follow("until shown Btn_Gurd\ntap Btn_Gurd\nwait 0.5\ntap Btn_Skill\nuntil shown Skill16001\ntap "
               "Skill16001\n"
               "tap fighter:2,3\nuntil gone Btn_Gurd\nuntil shown Btn_Gurd 60"));
    Pet& cat = *Me().character->State<Pets>().Fighting();
    EXPECT_EQ(cat.skillExperience[0], 1);
    while (cat.skillLevels[0] == 1) PractisePetSkill(Me(), cat, kBell);
    // Practice goes on until the level rises, and the player is told of it.
    ASSERT_TRUE(Follow("until told 追铃铛"));
    // The client counts its skills from 1, so the server's first one, at 0, is found at 1 there.
    EXPECT_EQ(QZ::InGamePlayer()->m_cGoFightNpc->Skills.at(1).Lv, 2);

    const int attack = Fighter::PetOf(Me())->attack;
    // A fighter made anew from the same pet has to be stronger, with nothing changed but its
    // faith.
    cat.faith = 100;
    EXPECT_GT(Fighter::PetOf(Me())->attack, attack) << "it is loyal";
}

TEST_F(Fights, TwoPlayersChallengeEachOther) {
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(EnterOther("rich"));
    const int life = Me().character->hp;
    // The first to choose has to wait and is told so; the round begins once the other has chosen
    // too. Each is then told the outcome from their own side, and life is the same as before.
    EXPECT_TRUE(Follow(R"(
        server goto 104 200 300
        server as 金穗 goto 104 300 300
        wait 2
        server ask 11 2 2 id:金穗 w:0
        until shown Btn_Auto
        tap Btn_Auto
        until told 还有人没选好
        other until shown Btn_Auto
        other tap Btn_Auto
        play-out
        other until gone FightUI
        until told 切磋输了
        other until told 切磋赢了
        other expect quiet
        expect quiet)"));
    EXPECT_EQ(Me().character->hp, life);
}

TEST_F(Fights, ATeamGoesOnWhenAllAreBack) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    // The lantern fight, which has two waves.
    ASSERT_TRUE(
        Follow("server level 90\nserver ask 186 1 2 2 1\nserver as 金穗 ask 186 4 w:1\n"
               "server ask 186 7 w:1 1\nserver as 金穗 ask 186 7 w:1 1\nuntil shown Btn_Auto\ntap Btn_Auto"));
    const Visitor& mate = *server.Find(GTransWordsFunc::ToLocalStr("金穗"));
    while (!Me().State<Fighting>().back) ASSERT_TRUE(Follow("wait 0.2"));
    // Brings back only one of the two. After 2.2 seconds the next wave hasn't begun, as the other
    // is still missing; 8 seconds later both are in it together.
    Fight::ComeBack(Me());
    ASSERT_TRUE(Follow("wait 2.2"));
    EXPECT_FALSE(IsFighting(Me()));
    ASSERT_TRUE(Follow("wait 8"));
    EXPECT_TRUE(Me().State<Fighting>().fight);
    EXPECT_EQ(Me().State<Fighting>().fight, mate.State<Fighting>().fight);
}

TEST_F(Fights, AFollowersStepsCallNoBeastsAndHisTalksGoOn) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    ASSERT_TRUE(
        Follow("server goto 103 520 660\nuntil scene 103 20\nserver as 金穗 goto 103 520 640\nwait 2\n"
               "server wilds-wake\nserver as 金穗 team 小滿\nwait 1"));
    // Six steps are more than enough to meet beasts for somebody who walks alone, since every
    // third one calls them here.
    for (const char* x : {"500", "540", "500", "540", "500", "540"})
        ASSERT_TRUE(Follow("server ask 6 1 4 w:" + std::string(x) + " w:660 0 0"));
    EXPECT_FALSE(IsFighting(Me()));
    // The follower is in the middle of a talk when the leader's fight begins, so he is not drawn
    // into it.
    ASSERT_TRUE(Follow(
        "tap Map/@守林人老松\nuntil says se_TalkMsgFormPlus 空地\nserver as 金穗 fight 12001\nwait 1"));
    EXPECT_FALSE(IsFighting(Me())) << "though his leader is";
}

TEST_F(Fights, InTheArenaShowTheDayThatTheRewardIsFor) {
    ASSERT_TRUE(Enter("rich"));
    // Puts the record a day back. The list that is sent and the place that is looked up have to
    // belong to that same day.
    --Me().character->State<ArenaRecord>().day;  // she comes back on the next
    SendTodaysGroup(Me());
    ASSERT_TRUE(Follow("wait 0.1"));
    const auto& rows = Manager<CPkManager>()->Lists().today.rows;
    ASSERT_EQ(rows.size(), 10);
    // Places count from 1 and rows from 0.
    EXPECT_EQ(rows.at(PlaceInGroupOf(Me()) - 1).ID, Me().Id());
}

TEST_F(Fights, InTheArenaAreComparedWithThoseOfTheSameDay) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    Visitor& rich = *server.Find(GTransWordsFunc::ToLocalStr("金穗"));
    const int behindHer = PlaceInGroupOf(Me());
    --rich.character->State<ArenaRecord>().day;  // she has just come back
    // The other was ahead. With her record on another day she is no longer compared, and the place
    // gets better by one.
    EXPECT_EQ(PlaceInGroupOf(Me()), behindHer - 1);
}

TEST_F(Fights, AreFollowedBySomePeaceInTheWilds) {
    ASSERT_TRUE(Enter());
    // The third one in the clearing calls beasts.
    const std::string step = "server ask 6 1 4 w:520 w:640 0 0\n";
    ASSERT_TRUE(Follow("server goto 103 520 660\nuntil scene 103 20\nserver wilds-wake\n" + step + step));
    Start({}, 12001);
    // Two steps were taken before the fight, so the next would be the third. That two more stay
    // quiet shows that the count begins anew after a fight.
    ASSERT_TRUE(Follow("until shown Btn_Auto\ntap Btn_Auto\nplay-out\nwait 0.5\n" + step + step));
    EXPECT_FALSE(IsFighting(Me()));
    // The third step since the fight calls beasts again, so the peace doesn't last.
    ASSERT_TRUE(Follow(step));
    EXPECT_TRUE(IsFighting(Me()));
}

TEST_F(Fights, WhoHasFledCatchesHisBreath) {
    ASSERT_TRUE(Enter());
    // To and fro in the clearing, where beasts come after every few steps.
    const std::string walk = "tap -60,0\nwait 0.8\ntap 60,0\nwait 0.8\n";
    ASSERT_TRUE(Follow("server goto 103 520 660\nuntil scene 103 20\nserver wilds-wake"));
    Start({}, 12001);
    // Being moved away by the server ends the fight, and that counts as fleeing.
    ASSERT_TRUE(Follow("wait 1\nserver goto 103 520 660\nuntil gone FightUI\nwait 1"));
    ASSERT_EQ(results, std::vector{FightOutcome::Fled});
    ASSERT_TRUE(Follow(walk + walk));
    EXPECT_FALSE(IsFighting(Me()));
    // The same walk as before meets beasts after 8 seconds, so it was the pause that kept them
    // away and not the place.
    ASSERT_TRUE(Follow("wait 8\n" + walk + walk));
    EXPECT_TRUE(IsFighting(Me()));
}

}  // namespace
