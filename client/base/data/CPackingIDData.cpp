/*
 * Each line gives one item number, from 1 up; a repeat is logged and changes nothing.
 */
#include "client/base/data/CPackingIDData.h"

#include "engine/core/Log.h"

void CPackingIDData::ReadLine(std::string_view line) {
    const auto item = Needed<uint16_t>({line}, 0, 1);
    if (!m_items.insert(item).second) Log::Warning(DataFileName(), "Packing ID 重複:{}", item);
}
