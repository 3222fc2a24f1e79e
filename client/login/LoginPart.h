#pragma once
// Base of what stands behind the forms of the login screen. A part lives as long as the screen; its forms
// come when they are first needed, or never.
#include <string>

#include "client/login/CUI_Login.h"

class LoginPart : public CBaseView {
public:
    // A form has come: find its children, bind its buttons.
    void TakeForm(const std::string& name, Ref<SceneObject> form) {
        m_form = form;
        OnCreateForm(name);
        m_form = nullptr;
    }
    virtual void OnEnterState(E_LoginUIState /*state*/) {}

protected:
    virtual void OnCreateForm(const std::string& /*name*/) {}  // each part knows its own ones
    Ref<SceneObject> Shown() override { return m_form ? m_form : &Object(); }

    Ref<CUI_Login> Login() const { return Get<CUI_Login>(); }
    void DoReturnToStartUI() { Login()->DoReturnToStartUI(); }

    Ref<SceneObject> m_form;  // that has just come, or a part of it
};
