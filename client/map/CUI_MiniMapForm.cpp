/*
 * Shows the small picture of the current map and turns a tap on it into a walk. LoadMiniMap picks
 * the picture and either shows it at once or asks for its download, after which
 * AfterAtlasDownloadDo goes on to SetMiniMap. SetMiniMap works out m_size and m_ratio, on which
 * PointOf and DoClickMapPic rely to convert between map and picture in opposite directions. From
 * then on OnFrame hides and shows the whole as the rest of the screen demands.
 */
#include "client/map/CUI_MiniMapForm.h"

#include "client/actions/CNpcAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gDataConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/NowScene.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/growth/CUI_SkillForm.h"
#include "client/hud/CMainForm.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/map/CMap.h"
#include "client/map/MiniMapMarkers.h"
#include "client/map/Shore.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"

namespace {

constexpr int kTimeLeft = 1200680, kMinutes = 72255;
// Figures with other numbers are turned away by DownloadMNpcObj and do not get into m_MNpcObjList.
constexpr uint16_t kRoamingNpcs[] = {19052, 19058, 19059, 19060, 19061, 19069, 19070, 19071, 19312, 19313};
const std::string kAtlas = "Atlas_MiniMap_";

bool MayShow() {
    // Cut-scenes hide the main screen.
    const auto screen = CMainForm::Instance();
    return screen && screen->Active() && !QZ::FightShows() && !Form<CUI_ItemForm>()->Visible() &&
           !Form<CUI_SkillForm>()->Visible();
}

}  // namespace

// Emptying m_ground first matters: a download that ends after the player has moved on to another
// map then no longer matches in AfterAtlasDownloadDo. Cities, rooms and furnished scenes leave it
// empty, so no picture is fetched for them.
void CUI_MiniMapForm::LoadMiniMap() {
    const auto player = QZ::InGamePlayer();
    const auto map = CMap::Current();
    m_ground.clear();
    m_MNpcObjList.clear();
    if (!player || !map || !map->CheckGroundDataLoad()) return;
    const E_LandType land = DataMgrs::SceneData->GetLandType(player->SceneNum());
    if (land == E_LandType::InCity || land == E_LandType::InRoom ||
        gGameRuleFunc::IsFurSysSceneNum(player->SceneNum()))
        return;
    // A ground number set in NowScene goes before the one of the player's scene.
    m_ground = std::to_string(NowScene::GroundNo ? NowScene::GroundNo : player->DataSceneNum);
    if (CAtlasManager::Current()->GetAtlas_MiniMap(m_ground))
        SetMiniMap();
    else
        QZ::CallDownload(kAtlas + m_ground, "MiniMap/", E_TemplateUseType::MiniMap);
}

void CUI_MiniMapForm::AfterAtlasDownloadDo(const std::string& file) {
    if (file == kAtlas + m_ground && CMap::Current()) SetMiniMap();
}

void CUI_MiniMapForm::OnCreateDo() {
    StayAt(Layer::Map);
    sprite_MiniMap = Child<Sprite>("MiniMap");
    OnClick("MiniMap", &CUI_MiniMapForm::DoClickMapPic);
    OnClick("Btn_Minimize", &CUI_MiniMapForm::SetFormKind, E_MiniMapFormKind::Mini);
    OnClick("Btn_Windows", &CUI_MiniMapForm::SetFormKind, E_MiniMapFormKind::Normal);
}

// Needs a current map, which both callers have checked, and sprite_MiniMap, which is set in
// OnCreateDo.
void CUI_MiniMapForm::SetMiniMap() {
    const auto atlas = CAtlasManager::Current()->GetAtlas_MiniMap(m_ground);
    if (!atlas || !atlas->Has(m_ground)) return Log::Warning(kAtlas + m_ground, "has no picture of that map");
    Appear();
    if (!sprite_MiniMap) return;
    const auto map = CMap::Current();
    sprite_MiniMap->SetAtlas(atlas);
    g_Func::SetspriteName(sprite_MiniMap, m_ground);
    // The natural size belongs to the picture just named, so atlas and name have to be set before
    // it is read.
    m_size = sprite_MiniMap->NaturalSize();
    // Picture units for one unit of the map: a picture 200 wide for a map 4000 wide gives 0.05.
    m_ratio = {m_size.x / map->FrcGround().Width(), m_size.y / map->FrcGround().Height()};

    g_Func::SetGOActive(Child("MazeFrame"), map->IsMazeGround());
    if (const auto frame = Child<Sprite>("MazeFrame"))
        frame->SetSize(sprite_MiniMap->Width() + 2, sprite_MiniMap->Height() + 2);
    if (const auto time = Child("Label_DupRemainTime")) time->SetPosition({-10, -(m_size.y + 12)});
    SetDupRemainTimeShow(m_iRemainMins);
    // The markers stay on the sprite from map to map. OnFrame does nothing until they exist.
    m_markers = sprite_MiniMap->Object().GetOrAdd<MiniMapMarkers>();
    // Applies the player's last choice again, so a minimized map stays so when the picture
    // changes.
    SetFormKind(m_MiniMapFormState);
}

void CUI_MiniMapForm::SetFormKind(E_MiniMapFormKind kind) {
    m_MiniMapFormState = kind;
    const bool open = kind == E_MiniMapFormKind::Normal;
    g_Func::SetGOActive(sprite_MiniMap, open);
    g_Func::SetGOActive(Child("Btn_Minimize"), open);
    g_Func::SetGOActive(Child("Btn_Windows"), !open);
}

void CUI_MiniMapForm::OnFrame() {
    if (m_markers && Visible()) FShowObj()->SetActive(MayShow() && !CMovieObjDataManager::IsMoviePlaying());
}

// The minutes are kept because SetMiniMap calls this again for a new map, where the answer to
// IsMazeGround may differ. A negative number leaves the text as it is; whether the label shows
// does not depend on the minutes.
void CUI_MiniMapForm::SetDupRemainTimeShow(int minutes) {
    m_iRemainMins = minutes;
    const auto label = Child<Label>("Label_DupRemainTime");
    const auto player = QZ::InGamePlayer();
    const auto map = CMap::Current();
    g_Func::SetGOActive(label, player && player->DupStatus.Status == gDuplication::DupStatus_Start && map &&
                                   map->IsMazeGround());
    if (minutes >= 0)
        g_Func::SetLabelShow(label,
                             gString::STR(kTimeLeft) + std::to_string(minutes) + gString::STR(kMinutes));
}

void CUI_MiniMapForm::DownloadMNpcObj(Ref<CNpcAction> figure) {
    if (!figure || !std::ranges::count(kRoamingNpcs, figure->NpcID()) || !figure->BodyPicNum()) return;
    // Taking the old entry out first keeps each figure in the list at most once. Calling this for
    // a figure that is now inactive removes it.
    std::erase_if(m_MNpcObjList, [&](const Roamer& known) { return known.figure == figure; });
    if (figure->Object().IsSelfActive()) m_MNpcObjList.push_back({figure, figure->GetPosition()});
}

// Points of the picture count from its top right corner, so x runs from minus the width to 0. With
// a width of 200 and ratios of 0.05, the place 1000,-600 becomes 50 - 200 = -150 and -30.
Vec2 CUI_MiniMapForm::PointOf(Vec2 place) const {
    return {place.x * m_ratio.x - m_size.x, place.y * m_ratio.y};
}

void CUI_MiniMapForm::DoClickMapPic() {
    const auto player = QZ::InGamePlayer();
    const auto map = CMap::Current();
    if (!player || !map) return;
    // Comes before the guide is stopped, so a player who is led keeps his route when he taps.
    if (CMap::IsLedByOthers(*player)) return Tell(Texts::kIsLed);
    Manager<CMissionGuideManager>()->DoStopGuide();
    const Vec2 tap = sprite_MiniMap->Object().FromWorld(Input::PointerWorld());
    // The reverse of PointOf: with the same numbers, a tap at -150,-30 gives (-150 + 200) / 0.05 =
    // 1000 and -600.
    const Vec2 place = gGameRuleFunc::MapToBlockMap({(tap.x + m_size.x) / m_ratio.x, tap.y / m_ratio.y});
    // A sign is taller than whom it stands for, and may cover a house behind him. A finger that meets a tree
    // means the way beside it, but in the middle of a lake it means no shore.
    const auto signedPlace = m_markers ? m_markers->PlaceOfSignAt(Input::PointerWorld()) : std::nullopt;
    // From picture units to map units to whole blocks, rounded down: were the slack 20, the ratio
    // 0.05 and a block 32, it would be 400 / 32 = 12.5, thus 12 blocks. The smaller the picture is
    // against the map, the more blocks a finger covers.
    const int slack = static_cast<int>(Input::kFingerSlack / m_ratio.x / gDataConst::C_OneBlockSize);
    const auto open = signedPlace ? Shore::NearestOpen(*map, *signedPlace, CMap::PlayerWay())
                                  : Shore::NearestOpen(*map, place, CMap::PlayerWay(), slack);
    // The point found counts y downwards while a place has it negative, hence the minus. When
    // nothing open is found, the tapped place is handed on, even if a sign was hit.
    map->UseAStarSearchPath(open ? TPoint{open->x, -open->y}.ToV2() : place);
}
