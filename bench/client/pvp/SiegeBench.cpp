// The forms of the siege and the world boss.
#include "bench/client/pvp/ShownForm.h"
#include "client/pvp/boss/CUI_WorldBossForm.h"
#include "client/pvp/siege/CUI_OrgOccupiedBattleForm.h"

BENCHMARK(ContestFormOpens<CUI_OrgOccupiedBattleForm>)->Iterations(100)->Unit(benchmark::kMillisecond);
BENCHMARK(ContestFormOpens<CUI_WorldBossForm>)->Iterations(100)->Unit(benchmark::kMillisecond);
