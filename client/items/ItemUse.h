#pragma once
// What using an item means: a table to which each feature adds its rows, from any of its files.
//
//   const ItemUses kUses{
//       {UseStep::General, {34167, 34170}, OpenSewingKit},
//       {UseStep::Special, &CItemDataManager::IsMagicSpar, OpenCompoundForm},
//   };
//
// An item that no row settles is sent to the server as a plain use. See docs/items.md.
#include <concepts>
#include <functional>
#include <initializer_list>
#include <vector>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/ui/Question.h"

class CFollowNpc;
class Cplayer;

// The rows are asked step by step. Within a step,
// those that name numbers come before those that name a class.
enum class UseStep {
    First,    // the slot is free, and nothing else has been looked at
    Special,  // it is no equipment
    General,  // it is good for something, and not forbidden in this fight
    Request,  // the plain use is about to be sent: outside fights, or from a hot key or automatic play
};

struct ItemUse {
    Cplayer& player;
    uint8_t slot;  // in the bag
    uint16_t id;
    const COneItemData& item;
    int order;            // of whom it is for: 0 the player, else the pet's place in the line
    Ref<CFollowNpc> pet;  // empty for the player
    uint8_t quantity = 1, useType = 0, kind = 0;

    // Sends a message that consists of these bytes. With `pieces` see SendTaking (SlotLock.h).
    void Send(uint8_t type, uint8_t messageKind, std::initializer_list<int> bytes, int pieces = 0) const;
    void Open(uint8_t messageKind, std::initializer_list<int> bytes) const;  // what holds something else
    // A question that ends when the item leaves its slot.
    void Ask(std::string text, std::function<void(const ItemUse&)> yes) const;
    static void CloseBag();

    static void Begin(int slot, int order);  // from the first step on; see CUI_ItemForm::UseItem
    // Whether the player is free to start something that takes him away; he is told why not.
    static bool CheckCanUse();
    static bool CheckAndUseTransfer(int slot);  // the same for the tools that take him to another place
};

class ItemUses {
public:
    enum Outcome { Settled, GoOn };

    // Numbers, or a question of the item table, or one about the whole use.
    struct Which {
        Which(std::initializer_list<int> numbers) : ids(numbers) {}
        Which(int number) : ids{number} {}
        template <class R>
        Which(R (CItemDataManager::*is)(int) const)
            : test([is](const ItemUse& use) {
                  return static_cast<bool>((*DataMgrs::ItemData.*is)(use.id));
              }) {}
        template <class R>
        Which(R (*is)(int)) : test([is](const ItemUse& use) { return static_cast<bool>(is(use.id)); }) {}
        template <std::predicate<const ItemUse&> F>
        Which(F is) : test(is) {}

        std::vector<int> ids;
        std::function<bool(const ItemUse&)> test;
    };
    static Which Ability(std::vector<int> abilities);  // by SpecialAbility

    // One that returns nothing has settled the use.
    struct Handler {
        template <std::invocable<const ItemUse&> F>
        Handler(F handle)
            : run([handle](const ItemUse& use) {
                  if constexpr (std::is_void_v<decltype(handle(use))>)
                      return handle(use), Settled;
                  else
                      return handle(use);
              }) {}
        std::function<Outcome(const ItemUse&)> run;
    };

    struct Row {
        UseStep step;
        Which which;
        Handler handler;
    };
    ItemUses(std::initializer_list<Row> rows);

    static Outcome Refuse(int text);  // tells it; 0 is no refusal, and goes on
    static bool Settle(UseStep step, const ItemUse& use);
};
