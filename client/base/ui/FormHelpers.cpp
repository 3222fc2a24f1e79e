/*
 * Helpers with which forms measure, fill and place their parts. SetFill, ShowOnOrOff, SetX and
 * SetY do nothing when given an empty reference.
 */
#include "client/base/ui/FormHelpers.h"

#include "client/base/app/QZ.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

RBorder BorderOf(Ref<Widget> widget) {
    // Only a sprite with a picture has a border; anything else, null included, gives an empty one.
    const auto* sprite = dynamic_cast<const Sprite*>(widget.Get());
    const AtlasPicture* picture = sprite ? sprite->PictureData() : nullptr;
    if (!picture) return {};
    return {picture->borderTop, picture->borderBottom, picture->borderLeft, picture->borderRight};
}

void SetFill(Ref<Sprite> bar, float part) {
    if (bar) bar->SetFill(part);
}

float ShowExp(Ref<Label> label, int exp, int level, int degree) {
    const float part = Clamp01(gGameRuleFunc::GetExpBarPercent(exp, level, degree));
    // Cut off, not rounded: 0.999 shows as 99%. The uncut part is returned, so a bar can be filled
    // more finely than the label tells.
    g_Func::SetLabelShow(label, std::to_string(static_cast<int>(part * 100)) + "%");
    return part;
}

void ShowOnOrOff(Ref<Button> button, bool on) {
    const std::string stem = on ? "Btn_On_1-0" : "Btn_Off_1-0";
    if (button) button->SetPictures(stem + "1", stem + "2", stem + "3");
}

// The forms have a camera of their own, which stays where it is.
Vec3 PlaceOnScreen(const SceneObject& figure) {
    const auto camera = QZ::CameraObj(), forms = QZ::FormRoot();
    // Keeps the figure's distance from the camera and applies it at the form root: a figure at
    // 105, a camera at 100 and a root at 10 give 15.
    return figure.WorldPosition() - (camera ? camera->WorldPosition() : Vec3()) +
           (forms ? forms->WorldPosition() : Vec3());
}

void SetX(Ref<Component> part, float x) {
    if (!part) return;
    const Vec3& at = part->Object().Position();
    part->Object().SetPosition({x, at.y, at.z});
}

void SetY(Ref<Component> part, float y) {
    if (!part) return;
    const Vec3& at = part->Object().Position();
    part->Object().SetPosition({at.x, y, at.z});
}
