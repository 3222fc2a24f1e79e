#pragma once
// Gives the character a new name, for an item of the bag.
#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"
#include "client/items/ChosenThing.h"

class PacketReader;
class TextInput;

class CUI_ChangeName final : public CBaseForm {
public:
    void UseItem(uint8_t slot);  // asks the server, which opens the form
    void RevOpen() {
        if (!Visible()) Appear();  // who has used his card twice types already
    }
    void RevReNameResult(PacketReader& in);

private:
    std::string MyObjName() const override { return "Form_ChangeName"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void ConfirmChangeName();

    Ref<TextInput> m_Input_NewName;
    ChosenThing m_item;
    PendingRequest WaitNameCheck{{10, 7}};
};
