#include "client/base/ui/UIHandle.h"

#include <algorithm>
#include <unordered_map>

#include "client/base/app/QZ.h"
#include "client/base/ui/CBaseForm.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"

namespace {

std::vector<Ref<SceneObject>> g_shown;  // the newest first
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

void Lift(const Ref<SceneObject>& shown, int lift) {
    if (const auto panel = shown ? shown->Get<Panel>() : nullptr) panel->SetLift(lift);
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
    std::erase_if(g_shown, [&](const auto& shown) { return !shown || shown == object; });
    g_shown.insert(g_shown.begin(), object);
    int lift = 100 * static_cast<int>(g_shown.size());
    for (const auto& shown : g_shown) Lift(shown, lift -= 100);
}

void UIHandle::DelOneDisappearForm(Ref<SceneObject> object) {
    if (std::erase(g_shown, object)) Lift(object, 0);
}

void UIHandle::SetFormOnTop(std::string_view name) {
    const auto shown =
        std::ranges::find_if(g_shown, [&](const auto& object) { return object && object->Name() == name; });
    if (shown != g_shown.end()) AddOneAppearForm(*shown);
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
    for (const auto& shown : std::exchange(g_shown, {})) Destroy(shown);
    g_awaited.clear();
    Destroy(World::Find("LogicUIHandle"));
}
