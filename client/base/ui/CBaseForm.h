#pragma once
// Base of all windows. The form itself lives from its first use to the logout, on a root object that is never
// hidden; what it shows is a copy of the template of its name, made when it is first shown (or once it is
// downloaded). docs/forms.md tells how a form comes into being.
#include <string>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Layers.h"

class CBaseForm : public CBaseView {
public:
    bool Visible() const { return m_bVisible; }
    virtual void SetVisible(bool visible);
    virtual void Appear();
    virtual void Disappear();
    virtual void TriggerAppear();  // hides what the player sees, and shows what is hidden or covered
    // A tap on the button shows the form; then it rests until the form has closed.
    void OpenWith(Ref<Button> button);
    // What is shown. Made now if the form is visible and has none; empty while the template is on its way.
    Ref<SceneObject> FShowObj();
    // True when there is something to show afterwards. After a download it doesn't ask for another one.
    virtual bool TryLoadShowObj(bool downloaded = false);

    virtual bool CanBeAllClose() const { return true; }  // before another scene
    // Nobody waits for it to close. When it can't be had, it is asked for again also after a tap.
    virtual bool IsPartOfScreen() const { return false; }

    virtual void OnThingsChange() {}  // the player has other things than before

    // What must stay through a change of scenes hangs on the root object meanwhile.
    void MoveToSafeParent();
    void MoveBackToFormRoot();

protected:
    virtual std::string MyObjName() const = 0;  // of the template
    virtual void OnCreateDo() = 0;              // the visual object is new: find children, bind buttons
    virtual void OnAppearDo() {}                // it shows: fill it in
    virtual void OnShowStateChange();           // Visible() has changed, the object not yet; calls OnAppearDo
    virtual void AfterShowStateChange() {}      // all is done

    // Hiding ends the visual object.
    void SetCloseDestroyed(bool destroyed) { m_bCloseDestroyed = destroyed; }
    void StayAt(Layer::Depth layer);   // out of the stack of windows
    void CloseAndDo(Callback answer);  // in this order, so that an answer may show the form again

private:
    Ref<SceneObject> Shown() override { return FShowObj(); }
    void ChangeFormShowOnTop(bool visible);
    void AskForTemplate();
    void AskAgain() { FShowObj(); }

    Ref<Button> BtnOpenThisForm;
    Ref<SceneObject> m_oShow;
    bool m_bVisible = false;
    bool m_bCloseDestroyed = false;
    bool m_bShowOnTopOnTouch = true;
};
