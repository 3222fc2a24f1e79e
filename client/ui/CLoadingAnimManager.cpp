/*
 * Shows a waiting picture while m_tNeedShowList holds a requester. Adding or removing one restarts
 * the clock in m_changed, and each frame brings the picture in line with the list.
 */
#include "client/ui/CLoadingAnimManager.h"

#include "client/app/QZ.h"
#include "client/types/Times.h"

namespace {
constexpr double C_MaxShowTime = 30;
}

void CLoadingAnimManager::NeedShowLoadAdd(const Requester& requester) {
    m_tNeedShowList.Add(requester);
    m_changed = World::Time();
    ShowUpdate();
}

void CLoadingAnimManager::NeedShowLoadRemove(const Requester& requester) {
    m_tNeedShowList.Remove(requester);
    m_changed = World::Time();
    ShowUpdate();
}

void CLoadingAnimManager::OnFrame() {
    // In the game, a list unchanged for 30 seconds is emptied, so a forgotten request cannot keep
    // the picture up.
    if (QZ::IsInGame() && g_Func::IsOnTime(m_changed, C_MaxShowTime)) m_tNeedShowList.Clear();
    ShowUpdate();
}

// Another scene takes the picture with it, and it is made again there.
void CLoadingAnimManager::ShowUpdate() {
    if (!m_tNeedShowList.Any())
        Destroy(m_oAnim);
    else if (!m_oAnim && QZ::FormRoot())
        m_oAnim = QZ::InstanceGameObject("ProgressBar_NowLoading", QZ::FormRoot());
}
