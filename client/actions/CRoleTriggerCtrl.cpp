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
    if (sprite != m_cMainSprite) DelSpriteFromList(m_cMainSprite);
    m_cMainSprite = sprite;
    if (sprite) AddSpriteToList(sprite);
}

void CRoleTriggerCtrl::AddSpriteToList(Ref<Sprite> sprite) {
    if (FAllSpritesList.empty()) m_cMainSprite = sprite;
    if (std::ranges::count(FAllSpritesList, sprite) == 0) FAllSpritesList.push_back(sprite);
    m_fitted = {};
}

void CRoleTriggerCtrl::DelSpriteFromList(Ref<Sprite> sprite) {
    std::erase(FAllSpritesList, sprite);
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
    if (const auto trigger = Get<EventTrigger>()) trigger->ClearAll();
}

Ref<Collider> CRoleTriggerCtrl::FCollider() {
    if (!m_cCollider && m_cMainSprite && m_cMainSprite->GetAtlas())
        m_cCollider = Object().GetOrAdd<Collider>();
    return m_cCollider;
}

void CRoleTriggerCtrl::OnLateFrame() {
    const Sprite* main = m_cMainSprite.Get();
    if (main && m_fitted.Changed(main->Picture(), main->GetAtlas(), main->Object().Position(),
                                 main->Object().Scale()))
        UpdateColliderSize();
}

void CRoleTriggerCtrl::UpdateColliderSize() {
    const AtlasPicture* main = m_cMainSprite->PictureData();
    if (!main) return;
    const auto collider = FCollider();
    const Vec3 scale = m_cMainSprite->Object().Scale();
    collider->SetCenter(
        {scale.x * static_cast<float>(main->marginLeft - main->marginRight) / 2,
         scale.y * (static_cast<float>(main->height) / 2 + static_cast<float>(main->marginBottom)) +
             m_cMainSprite->Object().Position().y});
    Vec2 size;
    for (const auto& sprite : FAllSpritesList)
        if (const AtlasPicture* picture = sprite ? sprite->PictureData() : nullptr) {
            size.x = std::max(size.x, sprite->Object().Scale().x * static_cast<float>(picture->width));
            size.y = std::max(size.y, sprite->Object().Scale().y * static_cast<float>(picture->height));
        }
    collider->SetSize(size);
}

void CRoleTriggerCtrl::ChangeSpritesBright(float fVal) {
    for (const auto& sprite : FAllSpritesList) {
        const auto atlas = sprite ? sprite->GetAtlas() : nullptr;
        if (atlas && atlas->GetMaterial()->Shader() == kBrightShader)
            atlas->GetMaterial()->SetFloat("_Bright", fVal);
    }
}
