#pragma once
// The claw machine: the player steers the claw and lets it down. What it gets hold of is worked out here and
// sent with the way of paying; the server answers with the prize.
#include "client/activities/games/CDollManager.h"
#include "client/activities/games/FrameTimer.h"
#include "client/activities/games/PaidGameForm.h"

class PacketReader;

class CUI_CatchDollsForm final : public PaidGameForm {
public:
    CUI_CatchDollsForm();
    void RevRefusal();
    void RevChangeItem(PacketReader& in);
    void CloseByServer() override;  // once the claw rests

private:
    enum class E_MoveDirection { None, Left, Right, Down, Catch, Up, Return, Over };
    struct Prize {
        int item = 0, quantity = 0;
        bool caught = false;
    };

    std::string MyObjName() const override { return "Form_Catch"; }
    void LinkGame() override;
    void OnAppearDo() override;
    void Reset() override;
    void DoDisappear();

    void DoPlay();
    std::string PriceInPoints(int64_t price) const override;
    std::string PriceInTokens() const override;
    int NoRoomToAsk() const override { return 0; }
    int NoRoomToChoose() const override;
    int NoRoomToPay(PayWay) const override;
    void OnPaid() override { IsCheckOne = true; }
    bool AwaitsPlayer() const override { return IsCheckOne && m_state == E_MoveDirection::None; }
    void ShowPendingPrize() override;

    void StartMove(E_MoveDirection move);
    void DoCancelMove();
    void Step() override;
    void MoveSideways(float by);
    void NextPicture();
    void SetCatchPic(const char* series, int number);
    Vec2 ClawSize() const;
    void SendCatchResult();
    void Rise();
    void ReachChute();
    bool HoldsFirmly() const { return m_hold && m_hold->look != 0; }

    E_MoveDirection m_state = E_MoveDirection::None;
    float m_clawX = 0;
    int m_iPicIndex = 0;
    FrameTimer m_nextPicture;
    bool IsCheckOne = false;  // a grab is confirmed and not yet used
    bool m_closesAtRest = false;
    std::optional<CDollManager::Hold> m_hold;
    std::optional<Prize> m_prize;  // until it is shown

    Ref<Sprite> m_claw;
    Ref<CDollManager> m_DollManager;
};
