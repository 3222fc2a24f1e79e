#pragma once
// One item that the client knows of: in a bag, worn, in a bank. The places for items are made once, with who
// holds them; an empty place is an item without a number.
#include <string>

#include "client/base/types/CBaseClientObj.h"
#include "engine/core/Callback.h"

// What tells one piece from another of the same kind.
struct ThingState {
    uint8_t Damage = 0;  // 250 is broken
    uint8_t Element = 0, ElementValue = 0;
    int32_t Durable = 0;  // of vehicles, as is Firing
    uint16_t Firing = 0;
    uint16_t MagicSparId = 0;  // the spar that was set into it
    double AvailTime = 0;      // when it ends, as a day count (OleDate.h); 0 is never
    uint8_t BeatLv = 0, SaddleBeatLv = 0;
    uint16_t EnhanceLv = 0;
    uint8_t Differ = 0;
    uint16_t Modeling = 0;   // the item whose look it has, 0 for its own
    uint16_t GetItemID = 0;  // the item that is bound into it

    bool operator==(const ThingState&) const = default;
};

class CBaseThing : public CBaseClientObj, public ThingState {
public:
    static constexpr int MaxThingGridQuant = 50;
    static constexpr uint8_t kBroken = 250;

    uint16_t ID() const { return m_wID; }
    void SetID(int id);
    uint8_t Quant() const { return m_byQuant; }
    void SetQuant(int quantity);  // 0 empties the place
    const std::string& Name() const;
    // What it shows, where that isn't the item itself.
    uint16_t OrgID() const { return m_wOrgID ? m_wOrgID : m_wID; }
    void SetOrgID(uint16_t id) { m_wOrgID = id; }
    bool IsCanTrade() const;
    // What it looks like: itself, or the item whose look it was given.
    uint16_t ShowID() const { return Modeling ? Modeling : m_wID; }

    // Changes whenever another item, or none, takes the place.
    unsigned Stamp() const { return m_stamp; }

    // Who holds it (gLockConst), written by a SlotLock. An item that leaves its place is free.
    uint8_t SelectedKind() const;
    uint8_t isLockKind() const { return CurrentLock().busy; }
    // The server was asked for so many pieces. The last one, or with holdsRest the whole stack, is held until
    // they go, until KeepAll, or until the server has had time to answer.
    void GiveUp(int pieces, bool holdsRest);
    void KeepAll() { m_loss = {}; }

    // For what another player offers.
    uint8_t ItemIdx = 0;
    uint32_t SerialNo = 0;

    // An empty place into which the player has put something: until the server has had time to answer, the
    // next thing goes elsewhere.
    void Await();
    bool IsAwaited() const;

    void DoBaseThingInit(Callback afterModify) { mfDoAfterModify = std::move(afterModify); }
    void Clear();
    // Both answer how many were added or taken.
    virtual uint8_t AddItem(int id, int quantity, const ThingState& state);
    uint8_t DelItem(int quantity);
    // In place of what it holds. If that was just such an item, it stays the one that was chosen or is held.
    void Refill(int id, int quantity, const ThingState& state);

protected:
    virtual void Empty();  // all to zero
    void CopyFrom(Ref<CBaseThing> source);
    void OnDestroy() override { mfDoAfterModify = {}; }

private:
    friend class SlotLock;
    struct Lock {
        uint8_t kind = 0, busy = 0;
        unsigned serial = 0, session = 0;
    };
    Lock CurrentLock() const;
    struct Loss {
        int left = 0;  // when all that was asked for has gone
        bool holdsRest = false;
        unsigned session = 0;
        double askedAt = 0;
    };
    bool IsLosing() const;

    Lock m_lock;
    Loss m_loss;
    unsigned m_stamp = 0;
    double m_awaitedUntil = 0;
    uint16_t m_wID = 0, m_wOrgID = 0;
    uint8_t m_byQuant = 0;
    mutable std::string m_strItemName;  // looked up once
    Callback mfDoAfterModify;           // after each change of the quantity
};
