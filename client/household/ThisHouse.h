#pragma once
// Short ways to ask CUtensilManage about the house in which the player is.
#include <cstdint>

namespace ThisHouse {

int OwnerId();
bool IsOwn();

// By furniture index. One that is out of range or free reads as item 0, holds nothing and stands on no floor.
uint16_t ItemOf(int furniture);
bool IsOnPlayersFloor(int furniture);
int BedCapacity(int furniture);  // 0 for what is no bed
// What a cupboard, bed or car case holds at a place from 1 to 10: the number of a row or slot, 0 for nothing.
int Content(int furniture, int place);
void SetContent(int furniture, int place, int content);
void ChangeItem(int furniture, uint16_t item);  // and its picture

}  // namespace ThisHouse
