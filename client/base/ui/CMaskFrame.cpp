/*
 * Gives the sprite its own copy of atlas and material, sets a mask shader on it and turns the mask
 * a little each frame. OnCreate makes the copy and OnDestroy destroys it; without one, no material
 * is touched.
 */
#include "client/base/ui/CMaskFrame.h"

#include <cmath>

#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Sprite.h"

static const TypeName<CMaskFrame> kName;

constexpr float C_AngleNum = 3;  // degrees a frame

void CMaskFrame::OnCreate() {
    MainSprite = Get<Sprite>();
    m_atlas = CDupFunc::DuplicateAtlasAndMat(MainSprite);
    if (m_atlas) m_atlas->GetMaterial()->SetShader("Custom/Mask_Transparent");
    SetDefault();
}

void CMaskFrame::OnDestroy() {
    if (m_atlas) Destroy(&m_atlas->Object());
}

void CMaskFrame::SetDefault() {
    if (!m_atlas) return;
    const auto& material = m_atlas->GetMaterial();
    material->SetFloat("_OffsetX", 0.5f);
    material->SetFloat("_OffsetY", 0.5f);
    material->SetFloat("_Width", 0.15f);
    material->SetFloat("_Height", 0.15f);
    Turn(0);
}

void CMaskFrame::Turn(float angle) {
    Angle = angle;
    if (m_atlas) m_atlas->GetMaterial()->SetFloat("_Angle", Angle);
}

// A step per frame, not per second, so the pace follows the frame rate; 357 goes on to 0.
void CMaskFrame::OnFrame() { Turn(std::fmod(Angle + C_AngleNum, 360.f)); }
