#pragma once
// The card-pair game: of eight cards the player turns two pairs, and the server tells each face.
#include <array>

#include "client/activities/games/PaidGameForm.h"

class PacketReader;
class Tween;

class CUI_PokeGame final : public PaidGameForm {
public:
    CUI_PokeGame();
    void RevStartDo();
    void RevCard(PacketReader& in);
    void RevAllCards(PacketReader& in);
    void RevSubPoint(PacketReader& in);
    void RevChangeItem(PacketReader& in);  // what is left to somebody who gave up
    void CloseByServer() override { Dismiss(); }
    void ForgetAccount() override { m_gaveUp = false; }

private:
    static constexpr size_t kCards = 8;
    struct Card {
        Ref<SceneObject> object;
        Ref<Tween> turning;
        Ref<Sprite> face;
        bool isOpen = false;
        void Turn(bool open);
        void SetFace(int number);
    };

    std::string MyObjName() const override { return "Form_PokeGame"; }
    void LinkGame() override;
    void OnAppearDo() override;
    void Reset() override;
    void Step() override;
    void SendFarewell() override;
    void DoCloseReadme();
    void AskToLeave();
    void GoBack();

    void Pay();
    std::string PriceInPoints(int64_t price) const override;
    std::string PriceInTokens() const override;
    int NoRoomToChoose() const override;
    int NoRoomToPay(PayWay way) const override;
    void BeforeChoice() override;
    void OnPaid() override;
    bool IsPaid() const { return m_runs || m_request.Waiting(); }  // also while the start is on its way
    bool AwaitsPlayer() const override { return !IsPaid(); }

    void OnClickCard(size_t index);
    void TurnCard(bool open);  // all of them
    void Shuffle();
    void CheckCard(uint8_t first, uint8_t second);
    void AfterPair();
    void TakeTaps() { m_holdsTaps = false; }

    std::array<Card, kCards> m_cards;
    Ref<Sprite> m_verdict;  // right or wrong
    bool m_runs = false, m_gaveUp = false, m_isPair = false;
    bool m_holdsTaps = false;   // while a pair is looked at, and while the cards are shuffled after it
    bool m_isFromShop = false;  // which hides meanwhile
    int m_turned = 0;           // how many are turned, as the server counts
    uint8_t m_firstFace = 0;    // of the pair that is being turned
};
