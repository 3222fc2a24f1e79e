#pragma once
// The team form: the player's team mates on one tab, his pets on the other. It follows their records.
#include <array>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

class CBasePlayer;
class CFollowNpc;
class TextInput;

class CUI_GroupForm final : public CBaseForm {
public:
    void AppearWithTeam();
    static bool DoSetNpcGoFight(Ref<CFollowNpc> cNpc);  // true when the request has gone out

private:
    std::string MyObjName() const override { return "Form_Group"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void ShowTab(bool team);

    // --- The team. Rows count from 1; a leader's row is its member's place.
    void RefreshTeam();
    void LeaveTeam();
    void AskAssignNewLeader(int idx);
    void BanMember(int idx);

    // --- The pets (CUI_GroupFormPets.cpp). A row is its pet's slot.
    void LinkPets();
    void RefreshNpcAbout();
    void SwitchSubPanel(int byIdx);
    Ref<CFollowNpc> BeginOrder(int slot);
    void OnAssignFightBtnTagUp(int slot);
    void OnAssignRestBtnTagUp(int slot);
    void OnAssignRideBtnTagUp(int slot);
    void OnLeaveBtnTagUp(int slot);
    void OnTagSubmitName(int slot);

    struct PetRow {
        Ref<SceneObject> object, orders;
        Ref<TextInput> name;
        Watch<int> look;
        Watch<Ref<CFollowNpc>> pet;
        std::string named;
    };
    std::array<Ref<SceneObject>, 4> mCtrlPlayersPnl;
    std::array<PetRow, 5> m_pets;
    Ref<SceneObject> m_Panel_PlayerTeam, m_Panel_FNpc;
    bool m_choseTeam = true;  // of the tabs
    // It ends when he is in no team; the message about that comes for others, too.
    PendingRequest m_leaving{{13, 13}, kRefusalText};
};
