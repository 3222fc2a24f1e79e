/*
 * Lets the player pick a destination for the vehicle he is on and asks the server to go there.
 * ShowTransmi stores the vehicle before the form appears, as the title and the list of places
 * depend on it. Select keeps the choice and redraws the list, TransTo checks and sends it, and
 * Arrive closes the form.
 */
#include "client/vehicles/CUI_TransportationForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gTransportationConst.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/ScrollRows.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "engine/text/Label.h"

using namespace gGameRuleFunc;

namespace {

constexpr int kChooseAPlace = 2000001, kTooLittleFuel = 1100001;
constexpr uint8_t kTravel = 69;
constexpr int kSurface = 1, kSeaFloor = 2;  // the places of a submarine

}  // namespace

// An item that isn't of a travelling kind leaves the form and the stored vehicle as they were.
void CUI_TransportationForm::ShowTransmi(uint16_t vehicle) {
    if (IsTransmiTool(vehicle) == E_TransmiKind::None) return;
    m_vehicle = vehicle;
    Appear();
}

void CUI_TransportationForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_TransportationForm::Disappear);
    OnSpend("Btn_TransTo", &CUI_TransportationForm::TransTo);
}

void CUI_TransportationForm::OnAppearDo() {
    g_Func::SetLabelShow(Child<Label>("Label_title"), DataMgrs::ItemData->GetName(m_vehicle));
    // Clears the choice of the last visit, which might not exist for this vehicle, and fills the
    // list at the same time.
    Select(0);
    if (const auto list = Child<ScrollRows>("List")) list->ToStart();
}

// It ends the waiting, for the message that moves the player may also move others.
void CUI_TransportationForm::Arrive() {
    m_journey.End();
    Disappear();
}

void CUI_TransportationForm::OnFrame() {
    // The form is tied to one vehicle: getting off or changing to another closes it.
    if (const auto me = QZ::InGamePlayer(); Visible() && (!me || me->TrafficID() != m_vehicle)) Disappear();
}

// Places count from 1, so that 0 can mean none: the row at index 0 is marked and chosen as place
// 1. Each click fills the whole list again to move the mark.
void CUI_TransportationForm::Select(int place) {
    m_bySelectIdx = place;
    const auto list = Child<ScrollRows>("List");
    if (!list) return;
    const auto places = gTransportationConst::Destinations(IsTransmiTool(m_vehicle));
    list->Fill(static_cast<int>(places.size()), [this, places](Ref<SceneObject> row, int index) {
        g_Func::SetLabelShow(row->GetBelow<Label>(), gString::STR(places[index].Name));
        g_Func::SetGOActive(row->Child("Mark"), index + 1 == m_bySelectIdx);
        if (const auto button = row->Get<Button>())
            button->onClick.Set(Callback::To(this, &CUI_TransportationForm::Select, index + 1));
    });
}

void CUI_TransportationForm::TransTo() {
    // A submarine in a water scene is already at place 2, and elsewhere at place 1; choosing that
    // place sends nothing and shows no message.
    const bool isThere = IsTransmiTool(m_vehicle) == E_TransmiKind::Submarine &&
                         m_bySelectIdx == (IsInWaterScene() ? kSeaFloor : kSurface);
    if (Refuse({{m_bySelectIdx == 0, kChooseAPlace},
                {!CanDoTransmi(), kTooLittleFuel},
                {isThere, Refusal::kSilently}}))
        return;
    // The place stands where other messages have their kind.
    m_journey.Send(kTravel, static_cast<uint8_t>(m_bySelectIdx));
}
