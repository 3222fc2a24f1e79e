#pragma once
// Vehicles that came after the first 22: the i-th of the table is the kind 22 + i. Questions about a kind
// that isn't there answer 0.
#include "client/base/data/CDataBehaviour_Text.h"
#include "client/base/data/rSeat.h"
#include "client/base/types/E_Pose.h"

enum class E_TrafficKind : uint8_t;
enum class E_TrafficWay : uint8_t;

struct rTrafficSettingDataAry {
    uint16_t wTrafficID = 0;  // the item that is the vehicle
    uint8_t byTrafficWayKind = 0;
    uint16_t wFixTafficCost = 0;
    uint8_t byTrafficCapacity = 0;
    float fTrafficSpeedAdd = 0;
    uint16_t wTrafficAdjust = 0;  // how much lower its picture stands
    uint8_t byTrafficShadow = 0;
    bool bCoverPic = false;  // a part of it is drawn over the riders
    bool bShowHum = false;
    E_Pose byPoseKind = E_Pose::Walk;
    std::array<rSeat, rSeat::kSeats + 1> Seats;  // from 1
};

class CTrafficSettingDataMgr final : public CDataBehaviour_Text {
public:
    CTrafficSettingDataMgr() : CDataBehaviour_Text(BadLines::GoOn, Comments::BeforeTheBlank) {}
    std::string DataFileName() const override { return "TrafficSetting"; }
    size_t Count() const override { return m_vehicles.size(); }

    E_TrafficKind GetTrafficKind(int item) const;
    const rTrafficSettingDataAry& GetTrafficData(E_TrafficKind kind) const;
    bool IsValidTraffickind(E_TrafficKind kind) const { return GetTrafficData(kind).wTrafficID != 0; }
    E_TrafficWay GetTrafficWayKind(E_TrafficKind kind) const;
    bool GetHasCoverPic(E_TrafficKind kind) const { return GetTrafficData(kind).bCoverPic; }
    E_Pose GetPose(E_TrafficKind kind) const;  // None when there is no such kind
    bool GetShowHum(int item) const { return GetTrafficData(GetTrafficKind(item)).bShowHum; }
    Vec2 GetSitPos(E_TrafficKind kind, int seat, int body, int direction) const;

    // These know the first 22 kinds as well.
    uint8_t GetTrafficShadow(E_TrafficKind kind) const;
    uint16_t GetTrafficAdjust(E_TrafficKind kind) const;
    float GetTrafficSpeedAdd(E_TrafficKind kind) const;
    uint8_t GetTrafficCapacity(E_TrafficKind kind) const;
    uint16_t GetFixTafficCost(E_TrafficKind kind) const;

private:
    struct Section;
    void Clear() override;
    void ReadLine(std::string_view line) override;
    rTrafficSettingDataAry* Vehicle(size_t number);  // nothing behind the last one

    std::vector<rTrafficSettingDataAry> m_vehicles;  // as far as the file tells of them

    // While the file is read.
    size_t m_count = 0;  // the vehicles that it promises
    const Section* m_section = nullptr;
    size_t m_entry = 0;   // the lines of the section
    size_t m_seated = 0;  // the vehicle whose seats are given
};
