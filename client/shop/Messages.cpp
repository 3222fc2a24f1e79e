#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/MessageTable.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/shop/CShoppingManager.h"

MessageRows ShopMessages() {
    return {
        {27, {1, 1}, Say(30037)},
        {27, {1, 2}, Say(30038)},
        {27, {1, 3}, Say(30039)},
        {27, {1, 4}, Say(30040)},
        {27, {2, 1}, Say(30041)},
        {27, {2, 2}, Say(30042)},
        {27, {2, 3}, Say(30043)},
        {27, {2, 4}, Say(30044)},
        {27, {2, 5}, Say(1400903)},
        {27,
         {7, 1},
         [](PacketReader& in) { Tell(1500101, DataMgrs::ItemData->GetName(in.Read<uint16_t>())); }},
        {27, {7, 2}, Say(30038)},
        {27, {7, 3}, Say(30039)},
        {27, {7, 4}, Say(1500102)},
        {27, {7, 5}, Say(1500103)},

        {35, 4, To(&CShoppingManager::RevSavePoint)},

        {75, 14, Say(1700020)},
        {75, 17, To(&CShoppingManager::RevPurpleDiamond)},
    };
}
