#pragma once
// The pets at the inn and those at the player's side. A first tap shows one, a second chooses it; two buttons
// move the chosen ones. It stays open only during an event, or for who has called it up at home.
#include <optional>
#include <vector>

#include "client/base/types/GivenName.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"
#include "client/events/EventTurn.h"

class CNpcAction;

class CUI_INNForm final : public CBaseForm {
public:
    void OpenInEvent();
    void OpenWithoutEvent() { Appear(); }
    void Disappear() override;
    void OnShowStateChange() override;

private:
    struct Side {
        bool isInn;
        std::vector<Ref<SceneObject>> slots;  // from 1
        std::vector<uint8_t> chosen;          // in the order of choosing
    };
    struct PetInfo;

    std::string MyObjName() const override { return "Form_INN"; }
    void OnCreateDo() override;
    void OnFrame() override;
    void MakeSlots(Side& side, const char* grid, int count);
    void SyncData();
    void ShowSlot(const Side& side, int place);
    void Click(bool isInn, int place);
    void ShowClickInfo(const std::optional<PetInfo>& pet);
    void Move(bool toInn);
    static std::optional<PetInfo> PetAt(const Side& side, int place);

    Side m_inn{true}, m_player{false};
    std::optional<std::pair<bool, int>> m_byLastChooseIdx;  // whose details show
    Ref<CNpcAction> m_NpcAction;
    EventTurn m_turn;
    Watch<bool, std::vector<std::pair<int, GivenName>>> m_shown;  // all places; who is at the player's side
};
