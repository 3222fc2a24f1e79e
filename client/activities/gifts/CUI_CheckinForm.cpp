/*
 * Shows the month's check-ins as a grid of boxes and asks the server for the next reward, either
 * for today or to make up for a missed day. What it draws comes from the CheckinMonth of
 * CCheckinManage, which calls SetFormShow after a new reward list or count; the form keeps no
 * copy. A tap on either button goes through the checks here and ends in Send, and the boxes change
 * only once the server's answer has updated the month.
 */
#include "client/activities/gifts/CUI_CheckinForm.h"

#include <algorithm>

#include "client/activities/gifts/CCheckinManage.h"
#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CMaskFrame.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "engine/text/Label.h"

using g_Func::SetGOActive;
using g_Func::SetLabelShow;

namespace {

const MainButton<CUI_CheckinForm> kButton("Btn_22");

constexpr uint16_t kReCheckinCard = 30608;
constexpr int kDoneToday = 1400920, kNothingMissed = 1400922, kUseCards = 1400925, kTooFewCards = 1400926;
constexpr int kWeek = 7, kLeftColumns = 4;
// Written as the single byte of the request; kReCheckin is 4.
enum Request : uint8_t { kCheckin = 3, kReCheckin };

const CheckinMonth& Month() { return Manager<CCheckinManage>()->Month(); }
std::string DayBox(int checkin) { return Format("Item_Grid/Item_box_{0}", checkin); }
std::string CountBox(int place) { return Format("Item2_Grid/Item2_box_{0}", place); }

void LinkBox(Ref<SceneObject> box, E_PopInfoShowkind kind, bool infoOnRight) {
    const auto cell = CTCY_EquipImage::HandleCreate(box);
    if (!cell) return;
    cell->canDrag = false;
    cell->ShowInfoOnTap(kind, infoOnRight);
}

// Asks for the next reward, if there is one and the bag has room for all that comes with it.
void Send(PendingRequest& pending, Request request) {
    const CheckinMonth& month = Month();
    const auto& extras = month.ContinuedaysRewardInfoList;
    // An extra reward is due when the coming check-in reaches its count: with 6 check-ins, an
    // entry with Index 7 matches and comes along with the seventh reward.
    const auto extra = std::ranges::find_if(extras, [&](const auto& one) {
        return one.Index == month.m_byAccLoginDays + 1 && one.reward.ItemID;
    });
    const rRewardInfo next = month.Next(), more = extra == extras.end() ? rRewardInfo() : extra->reward;
    // Each day up to today allows one check-in, so with 10 of them on the 10th there is nothing
    // left to ask for.
    if (month.m_byAccLoginDays >= month.m_byDate || !(next.ItemID || more.ItemID)) return;
    // Both rewards go into the same grid one after the other, so the second is tested against the
    // room that the first leaves.
    CTRE_ItemGrid bag = CThingManage::BagGrid();
    for (const auto& [item, quantity] : {next, more})
        if (item && !bag.AddAll(item, quantity)) return Tell(Texts::kBagIsFull);
    // The next missed day costs more.
    const double patience = request == kReCheckin ? PendingRequest::kLongPatience : PendingRequest::kPatience;
    pending.Send(1, 30, PacketWriter().Write<uint8_t>(request), patience);
}

}  // namespace

void CUI_CheckinForm::OnCreateDo() {
    // This also marks the form as created: WasShown and SetFormShow test it.
    m_days = Child("Item_Grid");
    OnClick("Btn_CloseForm", &CUI_CheckinForm::Disappear);
    OnClick("Btn_daily", &CUI_CheckinForm::DoGetReward);
    OnClick("Btn_resign", &CUI_CheckinForm::DoAskResign);
    if (const auto frame = Child("PrizeFrame1")) frame->GetOrAdd<CMaskFrame>();
    // In each group of seven, the first four boxes show their info on the right and the other
    // three don't: box 12 gives 11 % 7 = 4 and so belongs to the latter.
    for (int n = 1; n <= CheckinMonth::C_MaxDaysOneMonth; ++n)
        LinkBox(Child(DayBox(n)), E_PopInfoShowkind::Checkin1, (n - 1) % kWeek < kLeftColumns);
    for (int n = 1; n <= CheckinMonth::C_ContinueDaysRewardNum; ++n)
        LinkBox(Child(CountBox(n)), E_PopInfoShowkind::Checkin2, false);
}

void CUI_CheckinForm::Disappear() {
    if (Visible()) Form<CUI_PopInfo>()->PopInfoClose();
    CBaseForm::Disappear();
}

void CUI_CheckinForm::ShowBox(const std::string& path, const rRewardInfo& reward, bool got) {
    SetGOActive(Child(path), reward.ItemID != 0);
    SetGOActive(Child(path + "/check"), got);
    if (const auto cell = Child<CTCY_EquipImage>(path)) cell->ShowItem(reward.ItemID, reward.Quant);
}

void CUI_CheckinForm::SetFormShow() {
    if (!Visible() || !m_days) return;
    const CheckinMonth& month = Month();
    const int count = month.m_byAccLoginDays;
    SetGOActive(Child("Btn_daily"), !month.m_bIsCheckin);
    SetGOActive(Child("Btn_daily_Gray"), month.m_bIsCheckin);
    SetGOActive(Child("Btn_resign"), month.CanReCheckin());
    SetLabelShow(Child<Label>("Label_Day"), std::to_string(count));
    // Box n stands for the nth check-in. With 5 check-ins on the 8th, boxes 1 to 5 are ticked, 6
    // to 8 are open, and from 9 on Item_Bg marks those that can't be reached yet.
    for (int n = 1; n <= CheckinMonth::C_MaxDaysOneMonth; ++n) {
        ShowBox(DayBox(n), month.GetTodayRewardInfo(n), n <= count);
        SetGOActive(Child(DayBox(n) + "/Item_Bg"), n > month.m_byDate);
    }
    for (int n = 1; n <= CheckinMonth::C_ContinueDaysRewardNum; ++n) {
        const auto& [needed, reward] = month.ContinuedaysRewardInfoList[n - 1];
        ShowBox(CountBox(n), reward, needed <= count);
        SetLabelShow(Child<Label>(CountBox(n) + "/Label_Days"), std::to_string(needed));
    }
    // The frame moves to the box of the latest check-in, and is hidden when no box has that
    // number.
    const auto frame = Child("PrizeFrame1"), latest = Child(DayBox(count));
    SetGOActive(frame, static_cast<bool>(latest));
    if (frame && latest) frame->SetWorldPosition(latest->WorldPosition());
}

void CUI_CheckinForm::DoGetReward() { Month().m_bIsCheckin ? Tell(kDoneToday) : Send(m_request, kCheckin); }

void CUI_CheckinForm::DoAskResign() {
    Form<CUI_PopInfo>()->PopInfoClose();
    const auto cards = Manager<CCheckinManage>()->GetNeedCardCount();
    if (!cards) return Tell(kNothingMissed);
    // The question is tied to the price it names: the condition compares that price with the
    // current one, and DoResign gets the number the player was shown.
    Ask(
        gString::STR(kUseCards, *cards, DataMgrs::ItemData->GetName(kReCheckinCard),
                     CThingManage::GetAllQuant(kReCheckinCard, false)),
        [cards] { return Manager<CCheckinManage>()->GetNeedCardCount() == cards; },
        Callback::To(this, &CUI_CheckinForm::DoResign, *cards));
}

void CUI_CheckinForm::DoResign(int cards) {
    // The month and the bag may have changed while the question was open, so the reward, the cards
    // and the missed day are checked on the answer.
    if (!Month().Next().ItemID) return;
    if (CThingManage::GetAllQuant(kReCheckinCard, false) < cards)
        return Tell(kTooFewCards, DataMgrs::ItemData->GetName(kReCheckinCard));
    Month().CanReCheckin() ? Send(m_request, kReCheckin) : Tell(kNothingMissed);
}
