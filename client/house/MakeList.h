#pragma once
// The two panels of a machine, on the object of CHouseForm: its recipes, and the materials of the chosen one.
#include <vector>

#include "client/base/data/COneCompoundItemRdData.h"
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"
#include "client/house/Materials.h"

class TextInput;

class MakeList final : public CSingleView<MakeList> {
public:
    bool Open(uint16_t furniture);  // false, and nothing shows, when nothing is made there
    void Close();
    bool IsOpen() const;

    const COneCompoundItemRdData* Recipe() const;  // that is chosen; null for none
    bool ShowsMaterials() const;                   // of that recipe
    // Whether queue, materials and room allow an order; the player is told why not.
    bool CheckOrder();
    void StartMaking();  // by the player's MarkHuman

    void OnFrame() override;

private:
    void OnCreate() override;
    void Choose(int index, bool keepsHistory);
    void ShowRecipes();
    void ShowMaterials(const Materials::Counts& owned);
    Materials CheckStuff() const;
    void StepBack();
    void OpenMaterialMakeForm(uint16_t material);
    void OnBtnMakeUp();
    void DoAskBuyMaterials();
    void ChangeQuant(int step);
    void OnChangeMakeQuantField();
    int Allowed(int batches) const;
    int Quant() const;
    bool CheckMakeMachine() const;
    Subject SameRecipe() const;

    std::vector<COneCompoundItemRdData> CompoundList;  // those that show
    int CompoundIdx = 0;                               // from 1; 0 for none
    int m_bonus = 0;                                   // further harvests
    std::vector<uint16_t> LastFur;                     // the products on the way from material to material
    uint16_t m_machine = 0;
    Watch<uint16_t, int, Materials::Counts> m_shown;
    Ref<SceneObject> Form_MakeList, Form_MakeList2;
    Ref<TextInput> MakeQuantField;
    Rows m_recipes, m_materials;
};
