// <CoversHotKeys/> in the template of a large form: the bar of hot keys, which lies above all forms, is out
// of sight while it shows.
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_HotKeyForm.h"

class CoversHotKeys final : public Component {
    void OnEnable() override { Cover(true); }
    void OnDisable() override { Cover(false); }
    void Cover(bool covers) {
        if (const auto bar = Form<CUI_HotKeyForm>()) bar->StepBack(this, covers);
    }
};

static const TypeName<CoversHotKeys> kName;
