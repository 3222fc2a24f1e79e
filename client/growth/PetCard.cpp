/*
 * Fills the labels, the icon and the figure of a card from the fields of PetCard. A card may be
 * filled again with another pet or with none, so the parts are shown or hidden on each call before
 * the figure is fetched.
 */
#include "client/growth/PetCard.h"

#include "client/actions/CNpcAction.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace g_Func;

void PetCard::ShowOn(Ref<SceneObject> card) const {
    constexpr int kElementPicture = 2000003;
    if (!card) return;
    SetLabelShow(GetChildComponent<Label>(card, "Label_Name"), name.Shown());
    SetLabelShow(GetChildComponent<Label>(card, "Label_Lv"), npc ? std::to_string(level) : "");
    const auto icon = GetChildComponent<Sprite>(card, "CareerIcon");
    const auto stand = card->Find("Role_rivet");
    // With npc 0 these parts are hidden and "Lab_Empty" takes their place.
    for (const char* part : {"CareerIcon", "Lab_Unit", "PetFNpc"}) SetGOActive(card->Find(part), npc != 0);
    SetGOActive(card->Child("Lab_Empty"), npc == 0);
    if (!npc) return;
    SetspriteNameAndNoSnap(icon, gString::STR(kElementPicture, element));
    // The figure hangs on "Role_rivet" if the card has one, otherwise on the card itself.
    const auto figure =
        CNpcAction::GetShowNpc(nullptr, 0, npc, look, stand ? stand : card, false, "PetFNpc", GivenName(" "));
    if (!figure) return;
    figure->bUpdateDepth = false;
    figure->SetNameShow(false);
    figure->UpdateFNPCInfo(npc, look, 0, "");
    figure->SetPose(E_Pose::Prepare);
    figure->SetDirection(direction);
}
