/*
 * Lets the player edit the words of the door plate in a ShortText input and sends the result to
 * the server. Creation binds the input and buttons, appearing loads the saved words, and
 * confirming sends a removal or a new text and then closes the form.
 */
#include "client/household/CUI_Doorplate.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/DimUnless.h"
#include "client/chars/Cplayer.h"
#include "client/household/ShortText.h"

constexpr int C_MaxWordsChsr = 14;

void CUI_Doorplate::OnCreateDo() {
    inputwords = ShortText::On(Child("DoorplateWords"), C_MaxWordsChsr);
    OnClick("Btn_Close", &CBaseForm::Disappear);
    OnClick("Btn_Confirm", &CUI_Doorplate::ConfirmDo);
    DimUnless::On(Child("Btn_Confirm"), [this] { return inputwords && inputwords->IsNew(); });
}

void CUI_Doorplate::OnAppearDo() {
    if (inputwords && QZ::InGamePlayer()) inputwords->Show(QZ::InGamePlayer()->doorplateString.Typed());
}

void CUI_Doorplate::ConfirmDo() {
    // No value means unchanged or forbidden words, and the form stays open. An empty string is a
    // real answer: it takes the plate away.
    const auto words = inputwords ? inputwords->CheckValid() : std::nullopt;
    if (!words) return;
    if (words->empty())
        Manager<CConnect>()->SedMessage(62, 45);
    else if (const PacketText bytes = GTransWordsFunc::ToLocalStr(*words, true); !bytes.bytes.empty())
        Manager<CConnect>()->SedMessage(62, 46, bytes);
    Disappear();
}
