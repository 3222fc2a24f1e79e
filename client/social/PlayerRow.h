#pragma once
// A player in a list or on a card: head, name, level, element, career and VIP badge. The style "PlayerRow" in
// forms/social/Styles.xml has the parts; those that a template lacks are passed over.
#include <string>

#include "client/base/types/E_CareerType.h"
#include "client/base/types/GivenName.h"
#include "client/base/types/rPallet.h"
#include "engine/core/Callback.h"

class CBasePlayer;
class SceneObject;

struct PlayerLook {
    GivenName name;
    int level = 0;
    uint8_t sex = 0, head = 0, element = 0;
    E_CareerType job{};
    uint8_t vip = 0;
    rPallet colors{4};

    static PlayerLook Of(const CBasePlayer& player);  // in its own body, also while that is changed
};

// Into "Head", "Name", "Level", "Element", "Job" and "VIPNumber".
// Showing the same again costs next to nothing; a new name has to be read first, see LetReadRow.
void ShowPlayerRow(Ref<SceneObject> row, const PlayerLook& look);

// Its buttons are about something else now, and take no tap that was meant for what was there before.
void LetReadRow(Ref<SceneObject> row);

// Other parts of a row, by their names; an empty name is the row itself.
void ShowElement(Ref<SceneObject> row, int element);
void SetRowText(Ref<SceneObject> row, std::string_view label, std::string text);
void ShowRowPart(Ref<SceneObject> row, std::string_view part, bool shown);
void OnRowClick(Ref<SceneObject> row, std::string_view button, Callback clicked);
