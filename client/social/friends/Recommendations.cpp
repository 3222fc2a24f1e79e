// Strangers who might become friends: by preference those of the same scene who have come some way.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/social/friends/CFriendManager.h"
#include "engine/core/Random.h"

namespace {

constexpr int TryGetRecommandTime = 20;
constexpr int kDrawsPerTier = 4, kSeasonedLevel = 30;

enum Tier { SeasonedAndHere, Here, Anybody };
constexpr Tier kTiers[] = {SeasonedAndHere, Here, Anybody};

bool Suits(int id, Tier tier) {
    const auto player = Manager<CHumManage>()->FindOther(id);
    const auto me = QZ::InGamePlayer();
    if (!player || !me) return false;
    return tier == Anybody ||
           (player->SceneNum() == me->SceneNum() && (tier == Here || player->Lv() >= kSeasonedLevel));
}

}  // namespace

bool CFriendManager::IsInRecommandID(int iPID) const {
    // Slot 0 is left out, since RefreshRecommandID fills the list from 1 on. An empty slot holds
    // 0, so a search for 0 finds one while the list isn't full.
    return std::find(RecommandID.begin() + 1, RecommandID.end(), iPID) != RecommandID.end();
}

void CFriendManager::ClearRecommandID() {
    RecommandID = {};
    ++m_changes;
}

int CFriendManager::GetRecommandID() const {
    const auto& ids = Manager<CHumManage>()->OtherPlayersID;
    if (ids.empty()) return 0;
    // Draws are random and may hit the same player again, so their number is limited; with none
    // but friends around, the loop would never end. It then gives -1, while 0 tells that nobody is
    // there.
    for (int draw = 0; draw < TryGetRecommandTime; ++draw) {
        const int id = ids.at(RandomInt(0, static_cast<int>(ids.size()) - 1));
        if (!IsFriend(id) && !IsInRecommandID(id)) return id;
    }
    return -1;
}

void CFriendManager::RefreshRecommandID() {
    ClearRecommandID();
    // Three tiers of four draws make twelve tries at most. A draw that doesn't suit its tier is
    // spent, so the last slots may stay empty.
    size_t slot = 1;
    for (const Tier tier : kTiers)
        for (int draw = 0; draw < kDrawsPerTier && slot < RecommandID.size(); ++draw) {
            const int id = GetRecommandID();
            if (id <= 0) return;
            if (Suits(id, tier)) RecommandID[slot++] = id;
        }
}

void CFriendManager::RefreshOneRecommandID(int iOldPlayerID) {
    const auto slot = std::find(RecommandID.begin() + 1, RecommandID.end(), iOldPlayerID);
    // An ID that isn't in the list, or the 0 of an empty slot, changes nothing, not even the
    // counter.
    if (slot == RecommandID.end() || iOldPlayerID == 0) return;
    *slot = 0;
    for (const Tier tier : kTiers)
        if (const int id = GetRecommandID(); Suits(id, tier)) *slot = id;
    ++m_changes;
}
