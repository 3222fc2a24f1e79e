#include "engine/draw/Renderer.h"

#include "engine/draw/Panel.h"

int Renderer::BuildPanels() {
    int built = 0;
    for (Panel* panel : Panel::InOrder())
        if (panel->FullAlpha() > 0 && panel->Build()) ++built;
    return built;
}
