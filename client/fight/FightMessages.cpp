// What the server says of a fight. Recordings come through the same handlers, with m_reviewing set.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fight/show/CFightBGManager.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/HintMarks.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"

using enum E_WarType;

namespace {

constexpr int C_FightFieldBaseID = 59000;
constexpr float C_ShowMsgTime = 3;  // seconds
enum Text { kComesToHelp = 60028, kSomebodyHelps = 60029 };

// Braces read from left to right, so the column surely comes first; as the arguments of a call the
// two reads could change places.
FightCell ReadCell(PacketReader& in) { return {in.Read<uint8_t>(), in.Read<uint8_t>()}; }

// Empty when the message ends within it.
Ref<COneFighterInfo> ReadFighter(PacketReader& in) {
    const auto fighter = Record::Make<COneFighterInfo>();
    if (fighter->Read(in)) return fighter;
    Log::Warning("CFightManager", "({}, {}) ends within a fighter", in.Type(), in.Kind());
    // A record cut short ends here, so what callers receive is whole and theirs to keep or
    // destroy.
    Destroy(fighter);
    return nullptr;
}

// False when the message ends within them.
bool ReadTargets(PacketReader& in, std::vector<TOneTargetInfo>& targets) {
    // A target has two bytes of cell, two more and the count of its changes, 5 in all; a change
    // has 1 + 4 + 1. Three changes thus need 18 bytes, which are checked before the first is read.
    constexpr size_t kTargetSize = 5, kAttrSize = 6;
    targets.resize(in.Read<uint8_t>());
    for (TOneTargetInfo& target : targets) {
        if (in.Left() < kTargetSize) return false;
        target = {ReadCell(in), in.Read<uint8_t>(), in.Read<uint8_t>()};
        target.AttrInfo.resize(in.Read<uint8_t>());
        if (in.Left() < target.AttrInfo.size() * kAttrSize) return false;
        for (TOneAttrInfo& entry : target.AttrInfo)
            entry = {static_cast<E_AttrKind>(in.Read<uint8_t>()), in.Read<int32_t>(), in.Read<uint8_t>()};
    }
    return true;
}

Ref<COnceAttackMng> PlaybackAt(FightCell cell) {
    const auto unit = CFightUnit::At(cell);
    return unit ? unit->RoundAction() : nullptr;
}

// The number alone isn't enough, for an NPC's may be the same as the player's.
bool IsPlayer(const COneFighterInfo& fighter) {
    const auto player = QZ::InGamePlayer();
    return player && player->IsMe(fighter.PID) && fighter.IsCharacter();
}

}  // namespace

// --- Who fights

void CFightManager::RevFightInfo(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!m_reviewing && player && player->Role() && player->Role()->IsWalking())
        player->Role()->StopMove();  // and with it the mount
    // The list may come while the field is already open. Just the first opens it and reports to
    // the boss manager further down.
    const bool opens = !Runs();
    if (opens) OpenFightScene();
    if (m_reviewing) {
        // SetCountDown adds 1 before it shows the round, so the first of a replay reads 1.
        m_wRoundCount2 = 0;
        if (const auto overlay = CFightStatusUI::Instance()) overlay->OpenFightReivewForm();
    }
    m_CurrentFightSceneID = C_FightFieldBaseID + in.Read<uint8_t>();
    in.Skip(1);
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const auto style = in.Read<uint8_t>();
        const auto fighter = ReadFighter(in);
        if (!fighter) break;
        fighter->WarStyle = style;
        if (IsPlayer(*fighter)) {
            SetPlayerWarType(m_reviewing ? War_FightReview : static_cast<E_WarType>(style));
            if (!m_reviewing) player->ClearAutoProcCount();
        }
        AddFighter(fighter);
    }
    const auto isCharacter = [](const auto& one) { return one.second->IsCharacter(); };
    // Has to follow the loop: AddFighter sets m_isOwn and fills the pool. The value passed is true
    // when more than one character fights, with pets and monsters not counted.
    if (opens && m_isOwn)
        Manager<CWorldBossManage>()->OnFightBegins(std::ranges::count_if(m_FigherInfoPool, isCharacter) > 1);
    GoOnAgainstBoss();
    SetFightNPC();
}

// Takes the record, or ends it when its cell is taken or none; who only watches has none.
void CFightManager::AddFighter(Ref<COneFighterInfo> fighter) {
    if (!m_reviewing && IsPlayer(*fighter) && static_cast<E_WarType>(fighter->WarStyle) != War_Guest)
        m_isOwn = true;
    const FightCell cell = fighter->Cell();
    // try_emplace leaves a fighter who already stands there untouched. The two references below
    // are set after this, so they can't point at a record that was destroyed here.
    if (fighter->PID == 0 || !cell.OnField() || !m_FigherInfoPool.try_emplace(cell.Key(), fighter).second) {
        if (QZ::IsDeveLogFight()) Log::Warning("fight", "FightKey Exist{}", cell.Key());
        return Destroy(fighter);
    }
    const auto player = QZ::InGamePlayer();
    if (IsPlayer(*fighter)) m_PlayerFighter = fighter;
    if (player && player->IsMe(fighter->MasterID)) m_FollowFighter = fighter;
}

void CFightManager::RevSupportRoleInfo(PacketReader& in) {
    int left = in.Read<uint8_t>();
    in.Skip(1);
    for (; left > 0 && Runs(); --left) {
        const auto fighter = ReadFighter(in);
        if (!fighter) break;
        // AddFighter refuses a taken cell, so whoever stands there must leave first for the helper
        // to come in.
        TakeOff(fighter->Cell());
        AddFighter(fighter);
    }
    SetFightNPC();
}

void CFightManager::RevFightNPCInfo(PacketReader& in) { ShowLooksOf(ReadLooks(in)); }

// Looks may come before the list of fighters or after it.
void CFightManager::ShowLooksOf(int id) {
    for (const bool isPet : {false, true}) RefreshEquip(id, isPet);
    if (const auto screen = CFightUI::Instance()) screen->ShowOwnSide();
}

// Of somebody who isn't on the map: his number, or 0.
int CFightManager::ReadLooks(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    if (id == 0) return 0;
    auto& known = Manager<CHumManage>()->FightNPC[id];
    if (!known) known = Record::Make<CBasePlayer>();
    CBasePlayer& person = *known;
    person.SetID(id);
    person.SetLv(in.Read<uint8_t>());
    for (uint8_t* field : {&person.Sex, &person.Face, &person.HeadStyle, &person.BodyStyle})
        *field = in.Read<uint8_t>();
    const auto patt1 = in.Read<int32_t>();
    person.SetColors(patt1, in.Read<int32_t>());
    person.Element = in.Read<uint8_t>();
    person.Name = ReadName(in);
    const size_t worn = in.Read<uint8_t>();
    for (size_t slot = 0; slot < worn; ++slot) {
        const auto item = in.Read<uint16_t>(), look = in.Read<uint16_t>();
        // Both numbers are taken before a slot is passed over, or the rest of the record would be
        // read out of step.
        if (slot >= person.Equip.size() || !person.Equip[slot]) continue;
        person.Equip[slot]->SetID(item);
        person.Equip[slot]->Modeling = look;
    }
    // PartnerLooks writes the same layout and stops at this byte when there is no pet. After it
    // come cell, weapon and pet, of which 0 for the weapon leaves m_FigherWeaponIDList as it was.
    if (in.Read<uint8_t>() == 0) return id;

    const FightCell cell = ReadCell(in);
    if (const auto weapon = in.Read<uint16_t>(); weapon && cell.OnField())
        m_FigherWeaponIDList[cell.Key()] = weapon;
    const auto npc = in.Read<uint16_t>();
    if (npc == 0) return id;
    person.AddFollowNpc(npc);
    person.SetGoFightNpc(npc);
    // Name and look are read whether or not the pet is there to take them, for another record may
    // follow.
    const auto name = ReadName(in);
    const auto look = in.Read<uint16_t>();
    if (const auto pet = person.m_cGoFightNpc) pet->Name = name, pet->m_wModelingID = look;
    return id;
}

// A recording begins with the looks of the team, who may be elsewhere when it is played.
std::optional<PacketText> CFightManager::PartnerLooks() {
    const auto player = QZ::InGamePlayer();
    if (!player || player->Team.PartnerNum == 0) return std::nullopt;
    PacketWriter out;
    out.Write<uint8_t>(11, 255);
    // Places count from 1. PartnerNum is checked against the size of the list as well, and empty
    // places and the player himself are left out.
    for (size_t place = 1; place <= player->Team.PartnerNum && place < player->Team.Partner.size(); ++place) {
        const int id = player->Team.Partner[place].ID;
        const auto partner = id == 0 || player->IsMe(id) ? nullptr : CFightUnit::GetBasePlayerInfo(id);
        if (!partner) continue;
        // ReadLooks takes these fields in the same order and widths, so a change to one needs the
        // same in the other.
        out.Write<int32_t>(id)
            .Write<uint8_t>(partner->Lv(), partner->OwnSex(), partner->Face, partner->HeadStyle,
                            partner->OwnBodyStyle())
            .Write<int32_t>(partner->Patt1, partner->Patt2)
            .Write<uint8_t>(partner->Element)
            .WriteText(GTransWordsFunc::ToLocalStr(partner->Name.Typed(), true))
            .Write<uint8_t>(partner->Equip.size());
        // An empty slot is written as two zeros, since ReadLooks knows the slots by their order
        // alone.
        for (const auto& item : partner->Equip)
            out.Write<uint16_t>(item ? item->ID() : 0, item ? item->Modeling : 0);
        const auto pet = partner->m_cGoFightNpc;
        out.Write<uint8_t>(pet ? pet->m_byIndex : 0);
        if (!pet || pet->m_byIndex == 0) continue;
        out.Write<uint8_t>(0, 0).Write<uint16_t>(0, pet->ID);  // no cell and no weapon
        out.WriteText(GTransWordsFunc::ToLocalStr(pet->Name.Typed(), true))
            .Write<uint16_t>(pet->ModelingID());
    }
    return out;
}

void CFightManager::RevPartnerLooks(PacketReader& in) {
    while (!in.AtEnd()) RevFightNPCInfo(in);
}

void CFightManager::RevDPKEquip(PacketReader& in) {
    // Eight bytes passed over, two of cell and two of weapon make 12; a shorter rest is left
    // unread.
    while (in.Left() >= 12) {
        in.Skip(8);
        const FightCell cell = ReadCell(in);
        const auto weapon = in.Read<uint16_t>();
        if (!cell.OnField()) continue;
        m_FigherWeaponIDList[cell.Key()] = weapon;
        if (const auto unit = m_reviewing ? nullptr : CFightUnit::At(cell)) unit->RefreshEquip();
    }
}

// In a live fight the figure follows the player's record.
void CFightManager::RevChangeEquip(PacketReader& in) {
    if (!m_reviewing) return;
    const auto id = in.Read<int32_t>();
    const auto fighter = in.Read<uint8_t>() ? GetFNPCFighterInfo(id) : GetPlayerFighterInfo(id);
    const auto fitType = in.Read<uint8_t>();
    if (const auto unit = fighter ? CFightUnit::At(fighter->Cell()) : nullptr)
        unit->Review_RefreshEquip(fitType, in.Read<uint16_t>());
}

void CFightManager::RevBodyOff(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto id = in.Read<int32_t>();
        const auto npc = in.Read<uint16_t>();
        const auto fighter = GetPlayerFighterInfo(id);
        // A replay puts on the body named in the message; a live figure is refreshed without it,
        // and npc is read to reach the next entry.
        if (const auto unit = fighter ? CFightUnit::At(fighter->Cell()) : nullptr)
            m_reviewing ? unit->Review_ChangeBody(npc) : unit->RefreshEquip();
    }
}

void CFightManager::RevInitialPKPlayers(PacketReader& in) {
    while (in.Left() >= 8) {
        const auto kind = static_cast<E_HumKind>(in.Read<uint8_t>());
        const auto player = ReadPlayer(in);
        in.Skip(2);
        const auto style = static_cast<E_WarType>(in.Read<uint8_t>());
        if (kind == E_HumKind::Players && player) player->SetWar_Style(style);
    }
}

void CFightManager::RevChgColmRow(PacketReader& in) {
    const FightCell from = ReadCell(in);
    // The old cell has a name of its own so that it is surely read before the new one.
    ChangePos(from, ReadCell(in));
}

// --- The kind of fight, and its end

void CFightManager::RevFightFieldWarType(PacketReader& in) {
    SetFFWarType(static_cast<E_FWSType>(in.Read<uint8_t>()));
    const auto player = QZ::InGamePlayer();
    if (m_reviewing) return;
    // One fight of the series is used up when it begins, and at 0 the count stays there.
    // RevFightResult therefore sees what remains after this one.
    if (m_eFieldWarType == E_FWSType::FWS_CooperateEventFight && player->m_byFightCount)
        --player->m_byFightCount;
    if (m_eFieldWarType == E_FWSType::FWS_CooperateEventFight)
        Manager<HintMarks>()->SetRedHint(HintMarks::ActivityLoading, false);
    GoOnAgainstBoss();
}

void CFightManager::RevRecordFightReviewData(PacketReader&) {
    Manager<CFightReviewManage>()->StartRecording();
}

void CFightManager::RevTeamPkEscape(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (player && player->IsMe(in.Read<int32_t>()) && m_eFieldWarType == E_FWSType::FWS_CooperateEventFight)
        player->m_byFightCount = 0;
}

void CFightManager::RevFightResult(PacketReader& in) {
    // Kept in a replay too, where RevFightOver uses it to let the winning side go.
    m_byFightResult = in.Read<uint8_t>();
    const auto player = QZ::InGamePlayer();
    if (m_reviewing) return;
    // If the count was 3 before the first fight, it is 2, 1 and 0 at the three results: a victory
    // is noted after the first two, and the last has no fight to follow. A loss drops what
    // remains.
    const bool inSeries =
        m_eFieldWarType == E_FWSType::FWS_CooperateEventFight && player->m_byFightCount != 0;
    player->m_bCooperateEventFightVictory = inSeries && m_byFightResult == kWon;
    if (inSeries && m_byFightResult == kLost) player->m_byFightCount = 0;
}

void CFightManager::RevExitFight(PacketReader& in) {
    const FightCell cell = ReadCell(in);
    TakeOff(cell);
    // Who has escaped by command had left his cell before; he is the last one who stood there.
    const auto leaver = std::find_if(m_left.rbegin(), m_left.rend(),
                                     [&](const auto& fighter) { return fighter->Cell() == cell; });
    if (leaver != m_left.rend() && *leaver == m_PlayerFighter) EndOwnPart();
}

void CFightManager::EndOwnPart() {
    // The exchange lets this run once, although both RevExitFight and RevFightOver can come here
    // for the same fight.
    if (!Runs() || std::exchange(m_bIsRevFightResult, true)) return;
    if (const auto overlay = CFightStatusUI::Instance()) overlay->Object().SetActive(false);
    // Has to be asked before War_None is set on the next line, which would wipe out War_Event.
    if (PlayerWarType() == War_Event) m_turn = EventTurn::Take();
    SetPlayerWarType(War_None);
    // After any other fight he goes on waiting for his team's.
    const bool isTeams = m_eFieldWarType >= E_FWSType::FWS_CooperatePK &&
                         m_eFieldWarType <= E_FWSType::FWS_CooperateEventFight;
    if (const auto player = QZ::InGamePlayer(); player && !m_reviewing && isTeams)
        player->ClearCooperateInfo();
}

void CFightManager::RevFightOver(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    const auto player = QZ::InGamePlayer();
    if (in.Read<uint16_t>() != 0) return;

    // What goes on outside isn't about the fighters of a replay.
    const auto replays = Manager<CFightReviewManage>();
    // True for a recorded message while a replay runs and for a live one while none does. A live
    // message during a replay may still change people's styles, but not the fighters shown.
    const bool ofThisField = m_reviewing == (replays && replays->IsPlayReview());
    if (!player->IsMe(id)) {
        const auto other = m_reviewing ? nullptr : FindPlayer(id);
        if (other) other->SetWar_Style(War_None);
        const auto fighter = ofThisField ? GetPlayerFighterInfo(id) : nullptr;
        if (!fighter || fighter->HumanKind != E_HumKind::Players) return;
        PlayerExitFight(id);
        const auto people = Manager<CHumManage>();
        if (const auto known = other ? people->FindOther(id) : nullptr) people->AddOtherPlayersToScene(known);
        return;
    }

    const E_WarType style = player->War_Style();
    const bool sideLeaves = m_reviewing || style == War_CooperatePKNpc || style == War_SerPKFakePlayer;
    const auto screen = CFightUI::Instance();
    if (screen && m_PlayerFighter && m_byFightResult == kWon && sideLeaves)
        screen->RevFlee(m_PlayerFighter->Col);
    if (m_reviewing) return;
    // Stands before the test of the field, so the flag is set even if the fight ended while a
    // replay was running.
    if (style == War_SerWorldPK || style == War_SerPKFakePlayer) m_bIsOpenPkUI = true;
    if (!ofThisField) return;
    // Who has no cell will never be told to leave it.
    if (style == War_Guest || (Runs() && !m_PlayerFighter)) return Return();
    // The lookup no longer finds him once he has been taken off the field, and then his part ends
    // here. If he still stands there, it is left to RevExitFight.
    if (m_PlayerFighter && GetPlayerFighterInfo(id) != m_PlayerFighter) EndOwnPart();
}

// --- Rounds

void CFightManager::SetCountDown(PacketReader&) {
    m_fCountDownTime = C_CountDownConst;
    // Lets go of the last pieces that SendUseItem held for the round before.
    m_lastPieces.clear();
    if (const auto screen = CFightUI::Instance()) {
        // The screen is tested again after this call and the next, as it may be gone by then.
        screen->ClearAllSkillMotion();
        if (screen && !m_reviewing) screen->ResetChoose();
        if (screen && !m_reviewing && CAutoPlayManager::Works(E_AutoFlags::Fight))
            screen->SetIsAutoFight(true);
    }
    if (const auto background = CFightBGManager::Instance()) background->SetBGColor({});
    const auto overlay = CFightStatusUI::Instance();
    if (overlay && m_reviewing) overlay->SetFightReviewRound(++m_wRoundCount2);
}

void CFightManager::RevNewRoundWorldBossDmg(PacketReader& in) {
    const auto round = in.Read<uint16_t>();
    if (const auto overlay = CFightStatusUI::Instance())
        overlay->SetWorldBossDmgInfo(round, in.Read<uint32_t>());
}

void CFightManager::RevSetCantMoveVariable(PacketReader& in) {
    // Four bytes an entry: the cell and two flags. Both flags are read even if nobody stands
    // there, to keep the next entry in step.
    for (int left = in.Read<uint8_t>(); left > 0 && in.Left() >= 4; --left) {
        const auto unit = CFightUnit::At(ReadCell(in));
        const auto revived = in.Read<uint8_t>(), held = in.Read<uint8_t>();
        if (unit) unit->justReliveCantMove = revived, unit->useIzanamiCantMove = held;
    }
}

void CFightManager::RevActSetOK(PacketReader& in) {
    const auto unit = CFightUnit::At(ReadCell(in));
    if (!unit) return;
    unit->IsChoosed = true;
    const auto screen = CFightUI::Instance();
    if (screen->CurrentChooseFighter() == unit) screen->CurrentFightFlee();  // it has lost its turn
}

void CFightManager::RevCommonSkill(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    for (uint16_t& skill : m_MemPlayerSkill) {
        skill = in.Read<uint16_t>();
        // FirstSkill stands for the skill that goes with the player's sex and hair. A number that
        // doesn't fit 16 bits, such as -1, leaves it as it came.
        if (skill != gSkillConst::FirstSkill || !player) continue;
        const int own = CSkillDataManager::FindRoleFirstSkill(player->OwnSex(), player->HeadStyle);
        if (std::in_range<uint16_t>(own)) skill = static_cast<uint16_t>(own);
    }
}

// --- Actions

void CFightManager::RevAttackSkill(PacketReader& in) {
    // Two bytes passed over, two of cell, two of skill, one passed over and the count of targets.
    constexpr size_t kHeadSize = 8;
    // Ends the countdown if it still runs: 7.5 becomes 0, while a value below 0 is kept.
    m_fCountDownTime = std::min(m_fCountDownTime, 0.f);
    for (std::vector<TOneTargetInfo> targets; !in.AtEnd();) {
        const bool whole = in.Left() >= kHeadSize;
        in.Skip(2);
        const FightCell actor = ReadCell(in);
        const auto skill = in.Read<uint16_t>();
        in.Skip(1);
        // The actions before the broken one have been started by now and go on.
        if (!whole || !ReadTargets(in, targets))
            return Log::Warning("CFightManager", "an action is cut short");
        StartAction(actor, skill, targets);
    }
}

// Sorts the targets before the action begins. An attacker at (1, 2) with targets (1, 2) and (3, 4)
// plays at (3, 4) alone, and his own entry changes him at once; with a skill that may aim at
// himself, AffectSelf serves that entry.
void CFightManager::StartAction(FightCell actor, uint16_t skill, const std::vector<TOneTargetInfo>& targets) {
    const auto playback = PlaybackAt(actor);
    if (!playback) return;
    const COneSkillData& row = DataMgrs::SkillData->FindOne(skill);
    const auto aim = static_cast<E_TargetType>(row.TargetKind);
    const bool mayAimAtSelf =
        aim == E_TargetType::Partner || aim == E_TargetType::All || aim == E_TargetType::Me;

    std::vector<TOneTargetInfo> played;
    bool onSelf = false;
    for (const TOneTargetInfo& target : targets) {
        if (static_cast<const FightCell&>(target) != actor) {
            played.push_back(target);
        } else if (mayAimAtSelf) {
            // The action needs somebody to be played at, so the actor stands in when he comes
            // first in the list.
            if (played.empty()) played.push_back(target);
            onSelf = true;
        } else {  // what an attack costs or brings the attacker
            for (const TOneAttrInfo& entry : target.AttrInfo)
                AddFighterAttr(actor, entry.AttrKind, entry.Change());
        }
    }
    // An attack that lists nobody but the attacker has changed his values by now, but plays no
    // motion and costs no spirit.
    if (played.empty()) return;

    playback->SetCurrentAction(skill, std::move(played));
    // SetCurrentAction ends the action before it, and the whole field may end with that; the
    // playback is then gone.
    if (!playback) return;
    if (onSelf) playback->AffectSelf();
    // Looked up after the action has begun, for the same reason. SetSP stops at 0, so 5 spirit
    // less a cost of 8 leaves 0.
    if (const auto fighter = GetFighterInfo(actor.Col, actor.Row)) fighter->SetSP(fighter->SP - row.ReduceSP);
    const auto screen = CFightUI::Instance();
    screen->HideAllArrow();
    screen->HideChoosePanel();
}

void CFightManager::RevSpecEffect(PacketReader& in) {
    const auto playback = PlaybackAt(ReadCell(in));
    const FightCell target = ReadCell(in);
    in.Skip(3);
    // The sign comes ahead of the value here, the other way round than in ReadTargets, so the
    // fields are filled one by one.
    TOneAttrInfo change{static_cast<E_AttrKind>(in.Read<uint8_t>())};
    change.Sign = in.Read<uint8_t>();
    change.FreeValue = in.Read<int32_t>();
    if (playback) playback->SetSpecAdd(target, change);
}

void CFightManager::RevCounterAtr(PacketReader& in) {
    const bool magic = in.Read<uint8_t>() == 1;
    if (const auto playback = PlaybackAt(ReadCell(in))) playback->SetCounterAtk(magic, in.Read<int32_t>());
}

void CFightManager::RevChangeAttrib(PacketReader& in) {
    // Seven bytes an entry: two of cell, one of kind and four of value.
    while (in.Left() >= 7) {
        const FightCell cell = ReadCell(in);
        const auto kind = static_cast<E_AttrKind>(in.Read<uint8_t>());
        SetFighterAttr(cell.Col, cell.Row, kind, in.Read<int32_t>(), 0);
    }
}

void CFightManager::RevRestoreStatus(PacketReader& in) {
    const auto unit = CFightUnit::At(ReadCell(in));
    const auto kind = in.Read<uint8_t>();
    // Kind comes before skill in the message and after it in the call, so both are read first.
    const auto skill = in.Read<uint16_t>();
    if (unit) unit->Statuses.RestoreStatus(skill, kind, in.Read<uint8_t>());
}

void CFightManager::RevFlyOut(PacketReader& in) {
    const FightCell cell = ReadCell(in);
    if (const auto unit = CFightUnit::At(cell)) unit->IsFlyOut = true;
    const auto map = CMap::Current();
    const bool own = m_PlayerFighter && m_PlayerFighter->Cell() == cell;
    if (own && !m_reviewing && map && map->mbWalkFromMiniMap()) map->RoleStopMove();
}

void CFightManager::RevHelpMsg(PacketReader& in) {
    in.Skip(1);
    const auto supporter = in.Read<int32_t>(), target = in.Read<int32_t>();
    const auto kind = in.Read<uint8_t>();
    // Decides how both numbers are read: as players, or as NPCs whose name and face come from the
    // table.
    const bool byPlayer = supporter > 0 && (kind == 1 || kind == 2);

    std::string name;
    Ref<Tracked> speaker;
    if (byPlayer) {
        if (const auto helper = FindPlayer(supporter)) name = helper->Name.Shown();
        speaker = FindPlayer(target);
    } else {
        if (supporter > 0) name = DataMgrs::NpcData->GetName(supporter);
        // One record serves all such speakers and is loaded anew for each message.
        if (!TempTalkNpc) TempTalkNpc = Record::Make<TBaseNpc>();
        TempTalkNpc->LoadFromNpcID(target);
        TempTalkNpc->Face = DataMgrs::NpcData->GetFacePicNum(target);
        speaker = TempTalkNpc;
    }
    // No name is found when the helper is unknown or the number isn't above 0, and then the text
    // does without it.
    const std::string text = name.empty() ? gString::STR(kSomebodyHelps) : name + gString::STR(kComesToHelp);
    m_helpLines.push_back(Form<TSe_TalkMsgFormPlus>()->showMsg(text, C_ShowMsgTime, speaker, byPlayer));
}
