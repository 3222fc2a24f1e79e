#pragma once
// Asks for the name of a new guild. It is a step of the clerk's event, which goes on when it closes.
#include "client/base/ui/CBaseForm.h"
#include "client/events/EventTurn.h"

class TextInput;

class CUI_CreateGuildForm final : public CBaseForm {
public:
    void SetVisible(bool visible) override;

private:
    std::string MyObjName() const override { return "Form_createguild"; }
    void OnCreateDo() override;
    void OnClickDetermine();
    void OnClickClose();

    Ref<TextInput> m_name;
    EventTurn m_turn;
};
