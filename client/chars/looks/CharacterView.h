#pragma once
// Shows a character in a form, by the children that the form has for it: the figure "Role", the face
// "HeadPic", and the labels and signs of its values.
#include "client/base/ui/CBaseView.h"

class CBasePlayer;
class CRoleAction;
class PlayerFace;
struct rPallet;

class CharacterView final : public CBaseView {
public:
    static CharacterView& Of(SceneObject& form, const char* face = "HeadPic");  // adds one the first time

    // In the own body, whichever it has now.
    void Show(const CBasePlayer& player);
    void Show(const CBasePlayer& player, const rPallet& colors, bool dressed = true);
    void Recolor(const rPallet& colors);  // costs little, and no memory
    void FaceTurnRight(bool bRight);

private:
    Ref<CRoleAction> Role();
    void ShowValues(const CBasePlayer& player);

    Ref<CRoleAction> m_role;
    Ref<PlayerFace> m_face;
    const char* m_faceName = "HeadPic";
};
