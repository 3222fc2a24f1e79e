/*
 * Keeps the server's number and its stated limits apart and combines them at each call, so the two
 * setters may run in either order.
 */
#include "client/base/types/gRoleConst.h"

namespace {

gRoleConst::LevelLimits g_said;
int g_server = 0;  // without the line within it

bool IsOldServer() { return g_server >= 1 && g_server <= 4; }

}  // namespace

// 203 becomes 2, while 100 itself stays 100.
void gRoleConst::SetServer(int serverId) { g_server = serverId > 100 ? serverId / 100 : serverId; }
void gRoleConst::SetLimits(const LevelLimits& said) { g_said = said; }

// A stated level of 1 counts as not said.
int gRoleConst::Max_Lv() { return g_said.MaxLv > 1 ? g_said.MaxLv : IsOldServer() ? 199 : 100; }
int gRoleConst::Max_FixLv1() { return g_said.MaxFixLv > 1 ? g_said.MaxFixLv : 190; }
int gRoleConst::Max_Exp() { return g_said.MaxExp > 0 ? g_said.MaxExp : IsOldServer() ? 656110389 : 39452974; }
int gRoleConst::Max_FixExp() { return g_said.MaxFixExp > 0 ? g_said.MaxFixExp : 1995558935; }
