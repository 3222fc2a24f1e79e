/*
 * Reads the server's messages about pets and applies them to the players who own them: which pets
 * they have, which one fights and which one is ridden. The readers take the fields strictly in the
 * order of the message, so a field that is added, dropped or resized shifts all that follow. The
 * order to send a pet to fight may come before the pet itself; it then waits in m_early and is
 * tried again when the own player's pets arrive. A pet that joins at the first level is also
 * reported to a web address from the configuration.
 */
#include "client/actions/CFNpcManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CINNManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/TMD5.h"
#include "client/base/types/WebForm.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/house/CUtensilManage.h"
#include "client/items/TEquip.h"
#include "engine/resource/Config.h"

using gString::STR;

namespace {

constexpr int kHasJoined = 40040, kFell = 30169, kRanAway = 1300201;

// Places count from 1; 0 is refused.
bool IsPlace(int place) { return place >= 1 && place <= gGameSysConst::C_MaxFollowNpc; }
E_FollowNpcType ReadType(PacketReader& in) { return static_cast<E_FollowNpcType>(in.Read<uint8_t>()); }

void ReadSkills(PacketReader& in, CFollowNpc& pet) {
    // The message starts with skill 1 and has nothing for index 0. Each skill takes 5 bytes, so
    // the 15 that HoldsPets reckons with stand for three skills.
    for (size_t i = 1; i < pet.Skills.size(); ++i) {
        pet.Skills[i].Lv = in.Read<uint8_t>();
        pet.Skills[i].Exp = in.Read<int32_t>();
    }
}

// Older servers send the enhancement of an item in one byte, and no look at the end of a pet.
enum class Layout { Current, Older };

// Whether the rest of a message is whole pets of this layout, each in a place that exists.
bool HoldsPets(PacketReader in, Layout layout) {
    // The reader is a copy, so this trial leaves the caller's place in the message alone. The
    // sizes must match ReadPet: 28 bytes lie between the place and the name's length, an item has
    // 22 or 21 bytes, and the last fields 6 or 4. With a name of 4 bytes a pet takes 187 bytes now
    // and 179 from an older server; read as Current, the 179 would need 157 after the name's
    // length where 149 are left, and are refused.
    constexpr size_t kBeforeName = 28, kSkills = 15;
    const size_t afterName = kSkills + (layout == Layout::Current ? 6 * 22 + 6 : 6 * 21 + 4);
    while (!in.AtEnd()) {
        if (!IsPlace(in.Read<uint8_t>())) return false;
        in.Skip(kBeforeName);
        const size_t rest = in.Read<uint8_t>() + afterName;
        if (in.Left() < rest) return false;
        in.Skip(rest);
    }
    return true;
}

void ReadEquip(PacketReader& in, Layout layout, TEquip& item) {
    item.SetID(in.Read<uint16_t>());
    // The order of this list is the order in the message.
    for (uint8_t* value : {&item.Damage, &item.Element, &item.ElementValue}) *value = in.Read<uint8_t>();
    item.MagicSparId = in.Read<uint16_t>();
    item.AvailTime = in.Read<double>();
    item.BeatLv = in.Read<uint8_t>();
    item.Differ = in.Read<uint8_t>();
    item.Modeling = in.Read<uint16_t>();
    item.SaddleBeatLv = in.Read<uint8_t>();
    // The one field of an item whose width depends on the layout; the 20 bytes before it are the
    // same in both.
    item.EnhanceLv = layout == Layout::Current ? in.Read<uint16_t>() : in.Read<uint8_t>();
}

void ReadPet(PacketReader& in, Layout layout, Cplayer& player) {
    // Read in a statement of its own, because C++ doesn't fix the order in which the arguments of
    // a call are evaluated. HoldsPets has already checked that the place exists.
    const auto place = in.Read<uint8_t>();
    CFollowNpc& pet = *player.AddFollowNpcFIdx(place, in.Read<uint16_t>());
    pet.Exp = in.Read<int32_t>();
    pet.Lv = in.Read<uint8_t>();
    pet.HP = in.Read<int32_t>();
    pet.SP = in.Read<uint16_t>();
    // The attributes come in another order here than in ReadNewPet, so the two lists can't be
    // shared.
    for (uint16_t* value : {&pet.Int, &pet.Stg, &pet.Con, &pet.Agi, &pet.Wis}) *value = in.Read<uint16_t>();
    pet.Die = in.Read<uint8_t>();
    pet.Faith = in.Read<uint8_t>();
    pet.CanGrow = ReadType(in);
    pet.SkillPot = in.Read<uint16_t>();
    pet.SetName(ReadName(in));
    ReadSkills(in, pet);
    for (int slot = 1; slot <= 6; ++slot) {
        ReadEquip(in, layout, *pet.Equips[slot]);
        pet.AddEquipSkill(slot);
    }
    for (uint8_t* value : {&pet.SublimeCount, &pet.SportExp, &pet.Degree, &pet.PotentialEnergy})
        *value = in.Read<uint8_t>();
    if (layout == Layout::Current) pet.m_wModelingID = in.Read<uint16_t>();
    // Comes last, when level, attributes, skills and equipment are all in place.
    pet.SetFNpcCalParam();
}

void ReadNewPet(PacketReader& in, CFollowNpc& pet) {
    for (uint16_t* value : {&pet.Stg, &pet.Con, &pet.Int, &pet.Wis, &pet.Agi}) *value = in.Read<uint16_t>();
    pet.Lv = in.Read<uint8_t>();
    pet.Exp = in.Read<int32_t>();
    ReadSkills(in, pet);
    pet.Faith = in.Read<uint8_t>();
    const auto item = in.Read<uint16_t>();
    for (uint8_t* value : {&pet.SportExp, &pet.Degree, &pet.PotentialEnergy}) *value = in.Read<uint8_t>();
    pet.m_wModelingID = in.Read<uint16_t>();
    pet.FitEquip_FNpc(item, {});
    pet.SetFNpcCalParam();
    // The message has no HP or SP, so a new pet starts with its maxima. They are taken only after
    // the item is fitted and SetFNpcCalParam has run.
    pet.HP = pet.m_iMaxHP;
    pet.SP = pet.m_iMaxSP;
}

}  // namespace

Ref<CFollowNpc> CFNpcManager::GetPlayerFNpc(int iNpcID) {
    const auto player = QZ::InGamePlayer();
    return player ? player->FindIDFNpc(static_cast<uint16_t>(iNpcID)) : nullptr;
}

void CFNpcManager::SendWebFNpcData(int NPCID, Report Statue) {
    constexpr int kLastFirstCharacter = 4'500'000;
    const auto player = QZ::InGamePlayer();
    const std::string host = Config::Text("pets.address"), salt = Config::Text("pets.salt");
    // Without a player, an address or a salt nothing is sent.
    if (!player || host.empty() || salt.empty()) return;
    const std::string server = std::to_string(Manager<ServerSettings>()->DatabaseID()),
                      pet = std::to_string(NPCID), mark = std::to_string(Statue);
    // RoleID is "1" up to and including 4500000 and "2" from 4500001 on. The sign is made from
    // account, server, pet and mark in this order with the salt at the end; RoleID isn't part of
    // it.
    g_Func::PostHttpWithParam(host + "/zek/Pet.aspx",
                              {{"GameName", player->m_strAccount},
                               {"ServerID", server},
                               {"RoleID", player->ID() > kLastFirstCharacter ? "2" : "1"},
                               {"PID", pet},
                               {"PMark", mark},
                               {"Sign", TMD5::ToMD5(player->m_strAccount + server + pet + mark + salt)}});
}

// --- The own player's

void CFNpcManager::RevInitFNpc(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    // The current layout is tried first, so an empty list counts as current and simply adds no
    // pets.
    const Layout layout = HoldsPets(in, Layout::Current) ? Layout::Current : Layout::Older;
    // The whole message is checked before the first pet is read, so a damaged one leaves the
    // player's pets as they were.
    if (!HoldsPets(in, layout)) return Log::Error("CFNpcManager", "the list of pets is damaged");
    while (!in.AtEnd()) ReadPet(in, layout, *player);
    // Only now can a pet that was ordered to fight too early be found.
    SendOutEarlyOne(*player);
    player->SetFNpcUnVisible();
    Manager<CMissionGuideManager>()->OnCompleteRecvOne(E_PlayerInfoGot::FollowNpc);
}

void CFNpcManager::RevSetFNpcAttr(PacketReader& in) {
    constexpr uint8_t kPet = 4, kNegative = 2;
    const auto player = QZ::InGamePlayer();
    // Messages for other kinds of owner are dropped here, with the rest unread.
    if (in.Read<uint8_t>() != kPet) return;
    const auto pet = player->GetFollowNpc(in.Read<uint16_t>());
    const auto kind = static_cast<E_AttrKind>(in.Read<uint8_t>());
    const int64_t sign = in.Read<uint8_t>() == kNegative ? -1 : 1;
    // The sign comes in a byte of its own. The product is 64 bits wide, so that even the smallest
    // 32-bit number can be negated before it is limited to an int.
    const int value = Limit<int>(sign * in.Read<int32_t>());
    if (pet) pet->SetAttr(kind, value, in.Read<int32_t>());
}

void CFNpcManager::RevSetGoFightFNpc(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const int npc = in.Read<int32_t>();
    // Noted in either case: an order with 0 calls the fighter back and also replaces one that was
    // still waiting.
    m_early = {player->ID(), npc};
    npc == 0 ? player->SetGoFightNpc(0) : SendOutEarlyOne(*player);
}

void CFNpcManager::SendOutEarlyOne(Cplayer& player) {
    // The player's ID is compared as well, so an order meant for one character isn't carried out
    // for another who enters later. Taking it out of m_early makes sure that it is carried out
    // once.
    if (m_early.player == player.ID() && player.FindIDFNpc(m_early.npc))
        player.SetGoFightNpc(std::exchange(m_early, {}).npc);
}

void CFNpcManager::DisGoFightNpc() {
    // Otherwise the next pet to arrive could still set off the old order.
    m_early = {};
    if (const auto player = QZ::InGamePlayer()) player->DisGoFightNpc();
}

void CFNpcManager::RevChangePetModelingResult(PacketReader& in) {
    if (const auto pet = GetPlayerFNpc(in.Read<uint16_t>())) pet->m_wModelingID = in.Read<uint16_t>();
}

// --- Anybody's

void CFNpcManager::RevAddFollowNpc(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto pet = player ? player->AddFollowNpc(in.Read<int32_t>()) : nullptr;
    if (!pet || !pet->Used) return;
    pet->CanGrow = ReadType(in);
    // For other players the message is used only up to the type; what follows describes the own
    // player's pet in full.
    if (!IsMe(player)) return;
    ReadNewPet(in, *pet);
    const auto& inn = Manager<CINNManager>()->INNFNpcList();
    const auto kept = std::ranges::find(inn, pet->ID, &CINNFNpc::ID);
    // Picks the name for the announcement alone; the pet's own Name isn't changed. A name kept at
    // the inn goes before the pet's, and one kept with the furniture goes before both.
    GivenName name = kept == inn.end() ? pet->Name : kept->Name;
    for (const rSaveInFurFNpcBuf& lodger : Manager<CUtensilManage>()->SIFFNpcAry)
        if (lodger.saveFNpcData.ID == pet->ID) name = lodger.saveFNpcData.Name;
    Tell(name.Shown() + STR(kHasJoined));
    if (pet->Lv == 1) SendWebFNpcData(pet->ID, Joined);
    SendOutEarlyOne(*QZ::InGamePlayer());
}

void CFNpcManager::RevDelFollowNpc(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto pet = player ? player->GetFollowNpc(in.Read<uint8_t>()) : nullptr;
    if (!pet) return;
    // Name and kind are copied out first, since they are needed after the pet has been deleted.
    const GivenName name = pet->Name;
    const bool grows = DataMgrs::NpcData->GetGrowKey(pet->ID) != 0;
    player->DelFollowNpcFIdx(pet->m_byIndex);
    if (IsMe(player) && QZ::IsFighting() && !name.empty()) Tell(name.Shown() + STR(grows ? kFell : kRanAway));
}

void CFNpcManager::RevChangeName(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto pet = player ? player->GetFollowNpc(in.Read<uint8_t>()) : nullptr;
    // Here the name has no length before it but fills the rest of the message. If nothing is left,
    // the old name stays.
    if (pet && !in.AtEnd()) pet->SetName(ReadName(in, in.Left()));
}

void CFNpcManager::RevCancelGoFightNpc(PacketReader& in) {
    const auto player = ReadPlayer(in);
    if (!player) return;
    player->SetGoFightNpc(0);
    // Another player's fighting pet is kept in place 1, where RevLoginInitGoFightFNpc puts it, and
    // goes when it stops fighting. The own player keeps the pet.
    if (!IsMe(player)) player->DelFollowNpcFIdx(1);
}

void CFNpcManager::RevRidePet(PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    const auto player = ReadPlayer(in);
    const int npc = in.Read<int32_t>();
    if (player) player->MountHorse(npc, place, in.Read<uint16_t>());
}

void CFNpcManager::RevNotRidePet(PacketReader& in) {
    if (const auto player = ReadPlayer(in)) player->DisMountHorse();
}

// --- Of those who are there when one comes

void CFNpcManager::RevLoginInitGoFightFNpc(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto player = ReadPlayer(in);
        const int npc = in.Read<int32_t>();
        const bool ridden = in.Read<bool>();
        const auto type = ReadType(in);
        const GivenName name = ReadName(in);
        const auto item = in.Read<uint16_t>();
        const auto look = in.Read<uint16_t>();
        // Skipped only after the whole entry has been read, so that the next one starts at the
        // right byte.
        if (!player || DataMgrs::NpcData->FindOne(npc).ID == 0) continue;

        // The fighter has to be in place 1. If it is there already, it is kept with what is known
        // of it; otherwise whoever holds the place makes room.
        if (player->GetFNPCIdx(npc) != 1) {
            player->DelFollowNpcFIdx(1);
            player->AddFollowNpcFIdx(1, npc);
        }
        CFollowNpc& pet = *player->GetFollowNpc(1);
        pet.SetLook(npc, look);
        if (ridden) player->MountHorse(npc, 1, look);
        pet.CanGrow = type;
        // An empty name leaves the one that the pet has.
        if (!name.empty()) pet.SetName(name);
        player->SetGoFightNpc(npc);
        pet.FitEquip_FNpc(item, {});
    }
}

void CFNpcManager::RevIntoSceneFNpc(PacketReader& in) {
    constexpr int kMost = 5;
    const auto player = ReadPlayer(in);
    // The player is read once, for all entries. If he isn't known, none of them is read.
    for (int count = 0; player && count < kMost && !in.AtEnd(); ++count) {
        const auto place = in.Read<uint8_t>();
        const int npc = in.Read<int32_t>();
        const bool ridden = in.Read<bool>();
        const auto type = ReadType(in);
        const GivenName name = ReadName(in);
        const auto pet = DataMgrs::NpcData->FindOne(npc).ID ? player->AddFollowNpcFIdx(place, npc) : nullptr;
        if (!pet) continue;
        pet->CanGrow = type;
        if (!name.empty()) pet->SetName(name);
        // This message carries no look, so 0 is passed for it.
        if (ridden) player->MountHorse(npc, place, 0);
    }
}

void CFNpcManager::RevRidePetToMe(PacketReader& in) {
    // One byte for the place, two each for pet and look, which leaves four for the player. A
    // remainder shorter than an entry is ignored.
    constexpr size_t kEntry = 9;
    while (in.Left() >= kEntry) {
        const auto place = in.Read<uint8_t>();
        const auto player = ReadPlayer(in);
        const auto npc = in.Read<uint16_t>();
        const auto look = in.Read<uint16_t>();
        if (!player || !IsPlace(place)) continue;
        player->MountHorse(npc, place, look);
        if (player->War_Style() != E_WarType::War_None) player->RememberRide();
    }
}
