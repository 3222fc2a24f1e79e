#pragma once
// One article in the mall's list: picture, name, mark, price and the button that buys it.
#include "client/base/ui/CBaseView.h"
#include "client/shop/ShopCatalogue.h"

class ShopTile final : public CBaseView {
public:
    void SetOneShopInfo(const THL_rdImgShopItemInfo& row);

private:
    void ShowPrice();
    void TapPicture();
    void TapButton();

    THL_rdImgShopItemInfo m_row;
};
