#pragma once
// A merchant's store: the player gathers up to ten slots from its list and buys them at once, for gold or, at
// an activity's exchange, for an item. A store for gold lasts only as long as its merchant's event.
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"
#include "client/shop/stores/E_NpcStoreKind.h"

class CUI_NpcStoreForm final : public CBaseForm {
public:
    void OpenStore(E_NpcStoreKind kind, const std::vector<uint16_t>& items);
    void OpenExchange(uint16_t wNpcID);  // within its activity's time
    void Disappear() override;
    void OnFrame() override;

private:
    struct Article {
        uint16_t item;
        int price;
        int quantity = 1;  // that an exchange gives
    };
    struct Choice {
        int article;  // its place in the list, from 0
        int quantity;
    };

    std::string MyObjName() const override {
        return IsExchange() ? "Form_ActivityExchange" : "Form_NpcStore";
    }
    void OnCreateDo() override;
    void OnAppearDo() override;
    bool IsExchange() const { return m_kind == E_NpcStoreKind::Exchange; }
    void Open(E_NpcStoreKind kind, std::vector<Article> articles);
    void ShowArticle(Ref<SceneObject> row, int index);
    void ShowSelection();
    void ShowCurrency();
    void OnArticleTap(int article);
    Choice* SlotWithRoom(int article);  // a slot that has it, and room for more
    void Choose(int article, int quantity);
    void RemoveSlot(int slot);
    void ResetSelection();
    int64_t TotalPrice() const;
    int Funds() const;
    void OnClickBuy();

    E_NpcStoreKind m_kind = E_NpcStoreKind::Thing;
    std::vector<Article> m_articles;
    std::vector<Choice> m_chosen;
    int m_lastTapped = -1, m_timesTapped = 0;
    uint8_t m_exchange = 0;
    uint16_t m_currency = 0;
    Rows m_rows;
    Watch<int> m_funds;
};
