/*
 * Puts a player and a pet into a fight built from loaded tables and received packets, and reads
 * back what the client sends. SetUp must fill the tables before the list of fighters arrives;
 * ReceiveList then brings the fighters and NewRound opens the choosing, which Begin does in one
 * go. Fighter encodes an entry for either ReceiveList or Join. Cells are written as two digits,
 * the column times ten plus the row, so 42 is column 4, row 2.
 */
#pragma once
// A fight whose commands are being chosen.
#include <gmock/gmock.h>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/rules/FightRules.h"
#include "client/base/types/E_AttrKind.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/fightui/CFightUI.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/CThing.h"
#include "engine/draw/Sprite.h"
#include "tests/client/fixtures/GameTest.h"

namespace fight_screen {

using testing::ElementsAre;
using testing::IsEmpty;
using Numbers = std::vector<int>;

constexpr uint16_t kPet = 77, kBeast = 78, kTea = 301, kDud = 302;
// Tests also spell some of these numbers out in widget names, such as Skill19001 or
// StatusIcon/19005. kGuard has to equal what Btn_Gurd sends by itself.
constexpr uint16_t kFire = 19001, kHeal = 19002, kWake = 19003, kCostly = 19004, kSeal = 19005,
                   kGuard = 60021;

// The player at 42 with the pet at 32, against beasts at 22 and 23, and a fallen one at 12.
class FightScreen : public GameTest {
protected:
    void SetUp() override {
        Load<CSkillDataManager, COneSkillData>(
            DataMgrs::SkillData, {
                                     {.ID = kFire,
                                      .ReduceSP = 10,
                                      .FightWay = 2,
                                      .Key = 1,
                                      .GId = 1,
                                      .LvLimit = 1,
                                      .RangeKind4 = 3},
                                     {.ID = kHeal, .FightWay = 7, .Key = 2, .TargetKind = 5, .GId = 1},
                                     {.ID = kWake, .FightWay = 8, .Key = 3, .TargetKind = 2},
                                     {.ID = kCostly, .ReduceSP = 99, .FightWay = 1, .Key = 4},
                                     {.ID = kSeal, .HitStatus = 1, .GId = 1},
                                     {.ID = kGuard, .TargetKind = 3},
                                     {.ID = 10001, .FightWay = 1},
                                     {.ID = 10024, .TargetKind = 2},
                                     {.ID = 10025, .TargetKind = 2},
                                 });
        // The pet knows kFire alone and the beasts know nothing, so the pet's list of skills
        // differs from the player's.
        Load<CNpcDataManager, COneNpcData>(DataMgrs::NpcData,
                                           {{.ID = kPet, .Skill = {0, kFire}}, {.ID = kBeast}});
        Load<CItemDataManager, COneItemData>(
            DataMgrs::ItemData, {
                                    {.ID = kTea, .Attribute = {25}, .FitType = 8, .SpecialAbility = 118},
                                    {.Kind = 24, .ID = kDud, .SkillLink = kFire},
                                });
        CMotionDataManager::Motions motions;  // without steps, for any weapon
        for (const uint16_t skill : {kFire, kHeal, kWake, kCostly, kSeal, kGuard})
            motions[skill].WeaponKind = {0, 1, 1, 1, 1, 1};
        DataMgrs::MotionData->Load(CMotionDataManager::Write(motions));
        // Key is the index into Me()->Skill, so the skill table must be loaded by now and the four
        // keys must differ.
        for (const uint16_t skill : {kFire, kHeal, kWake, kCostly}) {
            Me()->Skill[DataMgrs::SkillData->FindOne(skill).Key].Lv = 1;
            Me()->SkillIDList.push_back(skill);
        }
        Me()->Thing[3]->AddItem(kTea, 2, {});
        Form<CUI_HotKeyForm>()->Appear();
    }

    // The style has to stay the first byte, because Join cuts it off. A master of 0 writes the
    // flag 0, any other writes 1 before the id.
    static PacketText Fighter(int kind, int id, int master, int cell, int hp = 80, int style = 6) {
        PacketWriter out;
        out.Write<uint8_t>(style, kind)
            .Write<int32_t>(id)
            .Write<uint16_t>(master ? 1 : 0)
            .Write<int32_t>(master);
        // Cell 32 goes out as the bytes 3 and 2. The 100 is the full life, so the default hp shows
        // as 80/100.
        out.Write<uint8_t>(cell / 10, cell % 10).Write<int32_t>(100).Write<uint16_t>(50).Write<int32_t>(hp);
        out.Write<uint16_t>(30).Write<uint8_t>(5, 1, 0, 0).Write<uint16_t>(0, 0).Write<uint8_t>(1, 0);
        return out.Write<int32_t>(444444444, 444444444).WriteText({}).Write<uint16_t>(0, 0, 0, 0, 0, 0);
    }
    void ReceiveList(int style = 6) {
        // The third byte is the number of entries that follow. The pet stands before its master on
        // purpose, and the last beast has no life left.
        const PacketText list = PacketText(PacketWriter().Write<uint8_t>(50, 0, 5)) +
                                Fighter(4, kPet, kMyId, 32) + Fighter(2, kMyId, 0, 42, 80, style) +
                                Fighter(3, kBeast, 0, 22) + Fighter(3, kBeast, 0, 23) +
                                Fighter(3, kBeast, 0, 12, 0);
        Receive(11, 250, list);
    }
    void Begin(int style = 6) {
        ReceiveList(style);
        NewRound();
    }
    void Join(const PacketText& fighter) {  // without his style
        Receive(11, 5, PacketWriter().Write<uint8_t>(1, 0).WriteBytes({fighter.bytes.substr(1)}));
        Step();
    }
    // The closing Sent() drops what went out so far, so Commands() afterwards sees this round
    // only. To see what is sent at the opening itself, receive 52, 1 directly.
    void NewRound() {
        Receive(52, 1);
        Step(2);
        Sent();
    }

    static Ref<CFightUI> Screen() { return CFightUI::Instance(); }
    static int Chooser() {
        const auto unit = Screen()->CurrentChooseFighter();
        return unit ? unit->Cell().Key() : 0;
    }
    void Aim(int cell) { Screen()->SetTarget(cell / 10, cell % 10); }
    // Looks only at the five cells of ReceiveList and needs a fighter in each. The result is in
    // ascending order.
    static Numbers Arrows() {
        Numbers cells;
        for (const int cell : {12, 22, 23, 32, 42})
            if (Screen()->GetFighter(cell / 10, cell % 10)->IsShowArrow()) cells.push_back(cell);
        return cells;
    }
    // The kind, actor, target, and skill or item of each command that was sent.
    Numbers Commands() {
        Numbers numbers;
        for (const std::string& sent : Sent()) {
            // Without the cast a signed char would turn high bytes negative. The id comes low byte
            // first: kGuard arrives as 117 and 234, and 117 + 256 * 234 is 60021.
            const auto at = [&](int i) { return int{static_cast<uint8_t>(sent.at(i))}; };
            if (at(0) == 50)
                numbers.insert(numbers.end(),
                               {at(1), at(2) * 10 + at(3), at(4) * 10 + at(5), at(6) + 256 * at(7)});
        }
        return numbers;
    }
};

}  // namespace fight_screen
