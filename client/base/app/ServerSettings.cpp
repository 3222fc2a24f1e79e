/*
 * Reads what the server tells about itself and keeps it for questions from the rest of the client.
 * Each Rev method takes its fields from the packet in the order they were sent, so its reads must
 * not be rearranged. Until a packet has come, the questions have answers of their own: functions
 * count as on, the cooperative page as off, and the time is that of this computer. Server number
 * and level limits are also passed to gRoleConst, which keeps them for others.
 */
#include "client/base/app/ServerSettings.h"

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gRoleConst.h"

bool ServerSettings::CheckFunctionSwitch(E_FunctionSwitch function) const {
    const auto number = static_cast<size_t>(function);
    // A number beyond the table counts as on; within it only 1 does. With a table of 9 entries,
    // Checkin (9) is on, while VIP (8) depends on its byte.
    return number >= m_functions.size() || m_functions[number] == 1;
}

bool ServerSettings::UseCooperatePage() const {
    // The empty table has to be ruled out first, because CheckFunctionSwitch would answer on for
    // it.
    return !m_functions.empty() && CheckFunctionSwitch(E_FunctionSwitch::Cooperate);
}

bool ServerSettings::AlwaysShowOtherPlayer() const {
    return m_showAll && Manager<CSystemFlagManager>()->IsOn(gGameSysConst::C_SystemFlag_OthersPlayer);
}

double ServerSettings::ServerTime() const { return m_ahead ? OleDate::Steady() + *m_ahead : OleDate::Now(); }

void ServerSettings::RevServerTime(PacketReader& in) {
    // Dropped first, so that a packet too short for a time leads back to the local clock.
    // Otherwise the distance is kept: server 45000.5 at steady 2.25 gives 44998.25, and at steady
    // 2.5 ServerTime says 45000.75.
    m_ahead.reset();
    if (in.Left() >= sizeof(double)) m_ahead = in.Read<double>() - OleDate::Steady();
}

void ServerSettings::SetServerID(uint16_t id) {
    m_wServerID = id;
    gRoleConst::SetServer(id);
}

void ServerSettings::RevServerID(PacketReader& in) {
    SetServerID(in.Read<uint16_t>());
    m_showAll = in.Read<bool>();
    // Takes all that is left of the packet, so it has to be the last read.
    m_ServerName = GTransWordsFunc::GetString(in.ReadRest());
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(m_wServerID);
}

void ServerSettings::RevFunctionSwitch(PacketReader& in) {
    // The count includes entry 0, which isn't sent: for 3, two bytes follow, for numbers 1 and 2.
    // A count of 0 still leaves one entry, so the table is no longer empty and UseCooperatePage
    // sees that the server has spoken.
    m_functions.assign(std::max<size_t>(in.Read<uint8_t>(), 1), 0);
    for (size_t i = 1; i < m_functions.size(); ++i) m_functions[i] = in.Read<uint8_t>();
}

void ServerSettings::RevActivityExchangeInfo(PacketReader& in) {
    // Here the count leaves out the empty entry 0, so 3 records make a list of 4. The former list
    // stays until the new one is complete.
    std::vector<rActivityExchange> exchanges(1);
    for (int left = in.Read<uint8_t>(); left > 0; --left)
        exchanges.push_back(g_Func::ByteAryToStruct<rActivityExchange>(
            in.ReadBytes(g_Func::RecordSize<rActivityExchange>())));
    m_exchanges = std::move(exchanges);
}

void ServerSettings::RevMaxLvExp(PacketReader& in) {
    gRoleConst::LevelLimits limits;
    limits.MaxExp = in.Read<int32_t>();
    limits.MaxLv = in.Read<uint8_t>();
    limits.MaxFixExp = in.Read<int32_t>();
    limits.MaxFixLv = in.Read<uint8_t>();
    gRoleConst::SetLimits(limits);
}
