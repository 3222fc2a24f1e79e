/*
 * Checks what the player and his pet wear. Server messages put pieces into Equip or the pet's
 * Equips and exchange them with bag slots, and the skill linked to the sword must come and go with
 * it. In the other direction, SedFitEquip sends a request or gives a notice of why the piece is
 * refused.
 */
#include "client/base/data/CNpcDataManager.h"
#include "client/items/CEquipManager.h"
#include "tests/client/items/ItemsTest.h"

namespace {

class Equipment : public ItemsTest {
protected:
    // A piece names no place, so the client finds it by the item: the sword belongs in 3 and the
    // hat in 1. It takes 20 bytes, or 22 with the level that a test appends.
    static PacketText Piece(int item, int damage) {
        PacketWriter out;
        out.Write<uint16_t>(item).Write<uint8_t>(damage, 0, 0).Write<uint16_t>(0).Write<double>(45815.51);
        return out.Write<uint8_t>(0, 0).Write<uint16_t>(0).Write<uint8_t>(6);
    }
};

TEST_F(Equipment, ArrivesInEitherWidth) {
    Receive(23, 11, Piece(kSword, 1) + Piece(kHat, 2));
    EXPECT_EQ(Me()->Equip[1]->Damage, 2);
    EXPECT_EQ(Me()->Equip[3]->EnhanceLv, 0);
    EXPECT_EQ(Me()->Equip[3]->AvailTime, 45815.51);
    const PacketText enhanced = PacketWriter().Write<uint16_t>(300);
    Receive(23, 11, Piece(kSword, 3) + enhanced + Piece(kHat, 4) + enhanced);
    EXPECT_EQ(Me()->Equip[1]->Damage, 4);
    EXPECT_EQ(Me()->Equip[1]->EnhanceLv, 300);
}

TEST_F(Equipment, ChangesPlacesWithTheBagAndBringsItsSkill) {
    Receive(23, 11, Piece(kSword, 250));
    EXPECT_TRUE(Me()->HaveExtraSkill(11000));
    EXPECT_FALSE(Me()->CheckOwnSkill(E_AdvSettingKind::Player, 11000, 0, false));  // it is broken
    Fill({{5, kSword, 1}});
    // The bag has no place 51, so nothing changes. The next message puts on the sword from 5 and
    // lays the broken one at 9.
    Receive(23, 17, Fields(5, 51));
    EXPECT_EQ(Held(), (Content{{5, kSword, 1}}));
    Receive(23, 17, Fields(5, 9));
    EXPECT_EQ(Me()->Thing[9]->Damage, 250);
    EXPECT_TRUE(Me()->CheckOwnSkill(E_AdvSettingKind::Player, 11000, 0, false));

    const auto pet = AddPet();
    // The sound sword comes off into slot 1, then the pet in slot 3 puts on the broken one from 9.
    Receive(23, 16, Fields(3, 1));
    Receive(23, 23, Fields(3, 9));
    EXPECT_FALSE(Me()->HaveExtraSkill(11000));
    EXPECT_EQ(pet->Equips[3]->Damage, 250);
    Receive(23, 22, Fields(2, 3, 7));  // no pet there
    Receive(23, 22, Fields(3, 3, 8));
    EXPECT_EQ(Held(), (Content{{1, kSword, 1}, {8, kSword, 1}}));
    EXPECT_EQ(pet->Equips[3]->ID(), 0);
}

TEST_F(Equipment, IsAskedForOnlyByWhoMayWearIt) {
    AddPet(12218);
    Me()->Sex = 0, Me()->BodyOffId = 5, Me()->OldSex = 4;
    const struct {
        COneItemData item;
        const char *player, *pet;  // the refusals
    } cases[] = {
        {{.ID = 10, .FitType = 1, .Gender = 2}, "", "#80501"},
        {{.ID = 11, .FitType = 1, .Gender = 6}, "#80501", "#80501"},
        {{.ID = 12, .FitType = 1, .Gender = 8}, "#80501", ""},
        {{.ID = 13, .FitType = 1, .Gender = 11}, "", "#80501"},
        {{.ID = 14, .FitType = 1, .NeedLV = 200}, "#80502", "#80502"},
        {{.ID = 15, .FitType = 1, .Restrict = 0x40}, "", "#40299"},
        {{.ID = 16, .FitType = 1, .AssignId = 1}, "#80501", "#80501"},
        {{.ID = 25940, .FitType = 6, .AssignId = 1}, "#80501", ""},
    };
    for (const auto& one : cases) {
        LoadItems({one.item});
        Fill({{2, one.item.ID, 1}});
        // The second argument is 0 for the player and 1 for the first pet in the line. The request
        // names that pet by its slot, 3.
        CEquipManager::SedFitEquip(2, 0);
        EXPECT_EQ(Sent(), *one.player ? Messages() : Only(23, 11, 2));
        EXPECT_EQ(Told(), *one.player ? Texts{one.player} : Texts());
        CEquipManager::SedFitEquip(2, 1);
        EXPECT_EQ(Sent(), *one.pet ? Messages() : Only(23, 17, 3, 2));
        EXPECT_EQ(Told(), *one.pet ? Texts{one.pet} : Texts());
    }
}

}  // namespace
