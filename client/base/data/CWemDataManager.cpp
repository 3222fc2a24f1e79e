/*
 * Keeps the whole file in FDataBytes and, in dicWmg, which part of it belongs to which ID. Loading
 * works from the end: the last two bytes tell how many directory entries stand before them. A
 * block is decoded when Find asks for it, into a fresh record each time.
 */
#include "client/base/data/CWemDataManager.h"

#include "client/base/data/OneWMG.h"
#include "client/base/data/TableFormat.h"
#include "engine/core/Log.h"

std::optional<ROneWemData> CWemDataManager::Find(const std::string& element) const {
    const auto found = dicWmg.find(element);
    if (found == dicWmg.end()) return std::nullopt;
    // The last byte came later: a shorter block lacks it.
    std::vector<uint8_t> block(found->second.begin(), found->second.end());
    // The missing byte is filled with 0, and Read always gets a full width.
    block.resize(ROneWemData::Layout().Width());
    ROneWemData data{};
    // This resource throws on every allocation, so the layout must get by without memory for
    // texts.
    ROneWemData::Layout().Read(block.data(), &data, {}, *std::pmr::null_memory_resource());
    data.indexY *= 20;  // stored in rows of blocks
    const std::string number = data.ElmName().substr(0, 5);
    for (const char* ground : {"11011", "11012", "11013", "11014", "11015", "11031"}) {
        if (number != ground) continue;
        data.Alpha = 255;
        data.Level = 3;
    }
    return data;
}

bool CWemDataManager::LoadDataFromBytes(Bytes file) {
    dicWmg.clear();
    FDataBytes = std::move(file);
    const std::span<const uint8_t> bytes = FDataBytes;
    const size_t width = OneWMG::Layout().Width();

    // The directory stands at the end, behind it the number of its entries.
    uint16_t total = 0;
    // For a file of one byte this gives 0 instead of wrapping below it.
    size_t position = bytes.size() - std::min<size_t>(bytes.size(), sizeof(total));
    gDataFunc::ReadData(bytes, position, total);
    // Three entries need 3 * width + 2 bytes. Without this test the pointer below could start
    // before the file.
    if (total == 0 || total * width + sizeof(total) > bytes.size()) {
        Log::Error(DataFileName(), "Load WemData Failed: Total={}, {} bytes", total, bytes.size());
        return false;
    }
    const uint8_t* from = bytes.data() + bytes.size() - sizeof(total) - total * width;
    for (int i = 0; i < total; ++i, from += width) {
        std::pmr::monotonic_buffer_resource texts;
        OneWMG entry{};
        OneWMG::Layout().Read(from, &entry, {}, texts);
        const std::string id = entry.ID();
        if (id.empty()) {
            Log::Error(DataFileName(), "Load OneWMG Failed! entry {}", i);
            return false;
        }
        // The signs come first, as a negative position would become a huge size_t.
        const bool inside =
            entry.Position >= 0 && entry.Size >= 0 && size_t(entry.Position) + entry.Size <= bytes.size();
        // Such an entry is skipped and loading goes on, while an empty ID ends it.
        if (!inside)
            Log::Warning(DataFileName(), "the data of {} lie outside the file", id);
        else if (id != "0")
            dicWmg.emplace(id, bytes.subspan(entry.Position, entry.Size));
    }
    return true;
}
