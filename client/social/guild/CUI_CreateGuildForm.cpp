/*
 * Takes the name of a new guild, checks it and sends it to the server. The window is tied to an
 * event's turn, which it takes on opening and ends on closing, whether the name was sent or the
 * player gave up. A refused name keeps the window open with the text in place.
 */
#include "client/social/guild/CUI_CreateGuildForm.h"

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gTeamConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "engine/core/Text.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/TextInput.h"

constexpr int kNameIsMissing = 2000010, kNameIsTooLong = 1900017;

void CUI_CreateGuildForm::OnCreateDo() {
    m_name = Child<TextInput>("Input_Name");
    OnSpend("Btn_Determine", &CUI_CreateGuildForm::OnClickDetermine);
    OnClick("Btn_Cancel", &CUI_CreateGuildForm::OnClickClose);
    OnClick("Btn_Close", &CUI_CreateGuildForm::OnClickClose);
}

void CUI_CreateGuildForm::SetVisible(bool visible) {
    visible ? void(m_turn = EventTurn::Take()) : m_turn.End();  // the server may open it twice
    CBaseForm::SetVisible(static_cast<bool>(m_turn));
}

void CUI_CreateGuildForm::OnClickDetermine() {
    if (!m_name) return;
    const std::string name(Trim(m_name->Value()));
    // The length limit applies to the bytes that are sent, not to the characters typed. The bytes
    // are also turned back into text, to see what would arrive: if six characters return as five,
    // one couldn't be converted, and the name is refused.
    const PacketText bytes = GTransWordsFunc::ToLocalStr(name, true);
    const std::string arrives = GTransWordsFunc::GetString(bytes, true);
    if (Refuse({{bytes.bytes.empty(), kNameIsMissing},
                {std::ssize(bytes.bytes) > gTeamConst::OrgTitle, kNameIsTooLong},
                {!gGameRuleFunc::IsValidStr(name) || !gGameRuleFunc::IsValidStr(arrives) ||
                     Utf8::Count(arrives) < Utf8::Count(name),  // nobody chose to pay for a part of it
                 Texts::kForbiddenWord}}))
        return;
    Manager<CConnect>()->SedMessage(39, 1, bytes);
    Disappear();
}

void CUI_CreateGuildForm::OnClickClose() {
    if (m_name) m_name->SetValue("");
    Disappear();
}
