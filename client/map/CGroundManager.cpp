/*
 * Turns the cells of a maze or world map into a list of tiles, and a tile into a sprite only once
 * it comes into view. SetGround drops the old tiles and works out picture and place of the new
 * ones; CheckMazeInScreenDownload then clones a template for each tile first seen, fetches its
 * atlas and switches its object on and off with the view. An atlas that isn't loaded is
 * downloaded, and AfterAtlasDownloadDo gives it to the tiles that already have a sprite. A black
 * backdrop lies below and moves with the camera.
 */
#include "client/map/CGroundManager.h"

#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/map/COneGroundData.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"

namespace {

constexpr Vec2 kNormal{365, 332}, kHalf{365, 184}, kSurface{365, 333}, kWorld{483, 483};
constexpr int C_BigGroundID[] = {140, 141, 142, 143, 300, 301, 302, 303};  // with the size of a surface
constexpr int kBlocksWithBack[] = {10000, 11000, 60000};
constexpr int kRaisedBlocks = 10100;
constexpr int kFlatBlock = 17;  // the index of a block that lies on the floor
constexpr int kWorldAtlas = 500, kWorldDepth = -100;
constexpr float kWorldCell = 480;
constexpr float kReach = 490;  // no tile is further from its place

std::string FileOf(int atlas) { return fmt::format("Atlas_Maze_{}", atlas); }

// "140A" is the first picture of the atlas 140.
std::string PictureOf(int atlas, int kind, int kinds) {
    // A kind outside the range leaves the bare number.
    std::string name = std::to_string(atlas);
    if (kind >= 1 && kind <= kinds) name += static_cast<char>('A' + kind - 1);
    return name;
}

// The sprite sits inside a clone whose panel is above it. Hiding and destroying go through the
// panel's object, as otherwise the rest of the clone would stay behind.
Ref<SceneObject> ObjectOf(const Ref<Sprite>& sprite) { return &sprite->Object().GetAbove<Panel>()->Object(); }

}  // namespace

void CGroundManager::SetGround(const COneGroundData* ground) {
    for (const Tile& tile : std::exchange(m_tiles, {}))
        if (tile.sprite) Destroy(ObjectOf(tile.sprite));
    Destroy(BlackMask);
    const bool isMaze = ground && ground->mMazeKind == gDataConst::Maze_Maze;
    if (!isMaze && !(ground && ground->mMazeKind == gDataConst::Maze_World)) return;
    // The cells are stored column by column, so the iterator moves on with the inner loop and has
    // to do so for empty cells, too. The list must hold at least columns times rows entries.
    auto cell = ground->aryMazeElmInfo.begin();
    for (int column = 1; column <= ground->mMazeCol; ++column)
        for (int row = 1; row <= ground->mMazeRow; ++row, ++cell) {
            if (isMaze)
                AddMazeCell(*ground, *cell, column, row);
            else if (cell->GroundID)
                m_tiles.push_back({kWorldAtlas, "500A", false,
                                   TPoint{column - 1, 1 - row}.ToV2() * kWorldCell, kWorld, kWorldDepth,
                                   E_TemplateUseType::MazeWorld});
        }
    // The floor's depths start just above this value. A maze of 10 by 8 has floor tiles from -7998
    // to -7982, and the backdrop goes to -8001 unless there are ground pieces to go by.
    ShowBackdrop(-ground->mMazeCol * ground->mMazeRow * 100);
}

// A column further lies to the lower right, a row further to the lower left.
void CGroundManager::AddMazeCell(const COneGroundData& ground, const rMazeElmInfo& cell, int column,
                                 int row) {
    // The first term shifts the slanted map to the right, so that its leftmost cell, column 1 of
    // the last row, stays at a positive x. With 4 rows, cell (1,1) has x 543 and cell (1,4) has
    // 543 - 540 = 3.
    const auto at = [&](int y) {
        return TPoint{181 * (ground.mMazeRow - 1) + 180 * (column - row), y - 90 * (column + row)}.ToV2();
    };
    if (cell.GroundKind)
        m_tiles.push_back({cell.GroundID, PictureOf(cell.GroundID, cell.GroundKind, 6), false, at(179),
                           std::ranges::count(C_BigGroundID, cell.GroundID) ? kSurface : kHalf,
                           column + row - ground.mMazeCol * ground.mMazeRow * 100,
                           E_TemplateUseType::MazeAtlas});
    if (!cell.BlockID) return;
    // Block and index together name the atlas: 10000 with index 13 is atlas 10013, whose kind 2 is
    // "10013B" and the back half of that "10013B_B".
    const int atlas = cell.BlockID + cell.BlockIndex;
    const std::string picture = PictureOf(atlas, cell.BlockKind, 4);
    const auto add = [&](const std::string& name, Vec2 place, Vec2 size, std::optional<int> depth) {
        m_tiles.push_back({atlas, name, true, place, size, depth, E_TemplateUseType::MazeBlockAtlas});
    };
    if (cell.BlockIndex == kFlatBlock)
        add(picture, at(83), kHalf, std::nullopt);
    else
        add(picture, at(cell.BlockID == kRaisedBlocks ? 162 : 159), kNormal, cell.BaseY);
    // An arch has a second half behind those who pass through it.
    if ((cell.BlockIndex == 13 || cell.BlockIndex == 14) && (cell.BlockKind == 2 || cell.BlockKind == 3) &&
        std::ranges::count(kBlocksWithBack, cell.BlockID))
        add(picture + "_B", at(176), {}, 2);
}

void CGroundManager::CheckMazeInScreenDownload(const Rect& view) {
    for (Tile& tile : m_tiles) {
        const Vec2 at = tile.place;
        // The box is generous, reaching 490 to the right of the place and below it and 166 above,
        // so a tile is shown before its picture enters the screen.
        const bool inSight = view.Overlaps({at.x, at.y - kReach, at.x + kReach, at.y + kNormal.y / 2});
        if (inSight && !tile.sprite) Show(tile);
        if (!tile.sprite) continue;
        // Repeated at each check and not just at the first, so a tile in sight asks again for an
        // atlas that it still lacks.
        if (inSight) Fetch(tile);
        ObjectOf(tile.sprite)->SetActive(inSight);
    }
}

void CGroundManager::Show(Tile& tile) {
    const auto model = Object().Child(tile.stands ? "Maze/MazeElm" : "Maze/MazeGround");
    // Without a usable template the tile keeps no sprite and is tried again at the next check.
    if (!model || !model->Get<Panel>() || !model->GetBelow<Sprite>()) return;
    const auto object = CDupFunc::CloneGameObject(model, tile.place);
    object->SetName(model->Name() + "_" + tile.picture);
    if (tile.depth) object->Get<Panel>()->SetDepth(*tile.depth);
    tile.sprite = object->GetBelow<Sprite>();
    tile.sprite->SetPicture(tile.picture);
    if (tile.size != Vec2{}) tile.sprite->SetSize(RoundEven(tile.size.x), RoundEven(tile.size.y));
    if (tile.use == E_TemplateUseType::MazeWorld)  // until its own picture has come
        tile.sprite->SetAtlas(Resources::GetAtlas("Atlas/Maze/Atlas_Masai_500"));
}

void CGroundManager::Fetch(const Tile& tile) {
    if (const auto atlas = CAtlasManager::Current()->GetAtlas_MazeElm(std::to_string(tile.atlas)))
        tile.sprite->SetAtlas(atlas);
    else
        QZ::CallDownload(FileOf(tile.atlas), "Maze/", tile.use);
}

void CGroundManager::AfterAtlasDownloadDo(const std::string& file) {
    for (const Tile& tile : m_tiles)
        if (tile.sprite && FileOf(tile.atlas) == file) Fetch(tile);
}

void CGroundManager::ShowBackdrop(int below) {
    BlackMask = Resources::Make("Prefabs/BlackMask", &Object());
    if (!BlackMask) return;
    if (const auto taps = BlackMask->GetBelow<Collider>()) taps->SetEnabled(false);
    if (const auto pieces = g_Func::GetChildComponent<Panel>(&Object(), "Ground")) below = pieces->Depth();
    if (const auto panel = BlackMask->Get<Panel>()) panel->SetDepth(below - 1);
}

void CGroundManager::OnLateFrame() {
    if (BlackMask) BlackMask->SetWorldPosition(QZ::CameraObj()->WorldPosition());
}
