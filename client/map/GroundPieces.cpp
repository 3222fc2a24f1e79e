/*
 * Lays a grid of hidden pieces over the map, and shows and fetches those that come into view.
 * Fetch may find the fine atlas at once or leave the piece for a later try, by Refresh or when
 * AfterMapAtlasDownload hears of its file; meanwhile OnLateFrame keeps the coarse picture on. A
 * piece's object name is also the name of its picture and the end of its file name, so it must not
 * be changed.
 */
#include "client/map/GroundPieces.h"

#include "client/base/app/Managers.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/map/CMap.h"
#include "engine/core/World.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"

namespace {

constexpr int kPiece = 1024;
constexpr double kWorthWaiting = 0.5;  // seconds for which a new scene may wait for its fine ground

// No picture data means that there is nothing to look up yet, and the atlas isn't touched then.
bool IsInMemory(const Sprite& sprite) {
    const AtlasPicture* picture = sprite.PictureData();
    const auto texture = picture ? sprite.GetAtlas()->GetSheet()->TextureOf(*picture) : nullptr;
    return texture && texture->IsUploaded();
}

}  // namespace

void GroundPieces::CreateGroundPicList(int set, int width, int height, bool forMovie) {
    // The list is emptied before the objects go, so it holds no piece of the former map even if
    // the model is missing below.
    for (const Piece& piece : std::exchange(FAryGroundPics, {}))
        if (piece.sprite) Destroy(&piece.sprite->Object());
    m_set = set;
    m_forMovie = forMovie;
    m_since = World::RealTime();
    const auto model = Object().Child("Ground/0000");
    if (!model || !model->Get<Sprite>()) return;
    const auto map = Get<CMap>();
    // Rounds up to whole pieces. Map y grows downwards and scene y upwards, hence -y. A map of
    // 2500 by 1500 gets three columns and two rows, 0101 to 0302, the last at 2048,-1024.
    for (int x = 0; x < width; x += kPiece)
        for (int y = 0; y < height; y += kPiece) {
            const auto piece = CDupFunc::CloneGameObject(model, TPoint{x, -y}.ToV2());
            piece->SetName(fmt::format("{:02}{:02}", x / kPiece + 1, y / kPiece + 1));
            piece->SetActive(false);
            const auto taps = piece->GetOrAdd<EventTrigger>();
            taps->onPress.Set(Callback::To(map, &CMap::PressDo, false));
            taps->onRelease.Set(Callback::To(map, &CMap::ReleaseDo));
            taps->onDragStart.Set(Callback::To(map, &CMap::DragStartDo));
            taps->onDragEnd.Set(Callback::To(map, &CMap::DragEndDo));
            FAryGroundPics.push_back({piece->Get<Sprite>()});
        }
}

void GroundPieces::Refresh(const Rect& view, bool load) {
    for (Piece& piece : FAryGroundPics) {
        SceneObject& object = piece.sprite->Object();
        // The parent's place counts because CMap shifts the whole ground for some land types. The
        // corner is the top left one: a piece at 1024,-1024 reaches down to y -2048.
        const Vec3 corner = object.Parent()->Position() + object.Position();
        if (view.Overlaps({corner.x, corner.y - kPiece, corner.x + kPiece, corner.y})) {
            Fetch(piece);
            object.SetActive(true);
        } else if (!load) {
            object.SetActive(false);
        }
    }
}

// A coarse picture that ships with the client lies below while the fine one is fetched or unpacked. What was
// out of sight for a while has to be unpacked again.
void GroundPieces::OnLateFrame() {
    // Holds back the screen for the first half second at most, and just for pieces in sight that
    // have no atlas yet and whose file the download manager finds.
    const bool isNew = Screen::ShowsOnlyWhole() && World::RealTime() < m_since + kWorthWaiting;
    for (const Piece& piece : FAryGroundPics) {
        // Without a coarse picture the piece has not been fetched for yet.
        if (!piece.coarse || !piece.sprite->Active()) continue;
        piece.coarse->SetActive(!IsInMemory(*piece.sprite));
        if (isNew && !piece.sprite->GetAtlas() &&
            Manager<CDownloadManager>()->FindOneInDownloadSystem(FileOf(piece)))
            Screen::AwaitMore();
    }
}

std::string GroundPieces::FileOf(const Piece& piece) const {
    return fmt::format("Atlas_Map{}_{}", m_set, piece.sprite->Object().Name());
}

void GroundPieces::Fetch(Piece& piece) {
    if (piece.sprite->GetAtlas()) return;
    SceneObject& object = piece.sprite->Object();
    // Made once, and before the fine atlas is asked for, so that something lies there if that
    // isn't at hand. One depth lower, the fine picture covers it.
    if (!piece.coarse) {
        piece.coarse = SceneObject::Create("Coarse", &object);
        const auto sprite = piece.coarse->Add<Sprite>();
        sprite->SetAtlas(Resources::GetAtlas(fmt::format("Atlas/Map/Atlas_M{}", m_set)));
        sprite->SetPivot(Pivot::TopLeft);
        sprite->SetSize(kPiece, kPiece);
        sprite->SetDepth(piece.sprite->Depth() - 1);
        if (sprite->GetAtlas()) sprite->SetPicture(object.Name());
    }
    const auto atlases = CAtlasManager::Current();
    const auto atlas = m_forMovie ? atlases->GetAtlas_MapForMovie(m_set, object.Name())
                                  : atlases->GetAtlas_Map(m_set, object.Name());
    // Leaves the sprite without an atlas, which is the sign for the next call to try again.
    if (!atlas) return;
    piece.sprite->SetAtlas(atlas);
    piece.sprite->SetPicture(object.Name());
}

void GroundPieces::AfterMapAtlasDownload(const std::string& file) {
    for (Piece& piece : FAryGroundPics)
        if (file == FileOf(piece)) Fetch(piece);
}
