#pragma once
// Moves pets between a bed and the player, and lets those that live there out or calls them back.
#include <array>
#include <set>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

struct FNpcRdBuf;

class CBedStorageNpcForm final : public CBaseForm {
public:
    void Open(uint16_t bed);
    void OnFrame() override;

private:
    static constexpr int kRows = 4;  // of each side

    std::string MyObjName() const override { return "Form_BedStorageNpc"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    int SlotAt(int place) const;  // of the pet that lies there, 0 for none
    const FNpcRdBuf& PetAt(int place) const;
    Ref<SceneObject> Row(bool onBed, int number);
    void Select(bool onBed, int number);
    void PutIn();
    void TakeOut();
    void ChangeCheckBoxDo(int place);

    uint16_t furidx = 0;
    std::array<std::set<int>, 2> m_selected;  // followers, and places of the bed
    Watch<std::array<int, 3 * kRows>> m_pets;
};
