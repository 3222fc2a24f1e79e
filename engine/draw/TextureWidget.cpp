/*
 * Draws one rectangle in the widget's colour, with the texture and material it was given. The
 * setters skip equal values and otherwise call Changed, so that the panel knows its quads are out
 * of date.
 */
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

void TextureWidget::MirrorAtSides() {
    m_mirrorsAtSides = true;
    Changed();
}

Vec2 TextureWidget::NaturalSize() const {
    if (!m_texture) return Widget::NaturalSize();
    return {static_cast<float>(m_texture->Width()), static_cast<float>(m_texture->Height())};
}

void TextureWidget::Draw(Quads& quads) const {
    quads.Use(m_texture, m_material);
    const Rect place = LocalRect();
    const uint32_t color = PackColor(GetColor());
    quads.Add(place, {0, 1, 1, 0}, color);
    if (!m_mirrorsAtSides) return;
    // The copies swap the left and right texture coordinates, so equal edges meet. A place from
    // -50 to 50 gets copies from -150 to -50 and from 50 to 150.
    for (const float step : {-place.Width(), place.Width()})
        quads.Add({place.left + step, place.bottom, place.right + step, place.top}, {1, 1, 0, 0}, color);
}
