#include "client/base/data/CItemAniData.h"

#include "engine/core/Log.h"

void CItemAniData::ReadLine(std::string_view line) {
    // The first line may end in a character too many.
    if (m_items.empty() && !ParseNumber<uint16_t>(line)) line.remove_suffix(1);
    const auto item = Needed<uint16_t>({line}, 0);
    if (!m_items.insert(item).second) Log::Warning(DataFileName(), "ItemAni ID 重複:{}", item);
}
