/*
 * Keeps the caller's action while the form is open, and on the click hides the form and runs the
 * action.
 */
#include "client/boot/CUI_DownLoadCheck.h"

#include "engine/core/SceneObject.h"
#include "engine/widgets/Button.h"

static const TypeName<CUI_DownLoadCheck> kName;

void CUI_DownLoadCheck::OnStart() {
    const auto confirm = Object().Find("Btn_check");
    if (const auto button = confirm ? confirm->Get<Button>() : nullptr)
        button->onClick.Add(Callback::To(this, &CUI_DownLoadCheck::OnClickConfirm));
}

void CUI_DownLoadCheck::ShowMsg(bool bIsWifi, Callback confirmDo) {
    if (const auto warning = Object().Find("Label_2")) warning->SetActive(!bIsWifi);
    FOKDo = std::move(confirmDo);
    Object().SetActive(true);
}

void CUI_DownLoadCheck::OnClickConfirm() {
    Object().SetActive(false);
    // The field is emptied before the call, so the action can open the form again with another
    // action without losing that one.
    std::exchange(FOKDo, {})();
}
