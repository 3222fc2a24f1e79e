/*
 * Carries idle training from the server's messages to the figures on the map and to the summary
 * form. A start message only marks the player and enters him in m_training; OnFrame then poses all
 * who are entered, once a second, and ReleaseHangingNetPose undoes it at once. For the own player
 * the challenge switch goes along: it closes when he agrees to train and opens on release, refusal
 * or a login without training. RevGetInfo fills m_summary, RevAddExpMsg adds to it, and
 * COutLineExerciseForm shows it and calls ConfirmResult when it closes.
 */
#include "client/growth/CHangingNetManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CTransferPointData.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/events/CEventManage.h"
#include "client/growth/COutLineExerciseForm.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/map/CMap.h"
#include "client/shop/CAdvertisementManager.h"
#include "engine/core/World.h"

static const TypeName<CHangingNetManager> kName;

using gRoleConst::C_HangingNetLabelName;
using gRoleConst::C_HangingNetPicName;
using gString::STR;

namespace {

constexpr uint8_t C_Type_HangingNet = 105;
enum Request : uint8_t { kStart = 2, kEnd = 3, kTransfer = 9, kUseDoll = 10 };

constexpr int kWantToTrain = 1400148, kGained = 1400151, kEnded = 1400152, kBegun = 1500074,
              kNoPlace = 1400304, kWantToGo = 1400305, kTraining = 1400306, kInFight = 1300104,
              kInVehicle = 1400026;
// By the server's reason, from 1: a fight, a team, a game, a vehicle, a mount, the place, the distance.
constexpr int kRefusals[] = {1400153, 1400154, 1400155, 1400156, 1400157, 1400158, 1400307};

void Send(Request kind, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(C_Type_HangingNet, kind, fields);
}

bool IsFreeToGo() {
    const auto me = QZ::InGamePlayer();
    return me && !Refuse({{me->m_bUseHangingNet, kTraining},
                          {me->War_Style() != E_WarType::War_None, kInFight},
                          {me->isTrafficTool() != E_TrafficUse{}, kInVehicle},
                          {me->m_byTraOrgIdx != 0, Texts::kInCrew}});
}

// A gain of 0 or less says nothing, and ConfirmResult uses that by passing 0 for what isn't to be
// told. The pets' gain goes under the name of the pet that fights now.
void TellGains(const Cplayer& me, int32_t own, int32_t pets) {
    if (own > 0) Tell(kGained, me.Name.Shown(), own);
    if (pets > 0 && me.m_cGoFightNpc) Tell(kGained, me.m_cGoFightNpc->Name.Shown(), pets);
}

// Takes two numbers off the message, the attack first. Only a greater second one means casting:
// 300 and 301 give true, 300 and 300 give false and so the striking pose.
bool ReadCasts(PacketReader& in) {
    const auto attack = in.Read<uint16_t>();
    return in.Read<uint16_t>() > attack;
}

// --- Who trains takes no challenges.

std::string PKMark() { return Format("Hanging_{0:D}_PKStatuc", MyId()); }
// Closing and reopening must use the same mark, which holds the own id: for id 42 it is
// Hanging_42_PKStatuc.
void ClosePKSwitch() { Manager<CSystemFlagManager>()->CloseChallenges(PKMark()); }
void RestorePKSwitch() { Manager<CSystemFlagManager>()->ReopenChallenges(PKMark()); }

// --- Figures

Ref<CNpcAction> FigureOf(Ref<CFollowNpc> pet) { return pet ? pet->CurrentShowObj() : nullptr; }
E_Pose TrainingPose(bool casts) { return casts ? E_Pose::Magic : E_Pose::Short; }

void Force(CBaseRoleAction& figure, E_Pose pose) {
    // ChangeToHangPose comes by every second, so a pose already forced is left alone and SetPose
    // runs only on a change.
    if (figure.NowForcePose() == pose) return;
    figure.SetNowForcePose(pose);
    figure.SetPose(pose);
}

void RemoveMarks(CBaseRoleAction& figure) {
    figure.DelOneTextOnHead(C_HangingNetLabelName);
    figure.DelOnePicOnHead(C_HangingNetPicName);
}

void ChangeToHangPose(CBasePlayer& player, bool casts) {
    if (const auto figure = player.Role()) {
        if (!player.isRiding()) Force(*figure, TrainingPose(casts));
        figure->AddOneTextOnHead(C_HangingNetLabelName);
        if (player.isRiding() && IsMe(player.ID()))
            figure->AddOnePicOnHead(C_HangingNetPicName);
        else
            figure->DelOnePicOnHead(C_HangingNetPicName);
    }
    // The pet that fights may also be the one he rides; then it counts as the mount alone. Without
    // a pet FigureOf gives null, which ends the condition before the pet is touched.
    if (const auto figure = FigureOf(player.m_cGoFightNpc); figure && player.m_cGoFightNpc != player.FHorse) {
        Force(*figure, TrainingPose(player.m_cGoFightNpc->MAtk > player.m_cGoFightNpc->Atk));
        figure->AddOneTextOnHead(C_HangingNetLabelName);
    }
    if (const auto mount = FigureOf(player.FHorse)) {
        RemoveMarks(*mount);
        if (mount->Direction() != player.Direction()) mount->SetDirection(player.Direction());
        Force(*mount, E_Pose::Walk);
    }
}

void Relax(CBasePlayer& player) {
    player.SetPose_Kind(E_Pose::Stand);
    if (const auto figure = player.Role()) {
        if (!player.isRiding() && player.isTrafficTool() == E_TrafficUse{} && !player.m_bisAutoGather &&
            !player.isDoFishing)
            figure->SetNowForcePose(E_Pose::None);
        RemoveMarks(*figure);
    }
    for (const auto pet : {player.m_cGoFightNpc, player.FHorse})
        if (const auto figure = FigureOf(pet)) {
            figure->SetNowForcePose(E_Pose::None);
            // A mount's pose goes by whether its rider has arrived, that of a pet on foot by its
            // own figure.
            figure->SetPose((pet == player.FHorse ? player.Arrive() : figure->IsArrive()) ? E_Pose::Stand
                                                                                          : E_Pose::Walk);
            RemoveMarks(*figure);
        }
}

}  // namespace

void CHangingNetManager::OnFrame() {
    OpenForm();
    // The time is cut to whole seconds, so the poses are renewed once in each: 12.3 and 12.9 both
    // give 12, and 13.0 is the next change. Figures that appear later get their pose this way too.
    if (m_training.empty() || !m_second.Changed(static_cast<int64_t>(World::Time())) ||
        !Manager<GameRoot>()->InGame())
        return;
    for (const auto& [id, casts] : m_training)
        if (const auto player = FindPlayer(id)) ChangeToHangPose(*player, casts);
}

void CHangingNetManager::ResetOnLogout() {
    m_training.clear();
    m_summary = {};
    m_bOpenForm = false;
}

void CHangingNetManager::OnLogin() {
    if (const auto me = QZ::InGamePlayer(); me && !me->m_bUseHangingNet) RestorePKSwitch();
}

// --- Beginning and end

void CHangingNetManager::RevEventOpenFormMsg(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    if (!me->Role()) return;
    CMap::StayHere();
    // Taken only when the question is about to be asked, since either answer must end it: yes in
    // DoStartHangingNet, no in the lambda.
    m_turn = EventTurn::Take();
    Ask(STR(kWantToTrain, in.Read<uint8_t>()), {}, Callback::To(this, &CHangingNetManager::DoStartHangingNet),
        Callback::Do(this, [this] { m_turn.End(); }));
}

void CHangingNetManager::DoStartHangingNet() {
    if (!QZ::InGamePlayer()) return;
    // Closed before the server has agreed; if it refuses, RevErrorMsg opens it again, unless he is
    // training already.
    ClosePKSwitch();
    Send(kStart);
    m_turn.End();
}

void CHangingNetManager::RevErrorMsg(PacketReader& in) {
    TellReason(in.Read<uint8_t>(), kRefusals);
    if (!QZ::InGamePlayer()->m_bUseHangingNet) RestorePKSwitch();
    Manager<CEventManage>()->GoOn();
}

void CHangingNetManager::RevStartHangingNet(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    // He has set off again meanwhile, and couldn't say so.
    if (IsMe(id) && !QZ::InGamePlayer()->Arrive()) return C_GSSendReleaseHangingNet();
    StartHangingNetPose(id, ReadCasts(in));
    // A message that ends here counts as yes; AtEnd comes first so that nothing is read past the
    // end.
    if ((in.AtEnd() || in.Read<bool>()) && IsMe(id)) Manager<CFlyMsgManager>()->AddMsg(STR(kBegun));
}

void CHangingNetManager::RevStatus(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    const bool casts = ReadCasts(in);
    in.Read<bool>() ? StartHangingNetPose(id, casts) : ReleaseHangingNetPose(id);
}

void CHangingNetManager::StartHangingNetPose(int iPID, bool casts) {
    const auto me = QZ::InGamePlayer();
    const auto player = FindPlayer(iPID);
    if (!me || !player || player->SceneNum() != me->SceneNum()) return;
    player->m_bUseHangingNet = true;
    // An entry already there keeps its value, so the false from CheckAndStartHangingNetPose
    // doesn't turn a caster into a striker. The pose itself follows from OnFrame.
    m_training.try_emplace(iPID, casts);
}

void CHangingNetManager::CheckAndStartHangingNetPose(Ref<CBasePlayer> player) {
    if (player && player->m_bUseHangingNet)
        Manager<CHangingNetManager>()->StartHangingNetPose(player->ID(), false);
}

// He relaxes at once, or he would go on striking on his way until a slow server answers.
void CHangingNetManager::C_GSSendReleaseHangingNet() {
    Send(kEnd);
    Manager<CHangingNetManager>()->ReleaseHangingNetPose(MyId());
}

void CHangingNetManager::RevReleaseHangingNet(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    ReleaseHangingNetPose(id);
    if (!IsMe(id)) return;
    Tell(kEnded);
    Form<COutLineExerciseForm>()->Disappear();
}

void CHangingNetManager::ReleaseHangingNetPose(int iPID) {
    // Erased before the player is looked up, so one who can't be found doesn't stay in the list.
    // For the own player this runs again on the server's answer, and erasing a missing id does
    // nothing.
    m_training.erase(iPID);
    const auto player = FindPlayer(iPID);
    if (!player || !QZ::InGamePlayer()) return;
    player->m_bUseHangingNet = false;
    Relax(*player);
    if (IsMe(iPID)) RestorePKSwitch();
}

// --- The summary

void CHangingNetManager::RevGetInfo(PacketReader& in) {
    constexpr uint8_t kResult = 2;
    m_summary.isResult = in.Read<uint8_t>() == kResult;
    in.Skip(1);  // by how many levels one may differ from the post
    m_summary.minutes = in.Read<uint16_t>();
    m_summary.showsExp = in.Read<bool>();
    m_summary.exp = in.Read<int32_t>();
    m_summary.showsPetExp = in.Read<bool>();
    m_summary.petExp = in.Read<int32_t>();
    m_summary.dollsUsed = in.Read<int32_t>();
    m_summary.dollMinutesLeft = in.Read<uint16_t>();
    m_summary.extraMinutes = in.Read<uint16_t>();
    // The form may have to wait for the map: OpenForm tries at once below, and OnFrame goes on
    // trying until the scene is loaded.
    m_bOpenForm = true;
    Manager<CEventManage>()->GoOn();
    OpenForm();
}

void CHangingNetManager::OpenForm() {
    if (!m_bOpenForm) return;
    const RGameStatus& status = Manager<GameRoot>()->CurrGameStatus();
    if (status.SceneStatus != E_GameScene::GameScene || status.LoadingStatus != E_LoadingStatus::Complete)
        return;
    m_bOpenForm = false;
    Form<COutLineExerciseForm>()->Appear();
}

void CHangingNetManager::RevAddExpMsg(PacketReader& in) {
    const auto own = in.Read<int32_t>();
    const auto pets = in.Read<int32_t>();
    const auto me = QZ::InGamePlayer();
    // The figures of the time away stand until they are confirmed, so a minute of training mustn't
    // add to them.
    if (m_summary.isResult) return;
    m_summary.minutes = Limit<uint16_t>(m_summary.minutes + 1);
    // Added in 64 bits, so the sum can't overflow before Limit cuts it: 2147483600 and 100 give
    // 2147483647.
    m_summary.exp = Limit<int32_t>(int64_t{m_summary.exp} + own);
    m_summary.petExp = Limit<int32_t>(int64_t{m_summary.petExp} + pets);
    Form<COutLineExerciseForm>()->SetShowInfo();
    TellGains(*me, own, pets);
}

void CHangingNetManager::ConfirmResult() {
    const auto me = QZ::InGamePlayer();
    // The exchange clears the mark first, so a result is told once, however often the form closes.
    if (!std::exchange(m_summary.isResult, false) || !me) return;
    const bool paid = CAdvertisementManager::IsPayedMoney();
    TellGains(*me, paid || m_summary.showsExp ? m_summary.exp : 0,
              paid || m_summary.showsPetExp ? m_summary.petExp : 0);
}

// --- The doll, which also shows the way to a post

void CHangingNetManager::C_GSSendUseWoodManItem(int slot) {
    if (IsFreeToGo() && DataMgrs::ItemData->IsKungDoll(CThingManage::IdAt(slot)))
        Send(kUseDoll, PacketWriter().Write<uint8_t>(slot));
}

void CHangingNetManager::RevUseTransfer(PacketReader& in) {
    const auto order = in.Read<uint8_t>();
    if (order == 0) return Tell(kNoPlace);
    const rOneTransferPointData& place = DataMgrs::TransferPointData->GetData(order);
    Ask(STR(kWantToGo, place.MapName, place.TargetObjLv), {},
        Callback::To(this, &CHangingNetManager::DoTransfer));
}

void CHangingNetManager::DoTransfer() {
    // Asked again, since he may have entered a fight or a vehicle while the question was open.
    if (!IsFreeToGo()) return;
    Send(kTransfer);
    ItemUse::CloseBag();
}
