/*
 * Puts a player into his own furnished house and gives the household tests short helpers for
 * composing packets. The constructor loads the item data first and then moves the player in, so a
 * test body starts with both in place. The packet helpers return writers or texts that can be
 * chained, and the same helpers build what a test receives and what it expects to be sent.
 */
#pragma once
// The player in his own house, with a few things in the bag.
#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/items/CThing.h"
#include "tests/client/fixtures/GameTest.h"

class HouseholdTest : public GameTest {
protected:
    enum : uint16_t {
        kBun = 1,
        kPlank,
        kBlueprint,
        kPotion,
        kBed = 39012,
        kCupboard = 39018,
        kExpBox = 34377
    };
    static constexpr int kCupboardAt = 5, kBedAt = 6, kMaidAt = 7, kShelfAt = 8;

    HouseholdTest() {
        Load(DataMgrs::ItemData,
             {COneItemData{.Kind = 33, .ID = kBun}, COneItemData{.ID = kPlank, .ItemW = 2, .ItemH = 1},
              COneItemData{.ID = kBlueprint, .FitType = 10, .SpecialAbility = 103},
              COneItemData{.ID = kPotion, .FitType = 8, .SpecialAbility = 127},
              COneItemData{.ID = kBed, .SpecialAbility = 108},
              COneItemData{.ID = kCupboard, .SpecialAbility = 109}, COneItemData{.ID = 39096},
              COneItemData{.ID = 39119}, COneItemData{.ID = 39059}});
        MoveIn();
    }
    // Kept apart from the constructor because a test that logs out has to call it again before it
    // goes on in the house.
    static void MoveIn() {
        Me()->SetSceneNum(63501);
        House().OwnerId = kMyId;
        House().FurnitureAry[kCupboardAt].ID = kCupboard;
        House().FurnitureAry[kBedAt].ID = kBed;
        House().FurnitureAry[kMaidAt].ID = 39096;
        House().FurnitureAry[kShelfAt].ID = 39059;
    }
    static CUtensilManage& House() { return *Manager<CUtensilManage>(); }
    static void Carry(int slot, int item, int quantity = 1) { Me()->Thing[slot]->Refill(item, quantity, {}); }
    // Each value becomes one byte whatever its type, so a number above 255 needs Word or Int
    // instead.
    template <class... Values>
    static PacketWriter Bytes(Values... values) {
        return PacketWriter().Write<uint8_t>(values...);
    }
    static PacketWriter Word(int value) { return PacketWriter().Write<uint16_t>(value); }
    static PacketWriter Int(int value) { return PacketWriter().Write<int32_t>(value); }
    static PacketText Zeros(size_t count) { return {std::string(count, '\0')}; }
    // 55 bytes.
    static PacketText Thing(int item, int quantity, uint32_t serial = 0) {
        // 1 + 2 + 3 + 4 + 45 make up the length. The fixed 9 after the quantity is what a test
        // later reads back as Damage.
        return Bytes(0)
            .Write<uint16_t>(item)
            .Write<uint8_t>(quantity, 9, 0)
            .Write<uint32_t>(serial)
            .WriteBytes(Zeros(45));
    }
};
