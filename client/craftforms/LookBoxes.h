#pragma once
// The boxes that give an item its own look back. The separate box also returns the item whose look it had.
#include "client/craftforms/CraftForm.h"

class PacketReader;

class LookBox : public CraftForm {
public:
    void SetFormTypeThenOpen(int boxSlot);
    void RevResult(PacketReader& in);

protected:
    enum Operation : uint8_t { Restore = 2, Separate };
    static constexpr int kRestored = 73065, kSeparated = 73143;
    LookBox(Operation operation, int doneText) : m_operation(operation), m_doneText(doneText) {}

private:
    void OnCreateDo() override;
    void OnAppearDo() override { OnSlotsChange(); }
    void OnSlotsChange() override;
    void Choose(int slot) override;
    void CancelReforge() { m_item.Release(); }
    void ConfirmReforge();

    Operation m_operation;
    int m_doneText;
    ChosenThing m_box;
    ItemSlot m_item{*this, gLockConst::SelectedKind_MagicBox};
    std::vector<ChosenThing> m_sent;  // their answers count even if the form was closed meanwhile
    Cell m_returned;
};

class CUI_MagicBox final : public LookBox {
public:
    CUI_MagicBox() : LookBox(Restore, kRestored) {}

private:
    std::string MyObjName() const override { return "Form_Revivification"; }
};

class CUI_SeparateBox final : public LookBox {
public:
    CUI_SeparateBox() : LookBox(Separate, kSeparated) {}

private:
    std::string MyObjName() const override { return "Form_Separation"; }
};
