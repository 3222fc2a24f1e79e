#pragma once
// Whom a skill hits on the four-by-four field of a fight. Columns 1 and 2 are one side, 3 and 4 the other.

namespace gGameRuleFunc {

// The shapes of CSkillDataManager::GetRange, around the cell that is aimed at.
enum SkillArea { kOneCell, kPair, kThreeInColumn, kCross, kWholeColumn, kFanBehind, kBlock, kWholeSide };

// Whether a skill aimed at the first cell reaches the second one. It always reaches the first.
constexpr bool IsInSkillArea(int area, int aimCol, int aimRow, int col, int row) {
    if ((col < 3) != (aimCol < 3)) return false;
    const bool sameColumn = col == aimCol, sameRow = row == aimRow;
    const bool nearRow = row >= aimRow - 1 && row <= aimRow + 1;
    if (sameColumn && sameRow) return true;
    switch (area) {
        case kPair:
            return sameRow;
        case kThreeInColumn:
            return sameColumn && nearRow;
        case kCross:
            return sameRow || (sameColumn && nearRow);
        case kWholeColumn:
            return sameColumn;
        case kFanBehind:
            return (aimCol == 2 || aimCol == 3) && !sameColumn && nearRow;
        case kBlock:
            return nearRow;
        default:
            return area == kWholeSide;
    }
}

}  // namespace gGameRuleFunc
