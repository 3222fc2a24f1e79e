#pragma once
// A row of a ranking. The style "RankRow" has a place, a player with his head,
// and a score; "RankLine" is a low one with a name only. A head alone,
// as of a team that waits, is ShowPlayerRow on the style "PlayerHead".
#include <string>

#include "client/social/PlayerRow.h"

struct T_OnePkRankStr;

PlayerLook LookOf(const T_OnePkRankStr& line);

// Into "Label_RankNumber", with a medal for the first three, and "Label_Score". The own row is green.
void ShowRank(Ref<SceneObject> row, int place, std::string score, bool own);
void ShowRankRow(Ref<SceneObject> row, int place, const PlayerLook& look, std::string score, bool own);
