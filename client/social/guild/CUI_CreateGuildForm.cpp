#include "client/social/guild/CUI_CreateGuildForm.h"

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gTeamConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "engine/core/Text.h"
#include "engine/widgets/TextInput.h"

constexpr int kNameIsMissing = 2000010, kNameIsTooLong = 1900017;

void CUI_CreateGuildForm::OnCreateDo() {
    m_name = Child<TextInput>("Input_Name");
    OnClick("Btn_Determine", &CUI_CreateGuildForm::OnClickDetermine);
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
    const PacketText bytes = GTransWordsFunc::ToLocalStr(name, true);
    if (Refuse({{bytes.bytes.empty(), kNameIsMissing},
                {std::ssize(bytes.bytes) > gTeamConst::OrgTitle, kNameIsTooLong},
                {!gGameRuleFunc::IsValidStr(name) ||
                     !gGameRuleFunc::IsValidStr(GTransWordsFunc::GetString(bytes, true)),  // as it arrives
                 Texts::kForbiddenWord}}))
        return;
    Manager<CConnect>()->SedMessage(39, 1, bytes);
    Disappear();
}

void CUI_CreateGuildForm::OnClickClose() {
    if (m_name) m_name->SetValue("");
    Disappear();
}
