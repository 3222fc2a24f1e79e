/*
 * Gives each kind of transport its list of places as a view of constant tables, so nothing is
 * copied and the views stay valid. The UFO sees the front of one table, the landing craft its end,
 * and the golden cloud the whole.
 */
#include "client/base/types/gTransportationConst.h"

#include "client/base/types/E_TrafficKind.h"

namespace {

using gTransportationConst::Destination;

// The places of the UFO, then those of the landing craft. The golden cloud knows them all.
constexpr int kUFO = 19, kLandingCraft = 4;
// The order is what the server counts by: 1100501 is number 1 for the landing craft but 20 for the
// golden cloud. A new row needs its count raised, too.
constexpr Destination kPlaces[kUFO + kLandingCraft] = {
    {1100100, 12000, 982, 835},   {1100101, 12050, 522, 335},   {1100102, 11003, 322, 1555},
    {1100103, 12100, 1800, 1300}, {1100104, 12150, 3422, 2275}, {1100105, 12200, 622, 1275},
    {1100106, 12250, 1602, 1935}, {1100107, 12300, 2062, 1735}, {1100108, 12350, 742, 615},
    {1100109, 12450, 582, 575},   {1100110, 12500, 3122, 1755}, {1100111, 12601, 342, 415},
    {1100112, 60015, 3882, 595},  {1100113, 12850, 2162, 1735}, {1100114, 12800, 1342, 2475},
    {1100115, 13150, 1902, 875},  {1100116, 13250, 882, 1675},  {1100117, 13100, 1002, 1815},
    {1100118, 13200, 2282, 1315}, {1100501, 11016, 842, 855},   {1100502, 11163, 850, 700},
    {1100503, 11164, 782, 1295},  {1100504, 10500, 400, 570},
};
// The first row has no scene but holds its place, so scene 10082 is number 2.
constexpr Destination kUnderWater[] = {{1100551, 0, 0, 0}, {1100552, 10082, 888, 194}};

}  // namespace

std::span<const Destination> gTransportationConst::Destinations(E_TransmiKind kind) {
    const std::span places(kPlaces);
    switch (kind) {
        case E_TransmiKind::UFO:
            return places.first(kUFO);
        case E_TransmiKind::LandingCraft:
            return places.last(kLandingCraft);
        case E_TransmiKind::GoldenCloud:
            return places;
        case E_TransmiKind::Submarine:
            return kUnderWater;
        default:
            return {};
    }
}
