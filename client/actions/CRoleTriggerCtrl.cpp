/*
 * Fits one collider around the sprites of a figure and changes their brightness as the pointer
 * comes and goes. A change to the list clears m_fitted, so that OnLateFrame fits the collider
 * anew, as it does when the main sprite's picture, atlas, place or scale changes. The main sprite
 * sets the centre, and all sprites in the list together set the size.
 */
#include "client/actions/CRoleTriggerCtrl.h"

#include <algorithm>

#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"

static const TypeName<CRoleTriggerCtrl> kName;

namespace {
constexpr std::string_view kBrightShader = "Unlit/Transparent Colored Bright";
constexpr float kUnderPointer = 1.5f;
}  // namespace

void CRoleTriggerCtrl::SetMainSprite(Ref<Sprite> sprite) {
    // The former main sprite leaves the list too, so it no longer counts for the size. With an
    // empty reference, the others stay but there is no main one.
    if (sprite != m_mainSprite) DelSpriteFromList(m_mainSprite);
    m_mainSprite = sprite;
    if (sprite) AddSpriteToList(sprite);
}

void CRoleTriggerCtrl::AddSpriteToList(Ref<Sprite> sprite) {
    if (m_sprites.empty()) m_mainSprite = sprite;
    if (std::ranges::count(m_sprites, sprite) == 0) m_sprites.push_back(sprite);
    m_fitted = {};
}

void CRoleTriggerCtrl::DelSpriteFromList(Ref<Sprite> sprite) {
    std::erase(m_sprites, sprite);
    m_fitted = {};
}

void CRoleTriggerCtrl::AddTrigger(E_TriggerAddType eType, Callback call) {
    const auto trigger = Object().GetOrAdd<EventTrigger>();
    switch (eType) {
        case E_TriggerAddType::onHoverOver:
            return trigger->onHoverOver.Add(std::move(call));
        case E_TriggerAddType::onHoverOut:
            return trigger->onHoverOut.Add(std::move(call));
        case E_TriggerAddType::onClick:
            return trigger->onClick.Add(std::move(call));
    }
}

void CRoleTriggerCtrl::OnStart() {
    AddTrigger(E_TriggerAddType::onHoverOver,
               Callback::To(this, &CRoleTriggerCtrl::ChangeSpritesBright, kUnderPointer));
    AddTrigger(E_TriggerAddType::onHoverOut, Callback::To(this, &CRoleTriggerCtrl::ChangeSpritesBright, 1.f));
}

// The material is that of all figures of this look, and the pointer may never leave this one.
void CRoleTriggerCtrl::OnDisable() { ChangeSpritesBright(1); }

// The trigger stays, so that the figure can be made tappable again.
void CRoleTriggerCtrl::OnDestroy() {
    if (Object().Ending()) return;
    Destroy(Get<Collider>());
    // The trigger outlives this component, so it must not keep callbacks to it. This removes those
    // added by others as well.
    if (const auto trigger = Get<EventTrigger>()) trigger->ClearAll();
}

Ref<Collider> CRoleTriggerCtrl::FCollider() {
    // Once made, the collider is returned even if the main sprite loses its atlas.
    if (!m_collider && m_mainSprite && m_mainSprite->GetAtlas()) m_collider = Object().GetOrAdd<Collider>();
    return m_collider;
}

void CRoleTriggerCtrl::TakeTapsAtOnce() {
    if (FCollider()) return;
    m_collider = Object().GetOrAdd<Collider>();
    // Reaches from 0 to 100 in height and 35 to either side, until OnLateFrame can fit it to a
    // picture.
    m_collider->SetCenter({0, 50});
    m_collider->SetSize({70, 100});
}

void CRoleTriggerCtrl::OnLateFrame() {
    const Sprite* main = m_mainSprite.Get();
    if (main && m_fitted.Changed(main->Picture(), main->GetAtlas(), main->Object().Position(),
                                 main->Object().Scale()))
        UpdateColliderSize();
}

void CRoleTriggerCtrl::UpdateColliderSize() {
    const AtlasPicture* main = m_mainSprite->PictureData();
    if (!main) return;
    const auto collider = FCollider();
    const Vec3 scale = m_mainSprite->Object().Scale();
    // Unequal margins move the centre: 10 on the left and 30 on the right give -10 at scale 1.
    collider->SetCenter(
        {scale.x * static_cast<float>(main->marginLeft - main->marginRight) / 2,
         scale.y * (static_cast<float>(main->height) / 2 + static_cast<float>(main->marginBottom)) +
             m_mainSprite->Object().Position().y});
    Vec2 size;
    for (const auto& sprite : m_sprites)
        if (const AtlasPicture* picture = sprite ? sprite->PictureData() : nullptr) {
            // Width and height are taken separately, so pictures of 40 by 90 and 60 by 50 give 60
            // by 90.
            size.x = std::max(size.x, sprite->Object().Scale().x * static_cast<float>(picture->width));
            size.y = std::max(size.y, sprite->Object().Scale().y * static_cast<float>(picture->height));
        }
    collider->SetSize(size);
}

void CRoleTriggerCtrl::ChangeSpritesBright(float fVal) {
    for (const auto& sprite : m_sprites) {
        const auto atlas = sprite ? sprite->GetAtlas() : nullptr;
        // Materials with another shader are left alone, such as those whose hue was changed by
        // CRoleAction.
        if (atlas && atlas->GetMaterial()->Shader() == kBrightShader)
            atlas->GetMaterial()->SetFloat("_Bright", fVal);
    }
}
