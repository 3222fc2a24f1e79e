/*
 * Shows how far the player is on the way to the next VIP level, and sends the requests for using
 * the item, taking a reward and switching the light. OnFrame compares the player's values with
 * those last drawn and redraws the parts that differ, so the button handlers draw nothing
 * themselves. OnOpen calls it at once, so the window doesn't wait a frame for its values.
 */
#include "client/hud/system/VipPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/CVIPNumberShow.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Vip.h"
#include "client/chars/looks/CharacterView.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace {

constexpr int kNoItem = 2000108, kNoReward = 2000112, kAllRewardsTaken = 2000113;
constexpr int kRewards = 30, kIcon = 40;

}  // namespace

void VipPanel::OnCreate() {
    SystemPanel::OnCreate();
    OnSpend("Btn_Useitem", &VipPanel::UseVIPItem);
    OnClick("Btn_Reward", &VipPanel::GetVIPReward);
    OnClick("Btn_VIPAni", &VipPanel::SwitchLight);
}

void VipPanel::OnOpen() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    g_Func::SetLabelShow(Child<Label>("Label_PlayerName"), player->Name.Shown());
    CharacterView::Of(Object(), "NPC_PIC").Show(*player);
    OnFrame();
}

void VipPanel::OnFrame() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto& thresholds = Manager<CHumManage>()->m_VIPLevelList;
    // The thresholds are watched too, so the bar is drawn again if the list is filled or changed
    // later.
    if (m_progress.Changed(player->VIPLevel, player->VIPLevelItemUsed, thresholds))
        ShowProgress(player->VIPLevel, player->VIPLevelItemUsed, thresholds);
    if (const int count = player->GetItemQuant(player->VIPItemID); m_item.Changed(player->VIPItemID, count)) {
        ShowItemIcon(Child<Sprite>("ITEM_PIC"), player->VIPItemID, kIcon);
        g_Func::SetLabelShow(Child<Label>("ITEM_PIC/Label"), std::to_string(count));
    }
    if (m_light.Changed(player->ShowVIPLight))
        ShowOnOrOff(Child<Button>("Btn_VIPAni"), player->ShowVIPLight == Vip::kLightShown);
}

// At the top, the last step goes on being shown.
void VipPanel::ShowProgress(int level, int used, const std::vector<int>& thresholds) {
    if (const auto number = Child<CVIPNumberShow>("VIPNumber")) number->VIPLevel = level;
    if (thresholds.empty()) return;
    // With thresholds 100, 300 and 600, level 1 and 150 used, the step is 1 and the label reads
    // "50/200". Level 3 is held at step 2, which runs from 300 to 600. With nothing used the first
    // step is taken at any level, or the count would be negative.
    const size_t step = used == 0 ? 0 : std::min<size_t>(level, thresholds.size() - 1);
    const int64_t from = step == 0 ? 0 : thresholds[step - 1];
    const int have = Limit<int>(used - from), need = Limit<int>(thresholds[step] - from);
    // Past the last threshold have exceeds need; the bar stops at full while the label shows the
    // real number.
    SetFill(Child<Sprite>("BAR/BAR"), Clamp01(FillOf(have, need)));
    g_Func::SetLabelShow(Child<Label>("Label_Item"), Format("{0}/{1}", have, need));
}

void VipPanel::UseVIPItem() {
    const auto player = QZ::InGamePlayer();
    if (player->GetItemQuant(player->VIPItemID) < 1)
        return Tell(kNoItem, DataMgrs::ItemData->GetName(player->VIPItemID));
    Manager<CConnect>()->SedMessage(23, 183);
}

void VipPanel::GetVIPReward() {
    const auto player = QZ::InGamePlayer();
    // One reward for each level: at level 5 with 4 taken the request goes out, with 5 taken it
    // doesn't.
    if (player->GetVIPRewards >= player->VIPLevel)
        return Tell(player->GetVIPRewards == kRewards ? kAllRewardsTaken : kNoReward);
    m_reward.Send(23, 184);
}

void VipPanel::SwitchLight() {
    const auto player = QZ::InGamePlayer();
    const bool shown = player->ShowVIPLight != Vip::kLightShown;
    Manager<CConnect>()->SedMessage(92, 0, PacketWriter().Write<bool>(shown));
    // Applied here without waiting for an answer; OnFrame redraws the button once ShowVIPLight
    // differs.
    Vip::ShowLight(*player, shown);
}
