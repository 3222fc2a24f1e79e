/*
 * Collects what has arrived since the login as bits, and fills the entries from the tables once
 * all are there. From then on a change leads to one delayed update, which renews the entries first
 * and the form after them. A tap replaces the current walk with a new one or with a question, and
 * OnFrame drives that walk until it arrives or has to stop.
 */
#include "client/events/guide/CMissionGuideManager.h"

#include "client/base/app/QZ.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/guide/CUI_MissionGuideForm.h"
#include "client/map/CMap.h"

void CMissionGuideManager::OnCreate() {
    Cplayer::InfoChanged().Add(Callback::To(this, &CMissionGuideManager::OnPlayerInfoChangeCheck));
}

void CMissionGuideManager::OnCompleteRecvOne(E_PlayerInfoGot what) { SetReady(static_cast<int>(what)); }
void CMissionGuideManager::OnCompleteLoginInGame() { SetReady(C_AllNeedInfoComplete); }

void CMissionGuideManager::SetReady(int bits) {
    // The entries are appended, so they may be filled only on the step from not ready to ready.
    // Bits 1, 2 and 4 make 7, which still waits; the end of the login sets all 63 at once.
    const bool was = IsReady();
    m_iPlayerReadyInfoVal |= bits;
    if (IsReady() && !was) {
        // The order must be that of GuideKind, since the same index picks the table and the list
        // it fills.
        const Ref<CMissionGuideData> tables[] = {DataMgrs::MissionGuideData,
                                                 DataMgrs::MissionGuideBeginnerData};
        for (size_t kind = 0; kind < m_entries.size(); ++kind)
            for (const auto& [flowID, data] : tables[kind]->Records())
                m_entries[kind].emplace_back(flowID, data);
    }
    OnPlayerInfoChangeCheck();
}

void CMissionGuideManager::OnPlayerInfoChangeCheck() {
    if (IsReady() && !IsDelayed(&CMissionGuideManager::DoOnceCtrlObjUpdate))
        Delay(0, &CMissionGuideManager::DoOnceCtrlObjUpdate);
}

void CMissionGuideManager::DoOnceCtrlObjUpdate() {
    for (auto& entries : m_entries)
        for (COneMissionGuideCtrl& entry : entries) entry.Update();
    const auto form = Form<CUI_MissionGuideForm>();
    form->DoRefreshShowGrids();
    form->DoRefreshMainFormBtn();
}

std::vector<const COneMissionGuideCtrl*> CMissionGuideManager::CurrGuideList(GuideKind kind) const {
    std::vector<const COneMissionGuideCtrl*> listed;
    for (const COneMissionGuideCtrl& entry : m_entries[static_cast<size_t>(kind)])
        if (entry.IsListed()) listed.push_back(&entry);
    return listed;
}

void CMissionGuideManager::DoUIClickFun(GuideKind kind, int flowID) {
    const auto me = QZ::InGamePlayer();
    if (!me || CMap::IsLedByOthers(*me)) return;
    // Even a tap that finds no entry below ends the walk in progress.
    DoStopGuide();
    const auto listed = CurrGuideList(kind);
    const auto entry = std::ranges::find(listed, flowID, &COneMissionGuideCtrl::FlowID);
    if (entry == listed.end()) return;
    m_lastClick = {kind, flowID};
    const auto& results = (*entry)->GetCurrentClickDo();
    if (results.empty()) return Tell((*entry)->Curr_Desc());  // it leads nowhere, and is all there is to know
    // Only the first result may be a walk, and a question takes its place.
    bool first = true;
    // Update keeps only places and pet questions among the clicks, so what is no question is a
    // place, and TargetID is its scene. With a place, a second place and a question, the first
    // walk begins, the second is passed over, and the question stops the walk.
    for (const RGuideResult& result : results) {
        if (result.ResuType == E_GuideResultType::AskChangePet) {
            DoStopGuide();
            CGuideDoConfirmChangePet::OnClickDo(result.TargetID, result.Text);
        } else if (first) {
            m_cNowGuiding.emplace(GuidePlace{Limit<uint16_t>(result.TargetID), result.TargetPos}).OnClickDo();
        }
        first = false;
    }
}

bool CMissionGuideManager::IsLeadingTo(GuideKind kind, int flowID) const {
    // m_lastClick outlives its walk, so it counts only while there is one.
    return m_cNowGuiding && m_lastClick == std::pair(kind, flowID) && m_cNowGuiding->IsLeading();
}

void CMissionGuideManager::OnFrame() {
    const auto me = QZ::InGamePlayer();
    if (!m_cNowGuiding || !me) return;
    // He may have joined a team, or got on a bus, on the way, or keep a stall.
    if (CMap::IsLedByOthers(*me) || me->KeepsStall()) return DoStopGuide();
    m_cNowGuiding->DoUpdateNextScene();
    // Arrival is noticed only at the last node of a planned route. A walk within one scene has no
    // nodes and stays here, idle, until something stops or replaces it.
    if (m_cNowGuiding && m_cNowGuiding->IsFinishGuide()) DoStopGuide();
}

void CMissionGuideManager::ResetOnLogout() {
    // A pending update must not run on the emptied state. The entries go together with the bits,
    // or the next login would append them a second time.
    CancelAllDelayed();
    DoStopGuide();
    m_iPlayerReadyInfoVal = 0;
    m_entries = {};
}
