#pragma once
// Copies the link that is tapped on its label into an input.
#include "engine/core/SceneObject.h"

class TextInput;

class GetURLOnClick final : public Component {
public:
    static void Describe(Description<GetURLOnClick>& type);
    Ref<TextInput> m_UInput;

private:
    void OnStart() override;
    void OnClick();
};
