#pragma once
// The sign over the player's head while he takes part in a contest, and the notices of contests and towers
// that carry names.
#include "client/base/app/CBaseManage.h"

class PacketReader;

enum class E_PKSign : uint8_t { None, Single, Team };

class CActivityManage final : public CBaseManage {
public:
    void OnSetBitMissionSetPKSign(E_PKSign sign);
    void ShowPKSign();  // each scene has a new figure

    static void RevNewVsTop3(PacketReader& in);
    static void RevTowerActiveMsg(PacketReader& in);
    static void RevZeusActiveMsg(PacketReader& in);

private:
    void ResetOnLogout() override { m_eSign = E_PKSign::None; }

    E_PKSign m_eSign = E_PKSign::None;
};
