#pragma once
// The furniture of the house that the player is in, as the server has told it, and what is being made there.
// Furniture counts from 1 to 130; 0 is none. CHouseManager shows it.
//
// Its code stands in CUtensilManage.cpp (records and their
// messages), FurnitureDrops.cpp, Making.cpp and Sport.cpp.
#include <array>
#include <optional>
#include <string>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/MessageTable.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/FNpcRdBuf.h"
#include "client/base/types/TExhibitFurItem.h"
#include "client/base/types/TPoint.h"
#include "client/base/types/gFurConst.h"
#include "client/base/types/rdRE_Furniture.h"
#include "client/base/ui/Question.h"

class ChosenThing;
class CThing;
class TGdUtensil;
struct COneCompoundItemRdData;

// What lies in a cupboard.
struct rSaveInFurItem {
    uint16_t Furidx = 0;
    uint8_t FurItemIdx = 0;  // the place in it
    rThingBuf SaveThingData;
};

// An order at a machine.
struct rMakingThingData {
    bool bMaking = false;
    uint16_t Id = 0;        // of the recipe; 0 for a free row
    uint32_t PassTime = 0;  // milliseconds
    uint8_t Quant = 0;
};

// For rows of messages that count only while the player is in a house.
MessageHandler InHouseOnly(MessageHandler handler);

class CUtensilManage final : public CBaseManage {
public:
    static constexpr int kMost = gFurConst::MaxFurPerMng;
    static constexpr bool IsFurIdx(int furniture) { return furniture >= 1 && furniture <= kMost; }

    // --- The house
    int32_t OwnerId = 0;
    bool isOwner() const;
    static bool IsInHouse();                          // the local player, in anybody's
    static void Leave();                              // the player is going to another scene
    uint8_t HomeSceneSize = 0, OldHomeSceneSize = 0;  // 1 to 3; upper storeys are always small
    const gFurConst::FloorRegion& ValidRect() const;
    uint16_t wFloorID = 0, wWallID = 0;
    uint16_t wPillarId() const;  // the post that goes with the wall

    // --- Its furniture
    std::array<rdRE_Furniture, kMost + 1> FurnitureAry{};
    const rdRE_Furniture& Furniture(int furniture) const;  // an empty one for a wrong number
    uint16_t FindFurnitureIdx(uint16_t item) const;        // in the own house, wherever the player is
    uint16_t FindFurnitureIdxFromWorkPlatform(uint16_t item) const;  // the platform, if that holds one
    bool HoldsItem(int platform, uint16_t item) const;
    // One of that item on the same storey, at most so many steps away.
    uint16_t FindFurIdxBeta(int source, uint16_t item, int cells) const;
    bool isPCinHouse() const;  // likewise
    bool CheckHaveAboveFur(int furniture) const;
    uint8_t AddContentInto(int source, int destination);  // the place in it, 0 for none

    // What stands on the player's storey has a widget while the house is shown.
    static Ref<TGdUtensil> GetGdUtensilByFurIdx(int furniture);
    int CheckEmpty() const;  // how many more could be shown

    // --- What is kept in furniture
    std::array<rSaveInFurItem, gFurConst::MaxFurSavItemNum + 1> SIFItemary{};
    std::array<rSaveInFurFNpcBuf, gFurConst::MaxFurSavFNpcNum + 1> SIFFNpcAry{};  // pets in beds, from 1
    TExhibitFurItem ExhibitFurItem{};                                             // the vehicle on the apron
    bool CheckCampPetExist(int npc) const;

    void RevFurnitureList(PacketReader& in);
    void RevAddFur(PacketReader& in);
    void RevDelFur(PacketReader& in);
    void RevMoveFur(PacketReader& in);
    void RevPutInto(PacketReader& in);
    void RevBringUpFur(PacketReader& in);  // out of the house's store
    void RevSpecDoorMsg(PacketReader& in);
    void RevSetHomeOpenKind(PacketReader& in);

    // --- What a drop means (FurnitureDrops.cpp). `kept` is furniture of the house's store, else 0.
    void DropItemToFloor(uint16_t item, int bagSlot, int kept, TPoint cell);
    void DropItemToUtensil(int bagSlot, int furniture);
    void DropStoredToUtensil(Ref<CThing> thing, int place, int garage, int furniture);
    void DropUtensilToUtensil(int source, int destination);

    // --- Making things (Making.cpp). Rows count from 1.
    std::array<rMakingThingData, gFurConst::MaxMakingThingNum + 1> MakingThingAry{};
    struct BluePrint {
        enum Kind : uint8_t { NotNeeded, InBag, InBank, InBookCase, InBookDesk } kind = NotNeeded;
        uint8_t slot = 0;
    };
    // Tells the player if it is missing.
    std::optional<BluePrint> FindBluePrint(const COneCompoundItemRdData& recipe) const;
    // An order that takes no time waits for its answer.
    PendingRequest bWaitRespond{{64, 4}, {64, 5}, {64, 6}, {64, 7}, {64, 8}, {64, 11}};
    bool AsksToAbort() const;
    Subject SameOrder(uint8_t row) const;  // for a question about it, until a panel of the house opens

    // The first order of the queue goes on at its own machine.
    const rMakingThingData& NextOrder() const;  // without an Id when there is none
    bool CheckNextOrder() const;                // that there is one, and what it needs
    void DoContinueMaking(bool PassMakeFlag);   // false lets the player choose who does
    void SedContinueMaking();                   // by the player's MarkHuman
    void DoPauseMaking();
    void DoAbortMaking();    // these two ask first
    void CompleteMake();     // for points
    bool AskToStopMaking();  // when the player wants to walk off; false if nothing holds him
    uint8_t FindMakingThingAryEmpty() const;
    uint8_t FindMaker() const;                                     // the row that is being made
    static int GetMakeRequireTime(uint16_t recipe, int quantity);  // seconds
    double SecondsLeft(int row) const;
    float Progress(int row) const;
    bool IsCanBuyMaterial(uint16_t item) const;
    bool CheckOverSuggest(const COneCompoundItemRdData& recipe) const;
    void CheckCoolair() const;
    void RevMakeMsg(PacketReader& in);

    // --- Baths, seats and sport (Sport.cpp)
    void RevDoBathinHome(PacketReader& in);
    void RevUnDoBathinHome(PacketReader& in);
    void RevSitInHome(PacketReader& in);
    void RevSport(PacketReader& in);
    void ReleaseUseSportFur();
    void ShowSportExpBar(int value, bool active);
    void SetSportExpBarPos();

    void ResetOnLogout() override;

private:
    void Store(int furniture, const rdRE_Furniture& record);
    const auto& AtHome() const { return isOwner() ? FurnitureAry : m_atHome; }
    void DoOkItemRecycel(ChosenThing thing, int quantity, int bin);
    Subject SamePiece(int furniture) const;

    uint8_t ReadOrder(PacketReader& in);
    void OrderStarted(uint8_t row);
    void OrderPaused(uint8_t row);
    void OrderCompleted(uint8_t row, uint16_t points);
    void OrderAborted(uint8_t row);
    void OrderStopped(uint8_t row, int why);
    void PCMake_ClearOne(uint8_t row);
    void PCMake_CheckNext();

    std::array<rdRE_Furniture, kMost + 1> m_atHome{};  // as the player has left it for another house
    std::vector<uint16_t> m_CantBuyList;
    std::array<unsigned, gFurConst::MaxMakingThingNum + 1> m_orderChanges{};
    int m_abortQuestion = 0;  // in the short message form
    // Throws away what lies in the garage, where something else may have the place by now.
    PendingRequest m_recycled{{62, 13}, kRefusalText};
};
