/*
 * A new name takes two exchanges with the server. UseItem remembers the thing in the bag and asks,
 * and the answer opens the form through RevOpen. ConfirmChangeName then checks the typed text and
 * sends it with the item's slot, and RevReNameResult closes the form or leaves it open. m_item
 * spans both exchanges, so of the three answers only success empties it.
 */
#include "client/chars/looks/CUI_ChangeName.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "engine/core/Text.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/TextInput.h"

namespace {

// A Chinese character takes two bytes there and an ASCII letter one, so five of the former or ten
// of the latter fit.
constexpr size_t kLongestName = 10;  // bytes in Big5
constexpr int kNoName = 50021, kRenamed = 50092, kTaken = 50040, kRefused = 50041;

}  // namespace

void CUI_ChangeName::UseItem(uint8_t slot) {
    m_item = ChosenThing(slot);
    Manager<CConnect>()->SedMessage(23, 181, PacketWriter().Write<uint8_t>(slot));
}

void CUI_ChangeName::OnCreateDo() {
    m_Input_NewName = Child<TextInput>("Sprite_Name/Label_NewName");
    for (const char* name : {"Btn_close", "Btn_Cancel"}) OnClick(name, &CUI_ChangeName::Disappear);
    OnSpend("Btn_Confirm", &CUI_ChangeName::ConfirmChangeName);
    DimUnless::On(Child("Btn_Confirm"),
                  [this] { return m_Input_NewName && !m_Input_NewName->Value().empty(); });
}

void CUI_ChangeName::OnAppearDo() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    CharacterView::Of(*FShowObj(), "Icon_PalyerPhoto").Show(*player);
    g_Func::SetLabelShow(Child<Label>("Sprite_Name/Label_OldName"), player->Name.Shown());
    // An empty field also keeps Btn_Confirm dim, by the condition set in OnCreateDo.
    if (m_Input_NewName) m_Input_NewName->SetValue("");
}

void CUI_ChangeName::ConfirmChangeName() {
    // While an answer is awaited, a second press must not send another name.
    if (WaitNameCheck.Waiting() || !m_Input_NewName || m_Input_NewName->Value().empty()) return;
    if (!m_item) return Disappear();
    // Converted to the bytes that are sent and back again, so that the checks below judge the name
    // as it will be read and not only as it was typed.
    const PacketText name =
        GTransWordsFunc::ToLocalStr(m_Input_NewName->Value(), /*bTranslationTraditional=*/true);
    const std::string shown = GTransWordsFunc::GetString(name, /*bTranslationSimplified=*/true);
    if (Trim(shown).empty()) return Tell(kNoName);
    if (name.bytes.size() > kLongestName) return Tell(Texts::kNameIsTooLong);
    for (const std::string& text : {m_Input_NewName->Value(), shown})
        if (!gGameRuleFunc::IsValidStr(text)) return Tell(Texts::kForbiddenWord);
    // What can't be sent would be left out, and the item spent on a name that nobody chose.
    if (Utf8::Count(shown) < Utf8::Count(m_Input_NewName->Value())) return Tell(Texts::kForbiddenWord);
    WaitNameCheck.Send(10, 5, PacketWriter().Write<int32_t>(m_item.Slot()).WriteBytes(name));
}

// After a refusal the same item is good for another try.
void CUI_ChangeName::RevReNameResult(PacketReader& in) {
    // A value other than these three changes nothing and tells nothing.
    switch (in.Read<uint8_t>()) {
        case 0:
            m_item = {};
            Disappear();
            return Tell(kRenamed);
        case 1:
            return Tell(kTaken);
        case 2:
            return Tell(kRefused);
    }
}
