/*
 * Builds a fighter's figure on the field and keeps it in step with the fight. CreateNew takes the
 * looks of a known player or NPC, Review_CreateNew those of the record; both copy the template in
 * MakeObjects, dress the copy, and close with Enter, which adds the playback, bars and marks. From
 * then on COnceAttackMng plays the actions and reactions and reports their end to FinishSkill,
 * which puts the figure back to rest, lets it fall, or removes it. Cell, place and record are set
 * before the objects and outlast them, so much of the code tests an object before using it.
 */
#include "client/fight/CFightUnit.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/fight/CFightManager.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/show/CFadeShadow.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightUI.h"
#include "client/items/CItemAniManager.h"
#include "client/items/TEquip.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"

using namespace gSkillConst;

namespace {

constexpr float C_HideAlpha = 0.5f;

Ref<CFightManager> Fight() { return Manager<CFightManager>(); }

// Empty for a beast, and while the master is unknown.
GivenName PetName(Ref<CBasePlayer> master) {
    return master && master->m_cGoFightNpc ? master->m_cGoFightNpc->Name : GivenName();
}

}  // namespace

// Looks the fighter up on the fight screen, so the answer is empty while no screen is open.
// IsFlee() rests on this: a unit that its own cell no longer returns has left the field.
Ref<CFightUnit> CFightUnit::At(FightCell cell) {
    const auto screen = CFightUI::Instance();
    return screen ? screen->GetFighter(cell.Col, cell.Row) : nullptr;
}

// Rows go down and outwards, away from the middle. Column 1, row 3 gives x = -225 - 25 * 2 = -275,
// y = -20 - 46.5 * 2 = -113 and z = -6; copysign makes the right side mirror the left. A cell off
// the field gives the origin.
Vec3 CFightUnit::PlaceOf(FightCell cell) {
    static constexpr float kColumnX[] = {-225, -155, 155, 225}, C_ColSpace = 25, C_Row1Y = -20,
                           kRowSpace = 46.5f;
    if (!cell.OnField()) return {};
    const float x = kColumnX[cell.Col - 1], down = cell.Row - 1.f;
    return {x + std::copysign(C_ColSpace * down, x), C_Row1Y - kRowSpace * down, -2.f * cell.Row};
}

// Asks for somebody on the map first and falls back to those known for this fight. The result can
// be empty, and callers have to cope with that.
Ref<CBasePlayer> CFightUnit::GetBasePlayerInfo(int iID) {
    const auto people = Manager<CHumManage>();
    if (!people) return nullptr;
    const auto player = people->FindPlayer(iID);
    return player ? player : people->FindFightNPC(iID);
}

// --- Making and ending

void CFightUnit::CreateNew(uint8_t byCol, uint8_t byRow, Ref<SceneObject> defaultUnit, int iPID,
                           uint16_t wNpcID, uint16_t wPetModelingID) {
    // For an NPC this is the master, who may be unknown without harm: PetName then gives an empty
    // name and ShowPet takes the one from the table.
    const auto player = GetBasePlayerInfo(iPID);
    if (!wNpcID && !player)  // the record has the looks, too, and nobody should fight unseen
        return Review_CreateNew(Fight()->GetFighterInfo(byCol, byRow), defaultUnit);
    // The number only names the new object: the character's ID, or the modeling number of an NPC,
    // or its own number when it has no modeling.
    if (!MakeObjects({byCol, byRow}, defaultUnit, !wNpcID ? iPID : wPetModelingID ? wPetModelingID : wNpcID))
        return;
    if (wNpcID) {
        SetNPC(wNpcID, wPetModelingID, PetName(player), Fight()->GetFNPCFighterWeapon(byCol, byRow));
        // Lights are asked for under its own number and under the one whose looks it wears;
        // without a modeling number both are the same.
        for (const int npc : {m_wNPCID, PetModelingID()})
            Manager<CItemAniManager>()->AddHandLight(npc, &m_FightRoleAct->Object());
    } else {
        SetRole(player);
    }
    Enter();
}

// Takes everything from the record, so it works when the player can't be found. For an NPC the
// record's PID holds the NPC number, which is why it goes to SetNPC and not into m_iPID.
void CFightUnit::Review_CreateNew(Ref<COneFighterInfo> cdata, Ref<SceneObject> defaultUnit) {
    if (!cdata ||
        !MakeObjects(cdata->Cell(), defaultUnit, cdata->IsCharacter() ? cdata->PID : cdata->PetModelingID()))
        return;
    if (cdata->IsCharacter())
        Review_SetRole(*cdata);
    else
        SetNPC(static_cast<uint16_t>(cdata->PID), cdata->m_wPetModelingID, cdata->Name,
               cdata->Equip[gRoleConst::Equip_Hand]);
    Enter();
}

bool CFightUnit::MakeObjects(FightCell cell, Ref<SceneObject> defaultUnit, int number) {
    // Cell, record and place come before the test of the template, so a unit that gets no objects
    // can still answer who and where it is.
    m_cell = cell;
    m_record = Fight()->GetFighterInfo(cell.Col, cell.Row);
    m_v3OriPos = PlaceOf(cell);
    if (!defaultUnit || !defaultUnit->Child("RoleContainer/FightRole")) return false;
    m_UnitObj = defaultUnit->Copy(defaultUnit->Parent(), "FightNPC" + std::to_string(number));
    // The unit itself stays at the origin and the container within it takes the place on the
    // field. Motions move the container, while DoUpdate moves the whole unit when it flies out.
    m_UnitObj->SetPosition({});
    m_UnitObj->SetActive(true);
    m_RoleContainer = m_UnitObj->Child("RoleContainer");
    m_RoleContainer->SetPosition(m_v3OriPos);
    m_FightRoleAct = m_RoleContainer->Child("FightRole")->Add<CFightRoleAction>();
    m_FightRoleAct->SetUnit(this);
    return true;
}

void CFightUnit::SetRole(Ref<CBasePlayer> player) {
    constexpr int kLightOff = 2;
    m_iPID = player->ID();
    ShowLooks(player);
    // A player who has switched the light off is shown with light level 0, whatever level he has.
    m_FightRoleAct->SetVIP(player->VIPLevel, player->ShowVIPLight == kLightOff ? 0 : player->m_VIPLightLevel,
                           player->Element);
    const auto own = QZ::InGamePlayer();
    m_FightRoleAct->SetRoleName(player->Name,
                                own && own->IsMe(m_iPID) ? E_HumKind::Player : E_HumKind::Players);
}

void CFightUnit::ShowLooks(Ref<CBasePlayer> player) {
    m_bySex = player->Sex;
    // Slots count from 1 and entry 0 stays 0. The array ends at index 6, so MaxEquip must not be
    // greater than that.
    std::array<uint16_t, 7> worn{};
    for (int slot = 1; slot <= gRoleConst::MaxEquip; ++slot)
        worn[slot] = gGameRuleFunc::GetEquipShowID(player, slot);
    m_FightRoleAct->SetLooks(player->BodyOffId, player->Sex, player->HeadStyle, worn, player->PlayerPallet);
}

// Also runs again after the record has changed, from Review_RefreshEquip and Review_ChangeBody, so
// it must set the looks from the record as a whole.
void CFightUnit::Review_SetRole(const COneFighterInfo& cdata) {
    m_iPID = cdata.PID;
    m_bySex = cdata.m_bySex;
    m_FightRoleAct->SetLooks(cdata.m_wChangeBodyID, cdata.m_bySex, cdata.m_byHeadStyle, cdata.Equip,
                             cdata.m_Pallet);
    const auto own = QZ::InGamePlayer();
    m_FightRoleAct->SetRoleName(cdata.Name,
                                own && own->IsMe(m_iPID) ? E_HumKind::Player : E_HumKind::Players);
}

void CFightUnit::SetNPC(uint16_t npc, uint16_t modeling, const GivenName& name, uint16_t weapon) {
    // Both numbers are stored first, because PetModelingID() reads them here and again in ShowPet.
    // The body kind comes from its own number, the figure from the modeling one.
    m_wNPCID = npc;
    m_wPetModelingID = modeling;
    m_bySex = DataMgrs::NpcData->GetBodyKind(npc);
    m_FightRoleAct->SetNPCID(PetModelingID());
    ShowPet(name, weapon);
}

void CFightUnit::ShowPet(const GivenName& name, uint16_t weapon) {
    m_FightRoleAct->SetWeaponID(weapon);
    m_FightRoleAct->SetRoleName(
        name.empty() ? GivenName::OfTable(DataMgrs::NpcData->GetName(PetModelingID())) : name,
        E_HumKind::FollowNpc);
}

// Needs the objects of MakeObjects and the looks already set. SetReferences asks this unit for its
// container, so the playback can't be joined to it any earlier.
void CFightUnit::Enter() {
    m_FightRoleAct->SetPose(E_Pose::Prepare);
    m_FightRoleAct->FaceEnemy();
    m_FightRoleAct->SetDepth();
    m_FadeShadow = m_FightRoleAct->Object().Add<CFadeShadow>();
    m_FadeShadow->SetParentTransform(m_UnitObj);

    // A template without it still gets a playback, or the fight would wait for its actions.
    const auto stage = m_UnitObj->Child("AttackManage");
    m_cOnceAttack =
        (stage ? stage : SceneObject::Create("AttackManage", m_UnitObj))->GetOrAdd<COnceAttackMng>();
    m_cOnceAttack->SetReferences(this);
    SetHPBar();
    SetFighterInfo();
    PlaceMarks();
    SyncHP();
}

// Removes the objects only; cell, numbers, record and statuses stay. It runs at the end of an
// escape and again from OnDestroy, so it has to bear a second call.
void CFightUnit::Clear() {
    Destroy(m_Panel_Arrow);
    Destroy(m_UnitObj);
}

void CFightUnit::MoveTo(FightCell cell) {
    // Cell and place change even without objects, and before the steps below, so that whatever
    // asks for Cell() or StartPos() meanwhile gets the new ones.
    m_cell = cell;
    m_v3OriPos = PlaceOf(cell);
    if (!m_UnitObj) return;
    m_cOnceAttack->PutHome();
    PlaceMarks();
    m_FightRoleAct->FaceEnemy();
    m_FightRoleAct->SetDepth();
    SetInfoVisible(true);
    m_cOnceAttack->SetStatusMotion(m_cOnceAttack->StatusMotionID());  // plays around the new place
}

void CFightUnit::DoUpdate() {
    if (!m_UnitObj) return;
    // Flying out rises by time, 360 units a second, but fades by frames, to nine tenths each time.
    // From full alpha the 44th frame falls below 0.01 and is set to 0; the unit is then switched
    // off, and the test of the alpha keeps this from running again.
    const auto panel = m_bIsDead && IsFlyOut ? m_UnitObj->Get<Panel>() : nullptr;
    if (panel && panel->Alpha() > 0) {
        m_UnitObj->SetPosition(m_UnitObj->Position() + Vec3(0, 360 * World::FrameTime()));
        panel->SetAlpha(panel->Alpha() * 0.9f < 0.01f ? 0 : panel->Alpha() * 0.9f);
        if (panel->Alpha() == 0) m_UnitObj->SetActive(false);
    }
    UpdateShadowPos();
}

void CFightUnit::UpdateShadowPos() {
    // The higher of the two ends of a leap counts as ground. With a start at -20, a target at
    // -66.5 and the container at 30, the offset is 30 - (-20) = 50. Without a skill it is 0.
    const float ground = std::max(ShadowTargetY, m_v3OriPos.y);
    m_FightRoleAct->AdjShadowYPos(CurrentSkillID() ? m_RoleContainer->Position().y - ground : 0);
}

// --- Life

void CFightUnit::CheckDead() {
    // A fighter without a record counts as fallen. The flag lets it lie down once, however often
    // this is called.
    const auto fighter = Info();
    if (!m_bIsDead && (!fighter || fighter->HP <= 0)) LieDown();
}

void CFightUnit::LieDown() {
    // The flag comes first, since TakeRestingPose goes by it from now on. Status motion 0 stops
    // what a status made the figure do.
    m_bIsDead = true;
    SetPose(E_Pose::Lie);
    SetPoseStep(2);
    if (m_cOnceAttack) m_cOnceAttack->SetStatusMotion(0);
}

void CFightUnit::RevFlee() {
    // A flight that is already playing by its own command isn't started again. It needs no
    // targets.
    if (m_cOnceAttack && !m_bIsDead && CurrentSkillID() != C_Skill_Esc)
        m_cOnceAttack->SetCurrentAction(C_Skill_Esc, {});
}

// --- The command

void CFightUnit::DoChoose(E_FightChoose eFightChoose) {
    using enum E_FightChoose;
    // The enumerator LastChoose, brought in by the using line, hides the member of that name, so
    // the member needs this-> here and below. The enumerator means the command given last time.
    const E_FightChoose command = eFightChoose == E_FightChoose::LastChoose ? this->LastChoose : eFightChoose;
    IsFirstFight = false;
    IsChoosed = true;
    // Relies on the order of the enumerators: only commands from NormalAttack to Esacape are
    // remembered for the next round.
    if (command >= NormalAttack && command <= Esacape) this->LastChoose = command;
    if (command == Guard) {
        m_bIsDef = true;
        // While something is playing the pose waits; FinishSkill calls TakeRestingPose, which
        // finds m_bIsDef set.
        if (!CurrentSkillID()) TakeRestingPose();
    }
    if (command == Guard || command == Esacape)
        Fight()->SendAttack(Col(), Row(), 0, 0, command == Guard ? C_Skill_Def : C_Skill_Esc);
}

void CFightUnit::ResetChoose() {
    // LastChoose and the chosen skill stay, so the next round can repeat the command.
    ChooseItemIdx = ChooseItemId = ItemSkillID = 0;
    IsChoosed = false;
    // The pose changes only if it was guarding and is idle, so a playing motion isn't disturbed.
    if (std::exchange(m_bIsDef, false) && !CurrentSkillID()) TakeRestingPose();
}

// Players stand in the outer columns 1 and 4, pets in the inner 2 and 3. A player at column 1, row
// 3 who asks for 3 gets column 2, row 3; a pet at column 3 who asks for 2 gets column 4 of its
// row. A pet asking for the pet gets its own cell.
FightCell CFightUnit::FindCastTarget(int eToWho) const {
    enum { kPlayer = 2, kPet = 3 };
    const bool left = FightPartyKind() == E_FightPartyKind::Left;
    if (eToWho == kPet && !m_wNPCID) return {static_cast<uint8_t>(left ? 2 : 3), Row()};
    if (eToWho == kPlayer && m_wNPCID) return {static_cast<uint8_t>(left ? 1 : 4), Row()};
    return m_cell;
}

// --- Actions

uint16_t CFightUnit::CurrentSkillID() const { return m_cOnceAttack ? m_cOnceAttack->CurrentSkillID() : 0; }

void CFightUnit::ClearOnce() {
    if (m_cOnceAttack) m_cOnceAttack->FinishMotion();
}

// COnceAttackMng calls this last in FinishMotion, when it is idle again, so poses may be set and a
// new action may begin.
void CFightUnit::FinishSkill(uint16_t skill, bool wasReaction) {
    const auto screen = CFightUI::Instance();
    if (skill == C_Skill_Esc) {
        Clear();
        if (!IsFlee()) Fight()->TakeOff(m_cell);  // it has escaped by its command
    } else {
        SetInfoVisible(true);
        m_FightRoleAct->FaceEnemy();
        m_FightRoleAct->SetDepth();
        // The resting pose comes before CheckDead, so a fighter whose HP ran out during the motion
        // ends up lying and not standing ready.
        TakeRestingPose();
        CheckDead();
    }
    // Camera and count belong to actions. SetCurrentAction adds to the count and SetHitMotion
    // doesn't, so a reaction that reported an end would close the round too early.
    if (wasReaction) return;
    if (screen) screen->ResetCameraPos();
    Fight()->RevSkillEnd();  // last, since the field may end with it
}

// --- How it shows

void CFightUnit::SetPose(E_Pose ePose) {
    if (m_FightRoleAct) m_FightRoleAct->SetPose(ePose);
}

void CFightUnit::SetPoseStep(int iStage) {
    if (m_FightRoleAct) m_FightRoleAct->SetPoseStep(iStage);
}

void CFightUnit::TakeRestingPose() {
    // Lying goes before guarding, and guarding before standing ready. Step 2 is the picture of
    // somebody who lies already.
    SetPose(m_bIsDead ? E_Pose::Lie : m_bIsDef ? E_Pose::Defend : E_Pose::Prepare);
    if (m_bIsDead) SetPoseStep(2);
}

// Codes are those of pictures, which come in pairs: the even one looks away from the enemy.
void CFightUnit::ChangeRJ(uint8_t poseCode, uint8_t picture) {
    // Code 17 shows pose 16 and leaves the facing alone; code 18 shows pose 18 and turns the
    // figure to its own side. Below 16 only code 2 turns it, and 6 stands for NPC_Run. Code 0
    // changes nothing. Pictures count from 0 and pose steps from 1.
    constexpr uint8_t kWalksAway = 2, kWalksOn = 6, kFirstPair = 16;
    if (poseCode == 0 || !m_FightRoleAct) return;
    const bool pair = poseCode >= kFirstPair;
    if (pair ? poseCode % 2 == 0 : poseCode == kWalksAway)
        m_FightRoleAct->FaceRight(FightPartyKind() == E_FightPartyKind::Right);
    SetPose(poseCode == kWalksOn ? E_Pose::NPC_Run : static_cast<E_Pose>(pair ? poseCode & ~1 : poseCode));
    SetPoseStep(picture + 1);
}

void CFightUnit::SetBodyToBig(Size size) {
    m_byBodyToBig = size;
    if (m_FightRoleAct) m_FightRoleAct->SetFightUnitSize(size);
}

void CFightUnit::SetHideBody(bool hidden) {
    if (const auto panel = m_UnitObj ? m_UnitObj->Get<Panel>() : nullptr)
        panel->SetAlpha(hidden ? C_HideAlpha : 1);
}

void CFightUnit::RefreshEquip() {
    // An NPC is looked up by its master, whose pet may have a new name or weapon. If nobody is
    // found, an NPC gets the name from the table and a character keeps its looks.
    const auto player = GetBasePlayerInfo(m_wNPCID ? m_record->MasterID : m_iPID);
    if (!m_FightRoleAct) return;
    if (m_wNPCID)
        ShowPet(PetName(player), Fight()->GetFNPCFighterWeapon(Col(), Row()));
    else if (player)
        ShowLooks(player);
}

void CFightUnit::Review_RefreshEquip(uint8_t byFitType, uint16_t wEquipID) {
    if (!m_FightRoleAct || byFitType >= m_record->Equip.size()) return;
    // The record is written first, because the looks are read back from it. On an NPC only the
    // hand slot shows, whichever slot has changed.
    m_record->Equip[byFitType] = wEquipID;
    if (m_wNPCID)
        m_FightRoleAct->SetWeaponID(m_record->Equip[gRoleConst::Equip_Hand]);
    else
        Review_SetRole(*m_record);
}

void CFightUnit::Review_ChangeBody(uint16_t npc) {
    if (!m_FightRoleAct) return;
    // Kept in the record, so that a later change of equipment doesn't undo the changed body.
    m_record->m_wChangeBodyID = npc;
    Review_SetRole(*m_record);
}
