/*
 * Decides when the marks for guild, check-in, shop and dungeons are lit. What must outlast a
 * session is kept in Settings under keys that contain the player's id, so characters on one device
 * do not share it.
 */
#include "client/hud/HintMarks.h"

#include <ctime>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "engine/resource/Settings.h"

namespace {

// Days of the year, from 1; 0 stands for never.
int Today() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return local.tm_yday + 1;
}

std::string ShopKey() { return Format("ShopHint{0}", MyId()); }
std::string DungeonKey() { return Format("DupRedHint_{0:D}", MyId()); }

}  // namespace

void HintMarks::SetOrganSocialRedHint(bool bActive, int iNum) {
    SetRedHint(Guild, bActive, iNum);
    // Has to follow the line above, since the sum is taken from the stored counts: 2 for the guild
    // and 3 for the check-in make 5.
    SetRedHint(Social, GetSocialRedHint() > 0, GetSocialRedHint());
}

void HintMarks::SetCheckinRedHint(bool bActive, int iNum) {
    SetRedHint(Checkin, bActive && iNum > 0, iNum);
    SetRedHint(Social, GetSocialRedHint() > 0, GetSocialRedHint());
}

void HintMarks::LoadShopHint() {
    const int day = Settings::GetInt(ShopKey());
    // A stored 0 means the shop was never opened, and today's number that it was opened today;
    // neither lights the mark.
    if (day != 0 && day != Today()) SetRedHint(Shop, true);
}

void HintMarks::ShopOpened() { Settings::Set(ShopKey(), Today()); }

void HintMarks::LoadDupRedHintStatus() {
    // This sets the mark either way, so it can also put out one that CheckDupAndShowRedHint has
    // lit.
    SetRedHint(Dungeon, CDuplicationManager::UseDuplicationForm() && Settings::GetInt(DungeonKey()) == 0);
}

void HintMarks::SaveDupRedHintStatus() {
    SetRedHint(Dungeon, false);
    Settings::Set(DungeonKey(), 1);
}

void HintMarks::CheckDupAndShowRedHint(uint16_t wSceneNum) {
    const auto player = QZ::InGamePlayer();
    if (!player || wSceneNum == 0) return;
    const auto& scene = DataMgrs::SceneData->FindOne(wSceneNum);
    if (!scene.IsDupMis || !scene.DupMark || player->Lv() < scene.DupLimitLv) return;
    const int mission = DataMgrs::MarkData->FindOne(scene.DupMark).BitID;
    // Lights the mark but never clears it; that is left to SaveDupRedHintStatus.
    if (mission && Manager<CHumManage>()->DetectBitMission(mission)) SetRedHint(Dungeon, true);
}
