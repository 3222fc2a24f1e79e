#pragma once
// Compounds up to five stacks of the bag into something new, or sets a spar into a piece of equipment. Only
// the server knows the recipes. What comes of it flies from the pot into its cell.
#include "client/craftforms/CraftForm.h"
#include "client/craftforms/CraftRules.h"

class PacketReader;
class SpriteAnimation;

class CUI_ComPoundForm final : public CraftForm {
public:
    void OpenWithSpar(int slot);
    void RevMixMsg(PacketReader& in);
    void RevMagciSparInlay(PacketReader& in);
    void OnFrame() override;

private:
    enum Level { CompSk_Low = 1, CompSk_Middle, CompSk_High };

    std::string MyObjName() const override { return "Form_Compound"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void Choose(int slot) override;

    static Level BestLevel();
    void ShowLevels(bool shown);
    void ChooseCompoundLv(Level level);
    void DoCheck();

    CraftRules::CompoundTable Table() const;
    Things LaidThings() const;
    void ClearMixItem();
    bool CheckTable(const CraftRules::CompoundVerdict& verdict);
    void CheckClickUse();
    void OnCompound();
    void ConformToMixThing(bool isSpecial);

    void StartFlight();
    void EndFlight();

    static constexpr auto kLock = gLockConst::SelectedKind_Compound;
    std::array<ItemSlot, CraftRules::MaxCompoundGrid> CompoundItemAry{
        {{*this, kLock}, {*this, kLock}, {*this, kLock}, {*this, kLock}, {*this, kLock}}};
    Level SelectCompSkIdx = CompSk_Low;
    Ref<ItemCells> m_bag;
    Ref<SpriteAnimation> SprAnimation;
    Ref<Sprite> FlyItem;
    Ref<SceneObject> m_steam, m_tick;
    std::vector<Cell> m_awaited;  // they look empty until the flight has ended, which goes to the last one
    uint16_t MixThingId = 0;      // what waits to fly
};
