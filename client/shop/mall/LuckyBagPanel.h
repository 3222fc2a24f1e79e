#pragma once
// Lists what a lucky bag may hold and with which chances. Each form that offers such bags has one.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"

class LuckyBagPanel final : public CBaseView {
public:
    void OpenBag(uint16_t wItemID);  // nothing for one whose contents aren't known

private:
    void OnCreate() override;
    void CloseBag() { Object().SetActive(false); }

    Rows m_BagList;
};
