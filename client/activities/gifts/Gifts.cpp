/*
 * Reads a prize from a packet and checks the player's progress in the first mission.
 */
#include "client/activities/gifts/Gifts.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"

// The braces fix the order of the two reads: item first, then quantity.
rRewardInfo rRewardInfo::Read(PacketReader& in) { return {in.Read<uint16_t>(), in.Read<uint8_t>()}; }

bool IsArrivalIsland() {
    return QZ::InGamePlayer() && DataMgrs::MarkData &&
           Manager<CHumManage>()->CheckPlayerMissionFinished(C_FirstMissionID);
}
