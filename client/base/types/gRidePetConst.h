#pragma once
// The pets that can be ridden.
#include <cstdint>

#include "engine/core/Math.h"

namespace gRidePetConst {

// The pictures of NPCs (GRole).
// clang-format off
enum PetFigure : uint16_t {
    Pet_OldMan = 1, Pet_OldWoman = 2, Pet_Man = 3, Pet_Lady = 4, Pet_Boy = 5, Pet_Girl = 6,
    // Pets that can be ridden.
    Pet_MayaOld = 1000, Pet_Snake = 1022, Pet_Bee = 1023, Pet_Mushroom = 1024, Pet_EarthWorm = 1025,
    Pet_Chiken = 1026, Pet_Dung = 1028, Pet_Dog1 = 1030, Pet_Tree = 1031, Pet_MtPig = 1032, Pet_Cat1 = 1033,
    Pet_Dog2 = 1034, Pet_Cat2 = 1035, Pet_Anole = 1042, Pet_Scorpion = 1043, Pet_Rattan = 1044,
    Pet_Conch = 1045, Pet_SeaStar = 1046, Pet_Crab = 1047, Pet_EatFlower = 1048, Pet_Spider = 1049,
    Pet_Dead = 1054, Pet_Ghost = 1055, Pet_MayaFighter = 1056, Pet_Frog = 1064, Pet_Magicer = 1073,
    Pet_Rabit = 1082, Pet_Squirrel = 1087, Pet_Beer = 1090, Pet_HumFish = 1094, Pet_Monkey = 1103,
    Pet_Sheep = 1107, Pet_Cow = 1108, Pet_Dragonfly = 1109, Pet_Wolf = 1110, Pet_Ork = 1112, Pet_Rock = 1119,
    Pet_Morai = 1122, Pet_Snail = 1123, Pet_Pillar = 1128, Pet_Ant = 1133, Pet_WaterMother = 1139,
    Pet_Fox = 1140, Pet_Vulture = 1146, Pet_Beetle = 1149, Pet_Dinosaur = 1153, Pet_MoonRabit = 1164,
    Pet_ET = 1166, Pet_Tiger = 1167, Pet_RocketMan = 1171, Pet_Kaolin = 1172, Pet_Pig = 1176,
    Pet_Panda = 1177, Pet_Rex = 1178, Pet_Violent = 1181, Pet_Dragon = 1185, Pet_Triangle = 1187,
    Pet_Kaba = 1189, Pet_Orangutan = 1190, Pet_Pterodactyl = 1192, Pet_Dragan = 1197, Pet_Stegosaur = 1210,
    Pet_Elephant = 1307, Pet_CattleMan = 1309, Pet_RriverHorse = 1310, Pet_Mammoth = 1311,
    Pet_Seladang = 1312, Pet_Lion = 1313, Pet_Goldhorn = 1314, Pet_RearHorse = 1315, Pet_Crocodile = 1316,
    Pet_Bat = 1317, Pet_NativeWula = 1318, Pet_Eruca = 1322, Pet_SeaTurtle = 1324, Pet_WildHorse = 1325,
    Pet_HumLion = 1342, Pet_EvilScorpion = 1346, Pet_Rhino = 1442, Pet_Butterfly = 1447, Pet_Troops = 1448,
    Pet_IndianGod = 1450, Pet_GeLuDa = 1453, Pet_Zebra = 1454, Pet_Griffon = 1456, Pet_Crane = 1457,
    Pet_Buffalo = 1481, Pet_Skate = 1562, Pet_Lanternfish = 1563, Pet_WaterSprite = 1567,
    Pet_Hammerhead = 1568, Pet_Shark = 1569, Pet_Camel = 1572, Pet_Hawk = 1573, Pet_Parrot = 1575,
    Pet_Tamamo = 1577, Pet_Unicorn = 1578, Pet_Leopard = 1579, Pet_orochi = 1586, Pet_Cerberus = 1587,
    Pet_Hooter = 1588, Pet_Sealion = 1589, Pet_Kylin = 1590, Pet_Shedu = 1656, Pet_Trilobite = 1657,
    Pet_FlyHorse = 1658, Pet_Ipupiara = 1659, Pet_DraTurtle = 1660, Pet_WhiteTiger = 1661,
    Pet_SandWorm = 1662, Pet_GhostCaption = 1663, Pet_ScalyAnteater = 1664, Pet_LandBind = 1665,
    Pet_Dolphin = 1666, Pet_Cutey = 1668, Pet_agama = 1669, Pet_FengHuang = 1670, Pet_DanYan = 1671,
    Pet_Duck = 1672, Pet_Duckbill = 1673, Pet_amphisbaena = 1674, Pet_FighterHorse = 1760,
    Pet_FireEvil = 1761, Pet_AncestorsDragon = 1764, Pet_HellImp = 1774, Pet_ArmorTiger = 1777,
    Pet_UnicornArmor = 1778, Pet_reindeer = 1795, Pet_Peacock = 1809, Pet_SilverLion = 1811,
    Pet_UnicornEx = 1812, Pet_mechanicalREX = 1816,
};
// clang-format on

inline constexpr float RidePetBiaseY = -30;  // added to the height at which the rider sits

// How far the rider is from his usual place, by his body kind (gRoleConst::RoleSex) and direction: to the
// right, and downwards. The pet table tells it of pets that aren't known here.
Vec2 RiderOffset(uint16_t figure, int body, int direction);

}  // namespace gRidePetConst
