#pragma once
// Makes a figure tappable: keeps a collider around its pictures, and brightens them under the pointer.
#include <vector>

#include "client/base/ui/Watch.h"
#include "engine/core/SceneObject.h"

class Atlas;
class Collider;
class Sprite;

enum class E_TriggerAddType { onHoverOver, onHoverOut, onClick };

class CRoleTriggerCtrl final : public Component {
public:
    // The collider follows this one's frames and atlases by itself, and is as large as the largest of all.
    Ref<Sprite> MainSprite() const { return m_mainSprite; }
    void SetMainSprite(Ref<Sprite> sprite);
    void AddSpriteToList(Ref<Sprite> sprite);  // the first one is the main one
    void DelSpriteFromList(Ref<Sprite> sprite);

    void AddTrigger(E_TriggerAddType eType, Callback call);
    Ref<Collider> FCollider();  // empty until the main sprite has an atlas
    void TakeTapsAtOnce();      // until then where a person would stand; a slow line may take minutes
    void ChangeSpritesBright(float fVal);

private:
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnDestroy() override;
    void UpdateColliderSize();

    Ref<Sprite> m_mainSprite;
    std::vector<Ref<Sprite>> m_sprites;
    Ref<Collider> m_collider;
    Watch<std::string, Ref<Atlas>, Vec3, Vec3> m_fitted;  // the main picture, its place and scale
};
