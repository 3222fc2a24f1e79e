/*
 * Holds the chest's counts as the server sends them and works out levels and progress from them on
 * demand, so no derived value can go stale. The thresholds come with RevAllOrganBoxWinNum; until
 * then there are no levels and the level queries give 0. The packets are read strictly in
 * sequence, and RevOrganBoxEnd takes the day and hour at its place in them.
 */
#include "client/social/guild/OrganBox.h"

#include <algorithm>
#include <array>

#include "client/base/net/PacketReader.h"

int OrganBox::WinsFor(int level) const {
    level = std::min(level, MaxBoxLv());
    return level < 1 ? 0 : BoxLvInfo[level - 1];
}

// Counts thresholds until one isn't reached, so they have to rise. With 10, 30 and 60, 35 wins
// make level 2, and the progress is 5.
int OrganBox::GetOrganChestLV() const {
    int level = 0;
    while (level < MaxBoxLv() && OrganBoxWinNum >= BoxLvInfo[level]) ++level;
    return level;
}

int OrganBox::GetOrganChestProgress() const {
    const int level = GetOrganChestLV();
    return level == MaxBoxLv() ? GetMaxOrganChestProgress(level) : OrganBoxWinNum - WinsFor(level);
}

int OrganBox::GetMaxOrganChestProgress(int level) const {
    // Without this limit, level 4 of 3 would give 60 - 60 = 0 instead of the top level's 30.
    level = std::min(level, MaxBoxLv());
    return WinsFor(level) - WinsFor(level - 1);
}

int OrganBox::GetOrganBoxMemberWin(int iPID) const {
    const auto entry = MemberOrganBoxWinNum.find(iPID);
    return entry == MemberOrganBoxWinNum.end() ? 0 : entry->second;
}

bool OrganBox::WaitsFor(int iPID) const {
    if (IsNewMemberInOrganBox(iPID)) return false;
    const bool hasWon = GetOrganBoxMemberWin(iPID) > 0;
    return CurrentDay <= kLastDayToCollect ? !hasWon : hasWon && GetBoxTimes == 0;
}

void OrganBox::Enter(int iPID, bool isNew) {
    MemberOrganBoxWinNum[iPID] = 0;
    if (isNew) NewMemeber.insert(iPID);
}

void OrganBox::Remove(int iPID) {
    MemberOrganBoxWinNum.erase(iPID);
    NewMemeber.erase(iPID);
}

void OrganBox::ForgetGuild() {
    OrganBoxWinNum = 0;
    MemberOrganBoxWinNum.clear();
    NewMemeber.clear();
}

void OrganBox::RevOneOrganBoxWinNum(PacketReader& in) {
    const int id = in.Read<int32_t>();
    MemberOrganBoxWinNum[id] = in.Read<uint16_t>();
    OrganBoxWinNum = in.Read<int32_t>();
    RevOrganBoxEnd(in);
}

// Replaces the whole state, so that members who are no longer listed vanish.
void OrganBox::RevAllOrganBoxWinNum(PacketReader& in) {
    ForgetGuild();
    BoxLvInfo.clear();
    for (int left = in.Read<uint8_t>(); left > 0 && !in.AtEnd(); --left)
        BoxLvInfo.push_back(in.Read<uint16_t>());
    OrganBoxWinNum = in.Read<int32_t>();
    std::array<std::vector<int>, 3> groups;  // the chief, the deputies, the others
    for (auto& group : groups)
        for (int left = in.Read<uint8_t>(); left > 0 && !in.AtEnd(); --left) {
            group.push_back(in.Read<int32_t>());
            MemberOrganBoxWinNum[group.back()] = in.Read<uint16_t>();
        }
    RevOrganBoxEnd(in);
    // The flags name members by position only. Each is read before its position is checked, which
    // keeps the next group aligned.
    for (const auto& group : groups)
        for (size_t at = 0, count = in.Read<uint8_t>(); at < count; ++at)
            if (in.Read<bool>() && at < group.size()) NewMemeber.insert(group[at]);
}

void OrganBox::RevGetOrganBoxTime(PacketReader& in) { GetBoxTimes = in.Read<uint8_t>(); }

void OrganBox::RevResetOrganBoxInfo(PacketReader& in) {
    RevOrganBoxEnd(in);
    OrganBoxWinNum = 0;
    for (auto& [id, wins] : MemberOrganBoxWinNum) wins = 0;
}

void OrganBox::RevOrganBoxEnd(PacketReader& in) {
    CurrentDay = in.Read<uint8_t>();
    CurrentHour = in.Read<uint8_t>();
}
