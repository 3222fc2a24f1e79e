#include "client/hud/CLevelUPAniManager.h"

#include "client/base/app/QZ.h"
#include "engine/widgets/Tween.h"

void CLevelUPAniManager::OnAppearDo() {
    const auto shown = FShowObj();
    shown->SetPosition({});
    if (m_figure) shown->SetWorldPosition(m_figure->WorldPosition());
    shown->SetScale(ShowSize);
    for (const auto& tween : shown->GetAllBelow<Tween>()) tween->Restart();
    QZ::PlaySEB("wav0153");
}
