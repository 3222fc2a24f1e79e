/*
 * Places the emblem, scales it and restarts its tweens and its sound each time it appears, so
 * SetSize has to be called before Appear.
 */
#include "client/hud/CLevelUPAniManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/base/app/QZ.h"
#include "client/base/ui/FormHelpers.h"
#include "client/chars/Cplayer.h"
#include "engine/widgets/Tween.h"

void CLevelUPAniManager::OnAppearDo() {
    const auto shown = FShowObj();
    shown->SetPosition({});
    const auto player = QZ::InGamePlayer();
    const auto pet = player && ShowSize != 1 ? player->m_cGoFightNpc : nullptr;
    // Without a fighting pet or its figure, the emblem stays at the origin set above.
    if (const auto figure = pet ? pet->CurrentShowObj() : nullptr)
        shown->SetWorldPosition(PlaceOnScreen(figure->Object()));
    shown->SetScale(ShowSize);
    for (const auto& tween : shown->GetAllBelow<Tween>()) tween->Restart();
    QZ::PlaySEB("wav0153");
}
