/*
 * Checks how colour codes and numbers become atlas names, colours of a material and parts of a
 * pallet, and how fast a curve is followed. A colour is a digit, and 4 stands for no change, so
 * fresh pallets consist of fours. Broken codes must leave the colour alone rather than give a
 * wrong one.
 */
#include <gtest/gtest.h>

#include "client/base/rules/MotionRules.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/E_ColorRegion.h"
#include "client/base/types/rPallet.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"

using namespace gGameRuleFunc;

namespace {

TEST(PictureRules, OnlyWholeCodesNameAnAtlas) {
    // 36 is the one length that counts as whole: with none, 35 or 37 digits the bare number is
    // used and the name isn't marked as coloured.
    const std::string colors(36, '4');
    EXPECT_EQ(CombineNumAndColorToFileName(2105, colors).Name, "2105_" + colors);
    EXPECT_TRUE(CombineNumAndColorToFileName(2105, colors).Colored);
    for (const auto& text : {std::string(), colors.substr(1), colors + "4"}) {
        EXPECT_EQ(CombineNumAndColorToFileName(2105, text).Name, "2105");
        EXPECT_FALSE(CombineNumAndColorToFileName(2105, text).Colored);
    }
    // The skin is handled as text, so its leading zeros stay in the name.
    EXPECT_EQ(CombineNumAndTrafficSkinToFileName(6001, "00012").Name, "6001_00012");
    EXPECT_EQ(GetJobSpriteName2(E_CareerType::Knight), "Icon_Knight_2");
    EXPECT_EQ(GetJobSpriteName(E_CareerType::None), "");
    EXPECT_EQ(GetJobSpriteName(static_cast<E_CareerType>(8)), "");
}

TEST(PictureRules, DigitsShiftColours) {
    // A digit shifts its channel by 25 for each step away from 4: 9 gives (9 - 4) * 25 = 125 of
    // 255.
    EXPECT_EQ(ProcessDataValueToColor("449"), (Vec3{0, 0, 125 / 255.0f}));
    // One wrong character or a wrong length voids the whole code, so not even the valid 0 in front
    // has an effect.
    EXPECT_EQ(ProcessDataValueToColor("0a4"), (Vec3{}));
    EXPECT_EQ(ProcessDataValueToColor("44"), (Vec3{}));
    EXPECT_EQ(ProcessDataValueToColor("9999"), (Vec3{}));
}

TEST(PictureRules, AFaceTakesColoursWithoutChangingOthers) {
    World world;
    const auto atlas = SceneObject::Create("Atlas_Role_2600")->Add<Atlas>();
    const auto mine = SceneObject::Create("Mine")->Add<Sprite>(),
               other = SceneObject::Create("Other")->Add<Sprite>();
    // Both sprites share one atlas and so one material; a change made in place would show on both.
    mine->SetAtlas(atlas);
    other->SetAtlas(atlas);
    rPallet pallet;
    // The nine digits are read in threes. The middle three, 949, are the hair: red is shifted by
    // 125 and green not at all.
    pallet.SeparatePatt(444949444, 1);

    const auto own = SetShowInfoHeadPic(mine, pallet, true);
    EXPECT_EQ(mine->GetAtlas(), own);
    EXPECT_EQ(own->GetMaterial()->Float("_HairColorR"), 125 / 255.0f);
    EXPECT_EQ(own->GetMaterial()->Float("_HairColorG"), 0);
    EXPECT_EQ(other->GetAtlas()->GetMaterial()->Float("_HairColorR"), 0);

    // Without a copy of its own the face colours the shared atlas itself, and nothing is returned.
    EXPECT_FALSE(SetShowInfoHeadPic(other, pallet, false));
    EXPECT_EQ(atlas->GetMaterial()->Float("_HairColorR"), 125 / 255.0f);
    // Neither the hat here nor the missing sprite below may break anything; no colour is checked.
    ChangeMaterialColor(other, E_ColorRegion::Hat, "999");
    EXPECT_FALSE(SetShowInfoHeadPic(nullptr, pallet, true));
}

TEST(Pallet, CodesHoldThePartsOfAGroup) {
    for (int group = 1; group <= 5; ++group) {
        rPallet pallet;
        EXPECT_EQ(pallet.CombinePattToInt(group), 444444444) << group;
        // Eight digits stand for nine with a leading zero, which must be put back before the code
        // is split, or the parts would shift by one digit.
        pallet.SeparatePatt(12345678, group);
        EXPECT_EQ(pallet.CombinePattToInt(group), 12345678) << group;
    }
    rPallet pallet;
    // A negative code is ignored, and a group that doesn't exist reads as 0.
    pallet.SeparatePatt(-1, 1);
    EXPECT_EQ(pallet, rPallet(4));
    EXPECT_EQ(pallet.CombinePattToInt(6), 0);

    // The code is split from its end, so the surplus digit stays with the first part: 1234, 567,
    // 890. Four digits are no valid colour, and that part stays unshifted.
    pallet.SeparatePatt(1234567890, 5);  // too long: no colour instead of a wrong one
    EXPECT_EQ(pallet.Text(rPallet::Clothes), "1234");
    EXPECT_EQ(pallet.Text(rPallet::Eye), "567");
}

// A group holds several parts, but an item worn in a slot may colour just those it covers. In
// group 1, slot 1 changes the hat and slot 2 nothing.
TEST(Pallet, ItemsColourWhatTheyAre) {
    const struct {
        int group, slot;
        std::vector<rPallet::Part> changed;
    } cases[] = {
        {1, 1, {rPallet::Hat}},
        {1, 2, {}},
        {2, 2, {rPallet::Orna1, rPallet::Orna2}},
        {3, 2, {rPallet::Orna3}},
        {3, 5, {rPallet::Orna4, rPallet::Shoe}},
        {5, 5, {rPallet::Shoe2}},
    };
    for (const auto& test : cases) {
        rPallet pallet;
        pallet.SeparatePatt(111111111, test.group, test.slot);
        std::vector<rPallet::Part> changed;
        // The code has no 4 in it, so a part that was written differs from the fresh pallet in its
        // first digit already.
        for (int part = 0; part < rPallet::kParts; ++part)
            if (pallet.Colors[part][0] != 4) changed.push_back(static_cast<rPallet::Part>(part));
        EXPECT_EQ(changed, test.changed) << test.group << " " << test.slot;
    }
}

TEST(MotionRules, CurvesAreFollowedFaster) {
    EXPECT_FLOAT_EQ(GetTweenCurveSpeedRationV3({{0, 0}, {10, 0}, {20, 0}}), 2);
    // The curve is long but its ends are less than 2 apart, which gives the plain speed of 1, as
    // no points at all do.
    EXPECT_EQ(GetTweenCurveSpeedRationV3({{0, 0}, {100, 100}, {1.9f, 0}}), 1);
    EXPECT_EQ(GetTweenCurveSpeedRationV3({}), 1);
}

}  // namespace
