#pragma once
// The panel of one player in a fight: face, bars and the icons of states, and the same for the pet. The bars
// follow the fighters' records.
#include <cstdint>
#include <map>

#include "client/base/ui/CBaseView.h"

class CBasePlayer;
class COneFighterInfo;
class Grid;
class Sprite;

class CStatusInfo final : public CBaseView {
public:
    void Show(const CBasePlayer& player);
    void ShowPet(Ref<COneFighterInfo> pet);  // none hides its part

    void SetStatusIcon(uint16_t skill, bool remove, bool follower);
    bool HasStatus(uint16_t skill, bool follower) const { return Of(follower).icons.contains(skill); }

    void OnFrame() override;

private:
    struct Fighter {
        Ref<COneFighterInfo> record;
        Ref<Sprite> hp, sp;
        Ref<Grid> row;
        std::map<uint16_t, Ref<SceneObject>> icons;  // by skill
    };
    const Fighter& Of(bool follower) const { return follower ? m_pet : m_player; }
    void OnCreate() override;

    int m_id = 0;
    Fighter m_player, m_pet;
    Ref<SceneObject> FNPCStatus;
};
