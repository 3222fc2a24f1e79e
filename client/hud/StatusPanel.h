#pragma once
// The player on the main screen: picture, name, level, life, spirit, experience and money. It follows the
// player's record by itself.
#include "client/base/types/E_CareerType.h"
#include "client/base/types/GivenName.h"
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class CVIPNumberShow;
class Cplayer;
class Label;
class Sprite;

class StatusPanel final : public CSingleView<StatusPanel> {
public:
    Ref<Sprite> HeadPic;            // other forms show the same picture
    Ref<SceneObject> VIPNumberObj;  // and copy this one for everybody's level

private:
    void OnCreate() override;
    void OnFrame() override;
    void RefreshAllPlayerInfo(const Cplayer& player);

    Ref<Label> Name, Lv, Hp, Sp, Exp, Gold, GP, PGP;
    Ref<Sprite> Element, JobIcon, Hp_Bar, Sp_Bar, Exp_Bar;
    Ref<CVIPNumberShow> m_VIPShow;

    Watch<GivenName, int, int, E_CareerType> m_who;
    Watch<int, int> m_hp, m_sp;
    Watch<int, int, int> m_exp;
    Watch<int> m_gold;
    Watch<uint32_t> m_points, m_purplePoints;
};
