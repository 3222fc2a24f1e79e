#pragma once
// What waits behind the buttons of the main screen: red points with a number, a word, or a button that is
// there only while its activity runs. Whoever knows of something says so once; it is kept until the logout,
// and MarkedButtons shows it.
#include <array>

#include "client/base/app/CBaseManage.h"

class HintMarks final : public CBaseManage {
public:
    enum Mark {
        Social,  // the guild and the check-in together
        Guild,
        GuildChest,
        Checkin,
        Lottery,
        Announcement,
        SiegeReward,
        Shop,
        Dungeon,
        LevelUp,
        SearchingPK,
        InvitePK,
        CooperatePK,
        ActivityLoading,
        CheckinBtn,
        LotteryBtn,
        SiegeBtn,
        kMarks
    };
    struct State {
        bool active = false;
        int count = 0;
        bool operator==(const State&) const = default;
    };
    using States = std::array<State, kMarks>;
    const States& All() const { return m_states; }

    void SetRedHint(Mark mark, bool bActive, int iNum = 0) { m_states.at(mark) = {bActive, iNum}; }

    void SetOrganSocialRedHint(bool bActive, int iNum);
    void SetCheckinRedHint(bool bActive, int iNum);
    int GetSocialRedHint() const { return m_states[Guild].count + m_states[Checkin].count; }

    // The shop's mark comes with every new day for those who
    // have opened it before, with the main screen's button.
    void LoadShopHint();
    void ShopOpened();
    void ShowShopHint() { SetRedHint(Shop, true); }  // the server says that there is news

    // The dungeons have one until their list has been opened, and for tasks that lead there.
    void LoadDupRedHintStatus();
    void SaveDupRedHintStatus();
    void CheckDupAndShowRedHint(uint16_t wSceneNum);

private:
    void ResetOnLogout() override { m_states = AtFirst(); }
    static States AtFirst() {
        States states;
        states[SiegeBtn].active = true;
        return states;
    }

    States m_states = AtFirst();
};
