#pragma once
// The resource depot: its five pages, what is stored of each resource, and moves between it and the bag.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"

class TextInput;

class CUI_ResourceForm final : public CBaseForm {
public:
    void OnThingsChange() override;

private:
    enum Move : uint8_t { kNoMove, kTakeOut = 5, kStore = 7 };  // the kinds of their requests

    std::string MyObjName() const override { return "Form_Resource"; }
    void OnCreateDo() override;
    void OnAppearDo() override { ShowPage(0); }
    void TapPage(int page);
    void ShowPage(int page);
    void ChooseOneResourse(int resource);
    void ShowList();
    void ShowChosen();

    void SaveResource();
    void GetOneResourse();
    void AskMoveQaunt(Move move, int most);
    void SetMoveNum(int number);
    int Typed() const;
    void Step(int step);
    void DoConfirm();
    void DoCancel() { AskMoveQaunt(kNoMove, 0); }

    Rows m_cells;
    Ref<TextInput> Input_Quant;
    int newPage = 0;
    uint8_t Chose = 0;  // the resource, 0 for none
    Move actionType = kNoMove;
    int maxMoveQuant = 0;
};
