#pragma once
// The scenery of a map: trees, houses, a fire. Each gets a copy of "Element" and its picture once it comes
// near the screen; most are drawn among the figures, by where they stand. A part of the map's object.
#include <set>
#include <string>
#include <vector>

#include "client/base/data/ROneWemData.h"
#include "engine/core/SceneObject.h"

class Sprite;
struct COneGroundData;

class SceneElements final : public Component {
public:
    void SetElement(const COneGroundData* ground);  // in the place of those before; null for none
    void CheckElmInScreenDownload(const Rect& view);
    void AfterElmAtlasDownloadDo(const std::string& file);
    void SetShown(bool shown);  // all of them; cut-scenes hide them

private:
    struct CElmDataCtrl {
        ROneWemData cOneWem;
        Rect m_rcShow;
        bool isNear = false;
        Ref<SceneObject> m_cShowObj;
        Ref<Sprite> m_Elm;
    };
    struct Animation {
        Ref<Sprite> sprite;
        std::vector<std::string> frames;
        double gap;  // seconds
    };

    void OnFrame() override;
    void OnDestroy() override;
    void DoCreateShowObj(CElmDataCtrl& element);
    void Fetch(CElmDataCtrl& element);
    bool DoUploadAtlas(CElmDataCtrl& element);

    std::vector<CElmDataCtrl> m_aryElmData;
    std::vector<Animation> m_animations;
    std::set<std::string> strDownloadElmPath;  // the files that are awaited
    bool m_shown = true;
};
