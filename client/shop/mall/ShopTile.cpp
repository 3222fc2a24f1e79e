/*
 * Fills one tile of the mall's list from a catalogue row and passes its taps on to other panels.
 * SetOneShopInfo keeps a copy of the row, writes name, picture and mark, then lets ShowPrice
 * choose one of five buttons by shop kind, limit and special price. The tap handlers read the kept
 * row, so the tile has to be filled before it is tapped.
 */
#include "client/shop/mall/ShopTile.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/UIHandle.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/GoodsText.h"
#include "client/shop/mall/CUI_Shop.h"
#include "client/shop/mall/PurchasePanel.h"
#include "client/shop/mall/TryOnPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace g_Func;
using gString::STR;
using Row = THL_rdImgShopItemInfo;

namespace {

constexpr int kUses = 72199, kPrice = 1900022;
constexpr int kPictureBox = 48, kFurnitureBox = 40;

// A pack counts the pieces in its row, any other article the uses of the item itself. A pack with
// Quant 5 adds "(5", the text for pieces and ")"; a count of 0 leaves the bare name.
std::string TitleOf(const Row& row, const COneItemData& item) {
    const bool pack = row.Item_Kind == Row::Packs;
    const int number = pack ? row.Quant : item.UseCount;
    return item.Name.Str() +
           (number ? "(" + std::to_string(number) + STR(pack ? Texts::kPieces : kUses) + ")" : "");
}

std::string MarkOf(const Row& row) {  // empty for none
    // A rebate below 100 goes before the badge. The division drops the last digit, so 80 and 85
    // both give Icon_Abate_8.
    if (row.Rebate < 100) return "Icon_Abate_" + std::to_string(row.Rebate / 10);
    return GoodsBadge(row.LogKind);
}

bool IsWorn(const Row& row) { return row.Item_Kind == Row::Weapons || row.Item_Kind == Row::Clothes; }

}  // namespace

void ShopTile::SetOneShopInfo(const Row& row) {
    m_row = row;
    const CItemDataManager& items = *DataMgrs::ItemData;
    const COneItemData& item = items.GetOneItem(row.Id);
    SetLabelShow(Child<Label>("Label_Name"), TitleOf(row, item));
    SetLabelShow(Child<Label>("Label_Desc"), GetGoodsDesc(item));
    ShowItemIcon(Child<Sprite>("Icon"), row.Id, row.Item_Kind == Row::Home ? kFurnitureBox : kPictureBox);
    const bool canLook = items.IsLuckyBag(row.Id) || IsWorn(row);
    SetGOActive(Child("CanLook"), canLook);
    OnClick("Btn_Picture", &ShopTile::TapPicture);
    if (const auto picture = Child<Button>("Btn_Picture")) picture->SetUsable(canLook);

    const std::string mark = MarkOf(row);
    SetGOActive(Child("Kind"), !mark.empty());
    if (!mark.empty()) SetspriteName(Child<Sprite>("Kind"), mark);
    ShowPrice();
}

void ShopTile::ShowPrice() {
    const ShopCatalogue& catalogue = Manager<CShoppingManager>()->Catalogue;
    const ShopCatalogue::Price price = catalogue.PriceOf(m_row);
    const bool forItems = m_row.shop == ShopKind::Items;
    const bool usedUp = forItems                         ? catalogue.GetExchangeLimit(m_row.SIdx)
                        : m_row.shop == ShopKind::Purple ? catalogue.GetPurpleBuyInfo(m_row.SIdx)
                                                         : catalogue.CheckIsReachLimit(m_row.SIdx);
    SetGOActive(Child("Special"), price.special);
    SetGOActive(Child("Usual"), price.now < price.usual);
    SetLabelShow(Child<Label>("Label_Usual"), std::to_string(price.usual));

    // A limit that is used up outranks a special price, and an exchange never looks at the special
    // price at all.
    const std::string_view shown = forItems ? (usedUp ? "Btn_ExchangeGray" : "Btn_Exchange")
                                   : usedUp ? "Btn_BuyGray"
                                            : (price.special ? "Btn_Special" : "Btn_Buy");
    // The tile may be filled again with another row, so the buttons that do not apply are hidden
    // each time.
    for (const char* name : {"Btn_Buy", "Btn_Special", "Btn_BuyGray", "Btn_Exchange", "Btn_ExchangeGray"})
        SetGOActive(Child(name), name == shown);
    OnClick(shown, &ShopTile::TapButton);
    // An exchange has to leave here: the names below are picked by the number of the shop kind,
    // and there is none for Items.
    if (forItems) return;
    constexpr const char* kCurrencies[] = {"Points", "Bonus", "Purple"};
    SetLabelShow(GetChildComponent<Label>(Child(shown), "Label"), STR(kPrice, price.now));
    SetspriteNameAndNoSnap(GetChildComponent<Sprite>(Child(shown), "Currency"),
                           kCurrencies[static_cast<int>(m_row.shop)]);
}

void ShopTile::TapPicture() {
    // A lucky bag opens its own view in the mall; what is worn goes to the try-on panel, if there
    // is one.
    if (DataMgrs::ItemData->IsLuckyBag(m_row.Id))
        Form<CUI_Shop>()->OnClickBagItem(m_row.Id);
    else if (const auto panel = TryOnPanel::Instance(); panel && IsWorn(m_row))
        panel->OnClickEquip(m_row.Id);
}

void ShopTile::TapButton() {
    if (const auto panel = PurchasePanel::Instance()) panel->Offer(m_row);
}
