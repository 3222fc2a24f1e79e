#pragma once
// One of the two lists of items that automatic play gets rid of, by selling or by destroying them: five small
// pictures on the page of settings, and this panel, in which they are dragged out of the bag,
// or tapped there twice.
#include "client/base/ui/CBaseView.h"
#include "client/fightui/autoplay/AutoPlaySettings.h"

class CTCY_EquipImage;
class Sprite;

class CUI_AutoThrowForm final : public CBaseView {
public:
    // `pictures` and a digit are the names of the small ones on `page`.
    void Link(Ref<SceneObject> page, const std::string& pictures, bool sells);
    void SetOpen(bool open);

    void OnOpenSetData(const AutoPlaySettings::ItemList& items);
    const AutoPlaySettings::ItemList& Items() const { return TmpThrowIDS; }

private:
    void Add(Ref<CTCY_EquipImage> source);  // in the first free place
    void Drop(size_t index, Ref<CTCY_EquipImage> source);
    void SetFormThrowID(size_t index, uint16_t item);  // an item stands in one place only
    void Show();

    bool m_sells = false;
    AutoPlaySettings::ItemList TmpThrowIDS{};
    std::array<Ref<Sprite>, 5> m_CurThrowItemObjList;
    std::array<Ref<CTCY_EquipImage>, 5> m_TmpThrowItemList;
};
