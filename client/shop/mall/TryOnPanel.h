#pragma once
// The mall's figure of the player, which tries clothes
// and weapons on, and his values with what they would add.
#include <array>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class CRoleAction;
enum class E_Pose;

class TryOnPanel final : public CSingleView<TryOnPanel> {
public:
    void OnClickEquip(uint16_t wItemID);  // puts it on, or takes it off again
    void SetPose(E_Pose pose);

private:
    void OnCreate() override;
    void OnFrame() override;
    void RefreshAddPoint();

    Ref<CRoleAction> m_RoleAct;
    std::array<uint16_t, 7> m_ShopEquip{}, m_worn{};  // by the place: on the figure, and by the player
    Watch<int> m_gold;
    Watch<std::array<uint16_t, 7>, std::array<int, 9>> m_values;
};
