#pragma once
// What the forms of all paid mini-games share: asking how to pay, the music, telling a prize, and leaving.
// However such a form is hidden, it shows the prize that is still due, tells the server, restores the music
// and frees the map, once.
#include <string>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Watch.h"
#include "client/events/EventTurn.h"

class CTCY_EquipImage;
class Label;
enum class E_PopInfoShowkind : uint8_t;

enum class PayWay : uint8_t { None, Points, Tickets, Coins };  // as the server numbers them

class PaidGameForm : public CBaseForm {
public:
    uint8_t Kind() const { return m_kind; }
    void SetVisible(bool visible) final;
    virtual void CloseByServer() { Disappear(); }
    void Dismiss();                  // hides it without a word to the server
    virtual void ForgetAccount() {}  // what is kept from one opening to the next
    void OnFrame() final;

protected:
    static constexpr int kTooFewTokens = 1200138, kNoRoom = 1200008, kPieces = 40050;
    static constexpr const char* kPrizeSound = "wav0152";

    // A game that takes coins also goes straight to the points when the player has no other choice.
    PaidGameForm(uint8_t kind, bool takesCoins) : m_kind(kind), m_takesCoins(takesCoins) {}

    // --- The game's own
    virtual void LinkGame() = 0;  // the template is there
    virtual void Reset() = 0;     // when it opens and when it has closed; there may be no template
    virtual void Step() = 0;      // each frame while it is open
    virtual void ShowPendingPrize() {}
    virtual void SendFarewell() {}                       // before the notice that all games send
    virtual bool AwaitsPlayer() const { return false; }  // the next move is his: "Ready" shows

    // --- Paying: the choice of a way, the question, the checks, and then OnPaid
    void HandleConsume();
    virtual void OnPaid() = 0;
    virtual int Plays() const { return 1; }  // for one payment
    // The second line of the question. For tokens it ends before the number.
    virtual std::string PriceInPoints(int64_t price) const = 0;
    virtual std::string PriceInTokens() const = 0;
    // The text that refuses for lack of room in the bag, or 0:
    // when there is no choice, after it, after the question.
    virtual int NoRoomToAsk() const { return NoRoomToChoose(); }
    virtual int NoRoomToChoose() const { return 0; }
    virtual int NoRoomToPay(PayWay) const { return 0; }
    virtual void BeforeChoice() {}
    // The server takes the price with this, so it isn't asked again while it is silent.
    void RequestPlay(const PacketText& fields) {
        m_request.Send(71, m_kind, fields, PendingRequest::kLongPatience);
    }

    int64_t PriceOfOne(PayWay way) const;
    int TooPoor(PayWay way, int plays) const;  // the text that says so, or 0
    static bool LacksRoom(int cells);
    static int CellsPerPrize();
    Subject ThisVisit();  // until the form closes

    // --- Prizes
    static void ShowPrize(const std::string& text, const char* sound = kPrizeSound);
    static std::string NameOf(int item);
    static std::string QuotedName(int item);
    // Makes a part a cell that tells about its item when it is tapped.
    Ref<CTCY_EquipImage> LinkPrizeCell(std::string_view path, E_PopInfoShowkind kind, bool onRight);

    PayWay m_way = PayWay::None;  // of the last payment
    PendingRequest m_request{};   // the game ends it, since only it can tell its answers apart

private:
    void OnCreateDo() final;
    void Leave(bool tellServer);
    void DoSelectPayWay(PayWay way);
    void AskToPay(PayWay way);
    void ConfirmPay(PayWay way);
    void PlayGameBGM();
    void RestoreBGM();

    const uint8_t m_kind;
    const bool m_takesCoins;
    bool m_isOpen = false;
    unsigned m_visit = 0, m_session = 0;
    EventTurn m_turn;
    int m_choice = 0;  // its number in the dialogue box
    Question m_question;
    std::optional<std::string> m_BeforeGameBGM;  // while the game's music plays

    Ref<Label> m_pointsLabel, m_costLabel;
    Ref<SceneObject> m_readySign;
    Watch<int64_t, int64_t> m_shownSums;
};
