/*
 * Ties the server's messages about the mini-games to the methods that handle them. An entry names
 * a message by its numbers and gives either a form's or manager's method or a text to be said.
 * Forms that share their code through a base class have entries of their own, made with On, so
 * that an answer reaches the game it belongs to.
 */
#include "client/activities/games/CSportManage.h"
#include "client/activities/games/CUI_CatchDollsForm.h"
#include "client/activities/games/CUI_PokeGame.h"
#include "client/activities/games/CUI_PuzzleGameForm.h"
#include "client/activities/games/CUI_RouteHappyForm.h"
#include "client/activities/games/CUI_SlotmachForm.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/UIHandle.h"

// For a method that several games inherit.
template <class Game, class Base, class... P>
static MessageHandler On(void (Base::*method)(P...)) {
    // The address of an inherited method has the type of the base class, even when it is written
    // with the derived one. The cast puts Game into the type, and so To learns which form is
    // meant.
    return To(static_cast<void (Game::*)(P...)>(method));
}

// The three slot machines differ only in the second number: 8, 10 and 19 lead to the same methods
// on different forms. Two keys may also share one method, as 1 and 2 under 16 do.
const IncomingMessages kMessages{
    {57, 1, To(&CSportManage::Open)},
    {57, 2, To(&CSportManage::Close)},
    {57, {3, 1}, Say(80056)},
    {57, {3, 2}, Say(80057, 80056)},
    {57, {3, 3}, To(&CSportManage::RevCostInfo)},

    {71, {7, 2}, To(&CUI_CatchDollsForm::RevRefusal)},
    {71, {7, 3}, To(&CUI_CatchDollsForm::RevChangeItem)},

    {71, {8, 1}, On<CUI_SlotmachForm1>(&SlotMachineForm::RevResult)},
    {71, {8, 2}, On<CUI_SlotmachForm1>(&SlotMachineForm::RevRefusal)},
    {71, {8, 3}, On<CUI_SlotmachForm1>(&SlotMachineForm::RevPrizeList)},
    {71, {10, 1}, On<CUI_SlotmachForm2>(&SlotMachineForm::RevResult)},
    {71, {10, 2}, On<CUI_SlotmachForm2>(&SlotMachineForm::RevRefusal)},
    {71, {10, 3}, On<CUI_SlotmachForm2>(&SlotMachineForm::RevPrizeList)},
    {71, {19, 1}, On<CUI_SlotmachForm3>(&SlotMachineForm::RevResult)},
    {71, {19, 2}, On<CUI_SlotmachForm3>(&SlotMachineForm::RevRefusal)},
    {71, {19, 3}, On<CUI_SlotmachForm3>(&SlotMachineForm::RevPrizeList)},

    // (71, 14) 1 only says that the result will follow.
    {71, {14, 2}, To(&CUI_PuzzleGameForm::RevRefusal)},
    {71, {14, 3}, To(&CUI_PuzzleGameForm::RevChangeItem)},
    {71, {14, 4}, To(&CUI_PuzzleGameForm::RevMissChangeItem)},
    {71, {14, 5}, To(&CUI_PuzzleGameForm::RevUnavailable)},
    {71, {14, 6}, On<CUI_PuzzleGameForm>(&WheelGameForm::RevPrizeList)},

    {57, {9, 3}, To(&CUI_PokeGame::RevCard)},
    {57, {9, 4}, To(&CUI_PokeGame::RevAllCards)},
    {57, {9, 6}, To(&CUI_PokeGame::RevStartDo)},
    {71, {16, 1}, To(&CUI_PokeGame::RevSubPoint)},
    {71, {16, 2}, To(&CUI_PokeGame::RevSubPoint)},
    {71, {16, 3}, To(&CUI_PokeGame::RevChangeItem)},
    {71, {16, 4}, To(&CUI_PokeGame::RevChangeItem)},

    {57, {12, 2}, To(&CUI_RouteHappyForm::RevSetDoubleResult)},
    {57, {12, 5}, To(&CUI_RouteHappyForm::RevSerPrizeData)},
    {71, {21, 2}, To(&CUI_RouteHappyForm::RevRefusal)},
    {71, {21, 3}, To(&CUI_RouteHappyForm::RevChangeItem)},
};
