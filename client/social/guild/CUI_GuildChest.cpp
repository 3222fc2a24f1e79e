/*
 * Shows the state of the guild chest and lets the player ask for his share. OnFrame compares the
 * guild's change counter with the one last shown and redraws all parts from the OrganBox only when
 * they differ. The chest has two phases, collecting and receiving, and these decide which button,
 * title and time appear. The reward comes in a message of its own and is played as an animation if
 * the window is open.
 */
#include "client/social/guild/CUI_GuildChest.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/COnePumpItem.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/SpriteAnimation.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kLevelIs = 1700039, kOutOf = 1700040, kTimeToCollect = 1700041, kLastHourToCollect = 1700056,
              kCollecting = 1700057, kTimeToReceive = 1700042, kReceiving = 1700058, kMembersLevel = 1400161;
constexpr int kIconSize = 44;
constexpr int kMostPumped = 100;  // of the 65,000 that a message can name

}  // namespace

void CUI_GuildChest::OnCreateDo() {
    OnClick("Btn_Close", &CUI_GuildChest::Disappear);
    OnClick("Btn_JoinBattle", &CUI_GuildChest::OnClickJoinBattle);
    // Both buttons send the same request; they differ only in when RefreshTime shows them.
    for (const char* button : {"Btn_Receive", "Btn_ReceiveGrey"})
        OnRowClick(FShowObj(), button,
                   Callback::To(Manager<COrganManager>(), &COrganManager::SendGetOrganChest));
    m_light = Child<SpriteAnimation>("Light");
    // Forgetting what was shown makes the next OnFrame in the open window fill the newly created
    // controls, even if the guild hasn't changed.
    m_shown = {};
    OnFrame();
}

void CUI_GuildChest::Close() {
    if (Visible()) Disappear();
}

void CUI_GuildChest::OnFrame() {
    if (!Visible() || !FShowObj() || !QZ::InGamePlayer()) return;
    // The light is switched on with a reward and hidden here once its animation has run out.
    if (m_light && !m_light->IsPlaying()) SetGOActive(m_light, false);
    const auto guild = Manager<COrganManager>();
    if (m_shown.Changed(guild->Changes())) RefreshGuildChestInfo(guild->Box);
}

void CUI_GuildChest::RefreshGuildChestInfo(const OrganBox& box) {
    const auto chest = FShowObj();
    const int level = box.GetOrganChestLV();
    // Progress is measured against the step to the next level, hence level + 1.
    const int gathered = box.GetOrganChestProgress(), step = box.GetMaxOrganChestProgress(level + 1);
    SetRowText(chest, "Lab_Total", std::to_string(box.OrganBoxWinNum));
    SetRowText(chest, "Lab_Level", STR(kLevelIs, level));
    SetRowText(chest, "Lab_TopLevel", STR(kOutOf, box.MaxBoxLv()));
    SetRowText(chest, "Lab_Progress", std::to_string(gathered));
    SetRowText(chest, "Lab_Step", STR(kOutOf, step));
    // With 30 gathered of a step of 120 the bar is a quarter full. A step of 0 gives an empty bar
    // instead of a division by zero, and anything beyond the step is cut to a full one.
    if (const auto bar = Child<Sprite>("Bar"))
        bar->SetFill(step > 0 ? Clamp01(static_cast<float>(gathered) / static_cast<float>(step)) : 0);
    RefreshTime(box);
    RefreshMemberInfo(box);
    RefreshChestIcon(box);
}

void CUI_GuildChest::RefreshTime(const OrganBox& box) {
    const auto chest = FShowObj();
    const bool collects = box.IsCollecting();
    const int lastDay = collects ? OrganBox::kLastDayToCollect : OrganBox::kLastDay;
    // The last day counts to its end, hence the + 1. On day 4 at hour 20 with a last day of 5, (5
    // + 1 - 4) * 24 - 20 gives 28 hours, shown as 1 day and 4 hours. Past the end it stays at 0.
    const int hours = std::max((lastDay + 1 - box.CurrentDay) * 24 - box.CurrentHour, 0);
    const int text = !collects ? kTimeToReceive : hours == 1 ? kLastHourToCollect : kTimeToCollect;
    SetRowText(chest, "Lab_Time", STR(text, hours / 24, hours % 24));
    SetRowText(chest, "Lab_Title", STR(collects ? kCollecting : kReceiving));

    const int me = QZ::InGamePlayer()->ID();
    const bool isNew = box.IsNewMemberInOrganBox(me);
    // A share is due to somebody who hasn't received one yet, has won at least once and isn't new.
    // Together with the phase this leaves exactly one of the four parts below visible.
    const bool isDue = box.GetBoxTimes == 0 && box.GetOrganBoxMemberWin(me) > 0 && !isNew;
    ShowRowPart(chest, "Btn_Receive", !collects && isDue);
    ShowRowPart(chest, "Btn_ReceiveGrey", !collects && !isDue);
    ShowRowPart(chest, "Btn_JoinBattle", collects && !isNew);
    ShowRowPart(chest, "Lab_NewMember", collects && isNew);
}

void CUI_GuildChest::RefreshChestIcon(const OrganBox& box) {
    const int level = box.GetOrganChestLV();
    // Level 0 has a single picture. Level 3 shows Lv3-1 until the share has been received and
    // Lv3-2 after that.
    SetspriteName(Child<Sprite>("Chest"),
                  level == 0 ? "Lv0" : Format("Lv{0}-{1}", level, box.GetBoxTimes ? 2 : 1));
}

// Who has won this week stands above who hasn't; among those, the wins of all time count.
void CUI_GuildChest::RefreshMemberInfo(const OrganBox& box) {
    const auto list = Child<ScrollRows>("List");
    if (!list) return;
    // A copy, so that filtering and sorting leave the roster's order by rank alone.
    auto members = Manager<COrganManager>()->Se_ArmyMemberList();
    std::erase_if(members, [&](const TSe_ArmyMember& member) { return !box.HasEntry(member.ID); });
    std::ranges::stable_sort(members, std::greater(), [&](const TSe_ArmyMember& member) {
        const int wins = box.GetOrganBoxMemberWin(member.ID);
        // Pairs are compared from the left and the greater comes first. Wins of 3, 0 and 0 with
        // all-time totals of 10, 50 and 900 give (3, 0), (0, 50) and (0, 900), so the third stands
        // second. Winners with equal wins get equal pairs and keep the order of the roster.
        return std::pair{wins, wins ? 0 : COrganManager::TotalWinsOf(member.ID)};
    });
    const int me = QZ::InGamePlayer()->ID();
    // The box and the members are captured by value, so filling a row doesn't depend on these
    // locals or on a roster that has changed since.
    list->Fill(static_cast<int>(members.size()), [box, members, me](Ref<SceneObject> row, int index) {
        const TSe_ArmyMember& member = members[index];
        const int wins = box.GetOrganBoxMemberWin(member.ID);
        const bool getsNothing = wins == 0 || box.IsNewMemberInOrganBox(member.ID);
        ShowPlayerRow(row, member.look);
        SetRowText(row, "Level", STR(kMembersLevel, member.look.level));
        SetRowText(row, "Lab_Rank", std::to_string(index + 1));
        SetRowText(row, "Lab_Wins", std::to_string(wins));
        ShowRowPart(row, "Own", member.ID == me && !getsNothing);
        ShowRowPart(row, "Own_Idle", member.ID == me && getsNothing);
        ShowRowPart(row, "Idle", member.ID != me && getsNothing);
    });
}

void CUI_GuildChest::RevGuildChestReward(PacketReader& in) {
    if (!Visible()) return;
    SetGOActive(m_light, true);
    if (m_light) m_light->Restart();
    // The limit holds for the whole message, not for one item: of two items with 60 pieces each,
    // 60 and then 40 pop out. The outer loop still reads the remaining entries.
    int room = kMostPumped;
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const auto item = in.Read<uint16_t>();
        for (int count = in.Read<uint8_t>(); count > 0 && room > 0; --count, --room) PumpOneItem(item);
    }
}

void CUI_GuildChest::PumpOneItem(uint16_t wItemID) {
    const auto model = Child("Reward");
    // An item without data here has no icon to show and is left out.
    if (!model || DataMgrs::ItemData->GetOneItem(wItemID).ID == 0) return;
    const auto icon = CDupFunc::CloneGameObject(model, model->Position());
    icon->SetName("Pumped");
    icon->SetActive(true);
    ShowItemIcon(icon->Get<Sprite>(), wItemID, kIconSize);
    icon->GetOrAdd<COnePumpItem>()->dopump();
}

void CUI_GuildChest::OnClickJoinBattle() {
    Form<CUI_GuildForm>()->Disappear();
    Disappear();
    Form<CUI_PkForm>()->Appear();
}
