#include "client/actions/CFNpcManager.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"

namespace {

CFollowNpc& AddFollowNpcFIdx(Cplayer& player, uint8_t slot, uint16_t npc) {
    Ref<CFollowNpc>& pet = player.aryFollowNpc.at(slot);
    if (!pet) {
        pet = Record::Make<CFollowNpc>();
        pet->DoFNpcInit(slot, &player, ++player.FollowNpcNum);
    }
    pet->LoadFromNpcID(npc);
    pet->Element = DataMgrs::NpcData->GetElement(npc);
    return *pet;
}

void ReadEquip(PacketReader& in, TEquip& item) {
    item.SetID(in.Read<uint16_t>());
    item.Damage = in.Read<uint8_t>();
    item.Element = in.Read<uint8_t>();
    item.ElementValue = in.Read<uint8_t>();
    item.MagicSparId = in.Read<uint16_t>();
    item.AvailTime = in.Read<double>();
    item.BeatLv = in.Read<uint8_t>();
    item.Differ = in.Read<uint8_t>();
    item.Modeling = in.Read<uint16_t>();
    item.SaddleBeatLv = in.Read<uint8_t>();
    item.EnhanceLv = in.Read<uint16_t>();
}

}  // namespace

void CFNpcManager::RevInitFNpc(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    while (player && !in.AtEnd()) {
        const auto slot = in.Read<uint8_t>();
        CFollowNpc& pet = AddFollowNpcFIdx(*player, slot, in.Read<uint16_t>());
        pet.Exp = in.Read<int32_t>();
        pet.Lv = in.Read<uint8_t>();
        pet.HP = in.Read<int32_t>();
        pet.SP = in.Read<uint16_t>();
        for (uint16_t* value : {&pet.Int, &pet.Stg, &pet.Con, &pet.Agi, &pet.Wis})
            *value = in.Read<uint16_t>();
        for (uint8_t* value : {&pet.Die, &pet.Faith, &pet.CanGrow}) *value = in.Read<uint8_t>();
        pet.SkillPot = in.Read<uint16_t>();
        pet.Name = GTransWordsFunc::GetString(in.ReadText(), true);
        for (int i = 1; i <= 3; ++i) {
            pet.Skills[i].Lv = in.Read<uint8_t>();
            pet.Skills[i].Exp = in.Read<int32_t>();
        }
        for (int i = 1; i <= 6; ++i) ReadEquip(in, *pet.Equips[i]);
        for (uint8_t* value : {&pet.SublimeCount, &pet.SportExp, &pet.Degree, &pet.PotentialEnergy})
            *value = in.Read<uint8_t>();
        pet.m_wModelingID = in.Read<uint16_t>();

        const int level = gGameRuleFunc::CalcTrueLv(pet.Lv, pet.Degree);
        pet.m_iMaxHP = gGameRuleFunc::CalcMaxHp(level, pet.Con, pet.EMHpEx, 0, 0);
        pet.m_iMaxSP = gGameRuleFunc::CalcMaxSp(level, pet.Wis, pet.EMSpEx, 0, 0);
    }
}

void CFNpcManager::RevSetGoFightFNpc(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const int npc = in.Read<int32_t>();
    const auto pet = std::ranges::find_if(
        player->aryFollowNpc, [&](const auto& one) { return one && one->Used && one->ID == npc; });
    player->m_cGoFightNpc = npc > 0 && pet != player->aryFollowNpc.end() ? *pet : nullptr;
}

void CFNpcManager::DisGoFightNpc() {
    if (const auto player = QZ::InGamePlayer()) player->m_cGoFightNpc = nullptr;
}

void CFNpcManager::RevCancelGoFightNpc(PacketReader& in) {
    if (const auto player = Manager<CHumManage>()->FindPlayer(in.Read<int32_t>()))
        player->m_cGoFightNpc = nullptr;
}
