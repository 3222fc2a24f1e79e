#pragma once
// The bag beside the page of a character, the player or one of his pets: what it wears, and its values.
#include <array>

#include "client/items/forms/CUI_ItemGridForm.h"

class CFollowNpc;
class HotKeyStrip;
class StatPoints;

class CUI_ItemForm final : public CUI_ItemGridForm {
public:
    static constexpr int kShownCharacter = 99;

    // --- Whom the page shows. Pets are named by their place in the line, the player is 0.
    int currentPlayer() const;         // without a page: the player, or in a fight whose turn it is
    Ref<CFollowNpc> FocusHum() const;  // empty for the player
    void SetCurrentHum(int order);
    void TogglePage(int order);   // opens the bag at it, or closes the bag if it shows
    void Open();                  // or brings it to the front; its things are in sight
    uint8_t FightInfoPlayer = 0;  // whose turn it is in a fight

    // Does with the item what it is good for (ItemUse.h). Slot 0 is the chosen one.
    void UseItem(int slot, int followerOrder = kShownCharacter);
    uint8_t m_byUseNo() const;  // the chosen slot of the bag, 0 for none
    // Another form lets the player pick an item here: it gets each tapped slot first, and answers true when
    // that has settled the tap. It holds until the bag closes.
    std::function<bool(int slot)> pickItem;

    void TriggerAppear() override;

private:
    using Cell = Ref<CTCY_EquipImage>;
    enum class E_UIType { LP = 1, RP, All };  // the character alone, the bag alone, both

    std::string MyObjName() const override { return "Form_Equipment"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void LinkBag();
    void LinkWorn();
    void ShowPart(E_UIType type);
    void OpenWithPart(E_UIType part);  // this one is in sight then
    void ShowNextCharacter();
    void ShowPrevCharacter();

    void SetUseItemInfo(Cell cell);
    void onClickEquipItem(Cell cell);
    void UseChosen(ChosenThing thing);
    void SetItemHotKey(ChosenThing thing);
    void TakeOffEquipment(ChosenThing worn);
    void OpenEquipStrengthenUI(ChosenThing thing, bool isWorn);
    void OnPressSellItemBtn();
    void B4DeleteItemCheck();
    void DoCheck();
    void ShowQuantCheckBox();

    void DoOpenPotenialForm();
    void DoOpenTransportForm();
    void OpneResourse();
    void DoSaveToReSystem(int slot);

    Ref<CFollowNpc> m_pet;
    Ref<ItemCells> m_bag;
    Ref<HotKeyStrip> m_keys;
    Ref<StatPoints> m_points;
    E_UIType UIType = E_UIType::All;
};
