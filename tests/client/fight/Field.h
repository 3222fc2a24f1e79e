/*
 * Stages a fight through the same messages a server would send. Fighter makes the record of one
 * fighter, List joins records into the message that opens the field, and Begin delivers it and
 * clears what the client sent in return. Action and Target build a round's blows in the same way,
 * and Play lets them run out. The order and width of the fields is the contract here: one byte too
 * many or too few shifts everything behind it.
 */
#pragma once
// A fight as the server would begin it: the player with a cat on the right, two beasts on the left.
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "tests/client/fixtures/GameTest.h"

class Field : public GameTest {
protected:
    using Motion = CH_TMotionInfo_RunTime;
    // A cell is a column and a row. Columns 3 and 4 hold the player's side, and the enemies stand
    // in column 2.
    static constexpr FightCell kMe{4, 2}, kPet{3, 2}, kBeast{2, 1}, kOther{2, 2};
    static constexpr int kCat = 14156, kJelly = 12001, kHp = 25, kSp = 26;

    Field() { Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat, .NpcKind = 1}, COneNpcData{.ID = kJelly}}); }

    static Ref<CFightManager> Fight() { return Manager<CFightManager>(); }
    static Ref<CFightUnit> Unit(FightCell cell) { return CFightUnit::At(cell); }
    static int Life(FightCell cell) { return Fight()->GetFighterAttr(cell.Col, cell.Row, E_AttrKind::Hp); }
    static PacketWriter At(FightCell cell) { return PacketWriter().Write<uint8_t>(cell.Col, cell.Row); }
    static void LoadMotions(const CMotionDataManager::Motions& motions) {
        DataMgrs::MotionData->Load(CMotionDataManager::Write(motions));
    }

    // With 200 of 300 life and 40 of 50 spirit.
    static PacketText Fighter(int kind, int id, FightCell cell, int master = 0) {
        PacketWriter out;
        out.Write<uint8_t>(kind).Write<int32_t>(id).Write<uint16_t>(master ? 1 : 0).Write<int32_t>(master);
        // Both maxima come before the present values, and life takes four bytes where spirit takes
        // two.
        out.WriteBytes(At(cell)).Write<int32_t>(300).Write<uint16_t>(50).Write<int32_t>(200).Write<uint16_t>(
            40);
        out.Write<uint8_t>(9, 3, 1, 2);                  // level, element, degree, career
        out.Write<uint16_t>(0, 0).Write<uint8_t>(2, 5);  // two looks, sex, hair
        out.Write<int32_t>(444444444, 444444444).WriteText({"Name"});
        // The six pieces worn; each number equals its slot, so that a test can tell which one it
        // reads.
        return out.Write<uint16_t>(1, 2, 3, 4, 5, 6);
    }
    static PacketText List(const std::vector<PacketText>& fighters) {
        PacketWriter out;
        // The count is a single byte and must match the records that follow.
        out.Write<uint8_t>(51, 0, fighters.size());
        for (const PacketText& fighter : fighters)
            out.Write<uint8_t>(E_WarType::War_Server).WriteBytes(fighter);
        return out;
    }
    void Begin() {
        Receive(11, 250,
                List({Fighter(2, kMyId, kMe), Fighter(4, kCat, kPet, kMyId), Fighter(3, kJelly, kBeast),
                      Fighter(3, kJelly, kOther)}));
        // The field is built during this step. What was sent meanwhile is dropped, so tests find
        // only their own messages.
        Step();
        Sent();
    }

    // One entry for the target; a negative amount is taken away.
    static PacketText Target(FightCell cell, int attribute, int amount, int reaction = 0) {
        // The amount travels without its sign: -5 becomes 5 followed by true, and 9 becomes 9
        // followed by false.
        return At(cell)
            .Write<uint8_t>(1, reaction, 1, attribute)
            .Write<int32_t>(std::abs(amount))
            .Write<bool>(amount < 0);
    }
    static PacketText Action(FightCell actor, int skill, const std::vector<PacketText>& targets) {
        PacketWriter out;
        out.Write<uint16_t>(0).WriteBytes(At(actor)).Write<uint16_t>(skill).Write<uint8_t>(0, targets.size());
        for (const PacketText& target : targets) out.WriteBytes(target);
        return out;
    }
    // Until all actions have ended.
    void Play() {
        // The limit keeps an action that never ends from hanging the test. A failed ASSERT leaves
        // only this method, so the caller still goes on.
        for (int frame = 0; frame < 600 && Fight()->SkillCount() > 0; ++frame) Step();
        ASSERT_EQ(Fight()->SkillCount(), 0);
    }

    // Leaps to the enemy, and lands its blow behind the first of three steps.
    static constexpr uint16_t kFlinch = 60011;
    static Motion Blow() {
        // HitID names the motion that the struck one plays, so kFlinch has to be loaded along with
        // this one.
        Motion motion{.FirstKind = 1, .LastKind = 1, .HitID = kFlinch, .HitTime = 1, .MotionTotalPoint = 3};
        motion.Steps.assign(3, {.MotionRj = 35, .MotionInterval = 100, .MotionPath = {520, 0}});
        motion.Bloods = {{1, 100}};
        return motion;
    }
    // One short step backwards. Many tests use it for the escape too, so that a fight is soon
    // over.
    static Motion Flinch() {
        return {.MotionTotalPoint = 1, .Steps = {{.MotionInterval = 200, .MotionPath = {-10, 0}}}};
    }
};
