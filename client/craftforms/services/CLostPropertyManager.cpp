/*
 * Takes in the server's list of lost equipment and tells the player what was got back. Each update
 * closes the form, replaces the whole list and then lets the form open again, so that ticks and
 * rows refer to the list now held.
 */
#include "client/craftforms/services/CLostPropertyManager.h"

#include <set>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/craftforms/services/CUI_LostPropertyForm.h"

void CLostPropertyManager::UpdateInfo(PacketReader& in) {
    // One record is 2 + 1 + 2 + 1 + 1 + 2 + 4 + 1 + 2 bytes, in the order read below.
    constexpr size_t kRecordBytes = 16;
    const auto form = Form<CUI_LostPropertyForm>();
    form->Disappear();  // its ticks mean the old list
    m_LostEquipInfoList.clear();
    std::set<int32_t> seen;
    for (int left = in.Read<uint16_t>(); left > 0 && in.Left() >= kRecordBytes; --left) {
        rLostEquipInfo piece;
        piece.wEquipID = in.Read<uint16_t>();
        piece.state.Damage = in.Read<uint8_t>();
        piece.state.MagicSparId = in.Read<uint16_t>();
        piece.state.BeatLv = in.Read<uint8_t>();
        piece.state.Differ = in.Read<uint8_t>();
        piece.state.Modeling = in.Read<uint16_t>();
        piece.iServerAryIdx = in.Read<int32_t>();
        piece.state.SaddleBeatLv = in.Read<uint8_t>();
        piece.state.EnhanceLv = in.Read<uint16_t>();
        // Unknown items, numbers that aren't positive and repeated numbers are left out; ticks are
        // kept by number, so two pieces must not share one.
        if (DataMgrs::ItemData->Exists(piece.wEquipID) && piece.iServerAryIdx > 0 &&
            seen.insert(piece.iServerAryIdx).second)
            m_LostEquipInfoList.push_back(piece);
    }
    form->OpenInEvent();
}

void CLostPropertyManager::ShowBuyMsg(PacketReader& in) {
    constexpr int kGetBack = 1300141, kItCost = 73017;
    Tell(gString::STR(kGetBack) + "[FF0000]" + DataMgrs::ItemData->GetName(in.Read<uint16_t>()) + "[-]" +
         gString::STR(kItCost) + "0");
}
