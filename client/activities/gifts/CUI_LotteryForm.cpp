/*
 * Lets the player use a stored draw and shows what it brought. DoGetReward sends the request;
 * COnlineLotteryManager hands the answer to ImmediateRewardEffect, which starts the gift
 * animation, reveals the prize a moment later and closes the gift after 2.8 seconds. The pending
 * call of CloseGiftEffect is itself the sign that the gift is open, so OnFrame asks for it before
 * it changes the gift's picture.
 */
#include "client/activities/gifts/CUI_LotteryForm.h"

#include "client/activities/gifts/COnlineLotteryManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Refusals.h"
#include "client/items/CThingManage.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"
#include "engine/widgets/SpriteAnimation.h"
#include "engine/widgets/Tween.h"

using g_Func::SetGOActive;
using g_Func::SetspriteName;
using gString::STR;

namespace {

const MainButton<CUI_LotteryForm> kButton("Btn_BackGround_1/Btn_11");

constexpr COnlineLotteryManager::TimeTexts kUntilNextDraw{1400278, 1400298, 1400279};
constexpr int kNoRoom = 1400280, kNoDraw = 1400281, kGot = 40049, kPieces = 40050;
constexpr const char* kPrizeSound = "wav1600";
constexpr float kBeforeMove = 0.2f, kMoveTime = 0.2f, kOpenTime = 2.8f;
constexpr Vec3 kPrizeGoal{0, 10, 0};
constexpr int kPrizeSide = 64;
constexpr double kPatience = 2;  // seconds

}  // namespace

void CUI_LotteryForm::OnCreateDo() {
    // Both buttons lead to the same method, so a tap on the grey one tells the player why he can't
    // draw.
    OnClick("Btn_receive", &CUI_LotteryForm::DoGetReward);
    OnClick("Btn_receive_Gray", &CUI_LotteryForm::DoGetReward);
    OnClick("Btn_Close", &CUI_LotteryForm::Disappear);
    m_gift = Child<SpriteAnimation>("Icon_Gift");
    m_prize = Child<Sprite>("Parent_ItemPic/item_pic");
    // Taken before a tween has moved the picture, so that each run in ShowRewardItem starts from
    // the same place.
    if (m_prize) m_prizePlace = m_prize->Object().Position();
}

void CUI_LotteryForm::OnAppearDo() {
    // This hides the prize picture, so it must come before the unseen prize is put there. The
    // exchange below empties UnseenPrize, which makes it show at one opening only.
    CloseGiftEffect();
    SetRewardPic(std::exchange(Manager<COnlineLotteryManager>()->UnseenPrize, {}).ItemID);
    // Forgets the values drawn last, so that OnFrame fills the form even if they are still the
    // same.
    m_drawn = {};
    OnFrame();
}

void CUI_LotteryForm::OnFrame() {
    if (!Visible() || !m_gift) return;
    const auto lottery = Manager<COnlineLotteryManager>();
    const int draws = lottery->RemainNum();
    const bool isOpen = IsDelayed(&CUI_LotteryForm::CloseGiftEffect);
    if (!m_drawn.Changed(draws, lottery->SecondsLeft(), isOpen)) return;
    // With 2 draws, flag_01 and flag_02 are lit and flag_03 is dark.
    for (int n = 1; n <= COnlineLotteryManager::C_MaxRemainNum; ++n)
        SetspriteName(Child<Sprite>(Format("flag_{0:D2}", n)), n <= draws ? "Flag_Light_04" : "Flag_Dark_04");
    SetGOActive(Child("Btn_receive"), draws > 0);
    SetGOActive(Child("Btn_receive_Gray"), draws == 0);
    if (!isOpen) SetspriteName(m_gift->Get<Sprite>(), draws ? "Icon_Gift_01" : "Icon_GrayGift");
    const bool counts = draws < COnlineLotteryManager::C_MaxRemainNum;
    g_Func::SetLabelShow(Child<Label>("Label_Timing"), counts ? lottery->RemainTimeText(kUntilNextDraw) : "");
}

void CUI_LotteryForm::DoGetReward() {
    if (Refuse({{Manager<COnlineLotteryManager>()->RemainNum() == 0, kNoDraw},
                {!CThingManage::GetEmptyGridCount(), kNoRoom}}))
        return;
    m_request.Send(122, 2, {}, kPatience);
}

void CUI_LotteryForm::SetRewardPic(uint16_t item) {
    SetGOActive(m_prize, item != 0);
    if (item) ShowItemIcon(m_prize, item, kPrizeSide);
}

void CUI_LotteryForm::ImmediateRewardEffect(rRewardInfo prize) {
    WidgetEvents::LetRead(Child("Btn_receive"));  // the next tap draws again, and would hide this prize
    // An earlier prize stays hidden for the 0.2 seconds until ShowRewardItem puts the new one
    // there.
    SetRewardPic(0);
    for (const auto& animation : {m_gift, Child<SpriteAnimation>("Icon_GiftLight")}) {
        SetGOActive(animation, true);
        if (animation) animation->Restart();
    }
    Delay(kBeforeMove, Callback::To(this, &CUI_LotteryForm::ShowRewardItem, prize.ItemID, prize.Quant));
    // The timer of an earlier draw is dropped first, so that a draw made while the gift is still
    // open gets its full 2.8 seconds.
    CancelDelayed(&CUI_LotteryForm::CloseGiftEffect);
    Delay(kOpenTime, &CUI_LotteryForm::CloseGiftEffect);
}

void CUI_LotteryForm::ShowRewardItem(uint16_t item, uint8_t quantity) {
    SetRewardPic(item);
    QZ::PlaySEB(kPrizeSound);
    if (m_prize) m_prize->Object().GetOrAdd<TweenPosition>()->Run(m_prizePlace, kPrizeGoal, kMoveTime);
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (item && !items.IsQZGoldItem(item) && !items.IsQZMoneyPointItem(item))  // money has its own notice
        Tell(STR(kGot) + std::to_string(quantity) + STR(kPieces) + items.GetName(item));
}

void CUI_LotteryForm::CloseGiftEffect() {
    // OnAppearDo calls this directly, when a timer may still be pending. Left alone, that timer
    // would hide the prize just shown, and OnFrame would take the gift for open.
    CancelDelayed(&CUI_LotteryForm::CloseGiftEffect);
    SetRewardPic(0);
    SetGOActive(Child("Icon_GiftLight"), false);
    if (m_gift) m_gift->Pause();
}
