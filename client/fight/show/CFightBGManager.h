#pragma once
// The backdrop of a fight: three layers, of which two follow the camera at their own rates. Until that of the
// field has been fetched, the screen's "DefaultBG" shows. Great skills dim it.
#include <array>
#include <string>
#include <vector>

#include "client/base/ui/CBaseView.h"

class Widget;

class CFightBGManager final : public CSingleView<CFightBGManager> {
public:
    void SetBG(uint16_t wMapID);
    void SetBGColor(Color bgColor);  // it eases there

    void AfterBGPrefabDownloadDo(const std::string& file);
    void BGPrefabFailDownload(const std::string& file);

    void OnStart() override;
    void OnLateFrame() override;

private:
    void OnDestroy() override { ClearDownloadBG(); }
    bool Make(const std::string& name);
    void TakeLayers(const SceneObject& owner, bool shown);
    void ClearDownloadBG();

    std::array<Ref<SceneObject>, 3> m_LayerObjList;
    Ref<SceneObject> m_DefaultBG, m_DownloadBG;
    std::string m_strDownloadBGName;  // is on its way
    std::vector<Ref<Widget>> m_SpriteList;
    Color m_CurrentUseColor;
    bool m_bNeedUpdateColor = false;
};
