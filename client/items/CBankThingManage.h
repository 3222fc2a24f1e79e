#pragma once
// The bank: keeps the player's 50 bank cells in step with the server, and knows how many rows are unlocked.
// Cells count from 1; where one is the answer, 0 means none.
#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/rules/BankCells.h"
#include "client/items/CTRE_ItemGrid.h"

class CBankThing;
class PacketReader;
struct ThingState;

class CBankThingManage final : public CBaseManage {
public:
    // --- The cells
    static Ref<CBankThing> ThingAt(int cell);  // empty outside the bank, and without a player
    static CTRE_ItemGrid Grid(int lastCell = BankCells::kCount);
    static uint8_t FindID(int item, bool checkSpace);  // with checkSpace: a stack that isn't full
    static uint8_t FindEmpty(int item);

    // --- The rows
    static constexpr int C_MaxReleaseLockCount = BankCells::kMostUnlocks;
    int CurrentReleaseLockCount() const { return m_byCurrentReleaseLockCount; }
    int GetMaxValidGridIdx() const { return BankCells::LastUsable(m_byCurrentReleaseLockCount); }
    bool CheckCanPut(int cell) const { return cell >= 1 && cell <= GetMaxValidGridIdx(); }
    int CalcReleaseLockCost() const { return BankCells::CostOfNextRow(m_byCurrentReleaseLockCount); }
    bool IsReleasingLock() const { return m_releaseLock.Waiting(); }
    void SendReleaseLock() { m_releaseLock.Send(30, 11, {}, PendingRequest::kLongPatience); }

    // --- What the server tells
    static void RevInitThing(PacketReader& in);   // what lies in the cells that it names
    static void RevGetItem(PacketReader& in);     // more, wherever there is room
    static void RevGetItemIdx(PacketReader& in);  // more in one cell
    static void RevMoveItem(PacketReader& in);    // the same with its durability, or in the first free cell
    static void RevDelItem(PacketReader& in);     // less of an item, wherever it lies
    static void RevDelItemIdx(PacketReader& in);  // less in one cell
    static void ClearAllThing(PacketReader& in);
    void RevReleaseBankGridResult(PacketReader& in);

    void ResetOnLogout() override { m_byCurrentReleaseLockCount = 0; }

private:
    static void AddBankItem(int item, int quantity, const ThingState& state);
    static void AddBankItem2(int item, int quantity, const ThingState& state, int cell);
    static void DelBankItem(int item, int quantity);

    int m_byCurrentReleaseLockCount = 0;
    PendingRequest m_releaseLock{{30, 11}};
};
