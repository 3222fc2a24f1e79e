#include "client/chars/CHumManage.h"

#include <algorithm>

#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/Bits.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gString.h"
#include "client/base/types/gTrainTicket.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"
#include "client/login/LoginCreation.h"
#include "client/login/LoginRecords.h"

namespace {

std::string ReadName(PacketReader& in) { return GTransWordsFunc::GetString(in.ReadText(), true); }

void ReadColors(PacketReader& in, CPlayerInfo& player) {
    const int first = in.Read<int32_t>(), second = in.Read<int32_t>();
    player.SetColors(first, second);
}

// Each item tells by itself where it is worn. One more number follows that means nothing.
void ReadWorn(PacketReader& in, CPlayerInfo& player) {
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const auto item = in.Read<uint16_t>();
        player.Equip.at(DataMgrs::ItemData->GetFitType(item))->SetID(item);
    }
    in.Skip(2);
}

// Whom an NPC of the town looks like: a winner, for instance.
Ref<CPlayerInfo> ReadShown(PacketReader& in) {
    const auto player = Record::Make<CPlayerInfo>();
    player->SetID(in.Read<int32_t>());
    player->Sex = in.Read<uint8_t>();
    player->HeadStyle = in.Read<uint8_t>();
    ReadColors(in, *player);
    for (size_t slot = 1; slot < player->Equip.size(); ++slot)
        player->Equip[slot]->SetID(in.Read<uint16_t>());
    player->Name = ReadName(in);
    player->PlayerTitle = in.Read<uint8_t>();
    return player;
}

// Some scenes have the map of another one.
uint16_t MapOf(uint16_t scene) {
    if (scene >= 10011 && scene <= 10040) return static_cast<uint16_t>(10001 + (scene - 10011) / 10);
    return gGameRuleFunc::IsFurSysSceneNum(scene) ? 10000 : scene;
}

void ReadAttr(PacketReader& in, Ref<CBasePlayer> player) {
    constexpr uint8_t kNegative = 2;
    const auto kind = static_cast<E_AttrKind>(in.Read<uint8_t>());
    const bool negative = in.Read<uint8_t>() == kNegative;
    const auto value = in.Read<int32_t>(), parameter = in.Read<int32_t>();
    if (player) player->SetAttr(kind, negative ? -value : value, parameter);
}

}  // namespace

void CHumManage::RevPlayerIDAccount(PacketReader& in) {
    LoginCallCreatePlayer();
    m_Player->SetID(in.Read<int32_t>());
    m_Player->m_strAccount = GTransWordsFunc::GetString(in.ReadText());
    if (const auto server = Manager<ServerSettings>()) server->SetServerID(in.Read<uint16_t>());
    if (const auto creation = LoginCreation::Instance()) creation->SetPwFormAccount(m_Player->m_strAccount);
}

void CHumManage::LogInGame(PacketReader& in) {
    const int id = in.Read<int32_t>();
    if (!m_Player || gGameRuleFunc::RoleIdToAid(id) != gGameRuleFunc::RoleIdToAid(m_Player->ID())) return;
    m_Player->SetID(id);
    m_Player->Sex = in.Read<uint8_t>();
    m_Player->SetSceneNum(in.Read<uint16_t>());
    m_Player->DataSceneNum = MapOf(m_Player->SceneNum());
    m_Player->DestX = in.Read<uint16_t>();
    m_Player->DestY = in.Read<uint16_t>();
    m_Player->Face = in.Read<uint8_t>();
    m_Player->HeadStyle = in.Read<uint8_t>();
    m_Player->BodyStyle = in.Read<uint8_t>();
    ReadColors(in, *m_Player);
    ReadWorn(in, *m_Player);
    in.Skip(2);
    m_Player->Name = ReadName(in);
    in.ReadText();
    in.Skip(4);
    m_Player->VIPLevel = in.Read<uint8_t>();
    m_Player->ShowVIPLight = in.Read<uint8_t>();
    for (auto& shown : m_Player->showPlayerNpc) {
        Destroy(shown);
        shown = ReadShown(in);
    }

    Manager<GameRoot>()->StartChangePlayerGameScene();
    Manager<CSystemFlagManager>()->OnLoginLoadCampActiveStatus(id);
    Manager<LoginRecords>()->SaveManualLoginInfo();
}

void CHumManage::LoginCallCreatePlayer() {
    if (!m_Player) m_Player = Record::Make<Cplayer>();
}

Ref<CBasePlayer> CHumManage::FindPlayer(int iID) const {
    if (m_Player && m_Player->IsMe(iID)) return m_Player;
    const auto found = OtherPlayers.find(iID);
    if (found == OtherPlayers.end()) return nullptr;
    return found->second;
}

int CHumManage::NameFindID(std::string_view strName) const {
    const auto found = std::ranges::find(OtherPlayersNameList, strName,
                                         [](const auto& entry) { return std::string_view(entry.second); });
    return found == OtherPlayersNameList.end() ? 0 : found->first;
}

void CHumManage::DoReset() {
    Destroy(std::exchange(m_Player, nullptr));
    for (const auto& [id, player] : std::exchange(OtherPlayers, {})) Destroy(player);
    OtherPlayersID.clear();
}

void CHumManage::RevPose(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto player = FindPlayer(in.Read<int32_t>());
        const auto code = in.Read<uint8_t>();
        const E_Pose pose = CBaseRoleAction::GetPose(code);
        const int place = code - static_cast<int>(pose);
        const int direction = CBaseRoleAction::is2WayPose(pose) ? place * 4 + 2 : place;
        // Others tell of their direction as they walk.
        if (!player || !player->Role() || (player != m_Player && player->Role()->CurrPose() == pose))
            continue;
        player->Role()->SetDirection(direction);
        player->Role()->SetPose(pose);
    }
}

void CHumManage::RevBodyOff(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto player = FindPlayer(in.Read<int32_t>());
        const auto npc = in.Read<uint16_t>();
        if (player) player->ChangeBody(npc);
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
void CHumManage::AskGoToTrainScene() {
    constexpr int kQuestion = 1400356;
    const auto go = [] { Manager<CConnect>()->SedMessage(23, 111, PacketWriter().Write<uint8_t>(2)); };
    Form<CUI_WarningMsgForm>()->showMsg(Callback::Do(this, go), Callback::Do(this, [] {}),
                                        gString::STR(kQuestion));
}

bool CHumManage::DetectBitMission(int bit) const {
    if (!m_Player) return false;
    const auto place = g_Func::GetBitIdx(static_cast<uint16_t>(bit));
    return g_Func::GetBitVal(place.bit, m_Player->BitMission.at(place.byte));
}

// --- The own character, as the server tells of it

void CHumManage::RevPlayerInfo(PacketReader& in) {
    if (!m_Player) return;
    Cplayer& player = *m_Player;
    player.Element = in.Read<uint8_t>();
    player.Hp = in.Read<int32_t>();
    player.Sp = in.Read<uint16_t>();
    for (uint16_t* value : {&player.Stg, &player.Con, &player.Int, &player.Wis, &player.Agi})
        *value = in.Read<uint16_t>();
    player.SetLv(in.Read<uint8_t>());
    player.Exp = in.Read<int32_t>();
    player.SkillPot = in.Read<uint16_t>();
    player.AttrPot = in.Read<uint16_t>();
    player.SetMaxHp(in.Read<int32_t>());
    player.SetMaxSp(in.Read<uint16_t>());
    for (int32_t* bonus : {&player.EAtkEx, &player.EDefEx, &player.EMAtkEx, &player.ESpdEx, &player.EMHpEx,
                           &player.EMSpEx, &player.OrgSerial})
        *bonus = in.Read<int32_t>();
    player.JoinOrganTime = in.Read<double>();
    player.SkillIDList.clear();
    for (int skills = in.Read<uint16_t>(); skills > 0 && !in.AtEnd(); --skills) {
        const auto key = in.Read<uint16_t>();
        rdSkillInfo& skill = player.Skill.at(key);
        skill.Lv = in.Read<uint8_t>();
        skill.Exp = in.Read<int32_t>();
        const uint16_t id = DataMgrs::SkillData->FindIdByKey(key);
        if (skill.Lv && id) player.SkillIDList.push_back(id);
    }
    player.SpringHp = in.Read<uint16_t>();
    player.SpringSp = in.Read<uint16_t>();
    player.Degree = in.Read<uint8_t>();
    player.Job = static_cast<E_CareerType>(in.Read<uint8_t>());
    player.PotentialEnergy = in.Read<uint8_t>();
}

void CHumManage::RevSerRoleStateMsg(PacketReader& in) { ReadAttr(in, m_Player); }

void CHumManage::RevInitBitMission(PacketReader& in) {
    while (m_Player && !in.AtEnd()) {
        const auto place = in.Read<uint8_t>();
        m_Player->BitMission.at(place) = in.Read<uint8_t>();
    }
}

void CHumManage::SetBitMission(PacketReader& in) {
    if (!m_Player) return;
    const auto place = g_Func::GetBitIdx(in.Read<uint16_t>());
    g_Func::SetBitVal(place.bit, in.Read<bool>(), m_Player->BitMission.at(place.byte));
}

// --- Anybody, as the server tells of them

void CHumManage::RevSetAttr(PacketReader& in) {
    const auto player = FindPlayer(in.Read<int32_t>());
    ReadAttr(in, player);
}

void CHumManage::RevPlayersOnState(PacketReader& in) {
    if (const auto player = FindPlayer(in.Read<int32_t>()))
        player->OnState_Kind = static_cast<E_OnState>(in.Read<uint8_t>());
}

void CHumManage::UpLvDate(PacketReader& in) {
    if (const auto player = FindPlayer(in.Read<int32_t>())) player->SetLv(in.Read<uint8_t>());
}

void CHumManage::UpDateJob(PacketReader& in) {
    if (const auto player = FindPlayer(in.Read<int32_t>()))
        player->Job = static_cast<E_CareerType>(in.Read<uint8_t>());
}

void CHumManage::RevColors(PacketReader& in) {
    constexpr uint8_t kHairAndSkin = 53;  // the other message is about clothes and eyes
    const auto player = FindPlayer(in.Read<int32_t>());
    if (!player) return;
    const int code = in.Read<int32_t>();
    if (in.Kind() == kHairAndSkin)
        player->SetColors(code, player->Patt2);
    else
        player->SetColors(player->Patt1, code);
    if (player->BodyOffId) player->OldPallet = player->PlayerPallet;  // shows with the own body again
    player->DoRefreshBodyOff();
}
