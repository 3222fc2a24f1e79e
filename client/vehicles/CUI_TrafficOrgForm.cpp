/*
 * Lists the passengers of the crew the player belongs to, and lets a passenger leave or the master
 * dismiss one. The crew is asked for anew in each frame, and the list is rebuilt when the ids
 * differ from those last shown. The selection decides whom the exit button concerns: a passenger
 * has himself selected from the start, while the master must pick somebody first.
 */
#include "client/vehicles/CUI_TrafficOrgForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/vehicles/CTrafficOrgManager.h"
#include "engine/text/Label.h"

namespace {

constexpr int kSendHimAway = 2000022, kChooseFirst = 1709607;
constexpr uint8_t kVehicles = 15, kLeave = 23, kDismiss = 24;

// The master of the player's own crew, who may be the player himself; null outside a crew, which
// OnFrame takes as the sign to close the form.
Ref<CBasePlayer> Master() {
    const auto me = QZ::InGamePlayer();
    const auto crews = Manager<CTrafficOrgManager>();
    return me && crews->IsCrewMate(*me) ? FindPlayer(crews->CrewOf(*me).iMasterID) : nullptr;
}

bool Drives() { return Master() == QZ::InGamePlayer(); }

// Ids rather than players, so that OnFrame can compare the list with the shown one by value, order
// included.
std::vector<int> Passengers() {
    std::vector<int> ids;
    if (const auto master = Master())
        for (const auto& one : Manager<CTrafficOrgManager>()->PassengersOf(*master)) ids.push_back(one->ID());
    return ids;
}

}  // namespace

void CUI_TrafficOrgForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_TrafficOrgForm::Disappear);
    OnClick("Btn_Exit", &CUI_TrafficOrgForm::CheckMessage);
}

void CUI_TrafficOrgForm::OnAppearDo() {
    // A passenger can only take himself off, so he is selected at once. For the master 0 means
    // that nobody is chosen yet.
    m_selected = Master() && !Drives() ? QZ::InGamePlayer()->ID() : 0;
    ShowList();
}

void CUI_TrafficOrgForm::OnFrame() {
    if (!Visible()) return;
    if (!Master())
        Disappear();
    else if (Passengers() != m_passengers)
        ShowList();
}

// Stores the ids before filling, since the rows read them from m_passengers and OnFrame compares
// against them.
void CUI_TrafficOrgForm::ShowList() {
    m_passengers = Passengers();
    g_Func::SetLabelShow(Child<Label>("Master"), ShownName(Master()));
    const auto list = Child<ScrollRows>("List");
    if (!list) return;
    list->Fill(static_cast<int>(m_passengers.size()), [this](Ref<SceneObject> row, int index) {
        const int id = m_passengers.at(index);
        g_Func::SetLabelShow(row->GetBelow<Label>(), ShownName(FindPlayer(id)));
        g_Func::SetGOActive(row->Child("Mark"), id == m_selected);
        if (const auto button = row->Get<Button>())
            button->onClick.Set(Callback::To(this, &CUI_TrafficOrgForm::SelectCrew, id));
    });
}

void CUI_TrafficOrgForm::SelectCrew(int id) {
    // Keeps a passenger from moving the selection off himself.
    if (!Drives()) return;
    m_selected = id;
    ShowList();
}

void CUI_TrafficOrgForm::CheckMessage() {
    const int id = m_selected;
    // Looks the passengers up at each call instead of using the shown list, so somebody who has
    // got off since he was selected no longer counts. The question to the master gets the same
    // check.
    const auto isAboard = [id] { return std::ranges::count(Passengers(), id) != 0; };
    if (!isAboard()) return Tell(kChooseFirst);
    if (!Drives()) return Manager<CConnect>()->SedMessage(kVehicles, kLeave);
    Form<TSe_TalkMsgFormPlus>()->Ask(gString::STR(kSendHimAway, ShownName(FindPlayer(id))), isAboard,
                                     Callback::To(this, &CUI_TrafficOrgForm::SendLetMemLeaveTraOrg, id));
    // The callback already holds its own copy of the id, so clearing the selection doesn't change
    // who is sent away.
    SelectCrew(0);
}

void CUI_TrafficOrgForm::SendLetMemLeaveTraOrg(int id) {
    Manager<CConnect>()->SedMessage(kVehicles, kDismiss, PacketWriter().Write<int32_t>(id));
}
