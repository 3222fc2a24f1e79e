#pragma once
// The two scenes of the star show, which CStarSystemManager plays one after the other. A star's atlas has the
// pictures NAME-01, the star, and NAME-02, its constellation.
#include "client/base/ui/CBaseForm.h"

class Atlas;

// The flight from the middle of the screen to its upper edge.
class CStarToSkyManager final : public CBaseForm {
public:
    bool HasStar() const { return static_cast<bool>(m_star); }  // the template has come
    Routine StarToSky(Ref<Atlas> atlas, std::string name);

private:
    std::string MyObjName() const override { return "Panel_StarToSky"; }
    void OnCreateDo() override { m_star = Child("Star"); }
    void OnAppearDo() override;

    Ref<SceneObject> m_star;
};

// The night sky.
class CUI_StarSystem final : public CBaseForm {
public:
    bool HasStar() const { return static_cast<bool>(m_star); }
    Routine ShowStarInSky(Ref<Atlas> atlas, std::string name);

private:
    std::string MyObjName() const override { return "Form_StarSystem"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;

    Ref<SceneObject> m_view, m_sky, m_star, m_constellation;
};
