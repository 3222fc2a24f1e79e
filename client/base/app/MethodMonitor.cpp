/*
 * Keeps a table of timings by name, filled by Sample objects that measure from their construction
 * to their destruction.
 */
#include "client/base/app/MethodMonitor.h"

#include <algorithm>

namespace {
std::map<std::string, MethodMonitor::TimeMonitor, std::less<>> g_all;
bool g_active = false;
}  // namespace

const std::map<std::string, MethodMonitor::TimeMonitor, std::less<>>& MethodMonitor::All() { return g_all; }

void MethodMonitor::SetActive(bool active) {
    g_active = active;
    g_all.clear();
}

MethodMonitor::Sample::Sample(std::string_view name) {
    if (!g_active) return;
    // Only a view is kept, so the text must outlive the sample; a literal does.
    m_name = name;
    m_begin = std::chrono::steady_clock::now();
}

MethodMonitor::Sample::~Sample() {
    if (m_name.empty()) return;
    const std::chrono::duration<double> cost = std::chrono::steady_clock::now() - m_begin;
    auto found = g_all.find(m_name);
    // The entry is made together with its first hit, so AvgTime never divides by zero for an entry
    // in the table.
    if (found == g_all.end()) found = g_all.try_emplace(std::string(m_name)).first;
    TimeMonitor& monitor = found->second;
    ++monitor.HitCount;
    monitor.TotalCost += cost.count();
    monitor.PeekTime = std::max(monitor.PeekTime, cost.count());
}
