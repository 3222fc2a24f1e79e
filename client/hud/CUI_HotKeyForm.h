#pragma once
// The hot-key bar: three pages of six places for items and skills, at the lower edge of the main screen. The
// server keeps what lies there and hears of every change.
#include <array>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Requesters.h"
#include "client/base/ui/Watch.h"
#include "client/hud/HotKeyUse.h"
#include "client/hud/THotKey.h"

class DragItem;
class PacketReader;
class Sprite;

class CUI_HotKeyForm final : public CBaseForm {
public:
    static constexpr int kPages = 3, kKeys = 6;  // both count from 1

    // --- What lies there. These are about the page that shows.
    THotKey GetHotKeyAry(int key) const;
    int GetEmptyHotKeyIndex() const;  // 0 for none
    // Puts something on a key, the chosen one unless told otherwise.
    // The player hears whether it may lie there.
    bool SetHotKey(THotKey content, int key = 0);
    void ClearHotKey(int key);
    void SwapKeys(int from, int to);
    // Whether the fighter for whom the bar shows can do it; outside fights, the player or any pet.
    bool IsCanUse(THotKey content) const;
    void NextHotPage() { TurnPage(1); }
    void PreHotPage() { TurnPage(-1); }

    void ReceiveData(PacketReader& in);
    void ShowHotImg(int fighter);  // 0 the player, 1 to 4 a pet
    void RefresHotImg();
    static void ShowIcon(Ref<Sprite> icon, THotKey content, bool usable);
    // The bar is out of sight and reach while a form covers it; for <CoversHotKeys/>.
    void StepBack(Ref<Tracked> forWhom, bool back);
    // It lies above all forms, but below them while a shade makes them dark; for <ShadesHotKeys/>.
    void StepBelow(Ref<Tracked> shade, bool below);

    HotKeyUse Use;  // what a tap does, and what the player still has to choose for it

    // --- In a fight it is smaller, and moves with the panel at the lower edge.
    void ChangeToFightBottomUI(int shift);
    void ReturnToDefaultParent();

private:
    struct Key {
        Ref<Sprite> icon;
        Ref<SceneObject> mark;
        Ref<DragItem> drag;
    };

    std::string MyObjName() const override { return "Form_HotKey"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnThingsChange() override { OnAppearDo(); }
    void OnFrame() override;
    void Minimize() { ShowWhole(false); }
    void Maxmize() { ShowWhole(true); }
    void ShowWhole(bool whole);
    static bool IsBeyondFighter(THotKey content);
    void TurnPage(int step);
    void ShowSelectedGrid(int key);
    void onClickDo(int key);
    void onMainFormHotDragStart(int key);
    void onMainFormHotDragEnd(int key);
    void Put(THotKey content, int key);
    void UpdatPos(int shift, bool inFight);
    void UpdateDepth();

    using Page = std::array<THotKey, 9>;  // the server may keep more keys than the bar shows
    std::array<Page, kPages + 1> HotKeyAry{};
    std::array<Key, kKeys + 1> m_keys;
    int m_iCurrentPage = 1;
    int m_byCurrSelectedIdx = 0;  // the key that was tapped last; marked while one chooses whom it is for
    int m_iTempFightFIndex = 0;   // for whom it shows
    int m_OldBottomPos = 0;       // from the lower edge of the screen, outside fights
    Watch<bool> m_fights;
    Requesters m_mirrors, m_shades;
    bool m_liesInFight = false;
    bool bMaxmize = true;
};
