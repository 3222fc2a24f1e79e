/*
 * Pages through the points that CGPSManager holds for a tool, and sends the server requests about
 * them. The form itself keeps only the page, m_byPointIdx, counted from 1; ShowPoint is where it
 * changes. Both requests pass their refusals first and go out through Send, which names the tool
 * by its slot. Closing the form clears the manager's tool, so whatever needs the tool has to come
 * before that.
 */
#include "client/map/CUI_GPSForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/map/CGPSManager.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"

namespace {

constexpr uint8_t kGps = 74, kLocate = 1, kDeliver = 2;
constexpr int kX = 1400301, kY = 1400302, kAskLocate = 1200147;
constexpr int kNoLocatingHere = 1200133, kNoLocatingInVehicle = 1200151;
constexpr int kInEvent = 1200128, kKeepsStall = 1200129, kInVehicle = 1200132, kFishes = 1200130,
              kGathers = 1200134, kInTeam = 1200135;

bool IsBarred(uint16_t scene) {
    return gGameRuleFunc::IsSpecTransRestrainScene(scene) || gGameRuleFunc::IsCantTransMoveScene(scene);
}

// True without a message when there is no player. That test has to stand first, since the whole
// table is worked out from him before Refuse gets it.
bool RefusesToLocate() {
    const auto player = QZ::InGamePlayer();
    return !player || Refuse({
                          {player->War_Style() != E_WarType{}, Texts::kInFight},
                          {IsBarred(player->SceneNum()), kNoLocatingHere},
                          {player->isTrafficTool() != E_TrafficUse::None, kNoLocatingInVehicle},
                      });
}

// Bars all that locating bars, and besides it events, a stall, a crew, fishing, gathering and a
// team.
bool RefusesToDeliver() {
    const auto player = QZ::InGamePlayer();
    return !player || Refuse({
                          {player->War_Style() != E_WarType{}, Texts::kInFight},
                          {IsBarred(player->SceneNum()), Texts::kNoTravelFromHere},
                          {Manager<CEventManage>()->DoingEvent(), kInEvent},
                          {player->KeepsStall(), kKeepsStall},
                          {player->isTrafficTool() != E_TrafficUse::None, kInVehicle},
                          {player->m_byTraOrgIdx != 0, Texts::kInCrew},
                          {player->isDoFishing, kFishes},
                          {player->m_bisAutoGather, kGathers},
                          {player->m_TeamStatus != E_TeamStatus::None, kInTeam},
                      });
}

}  // namespace

void CUI_GPSForm::OnCreate() {
    const auto gps = Manager<CGPSManager>();
    gps->onToolChange.Add(Callback::To(this, &CUI_GPSForm::OnShowStateChange));
    gps->onLocated.Add(Action<int>::To(this, &CUI_GPSForm::ShowLocated));
}

void CUI_GPSForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_GPSForm::Disappear);
    OnClick("Btn_Locate", &CUI_GPSForm::DoLocate);
    OnClick("Btn_Deliver", &CUI_GPSForm::DoDeliver);
    // The condition reads m_byPointIdx whenever it is asked, so it holds for the page shown then.
    // Scene 0 marks a point without a place.
    DimUnless::On(Child("Btn_Deliver"),
                  [this] { return Manager<CGPSManager>()->GetMapPoint(m_byPointIdx).SceneNum != 0; });
    OnClick("Btn_Arrow_L", &CUI_GPSForm::TurnPage, -1);
    OnClick("Btn_Arrow_R", &CUI_GPSForm::TurnPage, 1);
}

void CUI_GPSForm::OnAppearDo() {
    const auto gps = Manager<CGPSManager>();
    if (gps->Tool())
        g_Func::SetLabelShow(Child<Label>("Label_title"), DataMgrs::ItemData->GetName(gps->Tool().ID()));
    for (const char* arrow : {"Btn_Arrow_L", "Btn_Arrow_R", "Label_Page"})
        g_Func::SetGOActive(Child(arrow), gps->GPSKind() != E_GPSKind::Slot_1);
    ShowPoint(1);
}

// Lets go of the tool, however the form was closed.
void CUI_GPSForm::AfterShowStateChange() {
    // Only the change from open to closed clears the tool. m_isOpen takes the new state before
    // Clear runs, so a further call while closed does not clear again.
    if (std::exchange(m_isOpen, Visible()) && !Visible()) Manager<CGPSManager>()->Clear();
}

void CUI_GPSForm::OnThingsChange() {
    if (!Manager<CGPSManager>()->Tool()) Disappear();
}

void CUI_GPSForm::ShowPoint(int index) {
    const auto gps = Manager<CGPSManager>();
    // The number of a kind is also its number of pages; a new kind has to keep to that.
    const int pages = static_cast<int>(gps->GPSKind());
    if (!Visible() || index > pages) return;
    m_byPointIdx = static_cast<uint8_t>(index);
    const rMapPoint point = gps->GetMapPoint(index);
    const auto show = [&](const char* label, const std::string& text) {
        g_Func::SetLabelShow(Child<Label>(label), point.SceneNum ? text : "");
    };
    show("Label_location", DataMgrs::SceneData->GetName(point.SceneNum));
    show("Label_X_Point", gString::STR(kX, point.MapX));
    show("Label_Y_Point", gString::STR(kY, point.MapY));
    g_Func::SetGOActive(Child("Label_Empty"), !point.SceneNum);
    g_Func::SetLabelShow(Child<Label>("Label_Page"), fmt::format("{} / {}", index, pages));
}

// The player may have turned to another page meanwhile, from which he is about to set off.
void CUI_GPSForm::ShowLocated(int index) {
    if (index != m_byPointIdx) WidgetEvents::LetRead(Child("Btn_Deliver"));
    ShowPoint(index);
}

void CUI_GPSForm::TurnPage(int by) {
    const int pages = static_cast<int>(Manager<CGPSManager>()->GPSKind());
    // Goes round at both ends. Pages are shifted to count from 0, and adding `pages` keeps the sum
    // from going negative: with 5 pages, back from page 1 gives (1 - 1 - 1 + 5) % 5 + 1 = 5.
    ShowPoint((m_byPointIdx - 1 + by + pages) % pages + 1);
}

void CUI_GPSForm::DoLocate() {
    if (RefusesToLocate()) return;
    // The page is bound now, so the answer concerns the one that was asked about, even if the
    // player turns pages meanwhile.
    Ask(gString::STR(kAskLocate), SameThing(Manager<CGPSManager>()->Tool().Slot()),
        Callback::To(this, &CUI_GPSForm::SendLocate, m_byPointIdx));
}

// The form may have closed or a fight begun while the question stood, so both are checked anew.
void CUI_GPSForm::SendLocate(uint8_t index) {
    if (Visible() && !RefusesToLocate()) Send(kLocate, index);
}

void CUI_GPSForm::DoDeliver() {
    if (RefusesToDeliver()) return;
    // Sent before closing, because Send reads the slot from the manager's tool, which
    // AfterShowStateChange clears once the form is gone.
    Send(kDeliver, m_byPointIdx);
    Disappear();
}

void CUI_GPSForm::Send(uint8_t kind, uint8_t index) {
    Manager<CConnect>()->SedMessage(
        kGps, kind, PacketWriter().Write<uint8_t>(Manager<CGPSManager>()->Tool().Slot(), index));
}
