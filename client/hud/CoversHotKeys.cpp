// The bar of hot keys lies above all forms. <CoversHotKeys/> in the template of a large form keeps it out of
// sight while that shows; <ShadesHotKeys/> in a shade brings it below, where it is dark like all the rest.
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "engine/input/Collider.h"

class CoversHotKeys final : public Component {
    void OnEnable() override { Cover(true); }
    void OnDisable() override { Cover(false); }
    void Cover(bool covers) {
        if (const auto bar = Form<CUI_HotKeyForm>()) bar->StepBack(this, covers);
    }
};

class ShadesHotKeys final : public Component {
    void OnEnable() override { Shade(true); }
    void OnFrame() override {  // without taps it is only a background, as that of a maze
        const auto taps = Get<Collider>();
        Shade(taps && taps->Enabled());
    }
    void OnDisable() override { Shade(false); }
    void Shade(bool shades) {
        if (const auto bar = Form<CUI_HotKeyForm>()) bar->StepBelow(this, shades);
    }
};

static const TypeName<CoversHotKeys> kCovers;
static const TypeName<ShadesHotKeys> kShades;
