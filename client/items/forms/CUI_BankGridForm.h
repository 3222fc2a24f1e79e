#pragma once
// The bank's cells within the bank form: which of them are locked, and the drags that begin or end there.
#include "client/base/ui/Watch.h"
#include "engine/core/Component.h"

class CTCY_EquipImage;
class ItemCells;

class CUI_BankGridForm final : public Component {
public:
    Ref<ItemCells> Cells() const { return m_cells; }
    void OnLateFrame() override;

private:
    void OnCreate() override;
    void Take(Ref<CTCY_EquipImage> source, int cell);
    void SendBagDropToBank(int slot, int cell);
    void SendMoveBankItem(int from, int to);
    void SendBankDropToBag(int cell, int slot);

    Ref<ItemCells> m_cells;
    Watch<int> m_lastUsable;
};
