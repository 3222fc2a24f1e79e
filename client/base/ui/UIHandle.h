#pragma once
// The registry of forms. Form<CUI_WarningMsgForm>() is the one form of that class, made when it is first
// asked for; empty once the game has closed.
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

class CBaseForm;

namespace UIHandle {

Ref<Component> GetForm(const TypeInfo& type);  // by its exact class; for Form<T>()

// The visual objects of the forms that show, the newest first.
// Each draws in a hundred of panel depths of its own.
void AddOneAppearForm(Ref<SceneObject> shown);
void DelOneDisappearForm(Ref<SceneObject> shown);
void SetFormOnTop(std::string_view name);  // brings the form to the front in which a finger has come down
int GetCurrentAppearForm();
Ref<SceneObject> FormInFront();                  // empty when none shows
bool IsCovered(const Ref<SceneObject>& window);  // in its middle, by another one
void DisappearAllCanCloseForm();                 // before another scene
// Ends all forms but these; the next use makes them anew. So nothing that one player has left in a form
// reaches the next.
void EndForms(std::initializer_list<const TypeInfo*> butNot);
bool HasCloseOneAppearForm();  // for the back key, in BackKey.cpp; false when there was nothing to close

// Tells the forms that show, once a frame at most, that the player's things have changed.
void DoUpdateThingsItemImage();

// A line in the chat; client/social/chat/ defines it. One on the system's channel 0 also flies over the
// picture while the chat window isn't there.
void ChatMsgFormAdd(int PlayerID, const std::string& Str, uint8_t chanelNO);

CallbackList& FormAppeared();     // called whenever a form is shown
CallbackList& FormCameInFront();  // of the stack above; not called when one closes and leaves another there

// What waits for the download of a template. The first one for a name stays until it is cleared.
void RegisterDownloadDo(const std::string& file, Callback arrived);
void ClearRegisterDownloadFunc(const std::string& file);
bool DoOnComplete(const std::string& file);  // false when nobody waits for it

void OnGameFinalize();  // ends all forms

}  // namespace UIHandle

template <class T>
Ref<T> Form() {
    static Ref<T> made;
    if (!made) made = static_cast<T*>(UIHandle::GetForm(TypeOf<T>()).Get());
    return made;
}
