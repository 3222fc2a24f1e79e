#pragma once
// A VIP level as a sign with a number. Whoever shows one only writes the level.
#include "engine/core/SceneObject.h"

class Sprite;

class CVIPNumberShow final : public Component {
public:
    static void Describe(Description<CVIPNumberShow>& type);

    enum { Forms = 0, Figures = 1 };  // beside the name of a figure the pictures are smaller
    int VIPType = Forms;
    int VIPLevel = 0;  // 0 shows nothing

    void OnFrame() override;

private:
    void OnCreate() override;
    void RefreshVIPIcon();

    Ref<Sprite> VIPIcon, VIPLevel1, VIPLevel2;
    int m_iOldVIPLevel = 0;
};
