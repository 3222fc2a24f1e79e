/*
 * Sets up a game with five known items and helpers that state bag contents as slot, item and
 * quantity. Fill writes the slots directly, without a server message, and Held reads them back in
 * slot order, so the two compare as plain lists. AddPet supplies a pet, and Fields and Only build
 * messages.
 */
#pragma once
// A game with a few items, and a short way to say what lies in the bag.
#include "client/actions/CFollowNpc.h"
#include "client/base/data/CItemDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"
#include "tests/client/fixtures/GameTest.h"

class ItemsTest : public GameTest {
protected:
    // The numbers start at 1 because an ID of 0 marks an empty slot.
    enum : uint16_t { kBun = 1, kSword, kTea, kChest, kHat };  // the chest takes 2 by 2 cells

    void SetUp() override { LoadItems({}); }
    // The five basic items join each table, so a test that brings its own still has buns and
    // swords.
    static void LoadItems(std::vector<COneItemData> more) {
        more.insert(more.end(), {{.ID = kBun, .FitType = 8, .Price = 300, .SellPrice = 100},
                                 {.Kind = 2, .ID = kSword, .FitType = 3, .SkillLink = 11000},
                                 {.ID = kTea, .FitType = 8},
                                 {.ID = kChest, .FitType = 10, .ItemW = 2, .ItemH = 2},
                                 {.Kind = 12, .ID = kHat, .FitType = 1}});
        DataMgrs::ItemData->Load(FileOf<COneItemData>(more));
    }

    using Content = std::vector<std::array<int, 3>>;  // slot, item, quantity
    static void Fill(const Content& content) {
        // Clearing first leaves the slots that are not named empty.
        for (const auto& thing : Me()->Thing) thing->Clear();
        for (const auto& [slot, item, quantity] : content) Me()->Thing[slot]->AddItem(item, quantity, {});
    }
    static Content Held() {
        Content held;
        for (int slot = 0; slot < std::ssize(Me()->Thing); ++slot)
            if (const auto& thing = Me()->Thing[slot]; thing->ID())
                held.push_back({slot, thing->ID(), thing->Quant()});
        return held;
    }
    // In slot 3 of the player's, and the first in the line.
    static Ref<CFollowNpc> AddPet(int npc = 14001) {
        // Messages name this pet by its slot, 3, while commands that count the line reach it as 1.
        const auto pet = Me()->aryFollowNpc[3] = Record::Make<CFollowNpc>();
        pet->DoFNpcInit(3, Me(), 1);
        pet->Used = true;
        pet->ID = npc;
        pet->Name = GivenName("Pip");
        pet->CanGrow = E_FollowNpcType::None;
        return pet;
    }

    // Each value takes one byte; wider ones need a PacketWriter of their own.
    template <class... Values>
    static PacketText Fields(Values... values) {
        return PacketWriter().Write<uint8_t>(values...);
    }
    template <class... Values>
    static Messages Only(int type, int kind, Values... bytes) {
        return {Message(type, kind, Fields(bytes...))};
    }
    using Texts = std::vector<std::string>;
};
