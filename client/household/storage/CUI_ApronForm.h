#pragma once
// Chooses which vehicle of the car case stands on the apron. It opens when the server has told the size of
// the car case.
#include "client/items/forms/CUI_ItemGridForm.h"

class PacketReader;

class CUI_ApronForm final : public CUI_ItemGridForm {
public:
    void AskToOpen(uint16_t furniture);
    void StopShowing(int place);  // if that is the one on show

    void RevOpen(PacketReader& in);
    void RevChoice(PacketReader& in);     // on entering the house
    void RevExhibit(PacketReader& in);    // somebody has chosen
    static void CheckShowApronTraffic();  // draws it on the apron

private:
    std::string MyObjName() const override { return "Form_Apron"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void SelectItem(Ref<CTCY_EquipImage> cell);
    void SetExhibit(int place);

    Ref<ItemCells> m_cells;
    uint8_t FormType = 0;
    uint16_t Furidx = 0;
};
