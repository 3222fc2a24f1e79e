#include "client/base/app/CMemoryManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CStreamManager.h"
#include "engine/app/App.h"
#include "engine/core/World.h"

namespace {
constexpr double C_CheckCD = 90;  // seconds
constexpr int kLeastFree = 100;   // MB
}  // namespace

void CMemoryManager::OnFrame() {
    if (World::RealTime() < m_nextCheck) return;
    m_nextCheck = World::RealTime() + C_CheckCD;
    m_freeMemory = App::FreeMemoryMB();
    // Hundreds of strangers may pass by on one map. Who comes back is dressed again from the disk.
    if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseEquip();
    if (m_freeMemory >= kLeastFree) return;
    // Templates that were copied can be had again from the disk.
    if (const auto streams = Manager<CStreamManager>()) streams->ClearNeedDeleteStreams();
    Resources::UnloadAll();
}

bool CMemoryManager::CanDownloadRoleAtlas() const {
    return !QZ::IsInGame() || QZ::IsFighting() || m_freeMemory < 0 || m_freeMemory >= kLeastFree;
}
