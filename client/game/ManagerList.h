#pragma once
// Makes and ends the managers, which the .cpp lists in their order.
namespace ManagerList {

void CreateAll();   // one that can't be made is logged and left out
void DestroyAll();  // the newest first

}  // namespace ManagerList
