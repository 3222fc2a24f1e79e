/*
 * Runs the card-pair game, in which the server decides every face and this form only asks, turns
 * and compares. Paying sends the request, RevStartDo begins the play, and each tap asks for one
 * card that RevCard then turns. After the second card of a pair AfterPair either frees the taps,
 * shuffles, or asks for all the cards. Those steps hang on delayed calls, so whatever starts a new
 * phase has to cancel the old ones first.
 */
#include "client/activities/games/CUI_PokeGame.h"

#include <cmath>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/shop/mall/CUI_Shop.h"
#include "engine/core/Random.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/Tween.h"

using namespace g_Func;
using gString::STR;

namespace {

enum Request : uint8_t { kLeave = 2, kTurn, kShowAll };

constexpr int kTurns = 4, kPrizes = 2;             // of a play
constexpr double kPairTime = 3, kShuffleTime = 1;  // seconds
constexpr int kRules = 1500093, kRulesPrice = 1500094, kInPoints = 1500092, kInTokens = 1500005,
              kNeedsTwoCells = 1500004, kGiveUpPoints = 1500002, kGiveUpTokens = 1500003,
              kGameIsOver = 1200017, kConsolation = 1200001;

void Send(Request request) { Manager<CConnect>()->SedMessage(57, 9, PacketWriter().Write<uint8_t>(request)); }

// Off the screen, or in line with the first cell.
float Thrown(float from) {
    // With 1000 and -1 drawn the card lands at -1000, and a factor of 0 puts it at 0. A coordinate
    // already 800 or more out is kept.
    constexpr int kFar = 800;
    return std::abs(from) < kFar ? static_cast<float>(RandomInt(kFar, 2 * kFar - 1) * RandomInt(-2, 1))
                                 : from;
}

}  // namespace

CUI_PokeGame::CUI_PokeGame() : PaidGameForm(gGameSysConst::Sport_Poke, true) {}

void CUI_PokeGame::LinkGame() {
    OnClick("BackGround/Btn_close_s", &CUI_PokeGame::AskToLeave);
    OnClick("Readme/Btn_close_s", &CUI_PokeGame::DoCloseReadme);
    m_verdict = Child<Sprite>("Icon_Currect");
    for (size_t i = 0; i < kCards; ++i) {
        const std::string path = "Grid/" + std::to_string(i + 1);
        m_cards[i] = {Child(path), Child<TweenRotation>(path), Child<Sprite>(path + "/Front")};
        OnClick(path, &CUI_PokeGame::OnClickCard, i);
    }
}

void CUI_PokeGame::OnAppearDo() {
    // Has to be asked before the next line hides the shop; GoBack uses it to decide whether to
    // reopen it.
    m_isFromShop = Form<CUI_Shop>()->Visible();
    Form<CUI_Shop>()->Disappear();
    SetGOActive(Child("Readme"), true);
    SetGOActive(m_verdict, false);
    SetLabelShow(Child<Label>("Readme/Label1"), STR(kRules));
    SetLabelShow(Child<Label>("Readme/Label2"), STR(kRulesPrice, PriceOfOne(PayWay::Points)));
}

void CUI_PokeGame::Reset() {
    // A delayed call left from the last play would otherwise turn or shuffle the cards of the
    // next. m_gaveUp is left alone, since RevChangeItem needs it after the player has gone.
    CancelAllDelayed();
    TurnCard(false);
    SetGOActive(m_verdict, false);
    m_runs = m_holdsTaps = false;
    m_turned = m_firstFace = 0;
}

// --- Leaving

void CUI_PokeGame::GoBack() {
    Disappear();
    if (!m_isFromShop) return;
    Form<CUI_Shop>()->ExchangeToShop = CUI_Shop::GameRoom;
    Form<CUI_Shop>()->Appear();
}

void CUI_PokeGame::AskToLeave() {
    if (!IsPaid()) return GoBack();
    // With all four cards turned and the play still running, the outcome is about to come, so
    // leaving is ignored.
    if (m_turned >= kTurns) return;
    Ask(STR(m_way == PayWay::Points ? kGiveUpPoints : kGiveUpTokens), ThisVisit(), Callback::Do(this, [this] {
            // Something is left only to a player who has turned at least one full pair; after a
            // single card RevChangeItem will ignore the packet.
            m_gaveUp = m_turned >= 2;
            GoBack();
        }));
}

void CUI_PokeGame::SendFarewell() { Send(kLeave); }

void CUI_PokeGame::RevChangeItem(PacketReader& in) {
    constexpr uint8_t kGaveUp = 4;
    // Another kind of packet leaves m_gaveUp as it is; a matching one uses it up, so a repeat
    // shows nothing.
    if (in.Read<uint8_t>() != kGaveUp || !std::exchange(m_gaveUp, false)) return;
    ShowPrize(STR(kGameIsOver) + STR(kConsolation) + QuotedName(in.Read<int32_t>()));
    Disappear();
}

// --- Paying

void CUI_PokeGame::DoCloseReadme() {
    SetGOActive(Child("Readme"), false);
    if (!m_runs) Pay();
}

void CUI_PokeGame::Pay() {
    if (m_request.Waiting()) return;
    // The cards of the last play may still lie open.
    TurnCard(false);
    HandleConsume();
}

std::string CUI_PokeGame::PriceInPoints(int64_t price) const { return STR(kInPoints, price); }

std::string CUI_PokeGame::PriceInTokens() const { return STR(kInTokens); }

int CUI_PokeGame::NoRoomToChoose() const { return LacksRoom(kPrizes) ? kNeedsTwoCells : 0; }

int CUI_PokeGame::NoRoomToPay(PayWay way) const {
    // Two prizes of 2 cells each need 4 free cells when paid in points; otherwise the 2 cells of
    // NoRoomToChoose are enough.
    const bool doubled = way == PayWay::Points && CellsPerPrize() > 1;
    return doubled && LacksRoom(kPrizes * CellsPerPrize()) ? kNoRoom : NoRoomToChoose();
}

void CUI_PokeGame::BeforeChoice() { Form<TSe_TalkMsgFormPlus>()->SetTalkingHuman(QZ::InGamePlayer(), true); }

void CUI_PokeGame::OnPaid() { RequestPlay(PacketWriter().Write<uint8_t>(m_way)); }

void CUI_PokeGame::RevSubPoint(PacketReader& in) {
    constexpr uint8_t kRefused = 2;
    if (in.Read<uint8_t>() != kRefused) return;
    m_request.End();
    m_runs = false;
    Tell(Texts::kTooFewPoints);
}

// --- The cards

void CUI_PokeGame::Card::Turn(bool open) {
    isOpen = open;
    if (turning) open ? turning->PlayForward() : turning->PlayBackward();
}

void CUI_PokeGame::Card::SetFace(int number) {
    SetspriteNameAndNoSnap(face, "PokeCard_" + std::to_string(number));
}

void CUI_PokeGame::TurnCard(bool open) {
    for (Card& card : m_cards) card.Turn(open);
}

// A face shows once its card has turned half-way.
void CUI_PokeGame::Step() {
    for (const Card& card : m_cards) {
        if (!card.object || !card.face) continue;
        // The sign and full turns drop out: -450 degrees becomes 90, which shows the face, while 0
        // or 360 hides it.
        const float angle = std::fmod(std::abs(card.object->Rotation().y), 360.f);
        card.face->SetEnabled(angle >= 90 && angle <= 270);
    }
}

// The cards are thrown far off, and the grid slides them back.
void CUI_PokeGame::Shuffle() {
    for (const Card& card : m_cards)
        if (card.object)
            card.object->SetPosition(
                {Thrown(card.object->Position().x), Thrown(card.object->Position().y), 0});
    if (const auto grid = Child<Grid>("Grid")) grid->Layout();
    Delay(kShuffleTime, &CUI_PokeGame::TakeTaps);
}

// --- A play

void CUI_PokeGame::RevStartDo() {
    if (!Visible()) return;
    m_request.End();
    // Reset clears m_runs and cancels delayed calls, so it has to come before the flag is set and
    // Shuffle is called.
    Reset();
    m_runs = true;
    m_gaveUp = false;
    Shuffle();
}

void CUI_PokeGame::OnClickCard(size_t index) {
    // Between plays a tap on any card is a wish to pay.
    if (!m_runs) return Pay();
    if (m_holdsTaps || m_cards[index].isOpen || m_turned >= kTurns) return;
    // Nothing is turned yet; RevCard does that with the face. Places count from 1 there, so the
    // first card is sent as 1.
    m_request.Send(57, 9, PacketWriter().Write<uint8_t>(kTurn, index + 1));
}

void CUI_PokeGame::RevCard(PacketReader& in) {
    m_request.End();
    const auto place = in.Read<uint8_t>(), face = in.Read<uint8_t>(), turn = in.Read<uint8_t>();
    if (place < 1 || place > kCards || turn < 1 || turn > kTurns)
        return Log::Warning("games", "there is no card {} in turn {}", place, turn);
    if (!m_runs) return;
    m_cards[place - 1u].SetFace(face);
    m_cards[place - 1u].Turn(true);
    m_turned = turn;
    // Turns 1 and 3 open a pair and only store the face; turns 2 and 4 complete it.
    if (turn % 2 == 1) {
        m_firstFace = face;
        return;
    }
    CheckCard(std::exchange(m_firstFace, 0), face);
    m_holdsTaps = true;
    // A pair turned within a second of the shuffle would otherwise have its hold on taps lifted by
    // the TakeTaps still pending.
    CancelAllDelayed();
    Delay(kPairTime, &CUI_PokeGame::AfterPair);
}

void CUI_PokeGame::CheckCard(uint8_t first, uint8_t second) {
    // Without a stored first face there is no pair and no verdict, yet AfterPair still follows.
    m_isPair = first != 0 && first == second;
    if (first == 0) return;
    QZ::PlaySEB(m_isPair ? "Wav1610" : "Wav1609");
    if (!m_verdict) return;
    SetspriteName(m_verdict, m_isPair ? "Icon_Currect_1" : "Icon_Miss_1");
    SetGOActive(m_verdict, true);
    if (const auto fading = m_verdict->Get<TweenAlpha>()) fading->Restart();
}

// After a miss the taps are free at once, 3 seconds after the second card. After a first pair come
// 1 second for turning back and 1 for the shuffle, so 5 in all.
void CUI_PokeGame::AfterPair() {
    SetGOActive(m_verdict, false);
    if (m_turned == kTurns) {
        m_runs = false;
        return Send(kShowAll);
    }
    TurnCard(false);
    if (m_isPair)
        Delay(kShuffleTime, &CUI_PokeGame::Shuffle);
    else
        TakeTaps();
}

void CUI_PokeGame::RevAllCards(PacketReader& in) {
    // Only a finished play opens the cards and ends. With fewer turned, the packet just changes
    // the faces.
    if (m_turned == kTurns) {
        CancelAllDelayed();  // it may have come unasked, while the last pair still shows
        SetGOActive(m_verdict, false);
        TurnCard(true);
        m_turned = 0;
        m_runs = false;
    }
    for (Card& card : m_cards) card.SetFace(in.Read<uint8_t>());
}
