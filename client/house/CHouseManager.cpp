/*
 * Builds the storey on which the player stands: floor, walls, furniture, posts and the blocks that
 * bar the way. OnStart notes scene and storey, and IsCurrent keeps Refresh and OnFrame idle once
 * the player is elsewhere. Refresh makes a new plan and derives furniture, posts, blocks and shelf
 * goods from it in that order. OnFrame repeats this when the patterns or the size change. The
 * records belong to CUtensilManage and the posts to CPillarManage; this class holds the objects
 * that show them.
 */
#include "client/house/CHouseManager.h"

#include <fmt/format.h>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/Cplayer.h"
#include "client/chars/HomeSeats.h"
#include "client/house/CHouseForm.h"
#include "client/house/CPillarManage.h"
#include "client/house/CPillarUtensil.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/household/storage/CUI_ApronForm.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "engine/draw/Sprite.h"

static const TypeName<CHouseManager> kName;

using namespace gFurConst;

namespace {

constexpr int kStepRow = 51, kStepLeft = 36, kStepRight = 37;  // the way in, below the last row
constexpr E_Block kFurnitureBlock = E_Block::Sea;  // walls of the map have another value, and stay

// A copy of the model for each cell; those of the last time are used again.
void Spread(std::vector<Ref<Sprite>>& sprites, Ref<SceneObject> model, const std::vector<TPoint>& cells) {
    // Without a model nothing is copied. The loop below runs over the sprites and not the cells,
    // so it stays in range even then.
    while (model && sprites.size() < cells.size())
        sprites.push_back(
            model->Copy(model->Parent(), fmt::format("{}_{}", model->Name(), sprites.size()))->Get<Sprite>());
    // Surplus copies are hidden and kept: when 30 cells shrink to 20, sprites 20 to 29 wait for
    // the next larger call.
    for (size_t i = 0; i < sprites.size(); ++i) {
        sprites[i]->Object().SetActive(i < cells.size());
        if (i < cells.size()) sprites[i]->Object().SetPosition(CellToPlace(cells[i]));
    }
}

}  // namespace

CallbackList& CHouseManager::OnEntered() {
    static CallbackList list;
    return list;
}

void CHouseManager::OnStart() {
    const auto player = QZ::InGamePlayer();
    if (!player || !CUtensilManage::IsInHouse()) return;
    s_instance = this;
    // Scene and storey must be noted before Refresh, which does nothing unless they match the
    // player's.
    m_scene = player->SceneNum();
    m_storey = player->NowFloorIdx;
    Manager<CPillarManage>()->StopEditing();
    m_form = QZ::InstanceGameObject("Form_House", QZ::FormRoot());
    if (m_form) m_form->SetName("Form_House");
    Refresh();
    // Floor and walls are created only in OnFrame, so it is called here to have them before
    // OnEntered tells the others.
    OnFrame();
    // In a house of someone else 0 is passed, whatever MarkHumanID holds.
    player->SetMakeNPC(Manager<CUtensilManage>()->isOwner() ? player->MarkHumanID : 0);
    OnEntered()();
}

void CHouseManager::OnDestroy() {
    Destroy(m_form);
    if (const auto posts = Manager<CPillarManage>()) posts->StopEditing();
}

// The next storey's records come while this one is still shown.
bool CHouseManager::IsCurrent() const {
    const auto player = QZ::InGamePlayer();
    return player && player->SceneNum() == m_scene && player->NowFloorIdx == m_storey;
}

void CHouseManager::OnFrame() {
    if (!IsCurrent()) return;
    const auto model = Manager<CUtensilManage>();
    // The size goes into the plan, and the region of the plan sets the cells of floor and walls,
    // so Refresh has to run before the other two.
    if (m_patterns.Changed(model->wFloorID, model->wWallID, model->HomeSceneSize)) {
        Refresh();
        CreateFloor();
        CreateWall();
    }
    const auto map = CMap::Current();
    // The blocks are stored in the ground itself, so another ground needs them marked again.
    if (m_ground.Changed(map ? map->CurrentGround().get() : nullptr)) MarkBlocks();
}

// --- Floor and walls

bool CHouseManager::IsFloor(TPoint cell) const {
    // The step counts as floor only if the cell above it does: (36, 51) depends on (36, 50).
    // Column 38 of that row gets no such exception.
    const bool isStep = cell.y == kStepRow && cell.x >= kStepLeft && cell.x <= kStepRight;
    return m_plan.Contains(cell) || (isStep && m_plan.Contains({cell.x, cell.y - 1}));
}

bool CHouseManager::HasGrid(Vec2 place) const { return IsFloor(Localpos2Grid(place)); }

Vec2 CHouseManager::GetDestFarAvailableGridPos(Vec2 src, Vec2 dest) const {
    constexpr float kStep = 12;
    // Tries places from dest back towards src and returns the first on the floor. A distance of 60
    // gives five tries, at 0, 1/5 and up to 4/5 of the way back. Below 12 there are none, which
    // also avoids a division by 0, and src is the answer.
    const float steps = std::floor((dest - src).Length() / kStep);
    for (float i = 0; i < steps; ++i)
        if (const Vec2 place = dest - (dest - src) * (i / steps); HasGrid(place)) return place;
    return src;
}

// A picture of the floor covers four columns and three rows.
void CHouseManager::CreateFloor() {
    const FloorRegion& region = m_plan.Region();
    std::vector<TPoint> cells;
    // Rows lie at multiples of 3, with one more at the top edge to cover what remains there. A
    // region from row 10 to 18 gets rows 10, 12, 15 and 18.
    for (int column = region.Left; column <= region.Right; column += 4)
        for (int row = region.Top; row <= region.Bottom; ++row)
            if (row % 3 == 0 || row == region.Top) cells.push_back({column, row});
    Spread(m_FloorSprite, Object().Child("Floor/Sprite"), cells);
    // Other storeys keep the default floor, and CreateWall gives them no walls.
    const int item =
        gGameRuleFunc::IsFurNormalFloor(m_storey) ? Manager<CUtensilManage>()->wFloorID : DefaultSrickId;
    for (const auto& sprite : m_FloorSprite)
        ShowFurniturePicture(sprite, DataMgrs::ItemData->GetLeftPicID(item));
}

void CHouseManager::CreateWall() {
    if (!gGameRuleFunc::IsFurNormalFloor(m_storey)) return;
    const FloorRegion& region = m_plan.Region();
    std::vector<TPoint> cells;
    for (int row = region.Top; row <= region.Bottom; ++row) cells.push_back({region.Left, row});
    // The cells of the left wall come first, so this count parts them from the back wall. Rows 10
    // to 12 give three, and sprites 0 to 2 are mirrored and shaded. The corner cell is in both
    // parts, once for each wall.
    const size_t mirrored = cells.size();
    for (int column = region.Left; column <= region.Right; ++column) cells.push_back({column, region.Top});
    Spread(m_Wall, Object().Child("Wall/Wall"), cells);
    const int picture = DataMgrs::ItemData->GetLeftPicID(Manager<CUtensilManage>()->wWallID);
    for (size_t i = 0; i < m_Wall.size(); ++i) {
        constexpr Color kShade{0.94f, 0.89f, 0.84f, 1};
        // Scale and colour are set in both cases, because a reused sprite may have belonged to the
        // other wall before.
        m_Wall[i]->Object().SetScale({i < mirrored ? -1.0f : 1.0f, 1, 1});
        m_Wall[i]->SetColor(i < mirrored ? kShade : Color());
        ShowFurniturePicture(m_Wall[i], picture);
    }
}

void CHouseManager::ChangeTargetFloorColor(const std::vector<TPoint>& cells, bool fits) {
    // An empty list of cells hides all the marks.
    Spread(m_marks, Object().Child("Marks/Floor"), cells);
    for (const auto& mark : m_marks) mark->SetColor(fits ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1});
}

// --- Furniture and posts

Ref<TGdUtensil> CHouseManager::Utensil(int furniture) const {
    return CUtensilManage::IsFurIdx(furniture) ? m_UtensilAry[furniture] : nullptr;
}

void CHouseManager::ClickFurniture(Ref<TGdUtensil> piece) {
    // The selection comes first, since the menu that Appear opens reads it.
    SelectFurniture = piece;
    if (const auto form = CHouseForm::Instance()) form->Appear();
}

void CHouseManager::Refresh() {
    if (!IsCurrent()) return;
    // The new plan knows only the size and the posts; AddAllUtensil enters the furniture.
    // MarkBlocks reads both m_UtensilAry and m_posts, so it has to follow the two calls that bring
    // them up to date.
    m_plan = FloorPlan(*DataMgrs::ItemData, Manager<CUtensilManage>()->HomeSceneSize,
                       Manager<CPillarManage>()->Posts(m_storey));
    AddAllUtensil();
    FreshPillar();
    MarkBlocks();
    Manager<CShelfManager>()->AddAllItemToStall();
}

Ref<SceneObject> CHouseManager::CopyModel(std::string name) {
    const auto model = Object().Child("Furniture");
    // If the scene has no model, an empty object takes its place, so callers can add their
    // component either way.
    const auto copy =
        model ? model->Copy(&Object(), std::move(name)) : SceneObject::Create(std::move(name), &Object());
    copy->SetActive(true);
    return copy;
}

void CHouseManager::AddAllUtensil() {
    const auto& records = Manager<CUtensilManage>()->FurnitureAry;
    std::vector<uint16_t> shown;
    // Furniture counts from 1, so record 0 is passed over.
    for (uint16_t i = 1; i < records.size(); ++i) {
        const rdRE_Furniture& record = records[i];
        const bool stands =
            record.IsPlaced() && record.FloorIdx == m_storey && DataMgrs::ItemData->Exists(record.ID);
        // An object is given up when its record no longer stands here or now holds another ID. A
        // piece that was only moved or turned keeps its object and is shown anew below.
        if (m_UtensilAry[i] && (!stands || m_UtensilAry[i]->ID != record.ID)) {
            // Whoever sits on the piece has to get up while it still exists.
            HomeSeats::GetUpFrom(*m_UtensilAry[i]);
            Destroy(&m_UtensilAry[i]->Object());
        }
        if (!stands) continue;
        m_plan.Add(i, record);
        shown.push_back(i);
    }
    // What stands on something takes its depth from that.
    std::ranges::stable_sort(shown, {}, [&](uint16_t i) { return records[i].Z; });
    // Lower pieces come first: with Z 1, 0 and 1 for the pieces 1, 2 and 3 the order is 2, 1, 3.
    for (const uint16_t i : shown) {
        if (!m_UtensilAry[i]) m_UtensilAry[i] = CopyModel(fmt::format("Furniture_{}", i))->Add<TGdUtensil>();
        m_UtensilAry[i]->Show(i, records[i]);
    }
    CUI_ApronForm::CheckShowApronTraffic();
}

Ref<CPillarUtensil> CHouseManager::CreatePillar() { return CopyModel("Pillar")->Add<CPillarUtensil>(); }

void CHouseManager::FreshPillar() {
    std::vector<TPoint> cells = Manager<CPillarManage>()->Posts(m_storey).Cells();
    // Posts outside the plan are kept by CPillarManage but not shown.
    std::erase_if(cells, [this](TPoint cell) { return !m_plan.Contains(cell); });
    std::erase_if(m_posts, [&](const auto& post) {
        if (std::ranges::count(cells, post.first)) return false;
        return Destroy(&post.second->Object()), true;
    });
    for (const TPoint cell : cells) {
        // A new cell gets an empty entry here, which the next line fills; a post that already
        // stands is used again.
        auto& post = m_posts[cell];
        if (!post) post = CreatePillar();
        post->Stand(cell);
    }
}

void CHouseManager::MarkBlocks() {
    const auto map = CMap::Current();
    if (!map || !map->CurrentGround()) return;
    BlockGrid& blocks = map->CurrentGround()->arybyTempBlock;
    // First opens what the last call closed, and empties the list for this one. A block that has
    // received another value since then is left alone.
    for (const TPoint block : std::exchange(m_blocks, {}))
        if (blocks.At(block) == kFurnitureBlock) blocks.Set(block, E_Block::None);
    const auto close = [&](TPoint block) {
        // Only free blocks are closed and noted, so a wall of the map is neither overwritten now
        // nor opened by the next call. Where footprints overlap, a block is noted once.
        if (!blocks.Has(block) || blocks.At(block) != E_Block::None) return;
        blocks.Set(block, kFurnitureBlock);
        m_blocks.push_back(block);
    };
    const auto closeCell = [&](TPoint cell) {
        const TPoint middle = gGameRuleFunc::MapToBlockPos(CellToPlace(cell));
        // An odd sum of column and row closes three blocks, from one left of the middle to one
        // right of it; an even sum leaves out the left one. Cell (4, 3) closes three, cell (4, 4)
        // two.
        for (int x = (cell.x + cell.y) % 2 ? -1 : 0; x <= 1; ++x) close({middle.x + x, middle.y});
    };
    // Carpets are left out, so one can walk over them.
    for (const auto& piece : m_UtensilAry)
        if (piece && !DataMgrs::ItemData->IsCarpet(piece->ID))
            for (const TPoint cell :
                 m_plan.Footprint(piece->ID, {piece->rdFur.X, piece->rdFur.Y}, piece->rdFur.Direction))
                closeCell(cell);
    for (const auto& [cell, post] : m_posts) closeCell(cell);

    // All sizes share the map of the largest house, so no way may lead round behind the back wall.
    for (int x = 1; x <= blocks.Columns(); ++x)
        for (int y = 1; y <= blocks.Rows(); ++y)
            if (Localpos2Grid(gGameRuleFunc::BlockToMapPos(TPoint{x, y}, true)).y < m_plan.Region().Top)
                close({x, y});
}
