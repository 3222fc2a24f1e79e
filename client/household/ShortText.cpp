/*
 * Keeps a TextInput within a byte limit and tells its form whether there is something new to send.
 * It holds two texts: m_saved, against which changes are measured, and str_SafeZone, the last one
 * that fitted.
 */
#include "client/household/ShortText.h"

#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Text.h"
#include "engine/widgets/TextInput.h"

// Gives null without an object or a TextInput on it, so callers must test the result.
Ref<ShortText> ShortText::On(Ref<SceneObject> object, int most) {
    const auto input = object ? object->Get<TextInput>() : nullptr;
    if (!input) return nullptr;
    const auto text = object->GetOrAdd<ShortText>();
    text->m_most = most;
    input->onChange.Set(Action<Ref<TextInput>>::To(text, &ShortText::OnChangeWordsDo));
    input->onSubmit.Set(Action<Ref<TextInput>>::Do(text.Get(), [text] { text->CheckValid(); }));
    return text;
}

void ShortText::Show(std::string saved) {
    m_saved = str_SafeZone = saved;
    Get<TextInput>()->SetValue(std::move(saved));
}

// With a limit of 14, seven characters of two bytes fit; an eighth makes 16, and the last fitting
// text is put back.
void ShortText::OnChangeWordsDo() {
    const auto input = Get<TextInput>();
    // As it will be sent: many simplified characters have no code of their own.
    if (std::ssize(GTransWordsFunc::ToLocalStr(input->Value(), true).bytes) <= m_most)
        str_SafeZone = input->Value();
    input->SetValue(str_SafeZone);
}

bool ShortText::IsNew() const { return Trim(Get<TextInput>()->Value()) != m_saved; }

std::optional<std::string> ShortText::CheckValid() {
    if (!IsNew()) return std::nullopt;
    std::string typed(Trim(Get<TextInput>()->Value()));
    // Empty text skips the word check, since it stands for deleting.
    if (typed.empty() || gGameRuleFunc::IsValidStr(typed)) return typed;
    Show(m_saved);
    Tell(Texts::kForbiddenWord);
    return std::nullopt;
}
