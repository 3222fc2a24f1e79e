/*
 * Builds the stage of a cut-scene from its script and undoes its outside effects at the end.
 * ReadMovie notes where the camera and the forms stand, then creates the actors, casts the
 * bathers, adds the pictures and sets the background. Whatever has to be downloaded may be absent
 * at first: TakeAtlases runs at the end of ReadMovie and again after later arrivals, and fills in
 * what still lacks its atlas. Strike must run before the stage object is destroyed, as it needs
 * the noted places and the references kept here.
 */
#include "client/events/cutscene/MovieStage.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CLightTable.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/chars/TMapNpc.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/TEquip.h"
#include "client/map/CGroundDataManager.h"
#include "client/map/CMap.h"
#include "engine/core/Random.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

using g_Func::GetChildComponent;

namespace {

constexpr int kOfAKind = 4;

// Its place among the four numbers from `first` on.
std::optional<int> Among(int id, int first) {
    // The four numbers from `first` give 0 to 3: `first` + 2 gives 2, and `first` + 4 is already
    // outside.
    return id >= first && id < first + kOfAKind ? std::optional(id - first) : std::nullopt;
}

// 0 is the leader, who is the player himself outside a team.
Ref<CBasePlayer> TeamMember(int place) {
    const auto me = QZ::InGamePlayer();
    if (!me) return nullptr;
    const bool inTeam = me->m_TeamStatus != E_TeamStatus{};
    // Place 0 is the leader's ID in a team and the player's own ID outside one; other places are
    // read from the partner list. An ID below 1 gives nobody, and FindPlayer may also come back
    // empty, so callers must check.
    const int id = place ? me->Team.Partner[place].ID : inTeam ? me->Team.LeaderID : me->ID();
    if (me->IsMe(id)) return me;
    return id >= 1 ? FindPlayer(id) : nullptr;
}

Ref<CFollowNpc> Pet(int id) {
    const auto me = QZ::InGamePlayer();
    if (me && id == CTft_Role::kFightingPet) return me->m_cGoFightNpc;
    const auto place = Among(id, CTft_Role::kFollower);
    // Followers are counted from 1 in the player's list, so the first of the four numbers asks for
    // follower 1.
    return me && place ? me->GetFollowNpc(*place + 1) : nullptr;
}

// Who has another body plays in his own.
int GetBathSprNum(const CBasePlayer& player) {
    const int sex = player.OwnSex();
    // Sex 2 with head style 5 gives 1620 + 2000 + 5 = 3625. The 0 for another sex tells
    // TakeAtlases that there is nothing to fetch.
    return sex >= 1 && sex <= 4 ? 1620 + 1000 * sex + player.HeadStyle : 0;
}

void Arm(CNpcAction& figure, const CFollowNpc& pet) {
    const auto weapon = pet.Equips[gRoleConst::Equip_Hand];
    // Without a weapon the figure keeps the look it was made with.
    if (!weapon || !weapon->ID()) return;
    const auto npc = static_cast<uint16_t>(pet.ID);
    figure.UpdateFNPCInfo(npc, 0, DataMgrs::ItemData->GetFNpcEquipPic(npc, npc, weapon->ID()),
                          DataMgrs::ItemData->GetFNpcEquipColor(weapon->ID(), npc, npc));
}

bool TakeLight(Sprite& sprite, const std::string& light) {
    const auto atlas = CAtlasManager::Current()->GetAtlas_FightLight(light);
    // False means that the atlas hasn't come yet: AddPicture then starts a download, and
    // TakeAtlases tries again later.
    if (!atlas) return false;
    sprite.SetAtlas(atlas);
    sprite.MakeNatural();
    // The table's height covers all frames, so one frame gets its share: 300 with 5 frames makes
    // 60. A count of 0 gives height 0 instead of a division by zero. A light that the table lacks
    // keeps its natural size.
    if (const rLightInfo& info = DataMgrs::LightTable->GetOneLightInfo(light); !info.Name.empty())
        sprite.SetSize(info.Width, info.Num ? info.Height / info.Num : 0);
    return true;
}

}  // namespace

Ref<SceneObject> MovieStage::Part(std::string_view name) {
    // An existing part is used again, so all pictures share one "Movie_Pics" and all bathers one
    // "Movie_BathPic". The exception ends the building, and the manager then resets the scene.
    auto part = Object().Child(name);
    if (!part) part = QZ::InstanceGameObject(name, &Object());
    if (!part) throw std::runtime_error(fmt::format("there is no template {}", name));
    part->SetName(std::string(name));
    return part;
}

void MovieStage::ReadMovie(CutsceneScript script) {
    // Both places must be noted before SetBackground, because PlaceCamera moves the camera and the
    // forms.
    m_v3OrigCamPos = QZ::CameraObj()->Position();
    V_OriFormPos = QZ::FormRoot()->WorldPosition();
    m_script = std::move(script);
    m_cMyMap = Object().GetOrAdd<CMap>();
    m_cMyMap->IsUniqueMovieMap = true;
    m_ColorEffect = GetChildComponent<Sprite>(Part("Movie_ColorEffect"), "Color");

    // The player's actor has to be the first in m_actors; MovieObjShow recognizes it by that
    // place.
    if (m_script.pactor) AddActor(*m_script.pactor, true);
    for (const CTft_Role& role : m_script.nactor) AddActor(role, false);
    // Comes after the last actor has been added: it keeps pointers into m_actors, which a growing
    // vector would invalidate, and it compares the positions of all bathers.
    CastBathers();
    for (const CTft_Picture& picture : m_script.pic) AddPicture(picture);
    if (m_script.bg) SetBackground();
    TakeAtlases();
}

void MovieStage::Strike() {
    if (m_box) Form<TSe_TalkMsgFormPlus>()->Withdraw(m_box);
    Destroy(m_speaker);
    // The recolored atlases and the speaker's record are released here; the manager destroys only
    // the stage object.
    for (const Actor& actor : m_actors) Destroy(actor.ownAtlas);
    // Needed when the scene ends before its background picture has come, since otherwise
    // SetCGAtlas takes the sign away.
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(Ref<Tracked>(this));
    if (const auto camera = QZ::CameraObj()) camera->SetPosition(m_v3OrigCamPos);
    if (const auto forms = QZ::FormRoot()) forms->SetWorldPosition(V_OriFormPos);
}

// --- The actors

void MovieStage::AddActor(CTft_Role role, bool isPlayer) {
    const int id = role.ID;
    // Counts the other actors from 1 either way: with a player's actor the list already holds one
    // entry, and without it 1 is added. This must be worked out before emplace_back changes the
    // size.
    const std::string name = fmt::format("Npc_{}_{}", m_actors.size() + !m_script.pactor, id);
    Actor& actor = m_actors.emplace_back();
    const auto member = Among(id, CTft_Role::kTeam);
    if (isPlayer) {
        actor.figure = PlayerFigure(QZ::InGamePlayer(), "Role");
    } else if (member) {
        actor.figure = PlayerFigure(TeamMember(*member), name);
    } else if (const auto pet = Pet(id); pet || (id >= 1 && id <= UINT16_MAX)) {
        // A pet is looked up by its own NPC number, another actor by the number in the script. An
        // ID that fits no case leaves the figure empty, and the actor still moves and counts for
        // the timeline.
        const COneNpcData& look = DataMgrs::NpcData->FindOne(pet ? pet->ID : id);
        actor.figure = NpcFigure(look.ID, name);
        if (look.VisibleKind) actor.lowered = look.SizeKind == 0 ? 63 : look.SizeKind == 1 ? 57 : 0;
        if (auto* figure = dynamic_cast<CNpcAction*>(actor.figure.Get()); figure && pet) Arm(*figure, *pet);
    }

    // The first waypoint takes the role's direction, so that a next one marked kKeep has a value
    // to inherit in NextWaypoint.
    role.desXY[0].direction = actor.direction = role.direction;
    const bool hasOwnSecondPose = !isPlayer && id >= CTft_Role::kBather && id < CTft_Role::kFightingPet;
    // Other actors set off in the pose they started with. The check of total_step keeps a role
    // with a single waypoint from being read past its end.
    if (role.total_step() >= 1 && !hasOwnSecondPose) role.desXY[1].Move_state = role.desXY[0].Move_state;
    actor.at = actor.goal = role.desXY[0].at;
    if (actor.figure) {
        actor.figure->BaseOffSetY = Limit<int16_t>(role.DexY);
        actor.figure->SetNameShow(false);
        // The script counts y downwards and the scene upwards, hence the minus; `lowered` moves
        // the figure further down.
        actor.figure->Object().SetPosition(TPoint{actor.at.x, -actor.at.y - actor.lowered}.ToV2());
        // InfoUpdate shows the figure once its role takes part.
        actor.figure->Object().SetActive(false);
    }
    actor.role = std::move(role);
    // CastBathers chooses by this ID, so clearing it keeps the player's actor from being cast as a
    // bather.
    if (isPlayer) actor.role.ID = 0;
}

Ref<CBaseRoleAction> MovieStage::PlayerFigure(Ref<CBasePlayer> player, const std::string& name) {
    const auto object = player ? QZ::InstanceGameObject("Role", &Object()) : nullptr;
    if (!object) return nullptr;
    object->SetName(name);
    const auto figure = object->Get<CRoleAction>();
    // The name "Role" is given only to the player's own actor. In an underwater scene he gets a
    // ready figure, without the hair, equipment and colors set below.
    if (name == "Role" && DataMgrs::SceneData->GetLandType(player->SceneNum()) == E_LandType::InWater) {
        figure->ForMovieRoleUnderSeaDo1();
        return figure;
    }
    const uint8_t sex = player->OwnSex();
    figure->SetSex(sex);
    figure->SetHair(sex, player->HeadStyle);
    for (const auto& worn : player->Equip)
        if (worn) figure->SetEquip(sex, worn->ShowID());
    figure->SetMaterialChangeColor(player->PlayerPallet);
    figure->SetShadowActive(true);
    return figure;
}

Ref<CBaseRoleAction> MovieStage::NpcFigure(int npc, const std::string& name) {
    const auto figure = npc ? CNpcAction::GetShowNpc(nullptr, 0, npc, 0, &Object(), false, name) : nullptr;
    if (figure) figure->MovieNpcShow();
    return figure;
}

// The team takes the places in the bath by lot. Those on the left look to the right.
void MovieStage::CastBathers() {
    std::vector<int> free{0, 1, 2, 3};
    std::vector<Actor*> bathers;
    for (Actor& actor : m_actors)
        if (Among(actor.role.ID, CTft_Role::kBather)) bathers.push_back(&actor);
    isShowBath = !bathers.empty();
    // The minimum and maximum below need at least one bather.
    if (!isShowBath) return;
    const auto [left, right] = std::ranges::minmax(bathers, {}, [](const Actor* one) { return one->at.x; });
    for (Actor* bather : bathers) {
        if (free.empty()) return;
        const auto drawn = free.begin() + RandomInt(0, static_cast<int>(free.size()) - 1);
        const auto member = TeamMember(*drawn);
        // The place is used up even when nobody holds it. That bather then stays without a
        // picture, and no member can be drawn twice.
        free.erase(drawn);
        if (!member) continue;
        const auto model = Part("Movie_BathPic")->Child("BathSample");
        const auto object = model->Copy(model->Parent(), Format("BathPic-{0:D}", bather - m_actors.data()));
        object->SetActive(true);
        object->Get<Panel>()->SetDepth(bather->at.y);
        bather->bath = GetChildComponent<Sprite>(object, "Spr");
        bather->bath->SetPicture(Format("00-{0}", RandomInt(1, 3)));
        // Doubling x avoids rounding the middle: with bathers at 100 and 301, one at 200 gives 400
        // <= 401 and is mirrored. A lone bather is mirrored too.
        if (2 * bather->at.x <= left->at.x + right->at.x) bather->bath->Object().SetScale({-1, 1, 1});
        bather->bathAtlas = GetBathSprNum(*member);
        bather->colors = member->PlayerPallet;
    }
}

// A record for the dialogue box; empty when there is no such speaker.
Ref<CBaseClientObj> MovieStage::Speaker(int NID) {
    Ref<CBasePlayer> player = NID == CTft_Role::kPlayerSpeaks ? QZ::InGamePlayer() : nullptr;
    for (const int first : {CTft_Role::kBather + 0, CTft_Role::kTeam + 0, CTft_Role::kTeamSpeaks + 0})
        if (const auto place = Among(NID, first)) player = TeamMember(*place);
    if (player) {
        // ChangeBody works on a copy, so the living player keeps his present body.
        const auto copy = Record::Make<CBasePlayer>();
        copy->CopyHuman(player);
        copy->ChangeBody(0);
        return copy;
    }
    const auto pet = Pet(NID);
    const int id = pet ? pet->ID : NID < CTft_Role::kPlayerSpeaks ? NID : 0;
    // ShowNextTalk skips a talk for which this returns nothing.
    if (id < 1 || !DataMgrs::NpcData->FindOne(id).ID) return nullptr;
    const auto npc = Record::Make<TMapNpc>();
    npc->LoadFromNpcID(id);
    // Who has no portrait is shown as this figure.
    if (const auto figure = CNpcAction::GetShowNpc(npc, 1, id, 0, &Object(), false, "TalkNpc")) {
        npc->SetShowNpc(figure);
        figure->FollowNpcCheckShow();
        figure->Object().SetActive(false);
    }
    return npc;
}

// --- Pictures and the background

void MovieStage::AddPicture(CTft_Picture data) {
    Picture& picture = m_pictures.emplace_back();
    // A reference into `data`: the changes to the name below are kept with the picture, and
    // ShowPicture builds its frame names from them. It is not to be used after the move at the
    // end.
    std::string& name = data.Name;
    const bool isEmotion = name.starts_with('E'), isLight = name.starts_with('S');
    const bool mirrored = isLight && name.ends_with('R');
    if (isEmotion) name.resize(4);
    // A light ending in R uses the pictures of its L twin, turned round: "S12R" becomes "S12L",
    // with "12L" as its light and "S12L-01" as its first frame.
    if (mirrored) name.back() = 'L';

    const auto model = Part("Movie_Pics")->Child("EmoSample");
    const auto object = model->Copy(model->Parent(), name);
    object->SetActive(true);
    picture.at = picture.goal = data.desXY[0].at;
    object->SetPosition(TPoint{picture.at.x, -picture.at.y}.ToV2());
    picture.panel = object->Get<Panel>();
    picture.sprite = GetChildComponent<Sprite>(object, "pic");
    if (mirrored) picture.sprite->Object().SetScale({-1, 1, 1});
    if (isEmotion) picture.sprite->SetAtlas(CAtlasManager::GetAtlas_Emotions());
    if (isEmotion || isLight) g_Func::SetspriteName(picture.sprite, name + "-01");
    if (isLight) picture.light = name.substr(1);
    if (isLight && !TakeLight(*picture.sprite, picture.light))
        QZ::CallDownload("Atlas_Light_" + picture.light, "Lights/", E_TemplateUseType::MovieLight);
    picture.data = std::move(data);
}

void MovieStage::SetBackground() {
    const auto [kind, name] = m_script.bg->Shows();
    m_background = kind;
    m_view.at = m_view.goal = m_script.bg->desXY[0].at;
    PlaceCamera(m_view.at);
    // A name that is no number, or one above 65535, gives scene 0.
    const int scene = ParseNumber<uint16_t>(name).value_or(0);
    if (kind == CTft_Ground::Picture) {
        m_CG = GetChildComponent<Sprite>(Part("Movie_CG"), "Spr");
        // SetCGAtlas reads the name back from the sprite to find the atlas, so it must be set even
        // though the picture can't be shown yet.
        m_CG->SetPicture(name);
        Manager<CLoadingAnimManager>()->NeedShowLoadAdd(Ref<Tracked>(this));
    } else if (kind == CTft_Ground::Map) {
        // The callback is registered before the data is requested, so it is in place whenever the
        // data arrives.
        m_cMyMap->SetAfterMapDataDo(Callback::To(m_cMyMap, &CMap::LoadSceneGround, scene));
        Manager<CGroundDataManager>()->PrepareNextGround(scene, m_cMyMap);
    } else {
        m_cMyMap->LoadUniqueMovieGround(scene);
    }
}

void MovieStage::SetCGAtlas() {
    constexpr float C_CGScale = 0.703125f;
    m_CG->SetAtlas(CAtlasManager::Current()->GetAtlas_MovieCG(m_CG->Picture()));
    // Without the atlas the loading sign stays, and the next TakeAtlases tries again.
    if (!m_CG->GetAtlas()) return;
    m_CG->MakeNatural();
    m_CG->Object().SetScale(C_CGScale);
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(Ref<Tracked>(this));
}

void MovieStage::TakeAtlases() {
    if (m_CG && !m_CG->GetAtlas()) SetCGAtlas();
    for (const Picture& picture : m_pictures)
        if (!picture.light.empty() && !picture.sprite->GetAtlas()) TakeLight(*picture.sprite, picture.light);
    for (Actor& actor : m_actors) {
        // CastBathers sets `bath` together with bathAtlas, so a number other than 0 means that the
        // sprite exists. One that already has its atlas is passed over, so repeated calls don't
        // recolor it again.
        if (!actor.bathAtlas || actor.bath->GetAtlas()) continue;
        actor.bath->SetAtlas(CAtlasManager::Current()->GetAtlas_MovieBath(actor.bathAtlas));
        if (!actor.bath->GetAtlas()) continue;
        actor.bath->MakeNatural();
        actor.ownAtlas = gGameRuleFunc::SetShowInfoHeadPic(actor.bath, actor.colors, /*ownAtlas=*/true);
    }
}
