// Upgrading, searching, repairing, sowing and pulling down a building of the town.
#include "client/base/data/COneBuildingData.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/town/CTownMapManager.h"
#include "client/town/CUI_BuildInfoForm.h"
#include "client/town/TownNotices.h"

using gString::STR;
using namespace gTownConst;
using namespace TownNotices;

namespace {
constexpr int kAskDestroy = 45008, kAskSearch = 45049, kAskDestroyHall = 45052, kAskReset = 45053;
}

void CTownMapManager::DoBuildingUpgrate(int slot) {
    const rOneBuilding& building = m_town->Building(slot);
    const bool needsInstitute = building.Data().Kind == kNeedsInstitute;
    const int institute = m_town->FindBuilding(kInstitute);
    // All conditions are worked out before FirstReason gets them. For a kind that needs an
    // institute while the town has none, the second one therefore still reads Building(0), so slot
    // 0 has to stay readable.
    if (const int reason = FirstReason({
            {needsInstitute && !institute, kNeedsAnInstitute},
            {needsInstitute && m_town->Building(institute).BuildStatus == Struct_Making,
             kInstituteUnfinished},
            {building.IsAtTopLevel(), kAtTopLevel},
        }))
        return Tell(reason);
    BuildingCancle();
    Form<CUI_BuildInfoForm>()->SetUpgrade(slot);
}

void CTownMapManager::DoBuildingSearch(int slot) {
    // BuildingCancle runs ahead of the checks here, so a refused search has gone through it too;
    // upgrade and repair reach it only when nothing is refused.
    BuildingCancle();
    if (m_town->Resource(kMetal).Town_Have < SearchCost) return Tell(kTooLittleMetal);
    if (!m_town->CanSearchBuilding(slot)) return Tell(kNothingToSearch);
    Ask(STR(kAskSearch), m_town->SameWork(slot), Callback::To(m_town, &CTownManager::Send_SearchBuild, slot));
}

void CTownMapManager::DoBuildingFix(int slot) {
    if (m_town->Building(slot).IsWhole()) return Tell(kNothingToRepair);
    BuildingCancle();
    Form<CUI_BuildInfoForm>()->SetRepair(slot);
}

void CTownMapManager::BuildingRefarm(int slot) { Form<CUI_BuildInfoForm>()->SetRefarm(slot); }

// Without its hall the town begins anew, which is asked twice.
void CTownMapManager::BuildingDestroy(int slot) {
    // Both questions get this one subject, so the second stays tied to the building that the first
    // was about. The callbacks copy it, since they run after this method has returned.
    const Subject building = Both(SameObject(this), m_town->SameBuilding(slot));
    if (m_town->Building(slot).BuildID != kHall) {
        Ask(STR(kAskDestroy), building, Callback::To(m_town, &CTownManager::Send_DelBuild, slot));
        return;
    }
    // Agreeing to the first question only opens the second; the reset is sent from that one alone.
    Ask(STR(kAskDestroyHall), building, Callback::Do(this, [this, building] {
            Ask(STR(kAskReset), building, Callback::Do(this, CTownManager::Send_ResetTown));
        }));
}
