#pragma once
// What a tap on an entry of the guide does: it walks the player somewhere, or asks about a pet.
#include "client/events/guide/gGuideMethods.h"

namespace CGuideClickDo {
bool CommGuideDoCheck();  // the player stands on a map, in no fight and no event
}

// The walk to a place, through the doors of as many scenes as it takes.
class CGuideClickToMap {
public:
    explicit CGuideClickToMap(GuidePlace target) : m_target(target) {}
    void OnClickDo();
    void DoUpdateNextScene();  // each frame
    bool IsFinishGuide() const { return m_bArriveCurrent; }
    bool IsLeading() const;  // the player is on the way, or will be taken further

private:
    static void DoPlayerNowSceneWalkTo(TPoint place);

    GuidePlace m_target;
    std::vector<GuidePlace> m_tGuideNodes;  // none within one scene
    size_t m_iCurrGuideNodeIdx = 0;
    bool m_bArriveCurrent = false;
    double m_tNextCheckTime = 0;
};

namespace CGuideDoConfirmChangePet {
void OnClickDo(int npc, const std::string& question);
}
