#pragma once
// Lets the player strike a pose or show an emotion, which the others in the scene see, too.
#include "client/base/ui/CBaseForm.h"

class PacketReader;
class Toggle;

class CUI_EmotionActionForm final : public CBaseForm {
public:
    void DoSelectAction(uint8_t byAction);  // by the number of the button, from 1
    void DoSelectEmotion(uint8_t byEmotion);

    static void RevEmotion(PacketReader& in);  // of anybody

private:
    std::string MyObjName() const override { return "Form_Action"; }
    void OnCreateDo() override;
    void ShowPage(Ref<SceneObject> page, Ref<Toggle> tab);
};
