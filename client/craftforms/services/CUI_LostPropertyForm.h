#pragma once
// Lists lost equipment, six pieces a page, and asks for those that the player ticks.
#include <vector>

#include "client/base/ui/Pages.h"
#include "client/items/forms/CUI_ItemGridForm.h"

struct rLostEquipInfo;

class CUI_LostPropertyForm final : public CUI_ItemGridForm {
public:
    void OpenInEvent();  // does nothing outside one

private:
    static constexpr int C_CountPerPage = 6;

    std::string MyObjName() const override { return "Form_LostProperty"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override { m_SelectIdxList.clear(); }
    const rLostEquipInfo* PieceIn(int row) const;
    void FreshItemInfo();

    void TurnPage(int by);
    void DoSelect(int row);
    void DoGetBack();
    void DoOk();

    Pages m_pages{C_CountPerPage};
    std::vector<int32_t> m_SelectIdxList;  // the server's numbers, in the order of ticking
};
