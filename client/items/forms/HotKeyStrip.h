#pragma once
// Six cells in a form that mirror the page of the hot-key bar, which steps back while they show. Keys are set
// by drops, change places by drags, and are cleared by dragging them off.
#include <array>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"
#include "client/hud/THotKey.h"

class CTCY_EquipImage;
class DragItem;
class Sprite;

// On a copy of the template "Prefabs/HotKeyStrip".
class HotKeyStrip final : public CBaseView {
public:
    int Chosen() const { return m_byCurSelectHotGrid; }  // the key that was tapped, 0 for none
    bool isMarkedLast = false;                           // rather than an item
    void ResetHotGridInfo() { Choose(0); }
    int KeyOf(Ref<SceneObject> object) const;  // 0 when it is none of the cells

    void SetHotKey(THotKey content);  // on the chosen key, or else the first free one
    void ClearHotKey(int key);

    void OnLateFrame() override;

private:
    struct Key {
        Ref<DragItem> drag;
        Ref<Sprite> picture;
        Watch<THotKey> drawn;
    };
    void OnCreate() override;
    void OnDisable() override;
    void Choose(int key);
    void onHotDragStart(int key);
    void onHotDragEnd(int key);
    void TakeItem(int key, Ref<CTCY_EquipImage> source);

    std::array<Key, 7> m_keys;  // from 1
    int m_byCurSelectHotGrid = 0;
};
