/*
 * Draws one piece of furniture in the house and turns touches on it into uses, drags and moves.
 * Show takes over the record, and Put sets position, depth and picture from a cell, a level and a
 * direction; FitPictures follows once a new picture is there. During a drag OnFrame calls DragDo,
 * which previews the place through Put, and DragEndDo writes the result into rdFur and sends it.
 * s_dragged is shared by all pieces and m_dragged tells whether that drag still runs.
 */
#include "client/house/TGdUtensil.h"

#include <cmath>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/chars/HomeSeats.h"
#include "client/house/CFurnitureForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CUtensilManage.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/widgets/Bars.h"

using namespace gFurConst;

namespace {

constexpr int kSomethingOnTop = 80315, kInUse = 90264;
constexpr uint16_t kWeightBench = 39100;
constexpr float kLevelHeight = 30;
constexpr int kCarpetDepth = 5;  // below all feet
constexpr int kPostRecess = 6;
constexpr int kPianoPicture = 9331, kStillPicture = 9155, kFramesPerSecond = 4;

// By how much the top of a piece is lower than its last level.
float GetFurAdjPointUp(uint16_t item) {
    // Pieces not listed are lowered by 0. A negative number lifts what stands on top: on 39157 it
    // is drawn 10 higher.
    constexpr std::pair<uint16_t, float> kLower[] = {
        {39015, 15}, {39018, 15}, {39020, 20}, {39023, 15}, {39057, 10}, {39078, 25}, {39081, 5},
        {39084, 10}, {39085, 20}, {39089, 15}, {39112, 5},  {39150, 25}, {39157, -10}};
    const auto found = std::ranges::find(kLower, item, &std::pair<uint16_t, float>::first);
    return found == std::end(kLower) ? 0 : found->second;
}

}  // namespace

void ShowFurniturePicture(Ref<Sprite> sprite, int picture, Callback done) {
    const auto atlases = CAtlasManager::Current();
    if (!sprite || !atlases) return;
    const std::string name = std::to_string(picture);
    sprite->SetPicture(name);
    if (!picture) return;
    const auto fit =
        ProcOfVoidWihtSprite::Do(sprite.Get(), [done](Ref<Sprite> filled) { filled->MakeNatural(), done(); });
    // The first two digits choose the atlas, so 9331 looks in S_9300. An atlas that is returned is
    // fitted right here; fit is also handed over for one that comes later.
    if (const auto atlas = atlases->GetAtlas_Item2(sprite, "S_" + name.substr(0, 2) + "00", fit)) {
        sprite->SetAtlas(atlas);
        fit(sprite);
    }
}

void TGdUtensil::OnCreate() {
    m_Sprite = g_Func::GetChildComponent<Sprite>(&Object(), "Pic");
    m_Mask = g_Func::GetChildComponent<Sprite>(&Object(), "Pic/Mask/Pic");
    Object().GetOrAdd<Panel>();
    // Without a size the piece cannot be touched until FitTouchArea knows its picture.
    Object().GetOrAdd<Collider>()->SetSize({});
    const auto trigger = Object().GetOrAdd<EventTrigger>();
    trigger->onPress.Set(Callback::To(this, &TGdUtensil::PressDo));
    trigger->onClick.Set(Callback::To(this, &TGdUtensil::ClickDo));
    trigger->onDragStart.Set(Callback::To(this, &TGdUtensil::DragStartDo));
    trigger->onDragEnd.Set(Callback::Do(this, [this] {
        // If the input was lost, the drag is called off and the piece goes back instead of being
        // dropped where the pointer was last.
        if (!Input::LostNow() || !CancelDrag()) DragEndDo();
    }));
}

void TGdUtensil::OnDestroy() { EndDrag(); }

// --- The picture

void TGdUtensil::Show(uint16_t furniture, const rdRE_Furniture& record) {
    FurIdx = furniture;
    ID = record.ID;
    rdFur = record;
    // During a drag only the record is renewed, so that news from the server does not pull the
    // piece from under the finger.
    if (!m_dragged) Rest();
}

int TGdUtensil::Depth() const { return Get<Panel>()->Depth(); }

Ref<TGdUtensil> TGdUtensil::Support(TPoint cell, int level) const {
    const auto house = CHouseManager::Instance();
    // Searches downwards from the level below, so level 3 tries 2 and then 1, and level 1 has no
    // support. The piece itself is passed over, since the plan may still hold it at its old place.
    while (--level >= 1)
        if (const uint16_t below = house->Plan().FloorUtensilIdx(cell, level); below && below != FurIdx)
            return house->Utensil(below);
    return nullptr;
}

void TGdUtensil::Put(TPoint cell, int level, uint8_t direction) {
    constexpr float kWornHeight = 40;
    const auto house = CHouseManager::Instance();
    if (!m_Sprite || !house) return;
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(ID);
    const auto support = item.FurPutKind & FurPutKind_4 ? nullptr : Support(cell, level);
    // Levels 0 and 1 both lie on the floor. Level 3 on top of a 39020 gives 30 * 2 - 20 = 40.
    const float height = kLevelHeight * static_cast<float>(std::max(level, 1) - 1) -
                         (support ? GetFurAdjPointUp(support->ID) : 0);
    const bool turned = direction == FurDir_RB;
    // Must be compared before the new position and direction are stored; otherwise the seats would
    // never move along.
    const bool moves = Place() != CellToPlace(cell) || m_direction != direction;
    m_direction = direction;
    Object().SetPosition(CellToPlace(cell));
    if (moves) HomeSeats::MoveAlong(*this);
    m_Sprite->Object().SetPosition({0, m_raised ? kWornHeight : height});
    // The left picture is mirrored only if the item has none of its own for the right.
    m_Sprite->Object().SetScale({turned && !item.PicRightId ? -1.0f : 1.0f, 1, 1});
    m_Sprite->SetColor({1, 1, 1, m_dragged ? 0.75f : 1});

    // It is as deep as the middle of its cells: whoever walks along its far sides is higher on the screen
    // than that, and whoever passes in front is lower.
    int depth = -RoundEven(Place().y) + (item.SizeW + item.SizeH - 2) * 15 / 2 - 1;
    // The posts of a wall overlap: who stands before one of them must not be cut by the next, nor by what
    // hangs on it.
    if (ID == Manager<CUtensilManage>()->wPillarId()) depth -= kPostRecess;
    // From here on a later case replaces an earlier one: hanging on posts, then standing on a
    // support, then lying as a carpet.
    if (house->Plan().HangsOnPosts(ID, cell, direction))
        depth = -RoundEven(Place().y) + (item.SizeW + item.SizeH - 3) * 15 - kPostRecess;
    // The support's front picture lies 3 above its own depth, so 4 clears it. Things further
    // forward on the same support come higher: on one at (4, 4), a thing at (5, 4) gets 5. This
    // reads the support's present depth, so the support has to be placed first.
    if (support)
        depth = support->Depth() + 4 + std::max(0, cell.x + cell.y - support->rdFur.X - support->rdFur.Y);
    if (DataMgrs::ItemData->IsCarpet(ID) && !m_dragged) depth = kCarpetDepth;
    Get<Panel>()->SetDepth(depth);
    if (m_Mask) m_Mask->Object().Parent()->GetOrAdd<Panel>()->SetDepth(depth + 3);

    const int picture = turned && item.PicRightId ? item.PicRightId : item.PicLeftId;
    // A new picture fits the touch area once it is filled in. If the picture stays, only height or
    // mirroring may have changed, and the area is fitted at once.
    if (std::exchange(m_picture, picture) != picture)
        ShowFurniturePicture(m_Sprite, picture, Callback::To(this, &TGdUtensil::FitPictures));
    else
        FitTouchArea();
}

void TGdUtensil::FitPictures() {
    const auto atlas = m_Sprite->GetAtlas();
    if (!atlas) return;
    const std::string name = std::to_string(m_picture),
                      front = m_picture == kPianoPicture ? name : name + "_a";
    m_frames = atlas->Frames(name);
    // Names ending in _a are front parts, not frames of the animation. The still picture loses all
    // its frames, so OnFrame leaves it alone.
    std::erase_if(m_frames, [&](const std::string& frame) {
        return frame.ends_with("_a") || m_picture == kStillPicture;
    });
    if (m_Mask) {
        m_Mask->Object().Parent()->SetActive(atlas->Has(front));
        m_Mask->SetAtlas(atlas);
        g_Func::SetspriteName(m_Mask, front);
    }
    FitTouchArea();
}

// The middle two thirds of what is drawn.
void TGdUtensil::FitTouchArea() {
    const AtlasPicture* data = m_Sprite->PictureData();
    if (!data) return;
    const Vec2 middle =
        TPoint{data->marginLeft - data->marginRight, data->marginBottom - data->marginTop}.ToV2() / 2;
    // The scale turns the centre over along with a mirrored picture. Margins of 30 on the left and
    // 10 on the right put it at 10, or at -10 when mirrored.
    Get<Collider>()->SetCenter(
        {middle.x * m_Sprite->Object().Scale().x, middle.y + m_Sprite->Object().Position().y});
    Get<Collider>()->SetSize(TPoint{2 * data->width / 3, 2 * data->height / 3}.ToV2());
}

Ref<Sprite> TGdUtensil::Extra(const std::string& name) {
    if (!m_Sprite) return nullptr;
    // The part is made on first use and found by its name afterwards, so this may be called every
    // frame.
    if (const auto made = m_Sprite->Object().Child(name)) return made->Get<Sprite>();
    const auto sprite = SceneObject::Create(name, &m_Sprite->Object())->Add<Sprite>();
    sprite->SetDepth(m_Sprite->Depth() + 1);
    return sprite;
}

void TGdUtensil::OnFrame() {
    // A second finger ends the drag before DragDo can move the piece again in this frame.
    if (Input::TouchCount() > 1 && EndDrag()) Rest();
    if (m_dragged) DragDo();
    // At 4 frames a second, 1.6 seconds give 6, which is frame 2 of 4.
    if (m_frames.size() > 1)
        m_Sprite->SetPicture(
            m_frames[static_cast<size_t>(World::Time() * kFramesPerSecond) % m_frames.size()]);
    if (ID == kWeightBench) ShowWeights();
}

void TGdUtensil::ShowWeights() {
    struct Part {
        const char* picture;
        Vec2 rest, lifted;
    };
    constexpr Part kParts[] = {{"Sport_bar_1", {-24, 77}, {-24, 70}}, {"Sport_poise_1", {16, 20}, {16, 27}}};
    // Runs from 1 down to 0 and back within each second. At a quarter of a second it is 0.5, which
    // puts the bar at 73.5, midway between 77 and 70.
    const float swing = m_weightsMove ? static_cast<float>(std::abs(std::fmod(World::Time(), 1) * 2 - 1)) : 0;
    for (const Part& part : kParts)
        if (const auto sprite = Extra(part.picture)) {
            sprite->SetAtlas(m_Sprite->GetAtlas());
            g_Func::SetspriteName(sprite, part.picture);
            sprite->Object().SetPosition(part.rest + (part.lifted - part.rest) * swing);
        }
}

void TGdUtensil::ShowSportExpBar(int percent, bool shown) {
    // The bar is made only when it is first shown; hiding it before that creates nothing.
    if (!m_bar && shown) m_bar = QZ::InstanceGameObject("SportExpBar", &Object());
    g_Func::SetGOActive(m_bar, shown);
    if (const auto bar = m_bar ? m_bar->GetBelow<ProgressBar>() : nullptr)
        bar->SetValue(Clamp01(static_cast<float>(percent) / 100));
}

// --- Taps and dragging

bool TGdUtensil::IsInUse() const {
    const auto player = QZ::InGamePlayer();
    return player && (player->mSitHomeIdx == FurIdx || player->isBathFuridx == FurIdx);
}

// Keeps the distance from the finger to the piece's origin. CellUnderFinger adds it again, so the
// piece does not jump to the finger when a drag starts.
void TGdUtensil::PressDo() { m_grip = Place() - Object().Parent()->FromWorld(Input::PointerWorld()); }

void TGdUtensil::ClickDo() {
    const auto house = CHouseManager::Instance();
    if (!house || !QZ::InGamePlayer() || Manager<CPillarManage>()->IsEditing()) return;
    if (Manager<CUtensilManage>()->isOwner()) return house->ClickFurniture(this);
    // UseFurniture is not told which piece is meant, so the choice is stored first.
    house->SelectFurniture = this;
    if (const auto menu = CFurnitureForm::Instance()) menu->UseFurniture();
}

TPoint TGdUtensil::CellUnderFinger() const {
    return CHouseManager::Localpos2Grid(Object().Parent()->FromWorld(Input::PointerWorld()) + m_grip);
}

bool TGdUtensil::BeginDrag() {
    m_dragged = Manager<CUtensilManage>()->isOwner() && Input::TouchCount() <= 1;
    if (m_dragged) s_dragged = this;
    return m_dragged;
}

bool TGdUtensil::CancelDrag() {
    // s_dragged keeps pointing to the last piece after its drag is over; EndDrag decides by
    // m_dragged whether there is anything to call off.
    if (!s_dragged || !s_dragged->EndDrag()) return false;
    s_dragged->Rest();
    return true;
}

bool TGdUtensil::EndDrag() {
    // Only the first call after a drag gives true, which tells the caller that the piece still has
    // to be put back or dropped.
    if (!std::exchange(m_dragged, false)) return false;
    if (const auto house = CHouseManager::Instance(); house && !house->Object().Ending())
        house->ChangeTargetFloorColor({});
    return true;
}

void TGdUtensil::DragStartDo() {
    if (!IsInUse() && !Removal.Waiting()) BeginDrag();
}

void TGdUtensil::DragDo() {
    const auto house = CHouseManager::Instance();
    const TPoint cell = CellUnderFinger();
    const auto direction = static_cast<uint8_t>(house->Plan().WallDirection(ID, cell, m_direction));
    const FloorPlan::Fit fit = house->Plan().bCheckPlace(ID, cell, direction, FurIdx);
    house->ChangeTargetFloorColor(fit.cells, fit.ok);
    // What fits is held a level above its place.
    Put(cell, house->Plan().IsWallPiece(ID) ? rdFur.Z : fit.level + fit.ok, direction);
    // Comes after Put, which sets the colour back to white.
    if (m_Sprite && !fit.ok)
        m_Sprite->SetColor({1, 0.5f, 0.5f, m_Sprite->Alpha()});  // its red cells may be hidden
}

void TGdUtensil::DragEndDo() {
    // Runs once more so that m_direction, which is used below, belongs to the cell where the
    // finger was lifted.
    if (m_dragged) DragDo();
    if (!EndDrag()) return;
    const auto model = Manager<CUtensilManage>();
    const FloorPlan& plan = CHouseManager::Instance()->Plan();
    const TPoint cell = CellUnderFinger();
    const FloorPlan::Fit fit = plan.bCheckPlace(ID, cell, m_direction, FurIdx);
    // With something on top the piece is neither put into another one nor given a new place, and
    // rdFur keeps the old one.
    if (!Refuse({{model->CheckHaveAboveFur(FurIdx), kSomethingOnTop}})) {
        // Only the first other piece found on the floor under the covered cells is tried, so one
        // drop leads to at most one request.
        for (const TPoint covered : fit.cells)
            if (const uint16_t there = plan.FloorUtensilIdx(covered, 1); there && there != FurIdx) {
                model->DropUtensilToUtensil(FurIdx, there);
                break;
            }
        if (fit.ok) {
            rdFur.X = cell.x;
            rdFur.Y = cell.y;
            rdFur.Z = plan.IsWallPiece(ID) ? DataMgrs::ItemData->GetDefaultFurL(ID) : fit.level;
            rdFur.Direction = m_direction;
        }
    }
    Rest();
    MoveFurniture();
}

void TGdUtensil::SwitchMirror() {
    const FloorPlan& plan = CHouseManager::Instance()->Plan();
    const TPoint cell{rdFur.X, rdFur.Y};
    // Anything other than FurDir_RB turns to FurDir_RB, so a second switch leads to FurDir_LB.
    const uint8_t direction = rdFur.Direction == FurDir_RB ? FurDir_LB : FurDir_RB;
    // All five conditions are worked out before Refuse is called, so none may rely on an earlier
    // one having failed.
    if (Refuse({{Removal.Waiting(), Refusal::kSilently},
                {plan.HangsOnPosts(ID, cell, rdFur.Direction), Texts::kNotHere},
                {Manager<CUtensilManage>()->CheckHaveAboveFur(FurIdx), kSomethingOnTop},
                {IsInUse(), kInUse},
                {!plan.bCheckPlace(ID, cell, direction, FurIdx).ok, Texts::kNotHere}}))
        return;
    rdFur.Direction = direction;
    Rest();
    MoveFurniture();
}

void TGdUtensil::MoveFurniture() const {
    // Hanging pieces send the default level of their item, whatever rdFur.Z holds.
    const bool hangs = DataMgrs::ItemData->GetFurPutKind(ID) & FurPutKind_4;
    const int level = hangs ? DataMgrs::ItemData->GetDefaultFurL(ID) : rdFur.Z;
    Manager<CConnect>()->SedMessage(62, 3,
                                    PacketWriter()
                                        .Write<uint16_t>(FurIdx)
                                        .Write<int32_t>(rdFur.X, rdFur.Y, level)
                                        .Write<uint8_t>(rdFur.Direction));
}
