#pragma once
// Wraps one item of the bag into a package, with the packing tool that the player has used.
#include "client/base/net/PendingRequest.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class PacketReader;

class CUI_PackingBox final : public CUI_ItemGridForm {
public:
    void Open(int toolSlot);
    void RevResult(PacketReader& in);

private:
    std::string MyObjName() const override { return "Form_PackingBox"; }
    void OnCreateDo() override;
    void OnClose() override { m_tool = {}; }
    static int WhyNotPacked(const CThing& thing);
    void CancelPack() { m_PackItem.Release(); }
    void ConfirmPack();
    void SendPack();

    ChosenThing m_tool;
    ItemSlot m_PackItem{*this, gLockConst::SelectedKind_PackingBox, WhyNotPacked};
    PendingRequest m_request{{23, 107}};
};
