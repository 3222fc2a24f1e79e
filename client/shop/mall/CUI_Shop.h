#pragma once
// The item mall: its tabs, its list of tiles and the balances. It follows the shop's model by itself; the
// panels beside and over the list are classes of their own.
#include "client/base/ui/Watch.h"
#include "client/items/forms/CUI_ItemGridForm.h"
#include "client/shop/ShopCatalogue.h"

class CUI_Shop final : public CUI_ItemGridForm {
public:
    enum Page { Offers = 1, Clothes, Weapons, Things, Home, Beat, Purple, GameRoom, ItemExchange };

    void SetShowMenu(int page);
    void OnClickBagItem(uint16_t item);
    void SetVisible(bool visible) override;
    void OnFrame() override;

    int ExchangeToShop = 0;  // the page on which it opens the next time, if not the first
    void FreshTokenInfo();   // the tickets and coins that the game room shows

private:
    std::string MyObjName() const override { return "Form_Shop"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void OnThingsChange() override { FreshTokenInfo(); }

    void ChooseShop(bool bonus);
    void FillList();
    void SetUpGameRoom();
    void ShowOpenGames();
    void DoOpenMiniGame(uint8_t byKind);

    int m_iCurrentShopType = Offers;
    bool m_bonusShop = false;
    ShopCatalogue::Menu m_rows;                            // of the page
    std::vector<std::pair<Ref<Button>, uint8_t>> m_games;  // the entries of the game room, and their kinds
    Watch<unsigned> m_catalogue;
    Watch<uint32_t, int32_t> m_balances;
};
