/*
 * Puts the server's marriage or divorce question to the player and sends back his answer. Both
 * packet handlers go through Prepare, which stores the partner and either takes an event turn and
 * shows the form or drops the question. A no closes the form at once, while a yes leaves it open
 * with its button disabled. Closing runs through EndQuestion, which reports to the event manager
 * and gives back the turn.
 */
#include "client/social/wedding/CUI_WeddingForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/events/CEventManage.h"

using gString::STR;

constexpr uint8_t kWeddings = 45, kAnswerMarriage = 11, kAnswerDivorce = 12;
constexpr int kMarriageTitle = 2000035, kDivorceTitle = 2000036, kMarry = 2000037, kDivorce = 2000038,
              kMayDecideAlone = 1300238;

void CUI_WeddingForm::SetMarryHum(PacketReader& in) { Prepare(E_Marry_Kind::Marry, in.Read<int32_t>()); }

void CUI_WeddingForm::SetDivorceHum(PacketReader& in) {
    // The && also keeps the reading order, partner first and then the flag. Prepare returns true
    // for a dropped question too, so this notice doesn't depend on the form being shown.
    if (Prepare(E_Marry_Kind::Divorce, in.Read<int32_t>()) && in.Read<bool>()) Tell(kMayDecideAlone);
}

// A couple comes as a team, whose leader has to be talking with the officiant.
bool CUI_WeddingForm::Prepare(E_Marry_Kind kind, int partner) {
    const auto me = QZ::InGamePlayer();
    const auto record = FindPlayer(partner);
    if (!me || !record) return false;
    eMarryKind = kind;
    iID = partner;
    m_partner = PlayerLook::Of(*record);
    const bool comesAlone = kind == E_Marry_Kind::Marry && me->Team.PartnerNum == 0;
    // Only the leader is tested for a running event; a member who follows him isn't turned away
    // for having none.
    const bool hasWalkedOff = me->IsMe(me->Team.LeaderID) && !Manager<CEventManage>()->DoingEvent();
    if (comesAlone || hasWalkedOff) return EndQuestion(), true;
    m_turn = EventTurn::Take();
    Appear();
    return true;
}

void CUI_WeddingForm::OnCreateDo() {
    OnSpend("Btn_OK", &CUI_WeddingForm::Answer, true);
    OnClick("Btn_Cancel", &CUI_WeddingForm::Answer, false);
    OnClick("Btn_Close", &CUI_WeddingForm::Disappear);
}

void CUI_WeddingForm::OnAppearDo() {
    LetReadRow(FShowObj());  // whoever has only come along doesn't expect it
    const bool marries = eMarryKind == E_Marry_Kind::Marry;
    SetRowText(FShowObj(), "Lab_Title", STR(marries ? kMarriageTitle : kDivorceTitle));
    SetRowText(FShowObj(), "Btn_OK/Label", STR(marries ? kMarry : kDivorce));
    ShowRowPart(FShowObj(), "Heart", marries);
    if (const auto me = QZ::InGamePlayer()) ShowPlayerRow(Child("Player01"), PlayerLook::Of(*me));
    ShowPlayerRow(Child("Player02"), m_partner);
    // The form is reused, and a yes to an earlier question has left the button disabled.
    if (const auto ok = Child<Button>("Btn_OK")) ok->SetUsable(true);
}

void CUI_WeddingForm::Answer(bool yes) {
    if (const auto me = QZ::InGamePlayer())
        Manager<CConnect>()->SedMessage(kWeddings,
                                        eMarryKind == E_Marry_Kind::Marry ? kAnswerMarriage : kAnswerDivorce,
                                        PacketWriter().Write<int32_t>(me->ID(), iID).Write<bool>(yes));
    if (!yes) return Disappear();
    if (const auto ok = Child<Button>("Btn_OK")) ok->SetUsable(false);
}

void CUI_WeddingForm::EndQuestion() {
    const auto events = Manager<CEventManage>();
    // A question dropped before it was shown has no turn yet. If none is free, m_turn stays empty
    // and the event manager isn't told.
    if (!Visible()) m_turn = EventTurn::TakeIfFree();
    if (m_turn) events->RevAnswered();
    m_turn.End();
    // Calls the base class directly, since the override below would lead back into this method
    // while the form is still visible.
    if (Visible()) CBaseForm::Disappear();
}

void CUI_WeddingForm::Disappear() {
    if (Visible()) EndQuestion();
}
