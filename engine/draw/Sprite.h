#pragma once
// A picture of an atlas. Without an atlas, or with a name that the atlas doesn't know, it draws nothing; that
// is no error, since atlases may arrive later.
#include "engine/draw/Atlas.h"
#include "engine/draw/Widget.h"

enum class SpriteKind { Simple, Sliced, Tiled, Filled };
ENGINE_ENUM(SpriteKind, "simple", "sliced", "tiled", "filled");
enum class FillFrom { Left, Right, Bottom, Top };
ENGINE_ENUM(FillFrom, "left", "right", "bottom", "top");

class Sprite : public Widget {
public:
    static void Describe(Description<Sprite>& type);

    Ref<Atlas> GetAtlas() const { return m_atlas; }
    void SetAtlas(Ref<Atlas> atlas);  // keeps the name of the picture
    const std::string& Picture() const { return m_picture; }
    void SetPicture(std::string name);        // keeps the size
    const AtlasPicture* PictureData() const;  // null when it draws nothing

    SpriteKind Kind() const { return m_kind; }
    void SetKind(SpriteKind kind);
    float Fill() const { return m_fill; }
    void SetFill(float amount);  // 0..1; what lies outside is limited, NaN is 0
    FillFrom GetFillFrom() const { return m_fillFrom; }
    void SetFillFrom(FillFrom side);

    Vec2 NaturalSize() const override;  // with the margins that the atlas cut off
    void Draw(Quads& quads) const override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Atlas;
    void JoinAtlas();
    void LeaveAtlas();

    Ref<Atlas> m_atlas;
    Atlas* m_joined = nullptr;  // while active; an atlas that ends lets go of its sprites
    uint32_t m_place = 0;       // in its list
    std::string m_picture;
    SpriteKind m_kind = SpriteKind::Simple;
    FillFrom m_fillFrom = FillFrom::Left;
    float m_fill = 1;
};
