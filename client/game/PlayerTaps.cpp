// What a tap on a player means to the features, one after the other.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CJoinFightManager.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/social/CUI_ClickPlayer.h"
#include "client/vehicles/CH_TrafficTool.h"
#include "client/vehicles/CTrafficOrgManager.h"
#include "client/vehicles/CUI_TrafficOrgForm.h"
#include "client/vehicles/CUI_TransportationForm.h"

void CBasePlayer::OnClickPlayer() {
    // The own player's tap reaches the keys even when they aren't choosing. There is no return
    // here, so the steps below still get the tap.
    if (const auto keys = Form<CUI_HotKeyForm>();
        keys && (keys->Use.Choosing() || this == QZ::InGamePlayer().Get()))
        keys->Use.ClickPlayer();
    // From here on a feature that takes the tap ends it.
    if (Manager<CJoinFightManager>()->TapPlayer(this)) return;
    if (Manager<CTrafficOrgManager>()->IsCrewMate(*this)) return Form<CUI_TrafficOrgForm>()->TriggerAppear();
    Form<CUI_ClickPlayer>()->ShowPlayer(this);
    // Only for a vehicle of his own: as a passenger his ID() differs from m_iUserID.
    if (this == QZ::InGamePlayer().Get() && m_cTraffic && m_cTraffic->m_iUserID == ID())
        Form<CUI_TransportationForm>()->ShowTransmi(TrafficID());
}
