#pragma once
// Pet express: a pet carries up to four stacks to another player in the scene. They stay in the bag, held,
// until the server takes them, also while the form is closed.
#include <array>

#include "client/base/net/PendingRequest.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CFollowNpc;
class CNpcAction;
class PacketReader;

class CUI_TransportForm final : public CUI_ItemGridForm {
public:
    void Open(Ref<CFollowNpc> pet);
    void OnLateFrame() override;

    void RevDeliverMode(PacketReader& in);
    static void RevDeliverMsg(PacketReader& in);
    static void RevDeliverInfo(PacketReader& in);

private:
    static constexpr int kPlaces = 4;
    struct Parcel : SlotLock {
        Parcel() : SlotLock(gLockConst::SelectedKind_Express) {}
    };

    std::string MyObjName() const override { return "Form_Transport"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void ShowState();
    void TryLoadFNpcRole();

    static Ref<CFollowNpc> Courier();  // the pet that is on its way
    bool IsUnderWay() const { return Courier() || m_request.Waiting(); }
    void SetUseItem(int slot);
    void CancelUseItem(int place);
    void ClearUseItem();
    void MarkParcels();
    void DoExpress();
    void DoStop();

    Ref<ItemCells> m_bag;
    std::array<Parcel, kPlaces> m_parcels;
    Ref<CFollowNpc> cFNpc;
    bool IsCancel = false;
    Ref<CNpcAction> cNpcAct;
    Watch<bool> m_delivers;
    PendingRequest m_request{{25, 20}, {25, 22}};
};
