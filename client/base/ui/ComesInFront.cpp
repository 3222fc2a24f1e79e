// <ComesInFront/> in the template of a window that is no form of its own, but part of what lies over a house:
// whenever it opens, it comes in front of the forms that are open, as another form would.
#include "client/base/ui/UIHandle.h"
#include "engine/core/SceneObject.h"

class ComesInFront final : public Component {
    void OnEnable() override { UIHandle::AddOneAppearForm(&Object()); }
    void OnDisable() override { UIHandle::DelOneDisappearForm(&Object()); }
};

static const TypeName<ComesInFront> kName;
