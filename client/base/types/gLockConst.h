#pragma once
// A slot of the bag can be held by a form that is at work with its item. No other form takes it then.
#include <cstdint>

namespace gLockConst {

// Who holds it.
enum SelectedKind : uint8_t {
    SelectedKind_None,
    SelectedKind_Compound,
    SelectedKind_Trade,
    SelectedKind_SaleToNpc,
    SelectedKind_ItemStall,
    SelectedKind_Bank,
    SelectedKind_Express,
    SelectedKind_FixTraffic,
    SelectedKind_BeatItem,
    SelectedKind_LockFish,
    SelectedKind_AutoPlay,
    SelectedKind_LockRepair,
    SelectedKind_LockBone,
    SelectedKind_LockPlier,
    SelectedKind_Palette,
    SelectedKind_Sewing,
    SelectedKind_MagicMap,
    SelectedKind_TimeCloak,
    SelectedKind_PackingBox,
    SelectedKind_Gas,
    SelectedKind_SmallGas,
    SelectedKind_MagicBox,
    SelectedKind_Cachet,
    SelectedKind_LoveFlower,
    SelectedKind_Reinforce,
    SelectedKind_MemCard,
    SelectedKind_Capsule,
    SelectedKind_Enhance,
    SelectedKind_BlessBalloon,
    SelectedKind_ExpBox,
    SelectedKind_PicnicBoxForm,
    SelectedKind_Storage,
    SelectedKind_PortableWarehouse,
    SelectedKind_BookCase,
    SelectedKind_BookDesk,
    SelectedKind_PledgeBox = SelectedKind_BookDesk,
    SelectedKind_Carcase,
    SelectedKind_TranPetForm,
    SelectedKind_ShelfSellItem,
    SelectedKind_Inherit,
    SelectedKind_ChangeRole,
    SelectedKind_Sent,  // the server was asked for the last piece
};

// Why the server would refuse it.
enum LockKind : uint8_t {
    Lock_None,
    Lock_MagnetUse,
    Lock_Express,
    Lock_FixTraffic,
    Lock_BeatItem,
    Lock_MemCardUse,
    Lock_Trading,
};

}  // namespace gLockConst
