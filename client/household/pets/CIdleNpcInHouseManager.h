#pragma once
// The pets that live in the house being visited, in slots from 1 to 6. Each has a place on a bed; one that is
// let out has a figure, which CIdleFNpcAIInHouse walks about. BedMessages.cpp keeps the beds' records.
#include <array>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/FNpcRdBuf.h"
#include "client/base/types/gFurConst.h"
#include "engine/core/Math.h"

class CFollowNpc;
class CIdleFNpcAIInHouse;
class CNpcAction;
class PacketReader;

class CIdleNpcInHouseManager final : public CBaseManage {
public:
    static constexpr int kSlots = gFurConst::MaxFurSavFNpcNum;
    static constexpr int kMakersBefore = 4;  // as the player's MarkHuman, a slot counts on from the followers
    static bool HasFigure(int look);         // some kinds of pets stay in bed

    void DelayCreateNpcObjInHouse();
    void Clear();  // the house is left; places and who is let out stay
    Ref<CNpcAction> GetNpc(int slot) const;
    void SetNpcLastPos(int slot, Vec2 place);

    // --- Who is let out. For the own house that is remembered between runs.
    bool GetIsShowList(int slot) const;
    void SetIsShowList(int player, int slot, bool shown);
    void C_SSendShowNpc(int furniture, int place, bool shown);
    void C_SSendNpcRandomPos();  // tells the server what was remembered, once in a session

    // --- Making things
    void SetMakeNPC(int npc);
    void C_SSendMakeThing(int slot);
    void ClearMakeThingStatus();

    void RevGSPacket(PacketReader& in);
    void RevPutOnBed(PacketReader& in);
    void RevTakenFromBed(PacketReader& in);
    void RevPetOnBed(PacketReader& in);  // it lives there already

    void ResetOnLogout() override;

private:
    struct Slot {
        rSaveInFurFNpcBuf record;
        Ref<CFollowNpc> pet;
        Ref<CIdleFNpcAIInHouse> ai;  // ends with the figure
        Vec2 lastPos;                // y is positive; 0,0 for none
        uint8_t lastDirection = 0;
        bool shown = false;
    };
    static constexpr bool IsSlot(int slot) { return slot >= 1 && slot <= kSlots; }
    static FNpcRdBuf ReadPet(PacketReader& in, size_t nameLength);

    void OnCreate() override;
    void OnDestroy() override { Clear(); }
    int SlotOnBed(int furniture, int place) const;
    void CreateNpcObjInHouse();
    void CreateOneNpcObjInHouse(int slot);
    static void ClearOne(Slot& one);
    void SetWalking(bool walking);

    void RevMove(PacketReader& in);
    void RevSetLastPos(PacketReader& in);
    void RevIdleNpcInfoOnBed(PacketReader& in);
    void RevHideIdleNpc(PacketReader& in);
    void RevShowNpc(PacketReader& in, bool shown);

    std::array<Slot, kSlots + 1> m_slots;
    bool m_bSetFNpcAI = false;  // this client walks them; the others are told
    bool m_bHasFirstOpenCamp = false;
};
