#include "client/base/ui/CLoadingAnimManager.h"

#include <cmath>

#include "client/base/app/CAudioManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/Times.h"
#include "client/base/ui/Layers.h"
#include "engine/draw/Panel.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"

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
    if (!QZ::IsInGame()) m_changed = World::Time();  // whoever waits for the game may do so for long
    if (g_Func::IsOnTime(m_changed, C_MaxShowTime)) m_tNeedShowList.Clear();
    ShowUpdate();
}

// Another scene takes the picture with it, and it is made again there.
void CLoadingAnimManager::ShowUpdate() {
    if (!m_tNeedShowList.Any())
        Destroy(m_oAnim);
    else if (!m_oAnim && QZ::FormRoot())
        m_oAnim = QZ::InstanceGameObject("ProgressBar_NowLoading", QZ::FormRoot());
    if (!m_oAnim) return;
    // Nobody waits for music, so its sign lies behind all windows.
    const bool isAwaited = m_tNeedShowList.AnyBut(Manager<CAudioManager>());
    m_oAnim->GetOrAdd<Panel>()->SetDepth(isAwaited ? Layer::Waiting : Layer::Music);
    UpdateShowProgress();
}

// How far the downloads are; at the login also which file comes,
// and how many of those that it needs are there.
void CLoadingAnimManager::UpdateShowProgress() {
    const auto game = Manager<GameRoot>();
    const auto downloads = Manager<CDownloadManager>();
    const auto start = Manager<UH_CBeforeGameStartDownloadsHandler>();
    const auto bar = m_oAnim->GetBelow<ProgressBar>();
    if (!game || !downloads || !start || !bar) return;
    const float value = downloads->DownloadProgress();
    const auto [done, all] = start->Files();
    std::string file, count;
    if (game->InLoginScene() && !downloads->OneDownloadName().empty())
        file = fmt::format("{} {:.0f}%", downloads->OneDownloadName(), std::ceil(value * 100));
    if (game->InLoginScene() && done < all) count = fmt::format("{}/{}", done, all);
    bar->SetValue(value);
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(m_oAnim, "Label"), file);
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(m_oAnim, "Label2"), count);
}
