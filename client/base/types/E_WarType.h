/*
 * Numbers the fights that a player can be in, or watch. The values are written out and have gaps,
 * such as from 8 to 14 and from 26 to 100.
 */
#pragma once

// The fight that a player is in.
enum class E_WarType {
    War_None = 0,
    War_Event = 1,
    War_PkPlayers = 2,
    War_PkMapNPC = 3,
    War_Guest = 4,  // watches
    War_Join = 5,
    War_Server = 6,
    War_BeQuest = 7,
    War_VS = 8,
    War_PKAlly = 14,
    War_ChaosVS = 15,
    War_BeastAtk = 16,
    War_MixVS = 17,
    War_GuestForeign = 18,
    War_JoinForeingNpc = 19,
    War_Gypsy = 20,
    War_SerWorldPK = 21,
    War_SerPKFakePlayer = 22,
    War_CooperatePK = 23,
    War_CooperatePKNpc = 24,
    War_StateBattle = 25,
    War_FightReview = 26,
    War_OldJoin = 100,
};
