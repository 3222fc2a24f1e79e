/*
 * Wraps the loading of a table: it checks the size, lets the derived class read the bytes, and
 * keeps and logs the outcome.
 */
#include "client/base/data/CDataBehaviour.h"

#include "engine/core/Allowance.h"
#include "engine/core/Log.h"

constexpr size_t kLargestFile = 64 << 20;  // the tables of a large game have less together

bool CDataBehaviour::Load(Bytes file) {
    bool loaded = false;
    // Set before the checks, so a refused file still reports its size.
    m_bytesSize = file.size();
    if (file.size() > kLargestFile)
        Log::Error(DataFileName(), "{} bytes are too many", file.size());
    else if (!file.empty() || MayBeEmpty())
        Log::Guard(DataFileName(), [&] {
            const Allowance allowance;
            // Assigned only when the reader returns, so an exception leaves it false.
            loaded = LoadDataFromBytes(std::move(file));
        });
    m_isLoadOk = loaded;
    if (loaded)
        Log::Debug(DataFileName(), "成功! 資料共計 {} 筆!", Count());
    else
        Log::Error(DataFileName(), "失敗，請確認相關異常訊息!");
    return loaded;
}

bool CDataBehaviour::LoadLocalData() {
    const std::string path = "Data/" + DataFileName();
    if (auto file = Resources::Data(path)) return Load(std::move(*file));
    Log::Warning(DataFileName(), "找不到{}!", path);
    return false;
}
