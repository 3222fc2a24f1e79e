/*
 * Ties the numbers of incoming messages to the code that handles them. Most entries lead to
 * methods of CTownManager, others to TownNotices, and the last one just closes the item form.
 * Whole puts a check of the length in front of a method, and Fortune makes a handler that carries
 * two numbers of its own.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/town/CTownManager.h"
#include "client/town/TownNotices.h"

namespace {

// One that is cut would read as "nothing left" or "all gone".
MessageHandler Whole(size_t bytes, void (CTownManager::*method)(PacketReader&)) {
    // The count is a minimum: with 5, a message of 4 bytes is logged and dropped before the method
    // runs, while 5 or more go through. Nothing is read by the check, so the method still starts
    // at the first byte.
    return [bytes, handler = To(method)](PacketReader& in) {
        if (in.Left() < bytes) return Log::Warning("town", "a message of kind {} is cut", in.Kind());
        handler(in);
    };
}

MessageHandler Fortune(int before, int behind) {
    // Both numbers are captured by value, since the handler is called long after Fortune has
    // returned.
    return [=](PacketReader& in) { TownNotices::RevFortune(in, before, behind); };
}

}  // namespace

// A method that comes to read more fixed bytes needs a higher number in Whole here. Entries
// without Whole reach their handler at whatever length they arrive.
const IncomingMessages kMessages{
    {93, 1, Whole(5, &CTownManager::RevTown)},
    {93, 2, To(&CTownManager::RevNewBuilding)},
    {93, 3, To(&CTownManager::RevQueue)},
    {93, 4, To(&CTownManager::DealOneMakeIdx)},
    {93, 5, To(&CTownManager::RevWorkTimes)},
    {93, 6, Whole(7, &CTownManager::RevState)},
    {93, 7, Whole(2, &CTownManager::RevRefusal)},
    {93, 9, Whole(1, &CTownManager::RevRemoval)},
    {93, 10, Whole(32, &CTownManager::RevResources)},
    {93, 12, Whole(3, &CTownManager::RevNewRoad)},
    {93, 13, To(&CTownManager::RevRoads)},
    {93, 14, Whole(1, &CTownManager::RevRoadRemoval)},
    {93, 15, Whole(3, &CTownManager::RevRoadHp)},
    {93, 17, TownNotices::RevFinished},
    {93, {19, 1}, Whole(9, &CTownManager::RevCalamity)},
    {93, {19, 2}, TownNotices::RevRaid},
    {93, {19, 3}, Fortune(45027, 45028)},  // a good harvest
    {93, {19, 4}, Fortune(45029, 45030)},  // people have come
    {93, {19, 5}, Fortune(45031, 45032)},  // people have left
    {93, {19, 6}, Whole(9, &CTownManager::RevFireFought)},
    {93, 21, Whole(16, &CTownManager::RevYields)},
    {93, 26, To(&CTownManager::RevSearchable)},
    {93, 27, TownNotices::RevRepaired},
    {93, 28, TownNotices::RevResult},
    {93, 29, TownNotices::RevPurchase},
    {93, {30, 1}, TownNotices::RevIncome},
    {93, {30, 3}, TownNotices::RevFinds},
    {93, 32, Whole(1, &CTownManager::RevWallLevel)},
    {93, 41, Whole(4, &CTownManager::RevMove)},
    {93, 55, Whole(9, &CTownManager::RevRefarm)},
    {93, 199, [](PacketReader&) { Form<CUI_ItemForm>()->Disappear(); }},
};
