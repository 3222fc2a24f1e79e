#pragma once
// Writes the greeting that goes with a bless balloon, and shows those that were delivered.
#include <optional>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"
#include "client/items/ChosenThing.h"

class PacketReader;
class TextInput;

class CUI_BlessBallon final : public CBaseForm {
public:
    void UseItem(int bagSlot);
    void RevCommand(PacketReader& in);

private:
    std::string MyObjName() const override { return "Form_SendMessaging"; }
    void OnCreateDo() override;
    void Send();
    void Clear();
    void ClearAndClose();
    void ShowGreeting(PacketReader& in);

    ChosenThing UseGIdx;
    std::optional<std::pair<std::string, std::string>> m_sent;  // name and greeting, until he begins the next
    PendingRequest m_request{};                                 // not every (23, 220) answers it
    Ref<TextInput> m_InputID, m_InputField;
};
