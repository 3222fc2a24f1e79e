/*
 * Scenes marked IsDupMis are remembered while the table is read; after that each is entered again
 * under ten more numbers.
 */
#include "client/base/data/CSceneDataManager.h"

bool CSceneDataManager::LoadDataFromBytes(Bytes file) {
    const bool loaded = CDataBehaviour_Bytes::LoadDataFromBytes(std::move(file));
    // With 25 templates the last copy is 61750, which still fits.
    uint16_t copy = 61501;
    for (const uint16_t dungeon : m_dungeons) {
        COneSceneData scene = DataMap[dungeon];
        for (int i = 0; i < 10; ++i) {
            scene.ID = copy++;
            DataMap.Add(scene.ID, scene);
        }
    }
    return loaded;
}

void CSceneDataManager::HandleAddOne(const COneSceneData& scene) {
    if (Add(scene.ID, scene) && scene.IsDupMis && m_dungeons.size() < 25) m_dungeons.push_back(scene.ID);
}
