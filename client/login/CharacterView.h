#pragma once
// Shows a character in a form, by the children that the form has for it: the figure "Role", the face
// "HeadPic", and the labels and signs of its values.
#include "client/base/ui/CBaseView.h"

class CBasePlayer;
class CRoleAction;
struct rPallet;

class CharacterView final : public CBaseView {
public:
    void Show(const CBasePlayer& player, const rPallet& colors, bool dressed = true);
    void FaceTurnRight(bool bRight);

private:
    Ref<CRoleAction> Role();
    void ShowValues(const CBasePlayer& player);

    Ref<CRoleAction> m_role;
};
