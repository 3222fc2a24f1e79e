// What the floor below asks about the local player.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"

Ref<Cplayer> QZ::InGamePlayer() {
    // Null before the manager exists, so callers have to test for it.
    const auto people = Manager<CHumManage>();
    return people ? people->GetInGamePlayer() : nullptr;
}

std::optional<GivenName> QZ::PlayerName() {
    const auto player = InGamePlayer();
    return player ? std::optional(player->Name) : std::nullopt;
}

bool QZ::IsFighting() {
    // Without a local player the answer is no, so this can be asked at any time.
    const auto player = InGamePlayer();
    return player && player->War_Style() != E_WarType::War_None;
}
