#pragma once
// What the daily activities share.
#include "sample/server/GameServer.h"

constexpr uint16_t kFestivalStamp = 36250;  // won at the quiz and by checking in, spent at the exchange
constexpr uint16_t kReCheckinCard = 30608, kRedLuckyBag = 26002;
constexpr uint16_t kBanger = 34153, kBigBanger = 34154, kHeartFirework = 34237, kNewYearFirework = 34290;
constexpr uint16_t kRiceBall = 33001, kHerbTea = 33002, kHoneyCake = 33003, kSweetPotato = 33006;

struct Reward {
    uint16_t item;
    uint8_t quantity;
};

// Calls once a minute while a player is in the game. Residents have no use for it.
void EachMinute(Visitor& one, void (*call)(Visitor&));

bool IsMarketOpen(const ServerClock& clock);  // the one of the weekend, in the south of the town
