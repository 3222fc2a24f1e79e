#pragma once
// The paint shop, in three pages: a vehicle of the bag, its colour, its pattern. What is locked can be
// unlocked with items.
#include <array>

#include "client/base/net/PendingRequest.h"
#include "client/base/types/PacketText.h"
#include "client/base/ui/CBaseForm.h"
#include "client/events/EventTurn.h"
#include "client/items/ChosenThing.h"
#include "client/vehicles/CH_TrafficTool.h"

class PacketReader;

class CUI_TrafficChangeForm final : public CBaseForm {
public:
    void AskUnlockList();
    void RevUnlockedAryAndOpenForm(PacketReader& in);
    void RevUnlockItemCost(PacketReader& in);
    void SuccessfullyUnlock(PacketReader& in);
    void ShowFailedMsg(PacketReader& in);
    void HandleCantUseTrafficChangeEvent(PacketReader& in);
    void SetVisible(bool visible) override;

private:
    enum Page { kVehicle = 1, kColor, kPattern };

    std::string MyObjName() const override { return "Form_TrafficChange"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void ShowPage();
    void DoChoose(int choice);
    void NextPage();
    void PrevPage();
    void Switch(int step);
    void DoConfirm();
    void AskPrice();
    void DoUse(uint16_t quantity);
    bool GetTypeIsUnlocked() const;
    PacketText WhatIsShown(uint8_t request) const;

    EventTurn m_turn;
    std::array<bool, 31> trafficSkinUnlockedAry{};  // from 1: four colours of each vehicle, then the patterns
    Page nowPage = kVehicle;
    int formChooseIdx = 0;  // from 1
    ChosenThing m_vehicle;
    VehicleSkin m_skin;
    PendingRequest m_price{{15, 40}, {15, 36}};
    PacketText m_priced;  // the last such request
};
