#pragma once
// A whole texture as a widget, or a plain colour when it has none.
#include "engine/draw/Widget.h"

class TextureWidget : public Widget {
public:
    static void Describe(Description<TextureWidget>& type);

    void SetTexture(TexturePtr texture);
    const TexturePtr& GetTexture() const { return m_texture; }
    void SetMaterial(MaterialPtr material);
    const MaterialPtr& GetMaterial() const { return m_material; }
    void MirrorAtSides();  // beyond each side it goes on once more, as in a mirror

    Vec2 NaturalSize() const override;
    void Draw(Quads& quads) const override;

private:
    TexturePtr m_texture;
    MaterialPtr m_material;
    bool m_mirrorsAtSides = false;
};
