/*
 * Shows a scrolling list of the players who share the scene of one's own character, and hands a
 * tapped one to the menu on that player. The list is a snapshot, taken when the form appears and
 * again on the reload button. Its rows keep only an id, which is looked up anew at the tap.
 */
#include "client/social/CUI_PlayerList.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/CUI_ClickPlayer.h"
#include "client/social/PlayerRow.h"

static const MainButton<CUI_PlayerList> kButton("Btn_10");

void CUI_PlayerList::OnCreateDo() {
    OnClick("Btn_Reload", &CUI_PlayerList::RefreshPlayer);
    OnClick("Btn_Close", &CUI_PlayerList::Disappear);
}

void CUI_PlayerList::RefreshPlayer() {
    const auto me = QZ::InGamePlayer();
    const auto list = Child<ScrollRows>("List");
    if (!me || !list) return;
    std::vector<std::pair<int, PlayerLook>> here;
    for (const auto& [id, player] : Manager<CHumManage>()->OtherPlayers)
        if (player && player->IsInSceneOf(*me)) here.emplace_back(id, PlayerLook::Of(*player));
    g_Func::SetGOActive(Child("Lab_Empty"), here.empty());
    // The callback owns a copy of the vector, so a row never depends on this method's local one.
    list->Fill(static_cast<int>(here.size()), [this, here](Ref<SceneObject> row, int index) {
        ShowPlayerRow(row, here[index].second);
        OnRowClick(row, "", Callback::To(this, &CUI_PlayerList::OnclickPlayer, here[index].first));
    });
    list->ToStart();
}

void CUI_PlayerList::OnclickPlayer(int id) {
    const auto player = FindPlayer(id);
    // He may have gone since the snapshot; a fresh list then replaces the menu.
    if (!player) return RefreshPlayer();
    Disappear();
    Form<CUI_ClickPlayer>()->ShowPlayer(player, /*NeedShowBackToList=*/true);
}
