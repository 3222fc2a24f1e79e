#pragma once
// The guild chest: the members' wins of one week fill it level
// by level, and whoever has won once gets a reward.
#include <cstdint>
#include <map>
#include <set>
#include <vector>

class PacketReader;

class OrganBox {
public:
    static constexpr int kLastDayToCollect = 5, kLastDay = 7;

    int32_t OrganBoxWinNum = 0;  // of the whole guild
    uint8_t CurrentDay = 0, CurrentHour = 0;
    uint8_t GetBoxTimes = 0;  // how often the player has taken the reward

    int MaxBoxLv() const { return static_cast<int>(BoxLvInfo.size()); }
    int WinsFor(int level) const;  // since the week began; 0 for level 0, and the top one's above that
    int GetOrganChestLV() const;
    int GetOrganChestProgress() const;              // wins within the level that is being filled
    int GetMaxOrganChestProgress(int level) const;  // and how many that level takes
    bool IsCollecting() const { return CurrentDay <= kLastDayToCollect && GetOrganChestLV() < MaxBoxLv(); }

    bool HasEntry(int iPID) const { return MemberOrganBoxWinNum.contains(iPID); }
    int GetOrganBoxMemberWin(int iPID) const;
    bool IsNewMemberInOrganBox(int iPID) const { return NewMemeber.contains(iPID); }  // joined this week
    bool WaitsFor(int iPID) const;  // his first win, or that he takes the reward

    void Enter(int iPID, bool isNew);  // without wins
    void Remove(int iPID);
    void ForgetGuild();  // the levels and the calendar stay

    void RevOneOrganBoxWinNum(PacketReader& in);
    void RevAllOrganBoxWinNum(PacketReader& in);
    void RevGetOrganBoxTime(PacketReader& in);
    void RevResetOrganBoxInfo(PacketReader& in);
    void RevOrganBoxEnd(PacketReader& in);  // the day and the hour

private:
    std::vector<int> BoxLvInfo;  // the wins for level 1, 2 …
    std::map<int, int> MemberOrganBoxWinNum;
    std::set<int> NewMemeber;
};
