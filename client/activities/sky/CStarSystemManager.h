#pragma once
// The star show: a star flies up from the map, rises in the night sky and becomes its constellation. The
// map's events wait meanwhile. What can't be loaded ends the show.
#include "client/base/app/CBaseManage.h"

class Atlas;
class PacketReader;

class CStarSystemManager final : public CBaseManage {
public:
    void SetShowToSky(uint8_t byStarKind);  // ignored while a show runs
    void DoDisappear();                     // ends it

    void RecSetStar(PacketReader& in);
    void SetStar(const std::string& file);  // the download of an atlas has ended, well or not

private:
    void ResetOnLogout() override { DoDisappear(); }
    void OnFrame() override;
    Routine Show();
    Ref<Atlas> FindAtlas() const;

    uint8_t Star_Kind = 0;  // 0 while no show runs
    Ref<Atlas> m_atlas;
};
