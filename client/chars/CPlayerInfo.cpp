#include "client/chars/CPlayerInfo.h"

#include "client/items/TEquip.h"
#include "client/types/SceneHelpers.h"

void CPlayerInfo::OnCreate() {
    for (auto& item : Equip) item = Record::Make<TEquip>();
}

void CPlayerInfo::OnDestroy() { g_Func::DestroyAll(Equip); }

void CPlayerInfo::SetLv(uint8_t level) { m_byLv = level; }
