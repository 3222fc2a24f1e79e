/*
 * Reads the file with a state kept between lines: RolePic chooses the figure, SitOnPet or ModifyY
 * the grid, and the plain lines behind them fill that grid row by row. The questions about
 * positions end in At, which takes the grid as a pointer to a member.
 */
#include "client/base/data/CRidePetSettingDataMgr.h"

void CRidePetSettingDataMgr::Clear() {
    m_RidePetDataList.clear();
    // It points into the map that was just emptied.
    m_pet = nullptr;
    m_grid = nullptr;
}

void CRidePetSettingDataMgr::ReadLine(std::string_view line) {
    const Fields fields = Split(line, ' ');
    const std::string_view option = fields.size() > 1 ? fields[1] : std::string_view();
    if (Same(fields[0], "RolePic")) {
        m_pet = nullptr;  // until there is a good one, the lines belong to nobody
        m_grid = nullptr;
        // A figure that is already there is left as it was. As m_pet is still null then, the lines
        // behind the repeated one are skipped too and can't overwrite the first description.
        const auto [pet, isNew] =
            m_RidePetDataList.try_emplace(Needed<uint16_t>(fields, 1, 1), COneRidePetData{E_Pose::Sit});
        if (!isNew) throw BadLine("this figure was described before");
        m_pet = &pet->second;
    } else if (Same(fields[0], "SitOnPet")) {
        m_grid = &COneRidePetData::m_Seat;
        m_line = 0;
        if (m_pet && Same(option, "Ride")) m_pet->m_byPose = E_Pose::Riding;
        if (m_pet && Same(option, "Sit")) m_pet->m_byPose = E_Pose::Sit;
    } else if (Same(fields[0], "ModifyY")) {
        m_grid = Same(option, "Walk") ? &COneRidePetData::m_ModifyWalk : &COneRidePetData::m_ModifyStand;
        m_line = 0;
    } else if (m_pet && m_grid) {
        const int number = m_line++;
        if (m_grid != &COneRidePetData::m_Seat) {
            if (number < rSeat::kBodies) (m_pet->*m_grid).Set(number + 1, &Vec2::y, fields);
        } else if (number < 2 * rSeat::kBodies) {
            m_pet->m_Seat.SetLine(number, fields);
        }
    }
}

E_Pose CRidePetSettingDataMgr::GetPose(uint16_t figure) const {
    const auto found = m_RidePetDataList.find(figure);
    // A figure without a description rides, but one described without an option sits, as ReadLine
    // starts it with Sit.
    return found == m_RidePetDataList.end() ? E_Pose::Riding : found->second.m_byPose;
}

Vec2 CRidePetSettingDataMgr::GetRidePos(uint16_t figure, int seat, int body, int direction) const {
    return At(figure, &COneRidePetData::m_Seat, seat, body, direction);
}

Vec2 CRidePetSettingDataMgr::GetModifyPos(int seat, uint16_t figure, int body, int direction,
                                          E_Pose pose) const {
    if (pose != E_Pose::Stand && pose != E_Pose::Walk) return {};
    return At(figure,
              pose == E_Pose::Stand ? &COneRidePetData::m_ModifyStand : &COneRidePetData::m_ModifyWalk, seat,
              body, direction);
}

Vec2 CRidePetSettingDataMgr::At(uint16_t figure, rSeat COneRidePetData::* grid, int seat, int body,
                                int direction) const {
    const auto found = m_RidePetDataList.find(figure);
    return seat == 1 && found != m_RidePetDataList.end() ? (found->second.*grid).At(body, direction) : Vec2{};
}
