#include "client/base/app/GameProfile.h"

#include <imgui.h>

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
    if (World::RealTime() < m_counted + kCountEvery) return;
    m_counted = World::RealTime();
    m_objects.clear();
    for (const SceneObject* root : World::Roots())
        for (const auto& component : root->GetAllBelow<Component>()) ++m_objects[component->ClassText()];
    m_objects["records"] = static_cast<int>(Record::Count());
}

void GameProfile::Show() {
    ImGui::SetNextWindowPos({ImGui::GetIO().DisplaySize.x - 20, 20}, ImGuiCond_FirstUseEver, {1, 0});
    ImGui::Begin("Profile", nullptr, ImGuiWindowFlags_AlwaysAutoResize);
    ImGui::Text("memory: %d MB used, %d MB free", App::UsedMemoryMB(), App::FreeMemoryMB());

    ImGui::Separator();
    ImGui::Text("ms on average, at most");
    for (const auto& [name, monitor] : MethodMonitor::All())
        ImGui::Text("%7.3f %7.3f  %s", monitor.AvgTime() * 1000, monitor.PeekTime * 1000, name.c_str());

    ImGui::Separator();
    ImGui::Checkbox("by count", &m_sortBySize);
    std::vector<std::pair<std::string, int>> rows(m_objects.begin(), m_objects.end());
    if (m_sortBySize) std::ranges::stable_sort(rows, std::greater(), &std::pair<std::string, int>::second);
    for (const auto& [name, count] : rows) ImGui::Text("%6d  %s", count, name.c_str());
    ImGui::End();
}
