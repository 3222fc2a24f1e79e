#pragma once
// What it may cost to read one file of somebody else, since a few bytes can ask for gigabytes, or for hours.
// While an allowance lives, all that its thread takes from the heap counts, also what it gives back at once:
// that limits the time, too. What takes too much ends with std::bad_alloc. Another allowance within counts
// for itself.
#include <cstdint>

class Allowance {
public:
    enum class Ends {
        AtOnce,     // where something asks for more
        WhenAsked,  // by Check, where it would leave objects half made
    };
    explicit Allowance(Ends ends = Ends::AtOnce);
    ~Allowance();
    Allowance(const Allowance&) = delete;
    Allowance& operator=(const Allowance&) = delete;

    void Check() const;
    // For what takes time rather than memory: it counts as if it had taken so much.
    static void Spend(size_t bytes);

private:
    const int64_t m_outerLeft;
    const bool m_outerThrows;
};
