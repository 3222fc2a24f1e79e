/*
 * Draws heads, signs, arrows and roaming NPCs on the mini map from the records of the scene. Heads
 * are brought up to date in each late frame, the rest about twice a second. Such a look clears
 * `m_wanted` and `m_signs`, lets the Show methods fetch their sprites by name through Marker, and
 * then destroys the markers that were not asked for. ShowSign also notes where a tap on the sign
 * leads, and PlaceOfSignAt searches that list between looks.
 */
#include "client/map/MiniMapMarkers.h"

#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/hud/PlayerFace.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "client/map/CUI_MiniMapForm.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

namespace {

constexpr Vec2 kHeadOffset{0, 32};  // it hangs down from there
constexpr double C_GapTime = 0.5;  // seconds between two looks at the signs, and for each picture of an arrow
constexpr int kRoamerSize = 25;
// The order must follow the enum, as the kind is the index. The prefixes keep NPC 3 and door 3
// apart in `m_markers`.
constexpr const char* kSignNames[] = {"", "MapNpc_", "Door_", "Mine_"};  // by EveConst::SceneMStyle
constexpr float kAbove = -1, kBelow = 1;
constexpr Vec2 kBeside{50, -20};

Vec2 PointOf(Vec2 place) { return Form<CUI_MiniMapForm>()->PointOf(place); }
// The records count y downwards and places on the map count it upwards, so 300 goes in as -300.
Vec2 PlaceOf(TPoint point) { return TPoint{point.x, -point.y}.ToV2(); }

// On the side from which the player comes, so as not to hide whom he wants to see.
Vec2 BesidePerson(Vec2 place) {
    const bool fromLeft = QZ::InGamePlayer()->LocalPos().x < place.x;
    // For an NPC at x 300, a player at 200 is led to 250 and one at 400 to 350; y is 20 lower
    // either way.
    return place + Vec2{fromLeft ? -kBeside.x : kBeside.x, kBeside.y};
}

// It stands on the place.
void PlaceSign(Sprite& sign, Vec2 place, float side) {
    const Vec2 half = TPoint{sign.Width() / 2, sign.Height() / 2}.ToV2();
    // `side` decides which way half the height is taken before PointOf: up with kAbove, down with
    // kBelow. The half added afterwards is the same for both.
    sign.Object().SetPosition(PointOf(place - Vec2{half.x, side * half.y}) + Vec2{0, half.y});
}

}  // namespace

void MiniMapMarkers::OnLateFrame() {
    if (!QZ::InGamePlayer() || !CMap::Current()) return;
    ShowHeads();
    // OnEnable sets this back to 0, so the signs are looked at without delay when the component is
    // enabled again.
    if (World::Time() < m_nextSigns) return;
    m_nextSigns = World::Time() + C_GapTime;
    m_wanted.clear();
    m_signs.clear();
    ShowSignIcon();
    ShowDoorPoint();
    ShowMNpcObjOnMiniMap();
    std::erase_if(m_markers, [this](const auto& marker) {
        if (!m_wanted.contains(marker.first)) Destroy(&marker.second->Object());
        return !marker.second;
    });
}

void MiniMapMarkers::ShowHeads() {
    const auto model = Object().Child("Head");
    if (!model) return;
    auto before = std::exchange(m_heads, {});
    const auto show = [&](const CBasePlayer& player, Vec2 place) {
        // Takes over the head from the last frame. A player may come here just once per frame: a
        // second call would find null in `before` and make another copy.
        auto& head = m_heads[player.ID()] = std::exchange(before[player.ID()], nullptr);
        if (!head) {
            head = model->Copy(&Object(), fmt::format("Head_{}", player.ID()));
            head->SetActive(true);
        }
        head->GetOrAdd<PlayerFace>()->Show(player);
        head->SetPosition(PointOf(place) + kHeadOffset);
    };
    const auto me = QZ::InGamePlayer();
    if (Manager<CDuplicationManager>()->InDmSysScene(me->SceneNum()))
        for (const auto& other : Manager<CHumManage>()->PlayersInScene()) {
            if (const auto name = other->NamePanel())
                show(*other, name->Object().Position().XY());
            else if (other->Role())
                show(*other, other->LocalPos());
        }
    if (me->Role()) show(*me, me->LocalPos());
    // Players who were shown have left null here, so the heads still held belong to those who
    // weren't shown this time.
    for (const auto& [id, head] : before) Destroy(head);
}

Ref<Sprite> MiniMapMarkers::Marker(const std::string& name) {
    m_wanted.insert(name);
    auto& marker = m_markers[name];
    // A sprite whose object has gone reads as null and is made anew under the same name.
    if (marker) return marker;
    const auto model = Object().Child("Door");
    const auto object = model ? model->Copy(&Object(), name) : SceneObject::Create(name, &Object());
    object->SetActive(true);
    return marker = object->GetOrAdd<Sprite>();
}

void MiniMapMarkers::ShowSignIcon() {
    using namespace EveConst;
    const CEventManage& events = *Manager<CEventManage>();
    for (int index = 1; index <= events.NPCCount(); ++index)
        if (const auto npc = NowScene::MapNpc(index)) {
            const bool hidden =
                npc->ShowStatus() == E_ShowState::Hide || npc->ShowStatus() == E_ShowState::TimeHide;
            ShowSign(SceneMStyle_Npc, index, npc->SignIcon, !hidden, PlaceOf(npc->MapXY()), kAbove);
        }
    for (const auto& [index, door] : events.DoorArray)
        ShowSign(SceneMStyle_Door, index, door.SignIcon, true,
                 PlaceOf({door.DoorImg.PosX, door.DoorImg.PosY}), kBelow);
    for (const auto& [index, mine] : events.MineArray)
        ShowSign(SceneMStyle_Mine, index, mine.SignIcon, true, PlaceOf(mine.Middle()), kAbove);
}

void MiniMapMarkers::ShowSign(int kind, int index, uint8_t icon, bool shown, Vec2 place, float side) {
    // Leaving before Marker is called is what removes a sign: its name stays out of `m_wanted`,
    // and the look ends with its destruction.
    if (!icon || !shown) return;
    const auto sign = Marker(kSignNames[kind] + std::to_string(index));
    sign->SetAtlas(CAtlasManager::GetAtlas_IconSign());
    g_Func::SetspriteName(sign, fmt::format("Icon_Sign_{}", icon));
    PlaceSign(*sign, place, side);
    m_signs.emplace_back(sign, kind == EveConst::SceneMStyle_Npc ? BesidePerson(place) : place);
}

std::optional<Vec2> MiniMapMarkers::PlaceOfSignAt(Vec2 point) const {
    std::optional<Vec2> place;
    float nearest = 0;
    for (const auto& [sign, stands] : m_signs) {
        // The list is as old as the last look, so a sprite in it may be gone by now.
        if (!sign) continue;
        const Rect area = sign->LocalRect();
        const Vec2 inside = sign->Object().FromWorld(point);
        const float distance = (inside - area.Center()).Length();
        // Where signs overlap, the one whose centre is nearest wins: with centres 9 and 4 away the
        // second is taken, and at equal distance the earlier one stays.
        if (!area.Contains(inside) || (place && distance >= nearest)) continue;
        place = stands;
        nearest = distance;
    }
    return place;
}

void MiniMapMarkers::ShowDoorPoint() {
    const auto& ground = CMap::Current()->CurrentGround();
    const auto atlas = CAtlasManager::GetAtlas_IconSign();
    if (!ground || ground->mMazeKind == gDataConst::Maze_None || !atlas) return;
    const auto frames = atlas->Frames("Btn_ArrowDn_2");
    for (const auto& [index, door] : Manager<CEventManage>()->DoorArray) {
        if (frames.empty() || (door.DoorImg.ImgKind != 1 && door.DoorImg.ImgKind != 2)) continue;
        // The prefix lets a door have an arrow beside its sign. Arrows don't enter `m_signs`, so
        // PlaceOfSignAt doesn't find them.
        const auto arrow = Marker(fmt::format("Arrow_{}", index));
        arrow->SetAtlas(atlas);
        // The clock picks the picture, so the arrows change together: with 4 frames, 3.2 s gives 6
        // % 4, the picture at index 2.
        g_Func::SetspriteName(arrow, frames[static_cast<size_t>(World::Time() / C_GapTime) % frames.size()]);
        PlaceSign(*arrow, PlaceOf({door.DoorImg.PosX, door.DoorImg.PosY}), kBelow);
    }
}

void MiniMapMarkers::ShowMNpcObjOnMiniMap() {
    for (const auto& [figure, place] : Form<CUI_MiniMapForm>()->RoamingNpcs()) {
        if (!figure) continue;
        const std::string name = fmt::format("MNpcID_{}_{}", figure->NpcID(), figure.Id());
        // This must be asked before Marker, which adds the name. The atlas is thus requested once
        // per marker and not at each look.
        const bool isNew = !m_markers.contains(name);
        const auto marker = Marker(name);
        if (isNew) {
            marker->SetAtlas(
                CAtlasManager::Current()->GetAtlas_Npc(figure->BodyPicNum(), figure->ColorTable()));
            if (!marker->GetAtlas())
                CBaseRoleAction::DoAtlasDownload(marker, figure->BodyPicNum(), figure->ColorTable(),
                                                 E_TemplateUseType::MiniMapObj, false);
        }
        // This is repeated at each look, as the atlas may arrive after the marker was made.
        if (const auto atlas = marker->GetAtlas(); atlas && !atlas->Pictures().empty())
            marker->SetPicture(atlas->Pictures().front().name);
        marker->SetSize(kRoamerSize, kRoamerSize);
        marker->Object().SetPosition(PointOf(place));
    }
}
