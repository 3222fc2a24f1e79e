#pragma once
// Dungeons: scenes of their own that a group of players clears against the clock. Keeps the list of those
// that wait for players, and the player's own; the hub's pages and the main screen follow it.
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/GivenName.h"

class PacketReader;

namespace gDuplication {
inline constexpr uint8_t kMessages = 85;
inline constexpr size_t MaxPageDupNum = 4, MaxDupCountMonster = 11;
inline constexpr size_t MaxDupMisMemoWord = 28;  // bytes of UTF-8
enum Status : uint8_t { DupStatus_Idle, DupStatus_Order, DupStatus_Start };
}  // namespace gDuplication

class CDuplicationManager final : public CBaseManage {
public:
    struct rOneDuplicationInfo {
        uint16_t wSceneNo = 0;
        GivenName MsgDesc;
        uint8_t byJoinCount = 0;
        GivenName strOrg;
        bool operator==(const rOneDuplicationInfo&) const = default;
    };
    struct rDuplicationInfo {
        uint8_t byTotalPage = 0, byNowPage = 0;  // until the server sends a page
        std::vector<rOneDuplicationInfo> DuplicationInfoList;
        bool operator==(const rDuplicationInfo&) const = default;
    };
    // A listed dungeon that the player looks at before he joins.
    struct Offer {
        uint16_t SceneNum = 0;
        uint8_t joinCnt = 0;
        std::vector<std::pair<int32_t, GivenName>> MemberList;
        bool operator==(const Offer&) const = default;
    };
    // What is to be defeated: groups of enemies, and one at the end.
    struct KillTarget {
        uint16_t npc = 0, need = 0, done = 0;
        bool operator==(const KillTarget&) const = default;
    };
    struct rDupDetail {
        int32_t openId = 0;
        uint16_t SceneNum = 0;
        uint8_t joinCnt = 0;
        std::array<KillTarget, gDuplication::MaxDupCountMonster + 1> KillNum;  // from 1
        uint16_t lastEnemy = 0;
        bool isLastDefeated = false;
        int32_t RemainMins = 0;
        bool isClosing = false;  // won or lost: the minutes are those until all have to leave
        bool operator==(const rDupDetail&) const = default;
    };

    static bool UseDuplicationForm();               // whether this client offers dungeons
    bool InDmSysScene(int scene) const;             // whether it is one of a dungeon
    uint16_t GetDmSceneToEveNo(int scene) const;    // the scene of which it is a copy; 0 for other scenes
    std::vector<uint16_t> SortDmSceneList() const;  // the templates that aren't blocked, the easiest first

    const rDuplicationInfo& DuplicationInfo() const { return m_list; }
    const std::optional<Offer>& DupDetailFromInfo() const { return m_offer; }
    const rDupDetail& DupDetail() const { return m_DupDetail; }
    const std::vector<int32_t>& DupMemberIDList() const { return m_members; }
    int StartCount() const { return m_startCount; }

    static void AskForList();
    static void AskForPage(int page);
    void AskForOffer(uint16_t scene);
    void CloseOffer();  // an answer that is still on its way no longer counts
    PendingRequest joining{{gDuplication::kMessages, 3}, {gDuplication::kMessages, 5}, kRefusalText};

    void RevInitList(PacketReader& in);
    void RevListAddOne(PacketReader& in);
    void RevListDelOne(PacketReader& in);
    void RevDupDetail(PacketReader& in);
    void RevDupblockList(PacketReader& in);
    void RevDupStartNum(PacketReader& in);
    void RevMsg(PacketReader& in);
    void DupDetailRevMsg(PacketReader& in);
    void RevPlayerDupStatus(PacketReader& in);
    void RevMemberList(PacketReader& in);
    void RevMemberAddOne(PacketReader& in);
    void RevMemberDelOne(PacketReader& in);
    void RevDupRemainTime(PacketReader& in);
    void RevDupKillNum(PacketReader& in);

private:
    void ResetOnLogout() override;
    bool IsKnown(int scene) const;
    bool IsPlayerInside() const;
    void AddToList(rOneDuplicationInfo dungeon);
    void DoFreshDuplicationInfoList(uint16_t scene, uint8_t members);
    void SetDupRemainTime(int minutes);
    void BeginToClose(int minutes, std::initializer_list<int> texts);
    void ClearDetail();
    void DoDelaySetChoosePageByDupStatus();
    void SetChoosePageByDupStatus();

    rDuplicationInfo m_list;
    uint16_t m_asked = 0;  // the scene whose offer is wanted
    std::optional<Offer> m_offer;
    std::vector<uint16_t> m_blocked;
    int m_startCount = 0;

    rDupDetail m_DupDetail;
    std::vector<int32_t> m_members;
    bool m_countsKills = true;  // not from leaving a dungeon until the next one is joined
};
