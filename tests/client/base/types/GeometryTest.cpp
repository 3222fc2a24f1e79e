/*
 * Checks the points along straight ways and jumps, angles, the common part of rectangles, and the
 * picture counts of poses. Points are whole numbers with y growing downwards, so the top of a jump
 * is negative.
 */
#include <gtest/gtest.h>

#include "client/base/types/E_Pose.h"
#include "client/base/types/Geometry.h"

namespace {

using namespace g_Func;

TEST(Ways, AreStraightOrJumps) {
    // Half of -5 is -2.5 and becomes -3; a share above 1, as below, stops at the end.
    EXPECT_EQ(MoveStraight({0, 0}, {10, -5}, 0.5f), (TPoint{5, -3}));
    EXPECT_EQ(MoveStraight({3, 4}, {10, 20}, 1.5f), (TPoint{10, 20}));

    CMoveAdj jump;
    EXPECT_EQ(MoveJumpParabola({0, 0}, {100, 0}, 0.25f, jump), (TPoint{25, -77}));
    EXPECT_EQ(MoveJumpParabola({0, 0}, {100, 0}, 0.5f, jump), (TPoint{50, -100}));
    EXPECT_EQ(MoveJumpParabola({0, 0}, {100, 0}, 1, jump), (TPoint{100, 0}));
    CMoveAdj wide;
    // The call writes its measures into the CMoveAdj even at the start, so a jump over another
    // distance gets a fresh one.
    MoveJumpParabola({0, 0}, {400, 0}, 0, wide);
    EXPECT_EQ(wide.Mode1_Shrink, 200);
}

TEST(Ways, HaveDirections) {
    EXPECT_FLOAT_EQ(CountAngle({}, {0, -1}), 270);
    EXPECT_FLOAT_EQ(CountAngle({}, {1, 1}), 45);
    EXPECT_FLOAT_EQ(CountAngle({5, 5}, {5, 5}), 0);
}

TEST(Rectangles, HaveAPartInCommon) {
    const Rect box = MakeAvailableRect({10, 0}, {0, 20});
    EXPECT_EQ(box, (Rect{0, 0, 10, 20}));
    EXPECT_EQ(CalcOverlapRect(box, {5, -5, 15, 5}), (Rect{5, 0, 10, 5}));
    EXPECT_EQ(CalcOverlapRect(box, {-5, 5, 15, 6}), (Rect{0, 5, 10, 6}));  // crosses it
    EXPECT_EQ(CalcOverlapRect(box, {10, 0, 20, 20}), std::nullopt);        // only touches it
    EXPECT_FALSE(mRectOverlap(box, {10, 0, 20, 20}));
    // mRectOverlap misses a rectangle lying wholly inside the other; RectInRect answers that case.
    EXPECT_FALSE(mRectOverlap({1, 1, 2, 2}, box));
    EXPECT_TRUE(RectInRect({1, 1, 2, 2}, box));
    EXPECT_FALSE(RectInRect(box, {-5, 2, 45, 3}));
}

TEST(Poses, HavePicturesForTheirWays) {
    EXPECT_EQ(CClientPubFunc::GetMotionRjCount(E_Pose::Sit), 8);
    EXPECT_EQ(CClientPubFunc::GetMotionRjCount(E_Pose::Run), 2);
    EXPECT_EQ(CClientPubFunc::GetMotionRjCount(E_Pose::Bath), 0);
    // A value outside the known poses counts no pictures instead of reading past them.
    EXPECT_EQ(CClientPubFunc::GetMotionRjCount(static_cast<E_Pose>(77)), 0);
}

}  // namespace
