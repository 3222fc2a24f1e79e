/*
 * Checks the rules by which a figure's pose, direction and clothes become picture names, numbers
 * for the server and an order of layers. The first three tests call static functions of
 * CBaseRoleAction and need no scene or data. The last one first fills the shared item table,
 * because LayerOrder::Of is given items by their ids alone.
 */
#include <gtest/gtest.h>

#include "client/actions/CBaseRoleAction.h"
#include "client/actions/LayerOrder.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gRoleConst.h"
#include "tests/client/base/data/Tables.h"

namespace {

using enum E_Pose;
using Role = CBaseRoleAction;

// Directions 5 to 7 use the pictures of directions 3 to 1. Standing begins at 8, hence direction 6
// gives 8 + (8 - 6) = 10; walking begins at 0, and 5 gives 3, written with two digits.
TEST(FigureRules, PosesHaveFivePicturesOrOne) {
    const std::tuple<E_Pose, int, std::string> cases[] = {{Stand, 6, "10"}, {Walk, 5, "03"}, {Hit, 6, "30"},
                                                          {Bath, 2, "68"},  {Wave, 7, "55"}, {Lie, 1, "26"}};
    for (const auto& [pose, direction, picture] : cases)
        EXPECT_EQ(Role::GetActionPicName(pose, direction), picture);
}

// Sit adds the direction unfolded to its first number, 46 + 6 = 52. Bath does not follow this: 4
// gives 66 and 6 gives 67.
TEST(FigureRules, TheServerKnowsPoseAndDirectionAsOneNumber) {
    const std::tuple<E_Pose, int, int> cases[] = {{Sit, 6, 52},   {Bath, 6, 67}, {Bath, 4, 66},
                                                  {Magic, 5, 43}, {Walk, 0, 0},  {Wave, 7, 61}};
    for (const auto& [pose, direction, code] : cases) {
        EXPECT_EQ(Role::GetRj(pose, direction), code);
        EXPECT_EQ(Role::GetPose(static_cast<uint8_t>(code)), pose);
    }
    // 73 still reads as Bath, 74 no longer does; it and 255, the largest byte, fall back to Stand.
    EXPECT_EQ(Role::GetPose(73), Bath);
    for (const int unknown : {74, 255}) EXPECT_EQ(Role::GetPose(static_cast<uint8_t>(unknown)), Stand);
}

TEST(FigureRules, OneLooksWhereOneGoes) {
    // Directions go round in eighths from +y over -x, so 2 is left and 6 is right. Without a step
    // there is no angle, and the answer is 6.
    const std::pair<Vec2, int> cases[] = {{{0, 1}, 0},   {{-1, 1}, 1}, {{-1, 0}, 2},
                                          {{-1, -1}, 3}, {{0, -1}, 4}, {{1, -1}, 5},
                                          {{1, 0}, 6},   {{1, 1}, 7},  {{0, 0}, 6}};
    for (const auto& [step, direction] : cases)
        EXPECT_EQ(Role::GetFace({5, 5}, Vec2{5, 5} + step), direction);
}

// Which layers lie over which depends on the clothes, the sex and the side from which one looks.
TEST(FigureRules, ClothesAreDrawnInTheirOrder) {
    World world;
    DataMgrs::ItemData = MakeManager<CItemDataManager>();
    constexpr int kRobe = 1, kBoots = 2, kCoat = 3, kDress = 4, kGirlsDress = 5, kWings = 6,
                  kThinCoat = 21643;
    // The two dresses differ in ShowOrder alone, so the pairs of cases with them show what that
    // field changes.
    std::vector<COneItemData> items{
        {.ID = kRobe, .GirlGID = 3232},
        {.ID = kBoots, .BoyGID2 = 4201, .GirlGID2 = 5201, .ShowOrder = 0x40 | 6},
        {.ID = kCoat, .BoyGID = 2332, .ShowOrder = 14},
        {.ID = kDress, .GirlGID = 3347},
        {.ID = kGirlsDress, .GirlGID = 3347, .ShowOrder = 5},
        {.ID = kWings, .BoyGID = 2251, .FurPutKind = 4},
        {.ID = kThinCoat, .BoyGID = 2201},
    };
    ASSERT_TRUE(DataMgrs::ItemData->Load(FileOf(items)));

    using namespace gRoleConst;
    // A jump depends on the step as well: with kGirlsDress step 3 gives ShowOrder13 and step 2
    // gives ShowOrder5a.
    const std::pair<LayerOrder::Figure, const ShowOrder*> cases[] = {
        {{Role_Girl, Stand, 4, 1, kRobe}, &ShowOrder5},
        {{Role_Man, Stand, 4, 1, kBoots}, &ShowOrder3},
        {{Role_Woman, Stand, 4, 1, kBoots}, &ShowOrder1},
        {{Role_Boy, Walk, 1, 1, kCoat}, &ShowOrder11},
        {{Role_Boy, Walk, 4, 1, kCoat}, &ShowOrder7},
        {{Role_Girl, Wave, 2, 1, kDress}, &ShowOrder5a},
        {{Role_Girl, Wave, 2, 1, kGirlsDress}, &ShowOrder13},
        {{Role_Girl, Jump, 2, 3, kDress}, &ShowOrder5a},
        {{Role_Girl, Jump, 2, 3, kGirlsDress}, &ShowOrder13},
        {{Role_Girl, Jump, 2, 2, kGirlsDress}, &ShowOrder5a},
        {{Role_Boy, Stand, 0, 1, kCoat, kWings}, &ShowOrder1b},
        {{Role_Boy, Stand, 4, 1, kCoat, kWings}, &ShowOrder1},
        {{Role_Boy, Stand, 0, 1, kThinCoat, kWings}, &ShowOrder11},
        {{Role_Boy, Stand, 4, 1, kThinCoat, kWings}, &ShowOrder7},
    };
    for (const auto& [figure, order] : cases)
        EXPECT_EQ(LayerOrder::Of(figure), *order)
            << "item " << figure.Body << ", pose " << static_cast<int>(figure.Pose) << ", direction "
            << figure.Direction << ", step " << figure.Step;
}

}  // namespace
