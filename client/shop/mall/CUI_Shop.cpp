/*
 * Shows the item mall page by page. SetVisible picks the page, SetShowMenu switches the parts that
 * belong to it, ChooseShop picks points or bonus, and FillList copies the matching rows from the
 * catalogue into tiles. OnFrame compares the catalogue's revision and the balances with those last
 * shown and refreshes what differs. The game room takes its entries from the buttons in the scene.
 * The chosen page is kept apart from the form's objects, so it can be set before they exist.
 */
#include "client/shop/mall/CUI_Shop.h"

#include "client/activities/games/CSportManage.h"
#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/E_Pose.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/HintMarks.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/shop/CLuckyBagManager.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/mall/BeatPanel.h"
#include "client/shop/mall/LuckyBagPanel.h"
#include "client/shop/mall/PurchasePanel.h"
#include "client/shop/mall/ShopTile.h"
#include "client/shop/mall/TryOnPanel.h"
#include "client/shop/topup/CUI_Exchange.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;

namespace {

constexpr int kTilesInRow = 2;
constexpr uint16_t kBeatHammer = 30101, kTokens[] = {34007, 34008};

// Using the hammer opens the mall at the smithy. The page must be set before Appear, since
// SetVisible reads it and then clears it.
const ItemUses kUses{{UseStep::Special, {kBeatHammer}, [](const ItemUse& use) {
                          Form<CUI_Shop>()->ExchangeToShop = CUI_Shop::Beat;
                          Form<CUI_Shop>()->Appear();
                          use.CloseBag();
                      }}};

}  // namespace

void CUI_Shop::SetVisible(bool visible) {
    SetCloseDestroyed(true);
    // A mall that is already open keeps its page unless another was asked for; one that opens
    // afresh starts with the offers.
    if (visible && (ExchangeToShop || !Visible())) {
        if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseAtlasBeforeOpenForm(false);
        m_iCurrentShopType = ExchangeToShop ? ExchangeToShop : Offers;
        if (!Visible()) m_bonusShop = false;  // its switch is new, too
        Manager<HintMarks>()->SetRedHint(HintMarks::Shop, false);
    }
    // The request serves once, and hiding the mall drops it as well.
    ExchangeToShop = 0;
    CUI_ItemGridForm::SetVisible(visible);
    const auto loading = Manager<CLoadingAnimManager>();
    // The loading sign stands while the form's objects are missing; OnCreateDo takes it away.
    visible && !FShowObj() ? loading->NeedShowLoadAdd(this) : loading->NeedShowLoadRemove(this);
}

void CUI_Shop::OnCreateDo() {
    const auto whenOn = [this](const std::string& name, Callback chosen) {
        if (const auto toggle = Child<Toggle>(name))
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, [chosen](Ref<Toggle> changed) {
                // A toggle reports being switched off, too. Acting on that would bring back the
                // page that is being left.
                if (changed->Value()) chosen();
            }));
    };
    for (int page = Offers; page <= ItemExchange; ++page)
        whenOn("Tab_" + std::to_string(page), Callback::To(this, &CUI_Shop::SetShowMenu, page));
    whenOn("Toggle_Points", Callback::To(this, &CUI_Shop::ChooseShop, false));
    whenOn("Toggle_Bonus", Callback::To(this, &CUI_Shop::ChooseShop, true));
    OnClick("Btn_CloseShop", &CUI_Shop::Disappear);
    OnClick("Btn_Playground", &CUI_Shop::SetShowMenu, int{GameRoom});
    DimUnless::On(Child("Btn_Playground"), [this] { return m_iCurrentShopType != GameRoom; });
    if (const auto button = Child<Button>("Btn_TopUp"))
        button->onClick.Set(Callback::To(Form<CUI_Exchange>(), &CUI_Exchange::CheckIsMember));
    if (const auto button = Child<Button>("Btn_OtherWays"))
        button->onClick.Set(Callback::To(Form<CUI_Exchange>(), &CUI_Exchange::Appear));

    if (const auto panel = Child("TryOn")) panel->Add<TryOnPanel>();
    if (const auto panel = Child("Purchase")) panel->Add<PurchasePanel>();
    if (const auto panel = Child("LuckyBag")) panel->Add<LuckyBagPanel>();
    if (const auto panel = Child("Beat")) panel->Add<BeatPanel>();
    SetUpGameRoom();
    // The labels are new, so the balances have to count as unseen, or unchanged numbers would not
    // be written into them.
    m_balances = {};
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(this);
}

void CUI_Shop::OnAppearDo() { SetShowMenu(m_iCurrentShopType); }

void CUI_Shop::OnClose() { Manager<CShoppingManager>()->ForgetBeat(); }

void CUI_Shop::SetShowMenu(int page) {
    // Nothing can be switched yet, and the page isn't noted either. OnAppearDo comes here with the
    // one that SetVisible chose.
    if (!FShowObj()) return;
    m_iCurrentShopType = page;
    Form<CUI_PopInfo>()->PopInfoClose();
    for (int each = Offers; each <= ItemExchange; ++each) {
        // Set silently, as a report from the tab would lead straight back into this method.
        if (const auto tab = Child<Toggle>("Tab_" + std::to_string(each))) tab->SetSilently(each == page);
        SetGOActive(Child("Note_" + std::to_string(each)), each == page);
    }
    SetGOActive(Child("TryOn"), page != Beat);
    SetGOActive(Child("Banner"), page != Beat);
    SetGOActive(Child("Beat"), page == Beat);
    SetGOActive(Child("GameRoom"), page == GameRoom);
    SetGOActive(Child("List"), page != Beat && page != GameRoom);
    // Pages 1 to 5 exist for points and for bonus, so the switch between the two belongs to them.
    SetGOActive(Child("Shops"), page <= Home);
    SetGOActive(Child("Icon_GamePoint"), page != Purple);
    SetGOActive(Child("Icon_PurplePoint"), page == Purple);

    if (const auto panel = BeatPanel::Instance(); panel && page == Beat) panel->Open();
    // The test against Clothes relies on the order of Page: Offers and Clothes stand, Weapons gets
    // the ready pose, and the list pages after it sit.
    if (const auto panel = TryOnPanel::Instance(); panel && page != Beat && page != GameRoom)
        panel->SetPose(page <= Clothes ? E_Pose::Stand : page == Weapons ? E_Pose::Prepare : E_Pose::Sit);
    FreshTokenInfo();
    ChooseShop(m_bonusShop);
}

// Sends the list back to its start. A refill from OnFrame goes to FillList directly and doesn't
// ask for that.
void CUI_Shop::ChooseShop(bool bonus) {
    m_bonusShop = bonus;
    FillList();
    if (const auto list = Child<ScrollRows>("List")) list->ToStart();
}

void CUI_Shop::FillList() {
    const ShopCatalogue& catalogue = Manager<CShoppingManager>()->Catalogue;
    // Notes the revision that is about to be drawn, so that OnFrame doesn't fill the list a second
    // time for it.
    m_catalogue.Changed(catalogue.Revision());
    const int page = m_iCurrentShopType;
    // The purple and exchange pages have a shop of their own. They pass over m_bonusShop without
    // changing it, so the choice still holds when the player returns to the other pages.
    const ShopKind shop = page == Purple         ? ShopKind::Purple
                          : page == ItemExchange ? ShopKind::Items
                          : m_bonusShop          ? ShopKind::Bonus
                                                 : ShopKind::Points;
    // The smithy and the game room get no rows, which hides the scroll bar, but they must not show
    // the note about an empty list.
    const bool listed = page != Beat && page != GameRoom;
    m_rows = listed ? catalogue.OnSale(shop, page) : ShopCatalogue::Menu();
    SetGOActive(Child("Label_Empty"), listed && m_rows.empty());
    SetGOActive(Child("Scroll_Bar"), !m_rows.empty());

    const auto list = Child<ScrollRows>("List");
    if (!list) return;
    const int count = static_cast<int>(m_rows.size());
    // Lines are rounded up: five rows give (5 + 2 - 1) / 2 = 3. In the last line index 4 fills the
    // first tile, while index 5 is past the end and hides the second.
    list->Fill((count + kTilesInRow - 1) / kTilesInRow, [this, count](Ref<SceneObject> row, int line) {
        for (int column = 0; column < kTilesInRow; ++column) {
            const int index = line * kTilesInRow + column;
            const auto tile = row->Child("Tile" + std::to_string(column + 1));
            SetGOActive(tile, index < count);
            if (tile && index < count) tile->GetOrAdd<ShopTile>()->SetOneShopInfo(m_rows[index]);
        }
    });
}

void CUI_Shop::OnFrame() {
    if (!Visible() || !FShowObj()) return;
    const CShoppingManager& shop = *Manager<CShoppingManager>();
    if (m_catalogue.Changed(shop.Catalogue.Revision())) FillList();
    if (m_iCurrentShopType == GameRoom) ShowOpenGames();
    // A change of page needs no refresh of its own here: a different number is noticed by the
    // watch, and an equal one reads the same.
    const uint32_t points = m_iCurrentShopType == Purple ? shop.PurplePoint() : shop.SavePoint();
    if (!m_balances.Changed(points, shop.SaveShopBonus())) return;
    SetLabelShow(Child<Label>("Label_Points"), std::to_string(points));
    SetLabelShow(Child<Label>("Label_Bonus"), std::to_string(shop.SaveShopBonus()));
}

void CUI_Shop::OnClickBagItem(uint16_t item) {
    Manager<CLuckyBagManager>()->SendCheckLuckyBagVer(item, Child<LuckyBagPanel>("LuckyBag"));
}

// --- The game room

void CUI_Shop::SetUpGameRoom() {
    // Runs for each newly made form, so the buttons of the former one have to go first.
    m_games.clear();
    const auto room = Child("GameRoom");
    if (!room) return;
    constexpr std::string_view kEntry = "Info_";
    for (const Ref<Button>& entry : room->GetAllBelow<Button>()) {
        const std::string& name = entry->Object().Name();
        // A button named Info_3 is the entry of kind 3. One with another name, or without a number
        // after it, is left alone.
        const auto kind =
            name.starts_with(kEntry) ? ParseNumber<uint8_t>(name.substr(kEntry.size())) : std::nullopt;
        if (!kind) continue;
        m_games.emplace_back(entry, *kind);
        entry->onClick.Set(Callback::To(this, &CUI_Shop::DoOpenMiniGame, *kind));
    }
}

// The server may open and close them at any time.
void CUI_Shop::ShowOpenGames() {
    bool any = false;
    for (const auto& [entry, kind] : m_games) {
        const bool isOpen = Manager<CSportManage>()->IsOpenSport(kind);
        SetGOActive(entry, isOpen);
        any |= isOpen;
    }
    SetGOActive(Child("GameRoom/Label_NoGames"), !any);
}

void CUI_Shop::FreshTokenInfo() {
    // The labels count from 1: 34007 goes to Label_Token1 and 34008 to Label_Token2.
    for (const int i : {0, 1})
        SetLabelShow(Child<Label>("Label_Token" + std::to_string(i + 1)),
                     std::to_string(CThingManage::GetAllQuant(kTokens[i], true)));
}

void CUI_Shop::DoOpenMiniGame(uint8_t byKind) {
    // The kind goes out as a single byte. Nothing is opened here, and the mall stays on its page.
    Manager<CConnect>()->SedMessage(75, 4, PacketWriter().Write<uint8_t>(byKind));
}
