/*
 * Gives a player's equipment places their empty TEquip records, destroys these with him, and
 * splits his two colour numbers into the palette.
 */
#include "client/chars/CPlayerInfo.h"

#include "client/base/types/SceneHelpers.h"
#include "client/items/TEquip.h"

void CPlayerInfo::OnCreate() {
    for (auto& item : Equip) item = Record::Make<TEquip>();
}

void CPlayerInfo::OnDestroy() { g_Func::DestroyAll(Equip); }

void CPlayerInfo::SetColors(int patt1, int patt2) {
    Patt1 = patt1;
    Patt2 = patt2;
    PlayerPallet.SeparatePatt(Patt1, 1);
    PlayerPallet.SeparatePatt(Patt2, 5);
}
