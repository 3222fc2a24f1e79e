/*
 * Answers whether the advert is paid for or unwanted today, and thanks the player after the
 * purchase. Payment is read from a finished mission, while the wish not to see it lies in the
 * local settings as a day and a switch.
 */
#include "client/shop/CAdvertisementManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CShortMsgForm.h"
#include "client/shop/CAdvertisementForm.h"
#include "engine/resource/Settings.h"

namespace {

constexpr uint16_t C_PayedMoneyMarkID = 0;
constexpr int kThanks = 1400144;

std::string DayKey() { return Format("ADs_Days_ACCID_{0:D}", QZ::InGamePlayer()->ID()); }
std::string SwitchKey() { return Format("ADs_ShowStatus_ACCID_{0:D}", QZ::InGamePlayer()->ID()); }
std::string Today() { return OleDate::Text(OleDate::Now(), "yyyy,MM,dd"); }

}  // namespace

bool CAdvertisementManager::IsPayedMoney() {
    return Manager<CHumManage>()->CheckPlayerMissionFinished(C_PayedMoneyMarkID);
}

// The player is checked first because both keys contain the player's ID. A switch of 1 that was
// stored yesterday needs no reset: the stored day no longer equals Today(), so the answer is
// false.
bool CAdvertisementManager::TodayNoShow() {
    return QZ::InGamePlayer() && Settings::GetString(DayKey()) == Today() &&
           Settings::GetInt(SwitchKey()) != 0;
}

void CAdvertisementManager::SetTodayNoShow(bool unwanted) {
    if (!QZ::InGamePlayer()) return;
    Settings::Set(DayKey(), Today());
    Settings::Set(SwitchKey(), unwanted ? 1 : 0);
    Settings::Save();
}

// Closing the offer is handed to the message as its callback and isn't done here.
void CAdvertisementManager::RevPayMoneySuccess() {
    Form<CShortMsgForm>()->showMsg(Callback::To(Form<CAdvertisementForm>(), &CBaseForm::Disappear),
                                   gString::STR(kThanks), true);
}
