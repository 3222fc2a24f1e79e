// The two houses that are furnished from the start.
#include "sample/server/GameServer.h"
#include "sample/server/house/House.h"

namespace {

// clang-format off
enum : uint16_t {
    kBin = 38055, kPlatform = 38049, kConveyor = 38052, kBed = 39009, kStairs = 39014, kTub = 39024, kShower = 39025,
    kArmchair = 39046, kComputer = 39050, kDoormat = 39052, kPainting = 39055, kPlate = 39056, kToolbox = 39065,
    kRadio = 39070, kHerbs = 39075, kCarpet = 39083, kStove = 39085, kWindow = 39098, kWeights = 39100,
    kTreadmill = 39105, kGardenDoor = 39107, kPiano = 39110, kGramophone = 39115, kCushion = 39116, kTree = 39134,
    kClock = 39152, kSofa = 39156, kLoom = 39202, kKettle = 39203, kOctopus = 39218, kBench = 39401, kTable = 39402,
    kSideTable = 39403, kVase = 39404, kLamp = 39405, kPlant = 39406, kFireplace = 39407, kBooks = 39408,
    kToilet = 39060, kRockingHorse = 39219,
};

// A row gives item, column and row, then direction and storey, both 0 when left out: {kWindow, 32,
// 38, 0, 1} has direction 0 on storey 1. The rows go up in this order, and what shares a cell with
// a table follows it, as the vase at 39, 44 does, so keep that order when adding pieces.
const std::vector<Placing> kRich{
    // The living room, by the door
    {kWindow, 29, 48, 1}, {kClock, 29, 47, 1}, {kFireplace, 29, 45, 1}, {kPainting, 29, 44, 1}, {kBooks, 29, 42, 1},
    {kPlant, 29, 50}, {kCarpet, 31, 45}, {kLamp, 30, 41}, {kSofa, 31, 43}, {kSideTable, 33, 43}, {kGramophone, 33, 43},
    {kArmchair, 34, 43}, {kCushion, 32, 49}, {kDoormat, 36, 49}, {kPlate, 39, 50}, {kPiano, 32, 40}, {kTree, 36, 40},
    // Where one eats and works
    {kTable, 39, 44}, {kVase, 39, 44}, {kRadio, 40, 45}, {kBench, 39, 43}, {kCushion, 41, 45}, {kCushion, 39, 46},
    {kPlant, 44, 50}, {kHerbs, 42, 49}, {kStove, 38, 39}, {kPlatform, 39, 39}, {kBin, 41, 39}, {kLoom, 43, 40},
    {kConveyor, 44, 43}, {kSideTable, 42, 39}, {kComputer, 42, 39}, {kToolbox, 44, 46},
    {kPainting, 39, 34}, {kBed, 42, 35}, {kStairs, 29, 38, 1}, {kGardenDoor, 29, 35, 1},
    // Upstairs
    {kWindow, 32, 38, 0, 1}, {kWindow, 29, 46, 1, 1}, {kWindow, 38, 38, 0, 1}, {kTub, 31, 43, 0, 1}, {kShower, 29, 42, 1, 1},
    {kPlant, 29, 38, 0, 1}, {kPlant, 29, 49, 0, 1}, {kWeights, 36, 42, 0, 1}, {kTreadmill, 40, 43, 0, 1},
    {kOctopus, 41, 47, 0, 1}, {kCarpet, 32, 46, 0, 1}, {kLamp, 35, 38, 0, 1}, {kToilet, 31, 38, 0, 1},
    {kRockingHorse, 44, 46, 0, 1},
};
// No row names a storey, so all of this goes to storey 0. Table and vase share cell 38, 43, the
// table first.
const std::vector<Placing> kOfNeighbour{
    {kWindow, 29, 47, 1}, {kPainting, 29, 45, 1}, {kBooks, 29, 42, 1}, {kPlant, 29, 50}, {kCarpet, 32, 45}, {kSofa, 32, 43},
    {kLamp, 31, 43}, {kArmchair, 30, 46, 1}, {kTable, 38, 43}, {kVase, 38, 43}, {kCushion, 40, 44}, {kDoormat, 36, 49},
    {kHerbs, 42, 49}, {kLoom, 41, 39}, {kPlant, 44, 46}, {kWindow, 29, 38, 1},
};
// clang-format on

void FurnishAll(GameServer& server, House& house, const std::vector<Placing>& placings) {
    // Furnish gives 0 for a piece that doesn't fit, and the loop goes on with the next one, so a
    // wrong cell shows only as a missing piece.
    for (const Placing& placing : placings) Furnish(server, house, placing);
}

// Size, wallpaper and inner wall are set before the furniture goes up, and the hook comes last, so
// that its takers find the house furnished.
const On kPrepare{Hooks::PrepareRich, [](Visitor& one) {
                      constexpr int kInnerWallRow = 33;
                      House& house = HouseOf(one.server, one.Id());
                      house.size = 3;
                      house.wall = 39041;
                      // Columns 33 to 37 are left out, a gap of five cells between the two parts
                      // of the wall.
                      for (const int column : {29, 30, 31, 32, 38, 39, 40, 41, 42, 43, 44})
                          house.posts[0].Set({column, kInnerWallRow}, true);
                      FurnishAll(one.server, house, kRich);
                      // The kettle is no row of the list but a tool in the platform. Find gives 0
                      // if the platform wasn't put up, and the kettle is then skipped.
                      if (const uint16_t platform = house.Find(kPlatform))
                          AddTool(one.server, house, platform, kKettle);
                      Hooks::FurnishRich(one.server, house);
                  }};

const On kStart{Hooks::Start,
                [](GameServer& server) {
                    // The lookup takes the name as Character::Named writes it, from a character
                    // made just for that.
                    const Visitor* neighbour = server.Find(Character::Named(kNeighbour, 0, 0, 0).name);
                    if (!neighbour) return;
                    House& house = HouseOf(server, neighbour->Id());
                    house.size = 2;
                    house.floor = 39033;
                    house.wall = 39042;
                    FurnishAll(server, house, kOfNeighbour);
                    Hooks::FurnishNeighbour(server, house);
                },
                5};

}  // namespace
