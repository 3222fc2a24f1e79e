// The bar of hot keys lies above all forms. <CoversHotKeys/> in the template of a large form keeps it out of
// sight while that shows; <ShadesHotKeys/> in a shade brings it below, where it is dark like all the rest.
#include "client/base/app/QZ.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "engine/draw/Panel.h"

class CoversHotKeys final : public Component {
    void OnEnable() override { Cover(true); }
    void OnDisable() override { Cover(false); }
    void Cover(bool covers) {
        if (const auto bar = Form<CUI_HotKeyForm>()) bar->StepBack(this, covers);
    }
};

class ShadesHotKeys final : public Component {
    void OnFrame() override {  // a fight that ends lifts it again
        const auto bar = Form<CUI_HotKeyForm>();
        const auto panel = bar && bar->FShowObj() ? bar->FShowObj()->Get<Panel>() : nullptr;
        if (panel && panel->Depth() == Layer::HotKeys) panel->SetDepth(Layer::FightPanel + 1);
    }
    void OnDisable() override {
        if (const auto bar = Form<CUI_HotKeyForm>(); bar && !QZ::IsFighting()) bar->ReturnToDefaultParent();
    }
};

static const TypeName<CoversHotKeys> kCovers;
static const TypeName<ShadesHotKeys> kShades;
