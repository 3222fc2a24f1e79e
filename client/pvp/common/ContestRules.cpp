/*
 * Pairs two conditions with the text that explains each, a siege fight awaited and a stall kept,
 * and returns what Refuse makes of them.
 */
#include "client/pvp/common/ContestRules.h"

#include "client/base/app/QZ.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"

bool ContestRules::RefuseBusy() {
    constexpr int kWaitsForSiege = 1400696;
    return Refuse({{COrgOccupiedBattleMgr::HoldsPlayer(), kWaitsForSiege},
                   {QZ::InGamePlayer()->KeepsStall(), Texts::kKeepsStall}});
}
