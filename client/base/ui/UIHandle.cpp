#include "client/base/ui/UIHandle.h"

#include <algorithm>
#include <unordered_map>

#include "client/base/app/QZ.h"
#include "client/base/ui/CBaseForm.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"

namespace {

struct Shown {
    Ref<SceneObject> object;
    std::vector<std::pair<Ref<Panel>, int>> depths;  // as the template has them
};

std::vector<Shown> g_shown;  // the newest first
Ref<SceneObject> g_onTop;
std::unordered_map<std::string, Callback> g_awaited;

// Carries all forms. What they show hangs elsewhere.
Ref<SceneObject> CodeParent() {
    if (const auto parent = World::Find("LogicUIHandle")) return parent;
    const auto parent = SceneObject::Create("LogicUIHandle");
    parent->KeepOnLoad();
    return parent;
}

std::vector<Ref<CBaseForm>> AllForms() {
    std::vector<Ref<CBaseForm>> forms;
    if (const auto parent = World::Find("LogicUIHandle"))
        for (Component* component : parent->Components())
            if (auto* form = dynamic_cast<CBaseForm*>(component)) forms.push_back(form);
    return forms;
}

void SetPanelDepth(const Shown& shown, int base) {
    if (!shown.object) return;
    if (shown.depths.empty())
        for (const auto& panel : shown.object->GetAllBelow<Panel>()) panel->SetDepth(base);
    for (const auto& [panel, depth] : shown.depths)
        if (panel) panel->SetDepth(base + depth);
}

void PutOnTop(Ref<SceneObject> object) {
    if (g_onTop && g_onTop == object) return;
    int base = 100 * static_cast<int>(g_shown.size());
    for (const auto& shown : g_shown) SetPanelDepth(shown, base -= 100);
    g_onTop = object;
}

}  // namespace

Ref<Component> UIHandle::GetForm(const TypeInfo& type) {
    if (QZ::GameClosed()) return nullptr;
    const auto parent = CodeParent();
    for (Component* component : parent->Components())
        if (&component->Type() == &type) return component;
    return parent->Add(type);
}

void UIHandle::AddOneAppearForm(Ref<SceneObject> object) {
    if (!object) return;
    std::erase_if(g_shown, [](const Shown& shown) { return !shown.object; });
    if (std::none_of(g_shown.begin(), g_shown.end(),
                     [&](const Shown& shown) { return shown.object == object; })) {
        Shown shown{object, {}};
        for (const auto& panel : object->GetAllBelow<Panel>())
            shown.depths.emplace_back(panel, panel->Depth());
        g_shown.insert(g_shown.begin(), std::move(shown));
    }
    PutOnTop(object);
}

void UIHandle::DelOneDisappearForm(Ref<SceneObject> object) {
    const auto shown = std::find_if(g_shown.begin(), g_shown.end(),
                                    [&](const Shown& s) { return object && s.object == object; });
    if (shown == g_shown.end()) return;
    SetPanelDepth(*shown, 0);
    g_shown.erase(shown);
    if (g_onTop == object) g_onTop = nullptr;
}

void UIHandle::SetFormOnTop(std::string_view name) {
    if (name.empty() || (g_onTop && g_onTop->Name() == name)) return;
    const auto shown = std::find_if(g_shown.begin(), g_shown.end(),
                                    [&](const Shown& s) { return s.object && s.object->Name() == name; });
    if (shown == g_shown.end()) return;
    std::rotate(g_shown.begin(), shown, shown + 1);
    PutOnTop(g_shown.front().object);
}

int UIHandle::GetCurrentAppearForm() { return static_cast<int>(g_shown.size()); }

void UIHandle::DisappearAllCanCloseForm() {
    for (const auto& form : AllForms())
        if (form && form->CanBeAllClose()) form->Disappear();
}

void UIHandle::EndForms(std::initializer_list<const TypeInfo*> butNot) {
    for (const auto& form : AllForms()) {
        if (!form || std::ranges::count(butNot, &form->Type())) continue;
        Log::Guard(form->ClassText(), [&] { form->Disappear(); });
        Destroy(form);
    }
}

void UIHandle::DoUpdateThingsItemImage() {
    for (const auto& form : AllForms())
        if (form->Visible() && !form->IsDelayed(&CBaseForm::OnThingsChange))
            form->Delay(0, &CBaseForm::OnThingsChange);
}

CallbackList& UIHandle::FormAppeared() {
    static CallbackList list;
    return list;
}

void UIHandle::RegisterDownloadDo(const std::string& file, Callback arrived) {
    Callback& waiting = g_awaited[file];
    if (waiting.Dead()) waiting = std::move(arrived);
}

void UIHandle::ClearRegisterDownloadFunc(const std::string& file) { g_awaited.erase(file); }

bool UIHandle::DoOnComplete(const std::string& file) {
    const auto found = g_awaited.find(file);
    if (found == g_awaited.end()) {
        Log::Warning("UIHandle", "{} has come, and nobody waits for it", file);
        return false;
    }
    const Callback arrived = found->second;
    arrived();
    return true;
}

void UIHandle::OnGameFinalize() {
    for (const auto& shown : std::exchange(g_shown, {})) Destroy(shown.object);
    g_onTop = nullptr;
    g_awaited.clear();
    Destroy(World::Find("LogicUIHandle"));
}
