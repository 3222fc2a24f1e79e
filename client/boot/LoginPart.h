#pragma once
// Base of what stands behind the forms of the login screen. A part lives as long as the screen; its forms
// come when they are first needed, or never.
#include <string_view>

#include "client/boot/CUI_Login.h"
#include "client/ui/FormHelpers.h"

class LoginPart : public Component {
public:
    // A form has come: find its children, bind its buttons. Each part knows its own ones by name.
    virtual void OnCreateForm(std::string_view /*name*/, Ref<SceneObject> /*form*/) {}
    virtual void OnEnterState(E_LoginUIState /*state*/) {}

protected:
    Ref<CUI_Login> Login() const { return Get<CUI_Login>(); }

    template <class P, class... A, class... Args>
    void OnClick(Ref<SceneObject> form, std::string_view path, void (P::*method)(A...), Args... args) {
        SetOnClick(form, path, Callback::To(static_cast<P*>(this), method, args...));
    }
};
