#pragma once
// In a dungeon, who is still to be defeated; outside, the ways into the one that is open, and out of it.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/dungeon/CDuplicationManager.h"

class DungeonPanel final : public CBaseView {
    void OnCreate() override;
    void OnFrame() override;
    void SetDupEnemynameinfo(const CDuplicationManager::rDupDetail& dungeon);

    Ref<SceneObject> m_DupEnemyList, m_DupBtnList, m_Btn_EnterDup;
    Rows m_rows;
    Watch<CDuplicationManager::rDupDetail> m_dungeon;
};
