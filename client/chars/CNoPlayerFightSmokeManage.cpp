/*
 * Puts a smoke marker on the map where a player stands, labels it with his name and army group
 * name, and passes clicks on it to the player's own handler.
 */
#include "client/chars/CNoPlayerFightSmokeManage.h"

#include "client/base/types/SceneHelpers.h"
#include "client/chars/CBasePlayer.h"
#include "engine/draw/Panel.h"
#include "engine/input/EventTrigger.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"

static const TypeName<CNoPlayerFightSmokeManage> kName;

Ref<SceneObject> CNoPlayerFightSmokeManage::Make(Ref<CBasePlayer> player, Ref<SceneObject> map) {
    const auto marker = Resources::Make("Prefabs/FightSmoke", map);
    if (marker) marker->GetOrAdd<CNoPlayerFightSmokeManage>()->SetMainPlayer(player);
    return marker;
}

void CNoPlayerFightSmokeManage::SetMainPlayer(Ref<CBasePlayer> player) {
    Object().SetPosition(player->LocalPos());
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(&Object(), "Label_Name"), player->Name.Shown());
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(&Object(), "Lab_Guild"),
                         player->ArmyGroupName.Shown());
    Object().GetOrAdd<EventTrigger>()->onClick.Set(Callback::To(player, &CBasePlayer::OnClickPlayer));
}

void CNoPlayerFightSmokeManage::OnLateFrame() {
    // Done after the frame's movement. The lower the marker stands, the higher its depth: y -100
    // gives 100, y -300 gives 300.
    if (const auto panel = Get<Panel>()) panel->SetDepth(-static_cast<int>(Object().Position().y));
}
