#include "client/base/ui/CBaseForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "engine/draw/Panel.h"
#include "engine/input/Input.h"

// The last window for which the player has tapped and that wasn't there.
static struct {
    Ref<CBaseForm> form;
    bool isTold = false;
} g_tapped;

Ref<SceneObject> CBaseForm::FShowObj() {
    if (!m_oShow && m_bVisible) TryLoadShowObj();
    return m_oShow;
}

bool CBaseForm::TryLoadShowObj(bool downloaded) {
    if (m_oShow) return true;
    const std::string name = MyObjName();
    if (name.empty()) return false;
    m_oShow = QZ::InstanceGameObject(name, QZ::FormRoot());
    if (!m_oShow) {
        if (!downloaded) AskForTemplate();
        return false;
    }
    OnCreateDo();
    ChangeFormShowOnTop(m_bVisible);
    OnShowStateChange();
    if (m_oShow) m_oShow->SetActive(m_bVisible);
    AfterShowStateChange();
    return static_cast<bool>(m_oShow);
}

void CBaseForm::SetVisible(bool visible) {
    const bool isTapped = visible && Input::ReleasedNow();
    const auto downloads = Manager<CDownloadManager>();
    if (isTapped && downloads) downloads->ForgetMissing(MyObjName());
    ChangeFormShowOnTop(visible);
    m_bVisible = visible;
    OnShowStateChange();
    if (m_bVisible || !m_bCloseDestroyed) {
        if (const auto shown = FShowObj()) shown->SetActive(m_bVisible);
    } else {
        Destroy(std::exchange(m_oShow, nullptr));
        if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseAllItemAtlas();
    }
    if (isTapped && !m_oShow) g_tapped = {this, g_tapped.isTold && Input::IsSecondTap()};
    if (m_bVisible) UIHandle::FormAppeared()();
    AfterShowStateChange();
}

void CBaseForm::OnShowStateChange() {
    if (m_bVisible && m_oShow) OnAppearDo();
}

void CBaseForm::Appear() {
    SetVisible(true);
    if (BtnOpenThisForm) BtnOpenThisForm->SetUsable(true);
}

void CBaseForm::Disappear() {
    SetVisible(false);
    if (BtnOpenThisForm) BtnOpenThisForm->SetUsable(true);
}

void CBaseForm::TriggerAppear() {
    const bool shows = !m_bVisible || UIHandle::IsCovered(m_oShow);
    if (!shows && Input::ReleasedNow() && Input::IsSecondTap()) return;  // a double tap only opens it
    SetVisible(shows);
    if (BtnOpenThisForm) BtnOpenThisForm->SetUsable(!m_bVisible);
}

void CBaseForm::OpenWith(Ref<Button> button) {
    BtnOpenThisForm = button;
    if (button) button->onClick.Set(Callback::To(this, &CBaseForm::TriggerAppear));
}

void CBaseForm::CloseAndDo(Callback answer) {
    Disappear();
    answer();
}

void CBaseForm::MoveToSafeParent() {
    if (m_oShow) m_oShow->SetParent(Managers::Root());
}

// What was shown later than that has gone with the scene, and is made again.
void CBaseForm::MoveBackToFormRoot() {
    if (const auto shown = FShowObj(); shown && QZ::FormRoot()) shown->SetParent(QZ::FormRoot());
}

void CBaseForm::StayAt(Layer::Depth layer) {
    m_bShowOnTopOnTouch = false;
    if (const auto panel = FShowObj() ? m_oShow->Get<Panel>() : nullptr) panel->SetDepth(layer);
}

void CBaseForm::ChangeFormShowOnTop(bool visible) {
    if (!m_bShowOnTopOnTouch) return;
    if (visible)
        UIHandle::AddOneAppearForm(FShowObj());
    else
        UIHandle::DelOneDisappearForm(m_oShow);
}

// Until the template has come there is nothing to show. When it can't be had, the window closes, and with it
// the event that has opened it. The player hears of it, and may try again. What stays through all scenes is
// asked for again instead.
void CBaseForm::AskForTemplate() {
    const std::string name = MyObjName();
    const auto rest = [this] {
        if (m_oShow || !m_bVisible) return;
        const bool isTapped = g_tapped.form == this, closes = isTapped ? !IsPartOfScreen() : CanBeAllClose();
        if (closes)
            Disappear();
        else if (!IsDelayed(&CBaseForm::AskAgain))
            Delay(QZ::PauseBeforeNextTry(), &CBaseForm::AskAgain);
        if (isTapped ? !std::exchange(g_tapped.isTold, true) : closes) Tell(Texts::kNotDownloaded);
    };
    if (!QZ::CallDownload(name, gGameSysConst::C_DownloadSubDir_Form, E_TemplateUseType::UI))
        return Delay(0, Callback::Do(this, rest));
    UIHandle::ClearRegisterDownloadFunc(name);  // another form with this template may have asked before
    UIHandle::RegisterDownloadDo(name, Callback::Do(this, [this, rest] {
                                     TryLoadShowObj(true);
                                     rest();
                                 }));
}
