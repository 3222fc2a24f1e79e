/*
 * Moves a typed amount of gold between the player and his bank. Each button passes its field and
 * both balances to Move, which checks the amount and sends the request. The labels are not changed
 * by that: OnLateFrame rewrites them when the player's own numbers change. An event that opens the
 * form gets its turn ended in Disappear.
 */
#include "client/items/forms/CUI_MoneyBankForm.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

namespace {
constexpr int kCarriesLess = 90186, kBankHasLess = 90187;
constexpr const char *kDeposit = "Inp_R_Deposit", *kWithdraw = "Inp_L_Widhdraw";
}  // namespace

void CUI_MoneyBankForm::OpenInEvent() {
    m_turn = EventTurn::Take();
    Appear();
}

void CUI_MoneyBankForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_MoneyBankForm::Disappear);
    OnSpend("Btn_ToL_Deposit", &CUI_MoneyBankForm::OnClickDespsit);
    OnSpend("Btn_ToR_Withdraw", &CUI_MoneyBankForm::OnClickWithdraw);
    DimUnless::On(Child("Btn_ToL_Deposit"), [this] { return AmountIn(kDeposit) > 0; });
    DimUnless::On(Child("Btn_ToR_Withdraw"), [this] { return AmountIn(kWithdraw) > 0; });
}

void CUI_MoneyBankForm::OnAppearDo() {
    m_shown = {};
    for (const char* field : {kDeposit, kWithdraw})
        if (const auto input = Child<TextInput>(field)) input->SetValue("");
}

void CUI_MoneyBankForm::OnLateFrame() {
    const auto me = QZ::InGamePlayer();
    // Changed is asked last, so amounts are not compared while the form is hidden or there is no
    // player.
    if (!Visible() || !me || !m_shown.Changed(me->Gold(), me->BankGold)) return;
    g_Func::SetLabelShow(Child<Label>("Lab_R_BodyMoney"), std::to_string(me->Gold()));
    g_Func::SetLabelShow(Child<Label>("Lab_L_BankMoney"), std::to_string(me->BankGold));
}

void CUI_MoneyBankForm::Disappear() {
    // The close button comes through here too, so the event's turn ends however Disappear is
    // reached.
    m_turn.End();
    CBaseForm::Disappear();
}

void CUI_MoneyBankForm::OnClickDespsit() {
    if (const auto me = QZ::InGamePlayer()) Move(kDeposit, me->Gold(), me->BankGold, kCarriesLess, 2);
}

void CUI_MoneyBankForm::OnClickWithdraw() {
    if (const auto me = QZ::InGamePlayer()) Move(kWithdraw, me->BankGold, me->Gold(), kBankHasLess, 1);
}

int CUI_MoneyBankForm::AmountIn(const char* field) {
    const auto input = Child<TextInput>(field);
    // An empty field, or text that is no int32, counts as 0. That dims the button and makes Move
    // return.
    return input ? ParseNumber<int32_t>(input->Value()).value_or(0) : 0;
}

void CUI_MoneyBankForm::Move(const char* field, int source, int target, int lacksText, uint8_t kind) {
    const int amount = AmountIn(field);
    // A target already at the limit and an amount of 0 or less end silently; only a short source
    // gets a text. With 500 at the source, 800 is answered with lacksText and 500 is sent.
    if (target >= gGameSysConst::C_MaxGold || amount <= 0) return;
    if (source < amount) return Tell(lacksText);
    // Kind 2 deposits and kind 1 withdraws, so a deposit of 300 goes out as 29, 2 and the number
    // 300.
    m_request.Send(29, kind, PacketWriter().Write<int32_t>(amount));
}
