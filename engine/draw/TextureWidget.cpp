#include "engine/draw/TextureWidget.h"

static const TypeName<TextureWidget> kName("texture");

void TextureWidget::Describe(Description<TextureWidget>& type) {
    type.Base<Widget>();
    type.Field("picture", &TextureWidget::GetTexture, &TextureWidget::SetTexture);
    type.Field("shader", &TextureWidget::GetMaterial, &TextureWidget::SetMaterial);
}

void TextureWidget::SetTexture(TexturePtr texture) {
    if (texture == m_texture) return;
    m_texture = std::move(texture);
    Changed();
}

void TextureWidget::SetMaterial(MaterialPtr material) {
    if (material == m_material) return;
    m_material = std::move(material);
    Changed();
}

Vec2 TextureWidget::NaturalSize() const {
    if (!m_texture) return Widget::NaturalSize();
    return {static_cast<float>(m_texture->Width()), static_cast<float>(m_texture->Height())};
}

void TextureWidget::Draw(Quads& quads) const {
    quads.Use(m_texture, m_material);
    quads.Add(LocalRect(), {0, 1, 1, 0}, PackColor(GetColor()));
}
