/*
 * Turns a picture's number into a row of the gRoleConst tables and copies that row onto a
 * character.
 */
#include "client/chars/looks/StartingLooks.h"

#include "client/base/rules/RoleTables.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CBasePlayer.h"
#include "client/items/TEquip.h"

// One look is no longer offered.
int StartingLooks::RowOf(int picture) { return picture < gRoleConst::Lady_Waiter ? picture : picture + 1; }

void StartingLooks::TakeLook(CBasePlayer& role, int row) {
    role.Sex = gRoleConst::Looks.at(row).Sex;
    role.HeadStyle = gRoleConst::Looks.at(row).HeadStyle;
    // Place 0 is passed over and keeps what it held.
    for (size_t slot = 1; slot < role.Equip.size(); ++slot)
        role.Equip[slot]->SetID(gRoleConst::InitialEquip.at(row)[slot]);
}
