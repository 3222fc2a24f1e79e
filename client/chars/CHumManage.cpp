#include "client/chars/CHumManage.h"

#include <algorithm>

#include "client/app/Managers.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/net/CConnect.h"
#include "client/net/PacketWriter.h"
#include "client/types/Bits.h"
#include "client/types/gTrainTicket.h"

void CHumManage::LoginCallCreatePlayer() {
    if (!m_Player) m_Player = Record::Make<Cplayer>();
}

Ref<CBasePlayer> CHumManage::FindPlayer(int iID) const {
    if (m_Player && m_Player->IsMe(iID)) return m_Player;
    const auto found = OtherPlayers.find(iID);
    if (found == OtherPlayers.end()) return nullptr;
    return found->second;
}

int CHumManage::NameFindID(std::string_view strName) const {
    const auto found = std::ranges::find(OtherPlayersNameList, strName,
                                         [](const auto& entry) { return std::string_view(entry.second); });
    return found == OtherPlayersNameList.end() ? 0 : found->first;
}

void CHumManage::DoReset() {
    Destroy(std::exchange(m_Player, nullptr));
    for (const auto& [id, player] : std::exchange(OtherPlayers, {})) Destroy(player);
    OtherPlayersID.clear();
}

void CHumManage::SeparatePatt(rPallet& aPallet, int Patt, int Kind, int Attr) {
    aPallet.SeparatePatt(Patt, Kind, Attr);
}
int CHumManage::CombinePattToInt(const rPallet& aPallet, int Kind) { return aPallet.CombinePattToInt(Kind); }

bool CHumManage::IsInTrainScene(int scene) {
    return gTrainTicket::IsTrainScene(static_cast<uint16_t>(scene));
}
void CHumManage::C_GSSendCheckTrainTime() {
    Manager<CConnect>()->SedMessage(23, 111, PacketWriter().Write<uint8_t>(1));
}
void CHumManage::C_GSSendCheckWoodManExpDoubleTime() {
    Manager<CConnect>()->SedMessage(23, 215, PacketWriter().Write<uint8_t>(1));
}

bool CHumManage::DetectBitMission(int bit) const {
    if (!m_Player) return false;
    const auto place = g_Func::GetBitIdx(static_cast<uint16_t>(bit));
    return g_Func::GetBitVal(place.bit, m_Player->BitMission.at(place.byte));
}
