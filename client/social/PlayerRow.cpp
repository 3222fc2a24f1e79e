/*
 * Fills the named parts of a row or card from a PlayerLook, and offers the same small setters to
 * other forms for their own rows. Part finds the component that most of them work on and gives
 * null where the row, the object or the component is lacking, so one set of calls serves templates
 * with different parts.
 */
#include "client/social/PlayerRow.h"

#include "client/base/rules/PictureRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/CVIPNumberShow.h"
#include "client/hud/PlayerFace.h"
#include "engine/draw/Sprite.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

using namespace g_Func;

namespace {

constexpr int kLevelIs = 1900010;
constexpr int kLastElement = 5;

template <class T>
Ref<T> Part(Ref<SceneObject> row, std::string_view name) {
    const auto object = row && !name.empty() ? row->Find(name) : row;
    return object ? object->Get<T>() : nullptr;
}

}  // namespace

PlayerLook PlayerLook::Of(const CBasePlayer& player) {
    return {.name = player.Name,
            .level = player.Lv(),
            .sex = player.OwnSex(),
            .head = player.HeadStyle,
            .element = player.Element,
            .job = player.Job,
            .vip = player.VIPLevel,
            .colors = player.OwnPallet()};
}

void ShowPlayerRow(Ref<SceneObject> row, const PlayerLook& look) {
    if (const auto head = Part<Sprite>(row, "Head")) {
        // With sex 0 the head is hidden and its PlayerFace left as it was.
        SetGOActive(head, look.sex != 0);  // nothing is known of him yet
        if (look.sex) head->Object().GetOrAdd<PlayerFace>()->Show(look.sex, look.head, look.colors);
    }
    const std::string name = look.name.Shown();
    // Compared before the new text is set below, as afterwards the two would always be equal. A
    // label that is found also proves that the row isn't null, which LetReadRow relies on.
    if (const auto label = Part<Label>(row, "Name"); label && label->Text() != name) LetReadRow(row);
    SetRowText(row, "Name", name);
    SetRowText(row, "Level", gString::STR(kLevelIs, look.level));
    ShowElement(row, look.element);
    const std::string job = gGameRuleFunc::GetJobSpriteName2(look.job);
    // A career without a picture name hides the part.
    ShowRowPart(row, "Job", !job.empty());
    SetspriteNameAndNoSnap(Part<Sprite>(row, "Job"), job);
    if (const auto badge = Part<CVIPNumberShow>(row, "VIPNumber")) badge->VIPLevel = look.vip;
}

void LetReadRow(Ref<SceneObject> row) {
    for (const auto& button : row->GetAllBelow<Button>()) WidgetEvents::LetRead(&button->Object());
}

void ShowElement(Ref<SceneObject> row, int element) {
    // Pictures exist for 0 to 5: element 5 gives "Icon_Element_5_1", while 6 hides the part and
    // leaves its sprite alone.
    const bool known = element >= 0 && element <= kLastElement;
    ShowRowPart(row, "Element", known);
    if (known) SetspriteNameAndNoSnap(Part<Sprite>(row, "Element"), Format("Icon_Element_{0}_1", element));
}

void SetRowText(Ref<SceneObject> row, std::string_view label, std::string text) {
    SetLabelShow(Part<Label>(row, label), std::move(text));
}

void ShowRowPart(Ref<SceneObject> row, std::string_view part, bool shown) {
    if (row) SetGOActive(row->Find(part), shown);
}

void OnRowClick(Ref<SceneObject> row, std::string_view button, Callback clicked) {
    // With an empty name the Button must be on the row object itself, as in the player list.
    if (const auto part = Part<Button>(row, button)) part->onClick.Set(std::move(clicked));
}
