/*
 * Ends the records still alive, newest first, after logging how many there were.
 */
#include "client/base/types/CBaseClientObj.h"

void CBaseClientObj::FreeAll() {
    const auto records = All();
    if (!records.empty()) Log::Debug("records", "not freed Obj count = {}", records.size());
    for (auto record = records.rbegin(); record != records.rend(); ++record) Destroy(*record);
}
