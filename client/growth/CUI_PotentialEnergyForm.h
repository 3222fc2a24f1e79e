#pragma once
// Raises the potential of the player or of a pet: who there is, what the chosen one has of it, a flame for
// each level, and the material. It follows the records and CPotentialEnergyManager.
#include <array>
#include <string>
#include <vector>

#include "client/base/types/GivenName.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

class CUI_PotentialEnergyForm final : public CBaseForm {
public:
    // With the material of a bag slot, if any, and for the player (0) or the pet with this place in the line.
    void Open(int slot, int order);
    void OnFrame() override;

private:
    struct Target {
        int place = 0, face = 0;  // the NPC whose head it has; 0 for the player's own
        GivenName name;
        int level = 0, potential = 0;
        std::array<int, 5> attributes{};
        bool operator==(const Target&) const = default;
    };
    static std::vector<Target> Targets();

    std::string MyObjName() const override { return "Form_Potential"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;
    void DoClickTarget(int row);
    void DoDetermine();
    void TakeNextMaterial();
    void ShowRow(int row, const Target* target, bool isChosen);
    void ShowChosen(const Target* target);
    void ShowMaterial(uint16_t item, int quantity);

    Watch<std::vector<Target>, int, uint16_t, int> m_shown;
    uint16_t m_item = 0;  // the chosen kind of material
};
