// How a cut-scene runs. A point ends when its time has passed, all who take part have reached their waypoint,
// and its talks have been read.
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/cutscene/MovieStage.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/map/CMap.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/Resources.h"

using g_Func::SetGOActive;

namespace {

constexpr int kKeep = Waypoint::kKeep;
constexpr TPoint kHalfView{400, 300};

bool IsOverTime(double since, int milliseconds) {
    // The limit itself isn't over yet: with 180, a rounded 180 ms is false and 181 is true.
    return RoundEven((World::Time() - since) * 1000) > milliseconds;
}

// By its line in the table of sounds; empty for none.
std::string SoundName(int number) {
    constexpr size_t kEnding = 4;
    const std::string table = number >= 1 ? Resources::Text("Data/soundtabel").value_or("") : "";
    for (std::string_view rest = table; !rest.empty();) {
        const std::string_view line = Trim(NextLine(rest));
        // Blank lines don't count, and the first line with text has number 0, which can't be asked
        // for. So 1 gives the second such line, without its last four characters: "door.wav"
        // becomes "door".
        if (!line.empty() && number-- == 0)
            return std::string(line.substr(0, line.size() > kEnding ? line.size() - kEnding : line.npos));
    }
    return {};
}

// The step is 1 or more.
void HeadFor(StageMover& mover, const auto& track, int step, bool withSound = true) {
    const Waypoint &next = track.At(step), &last = track.At(step - 1);
    mover.goal = next.at;
    mover.Move_speed = next.Move_speed;
    // A looped waypoint starts no sound here, nor does one that follows a loop of the same number.
    if (!withSound || next.MusicLoop || (last.MusicLoop && last.MusicNo == next.MusicNo)) return;
    if (const std::string sound = SoundName(next.MusicNo); !sound.empty()) QZ::PlaySEB(sound);
}

void SetForceStep(Ref<CBaseRoleAction> figure, int frame) {
    // Frame 0 releases the figure, other values are limited to a byte. An empty figure fails both
    // casts, so nothing happens, and an unchanged step isn't set again.
    const uint8_t step = frame ? Limit<uint8_t>(frame) : CNpcAction::kNoStep;
    if (auto* npc = dynamic_cast<CNpcAction*>(figure.Get()); npc && npc->ForceStep() != step)
        npc->SetForceStep(step);
    if (auto* player = dynamic_cast<CRoleAction*>(figure.Get()); player && player->ForceStep() != step)
        player->SetForceStep(step);
}

Vec2 PositionOf(TPoint place) { return TPoint{place.x, -place.y}.ToV2(); }

}  // namespace

bool MovieStage::Play() {
    if (now_point >= std::ssize(m_script.points)) return false;
    // The clock starts with the first frame played, so the time spent on building and waiting
    // doesn't shorten point 0. Its effect is set here because BeginEffects runs only from point 1
    // on.
    if (!m_pointBegan) {
        m_pointBegan = m_view.OldTime = World::Time();
        SceneEffect = Point().Eff1;
    }
    InfoUpdate();
    MovieObjShow();
    return true;
}

const CutscenePoint& MovieStage::Point() const {
    // NextPoint may step past the end within a frame that still has to be drawn; the last point
    // then serves. Play has already returned for a script without points.
    return m_script.points[std::min<size_t>(now_point, m_script.points.size() - 1)];
}

// --- The timeline

void MovieStage::InfoUpdate() {
    // Set anew in each frame; Shake clears it again for as long as the point asks for no
    // background.
    IsShowBG = true;
    if (now_point > 0)
        for (const uint8_t code : {Point().Eff2, Point().Eff3}) Shake(code);
    // While someone talks, nobody moves and the point can't end, but the shaking above goes on.
    if (IsTalking) return WaitForTalk();

    bool arrived = true;
    if (const auto& ground = m_script.bg; ground && ground->TakesPart(now_point)) {
        if (now_point == ground->start_point) m_view.goal = ground->At(1).at;
        // `&=` evaluates its right side even when someone is still on the way; `&&` would stop the
        // others from moving.
        arrived &= m_view.GetPosition(World::Time());
    }
    for (Actor& actor : m_actors) {
        const bool plays = actor.role.TakesPart(now_point);
        SetGOActive(actor.figure, plays);
        if (plays) arrived &= Move(actor);
    }
    for (Picture& picture : m_pictures) {
        const bool plays = picture.data.TakesPart(now_point);
        // A LoopTime of 0 means that the picture has played all its rounds.
        SetGOActive(picture.sprite, plays && picture.data.LoopTime != 0);
        if (plays) arrived &= picture.GetPosition(World::Time());
    }
    // The order matters: ShowNextTalk opens the dialogue box, so it may be asked only when
    // everyone has arrived and the time is over. The point ends only when it finds no further
    // talk.
    if (arrived && IsOverTime(*m_pointBegan, Point().time) && !ShowNextTalk()) NextPoint();
}

bool MovieStage::Move(Actor& actor) {
    if (actor.direction == kKeep) actor.direction = StageMover::Direction2(actor.at, actor.goal);
    // When the way to the goal gives no direction either, the waypoint's own one is used.
    // NextWaypoint has already replaced kKeep there by the inherited value.
    if (actor.direction == kKeep)
        actor.direction = actor.role.At(now_point - actor.role.start_point).direction;
    const bool arrived = actor.GetPosition(World::Time());
    if (arrived && E_Pose{actor.pose} == E_Pose::Walk) actor.pose = static_cast<int>(E_Pose::Stand);
    // The figure is told only of changes. The initial pair of -1 is there to be replaced by the
    // first real values.
    if (const std::pair now{actor.direction, actor.pose};
        actor.figure && std::exchange(actor.shown, now) != now) {
        // The mask keeps the direction within 0 to 7, so 9 becomes 1.
        if (actor.direction != kKeep) actor.figure->SetDirection(actor.direction & 7);
        if (actor.pose != kKeep) actor.figure->SetPose(E_Pose{Limit<uint8_t>(actor.pose)});
    }
    return arrived;
}

// An actor never sets off for its last waypoint.
void MovieStage::NextWaypoint(Actor& actor, int step) {
    if (step >= actor.role.total_step()) return;
    RRole_Tcoordinates &next = actor.role.desXY[step], &last = actor.role.desXY[step - 1];
    HeadFor(actor, actor.role, step);
    // The inherited value is written back into the script, so a row of kKeep waypoints passes the
    // same pose along.
    if (next.Move_state == kKeep) next.Move_state = last.Move_state;
    actor.pose = next.Move_state;
    // Taken before the next line fills in kKeep: Move must still see it in order to turn the actor
    // towards its goal.
    actor.direction = next.direction;
    if (next.direction == kKeep) next.direction = last.direction;
    SetForceStep(actor.figure, next.RI);
}

void MovieStage::NextPoint() {
    // On leaving its first point a track heads for waypoint 1: with start_point 3 and now_point 3
    // the step is 3 - 3 + 1. The goals must therefore be set before now_point goes up.
    const auto stepOf = [&](const auto& track) { return now_point - track.start_point + 1; };
    if (const auto& ground = m_script.bg; ground && ground->TakesPart(now_point))
        HeadFor(m_view, *ground, stepOf(*ground), /*withSound=*/false);
    for (Actor& actor : m_actors)
        if (actor.role.TakesPart(now_point)) NextWaypoint(actor, stepOf(actor.role));
    // Unlike an actor, a picture does set off for the waypoint numbered total_step.
    for (Picture& picture : m_pictures)
        if (picture.data.TakesPart(now_point) && stepOf(picture.data) <= picture.data.total_step())
            HeadFor(picture, picture.data, stepOf(picture.data));
    // The search for talks starts again from the top of the list, so talks needn't be sorted by
    // point.
    m_nextTalk = 0;
    m_pointBegan = m_quakedAt = World::Time();
    if (++now_point < std::ssize(m_script.points)) BeginEffects();
}

// --- Effects

void MovieStage::BeginEffects() {
    constexpr int kLastEffect = 10, kFirstQuakeInterval = 180, kMusicNameLength = 7;
    const CutscenePoint& point = Point();
    const bool keepsEffect =
        point.Eff1 == 1 || point.Eff1 == 2 || point.Eff1 == 6 || point.Eff1 > kLastEffect;
    // These codes leave the effect of the earlier point running.
    if (!keepsEffect) SceneEffect = point.Eff1;
    for (const uint8_t code : {point.Eff2, point.Eff3}) {
        // Puts the view back to its middle, so that no offset is left over from an earlier quake.
        if (code <= CutscenePoint::kFading) m_quake = {};
        if (code == CutscenePoint::kFading) QuakeInterval = kFirstQuakeInterval;
    }
    std::string music = SoundName(point.Eff4);
    // At point 1, when neither of the first two points names music, the scene's own is played.
    // With an empty name the present music simply goes on.
    if (const auto me = QZ::InGamePlayer(); me && now_point == 1 && !point.Eff4 && !m_script.points[0].Eff4)
        music =
            std::string(DataMgrs::SceneData->FindOne(me->SceneNum()).MusicName).substr(0, kMusicNameLength);
    if (!music.empty()) QZ::PlayBGM(music);
}

void MovieStage::Shake(uint8_t code) {
    static constexpr TPoint kFast[] = {{5, -5}, {-5, 5}, {5, 2}, {-5, -5}, {0, 0}, {5, 5}, {0, -2}};
    static constexpr TPoint kFading[] = {{2, -2}, {-2, 2}, {3, 0}, {-2, -2}, {0, 0}, {5, 5}, {0, 0}};
    const auto next = [&](std::span<const TPoint> pattern) {
        // Uses the present offset and moves on, starting over after the last. Both patterns have
        // seven entries, so QuakeStep stays valid when the kind changes.
        m_quake = pattern[std::exchange(QuakeStep, (QuakeStep + 1) % static_cast<int>(pattern.size()))];
    };
    if (code == CutscenePoint::kFast) next(kFast);
    if (code == CutscenePoint::kNoBackground) IsShowBG = false;
    if (code == CutscenePoint::kFading && IsOverTime(m_quakedAt, QuakeInterval)) {
        m_quakedAt = World::Time();
        // The offsets follow each other faster and faster: the first comes after more than 180 ms,
        // the next after 172, then 164, down to 0.
        QuakeInterval = std::max(QuakeInterval - 8, 0);
        next(kFading);
    }
}

// --- Talks

// False when this point has no more.
bool MovieStage::ShowNextTalk() {
    while (m_nextTalk < m_script.talk.size()) {
        // The index moves on before the checks, so a talk that is skipped, for its point or for
        // want of a speaker, isn't looked at again in this point.
        const CTft_Talk& talk = m_script.talk[m_nextTalk++];
        if (talk.point != now_point) continue;
        Destroy(m_speaker);
        m_speaker = Speaker(talk.NID);
        if (!m_speaker) continue;
        const std::string text = DataMgrs::TalkData->GetTalkMemo(Limit<uint16_t>(talk.TID));
        m_box = Form<TSe_TalkMsgFormPlus>()->showMsg(Callback::Do(this, [] {}), text, m_speaker, true);
        // The talk lasts at least this long, even when the box is closed earlier.
        m_talkEnds = World::Time() + talk.time / 1000.0;
        return IsTalking = true;
    }
    return false;
}

void MovieStage::WaitForTalk() {
    // Ends when the time is up and the box no longer waits. The next talk or point then follows in
    // a later frame.
    IsTalking = World::Time() < m_talkEnds || Form<TSe_TalkMsgFormPlus>()->Waits(m_box);
}

// --- What is seen

void MovieStage::MovieObjShow() {
    if (!m_script.bg) return;
    TPoint middle = m_view.at;
    if (m_background == CTft_Ground::Map) {
        // Nothing is placed until the ground has loaded, as its size is needed for the limits
        // below.
        if (!m_cMyMap->CheckGroundDataLoad()) return;
        // Keeps the view from running over the far edges: on a ground 1000 wide, a middle of 900
        // becomes 600. PlaceCamera sees to the near edges.
        middle = {std::min(middle.x, m_cMyMap->FGroundW() - kHalfView.x),
                  std::min(middle.y, m_cMyMap->FGroundH() - kHalfView.y)};
    }
    // The quake is added after that limit, so it can be seen at the far edges too.
    PlaceCamera({middle.x + m_quake.x, middle.y + m_quake.y});
    m_cMyMap->RefreshMap(/*bMovie=*/m_background != CTft_Ground::Map);
    if (m_CG) m_CG->Object().Parent()->SetPosition(QZ::CameraObj()->Position().XY());

    for (const Actor& actor : m_actors) {
        const bool isPlayer = m_script.pactor && &actor == &m_actors.front();
        // In a bath scene only the player's figure follows its actor; the bathers' sprites are
        // moved below.
        if (actor.figure && (isPlayer || !isShowBath))
            actor.figure->Object().SetPosition(PositionOf({actor.at.x, actor.at.y + actor.lowered}));
        // A bather appears only after the first point of his role.
        if (actor.bath && now_point > actor.role.start_point && actor.role.TakesPart(now_point)) {
            actor.bath->Object().SetActive(true);
            actor.bath->Object().SetPosition(PositionOf(actor.at));
        }
    }
    for (Picture& picture : m_pictures)
        if (picture.data.TakesPart(now_point) && picture.data.LoopTime != 0) ShowPicture(picture);

    SetGOActive(m_cMyMap->GroundObj(), IsShowBG);
    m_cMyMap->DoSetActiveMovieElm(IsShowBG);
    SceneEffectShow();
}

// The forms and the tint go with it.
void MovieStage::PlaceCamera(TPoint middle) {
    const auto camera = QZ::CameraObj();
    // At least half a view from the top and left, so a middle of {100, 50} is raised to {400,
    // 300}.
    camera->SetPosition(PositionOf({std::max(middle.x, kHalfView.x), std::max(middle.y, kHalfView.y)}));
    QZ::FormRoot()->SetWorldPosition(camera->WorldPosition());
    if (m_ColorEffect) m_ColorEffect->Object().Parent()->SetWorldPosition(camera->WorldPosition());
}

bool MovieStage::Animate(Picture& picture) {
    if (!IsOverTime(picture.OverTime, picture.data.fq)) return false;
    picture.OverTime = World::Time();
    // Frames count from 1 to h times w: with 2 and 3 the steps run from 1 to 6, and the change
    // back to 1 completes a round. The product is made in 64 bits so that it can't overflow an
    // int.
    if (picture.pic_step < Limit<int>(int64_t{picture.data.h} * picture.data.w)) {
        ++picture.pic_step;
        return false;
    }
    picture.pic_step = 1;
    return true;
}

void MovieStage::ShowPicture(Picture& picture) {
    CTft_Picture& data = picture.data;
    const int step = now_point - data.start_point;
    // In its first point the picture keeps its frame and its clock is held at the present, so the
    // animation begins with the next point. There, a frame given by the waypoint comes before the
    // animation.
    if (step == 0)
        picture.OverTime = World::Time();
    else if (data.At(step).RI)
        picture.pic_step = data.At(step).RI;
    else if (data.LoopTime >= 1 && Animate(picture) && !(IsTalking && World::Time() < m_talkEnds))
        --data.LoopTime;
    if (data.LoopTime == 0) SetGOActive(picture.sprite, false);
    picture.panel->Object().SetPosition(PositionOf(picture.at));
    picture.panel->SetDepth(Limit<int>(int64_t{data.DexY} + picture.at.y));
    // Only emotions and lights have numbered frames: "S12L" at step 3 shows "S12L-03".
    if (data.Name.starts_with('E') || data.Name.starts_with('S'))
        picture.sprite->SetPicture(Format("{0}-{1:D2}", data.Name, picture.pic_step));
}

void MovieStage::SceneEffectShow() {
    const bool tints = SceneEffect >= CutscenePoint::kRed && SceneEffect <= CutscenePoint::kOwnColor;
    SetGOActive(m_ColorEffect, tints);
    if (!tints || !m_ColorEffect) return;
    const CutscenePoint& p = Point();
    const Color colors[] = {Color::Bytes(250, 125, 125, 125), Color::Bytes(125, 125, 125, 175),
                            Color::Bytes(p.ColorR, p.ColorG, p.ColorB, p.ColorA)};
    if (SceneEffect != CutscenePoint::kBlack)
        m_ColorEffect->SetPicture(SceneEffect == CutscenePoint::kRed ? "redred" : "white");
    // The table is indexed by the distance from kRed, so its order must match that of the
    // constants. The last color is read from the present point, even when the effect was begun by
    // an earlier one.
    m_ColorEffect->SetColor(colors[SceneEffect - CutscenePoint::kRed]);
}
