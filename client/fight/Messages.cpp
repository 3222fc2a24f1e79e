/*
 * Routes the server's fight messages by type and kind to methods of CFightManager, both as they
 * arrive and when a recording plays. One table, Handlers(), drives both ways: Rows() registers its
 * entries for live receipt, Receive() puts a message into the running recording before its method
 * runs, and PlayRecorded() looks the method up again for a recorded message. The Use of an entry
 * decides which of these steps it takes part in, and m_reviewing holds which of the two ways is
 * running.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/fight/CFightManager.h"
#include "client/fight/replay/CFightReviewManage.h"

struct CFightManager::Handler {
    // The order counts: PlayRecorded takes everything from kReplayed upwards, so a new value must
    // go on the right side of it.
    enum Use { kLive, kRecorded, kReplayed, kOnlyReplayed };  // what is replayed is recorded, too

    uint8_t type, kind;
    void (CFightManager::*method)(PacketReader&);
    Use use = kLive;
    bool also = false;  // what others handle, too
};

std::span<const CFightManager::Handler> CFightManager::Handlers() {
    using M = CFightManager;
    using enum Handler::Use;
    // Nothing follows from (11, 6), (50, 2), (50, 5), (50, 6), (51, 2), (53, 2), (53, 4) and (53, 8).
    static constexpr Handler kAll[] = {
        {5, 5, &M::RevBodyOff, kReplayed, kAlso},
        {5, 11, &M::RevCommonSkill},

        {11, 0, &M::RevFightOver, kReplayed},
        {11, 1, &M::RevExitFight, kReplayed},
        {11, 4, &M::RevInitialPKPlayers},
        {11, 5, &M::RevSupportRoleInfo, kReplayed},
        {11, 10, &M::RevFightFieldWarType, kReplayed},
        {11, 11, &M::RevTeamPkEscape},
        {11, 12, &M::RevFightResult, kReplayed},
        {11, 13, &M::RevFightNPCInfo, kReplayed},
        {11, 250, &M::RevFightInfo, kReplayed},
        {11, 251, &M::RevDPKEquip, kReplayed},
        {11, 252, &M::RevChangeEquip, kReplayed},
        {11, 253, &M::RevRecordFightReviewData},
        {11, 255, &M::RevPartnerLooks, kOnlyReplayed},

        {50, 1, &M::RevAttackSkill, kReplayed},
        {50, 3, &M::RevSpecEffect, kReplayed},
        {50, 4, &M::RevCounterAtr, kReplayed},

        {51, 1, &M::RevChangeAttrib, kReplayed},

        {52, 1, &M::SetCountDown, kReplayed},
        {52, 2, &M::RevNewRoundWorldBossDmg, kReplayed},
        {52, 3, &M::RevSetCantMoveVariable, kRecorded},

        {53, 1, &M::RevRestoreStatus, kReplayed},
        {53, 3, &M::RevFlyOut, kReplayed},
        {53, 5, &M::RevActSetOK, kReplayed},
        {53, 6, &M::RevHelpMsg},
        {53, 7, &M::RevChgColmRow, kReplayed},
    };
    return kAll;
}

MessageRows CFightManager::Rows() {
    MessageRows rows = {
        {11, {3, 1}, Say(40036)},
        {11, {3, 2}, Say(60038)},
        {11, {3, 3}, Say(60039)},
        {11, {3, 4}, Say(60040)},
    };
    // The lambda keeps a reference to its entry, which stays valid because the table behind
    // Handlers() is static.
    for (const Handler& handler : Handlers())
        if (handler.use != Handler::kOnlyReplayed)
            rows.push_back({handler.type, handler.kind,
                            [&handler](PacketReader& in) { Manager<CFightManager>()->Receive(handler, in); },
                            handler.also});
    return rows;
}

const IncomingMessages kMessages(CFightManager::Rows());

void CFightManager::Receive(const Handler& handler, PacketReader& in) {
    m_reviewing = false;
    const auto method = handler.method;
    const bool lists = method == &CFightManager::RevFightInfo;
    static constexpr uint8_t kFirstOfAFight[] = {10, 13, 250, 251, 253};
    if (handler.type == 11 && std::ranges::count(kFirstOfAFight, handler.kind)) EndLastFight();
    const auto replays = Manager<CFightReviewManage>();
    // Recorded even if the method is then skipped. What PartnerLooks() gives goes in ahead of the
    // RevFightInfo message, so that a replay meets it first.
    if (replays && replays->IsRecording() && handler.use != Handler::kLive) {
        if (const auto partners = lists ? PartnerLooks() : std::nullopt)
            replays->AddFightReviewData(*partners);
        replays->AddFightReviewData(in.Whole());
    }
    // The fight that the player has left may go on while he looks at a replay.
    const bool ofAnotherField = handler.use != Handler::kLive && replays && replays->IsPlayReview();
    if (!ofAnotherField || method == &CFightManager::RevFightOver) (this->*method)(in);
}

void CFightManager::PlayRecorded(PacketReader& in) {
    m_reviewing = true;
    // Skips type and kind, one byte each, which the recording keeps in front. A kRecorded message
    // such as (52, 3) finds no entry here and passes without effect.
    in.Seek(2);
    for (const Handler& handler : Handlers())
        if (handler.type == in.Type() && handler.kind == in.Kind() && handler.use >= Handler::kReplayed)
            (this->*handler.method)(in);
}
