#pragma once
// Marriage: the spouse's record, the notices about weddings and divorces, and the steps of a ceremony.
#include <string>

#include "client/base/app/CBaseManage.h"

class CBasePlayer;
class PacketReader;
class TMapNpc;

class CWeddingManager final : public CBaseManage {
public:
    // --- The spouse
    Ref<CBasePlayer> cMarryInfoForFriendUI() const { return m_spouse; }  // empty until the server has told
    std::string strSceneStr;                                             // where he or she is
    void PutSpouseOnTop() const;  // of the friend list, if that waits for it
    static void SedMarryFresh();  // asks for the record anew

    void RevSpouse(PacketReader& in);
    void SetLineType(PacketReader& in);

    // --- Notices (WeddingNotices.cpp) and the ceremony (Ceremony.cpp)
    void RevMarriageNotice(PacketReader& in);
    void RevDivorceNotice(PacketReader& in);
    void RevCeremonyStep(PacketReader& in);

private:
    static constexpr uint8_t kOffline = 3;

    void ResetOnLogout() override;
    void OnDestroy() override { ResetOnLogout(); }
    void ForgetSpouse();
    void AnnounceByIds(PacketReader& in);
    void AnnounceByNames(PacketReader& in);
    Ref<TMapNpc> Officiant();

    Ref<CBasePlayer> m_spouse;
    uint8_t byLineType = kOffline;
    int iProcessID1 = 0, iProcessID2 = 0;  // the couple that was announced last
    Ref<TMapNpc> cGodHum;
    Ref<CBasePlayer> cMHum, cWHum;  // the groom and the bride
};
