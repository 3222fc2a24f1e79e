/*
 * Gets the atlas of a vehicle, plain or painted, for a sprite and then scales and centres the
 * picture. An atlas at hand is used at once, otherwise a download is started. Fit needs the atlas,
 * so it belongs in the callback of Fetch.
 */
#include "client/vehicles/VehiclePictures.h"

#include <algorithm>

#include "client/actions/CBaseRoleAction.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"

void VehiclePictures::Fetch(Ref<Sprite> sprite, int picture, VehicleSkin skin, Action<Ref<Sprite>> done) {
    const auto atlases = CAtlasManager::Current();
    if (!sprite || !atlases) return;
    const bool plain = skin == VehicleSkin{};
    // A sprite may be reused for another vehicle; an older download that ends late must not
    // replace the new picture.
    CBaseRoleAction::CancelDownload(sprite);
    sprite->SetAtlas(plain ? atlases->GetAtlas_Role(picture)
                           : atlases->GetAtlas_TrafficSkin(picture, skin.color, skin.pattern));
    if (sprite->GetAtlas()) return done(sprite);
    // A painted atlas is named by colour and pattern in two digits each: colour 3 with pattern 7
    // gives "03_07".
    CBaseRoleAction::DoAtlasDownload(
        sprite, picture, plain ? "" : Format("{0:D2}_{1:D2}", skin.color, skin.pattern),
        plain ? E_TemplateUseType::TrafficAtlas : E_TemplateUseType::TrafficSkinAtlas, true, std::move(done));
}

void VehiclePictures::Fit(Ref<Sprite> sprite, float box) {
    constexpr const char *kStanding = "11-1", *kMoving = "03-1";
    if (!sprite || !sprite->GetAtlas()) return;
    g_Func::SetspriteName(sprite, sprite->GetAtlas()->Has(kStanding) ? kStanding : kMoving);
    const AtlasPicture* picture = sprite->PictureData();
    if (!picture) return;
    // The longer side decides: 200 by 100 in a box of 96 gives 0.48. The 1 prevents a division by
    // zero.
    const float scale = box / static_cast<float>(std::max({picture->width, picture->height, 1}));
    // Unequal margins put the drawn part off centre. With 30 on the right and 10 on the left, the
    // difference of 20 moves it by 20 * 0.48 / 2 = 4.8.
    const Vec2 aside{static_cast<float>(picture->marginRight - picture->marginLeft),
                     static_cast<float>(picture->marginTop - picture->marginBottom)};
    sprite->Object().SetScale(scale);
    sprite->Object().SetPosition(aside * (scale / 2));
}
