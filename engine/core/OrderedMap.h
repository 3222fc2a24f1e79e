#pragma once
// A map that is walked in the order in which its keys were first inserted. Finding, inserting and erasing
// take constant time, and references to the other entries stay valid.
#include <list>
#include <unordered_map>
#include <utility>

template <class Key, class Value, class Hash = std::hash<Key>>
class OrderedMap {
    using Entries = std::list<std::pair<const Key, Value>>;

public:
    using value_type = typename Entries::value_type;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    OrderedMap() = default;
    OrderedMap(const OrderedMap& other) {
        for (const auto& [key, value] : other) try_emplace(key, value);
    }
    OrderedMap(OrderedMap&&) = default;
    OrderedMap& operator=(OrderedMap other) {
        m_entries.swap(other.m_entries);
        m_index.swap(other.m_index);
        return *this;
    }

    iterator begin() { return m_entries.begin(); }
    iterator end() { return m_entries.end(); }
    const_iterator begin() const { return m_entries.begin(); }
    const_iterator end() const { return m_entries.end(); }
    size_t size() const { return m_entries.size(); }
    bool empty() const { return m_entries.empty(); }

    bool contains(const Key& key) const { return m_index.contains(key); }
    iterator find(const Key& key) {
        const auto found = m_index.find(key);
        return found == m_index.end() ? end() : found->second;
    }
    const_iterator find(const Key& key) const {
        const auto found = m_index.find(key);
        return found == m_index.end() ? end() : const_iterator(found->second);
    }
    Value& at(const Key& key) { return m_index.at(key)->second; }
    const Value& at(const Key& key) const { return m_index.at(key)->second; }

    // A key that is there keeps its place and its value.
    template <class... Arguments>
    std::pair<iterator, bool> try_emplace(const Key& key, Arguments&&... arguments) {
        if (const auto found = find(key); found != end()) return {found, false};
        const auto entry = m_entries.emplace(end(), std::piecewise_construct, std::forward_as_tuple(key),
                                             std::forward_as_tuple(std::forward<Arguments>(arguments)...));
        m_index.emplace(key, entry);
        return {entry, true};
    }
    Value& operator[](const Key& key) { return try_emplace(key).first->second; }

    iterator erase(const_iterator entry) {
        m_index.erase(entry->first);
        return m_entries.erase(entry);
    }
    bool erase(const Key& key) {
        const auto found = find(key);
        if (found == end()) return false;
        erase(found);
        return true;
    }
    void clear() {
        m_index.clear();
        m_entries.clear();
    }

private:
    Entries m_entries;
    std::unordered_map<Key, iterator, Hash> m_index;
};
