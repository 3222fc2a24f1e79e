/*
 * Carries a paid game through opening, paying and closing, and leaves the play itself to the
 * derived form. Paying runs from HandleConsume, through a choice of ways where one is needed, to
 * AskToPay and ConfirmPay, which ends in OnPaid. Choice and question are bound to the current
 * visit by ThisVisit, so a late answer can't act on a closed or reopened form. Leave is the common
 * way out and does its work once per opening, guarded by m_isOpen.
 */
#include "client/activities/games/PaidGameForm.h"

#include <fmt/format.h>

#include "client/activities/games/CSportManage.h"
#include "client/base/app/CAudioManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/Session.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/map/CMap.h"
#include "client/shop/CShoppingManager.h"
#include "engine/text/Label.h"

using gString::STR;

namespace {

constexpr const char* kGameMusic = "BGM0019";
// kWayLines is indexed by PayWay; its first entry belongs to None, which is not offered.
constexpr int kHowToPay = 1200136, kWayLines[] = {0, 1400805, 1400806, 1400807}, kYourPoints = 1400811,
              kYouHave = 1200142, kAfterOwned = 1200141, kAfterPrice = 1200140;

// Whatever isn't Tickets counts as coins here, so callers have to deal with Points first.
int TokenOf(PayWay way) {
    return way == PayWay::Tickets ? gSpecialItem::SpItem_GameTicket : gSpecialItem::SpItem_GameCoin;
}

int64_t Owned(PayWay way) {
    if (way == PayWay::Points) return Manager<CShoppingManager>()->SavePoint();
    return CThingManage::GetAllQuant(TokenOf(way), true);
}

std::string Marked(int64_t number) { return fmt::format("[C8402C]{}[-]", number); }

}  // namespace

// --- Opening and leaving

void PaidGameForm::OnCreateDo() {
    m_pointsLabel = Child<Label>("Label_Players");
    m_costLabel = Child<Label>("Label_Cost");
    m_readySign = Child("Ready");
    m_shownSums = {};
    LinkGame();
}

void PaidGameForm::SetVisible(bool visible) {
    if (!visible) {
        Leave(true);
    } else if (!std::exchange(m_isOpen, true)) {
        CMap::StayHere();  // a door would end the game
        // This doesn't wait for the template: what the server says while that is on its way has to last.
        m_session = Session::Number();
        // A payment from an earlier visit doesn't count for this one.
        m_way = PayWay::None;
        Reset();
        if (m_kind != gGameSysConst::Sport_Poke) m_turn = EventTurn::Take();  // the cards hold up no event
    }
    CBaseForm::SetVisible(visible);
}

void PaidGameForm::Dismiss() {
    if (!m_isOpen) return;
    // This comes before the hiding: a later Leave(true) from SetVisible finds m_isOpen false and
    // sends nothing.
    Leave(false);
    Disappear();
}

void PaidGameForm::Leave(bool tellServer) {
    if (!std::exchange(m_isOpen, false)) return;
    // From here on the subjects that ThisVisit gave out are false, and they stay so when the form
    // opens again.
    ++m_visit;
    m_request.End();
    Form<TSe_TalkMsgFormPlus>()->Withdraw(std::exchange(m_choice, 0));
    Form<CUI_PopInfo>()->PopInfoClose();
    // In another session the prize, the farewell, the event turn and the music of the old one are
    // left alone; only the form's own state is cleared.
    if (m_session == Session::Number()) {
        ShowPendingPrize();
        if (tellServer) {
            SendFarewell();
            CSportManage::SedCloseSport();
        }
        m_turn.End();
        RestoreBGM();
    }
    m_BeforeGameBGM.reset();
    // Cleared only while it still names this game, so that another one opened since then keeps its
    // entry.
    if (auto& open = Manager<CSportManage>()->Sport_Kind; open == m_kind) open = 0;
    // This follows ShowPendingPrize, since it may clear what that prize is told from.
    Reset();
}

Subject PaidGameForm::ThisVisit() {
    return [form = Ref<PaidGameForm>(this), visit = m_visit] { return form && form->m_visit == visit; };
}

void PaidGameForm::OnFrame() {
    if (!m_isOpen) return;
    Step();
    // Asked after Step, so the sign shows the state this frame ends with.
    g_Func::SetGOActive(m_readySign, AwaitsPlayer());
    const int64_t points = Owned(PayWay::Points), cost = PriceOfOne(PayWay::Points);
    if (!m_shownSums.Changed(points, cost)) return;
    g_Func::SetLabelShow(m_pointsLabel, std::to_string(points));
    g_Func::SetLabelShow(m_costLabel, std::to_string(cost));
}

void PaidGameForm::PlayGameBGM() {
    const std::string& playing = Manager<CAudioManager>()->CurrentBGM();
    // A second payment in the same visit stops here; otherwise the game's own music would be saved
    // as the one to restore.
    if (playing == kGameMusic) return;
    m_BeforeGameBGM = playing;
    QZ::PlayBGM(kGameMusic);
}

void PaidGameForm::RestoreBGM() {
    if (!m_BeforeGameBGM) return;
    // The old one still plays while ours is on its way.
    // Any other belongs to what came since, such as a fight.
    const std::string& playing = Manager<CAudioManager>()->CurrentBGM();
    if (playing != kGameMusic && playing != *m_BeforeGameBGM) return;
    // An empty name was saved when nothing was playing, so silence is what gets restored.
    if (m_BeforeGameBGM->empty())
        QZ::StopBGM();
    else
        QZ::PlayBGM(*m_BeforeGameBGM);
}

// --- Paying

int64_t PaidGameForm::PriceOfOne(PayWay way) const {
    const auto games = Manager<CSportManage>();
    return way == PayWay::Points ? games->GetCosts(m_kind) : games->GetTokens(m_kind);
}

int PaidGameForm::TooPoor(PayWay way, int plays) const {
    // The price covers all plays of one payment: at 30 each, 10 plays need 300, and owning exactly
    // 300 is enough.
    if (Owned(way) >= PriceOfOne(way) * plays) return 0;
    return way == PayWay::Points ? Texts::kTooFewPoints : kTooFewTokens;
}

bool PaidGameForm::LacksRoom(int cells) { return CThingManage::GetEmptyGridCount() < cells; }

int PaidGameForm::CellsPerPrize() {
    const auto me = QZ::InGamePlayer();
    return me && me->isItemDouble ? 2 : 1;
}

void PaidGameForm::HandleConsume() {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    // A second call while the choice or the question is open does nothing, so they don't pile up.
    if (box->Waits(m_choice) || m_question.Open()) return;
    std::vector<PayWay> ways;
    std::vector<std::string> lines;
    for (const PayWay way : {PayWay::Points, PayWay::Tickets, PayWay::Coins}) {
        // A price of 0 means that this way isn't offered.
        if (PriceOfOne(way) == 0 || (way == PayWay::Coins && !m_takesCoins)) continue;
        ways.push_back(way);
        lines.push_back(STR(kWayLines[static_cast<int>(way)]));
    }
    if (ways.empty()) return;
    if (ways.front() == PayWay::Points) {
        const bool alone = ways.size() == 1;
        // With no tickets and no coins in hand, a game that takes coins skips the choice and asks
        // for points at once. A game that doesn't take them shows the box even for a single line.
        const bool goesOn = m_takesCoins && (alone || Owned(PayWay::Tickets) + Owned(PayWay::Coins) == 0);
        // Room is checked here when there is nothing to choose; otherwise DoSelectPayWay checks it
        // after the choice.
        if (const int refusal = alone || goesOn ? NoRoomToAsk() : 0) return Tell(refusal);
        if (goesOn) return AskToPay(PayWay::Points);
    }
    const auto chosen = Action<int>::Do(this, [this, ways](int line) {
        if (line >= 0 && line < std::ssize(ways)) DoSelectPayWay(ways[static_cast<size_t>(line)]);
    });
    BeforeChoice();
    m_choice = box->showMsg(While(ThisVisit(), chosen), Callback::Do(this, [] {}), STR(kHowToPay), lines);
}

void PaidGameForm::DoSelectPayWay(PayWay way) {
    const int refusal = NoRoomToChoose();
    refusal ? Tell(refusal) : AskToPay(way);
}

void PaidGameForm::AskToPay(PayWay way) {
    const int64_t price = PriceOfOne(way) * Plays();
    const std::string text =
        way == PayWay::Points ? STR(kYourPoints, Owned(way)) + "\n" + PriceInPoints(price)
                              : STR(kYouHave, NameOf(TokenOf(way))) + Marked(Owned(way)) + STR(kAfterOwned) +
                                    "\n" + PriceInTokens() + Marked(price) + STR(kAfterPrice);
    // The answer counts only for the price shown. If 10 plays at 30 were asked as 300 and the
    // plays become 20, the total of 600 no longer matches.
    const Subject samePrice = [this, way, price] { return PriceOfOne(way) * Plays() == price; };
    m_question = Ask(text, Both(ThisVisit(), samePrice), Callback::To(this, &PaidGameForm::ConfirmPay, way));
}

void PaidGameForm::ConfirmPay(PayWay way) {
    // Points, tokens and room may have changed while the question was open, so they are checked at
    // the answer. Lack of means is told before lack of room.
    for (const int refusal : {TooPoor(way, Plays()), NoRoomToPay(way)})
        if (refusal) return Tell(refusal);
    // Set before OnPaid, so that the game can already read there how it was paid.
    m_way = way;
    PlayGameBGM();
    OnPaid();
}

// --- Prizes

void PaidGameForm::ShowPrize(const std::string& text, const char* sound) {
    Tell(text);
    QZ::PlaySEB(sound);
}

std::string PaidGameForm::NameOf(int item) { return DataMgrs::ItemData->GetName(item); }

std::string PaidGameForm::QuotedName(int item) {
    return STR(Texts::kOpenQuote) + NameOf(item) + STR(Texts::kCloseQuote);
}

Ref<CTCY_EquipImage> PaidGameForm::LinkPrizeCell(std::string_view path, E_PopInfoShowkind kind,
                                                 bool onRight) {
    const auto cell = CTCY_EquipImage::HandleCreate(Child(path));
    if (!cell) return nullptr;
    cell->canDrag = false;
    cell->ShowInfoOnTap(kind, onRight);
    return cell;
}
