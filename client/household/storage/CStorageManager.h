#pragma once
// The storages of a house and the experience box: which one is open, what lies in cupboards and in the car
// case, the requests that move items, and their answers. It only picks places and refuses what can't work;
// the server decides. StorageMessages.cpp has the answers.
#include <span>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/gFurConst.h"
#include "client/items/ChosenThing.h"

class CThing;
class PacketReader;

enum class E_StorageKind : uint8_t {
    None,
    S5,  // the cupboards
    S10,
    S50 = 5,  // the garage
    IceBox,
    StoreBox,
    PotionBox,
    MedicalBox,
    CarCase,
    ExpBox
};

class CStorageManager final : public CBaseManage {
public:
    // --- The open storage. Its places count from 1.
    void Open(E_StorageKind kind, uint16_t furniture);  // and shows the form
    void OpenExpBox(int bagSlot);
    void AskForCarCase(uint16_t furniture);  // opens when the server has told its size
    E_StorageKind Kind() const { return m_eStorageKind; }
    uint16_t FurIdx() const { return m_UseFurIdx; }
    int Places() const;
    Ref<CThing> ThingAt(int place) const;
    Ref<CThing> CarCaseAt(int place) const;
    int Exhibit = 0;  // the place of the car case that was last chosen for the apron, 0 for none
    uint8_t CarCaseType() const { return m_carCaseType; }
    static constexpr bool IsClosedPlace(int carCaseType, int place) { return carCaseType == 1 && place > 2; }

    // --- Requests for what is ticked, and for what is dropped
    void PutIn(std::span<const int> bagSlots);
    void TakeOut(std::span<const int> places);
    void DropFromBag(int bagSlot, int place);
    void SendMoveGarageItem(int from, int to);
    void SendMoveGarageToItem(int place, int bagSlot);

    // --- The experience box uses one potion after the other, also while it is closed
    bool bAutoUseExp() const { return m_autoUse; }
    void DoCheckAutoUse();  // the other way round
    void UpdateCheck();     // once a frame

    // --- What the server tells
    void RevGarage(PacketReader& in);
    void AddGarageItem(PacketReader& in);
    void DelGarageItemIdx(PacketReader& in);
    void RevCupboardItem(PacketReader& in);
    void RevCupboardItemGone(PacketReader& in);
    void RevCarCaseItem(PacketReader& in);
    void RevCarCaseItemGone(PacketReader& in);
    void RevOpenCarCase(PacketReader& in);
    void RevMutiBoxResult(PacketReader& in);
    void RevExpBox(PacketReader& in);

    void ResetOnLogout() override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    struct Stack {
        int item = 0, quantity = 0;
    };
    bool IsCupboard() const;
    std::vector<Stack> Contents() const;  // from 1, with what may still be on its way
    int WhyNot(int bagSlot) const;
    bool Joins(int item, const Stack& there) const;
    int FindPlace(int item, const std::vector<Stack>& contents) const;
    bool DoSaveItem(int bagSlot, int place);
    void DoGetItem(int place);
    void SendMoveItemToGarage(int bagSlot, int place);
    uint8_t ExpBoxIdx() const;
    void SetItemContents();
    void RevStoreExpP(CThing& place, PacketReader& in);

    E_StorageKind m_eStorageKind{};
    uint16_t m_UseFurIdx = 0;
    uint8_t m_carCaseType = 0;  // 1 has two places, 2 has four

    std::vector<Ref<CThing>> CupBoardItem, CarCaseItem;  // the former of the open cupboard

    ChosenThing m_expBox;
    bool m_autoUse = false;
    PendingRequest m_useOfPotion{};  // (23, 218) also answers what is put in or taken out
};
