#pragma once

// What the program shows: a scene of its own each.
enum class E_GameScene { None, LoginScreen, GameScene, InHouse, Fight };
