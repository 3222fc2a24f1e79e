#pragma once
// The route board: a lamp runs round 20 prizes, six of them good ones, and stops on the one that is won.
// After paying, the player may have another board dealt or double the stake before he starts.
#include <vector>

#include "client/activities/games/RouteLamp.h"
#include "client/activities/games/SeriesGameForm.h"

class COneFireWorks;
class PacketReader;

class CUI_RouteHappyForm final : public SeriesGameForm {
public:
    CUI_RouteHappyForm();
    void RevSerPrizeData(PacketReader& in);  // the board
    void RevSetDoubleResult(PacketReader& in);
    void RevRefusal();
    void RevChangeItem(PacketReader& in);  // where the lamp stops
    void ForgetAccount() override;

private:
    static constexpr size_t C_MaxPrizeNum = 6;
    struct rPrizeInfo {
        uint16_t wItemID = 0;
        uint8_t byQuant = 0;
    };
    struct GoodPrize {
        int cell = 0;  // 0 when the board has no such prize
        Ref<CTCY_EquipImage> image;
        Ref<Label> name;
        Ref<SceneObject> frame;  // over its cell
    };

    std::string MyObjName() const override { return "Form_RouteHappy"; }
    void LinkGame() override;
    void OnAppearDo() override;
    void Reset() override;
    uint16_t GetPrizeID(int cell) const;
    void ShowBoard();
    void PutOnCell(Ref<SceneObject> frame, int cell) const;

    std::string PriceInPoints(int64_t price) const override;
    std::string PriceInTokens() const override;
    int NoRoomToChoose() const override;
    int NoRoomToPay(PayWay) const override;
    void OnPaid() override;
    void SendTerms(uint8_t request, uint8_t value);
    bool PayFirst();
    bool PreCheck() const;
    void DoStart();
    void DoTGFresh();
    void DoTGDouble();
    void DoConfirmDouble();
    void DoLock();
    void ShowLock();

    bool IsRunning() const override { return m_won.has_value(); }
    bool IsBusy() const override { return m_terms.Waiting() || SeriesGameForm::IsBusy(); }
    void Step() override;
    void DoSkip() { m_lamp.Skip(); }
    void ShowPendingPrize() override;
    bool EndRun();  // whether the series goes on
    void SetFireworks();

    std::array<rPrizeInfo, RouteLamp::kCells> PrizeInfos;
    std::array<GoodPrize, C_MaxPrizeNum> m_good;
    bool m_hasBoard = false;
    PendingRequest m_terms{{57, 12}, {71, 21}};  // for another board or stake, which has to be seen first
    RouteLamp m_lamp;
    std::optional<rPrizeInfo> m_won;  // while the lamp runs to it
    bool m_bIsHintGoodPrize = false;
    bool m_bIsDoubleItem = false, m_doubleConfirmed = false, isLock = false;

    std::array<Ref<CTCY_EquipImage>, RouteLamp::kCells> ItemImages;
    Ref<SceneObject> RedFramePic, m_DoublePic, m_dusk;
    std::vector<Ref<COneFireWorks>> m_PlayFireworksList;
};
