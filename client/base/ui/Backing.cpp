// <Backing margin="6,2"/> on a sprite below a label: a plate that is as large as the text, lies behind it and
// fades with it, so that the text can be read over anything.
#include "engine/core/SceneObject.h"
#include "engine/text/Label.h"

class Backing final : public Component {
public:
    static void Describe(Description<Backing>& type) { type.Field("margin", &Backing::m_margin); }

private:
    void OnEnable() override { OnLateFrame(); }

    void OnLateFrame() override {
        const auto plate = Get<Widget>();
        const auto label = Object().Parent() ? Object().Parent()->Get<Label>() : nullptr;
        if (!plate || !label) return;
        const Vec2 size = label->PrintedSize() + m_margin * 2;
        plate->SetSize(RoundEven(size.x), RoundEven(size.y));
        plate->SetAlpha(label->Text().empty() ? 0 : label->Alpha());
        plate->DrawWith(label, -1);
        Object().SetPosition(label->LocalRect().Center());
    }

    Vec2 m_margin;
};

static const TypeName<Backing> kName;
