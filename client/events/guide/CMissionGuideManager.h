#pragma once
// The mission guide: which entries the player is offered, and the walk that a tap on one has begun. It works
// only after something has changed.
#include "client/base/app/CBaseManage.h"
#include "client/events/guide/CGuideClickDo.h"
#include "client/events/guide/COneMissionGuideCtrl.h"

// What it waits for after the login. The tables are there before that.
enum class E_PlayerInfoGot { Base = 1, MarksSetp = 2, MarksBit = 4, Things = 8, FollowNpc = 16, Money = 32 };

enum class GuideKind { Recommended, Beginner };

class CMissionGuideManager final : public CBaseManage {
public:
    void OnCompleteRecvOne(E_PlayerInfoGot what);  // counts as a change, too
    void OnCompleteLoginInGame();                  // it waits no longer
    bool IsReady() const { return m_iPlayerReadyInfoVal == C_AllNeedInfoComplete; }
    void OnPlayerInfoChangeCheck();  // all changes of a frame end in one update
    void DoOnceCtrlObjUpdate();

    std::vector<const COneMissionGuideCtrl*> CurrGuideList(GuideKind kind) const;  // valid for this frame
    void DoUIClickFun(GuideKind kind, int flowID);
    bool IsLeadingTo(GuideKind kind, int flowID) const;
    void DoStopGuide() { m_cNowGuiding.reset(); }

    void ResetOnLogout() override;

private:
    static constexpr int C_AllNeedInfoComplete = 63;
    void OnCreate() override;
    void OnFrame() override;
    void SetReady(int bits);

    int m_iPlayerReadyInfoVal = 0;
    std::array<std::vector<COneMissionGuideCtrl>, 2> m_entries;  // by GuideKind
    std::optional<CGuideClickToMap> m_cNowGuiding;
    std::pair<GuideKind, int> m_lastClick;
};
