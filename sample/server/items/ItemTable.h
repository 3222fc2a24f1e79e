#pragma once
// The server's item table, which nearly every feature asks.
#include "client/base/data/CItemDataManager.h"
#include "sample/server/GameServer.h"
#include "sample/server/Visitor.h"

inline const CItemDataManager& Items(GameServer& server) { return server.Table<CItemDataManager>(); }
inline const CItemDataManager& Items(const Visitor& one) { return Items(one.server); }
