#pragma once
// A binary table of records, which T::Format() describes.
#include "client/base/data/CDataBehaviour.h"
#include "client/base/data/DataDictionary.h"
#include "client/base/data/TableFormat.h"
#include "engine/core/Log.h"

template <class T>
class CDataBehaviour_Bytes : public CDataBehaviour {
public:
    std::string DataFileName() const override { return T::Format().File(); }
    size_t Count() const override { return DataMap.size(); }

protected:
    bool LoadDataFromBytes(Bytes file) override {
        const TableFormat& format = T::Format();
        DataMap.Reserve(DataMap.size() + std::min<size_t>(file.size() / format.Layout().Width(), 65535));
        T record{};
        return format.Read(file, &record, m_texts, [&] { HandleAddOne(record); });
    }
    // Takes a record of the file. Tables that have a key
    // of another name, or more than one, have their own way.
    virtual void HandleAddOne(const T& record) {
        if constexpr (requires { record.ID; }) Add(record.ID, record);
    }
    // False when the number is 0 or taken.
    bool Add(uint16_t number, const T& record) {
        if (DataMap.Add(number, record)) return true;
        if (number) Log::Warning(DataFileName(), "Same ID Exists! ID={}", number);
        return false;
    }

    DataDictionary<T> DataMap;

private:
    std::pmr::monotonic_buffer_resource m_texts;
};
