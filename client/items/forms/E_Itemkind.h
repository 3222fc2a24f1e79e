#pragma once

// Where the item of a cell lives. Cells of the first group find it in the player's record by themselves; the
// others are told what to show.
enum class E_Itemkind {
    None,
    Body,  // the bag
    TradeOwnItem,
    TradeOtherItem,
    GarageSpace,
    BookCaseSaveItem,
    BookDeskSaveItem,
    PledgeItem,
    Bank,
    PicnicBoxItem,
    ExpBoxItem,
    StoreBox,
    MedicalBox,
    PotionBox,
    Express,

    Equip,  // worn
    HotKey,
    Vender,
    BigCupboardSaveItem,
    SmallCupboardSaveItem,
    CarCaseSaveItem,
    RetainFurniture,
    ShelfItem,
};
