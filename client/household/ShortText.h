#pragma once
// An input for a few words that others will read, on a door plate or a board.
#include <optional>
#include <string>

#include "engine/core/Component.h"

class ShortText final : public Component {
public:
    // On the object of a TextInput. Typing beyond so many Big5 bytes is undone at once.
    static Ref<ShortText> On(Ref<SceneObject> input, int most);
    void Show(std::string saved);
    bool IsNew() const;  // whether something else than the saved text is typed
    // What was typed, without blanks around it, if that is new and allowed. With a forbidden word the player
    // is told, and the saved text comes back.
    std::optional<std::string> CheckValid();

private:
    void OnChangeWordsDo();

    int m_most = 0;
    std::string m_saved, str_SafeZone;
};
