#pragma once
// Tells about an item, beside the form in which the player has tapped it. There is one for the whole client.
#include <optional>

#include "client/base/ui/CBaseForm.h"
#include "client/items/CBaseThing.h"

class Label;
class Toggle;
class Widget;
enum class E_PopInfoShowkind : uint8_t;

// What the tapped place tells. The buttons are those that have something to do.
struct PopItem {
    uint16_t item = 0;
    ThingState state;
    Ref<Toggle> selection;  // of the place; goes off when the box closes
    Callback use, takeOff, strengthen;
    Callback setHotKey;    // the box stays open
    bool recover = false;  // what the player would use is already in use, and comes back by the same button
};

class CUI_PopInfo final : public CBaseForm {
public:
    void ShowPopItemInfo(const PopItem& item, E_PopInfoShowkind kind, bool onRight);
    void ShowPopMakeThingInfo(uint16_t item, Vec2 topLeft);  // what there is to know before making one
    void ShowPopOfferInfo(uint16_t item, Vec2 topLeft);      // before getting one
    void MoveTo(Vec2 topLeft) { m_topLeft = topLeft; }       // for the kinds that have no place of their own
    void PopInfoClose() { Disappear(); }
    void Disappear() override;
    void ClosePopInfoIfToggle(Ref<Toggle> selection);  // the place was deselected
    void OnFrame() override;

    void ChangeUseBtnSprToRecover(bool recover);  // while the box shows

private:
    std::string MyObjName() const override { return "PopInfo"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void SetItemHotKey();
    void ShowAt(Vec2 topLeft, std::string text);
    void ShowText(std::string text);
    void Answer(Callback PopItem::* action);

    Ref<Widget> PopInfoSprite;
    Ref<Label> PopInfoLabel;
    std::optional<Ref<SceneObject>> m_window;  // beside which it stands
    PopItem m_item;
    std::string m_text;
    Vec2 m_topLeft;
};
