/*
 * Keeps the local player and the others the server has told of, and turns server messages into
 * changes of their records. The account message creates the local player; LogInGame then fills
 * either that player or an entry of OtherPlayers, depending on the id. Most later messages start
 * with an id, which FindPlayer resolves to one or the other, and are ignored when nobody has it.
 * The readers consume the packet field by field, so the order of the reads is the format and can't
 * be changed freely.
 */
#include "client/chars/CHumManage.h"

#include <algorithm>

#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/Bits.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gString.h"
#include "client/base/types/gTrainTicket.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/household/CCampManager.h"
#include "client/items/TEquip.h"
#include "client/login/LoginCreation.h"
#include "client/login/LoginRecords.h"
#include "client/pvp/rankings/CTop100Manager.h"

namespace {

void ReadColors(PacketReader& in, CPlayerInfo& player) {
    // Read into variables first, because C++ doesn't fix the order in which the arguments of a
    // call are evaluated; two reads inside the call could swap the colours.
    const int first = in.Read<int32_t>(), second = in.Read<int32_t>();
    player.SetColors(first, second);
}

// Each item tells by itself where it is worn. One more number follows that means nothing.
void ReadWorn(PacketReader& in, CPlayerInfo& player) {
    // Places that no item names keep what they held before, as nothing is cleared here. An item 0
    // is skipped without a warning.
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const auto item = in.Read<uint16_t>();
        if (DataMgrs::ItemData->IsEquipItemId(item))
            player.Equip[DataMgrs::ItemData->GetFitType(item)]->SetID(item);
        else if (item)
            Log::Warning("CHumManage", "player {} wears {}, which is no equipment", player.ID(), item);
    }
    in.Skip(2);
}

void ReadPlaceAndLook(PacketReader& in, CPlayerInfo& player) {
    player.SetSceneNum(in.Read<uint16_t>());
    player.DestX = in.Read<uint16_t>();
    player.DestY = in.Read<uint16_t>();
    player.Face = in.Read<uint8_t>();
    player.HeadStyle = in.Read<uint8_t>();
    player.BodyStyle = in.Read<uint8_t>();
    ReadColors(in, player);
    ReadWorn(in, player);
}

void ReadVIP(PacketReader& in, CBasePlayer& player) {
    // These two bytes may be absent at the end of a record; the former values then stay.
    if (in.Left() < 2) return;
    player.VIPLevel = in.Read<uint8_t>();
    player.ShowVIPLight = in.Read<uint8_t>();
}

// Whom an NPC of the town looks like: a winner, for instance.
Ref<CPlayerInfo> ReadShown(PacketReader& in) {
    const auto player = Record::Make<CPlayerInfo>();
    player->SetID(in.Read<int32_t>());
    player->Sex = in.Read<uint8_t>();
    player->HeadStyle = in.Read<uint8_t>();
    ReadColors(in, *player);
    // Unlike in ReadWorn, there is one number for each place, in order and without a count. Place
    // 0 isn't sent, so the loop starts at 1.
    for (size_t slot = 1; slot < player->Equip.size(); ++slot)
        player->Equip[slot]->SetID(in.Read<uint16_t>());
    player->Name = ReadName(in);
    player->PlayerTitle = in.Read<uint8_t>();
    return player;
}

void ReadAttr(PacketReader& in, Ref<CBasePlayer> player) {
    constexpr uint8_t kNegative = 2;
    const auto kind = static_cast<E_AttrKind>(in.Read<uint8_t>());
    // The sign comes as a byte of its own: a 2 followed by the value 5 means -5.
    const bool negative = in.Read<uint8_t>() == kNegative;
    const auto value = in.Read<int32_t>(), parameter = in.Read<int32_t>();
    // All fields are read by now, even if there is no player. The value is negated in 64 bits
    // because -2147483648 has no positive counterpart in an int; Limit brings the result back into
    // range.
    if (player) player->SetAttr(kind, negative ? Limit<int>(-int64_t{value}) : value, parameter);
}

void ReadBlueprint(PacketReader& in, Things& shelf) {
    const auto place = in.Read<uint8_t>();
    const auto item = in.Read<uint16_t>();
    // Places count from 1. Item 0 is let through on purpose of the check: it empties the place,
    // and its quantity becomes 0 below.
    if (place < 1 || place >= shelf.size() || (item && !DataMgrs::ItemData->IsBluePrint(item))) return;
    shelf[place]->SetID(item);
    shelf[place]->SetQuant(item ? 1 : 0);
    UIHandle::DoUpdateThingsItemImage();
}

}  // namespace

void CHumManage::RevPlayerIDAccount(PacketReader& in) {
    LoginCallCreatePlayer();
    m_Player->SetID(in.Read<int32_t>());
    m_Player->m_strAccount = GTransWordsFunc::FromPlainBytes(in.ReadText());
    Manager<ServerSettings>()->SetServerID(in.Read<uint16_t>());
    if (const auto creation = LoginCreation::Instance()) creation->SetPwFormAccount(m_Player->m_strAccount);
}

void CHumManage::LogInGame(PacketReader& in) {
    const int id = in.Read<int32_t>();
    if (!m_Player) return;
    // Until its first record the local player goes by the number of its account.
    if (id != m_Player->ID() && gGameRuleFunc::RoleIdToAid(id) != m_Player->ID())
        return ReadOtherRecord(id, in);
    // The role's number replaces that of the account before anything else is read. What follows
    // ReadOwnRecord relies on the record being complete.
    m_Player->SetID(id);
    ReadOwnRecord(in);
    Manager<CMissionGuideManager>()->OnCompleteRecvOne(E_PlayerInfoGot::Base);
    Manager<GameRoot>()->StartChangePlayerGameScene();
    Manager<CSystemFlagManager>()->OnLoginLoadCampActiveStatus(id);
    Manager<CAutoPlayManager>()->Load();
    Manager<CAutoPlayManager>()->m_rLogin = Manager<LoginRecords>()->m_rManualLoginInfo;
    Manager<LoginRecords>()->SaveManualLoginInfo();
    Manager<CTop100Manager>()->InGameDo();
}

void CHumManage::ReadOwnRecord(PacketReader& in) {
    Cplayer& player = *m_Player;
    Manager<CCampManager>()->ClearAll();
    player.CampSceneNum = player.CampItemId = 0;
    // ReadPlaceAndLook puts items into these places, so they are prepared before it. Those that
    // already have a kind are left alone when another record comes.
    for (uint8_t slot = 1; slot < player.Equip.size(); ++slot)
        if (player.Equip[slot]->Equip_Kind == 0) player.Equip[slot]->DoEquipInit(slot);
    player.Sex = in.Read<uint8_t>();
    ReadPlaceAndLook(in, player);
    // Derived from the scene that ReadPlaceAndLook has just set, so it can't move above that call.
    player.DataSceneNum = MapOf(player.SceneNum(), 0);
    in.Skip(2);
    player.Name = ReadName(in);
    in.ReadText();
    in.Skip(4);
    ReadVIP(in, player);
    // The packet carries no count: it must hold as many entries as showPlayerNpc has places. Each
    // old one is destroyed before its place is filled again.
    for (auto& shown : player.showPlayerNpc) {
        Destroy(shown);
        shown = ReadShown(in);
    }
}

// Creates or updates somebody else's entry. For a player in a changed body, BodyOffId is set to 0
// before ChangeBody runs, so that OwnSex() and OwnPallet() then answer with the values just read
// and not with those saved earlier.
void CHumManage::ReadOtherRecord(int id, PacketReader& in) {
    constexpr size_t kShortest = 31;  // without items, name and text
    // Checked before the entry is looked up, so a short record neither creates a player nor half
    // overwrites one. The id has been read already and doesn't count.
    if (in.Left() < kShortest) return Log::Warning("CHumManage", "the record of player {} is cut short", id);
    // The index operator adds an empty entry for a new id. A known player keeps his object and is
    // not listed a second time in OtherPlayersID.
    auto& entry = OtherPlayers[id];
    if (!entry) {
        entry = Record::Make<COtherPlayer>();
        OtherPlayersID.push_back(id);
    }
    COtherPlayer& player = *entry;
    player.SetID(id);
    player.Sex = in.Read<uint8_t>();
    player.Element = in.Read<uint8_t>();
    player.SetLv(in.Read<uint8_t>());
    ReadPlaceAndLook(in, player);
    in.Skip(3);
    player.Degree = in.Read<uint8_t>();
    player.Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    // NameFindID searches this list, so it has to follow each change of the name here.
    OtherPlayersNameList[id] = player.Name = ReadName(in);
    in.ReadText();
    in.Skip(1);
    ReadVIP(in, player);
    // The record tells of the own body.
    if (player.BodyOffId) player.ChangeBody(std::exchange(player.BodyOffId, uint16_t{0}));

    player.m_bIaValid = true;
    // Somebody elsewhere keeps his record and only leaves sight; FindPlayer still finds him.
    if (!player.IsInSceneOf(*m_Player)) return player.LeaveSight();
    AddOtherPlayersToScene(entry);
}

void CHumManage::LoginCallCreatePlayer() {
    if (!m_Player) m_Player = Record::Make<Cplayer>();
}

Ref<CBasePlayer> CHumManage::FindPlayer(int iID) const {
    if (m_Player && m_Player->IsMe(iID)) return m_Player;
    return FindOther(iID);
}

Ref<COtherPlayer> CHumManage::FindOther(int iID) const {
    // Uses find, since the index operator would leave an empty entry behind for each unknown id.
    const auto found = OtherPlayers.find(iID);
    return found == OtherPlayers.end() ? nullptr : found->second;
}

Ref<CBasePlayer> CHumManage::FindFightNPC(int iID) const {
    const auto found = FightNPC.find(iID);
    return found == FightNPC.end() ? nullptr : found->second;
}

int CHumManage::NameFindID(std::string_view strName) const {
    // Goes through the names one by one and answers 0 when none fits. The local player's name
    // isn't put into this list by ReadOwnRecord.
    const auto found = std::ranges::find(OtherPlayersNameList, strName,
                                         [](const auto& entry) { return entry.second.Typed(); });
    return found == OtherPlayersNameList.end() ? 0 : found->first;
}

void CHumManage::DoReset() {
    // The members are emptied before Destroy is called, so whatever it sets off no longer finds
    // these players here. FightNPC is not touched.
    Destroy(std::exchange(m_Player, nullptr));
    for (const auto& [id, player] : std::exchange(OtherPlayers, {})) Destroy(player);
    OtherPlayersID.clear();
    OtherPlayersNameList.clear();
}

void CHumManage::RevPose(PacketReader& in) {
    // The packet is a run of five-byte entries without a count; 15 bytes tell of three players.
    // The code is read before the lookup, so an unknown id doesn't shift the entries after it.
    while (!in.AtEnd()) {
        const int id = in.Read<int32_t>();
        const auto code = in.Read<uint8_t>();
        if (const auto player = FindPlayer(id)) player->SetPoseCode(code);
    }
}

bool CHumManage::IsInTrainScene(int scene) {
    return gTrainTicket::IsTrainScene(static_cast<uint16_t>(scene));
}
void CHumManage::C_GSSendCheckTrainTime() {
    Manager<CConnect>()->SedMessage(23, 111, PacketWriter().Write<uint8_t>(1));
}
void CHumManage::C_GSSendCheckWoodManExpDoubleTime() {
    Manager<CConnect>()->SedMessage(23, 215, PacketWriter().Write<uint8_t>(1));
}

bool CHumManage::DetectBitMission(int bit) const {
    if (!m_Player) return false;
    const auto place = g_Func::GetBitIdx(static_cast<uint16_t>(bit));
    return g_Func::GetBitVal(place.bit, m_Player->BitMission.at(place.byte));
}

bool CHumManage::CheckPlayerMissionFinished(uint16_t wMarkID) const {
    const int bit = DataMgrs::MarkData->GetBitID(wMarkID);
    // 0 means that the mark has no bit. Such a mark counts as not finished, and bit 0 isn't looked
    // at.
    return bit != 0 && DetectBitMission(bit);
}

// --- The own character, as the server tells of it

void CHumManage::RevPlayerInfo(PacketReader& in) {
    if (!m_Player) return;
    Cplayer& player = *m_Player;
    player.Element = in.Read<uint8_t>();
    player.Hp = in.Read<int32_t>();
    player.Sp = in.Read<uint16_t>();
    // The list gives the order in the packet, not that of the display.
    for (uint16_t* value : {&player.Stg, &player.Con, &player.Int, &player.Wis, &player.Agi})
        *value = in.Read<uint16_t>();
    player.SetLv(in.Read<uint8_t>());
    player.Exp = in.Read<int32_t>();
    player.SkillPot = in.Read<uint16_t>();
    player.AttrPot = in.Read<uint16_t>();
    player.SetMaxHp(in.Read<int32_t>());
    player.SetMaxSp(in.Read<uint16_t>());
    // OrgSerial is no bonus; it is in the list because it follows as the next 32-bit number.
    for (int32_t* bonus : {&player.EAtkEx, &player.EDefEx, &player.EMAtkEx, &player.ESpdEx, &player.EMHpEx,
                           &player.EMSpEx, &player.OrgSerial})
        *bonus = in.Read<int32_t>();
    player.JoinOrganTime = in.Read<double>();
    // The list of ids is built anew, while entries of Skill that the packet doesn't name keep
    // their values.
    player.SkillIDList.clear();
    for (int skills = in.Read<uint16_t>(); skills > 0 && !in.AtEnd(); --skills) {
        const auto key = in.Read<uint16_t>();
        rdSkillInfo skill;
        skill.Lv = in.Read<uint8_t>();
        skill.Exp = in.Read<int32_t>();
        // The level and experience have been read by now, so skipping a bad key leaves the next
        // skill in step.
        if (key >= player.Skill.size()) {
            Log::Warning("CHumManage", "there is no skill with the key {}", key);
            continue;
        }
        player.Skill[key] = skill;
        const uint16_t id = DataMgrs::SkillData->FindIdByKey(key);
        // Skill is indexed by key, SkillIDList holds ids. A skill of level 0 is stored in the
        // former but not listed in the latter.
        if (skill.Lv && id) player.SkillIDList.push_back(id);
    }
    player.SpringHp = in.Read<uint16_t>();
    player.SpringSp = in.Read<uint16_t>();
    player.Degree = in.Read<uint8_t>();
    player.Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    player.PotentialEnergy = in.Read<uint8_t>();
    player.isSpringGround = false;  // until the server has it checked
}

void CHumManage::RevBookCaseData(PacketReader& in) {
    if (m_Player) ReadBlueprint(in, m_Player->BookCaseSpace);
}

void CHumManage::RevBookDeskData(PacketReader& in) {
    if (m_Player) ReadBlueprint(in, m_Player->BookDeskSpace);
}

void CHumManage::RevSerRoleStateMsg(PacketReader& in) { ReadAttr(in, m_Player); }

// --- Anybody, as the server tells of them

void CHumManage::RevSetAttr(PacketReader& in) {
    const auto player = FindPlayer(in.Read<int32_t>());
    ReadAttr(in, player);
}

void CHumManage::RevPlayersOnState(PacketReader& in) {
    if (const auto player = FindPlayer(in.Read<int32_t>()))
        player->OnState_Kind = static_cast<E_OnState>(in.Read<uint8_t>());
}

void CHumManage::RevBodyOffMaster(PacketReader& in) {
    // OwnSex() gives a reference to write through: in a changed body it is OldSex, and Sex stays 0
    // as that body needs it.
    if (const auto player = FindPlayer(in.Read<int32_t>()))
        gGameRuleFunc::GetSexAndHeadStyle(in.Read<uint8_t>(), player->OwnSex(), player->HeadStyle);
}

void CHumManage::RevTrafficOrgUse(PacketReader& in) {
    if (const auto player = FindPlayer(in.Read<int32_t>())) player->m_bUseTraOrg = in.Read<bool>();
}

void CHumManage::UpLvDate(PacketReader& in) {
    const auto player = FindPlayer(in.Read<int32_t>());
    const auto level = in.Read<uint8_t>();
    if (player && IsMe(player->ID()))  // of this the attributes tell, too, sooner or later
        player->SetAttr(E_AttrKind::Lv, level, 0);
    else if (player)
        player->SetLv(level);
}

void CHumManage::UpDateJob(PacketReader& in) {
    if (const auto player = FindPlayer(in.Read<int32_t>()))
        player->Job = static_cast<E_CareerType>(in.Read<uint8_t>());
}

// Each message brings one of the two colour codes, and SetColors wants both, so the other is
// passed back unchanged.
void CHumManage::RevColors(PacketReader& in) {
    constexpr uint8_t kHairAndSkin = 53;  // the other message is about clothes and eyes
    const auto player = FindPlayer(in.Read<int32_t>());
    if (!player) return;
    const int code = in.Read<int32_t>();
    if (in.Kind() == kHairAndSkin)
        player->SetColors(code, player->Patt2);
    else
        player->SetColors(player->Patt1, code);
    // OwnPallet() answers with OldPallet in a changed body and would otherwise go on giving the
    // former colours.
    if (player->BodyOffId) player->OldPallet = player->PlayerPallet;  // shows with the own body again
    player->DoRefreshBodyOff();
}
