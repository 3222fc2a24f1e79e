#pragma once
// The arena's window: the own standing with its chests, the rules, the ranking and the last season; above
// them today's group of ten and a few questions. It follows CPkManager.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/arena/ArenaRecords.h"

class PagedRows;
class RewardChest;

class CUI_PkForm final : public CBaseForm {
public:
    void Disappear() override;

private:
    enum class Page { PlayerState, Rule, Ranking, Review };

    std::string MyObjName() const override { return "Form_PlayerKilling"; }
    void OnCreateDo() override;
    void OnShowStateChange() override;
    void OnAppearDo() override;
    void OnLateFrame() override;

    void LinkDialogs();
    void ChoosePage(Page page);
    void ShowParts();
    void ShowStanding(const ArenaStanding& standing);
    void ShowMyRank();
    void UseEnergyItem();
    void AnswerOfflineQuestion(OfflineFights choice);
    void ClickSpaceFullOk();
    Ref<RewardChest> Chest(int slot);
    void PopChest(int slot, const std::vector<ArenaReward>& rewards);

    // --- The lists (PkFormLists.cpp)
    void LinkLists();
    void FollowLists();
    void OpenRanking();
    void ChangePageAndShowMyyRank();
    void ShowMeAndNearbyRank();
    void ChooseReview(bool ofGuilds);
    void CheckRewardGotten();  // opens on today's group
    void CloseRank10UI();
    void ClickConFirmBtn();

    struct {  // begins anew with each copy of the template
        Ref<SceneObject> window;
        Ref<PagedRows> top, review, guilds;
        Rows nearby;
        Page page{};
        bool showsNearby = false, showsGuilds = false, showsToday = false, rewardWaits = false;
        int closedToday = 0;          // the list of today's group that the player has closed
        bool checksEnergy = false;    // a finger rests on its bar
        bool waitsForMyRank = false;  // to turn to it once the list is whole

        Watch<ArenaStanding> standing;
        Watch<int> refreshes, newTop, newReview, newGuilds, newNearby;
        Watch<int, int> place, newToday;
        Watch<bool> topRest, reviewRest;
    } m_view;
};
