/*
 * Shows the state of the vehicle the player drives, taken from its item in the bag. Each frame
 * decides whether the panel is visible, but icon and bars are set only when item, wear or fuel
 * have changed.
 */
#include "client/vehicles/VehiclePanel.h"

#include "client/base/app/QZ.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/vehicles/CH_TrafficTool.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/widgets/Bars.h"

static const TypeName<VehiclePanel> kName;

void VehiclePanel::OnCreate() {
    constexpr int kHowToGetOff = 1709651;
    m_oTrafficStatusContainer = Child("TrafficStatus");
    if (m_oTrafficStatusContainer)
        m_oTrafficStatusContainer->GetOrAdd<EventTrigger>()->onClick.Set(
            Callback::Do(this, [] { Tell(kHowToGetOff); }));
}

void VehiclePanel::OnFrame() {
    constexpr int kIconSize = 36;
    const auto me = QZ::InGamePlayer();
    // A passenger has a vehicle too, but its user is somebody else, so he sees no panel.
    const bool drives = me && me->m_cTraffic && me->m_cTraffic->m_iUserID == me->ID() && !QZ::FightShows();
    const auto thing = drives ? CThingManage::ThingAt(me->m_cTraffic->m_byItemIdx) : nullptr;
    const bool isInBag = thing && thing->ID();  // which may come only after him
    g_Func::SetGOActive(m_oTrafficStatusContainer, isInBag);
    // The order matters: while the panel is hidden, thing may be null and must not be read.
    if (!isInBag || !m_shown.Changed(thing->ID(), thing->Durable, thing->Firing)) return;

    // At least 1, since both bars divide by it.
    const auto full = static_cast<float>(std::max(gGameRuleFunc::GetTrafficDurable(thing->ID()), 1));
    ShowItemIcon(Child<Sprite>("TrafficPic"), thing->ID(), kIconSize);
    // Durable counts wear upwards: with 500 as full, 125 leaves the bar at 0.75. Fuel is measured
    // on the same scale, so 250 fills its bar by half.
    if (const auto bar = Child<ProgressBar>("Bar_Duration"))
        bar->SetValue(1 - static_cast<float>(thing->Durable) / full);
    if (const auto bar = Child<ProgressBar>("Bar_Firing")) bar->SetValue(thing->Firing / full);
    g_Func::SetGOActive(Child("Bar_Firing"), thing->Firing != 0);
}
