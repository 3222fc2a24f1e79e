#pragma once

// How a figure follows another one: on foot, or as a passenger of its vehicle.
enum class E_FollowType {
    None,
    Walk,
    Bike,
    Beetle,
    Raft,
    SailBoat,
    Aircraft,
    AirPlane,
    SteamBoat,
    Convertible,
    Yacht,
    Submarine,
    LandingCraft,
    Girldream,
    RainbowCity,
    JusticeSuperman,
    TrafficAdd,
    TrafficOrg
};
