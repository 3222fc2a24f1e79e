/*
 * Keeps the forms, which are components of one lasting object, and the stack of their visual
 * objects. GetForm finds a form or makes it; AddOneAppearForm and DelOneDisappearForm maintain the
 * stack, from which follow the drawing depths, the form in front and whether a window is covered.
 * Callbacks that wait for downloaded files are kept apart, by file name. OnGameFinalize clears
 * both and destroys the carrier.
 */
#include "client/base/ui/UIHandle.h"

#include <algorithm>
#include <unordered_map>

#include "client/base/app/QZ.h"
#include "client/base/ui/CBaseForm.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/input/Collider.h"

namespace {

// An object destroyed while it shows can leave an empty entry, which AddOneAppearForm sweeps out.
std::vector<Ref<SceneObject>> g_shown;  // the newest first
std::unordered_map<std::string, Callback> g_awaited;

// Carries all forms. What they show hangs elsewhere.
Ref<SceneObject> CodeParent() {
    if (const auto parent = World::Find("LogicUIHandle")) return parent;
    const auto parent = SceneObject::Create("LogicUIHandle");
    // Forms and what they hold thus outlast a change of scene.
    parent->KeepOnLoad();
    return parent;
}

std::vector<Ref<CBaseForm>> AllForms() {
    // A list of its own, so that callers can close or destroy forms while going through it.
    std::vector<Ref<CBaseForm>> forms;
    if (const auto parent = World::Find("LogicUIHandle"))
        for (Component* component : parent->Components())
            if (auto* form = dynamic_cast<CBaseForm*>(component)) forms.push_back(form);
    return forms;
}

// Parts of the main screen and of a house have a depth below all forms, and open in front of them, too.
void DrawFrom(int depth, const Ref<SceneObject>& shown) {
    if (const auto panel = shown ? shown->Get<Panel>() : nullptr)
        panel->SetLift(depth - std::min(panel->Depth(), 0));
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
    if (!object->Get<Panel>()) object->Add<Panel>();  // a template may have panels only further down
    // Must be asked before the stack changes; a form that was in front already causes no new call.
    const bool wasInFront = object == FormInFront();
    std::erase_if(g_shown, [&](const auto& shown) { return !shown || shown == object; });
    g_shown.insert(g_shown.begin(), object);
    // Three forms begin at 300 and get 200, 100 and 0, the newest the highest.
    int depth = 100 * static_cast<int>(g_shown.size());
    for (const auto& shown : g_shown) DrawFrom(depth -= 100, shown);
    if (!wasInFront) FormCameInFront()();
}

void UIHandle::DelOneDisappearForm(Ref<SceneObject> object) {
    // An object outside the stack keeps its lift.
    if (!std::erase(g_shown, object)) return;
    if (const auto panel = object ? object->Get<Panel>() : nullptr) panel->SetLift(0);
}

void UIHandle::SetFormOnTop(std::string_view name) {
    const auto shown =
        std::ranges::find_if(g_shown, [&](const auto& object) { return object && object->Name() == name; });
    // Handed over by value, so the entry itself can be erased during the call.
    if (shown != g_shown.end()) AddOneAppearForm(*shown);
}

int UIHandle::GetCurrentAppearForm() { return static_cast<int>(g_shown.size()); }

Ref<SceneObject> UIHandle::FormInFront() {
    const auto front = std::ranges::find_if(g_shown, [](const auto& object) { return !!object; });
    return front == g_shown.end() ? nullptr : *front;
}

bool UIHandle::IsCovered(const Ref<SceneObject>& window) {
    const auto place = std::ranges::find(g_shown, window);
    const auto part = window ? window->GetBelow<Collider>(/*withHidden=*/false) : nullptr;
    // A window that isn't in the stack, or has no collider showing, counts as uncovered.
    if (!part || place == g_shown.end()) return false;
    const Vec2 middle = part->Object().ToWorld().Point(part->LocalBox().Center());
    return std::ranges::any_of(Collider::All(), [&](const Collider* collider) {
        // Only entries before its place are newer and so can lie over it.
        return collider->Takes(middle) && std::any_of(g_shown.begin(), place, [&](const auto& shown) {
                   return shown && collider->Object().IsBelow(*shown);
               });
    });
}

void UIHandle::DisappearAllCanCloseForm() {
    for (const auto& form : AllForms())
        if (form && form->CanBeAllClose()) form->Disappear();
}

void UIHandle::EndForms(std::initializer_list<const TypeInfo*> butNot) {
    for (const auto& form : AllForms()) {
        // Looked at anew for each one, as ending a form may have destroyed another.
        if (!form || std::ranges::count(butNot, &form->Type())) continue;
        Log::Guard(form->ClassText(), [&] { form->Disappear(); });
        Destroy(form);
    }
}

void UIHandle::DoUpdateThingsItemImage() {
    // A form whose call is still pending is passed over, so several changes in a frame lead to
    // one.
    for (const auto& form : AllForms())
        if (form->Visible() && !form->IsDelayed(&CBaseForm::OnThingsChange))
            form->Delay(0, &CBaseForm::OnThingsChange);
}

CallbackList& UIHandle::FormAppeared() {
    // Made at the first call, and so ready for static objects of other files, too.
    static CallbackList list;
    return list;
}

CallbackList& UIHandle::FormCameInFront() {
    static CallbackList list;
    return list;
}

void UIHandle::RegisterDownloadDo(const std::string& file, Callback arrived) {
    Callback& waiting = g_awaited[file];
    // A living callback stays, and the new one is dropped.
    if (waiting.Dead()) waiting = std::move(arrived);
}

void UIHandle::ClearRegisterDownloadFunc(const std::string& file) { g_awaited.erase(file); }

bool UIHandle::DoOnComplete(const std::string& file) {
    const auto found = g_awaited.find(file);
    if (found == g_awaited.end()) {
        Log::Warning("UIHandle", "{} has come, and nobody waits for it", file);
        return false;
    }
    // A copy, since the callback may clear its own entry while it runs. The entry isn't removed
    // here.
    const Callback arrived = found->second;
    arrived();
    return true;
}

void UIHandle::OnGameFinalize() {
    // The stack is emptied first, so that objects which sign off while being destroyed don't
    // change the list under the loop.
    for (const auto& shown : std::exchange(g_shown, {})) Destroy(shown);
    g_awaited.clear();
    Destroy(World::Find("LogicUIHandle"));
}
