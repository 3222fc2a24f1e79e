/*
 * Draws a button and, once it is pressed, a window with memory figures, timings and a count of
 * components by class. OnFrame gathers the counts into m_objects and Show, run by the overlay,
 * reads them, with m_visible deciding whether either does its work. The timings come from
 * MethodMonitor, which runs as long as this component exists, even while the window is closed.
 */
#include "client/base/app/GameProfile.h"

#include <imgui.h>
#include <malloc.h>

#include <algorithm>
#include <vector>

#include "client/base/app/MethodMonitor.h"
#include "engine/app/App.h"
#include "engine/core/Record.h"
#include "engine/core/World.h"

namespace {
constexpr double kCountEvery = 0.5;  // seconds
}

void GameProfile::OnCreate() {
    MethodMonitor::SetActive(true);
    App::AddOverlay(this, [this] { Show(); });
}

void GameProfile::OnDestroy() {
    App::RemoveOverlay(this);
    MethodMonitor::SetActive(false);
}

void GameProfile::OnFrame() {
    // Walking the whole scene costs time itself, so it happens only twice a second and only for an
    // open window.
    if (!m_visible || World::RealTime() < m_counted + kCountEvery) return;
    m_counted = World::RealTime();
    m_objects.clear();
    for (const SceneObject* root : World::Roots())
        for (const auto& component : root->GetAllBelow<Component>()) {
            Kind& kind = m_objects[component->ClassText()];
            ++kind.count;
            // The cast to void* gives the start of the whole object, whichever base the pointer
            // refers to; malloc_usable_size accepts only the address that the allocation returned.
            kind.bytes += malloc_usable_size(dynamic_cast<void*>(component.Get()));
        }
    // Only the number is known here, so bytes stays 0 and this row sinks to the end when sorted by
    // size.
    m_objects["records"].count = static_cast<int>(Record::Count());
}

void GameProfile::Show() {
    const auto [width, height] = ImGui::GetIO().DisplaySize;
    ImGui::SetNextWindowPos({width, height * 0.6f}, ImGuiCond_FirstUseEver, {1, 0});
    ImGui::Begin("Profiler", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize);
    if (ImGui::Button("Profile")) m_visible = !m_visible;
    ImGui::End();
    if (!m_visible) return;
    ImGui::SetNextWindowPos({10, 80}, ImGuiCond_FirstUseEver);  // clear of the button
    ImGui::SetNextWindowSizeConstraints({}, {width, height - 130});
    // The window's close box clears m_visible, so the button and the box work on the same state.
    ImGui::Begin("Profile", &m_visible, ImGuiWindowFlags_AlwaysAutoResize);
    ImGui::Text("memory: %d MB used, %d MB free", App::UsedMemoryMB(), App::FreeMemoryMB());

    ImGui::Separator();
    ImGui::Text("ms on average, at most");
    for (const auto& [name, monitor] : MethodMonitor::All())
        ImGui::Text("%7.3f %7.3f  %s", monitor.AvgTime() * 1000, monitor.PeekTime * 1000, name.c_str());

    ImGui::Separator();
    ImGui::Checkbox("by size", &m_sortBySize);
    // The map is ordered by name, so a copy is sorted; being stable, the sort leaves classes of
    // equal size in that order.
    std::vector<std::pair<std::string, Kind>> rows(m_objects.begin(), m_objects.end());
    if (m_sortBySize)
        std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row.second.bytes; });
    for (const auto& [name, kind] : rows)
        ImGui::Text("%6d %8.1f KB  %s", kind.count, kind.bytes / 1024.0, name.c_str());
    ImGui::End();
}
