/*
 * Makes the frame time a field that can be described from outside, and lets the town animation fit
 * its sprite to the picture of each new frame.
 */
#include "client/base/ui/UISpriteAnimation2.h"

static const TypeName<UISpriteAnimation2> kName;
static const TypeName<UISpriteTownAnimation> kTownName;

void UISpriteAnimation2::Describe(Description<UISpriteAnimation2>& type) {
    type.Base<SpriteAnimation>();
    type.Field("seconds-per-frame", &UISpriteAnimation2::m_interval);
}

void UISpriteTownAnimation::ShowFrame() {
    SpriteAnimation::ShowFrame();
    // The base constructor turns m_natural off, so the size stays as it is until something turns
    // it on.
    const auto* picture = m_natural && m_sprite ? m_sprite->PictureData() : nullptr;
    if (picture) m_sprite->SetSize(picture->width, picture->height);
}
