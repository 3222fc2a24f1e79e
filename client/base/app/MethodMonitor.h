#pragma once
// Times parts of the program while somebody wants to know: const MethodMonitor::Sample sample("CMap.Draw");
#include <chrono>
#include <map>
#include <string>
#include <string_view>

namespace MethodMonitor {

struct TimeMonitor {
    unsigned HitCount = 0;
    double TotalCost = 0, PeekTime = 0;  // seconds
    double AvgTime() const { return TotalCost / HitCount; }
};
const std::map<std::string, TimeMonitor, std::less<>>& All();

void SetActive(bool active);  // forgets what was measured; off at first

class Sample {
public:
    explicit Sample(std::string_view name);
    ~Sample();
    Sample(const Sample&) = delete;
    Sample& operator=(const Sample&) = delete;

private:
    std::string_view m_name;  // empty while nobody wants to know
    std::chrono::steady_clock::time_point m_begin;
};

}  // namespace MethodMonitor
