#pragma once
// Names of pictures, and the colours of figures and faces.
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

class Atlas;
class Sprite;
struct rPallet;
enum class E_CareerType : uint8_t;
enum class E_ColorRegion;

namespace gGameRuleFunc {

// An atlas that is drawn in colours of its own (36 digits), or a vehicle's with a skin (5), is named after
// both: "2105_444…". Any other text leaves only the number.
struct AtlasName {
    std::string Name;
    bool Colored = false;
};
AtlasName CombineNumAndColorToFileName(int number, std::string_view colors);
AtlasName CombineNumAndTrafficSkinToFileName(int number, std::string_view skin);

// Three digits, as shifts of red, green and blue; none for any other text.
Vec3 ProcessDataValueToColor(std::string_view digits);
// Every sprite with this atlas changes.
void ChangeMaterialColor(Ref<Sprite> sprite, E_ColorRegion region, std::string_view digits);
// Gives a face its skin, eyes and hair. With an atlas of its own, which it returns, no other face changes;
// whoever asks for that owns it.
Ref<Atlas> SetShowInfoHeadPic(Ref<Sprite> face, const rPallet& pallet, bool ownAtlas);

// Shows an item's icon, which may come a little later. For a piece in a bag ask for its ShowID.
void SetItemPic(Ref<Sprite> icon, uint16_t item, Vec3 scale = {1, 1, 1});

// The pictures of a career, "Bg_Knight" and "Icon_Knight_2"; nothing for none.
std::string GetJobSpriteName(E_CareerType career);
std::string GetJobSpriteName2(E_CareerType career);

}  // namespace gGameRuleFunc
