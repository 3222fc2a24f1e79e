#include "client/pvp/dungeon/CDuplicationManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/chars/Cplayer.h"

using gString::STR;

static constexpr int kFirst = 61501, kCopies = 10;  // scenes of dungeons

uint16_t CDuplicationManager::GetDmSceneToEveNo(int scene) const {
    const auto& dungeons = DataMgrs::SceneData->DungeonTemplates();
    const auto index = static_cast<size_t>((scene - kFirst) / kCopies);
    return scene >= kFirst && index < dungeons.size() ? dungeons[index] : 0;
}

bool CDuplicationManager::InDmSysScene(int scene) const {
    const auto count = static_cast<int>(DataMgrs::SceneData->DungeonTemplates().size());
    return scene >= kFirst && scene <= kFirst + kCopies * count;
}

void CDuplicationManager::RevDupKillNum(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto tell = [&](uint16_t npc) {
        if (npc == 0 || !InDmSysScene(player->SceneNum())) return;
        const std::string killer = GTransWordsFunc::GetString(in.ReadRest());
        Manager<CFlyMsgManager>()->AddMsg(STR(1200693) + DataMgrs::NpcData->GetName(npc) + STR(1200694) +
                                          killer + STR(1200695));
    };
    switch (in.Read<uint8_t>()) {
        case 1: {
            KillTarget& target = m_DupDetail.KillNum.at(in.Read<uint8_t>());
            const auto done = in.Read<uint8_t>();
            if (target.need == 1 && target.done < 1 && done >= 1) tell(target.npc);
            target.done = done;
            break;
        }
        case 2: {
            const bool defeated = in.Read<uint8_t>() == 1;
            if (defeated && !m_DupDetail.isLastDefeated) tell(m_DupDetail.lastEnemy);
            m_DupDetail.isLastDefeated = defeated;
            break;
        }
        case 3: {
            KillTarget& target = m_DupDetail.KillNum.at(in.Read<uint8_t>());
            target.need = in.Read<uint8_t>();
            target.npc = in.Read<uint16_t>();
            break;
        }
        case 4:
            m_DupDetail.lastEnemy = in.Read<uint16_t>();
    }
}
