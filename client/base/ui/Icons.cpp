/*
 * Puts pictures of items and skills on sprites and scales them to a square box. The atlas of an
 * item may come later, so the fitting is also handed along as a callback; a skill's picture is set
 * and fitted at once.
 */
#include "client/base/ui/Icons.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "engine/draw/Sprite.h"

void FitInto(Ref<Sprite> sprite, int box) {
    const Vec2 size = sprite->NaturalSize();
    // The longer side fills the box: 120 by 60 in a box of 60 gives 0.5, and so 60 by 30. The 1
    // prevents a division by zero for an empty picture.
    const float scale = static_cast<float>(box) / std::max({size.x, size.y, 1.f});
    sprite->SetSize(RoundEven(size.x * scale), RoundEven(size.y * scale));
}

void ShowItemPicture(Ref<Sprite> sprite, int picture, int box) {
    const auto atlases = CAtlasManager::Current();
    if (!sprite || !atlases) return;
    const auto fit = [box](Ref<Sprite> shown) { FitInto(shown, box); };
    sprite->SetPicture(std::to_string(picture));
    sprite->SetAtlas(atlases->GetAtlas_Item(sprite, picture, ProcOfVoidWihtSprite::Do(sprite.Get(), fit)));
    fit(sprite);
}

void ShowItemIcon(Ref<Sprite> sprite, uint16_t item, int box) {
    ShowItemPicture(sprite, DataMgrs::ItemData->GetItemSmallPic(item), box);
}

void ShowSkillIcon(Ref<Sprite> sprite, uint16_t skill, bool bright, int box) {
    ShowSkillPicture(sprite, DataMgrs::SkillData->GetSkillPicName(skill, bright), box);
}

void ShowSkillPicture(Ref<Sprite> sprite, const std::string& picture, int box) {
    if (!sprite) return;
    // Ends a wait for an item's atlas, which could otherwise arrive later and replace the skill.
    ShowNoIcon(sprite);
    sprite->SetAtlas(CAtlasManager::GetAtlas_Skills());
    sprite->SetPicture(picture);
    FitInto(sprite, box);
}

void ShowNoIcon(Ref<Sprite> sprite) {
    if (!sprite) return;
    if (const auto atlases = CAtlasManager::Current()) atlases->StopWaiting(sprite);
    sprite->SetAtlas(nullptr);
}
