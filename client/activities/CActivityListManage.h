#pragma once
// The server's timetable of activities, and travelling to one that is open.
#include <vector>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/Question.h"
#include "engine/core/Component.h"

class PacketReader;

struct rActionInfo {
    enum Status : uint8_t { kWaiting = 1, kOpen, kHidden };

    uint8_t byKind = 0;
    uint8_t byIndex = 0;  // the server's number
    uint8_t byStatus = 0;
    uint8_t byDay = 0;  // of the week, 1 to 7; 0 for every day
    std::string Name, Msg;
    double dbStartTime = 0;  // see OleDate.h
    uint16_t uHowLong = 0;   // minutes
    uint16_t uSceneNum = 0, uPosX = 0, uPosY = 0;
    uint8_t byLimitLv = 0;

    bool IsSame(const rActionInfo& other) const;  // in a later list, whatever its status
    std::string StartText() const;
    std::string EndText() const;
    std::string StatusText() const;
    std::string PlaceText() const;
};

class CActivityListManage final : public Component {
public:
    std::vector<rActionInfo> Today() const;  // those that are shown
    std::string FindDay() const;             // the name of the day
    unsigned Changes() const { return m_changes; }

    void SendUpdateActionListInfo();
    void CheckCanTransTo(const rActionInfo& chosen, Subject about = {});  // asks the player, then the server

    void RevActivityInfo(PacketReader& in);
    void RevActivityStatus(PacketReader& in);
    void RevDeparture(PacketReader& in);

private:
    bool IsToday(const rActionInfo& one) const { return one.byDay == 0 || one.byDay == m_today; }
    bool IsOpen(const rActionInfo& chosen) const;
    void DoYes(const rActionInfo& chosen);

    std::vector<rActionInfo> m_ActivityListInfo;
    uint8_t m_today = 0;  // 1 to 7 from Monday on, as rActionInfo::byDay
    unsigned m_changes = 0;
    PendingRequest m_journey{{90, 2}, kRefusalText};  // some cost tickets
};
