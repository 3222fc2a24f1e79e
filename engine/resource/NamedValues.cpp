// What fields of templates may name besides objects.
#include "engine/core/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/resource/TemplateReader.h"
#include "engine/sound/Sound.h"

// The setter is called even when nothing was found, so a wrong name clears the field instead of
// leaving its former value. An empty name clears it too, but without a warning.
void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(Ref<Atlas>)>& set) {
    const auto atlas = source.Resources().GetAtlas(name);
    if (!atlas && !name.empty()) Log::Warning(source.Place(), "there is no atlas \"{}\" yet", name);
    set(atlas);
}

void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(TexturePtr)>& set) {
    auto texture = source.Resources().Picture(name);
    if (!texture && !name.empty()) Log::Warning(source.Place(), "there is no picture \"{}\"", name);
    set(std::move(texture));
}

// Gives the size, such as "64x32", and not a name, so ReadValueOf can't find the picture again
// from this text.
std::string WriteValueOf(const TexturePtr& texture) {
    return texture ? fmt::format("{}x{}", texture->Width(), texture->Height()) : std::string();
}

void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(SoundClipPtr)>& set) {
    auto clip = source.Resources().Sound(name);
    if (!clip && !name.empty()) Log::Warning(source.Place(), "there is no sound \"{}\"", name);
    set(std::move(clip));
}

// Unlike the text for a picture, this is the clip's own name; no clip gives an empty text, which
// ReadValueOf takes without a warning.
std::string WriteValueOf(const SoundClipPtr& clip) { return clip ? clip->Name() : std::string(); }
