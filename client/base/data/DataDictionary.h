#pragma once
// The records of a table by their 16-bit numbers, in the order in which they came. A number that the table
// lacks, and any number outside 1 to 65535, reads as a record of zeros.
#include <cstdint>
#include <vector>

template <class T>
class DataDictionary {
public:
    const T& operator[](int64_t number) const {
        static const T kNone{};
        const size_t place = Place(number);
        return place < m_records.size() ? m_records[place] : kNone;
    }
    bool Has(int64_t number) const { return Place(number) < m_records.size(); }
    // Where the record stands, from 0; the number of records when there is none.
    size_t Place(int64_t number) const {
        const bool listed = number > 0 && static_cast<uint64_t>(number) < m_places.size() && m_places[number];
        return listed ? m_places[number] - 1 : m_records.size();
    }

    // The first record of a number stays. False for a second one and for the number 0.
    bool Add(uint16_t number, const T& record) {
        if (number == 0 || Has(number)) return false;
        if (m_places.size() <= number) m_places.resize(number + 1);
        m_records.push_back(record);
        m_places[number] = static_cast<uint16_t>(m_records.size());
        return true;
    }
    void Reserve(size_t records) { m_records.reserve(records); }

    size_t size() const { return m_records.size(); }
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }

private:
    std::vector<T> m_records;
    std::vector<uint16_t> m_places;  // by number, counted from 1
};
