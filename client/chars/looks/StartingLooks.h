#pragma once
// The looks that a character can be given, as their pictures are numbered from 1.
class CBasePlayer;

namespace StartingLooks {

inline constexpr int kPictures = 18;

int RowOf(int picture);                     // in the tables of gRoleConst
void TakeLook(CBasePlayer& role, int row);  // body, hair and first clothes

}  // namespace StartingLooks
