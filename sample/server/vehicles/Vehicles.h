#pragma once
// Vehicles: who has one out, and who rides along in a crew. Tours: `server drive ITEM` gives one and gets in,
// `server wear N` sets the wear of the one that is driven.
#include <cstdint>
#include <tuple>

#include "sample/server/Hooks.h"

struct Driving {
    uint8_t place = 0;  // in the bag; 0 without a vehicle
    uint16_t item = 0;
    bool isAboard = false;  // else it is only parked
};

bool Drive(Visitor& one, uint16_t item);  // gives him such a vehicle and lets him get in
void PutVehicleAway(Visitor& one);
int SeatsOf(uint16_t item);
// Scene and place where one can stand beside him: not on the water or the roof that he is over.
std::tuple<uint16_t, uint16_t, uint16_t> FootingNear(Visitor& one);

// VehicleCrews.cpp
void FoundCrew(Visitor& master);
void LeaveCrew(Visitor& one);  // a master's crew ends with it
bool IsInCrew(Visitor& one);
