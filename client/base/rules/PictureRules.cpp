/*
 * Makes atlas and sprite names from numbers and digits, and dresses sprites with them.
 * SetShowInfoHeadPic sends the digits of skin, eyes and hair through ChangeMaterialColor, which
 * has ProcessDataValueToColor turn them into shifts and writes these to the material. That
 * material hangs on the atlas and not on the sprite, so whatever else uses the atlas is coloured
 * too.
 */
#include "client/base/rules/PictureRules.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/E_ColorRegion.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gConst.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/rPallet.h"
#include "engine/core/Log.h"
#include "engine/draw/Sprite.h"

using namespace gGameSysConst;

namespace {

// With length 3, number 12 and "505" give "12_505" and set the second field. "50" gives plain "12"
// and a log line; no digits at all give "12" silently.
gGameRuleFunc::AtlasName Combine(int number, std::string_view digits, size_t length) {
    const std::string name = std::to_string(number);
    if (digits.size() == length) return {name + "_" + std::string(digits), true};
    if (!digits.empty())
        Log::Debug("pictures", "{} digits for {} instead of {}", digits.size(), name, length);
    return {name};
}

const char* ParameterOf(E_ColorRegion region) {
    switch (region) {
        case E_ColorRegion::Hair:
            return gConst::C_ShaderHairColor;
        case E_ColorRegion::Skin:
            return gConst::C_ShaderSkinColor;
        case E_ColorRegion::Clothes:
            return gConst::C_ShadreClothresColor;
        case E_ColorRegion::Eye:
            return gConst::C_ShadreEyeColor;
        default:
            return nullptr;
    }
}

std::string CareerPicture(std::string_view format, E_CareerType career) {
    static constexpr const char* kNames[] = {"Asn",       "Samurai", "Knight", "Sage",
                                             "Clergyman", "Prophet", "Dragon"};
    // A career of 0 wraps round to a huge index, so one comparison catches both ends and the name
    // is then empty. kNames must keep the order of E_CareerType from 1 on.
    const size_t index = static_cast<size_t>(career) - 1;
    return index < std::size(kNames) ? Format(format, kNames[index]) : "";
}

}  // namespace

gGameRuleFunc::AtlasName gGameRuleFunc::CombineNumAndColorToFileName(int number, std::string_view colors) {
    return Combine(number, colors, C_FullColorSetLen);
}

gGameRuleFunc::AtlasName gGameRuleFunc::CombineNumAndTrafficSkinToFileName(int number,
                                                                           std::string_view skin) {
    return Combine(number, skin, C_TrafficSkinNumLen);
}

Vec3 gGameRuleFunc::ProcessDataValueToColor(std::string_view digits) {
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    if (digits.size() != 3 || !std::all_of(digits.begin(), digits.end(), isDigit)) return {};
    // Digit 4 changes nothing and each step is 25 of 255: "409" gives 0, about -0.39 and about
    // 0.49. The divisor must be a float, or whole-number division would make each shift 0.
    const auto shift = [&](int channel) { return ((digits[channel] - '0') * 25 - 100) / 255.0f; };
    return {shift(0), shift(1), shift(2)};
}

void gGameRuleFunc::ChangeMaterialColor(Ref<Sprite> sprite, E_ColorRegion region, std::string_view digits) {
    const char* parameter = ParameterOf(region);
    // A region without a parameter, or a sprite still lacking its atlas or material, is left as it
    // is.
    if (!parameter || !sprite || !sprite->GetAtlas() || !sprite->GetAtlas()->GetMaterial()) return;
    const Vec3 shift = ProcessDataValueToColor(digits);
    Material& material = *sprite->GetAtlas()->GetMaterial();
    // Each region has three parameters, whose names differ only in the last letter.
    material.SetFloat(std::string(parameter) + "R", shift.x);
    material.SetFloat(std::string(parameter) + "G", shift.y);
    material.SetFloat(std::string(parameter) + "B", shift.z);
}

Ref<Atlas> gGameRuleFunc::SetShowInfoHeadPic(Ref<Sprite> face, const rPallet& pallet, bool ownAtlas) {
    // The copy has to be made before the colours are set, since they go to whatever atlas the face
    // has then. It is returned for the caller to hold, and is null when none was asked for.
    const Ref<Atlas> own = ownAtlas ? CDupFunc::DuplicateAtlasAndMat(face) : nullptr;
    ChangeMaterialColor(face, E_ColorRegion::Skin, pallet.Text(rPallet::Skin));
    ChangeMaterialColor(face, E_ColorRegion::Eye, pallet.Text(rPallet::Eye));
    ChangeMaterialColor(face, E_ColorRegion::Hair, pallet.Text(rPallet::Hair));
    return own;
}

void gGameRuleFunc::SetItemPic(Ref<Sprite> icon, uint16_t item, Vec3 scale) {
    const auto atlases = CAtlasManager::Current();
    // The icon keeps its old picture when something is missing.
    if (!icon || !atlases || !DataMgrs::ItemData) return;
    const int picture = DataMgrs::ItemData->GetItemSmallPic(item);
    // The picture number serves twice: it picks the atlas and, as text, names the sprite.
    icon->SetAtlas(atlases->GetAtlas_Item(icon, picture));
    g_Func::SetspriteName(icon, std::to_string(picture));
    icon->Object().SetScale(scale);
}

// Sage gives "Bg_Sage" here and "Icon_Sage_2" below.
std::string gGameRuleFunc::GetJobSpriteName(E_CareerType career) { return CareerPicture("Bg_{0}", career); }
std::string gGameRuleFunc::GetJobSpriteName2(E_CareerType career) {
    return CareerPicture("Icon_{0}_2", career);
}
