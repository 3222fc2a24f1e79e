/*
 * Reads an NPC's name, skipping the length byte before it.
 */
#include "client/base/types/ItemRecords.h"

#include "client/base/types/GTransWordsFunc.h"

std::string rActivityExchange::Name() const {
    return GTransWordsFunc::GetString(std::span(NpcName).subspan(1), true);
}
