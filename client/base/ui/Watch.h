#pragma once
// Notices when values are no longer those of the last time. A view that follows a record asks it every frame
// and draws anew only then, so nobody has to tell it.
#include <optional>
#include <tuple>

template <class... Values>
class Watch {
public:
    // The first time counts as a change.
    bool Changed(const Values&... now) {
        if (m_last && std::tie(now...) == *m_last) return false;
        m_last.emplace(now...);
        return true;
    }

private:
    std::optional<std::tuple<Values...>> m_last;
};
