#pragma once
// The item table, and the questions that the game asks about an item. An item that the table lacks is a
// record of zeros: it has no name, no kind and no ability.
//
// Some items have a role that their records don't tell; they are known by their numbers.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneItemData.h"

struct TPoint;

enum class E_AbilityKind : uint8_t { None, ATK, DEF, MATK, MDEF, SPD, Random };

class CItemDataManager final : public CDataBehaviour_Bytes<COneItemData> {
public:
    const COneItemData& GetOneItem(int id) const { return DataMap[id]; }
    bool Exists(int id) const { return DataMap.Has(id); }

    int GetBmpIndex(int id) const {
        return Exists(id) ? GetOneItem(id).BoySGID : 1000;
    }  // 1000 is an empty picture
    uint16_t GetItemSmallPic(int id) const { return GetOneItem(id).BoySGID; }
    uint16_t GetBoyGID(int id) const { return GetOneItem(id).BoyGID; }
    uint16_t GetLeftPicID(int id) const { return GetOneItem(id).PicLeftId; }
    std::string GetName(int id) const { return GetOneItem(id).Name; }
    std::string GetDesc(int id) const { return GetOneItem(id).Desc; }
    int GetPrice(int id) const { return GetOneItem(id).Price; }
    uint8_t GetLevel(int id) const { return GetOneItem(id).Level; }
    uint8_t GetFitType(int id) const { return GetOneItem(id).FitType; }
    uint8_t GetKind(int id) const { return GetOneItem(id).Kind; }
    uint8_t GetSpec(int id) const { return GetOneItem(id).SpecialAbility; }
    uint16_t GetPresentID(int id) const { return GetOneItem(id).PresentID; }
    uint16_t GetUseCount(int id) const { return GetOneItem(id).UseCount; }
    int GetPurplePoint(int id) const { return GetOneItem(id).PurplePoint; }
    uint16_t GetRestrict(int id) const { return GetOneItem(id).Restrict; }
    uint8_t GetNeedLv(int id) const { return GetOneItem(id).NeedLV; }
    uint16_t GetFurPutKind(int id) const { return GetOneItem(id).FurPutKind; }
    TPoint GetItemSize(int id) const;  // cells: x down, y across

    // The picture and the colours, 36 digits, of an item
    // that a body of kind 1 to 4 wears. 0 and nothing for others.
    uint16_t GetEquipPic(uint8_t sex, int id) const;
    std::string GetEquipColorTable(int id, uint8_t sex) const;
    // The same on a pet, which may have been given the look of another.
    uint16_t GetFNpcEquipPic(uint16_t npc, uint16_t modeling, int id) const;
    std::string GetFNpcEquipColor(int id, uint16_t npc, uint16_t modeling) const;

    // By kind.
    bool IsUpStatsItem(int id) const { return GetKind(id) == 20; }
    bool IsPledgeItem(int id) const { return GetKind(id) == 21; }
    bool IsBattleItem(int id) const { return GetKind(id) == 24; }
    bool IsCellPhoneBag(int id) const { return GetKind(id) == 26; }
    bool IsCamp(int id) const { return GetKind(id) == 27; }
    bool IsComponent(int id) const { return GetKind(id) == 28; }
    bool IsUtensilId(int id) const { return GetKind(id) == 29; }
    bool IsFurniture(int id) const { return GetKind(id) == 30; }
    bool IsHomeKind(int id) const { return IsUtensilId(id) || IsFurniture(id); }
    bool IsTrafficTool(int id) const { return GetKind(id) == 39; }
    bool IsGECItem(int id) const { return GetKind(id) == 40; }
    bool IsLuckyBag(int id) const { return GetKind(id) == 41; }
    bool IsMagicSpar(int id) const { return GetKind(id) == 52 || GetKind(id) == 54; }
    bool IsOrgDefItem(int id) const { return GetKind(id) == 53; }
    bool IsQZGoldItem(int id) const { return GetKind(id) == 55; }
    bool IsQZMoneyPointItem(int id) const { return GetKind(id) == 56; }
    bool IsPurplePointItem(int id) const { return GetKind(id) == 57; }
    bool IsTrafficOrgTool(int id) const { return GetKind(id) == 58; }  // a vehicle with a crew

    // By special ability.
    bool IsMissionBook(int id) const { return GetSpec(id) == 100; }
    bool IsCellBook(int id) const { return GetSpec(id) == 101; }
    bool IsDesign_Drawings(int id) const { return GetSpec(id) == 103; }
    bool IsBluePrint(int id) const { return GetSpec(id) == 103; }
    bool IsCampItem(int id) const { return GetSpec(id) == 104; }
    bool IsAutoTool(int id) const { return GetSpec(id) == 105; }
    bool IsVacuumCleaner(int id) const { return GetSpec(id) == 117; }
    bool IsRepairTool(int id) const { return GetSpec(id) == 130; }
    bool IsHalfStorePriceItem(int id) const { return GetSpec(id) == 135; }
    bool IsCareerCape(int id) const { return GetSpec(id) == 142; }
    bool IsEquipBag(int id) const { return GetSpec(id) == 149; }
    bool IsFillBottle(int id) const { return GetSpec(id) == 151; }
    bool IsSaddleUpgradeBall(int id) const { return GetSpec(id) == 153; }
    bool IsWoodManExpDouble(int id) const { return GetSpec(id) == 154; }
    bool IsFriendbroochEnhanceBall(int id) const { return GetSpec(id) == 156; }
    bool IsConcentricBrooch(int id) const { return GetSpec(id) == 158; }
    bool IsBeatEnhaceCriWe(int id) const { return GetSpec(id) == 161; }
    bool IsSpecialCape(int id) const {
        return GetSpec(id) == 162 || GetSpec(id) == 163 || GetSpec(id) == 197;
    }
    bool IsDarkBrooch(int id) const { return GetSpec(id) == 178; }
    bool IsDespairBrooch(int id) const { return GetSpec(id) == 179; }
    bool IsDespairBroochEnhanceBall(int id) const { return GetSpec(id) == 180; }
    // The tool's grade, 0 for other items.
    uint8_t IsFishingTool(int id) const { return GetSpec(id) == 107 ? GetLevel(id) : 0; }
    uint8_t isBathTool(int id) const { return GetSpec(id) == 112 ? GetLevel(id) : 0; }
    uint8_t IsMixScroll(int id) const { return GetSpec(id) == 141 ? GetLevel(id) : 0; }
    uint8_t IsButiTool(int id) const;     // dyes: 1 hair, 2 skin, 3 eyes, 4 clothes
    uint8_t IsMagicBottle(int id) const;  // 1 and 2 refill life and spirit, 3 and 4 store them

    // By other fields.
    bool IsEquipItemId(int id) const { return GetFitType(id) >= 1 && GetFitType(id) <= 6; }
    uint8_t IsEggItem(int id) const;  // 1 a wild egg, 2 one with something in it, 255 any other
    uint8_t isEggItem(int id) const { return IsEggItem(id); }
    uint16_t IsTimeItem(int id) const;  // the hours that it lasts
    bool IsBigSizeItem(int id) const { return GetOneItem(id).Evolution != 0; }
    bool IsOpenUsed(int id) const { return GetOneItem(id).OpenUsed == 0; }
    uint16_t IsPresentItem(int id) const;             // what is in it
    bool IsAttrAddItem(int id, int attribute) const;  // whether taking it raises that E_AttrKind

    // By number alone.
    static bool IsVictor(int id) { return id == 34165; }
    static bool IsEmotionItem(int id) { return id == 34378; }
    static bool IsEmergency(int id) { return id == 34164; }
    static bool IsFurSandGlass(int id) { return id == 39074 || id == 39097; }
    static bool IsItemBag(int id) { return id == 34106; }
    static bool IsPliers(int id) { return id == 34152; }
    static bool IsPincer(int id) { return id == 34155; }
    static bool IsBone(int id) { return id == 34017; }
    static bool IsMagicMap(int id) { return id == 34163; }
    static bool IsTimeCloak(int id) { return id == 34168; }
    static bool IsStopExp(int id) { return id == 34180; }
    static bool IsGPS(int id) { return id == 34006 || id == 34195 || id == 34373; }
    static bool IsSpringItem(int id) { return id == 34117; }
    static bool IsPalette(int id) { return id == 34022; }
    static bool IsAlderfly(int id) { return id == 34169 || id == 34332; }
    static bool IsCanChangeCareer(int id) { return id == 34018; }
    static bool IsWizardly(int id) { return id == 34166; }
    static bool IsAutoGatherItem(int id) { return id == 34451; }
    static bool IsPortableWarehouse(int id) { return id == 34452; }
    static bool IsAbilityUpgradeItem(int id) { return id >= 34445 && id <= 34450; }
    static bool IsExpPotionItem(int id);
    static bool IsPotionItem(int id);
    static bool IsTrafficExchangeItem(int id);
    static bool IsMarryThing(int id);
    static bool IsSkate(int id) { return id == 25604; }
    static bool IsNpcElinWeapon(int id) { return id == 20044 || id == 20045 || id == 20050; }
    static bool IsNpcNewElinWeaPon(int id) { return id == 20048 || id == 20050; }
    static bool IsApronCase(int id) { return id == 39001; }
    static bool IsCarCase(int id) { return id == 39069 || id == 39698; }
    static bool IsPiggyCase(int id) { return id == 39121; }
    static uint8_t IsTrainingTicket(int id);
    static uint8_t EnhanceToolKind(int id);
    static uint8_t IsSpecEffectItem(int id);
    static uint8_t istransceiver(int id);
    static uint8_t IsSaddle(int id);
    static uint8_t IsCushion(int id);
    static E_AbilityKind GetAbilityKind(int id);
    static uint16_t getSpecDoorKindToItem(uint8_t kind);
    static uint8_t IsConfuseStoneID(int id);  // 1 to 16, the rows of the spars

    // By number, when the table has the item.
    bool IsEmergency(uint16_t id) const { return IsEmergency(int{id}) && Exists(id); }
    bool IsPlier(int id) const { return IsPliers(id) && Exists(id); }
    bool IsKungDoll(int id) const { return id == 34442 && Exists(id); }
    bool IsReserveExpItem(int id) const { return (id == 34026 || id == 34029) && Exists(id); }
    bool IsCoffeeBag(int id) const { return (id == 25221 || id == 25620) && Exists(id); }
    bool IsFriendbrooch(int id) const { return id == 25706 && Exists(id); }
    bool IsChangePetModel(int id) const { return id == 34496 && Exists(id); }
    bool IsGundamBeta(int id) const { return (id == 48014 || id == 48032) && Exists(id); }
    bool IsMagicBlanket(int id) const { return id == 48008 && Exists(id); }
    bool isComputer(int id) const { return id == 39050 && Exists(id); }
    bool isSportRun(int id) const { return id == 39105 && Exists(id); }
    bool IsSportWeight(int id) const { return id == 39100 && Exists(id); }
    bool IsGasStove(int id) const { return id == 39085 && Exists(id); }
    bool IsPiano(int id) const { return id == 39110 && Exists(id); }
    bool IsDoorplate(int id) const { return id == 39056 && Exists(id); }
    bool IsOctopus(int id) const { return id == 39218 && Exists(id); }
    bool iscommode(int id) const { return id == 39060 && Exists(id); }
    uint8_t IsBlackBoard(int id) const { return id == 39073 ? GetLevel(id) : 0; }
    bool IsMedicalItem(int id) const;
    bool isShowBodyCape(int id) const;  // a cape that leaves the clothes in sight
    bool IsStairItem(int id) const;
    bool IsCarpet(int id) const;
    bool IsWallpaperItem(int id) const;
    bool IsSrickItem(int id) const;      // stickers for the wall
    uint8_t IsForgetItem(int id) const;  // below 100 for the player, above for a pet
    uint16_t IsFurSpecDoor(int id) const;
    uint8_t IsMaidFur(int id) const;
    uint8_t IsReinforceItem(int id) const;
    uint8_t IscupboardFur(int id) const;
    uint8_t isCoolAirTool(int id) const;  // a bit for each kind
    uint8_t isSofa(int id) const;
    uint8_t isBedFur(int id) const;  // the pets that can sleep in it
    uint16_t IsAttrAddPlusItem(int id) const;
    uint8_t IsShelfFur(int id) const;
    uint16_t TrafficExchangeItemToTrafficId(int id) const;  // the vehicle that a voucher is good for

    // Weapons of the shop grow along chains of items.
    static uint8_t ShopWeaponBeatLv(int id);
    static bool HasNextBeatLv(int id);
    bool IsShopWeapon(int id) const;

    // What may be done with an item. 0 allows it, others say why not, 255 that the question makes no sense.
    bool GetCanOverlap(int id) const;  // several in one cell
    uint8_t IsCanCompound(int id) const;
    uint8_t IsCanPutInHome(int id) const;
    uint8_t IsCanSellEquipToNpc(int id) const;
    uint8_t IsCanSellItemToNpc(int id) const;
    uint8_t IsCanPutInItemStall(int id) const;
    uint8_t IsBeRecycle(int id) const;
    bool IsShowUseCountItem(int id) const;
    uint8_t GetDefaultFurL(int id) const;  // the height at which furniture is put up

private:
    bool IsTooBigToSell(int id) const;
};
