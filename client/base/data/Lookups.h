#pragma once
// Short ways into the tables that are asked most. A number that a table lacks is a record of zeros.
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"

inline const CItemDataManager& Items() { return *DataMgrs::ItemData; }
inline const COneSkillData& SkillOf(uint16_t id) { return DataMgrs::SkillData->FindOne(id); }
