/*
 * Shows a short message, or nothing when there is no form.
 */
#include "client/ui/Tell.h"

#include "client/ui/CShortMsgForm.h"
#include "client/ui/UIHandle.h"

void Tell(const std::string& text) {
    if (const auto box = Form<CShortMsgForm>()) box->showMsg(text);
}
