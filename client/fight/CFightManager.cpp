/*
 * Carries the player's fight from the opening of the field to the work after it, and answers
 * questions about the fighters. m_phase drives the course: OpenFightScene makes it Shown or
 * Unseen, Return takes the field down and makes it Returned, and ExitFightDo, run from OnFrame or
 * EndLastFight, brings it back to Idle. The records lie in m_FigherInfoPool under the key of their
 * cell; one who leaves moves to m_left, and ResetFight destroys both. The after-fight work reads
 * the kind of fight and whose it was, so it has to come before the reset.
 */
#include "client/fight/CFightManager.h"

#include "client/actions/CEffectManager.h"
#include "client/actions/CFNpcManager.h"
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/activities/gifts/CCheckinManage.h"
#include "client/base/app/CAudioManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/CJoinFightManager.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fight/show/CFightBGManager.h"
#include "client/fightui/CFightBottomUI.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/CLevelUPAniManager.h"
#include "client/hud/CMainForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/HintMarks.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/pvp/boss/CUI_WorldBossForm.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "client/pvp/cooperate/CCooperateFightManager.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"

static const TypeName<CFightManager> kName;

namespace {

// Return compares the playing music with this name, to see whether the tune is still the fight's
// own.
constexpr const char* C_DefaultFightBGM = "BGM0014";
// The longest wait for the last actions once the result is in; RevSkillEnd may bring the map back
// sooner.
constexpr float C_WaitEndTime = 3;  // seconds

// Numbers of strings for gString::STR. They stand between the name and the number, except
// kLevelEnd, which follows the number.
enum Text {
    kLosesExp = 40065,
    kGainsExp = 50037,
    kReachesLevel = 50038,
    kLevelEnd = 50039,
    kLosesFaith = 50065
};

void Report(const GivenName& name, Text text, int64_t number, const std::string& end = {}) {
    const auto messages = Manager<CFlyMsgManager>();
    if (messages && !name.empty())
        messages->AddMsg(name.Shown() + gString::STR(text) + std::to_string(number) + end);
}

// Who has lost experience has died.
void ReportExp(const GivenName& name, int before, int now, bool isPet) {
    // In 64 bits the difference can't overflow. From 500 to 350 it is -150: the message says 150
    // with the text for a loss, and a death is counted. No change reports nothing.
    const int64_t gained = int64_t{now} - before;
    if (gained) Report(name, gained > 0 ? kGainsExp : kLosesExp, std::abs(gained));
    if (gained < 0) Manager<CAutoPlayManager>()->CountDeath(isPet);
}

// The new level, 0 when it is still the same.
int ReportLevel(const GivenName& name, int before, int now, int degree) {
    // Both levels are worked out with the present degree, so a change of degree alone isn't taken
    // for a new level.
    const int level = gGameRuleFunc::GetLv(now, degree, 1);
    if (level <= gGameRuleFunc::GetLv(before, degree, 1)) return 0;
    Report(name, kReachesLevel, level, gString::STR(kLevelEnd));
    return level;
}

}  // namespace

// --- The state

bool QZ::FightShows() {
    const auto fight = Manager<CFightManager>();
    return IsFighting() || (fight && fight->IsOpen());
}

E_WarType CFightManager::PlayerWarType() const {
    const auto player = QZ::InGamePlayer();
    return player ? player->War_Style() : E_WarType::War_None;
}

void CFightManager::SetPlayerWarType(E_WarType type) {
    const auto player = QZ::InGamePlayer();
    // The type is kept on the player, so without one nothing happens, not even to the marquee.
    if (!player) return;
    if (const auto main = CMainForm::Instance()) main->MoveMarquee(type != E_WarType::War_None);
    player->SetWar_Style(type);
}

void CFightManager::SetFFWarType(E_FWSType type) {
    m_eFieldWarType = type;
    // The new kind is already stored when the open screen refreshes.
    if (const auto screen = CFightUI::Instance()) screen->RefreshForbit();
}

bool CFightManager::RequestQuit() {
    const auto screen = CFightUI::Instance();
    if (screen) screen->RequestQuit();
    return static_cast<bool>(screen);
}

void CFightManager::RevSkillEnd() {
    // An end without a counted beginning, as after a reset, must not push the count below 0. With
    // two actions playing and the result in, the first end leaves 1 and the second returns to the
    // map.
    if (m_iSkillCount > 0) --m_iSkillCount;
    if (m_iSkillCount == 0 && m_bIsRevFightResult) Return();
}

void CFightManager::OnFrame() {
    const float seconds = World::FrameTime();
    if (m_fCountDownTime > 0) m_fCountDownTime -= seconds;
    if (m_phase == Phase::Shown && !m_FightUI) Return();  // it has gone with its scene
    // The time adds up only while a running fight has its result, because the sum stands behind
    // the other two tests. Without this limit an action that never reports its end would keep the
    // field up.
    if (Runs() && m_bIsRevFightResult && (m_fWaitEndTime += seconds) > C_WaitEndTime) Return();
    if (m_phase != Phase::Returned) return;
    const auto game = Manager<GameRoot>();
    // The after-fight work waits until loading is complete. Return may have set the phase just
    // above, so both can happen in one frame.
    if (!game || game->CurrGameStatus().LoadingStatus == E_LoadingStatus::Complete) ExitFightDo();
}

// --- Into the fight

void CFightManager::OpenFightScene() {
    UIHandle::DisappearAllCanCloseForm();  // a game gives the map its music back
    ResetFight();
    // Has to be noted before the fight can change it; ShowRoleExp reports the difference.
    LogPreFightInfo();
    m_turn = {};
    Manager<CJoinFightManager>()->ClearSelect();
    Manager<CEffectManager>()->WakeUp();
    // Without a screen the fight goes on all the same, and the player has to get out of it.
    m_phase = MakeScreen() ? Phase::Shown : Phase::Unseen;
    // Leaves before the map is hidden and the music changed, so the player isn't left with an
    // empty view.
    if (m_phase == Phase::Unseen) return Log::Error("CFightManager", "the fight screen can't be made");

    ShowMap(false);
    if (const auto bottom = Form<CFightBottomUI>()) bottom->Appear();
    // Taken before the fight's music starts, or Return would have the wrong tune to bring back.
    m_strOriBGM = Manager<CAudioManager>()->CurrentBGM();
    QZ::PlayBGM(C_DefaultFightBGM);
}

// The server may name the kind of fight before or after it shows the field.
void CFightManager::GoOnAgainstBoss() {
    const auto screen = CFightUI::Instance();
    // A call made before the screen or the kind of fight is there does nothing, so it can be
    // repeated once the other has arrived.
    if (screen && m_isOwn && m_eFieldWarType == E_FWSType::FWS_WorldBossFight &&
        Manager<CWorldBossManage>()->GetSettingInfo().m_bUseContinueFight && !CAutoPlayManager::Works())
        screen->SetIsAutoFight(true);
}

bool CFightManager::MakeScreen() {
    const auto world = QZ::GameRootObj(), forms = QZ::FormRoot();
    if (!world || !forms) return false;
    const auto make = [](const char* name, Ref<SceneObject> parent, Vec3 place) {
        const auto object = QZ::InstanceGameObject(name, parent, /*once=*/false);
        if (object) object->SetName(name), object->SetPosition(place);
        return object;
    };
    // Each finds the ones before it when it is made.
    if ((m_FightCamera = make("FightCamera", world, {0, C_FightAddPos, -400})) &&
        (m_FightStatusUI = make("FightStatusUI", forms, {})))
        m_FightUI = make("FightUI", world, {0, C_FightAddPos});
    // The field is made only after the other two, so its absence covers a failure at any of the
    // three. What was already made is taken down again, and the fight runs as Unseen.
    if (!m_FightUI) {
        Destroy(m_FightStatusUI);
        Destroy(m_FightCamera);
        return false;
    }
    const auto overlay = m_FightStatusUI->GetOrAdd<CFightStatusUI>();
    m_FightUI->GetOrAdd<CFightUI>()->FightStausUI = overlay;
    if (const auto background = m_FightUI->Child("FightBG")) background->GetOrAdd<CFightBGManager>();
    return true;
}

// The map's camera goes on showing the forms, over what the fight's camera has drawn.
void CFightManager::ShowMap(bool shown) {
    Screen::ShowOnlyWhole(1.5);
    if (const auto camera = QZ::MainCamera()) camera->SetClears(shown);
    if (const auto main = CMainForm::Instance()) main->ShowButtons();
    // These are made transparent and not removed, so showing them again only takes setting the
    // alpha back to 1. Those that aren't in the world are passed over.
    for (const char* name : {"Map", "Town", "House", "Movie_Map"})
        if (const auto covered = World::Find(std::string("UI Root/") + name))
            covered->GetOrAdd<Panel>()->SetAlpha(shown ? 1 : 0);
    if (const auto walked = CMap::Current(); walked && !shown)
        walked->ReleaseDo();  // lets go of the joystick
    const auto people = Manager<CHumManage>();
    // Puts out the light of a figure when the map goes and refreshes it when the map returns. It
    // accepts a missing person or one without a figure.
    const auto light = [shown](Ref<CBasePlayer> person) {
        if (const auto figure = person ? person->Role() : nullptr)
            shown ? figure->AfterFightRefreshVIP() : figure->CloseVIPLight();
    };
    if (!people) return;
    light(people->GetInGamePlayer());
    for (const auto& other : people->PlayersInScene()) light(other);
}

void CFightManager::LogPreFightInfo() {
    // Index 0 is the player, and 1 to 4 match the places in aryFollowNpc. A place without a pet
    // keeps -1, by which ShowRoleExp passes it over.
    m_before = {};
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    m_before[0].exp = player->Exp;
    for (size_t place = 1; place < m_before.size(); ++place)
        if (const auto pet = player->aryFollowNpc[place]; pet && pet->ID > 0)
            m_before[place] = {pet->Exp, pet->Faith};
}

// --- Out of it

void CFightManager::Return() {
    // Outside a running fight the phase stays as it is, so no after-fight work is set off, but all
    // the clearing below is still done.
    if (Runs()) m_phase = Phase::Returned;
    m_bIsRevFightResult = false;
    m_wRoundCount2 = 0;
    DelObjAbout();
    const std::string before = std::exchange(m_strOriBGM, {});
    // Any other belongs to what came since, such as the next map.
    if (!before.empty() && Manager<CAudioManager>()->CurrentBGM() == C_DefaultFightBGM) QZ::PlayBGM(before);
    const auto player = QZ::InGamePlayer();
    // A walk that the fight broke off is taken up again only when m_byFightCount is 0.
    if (const auto map = CMap::Current(); map && player && player->m_byFightCount == 0)
        map->DoSearchPath_AfterInterrupt();
    Manager<CFightReviewManage>()->EndFight();
    Manager<CAutoPlayManager>()->OnFightOverDo();
}

void CFightManager::DelObjAbout() {
    // The units are cleared while the screen that keeps them still exists.
    if (const auto screen = CFightUI::Instance()) screen->ClearAllFightUnit();
    Destroy(m_FightUI);
    Destroy(m_FightStatusUI);
    Destroy(m_FightCamera);
    Destroy(TempTalkNpc);
    // When the game closes, destroying the objects is enough; the player, the map and the forms
    // are left alone.
    if (QZ::GameClosed()) return;
    // A range of enumerators, so a kind added between these two would count as well. It reads the
    // kind of fight, which must therefore be reset only after this method.
    const bool wereStrangers =
        m_eFieldWarType >= E_FWSType::FWS_SerWorldPK && m_eFieldWarType <= E_FWSType::FWS_StateBattle;
    if (const auto atlases = CAtlasManager::Current(); atlases && wereStrangers)
        atlases->ReleaseEquip();  // who won't be met again
    // Comes before ShowMap, which has the main form show its buttons again.
    SetPlayerWarType(E_WarType::War_None);
    ShowMap(true);
    if (const auto bottom = Form<CFightBottomUI>()) bottom->Disappear();
}

// The server begins the next fight while the last one, or a replay, is still on the screen.
void CFightManager::EndLastFight() {
    const auto replays = Manager<CFightReviewManage>();
    // A fight that still has no result is left running. After Return, or if the phase was Returned
    // already, the after-fight work follows below without waiting for loading, so that the next
    // fight's reset can't wipe what it needs.
    if ((Runs() && m_bIsRevFightResult) || (replays && replays->IsPlayReview())) Return();
    if (m_phase == Phase::Returned) ExitFightDo();
}

void CFightManager::ExitFightDo() {
    // Set first, so that OnFrame doesn't start this work a second time.
    m_phase = Phase::Idle;
    // Needs the kind of fight, which the next line clears, and m_isOwn itself is gone after
    // ResetFight.
    if (m_isOwn) AfterOwnFight();
    SetFFWarType(E_FWSType::FWS_None);
    m_turn.End();
    ResetFight();
    ForgetLooks();
    for (const int line : std::exchange(m_helpLines, {})) Form<TSe_TalkMsgFormPlus>()->Withdraw(line);
    Form<TSe_TalkMsgFormPlus>()->AfterFight();
    Form<CShortMsgForm>()->AfterFight();
    Manager<CCooperateFightManager>()->AfterFight();
    Manager<COrgOccupiedBattleMgr>()->AfterFight();
    Manager<CCheckinManage>()->OpenFormIfDue();
    // The flag is cleared as it is read, so the form doesn't come up again after the next fight.
    if (std::exchange(m_bIsOpenPkUI, false)) Form<CUI_PkForm>()->Appear();
}

void CFightManager::AfterOwnFight() {
    if (const auto me = QZ::InGamePlayer();
        me && m_eFieldWarType == E_FWSType::FWS_CooperateEventFight && me->m_byFightCount != 0)
        Manager<HintMarks>()->SetRedHint(HintMarks::ActivityLoading, true);
    if (m_eFieldWarType == E_FWSType::FWS_WorldBossFight) Manager<CWorldBossManage>()->AfterBossFight();
    ShowRoleExp();
}

// Clears the records, counters and result, but not the kind of fight, the noted experience, the
// music to return to or the remembered skills, which outlast it.
void CFightManager::ResetFight() {
    for (const auto& [key, fighter] : m_FigherInfoPool) Destroy(fighter);
    m_FigherInfoPool.clear();
    g_Func::DestroyAll(m_left);
    m_left.clear();
    m_lastPieces.clear();
    m_iSkillCount = 0;
    m_isOwn = m_bIsRevFightResult = false;
    m_byFightResult = kUndecided;
    m_fWaitEndTime = m_fCountDownTime = 0;
}

// They come before the list of fighters, so a new fight must not wipe them.
void CFightManager::ForgetLooks() {
    m_FigherWeaponIDList.clear();
    // The list is emptied before its people are destroyed, so a destroyed one can't be found in
    // it.
    for (const auto& [id, person] : std::exchange(Manager<CHumManage>()->FightNPC, {})) Destroy(person);
}

void CFightManager::ShowRoleExp() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    float emblem = 0;  // its size
    ReportExp(player->Name, m_before[0].exp, player->Exp, /*isPet=*/false);
    if (ReportLevel(player->Name, m_before[0].exp, player->Exp, player->Degree)) emblem = 1;
    for (size_t place = 1; place < m_before.size(); ++place) {
        const auto pet = player->aryFollowNpc[place];
        const auto [exp, faith] = m_before[place];
        // A pet must be there now and have been there at the start, or there is nothing to
        // compare.
        if (!pet || pet->ID == 0 || exp == -1) continue;
        ReportExp(pet->Name, exp, pet->Exp, /*isPet=*/true);
        // Only a loss is told: from 80 to 75 the message says 5, while a gain passes in silence.
        if (pet->Faith < faith) Report(pet->Name, kLosesFaith, faith - pet->Faith);
        const int level = ReportLevel(pet->Name, exp, pet->Exp, pet->Degree);
        // Without a rise the level is 0, so this is sent only when the pet has just reached the
        // highest one.
        if (level == gRoleConst::Max_Lv()) CFNpcManager::SendWebFNpcData(pet->ID, CFNpcManager::FullyGrown);
        // One emblem serves for all: size 1 if the player has risen, 0.6 if only pets have.
        if (level && emblem == 0) emblem = 0.6f;
    }
    const auto form = Form<CLevelUPAniManager>();
    if (emblem == 0 || !form) return;
    form->SetSize(emblem);
    form->Appear();
}

// Drops the fight without the after-fight work: no experience is reported and no music is brought
// back. DelObjAbout goes first because it still reads the kind of fight. The skills used last are
// forgotten here too, though they are kept from one fight to the next.
void CFightManager::LogOutClear() {
    if (m_phase != Phase::Idle) DelObjAbout();
    m_phase = Phase::Idle;
    ResetFight();
    m_eFieldWarType = E_FWSType::FWS_None;
    ForgetLooks();
    m_MemPlayerSkill = {};
    m_MemFNpcSkill.clear();
    m_strOriBGM.clear();
    m_turn = {};
    m_bIsOpenPkUI = false;
    m_helpLines.clear();
}

// Destroys the objects directly and not through DelObjAbout, which would also touch the map, the
// player's war type and the forms.
void CFightManager::OnDestroy() {
    for (const auto& object : {m_FightUI, m_FightStatusUI, m_FightCamera}) Destroy(object);
    Destroy(TempTalkNpc);
    ResetFight();
}

// --- The fighters

Ref<COneFighterInfo> CFightManager::GetFighterInfo(uint8_t col, uint8_t row) const {
    const FightCell cell{col, row};
    const auto found = m_FigherInfoPool.find(cell.Key());
    // A cell off the field gives nothing, even if its key should be in the pool.
    return cell.OnField() && found != m_FigherInfoPool.end() ? found->second : nullptr;
}

Ref<COneFighterInfo> CFightManager::GetPlayerFighterInfo(int PID) const {
    // The PID alone isn't enough; the record must also be that of a character.
    for (const auto& [key, fighter] : m_FigherInfoPool)
        if (fighter->PID == PID && fighter->IsCharacter()) return fighter;
    return nullptr;
}

// Goes through the whole pool, so if several fighters share a master, the last in the pool's order
// is returned.
Ref<COneFighterInfo> CFightManager::GetFNPCFighterInfo(int masterID) const {
    Ref<COneFighterInfo> last;
    for (const auto& [key, fighter] : m_FigherInfoPool)
        if (fighter->MasterID == masterID) last = fighter;
    return last;
}

E_HumKind CFightManager::GetFighterHumKind(uint8_t col, uint8_t row) const {
    const auto fighter = GetFighterInfo(col, row);
    return fighter ? fighter->HumanKind : E_HumKind::None;
}

int CFightManager::GetFighterAttr(uint8_t col, uint8_t row, E_AttrKind kind) const {
    const auto fighter = GetFighterInfo(col, row);
    // The caller can't tell this 0, or the one for an unknown kind, from a value that really is 0.
    if (!fighter) return 0;
    switch (kind) {
        case E_AttrKind::Hp:
            return fighter->HP;
        case E_AttrKind::Sp:
            return fighter->SP;
        case E_AttrKind::MaxHp:
            return fighter->MaxHP;
        case E_AttrKind::MaxSp:
            return fighter->MaxSP;
        default:
            return 0;
    }
}

// `value` replaces the old one; `change` is only shown and never added. The record is set even
// when no unit stands in the cell.
void CFightManager::SetFighterAttr(uint8_t col, uint8_t row, E_AttrKind kind, int value, int change) {
    const auto fighter = GetFighterInfo(col, row);
    if (!fighter) return;
    const auto unit = CFightUnit::At({col, row});
    switch (kind) {
        case E_AttrKind::Hp:
            fighter->SetHP(value);
            // For life, gains and losses both fly up; for spirit, below, only gains do. SyncHP
            // comes after the record has its new value.
            if (unit && change != 0) unit->ShowDynamicNum(change, kind);
            if (unit) unit->SyncHP();
            return;
        case E_AttrKind::Sp:
            fighter->SetSP(value);
            if (unit && change > 0) unit->ShowDynamicNum(change, kind);
            return;
        case E_AttrKind::MaxHp:
            return fighter->SetMaxHP(value);
        case E_AttrKind::MaxSp:
            return fighter->SetMaxSP(value);
        default:
            return;
    }
}

void CFightManager::AddFighterAttr(FightCell cell, E_AttrKind kind, int64_t change) {
    // Added in 64 bits and kept from going below 0. With 120 life and a change of -150 the record
    // gets 0, but the number that flies up is still -150. The maximum isn't looked at here.
    const int64_t value = std::max<int64_t>(GetFighterAttr(cell.Col, cell.Row, kind) + change, 0);
    SetFighterAttr(cell.Col, cell.Row, kind, Limit<int>(value), Limit<int>(change));
}

uint16_t CFightManager::GetFNPCFighterWeapon(uint8_t col, uint8_t row) const {
    // What was told for the cell wins, even if it is 0. Otherwise the weapon is read from the pet
    // that the fighter's master has sent to fight.
    if (const auto told = m_FigherWeaponIDList.find(FightCell{col, row}.Key());
        told != m_FigherWeaponIDList.end())
        return told->second;
    const auto fighter = GetFighterInfo(col, row);
    const auto people = Manager<CHumManage>();
    const auto master = fighter && people ? people->FindPlayer(fighter->MasterID) : nullptr;
    const auto pet = master ? master->m_cGoFightNpc : nullptr;
    return pet ? pet->Equips[gRoleConst::Equip_Hand]->ShowID() : 0;
}

void CFightManager::SetFightNPC() {
    const auto screen = CFightUI::Instance();
    const auto replays = Manager<CFightReviewManage>();
    if (!screen) return;
    // Replays and live fights place their units through different methods of the screen; the
    // choice is made once for all the records.
    const auto place = replays && replays->IsPlayReview() ? &CFightUI::Review_SetNPC : &CFightUI::SetNPC;
    for (const auto& [key, fighter] : m_FigherInfoPool)
        Log::Guard("CFightManager", [&] { (*screen.*place)(*fighter); });
}

void CFightManager::TakeOff(FightCell cell) {
    // The record leaves the pool at once, so the cell counts as empty, but it lives on in m_left
    // because its unit may still be running away. ResetFight destroys it.
    if (const auto fighter = GetFighterInfo(cell.Col, cell.Row)) {
        m_FigherInfoPool.erase(cell.Key());
        m_left.push_back(fighter);
        if (const auto overlay = CFightStatusUI::Instance()) overlay->RemovePlayer(*fighter);
    }
    // Done even when the cell had no record, so that a unit left alone there goes too.
    if (const auto screen = CFightUI::Instance()) screen->TakeOff(cell);
}

void CFightManager::ClearOneFighter(uint8_t col, uint8_t row) {
    // Cleared before TakeOff, which would otherwise let a standing unit run away first.
    if (const auto unit = CFightUnit::At({col, row})) unit->Clear();
    TakeOff({col, row});
}

void CFightManager::ChangePos(FightCell from, FightCell to) {
    // Their motions lead back to where they began. Ending one may end the fight.
    for (const FightCell cell : {from, to})
        if (const auto unit = CFightUnit::At(cell)) unit->ClearOnce();
    // Looked up only now, since an action cut short above may have changed or emptied the pool.
    const auto mover = GetFighterInfo(from.Col, from.Row), occupant = GetFighterInfo(to.Col, to.Row);
    if (!mover || !to.OnField() || from == to) return;
    // Both cells are emptied before either is filled again. If nobody stood at `to`, `from` simply
    // stays empty; otherwise the two records change places.
    for (const FightCell cell : {from, to}) m_FigherInfoPool.erase(cell.Key());
    for (const auto& [fighter, cell] : {std::pair(mover, to), std::pair(occupant, from)}) {
        if (!fighter) continue;
        fighter->Col = cell.Col;
        fighter->Row = cell.Row;
        m_FigherInfoPool[cell.Key()] = fighter;
    }
    // The told weapons move along with their fighters: the entry for `from` goes under the key of
    // `to` and the reverse, and all others keep their key. Without this GetFNPCFighterWeapon would
    // give a pet the weapon of the other cell.
    for (const auto& [key, weapon] : std::exchange(m_FigherWeaponIDList, {}))
        m_FigherWeaponIDList[key == from.Key() ? to.Key() : key == to.Key() ? from.Key() : key] = weapon;
    // Last, when the records already carry their new cells.
    if (const auto screen = CFightUI::Instance()) screen->ChangePos(from, to);
}

void CFightManager::PlayerExitFight(int PID) {
    std::vector<FightCell> leaving;  // an action that a flight cuts short may take a record away
    // The cells are gathered first because TakeOff erases from the pool that this loop walks
    // through. The player is matched by PID and the pet by its master; a cell whose record has
    // gone meanwhile does no harm.
    for (const auto& [key, fighter] : m_FigherInfoPool)
        if ((fighter->HumanKind == E_HumKind::Players && fighter->PID == PID) ||
            (fighter->HumanKind == E_HumKind::FollowNpc && fighter->MasterID == PID))
            leaving.push_back(fighter->Cell());
    for (const FightCell cell : leaving) TakeOff(cell);
}

void CFightManager::RefreshEquip(int owner, bool isPet) {
    const auto replays = Manager<CFightReviewManage>();
    if (replays && replays->IsPlayReview()) return;  // there all look as they did then
    // In both cases `owner` is the character's number, as a pet's record is found through its
    // master.
    const auto fighter = isPet ? GetFNPCFighterInfo(owner) : GetPlayerFighterInfo(owner);
    if (const auto unit = fighter ? CFightUnit::At(fighter->Cell()) : nullptr) unit->RefreshEquip();
}
