#pragma once
// What using a piece of furniture means: a table to which features add rows from their own files.
//
//   const FurnitureUses kUses{
//       {FurnitureUses::Owner, {39015}, OpenPledgeBox},
//       {FurnitureUses::Anybody, &CItemDataManager::IsBlackBoard, ShowBoard},
//   };
#include <concepts>
#include <functional>
#include <vector>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/rdRE_Furniture.h"

class Cplayer;

struct FurnitureUse {
    Cplayer& player;
    uint16_t idx, id;  // the furniture, and its item
    const rdRE_Furniture& record;
    int32_t owner;  // of the house
};

class FurnitureUses {
public:
    enum Who { Owner, Anybody };  // the owner's rows are asked first
    enum Outcome {
        Done,       // the menu closes; so it does after a handler that returns nothing
        StaysOpen,  // refused
        GoOn,       // with the other rows that fit
    };

    struct Which {
        Which(std::initializer_list<int> items);
        template <class R>
        Which(R (CItemDataManager::*is)(int) const)
            : test([is](int item) { return static_cast<bool>((*DataMgrs::ItemData.*is)(item)); }) {}
        template <std::invocable<int> F>
        Which(F is) : test(is) {}
        std::function<bool(int item)> test;
    };
    struct Handler {
        template <std::invocable<const FurnitureUse&> F>
        Handler(F handle)
            : run([handle](const FurnitureUse& use) {
                  if constexpr (std::is_void_v<decltype(handle(use))>)
                      return handle(use), Done;
                  else
                      return handle(use);
              }) {}
        std::function<Outcome(const FurnitureUse&)> run;
    };
    struct Row {
        Who who;
        Which which;
        Handler handler;
    };
    FurnitureUses(std::initializer_list<Row> rows);

    static Outcome Refuse(int text);  // tells it; 0 is no refusal, and goes on
    static Outcome Settle(const FurnitureUse& use);
};
