/*
 * Looks a field up by name in the component's type and lets it read the text, with a small Source
 * standing in for the template.
 */
#pragma once
// Sets a field of a component as a template does: SetField(*grid, "with-hidden", "true").
#include <stdexcept>

#include "engine/core/SceneObject.h"

inline void SetField(Component& component, std::string_view name, std::string_view text) {
    struct Source final : ValueSource {
        explicit Source(Component& component) : object(&component.Object()) {}
        // Fields that ask for resources can't be set this way: they end here.
        const ResourceSource& Resources() const override { throw std::logic_error("not asked for"); }
        Ref<SceneObject> Owner() const override { return object; }
        // The component's object already exists, so the step needn't be put off.
        void WhenWhole(std::function<void()> step) const override { step(); }
        std::string Place() const override { return "test"; }
        Ref<SceneObject> object;
    };
    component.Type().Field(name)->Read(component, text, Source(component));
}
