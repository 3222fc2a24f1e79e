#pragma once
// Who wants something to be shown: objects, for as long as they live, and reasons in words. Each counts once.
#include <algorithm>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/Ref.h"

using Requester = std::variant<Ref<Tracked>, std::string>;

class Requesters {
public:
    void Add(const Requester& requester) {
        if (!Has(requester)) m_all.push_back(requester);
    }
    void Remove(const Requester& requester) { std::erase(m_all, requester); }
    bool Has(const Requester& requester) const { return std::ranges::find(m_all, requester) != m_all.end(); }
    void Clear() { m_all.clear(); }
    bool Any() const { return AnyBut({}); }
    bool AnyBut(const Requester& one) const {
        return std::ranges::any_of(m_all, [&](const Requester& requester) {
            const auto* object = std::get_if<Ref<Tracked>>(&requester);
            return requester != one && (!object || *object);
        });
    }

private:
    std::vector<Requester> m_all;
};
