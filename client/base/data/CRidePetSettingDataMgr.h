#pragma once
// Where a player sits on a pet, by the number of the pet's figure.
#include <unordered_map>

#include "client/base/data/CDataBehaviour_Text.h"
#include "client/base/data/rSeat.h"
#include "client/base/types/E_Pose.h"

class CRidePetSettingDataMgr final : public CDataBehaviour_Text {
public:
    CRidePetSettingDataMgr() : CDataBehaviour_Text(BadLines::GoOn, Comments::BeforeTheBlank) {}
    std::string DataFileName() const override { return "RidePetSetting"; }
    size_t Count() const override { return m_RidePetDataList.size(); }

    E_Pose GetPose(uint16_t figure) const;  // seated, else riding
    Vec2 GetRidePos(uint16_t figure, int seat, int body, int direction) const;
    // How much higher the pet is drawn while it stands or walks; nothing in other poses.
    Vec2 GetModifyPos(int seat, uint16_t figure, int body, int direction, E_Pose pose) const;

private:
    struct COneRidePetData {
        E_Pose m_byPose;
        rSeat m_Seat, m_ModifyStand, m_ModifyWalk;
    };
    void Clear() override;
    void ReadLine(std::string_view line) override;
    // One of the grids of a pet with one seat.
    Vec2 At(uint16_t figure, rSeat COneRidePetData::* grid, int seat, int body, int direction) const;

    std::unordered_map<uint16_t, COneRidePetData> m_RidePetDataList;

    // While the file is read.
    COneRidePetData* m_pet = nullptr;
    rSeat COneRidePetData::* m_grid = nullptr;  // what the lines tell of
    int m_line = 0;
};
