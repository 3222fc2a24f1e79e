/*
 * Shows a short text in CShortMsgForm, if that form exists.
 */
#include "client/base/ui/Tell.h"

#include "client/base/ui/UIHandle.h"
#include "client/hud/CShortMsgForm.h"

void Tell(const std::string& text) {
    if (const auto box = Form<CShortMsgForm>()) box->showMsg(text);
}
