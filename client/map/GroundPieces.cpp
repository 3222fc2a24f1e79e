#include "client/map/GroundPieces.h"

#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/map/CMap.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"

namespace {
constexpr int kPiece = 1024;
}

void GroundPieces::CreateGroundPicList(int set, int width, int height, bool forMovie) {
    for (const Piece& piece : std::exchange(FAryGroundPics, {}))
        if (piece.sprite) Destroy(&piece.sprite->Object());
    m_set = set;
    m_forMovie = forMovie;
    const auto model = Object().Child("Ground/0000");
    if (!model || !model->Get<Sprite>()) return;
    const auto map = Get<CMap>();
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
        const Vec3 corner = object.Parent()->Position() + object.Position();
        if (view.Overlaps({corner.x, corner.y - kPiece, corner.x + kPiece, corner.y})) {
            if (!std::exchange(piece.asked, true)) Fetch(piece);
            object.SetActive(true);
        } else if (!load) {
            piece.asked = false;
            object.SetActive(false);
        }
    }
}

// A coarse picture that ships with the client stands in until the fine one has come.
void GroundPieces::Fetch(Piece& piece) {
    const auto atlases = CAtlasManager::Current();
    const std::string& name = piece.sprite->Object().Name();
    auto atlas = m_forMovie ? atlases->GetAtlas_MapForMovie(m_set, name) : atlases->GetAtlas_Map(m_set, name);
    if (!atlas) atlas = Resources::GetAtlas(fmt::format("Atlas/Map/Atlas_M{}", m_set));
    piece.sprite->SetAtlas(atlas);
    piece.sprite->SetPicture(name);
}

void GroundPieces::AfterMapAtlasDownload(const std::string& file) {
    for (Piece& piece : FAryGroundPics)
        if (file == fmt::format("Atlas_Map{}_{}", m_set, piece.sprite->Object().Name())) Fetch(piece);
}
