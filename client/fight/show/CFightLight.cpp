/*
 * Plays one light of a motion. SetLight copies its data and works out the file name, the mirroring
 * and the path; LoadPicture brings the atlas or the effect, or puts the light on the list of those
 * that wait for the file. DoUpdate waits for the right moment, calls Start, and from then on has
 * UpdateNext choose the frames and ShowStep draw them. m_ePlayStatus goes from MotionStart through
 * LightStart to LightStop, and most steps look at it first. All lights share the two containers at
 * the top, which connect them with the downloads.
 */
#include "client/fight/show/CFightLight.h"

#include <map>
#include <set>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CFightLightData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/rules/MotionRules.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/CBasePlayer.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/motion/FieldSpeed.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightStatusUI.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Particles.h"
#include "engine/resource/Config.h"
#include "engine/widgets/Motion.h"
#include "engine/widgets/Tween.h"

static const TypeName<CFightLight> kName;

namespace {

constexpr const char* kSpeedLine = "S60000";  // announces a great skill across the screen
constexpr int kOverFigure = 100;              // a depth

std::map<std::string, std::vector<Ref<CFightLight>>> FDownloadDoMap;  // who waits for which file
std::set<std::string> DownloadLightName;                              // all that were asked for

// Two lights of statuses are drawn the other way round.
bool IsDrawnBackwards(const std::string& picture) { return picture == "S10947L" || picture == "S10923L"; }

Ref<Atlas> AtlasOf(const std::string& picture) {
    const auto atlases = CAtlasManager::Current();
    return atlases ? atlases->GetAtlas_FightLight(picture) : nullptr;
}

}  // namespace

// The value of the kind is the index into the letters, so their order must match the enum. A value
// beyond them adds no letter.
std::string CFightLight::GetLightName(int iID, E_LightPicDirKind eKind) {
    static constexpr const char* kLetters[] = {"", "L", "R", "F", "B"};
    const auto kind = static_cast<size_t>(eKind);
    return "S" + std::to_string(iID) + (kind < std::size(kLetters) ? kLetters[kind] : "");
}

// --- Setting it up

void CFightLight::SetLight(Ref<COnceAttackMng> owner, const Data& data, TPoint shift, bool ofStatus) {
    using enum E_LightPicDirKind;
    // Comes before the checks, so a light that is turned down below is left idle with ID 0. It
    // also empties the path, to which the points are only appended.
    DoClear();
    const CFightUnit& unit = *owner->Unit();
    const E_LightPicDirKind kind = data.LightPositionKind;
    const auto layer = owner->Layer(kind);
    if (data.LightID == 0 || data.LightPath.empty() || !layer) return;
    m_cMgr = owner;
    m_data = data;
    IsStatusLight = ofStatus;

    // There are only pictures for the left side.
    const bool onRight = unit.FightPartyKind() == E_FightPartyKind::Right;
    m_strFileName = GetLightName(data.LightID, kind == Right ? Left : kind);
    // The picture is that of the left side, so a unit on the left has to mirror it for Right. For
    // a unit on the right the sides are swapped, and it is Left that needs the mirroring.
    const bool mirrored = kind == (onRight ? Left : Right),
               backwards = ofStatus && IsDrawnBackwards(m_strFileName);
    FLRNeedRotate = mirrored || backwards;

    // A status light lies under the figure and counts from there. The others lie in a layer of the
    // field, so they count from the unit's starting place, cut to whole numbers.
    const auto body = ofStatus ? unit.FightRoleAct()->FShowContainer() : nullptr;
    const Vec2 origin = body ? Vec2() : Vec2{std::trunc(unit.StartPos().x), std::trunc(unit.StartPos().y)};
    // With a start at x = 100, a point at 30 and a shift of 5, a unit on the left gets 135 and one
    // on the right 65. A picture drawn backwards swaps this, unless it is mirrored as well. The y
    // of the data runs the other way and changes its sign.
    const float way = onRight != (backwards && !mirrored) ? -1 : 1;
    for (const TPoint& point : data.LightPath) {
        const Vec2 place = point.ToV2() + shift.ToV2();
        LightPath.push_back(origin + Vec2{way * place.x, -place.y});
    }
    Object().SetParent(body ? body : Ref(&layer->Object()));
    Object().SetRotation({0, FLRNeedRotate ? 180.f : 0.f, 0});
    m_cMainSprite = Object().GetOrAdd<Sprite>();
    m_cMainSprite->SetDepth(kind == Behind ? -kOverFigure : kOverFigure);
    m_ePlayStatus = E_LightPlayStatus::MotionStart;
    LoadPicture();
}

void CFightLight::LoadPicture() {
    // A download may end after the light has stopped, or when its effect is already there; then
    // there is nothing to do.
    if (m_ePlayStatus == E_LightPlayStatus::LightStop || m_3DPrefab) return;
    const auto table = Config::Flag("fight.effects", true) ? DataMgrs::FightLightData : nullptr;
    const std::string forRight = GetLightName(m_data.LightID, E_LightPicDirKind::Right);
    // A mirrored light takes the table's entry for the right side if there is one, such as "S12R",
    // and otherwise that of its file name. The shift and the speed below come from the same entry.
    const std::string& entry =
        table && FLRNeedRotate && !table->Get3DObjectName(forRight).empty() ? forRight : m_strFileName;
    const std::string effect = table ? table->Get3DObjectName(entry) : "";
    if (effect.empty()) {
        m_cMainSprite->SetAtlas(AtlasOf(m_strFileName));
        m_cMainSprite->MakeNatural();
        if (!m_cMainSprite->GetAtlas()) return RegisterOneDownload("Atlas_Light_" + m_strFileName, false);
        // The light started before its atlas was there, so Start could show the band only without
        // a picture. Now it is shown again.
        if (m_ePlayStatus == E_LightPlayStatus::LightStart && m_strFileName == kSpeedLine) ShowSpeedLine();
        return;
    }
    // "Empty" gives a bare object: the light then counts as loaded, draws nothing and asks for no
    // file.
    m_3DPrefab = effect == "Empty" ? SceneObject::Create(effect, &Object())
                                   : QZ::InstanceGameObject(effect, &Object());
    if (!m_3DPrefab) return RegisterOneDownload(effect, true);
    m_3DPrefab->SetPosition(table->GetShift(entry));
    // The parts keep their order among themselves: one with depth 3 comes to 103 over the figure,
    // or to -97 behind it.
    for (const auto& part : m_3DPrefab->GetAllBelow<Widget>())
        part->SetDepth(m_cMainSprite->Depth() + part->Depth());
    if (const float speed = table->GetSpeed(entry); speed != 1)
        for (const auto& particles : m_3DPrefab->GetAllBelow<Particles>()) particles->SetPace(speed);
}

void CFightLight::DoClear() {
    Stop();
    // Stop alone keeps the ID and the path, from which StatusLightReset can start the light again.
    // Without them it is idle.
    m_data.LightID = 0;
    LightPath.clear();
}

void CFightLight::Stop() {
    m_ePlayStatus = E_LightPlayStatus::LightStop;
    Motion::Stop(&Object());
    Object().SetActive(false);
    Destroy(m_3DPrefab);
    if (m_cMainSprite) m_cMainSprite->SetAtlas(nullptr);
}

// --- Playing

void CFightLight::DoUpdate(int byMotionCount) {
    if (m_ePlayStatus == E_LightPlayStatus::LightStart) return UpdateNext();
    if (m_ePlayStatus == E_LightPlayStatus::LightStop) return;
    const int wait = m_data.LightWaite;
    // A wait from 1 to kLastStepTime is a step of the motion; any other value is put to the
    // owner's Reached. Step 1 is treated as 2, so both start when the count comes to 2.
    const bool byStep = wait >= 1 && wait <= CH_TMotionInfo_RunTime::kLastStepTime;
    if (byStep ? byMotionCount >= std::max(wait, 2) : m_cMgr->Reached(wait)) Start();
}

void CFightLight::Start() {
    if (m_strFileName == kSpeedLine) ShowSpeedLine();
    m_ePlayStatus = E_LightPlayStatus::LightStart;
    currPlayCount = 1;
    currPicCount = m_data.LightStart;
    ChangeOldTime = World::Time();
    // The first frame is drawn only after LightInterval has passed. Until then no picture of an
    // earlier play may show.
    m_cMainSprite->SetPicture({});
    Object().SetPosition(LightPath.front());
    Object().SetActive(true);
    Travel();
}

void CFightLight::StatusLightReset() {
    if (m_data.LightID && m_ePlayStatus == E_LightPlayStatus::LightStop) {  // it has flown to its end
        // The status must change before LoadPicture, which does nothing for a stopped light.
        // Loading is needed because Stop took the atlas and the effect away.
        m_ePlayStatus = E_LightPlayStatus::MotionStart;
        LoadPicture();
    }
    if (m_ePlayStatus == E_LightPlayStatus::MotionStart) Start();
    currPicCount = m_data.LightStart;
}

void CFightLight::Travel() {
    const bool curved = m_data.LightMoveKind == E_LightMoveKind::Curve;
    if (LightPath.size() < 2 || !(curved || m_data.LightMoveKind == E_LightMoveKind::Line)) return;
    const Vec2 from = LightPath[0], to = LightPath[1];
    std::vector<Vec3> path{from, to};
    float speed = MotionSpeed(m_data.LightSpeed);
    // A curve whose height isn't a finite number keeps the straight path, but still ends with
    // Stop.
    if (curved && std::isfinite(m_data.LightCurveHeight)) {
        const float height = 83 * m_data.LightCurveHeight;
        // With a start at y = 100 and a height of 1, way 0 puts the top at 183 and way 1 at 17.
        // Any other way takes 83 itself as the place, whatever the start.
        const float top = m_data.LightCurveWay == 0   ? from.y + height
                          : m_data.LightCurveWay == 1 ? from.y - height
                                                      : height;
        path = {from, {(from.x + to.x) / 2, top}, to};
        speed *= gGameRuleFunc::GetTweenCurveSpeedRationV3(path);
    }
    // Only a curve stops the light on arrival. After a straight flight it stays at the end of its
    // path, and its frames go on by their own rule.
    Motion::Path(&Object(), path, speed, curved ? Callback::To(this, &CFightLight::Stop) : Callback());
}

void CFightLight::UpdateNext() {
    const int last = m_data.LightEnded;
    // Running upwards to 8 with a total of 6, it is in range up to 6. Running down from 8 to 3, it
    // is in range as long as it is at least 3.
    const bool inRange =
        InOrder() ? currPicCount <= std::min<int>(last, m_data.LightTotal) : currPicCount >= last;
    switch (m_data.LightShowKind) {
        case E_LightShowKind::Repeat:
            if (!inRange) currPicCount = m_data.LightStart;
            // The count of plays starts at 1, so with LightPlayOlder at 3 the light stops after
            // the third. With 0 it goes on without end, as a status light does with any number.
            if (!inRange && m_data.LightPlayOlder && ++currPlayCount > m_data.LightPlayOlder &&
                !IsStatusLight)
                return Stop();
            return ShowStep(true);
        case E_LightShowKind::ToEnd:
            currPicCount = InOrder() ? std::min(currPicCount, last) : std::max(currPicCount, last);
            return ShowStep(true);
        case E_LightShowKind::OneTime:
            if (inRange) return ShowStep(true);
            currPicCount = m_data.LightStart;
            // A status light isn't stopped here: its count is back at the start, so the next
            // update begins another round.
            if (!IsStatusLight) Stop();
            return;
        case E_LightShowKind::Stop:
            return ShowStep(false);
        default:
            return;
    }
}

void CFightLight::ShowStep(bool advance) {
    // Only the part below a full second counts: after a halt of 2.25 seconds this is 250, so a
    // long halt doesn't skip a long run of frames.
    const int elapsed = static_cast<int>(std::fmod(World::Time() - ChangeOldTime, 1.0) * 1000);
    if (elapsed <= m_data.LightInterval) return;
    ChangeOldTime = World::Time();
    // The count may stand one past the last frame or at 0, for which there is no picture to draw.
    currPicCount =
        InOrder() || !advance ? std::min<int>(currPicCount, m_data.LightTotal) : std::max(currPicCount, 1);
    // Frame 7 of "S12L" is the picture "S12L-07".
    g_Func::SetspriteName(m_cMainSprite, Format("{0}-{1:D2}", m_strFileName, currPicCount));
    if (!advance) return;
    // A slow frame skips pictures to keep pace: with an interval of 40 and 100 elapsed, the count
    // moves by 2.
    const int frames = m_data.LightInterval > 0 ? elapsed / m_data.LightInterval : 1;
    // Upwards it may reach the total plus 1, by which UpdateNext sees that the last frame has had
    // its turn.
    currPicCount = InOrder() ? std::min(currPicCount + frames, m_data.LightTotal + 1)
                             : std::max(currPicCount - frames, 0);
}

void CFightLight::ShowSpeedLine() const {
    const auto overlay = CFightStatusUI::Instance();
    if (!overlay || !overlay->SpeedLight) return;
    const auto band = AtlasOf(kSpeedLine);
    overlay->SpeedLight->SetAtlas(band);
    if (band && !band->Pictures().empty()) overlay->SpeedLight->SetPicture(band->Pictures().front().name);
    overlay->SpeedLight->SetSize(2496, 160);
    g_Func::SetGOActive(overlay->SpeedLight, true);
    overlay->ReadyCallCloseSpeedLight();

    const CFightUnit& unit = *m_cMgr->Unit();
    // The band shows for any unit, but the head only for one with a positive PID whose player is
    // found.
    const auto player = unit.PID() > 0 ? CFightUnit::GetBasePlayerInfo(unit.PID()) : nullptr;
    const bool left = unit.FightPartyKind() == E_FightPartyKind::Left;
    const auto head = left ? overlay->HeadLight_L : overlay->HeadLight_R;
    if (!player || !head) return;
    head->SetAtlas(CRoleAction::GetFightHead(player->OwnSex(), player->HeadStyle));
    gGameRuleFunc::SetShowInfoHeadPic(head, player->PlayerPallet, /*ownAtlas=*/false);
    g_Func::SetspriteName(head, left ? "01-1" : "00-1");
    head->Object().SetScale(2);
    g_Func::SetGOActive(head, true);
    if (const auto slide = head->Get<TweenPosition>()) slide->Restart();
}

// --- Downloads

void CFightLight::RegisterOneDownload(const std::string& file, bool effect) {
    // Asking again for what is on its way costs nothing, and a download may have been called off meanwhile.
    const auto use = effect ? E_TemplateUseType::FightLight3D : E_TemplateUseType::FightLightAtlas;
    if (!QZ::CallDownload(file, effect ? "FightLight3D/" : "Lights/", use)) return;
    DownloadLightName.insert(file);
    auto& waiting = FDownloadDoMap[file];
    // Drops lights that are gone, and this one too, so that it waits only once however often it
    // asks.
    std::erase_if(waiting, [this](const auto& light) { return !light || light.Get() == this; });
    waiting.push_back(this);
}

void CFightLight::OnSuccDownloadDo(const std::string& file) {
    // The list is taken out of the map before its lights are called, because LoadPicture may
    // register for the same file again and change the map.
    const auto entry = FDownloadDoMap.extract(file);
    if (!entry) return;
    for (const auto& light : entry.mapped())
        if (light) light->LoadPicture();
}

void CFightLight::OnFailDownloadDo(const std::string& file) {
    if (QZ::IsDeveLogDownload()) Log::Warning("CFightLight", "{} 光影檔下載失敗!", file);
    FDownloadDoMap.erase(file);
}

void CFightLight::ClearFightLightStream() {
    const auto streams = Manager<CStreamManager>();
    // During a fight the names stay in the set, for a later call to free.
    if (QZ::IsFighting() || !streams) return;
    for (const std::string& name : std::exchange(DownloadLightName, {})) streams->FreeDownloadedStream(name);
}
