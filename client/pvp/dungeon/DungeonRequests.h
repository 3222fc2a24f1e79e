#pragma once
// What the player may ask about a dungeon, from the hub or the main screen. Each says why not, or asks back.
#include <cstdint>
#include <string>

namespace DungeonRequests {

bool MayBeginToCreate();
bool DoCreatedun(uint16_t dmId, const std::string& message);  // false when it is refused
void DoOpenDunjoininfoForm(uint16_t scene);
void DoAddDun();  // joins the one that he looks at

void AskForMembers();
void DoStartdun();
void DoEnterDup();
void DoLeavedun();
bool MayExpel(int32_t member);
void DoExpulsion(int32_t member);
void DoGetReward();

}  // namespace DungeonRequests
