#pragma once
// Fetches, before the login, pictures of the places at which players often arrive, so that no empty screen
// shows there while the ground is on its way. "Preload_Map.txt" lists them (docs/maps.md).
#include <vector>

#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"
#include "engine/core/SceneObject.h"

class CSpecPreloadMap final : public CBaseBeforeGameStartDownloadObj {
public:
    std::string MyDownloadFileName() const override { return "Preload_Map.txt"; }
    E_TextKind DataUseKind() const override { return E_TextKind::PreloadMap; }

    bool StartAllDownload();
    bool DoLoadFromDownload(const COneDownloadRec& record) override;  // one that failed lists nothing
    void LoadData(std::string_view text);
    void OnReturnOneDownload(const COneDownloadRec& record);  // of a picture, whether it has come or not
    bool IsComplete() const { return m_bLoadOK && m_awaited.empty(); }

    // Lays those onto `ground` that show where the player arrives. `from` is 0 for the first scene.
    void OnPlayerChangeGameScene(Ref<SceneObject> ground, int from, int scene, Vec2 place) const;

private:
    struct ROneSpecMapPicData {
        std::string strPicNameTail;
        uint16_t wBeforeSceneNum, wTarSceneNum;
        Vec2 middle;
    };

    std::vector<ROneSpecMapPicData> FDataList;
    std::vector<std::string> m_awaited;
    bool m_bLoadOK = false;
};
