#pragma once
// Keeps the sides of a widget at a distance from those of another one,
// or of the screen. Two opposite sides stretch it.
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"
#include "engine/draw/Widget.h"

class Anchor final : public Component {
public:
    static void Describe(Description<Anchor>& type);

    // A side: where it hangs on the target, 0 at its left or lower edge and 1 at the other, and the units
    // from there. In templates "0,10".
    struct Side {
        float at = 0;
        int offset = 0;
        bool used = false;
    };
    Side left, right, bottom, top;
    Ref<Widget> target;   // the screen unless set
    bool covers = false;  // grows by its scale until nothing of the target looks out

    void Update();  // now

private:
    void OnEnable() override;
    void OnLateFrame() override;
};

void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(Anchor::Side)>& set);
std::string WriteValueOf(const Anchor::Side& side);
