#pragma once
// A texture with named pictures, and the material that draws them. It is a component, so that an atlas is an
// object with a name, which can be copied to get colours of its own, and destroyed.
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

// A picture of an atlas. What was empty around it has been cut off and counts as margins.
struct AtlasPicture {
    std::string name;
    int x = 0, y = 0, width = 0, height = 0;  // in the sheet, from its top left corner
    int marginLeft = 0, marginTop = 0, marginRight = 0, marginBottom = 0;  // cut off
    int borderLeft = 0, borderTop = 0, borderRight = 0, borderBottom = 0;  // what slicing doesn't stretch
    TexturePtr spare;  // on which it lies if it is seldom seen; else it is on the sheet's own texture

    int FullWidth() const { return marginLeft + width + marginRight; }
    int FullHeight() const { return marginTop + height + marginBottom; }
    // In units of the sheet, which count downwards: top is its upper edge, so the smaller number.
    Rect Place() const { return {float(x), float(y + height), float(x + width), float(y)}; }
};

class Sprite;

class Atlas final : public Component {
public:
    static void Describe(Description<Atlas>& type);
    ~Atlas() override;

    // What copies share.
    struct Sheet {
        TexturePtr texture;
        // Texels to a unit: pictures are measured in units, so that they stay sharp in a large window.
        int scale = 1;
        std::vector<AtlasPicture> pictures;  // in the order of the file
        const AtlasPicture* Find(std::string_view name) const;
        void BuildIndex();  // after `pictures` is filled
        const TexturePtr& TextureOf(const AtlasPicture& picture) const {
            return picture.spare ? picture.spare : texture;
        }
        Rect InTexture(const Texture& of, const Rect& units) const;  // 0..1 across it

    private:
        friend class Atlas;
        // By the hash of the name: 1 + the number of the picture, 0 for none.
        std::vector<uint32_t> m_buckets;
        std::vector<uint32_t> m_playing;  // the pictures in the order in which frames play
    };

    const std::string& Name() const { return Object().Name(); }
    const std::shared_ptr<const Sheet>& GetSheet() const { return m_sheet; }
    void SetSheet(std::shared_ptr<const Sheet> sheet);

    // Null when it isn't there; ask anew after each call.
    const AtlasPicture* Find(std::string_view picture) const;
    bool Has(std::string_view picture) const { return Find(picture) != nullptr; }
    const std::vector<AtlasPicture>& Pictures() const;
    // The names that begin with the prefix, in the order
    // in which they play: text order, with numbers by value.
    std::vector<std::string> Frames(std::string_view prefix) const;

    const MaterialPtr& GetMaterial() const { return m_material; }
    void SetMaterial(MaterialPtr material);

    // An atlas object of the same name that shares the texture and has a material of its own. Whoever asks
    // owns it; destroying the atlas ends its object, too.
    Ref<Atlas> CopyWithOwnMaterial() const;

private:
    friend class Sprite;
    void OnDestroy() override;
    void TellSprites();
    bool m_ownsObject = false;
    std::shared_ptr<const Sheet> m_sheet;
    MaterialPtr m_material = std::make_shared<Material>();
    std::vector<Sprite*> m_sprites;  // the active ones that show it
};

// In templates an atlas is a name of the resources.
template <>
inline constexpr bool kReadsItself<Ref<Atlas>> = true;
void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(Ref<Atlas>)>& set);
