/*
 * Keeps the state of the month's check-ins as the server reports it, and decides when the calendar
 * form opens by itself. RevCheckinReward fills the rewards, RevCheckinSave the count, today's date
 * and whether today is done; both then redraw the form. When the form is due but can't open yet,
 * m_bNoCheckinOpenFormOnce remembers it until OpenFormIfDue uses it up. Rewards are numbered by
 * check-in and not by calendar day.
 */
#include "client/activities/gifts/CCheckinManage.h"

#include "client/activities/gifts/CUI_CheckinForm.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Format.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/HintMarks.h"
#include "engine/resource/Settings.h"

constexpr int kCheckedIn = 1400921, kMadeUp = 1400923;

rRewardInfo CheckinMonth::GetTodayRewardInfo(int checkin) const {
    return checkin >= 1 && checkin <= C_MaxDaysOneMonth ? DaysRewardInfoList[checkin - 1] : rRewardInfo{};
}

bool CheckinMonth::CanReCheckin() const {
    int open = 0;
    for (int checkin = m_byAccLoginDays + 1; checkin <= m_byDate; ++checkin)
        open += GetTodayRewardInfo(checkin).ItemID != 0;
    // While today's check-in is still to come, it accounts for one of the open rewards. With 7
    // check-ins on the 10th, rewards 8 to 10 are open, so two missed days remain beside today.
    // With 9, only reward 10 is open: it belongs to today, or to a missed day if today is done.
    return open > (m_bIsCheckin ? 0 : 1);
}

std::optional<int> CCheckinManage::GetNeedCardCount() const {
    // The number of days already made up for is the index of the next price, so after 31 there is
    // none.
    if (m_month.m_byReCheckinTime >= NeedReCheckinCardData.size()) return {};
    return NeedReCheckinCardData[m_month.m_byReCheckinTime];
}

void CCheckinManage::ResetOnLogout() {
    m_month = {};
    m_bNoCheckinOpenFormOnce = false;
}

void CCheckinManage::ShowButton() const {
    const auto marks = Manager<HintMarks>();
    const bool open =
        IsArrivalIsland() && Manager<ServerSettings>()->CheckFunctionSwitch(E_FunctionSwitch::Checkin);
    marks->SetRedHint(HintMarks::CheckinBtn, open);
    marks->SetCheckinRedHint(true, open && m_month.Next().ItemID && !m_month.m_bIsCheckin);
}

void CCheckinManage::OnInGame() {
    ShowButton();
    OpenFormIfDue();
}

void CCheckinManage::OnArrivalIsland() {
    ShowButton();
    Form<CUI_CheckinForm>()->Appear();
}

void CCheckinManage::OpenFormIfDue() {
    if (std::exchange(m_bNoCheckinOpenFormOnce, false)) Form<CUI_CheckinForm>()->Appear();
}

void CCheckinManage::RevCheckinReward(PacketReader& in) {
    m_month.DaysRewardInfoList = {};
    m_month.ContinuedaysRewardInfoList = {};
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const int checkin = in.Read<uint8_t>();
        // Read even when the number turns out to be out of range, so that the next entry starts at
        // the right byte.
        const auto reward = rRewardInfo::Read(in);
        if (checkin >= 1 && checkin <= CheckinMonth::C_MaxDaysOneMonth)
            m_month.DaysRewardInfoList[checkin - 1] = reward;
    }
    const int count = std::min<int>(in.Read<uint8_t>(), CheckinMonth::C_ContinueDaysRewardNum);
    // Initializers in braces are evaluated from left to right, so the index byte is read before
    // the reward.
    for (int i = 0; i < count; ++i)
        m_month.ContinuedaysRewardInfoList[i] = {in.Read<uint8_t>(), rRewardInfo::Read(in)};
    Form<CUI_CheckinForm>()->SetFormShow();
}

void CCheckinManage::RevCheckinSave(PacketReader& in) {
    m_month.m_byAccLoginDays = in.Read<uint8_t>();
    m_month.m_bIsCheckin = in.Read<bool>();
    const auto today = in.Read<uint8_t>();
    const std::string key = Format("CheckinID_{0}", in.Read<int32_t>());
    // ResetOnLogout sets m_byDate to 0, and then the saved day decides: a second login on the same
    // day doesn't count as a new one.
    const bool isNewDay = today != (m_month.m_byDate ? m_month.m_byDate : Settings::GetInt(key));
    m_month.m_byDate = today;
    if (isNewDay) {
        Settings::Set(key, int{today});
        Settings::Save();
    }

    const auto form = Form<CUI_CheckinForm>();
    const bool due = isNewDay && m_month.Next().ItemID && IsArrivalIsland();
    m_bNoCheckinOpenFormOnce = due && (!Manager<GameRoot>()->InGame() || QZ::IsFighting());
    if (due && !m_bNoCheckinOpenFormOnce && !form->WasShown()) form->Appear();
    form->SetFormShow();
    ShowButton();
}

void CCheckinManage::RevGetRewardMsg(PacketReader& in) {
    const auto reward = rRewardInfo::Read(in);
    Tell(in.Read<bool>() ? kCheckedIn : kMadeUp, DataMgrs::ItemData->GetName(reward.ItemID), reward.Quant);
}

void CCheckinManage::RevRecheckSave(PacketReader& in) { m_month.m_byReCheckinTime = in.Read<uint8_t>(); }

void CCheckinManage::RevRecheckData(PacketReader& in) {
    // A short packet leaves the remaining prices as they were.
    for (int& cards : NeedReCheckinCardData)
        if (in.Left() >= 4) cards = in.Read<int32_t>();
}
