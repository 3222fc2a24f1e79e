/*
 * Rebuilds the coloured squares from scratch at each SetBlock: the old copies are destroyed first,
 * then the template is cloned for each block in view whose kind isn't None, and tinted by that
 * kind. With the display switched off, without a ground or without the template, a call therefore
 * just clears what was there.
 */
#include "client/map/BlockView.h"

#include "client/base/rules/MapRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/map/COneGroundData.h"
#include "engine/draw/Widget.h"

namespace {

Color ColorOf(E_Block kind) {
    switch (kind) {
        case E_Block::Land:
            return {1, 0, 0};
        case E_Block::Sea:
            return {0, 0, 1};
        case E_Block::Water:
            return {0, 1, 1};
        case E_Block::Sky:
            return {0.5f, 0.5f, 0.5f};
        default:
            return Color::Bytes(255, 235, 4);
    }
}

}  // namespace

void BlockView::SetBlock(const COneGroundData* ground, const Rect& view) {
    for (const auto& square : std::exchange(m_squares, {})) Destroy(square);
    const auto model = m_bShowBlock && ground ? Object().Child("Block/Sprite") : nullptr;
    if (!model) return;
    // Map positions run down into negative y, so a view that reaches above the map is cut at y 0
    // before it is turned into blocks.
    const TPoint first = gGameRuleFunc::MapToBlockPos({view.left, std::min(view.top, 0.0f)});
    const TPoint last = gGameRuleFunc::MapToBlockPos({view.right, view.bottom});
    for (int x = first.x; x <= last.x; ++x)
        for (int y = first.y; y <= last.y; ++y) {
            const E_Block kind = ground->arybyTempBlock.At({x, y});
            if (kind == E_Block::None) continue;
            const Vec2 corner = gGameRuleFunc::BlockToMapPos(TPoint{x - 1, y - 1}, false);
            const auto square = m_squares.emplace_back(CDupFunc::CloneGameObject(model, corner));
            square->Get<Widget>()->SetColor(ColorOf(kind));
            square->SetActive(true);
        }
}
