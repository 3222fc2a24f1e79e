/*
 * Leaves a trail behind a figure. OnFrame counts a timer down and has LeaveCopy build a still copy
 * of the figure's sprites; the copies wait in m_Shadows, grow fainter with each frame and are then
 * destroyed. The parent has to be set before Play(true), which without one acts as a stop.
 */
#include "client/fight/show/CFadeShadow.h"

#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

static const TypeName<CFadeShadow> kName;

void CFadeShadow::Play(bool bPlay) {
    m_bIsPlaying = bPlay && m_ParentTransForm;
    if (m_bIsPlaying) return;
    m_fCDTime = C_IntervalCD;
    for (const auto& shadow : std::exchange(m_Shadows, {}))
        if (shadow) Destroy(&shadow->Object());
}

void CFadeShadow::OnFrame() {
    if (!m_bIsPlaying) return;
    if ((m_fCDTime -= World::FrameTime()) <= 0) {
        m_fCDTime = C_IntervalCD;
        LeaveCopy();
    }
    // Each frame takes a tenth of what is left: from 1 a copy is at 0.206 after 15 frames and at
    // 0.185 after 16, when it goes. An entry leaves the list once its reference is empty.
    std::erase_if(m_Shadows, [](const Ref<Panel>& shadow) {
        if (shadow) shadow->SetAlpha(shadow->Alpha() * 0.9f);
        if (shadow && shadow->Alpha() <= 0.2f) Destroy(&shadow->Object());
        return !shadow;
    });
}

// Only the pictures of its layers, as they are now: a whole figure would move, take taps and fetch atlases.
void CFadeShadow::LeaveCopy() {
    const auto body = Object().Child("ShowBodyContainer");
    const auto own = Get<Panel>();
    if (!body || !own) return;
    const auto copy = SceneObject::Create("FadeShadow", m_ParentTransForm);
    const Vec3 scale = body->Scale();
    copy->SetWorldPosition(body->WorldPosition());
    // The copy hangs under another parent, so a figure that is mirrored by something above it
    // needs the minus sign in the copy's own scale.
    copy->SetScale({body->ToWorld().a < 0 ? -scale.x : scale.x, scale.y, 1});
    m_Shadows.push_back(copy->Add<Panel>());
    m_Shadows.back()->SetDepth(own->Depth() - 1);
    for (const SceneObject* layer : body->Children()) {
        const auto model = layer->GetExact<Sprite>();
        if (!model || !model->IsDrawn() || !model->PictureData()) continue;
        const auto object = SceneObject::Create(layer->Name(), copy);
        object->SetPosition(layer->Position());
        object->SetScale(layer->Scale());
        const auto sprite = object->Add<Sprite>();
        sprite->SetAtlas(model->GetAtlas());
        sprite->SetPicture(model->Picture());
        sprite->SetSize(model->Width(), model->Height());
        sprite->SetPivot(model->GetPivot());
        sprite->SetColor(model->GetColor());
        sprite->SetDepth(model->Depth());
    }
}
