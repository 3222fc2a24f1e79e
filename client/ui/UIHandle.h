#pragma once
// The registry of forms. Form<CUI_WarningMsgForm>() is the one form of that class, made when it is first
// asked for; empty once the game has closed. The table in UIHandle.cpp lists all forms with their flags.
#include <string_view>

#include "engine/core/SceneObject.h"

class CBaseForm;

namespace UIHandle {

Ref<Component> GetForm(const TypeInfo& type);  // by its exact class; for Form<T>()

// The forms that show, the newest first, each with panel depths of its own hundred.
void AddOneAppearForm(Ref<SceneObject> shown);
void DelOneDisappearForm(Ref<SceneObject> shown);
void SetFormOnTop(std::string_view name);
int GetCurrentAppearForm();
void DisappearAllCanCloseForm();
bool HasCloseOneAppearForm();

void OnGameFinalize();

}  // namespace UIHandle

template <class T>
Ref<T> Form() {
    static Ref<T> made;
    if (!made) made = static_cast<T*>(UIHandle::GetForm(TypeOf<T>()).Get());
    return made;
}
