/*
 * Steps a sprite through the pictures of its atlas whose names belong to a prefix. RebuildFrames
 * fetches the list of names, which is shared by all animations with the same sheet and prefix, and
 * OnFrame advances an index into it in real time. ShowFrame is the one place that hands a picture
 * to the sprite. The atlas may come later than the component, so an empty list is looked up again
 * when the atlas changes.
 */
#include "engine/widgets/SpriteAnimation.h"

#include <cmath>
#include <utility>

#include "engine/core/World.h"

static const TypeName<SpriteAnimation> kName("animation");

// Thousands of figures may play the same frames, and share their names.
static std::shared_ptr<const std::vector<std::string>> FramesOf(const Atlas& atlas,
                                                                const std::string& prefix) {
    struct Known {
        std::weak_ptr<const Atlas::Sheet> sheet;
        std::unordered_map<std::string, std::shared_ptr<const std::vector<std::string>>> frames;
    };
    static std::unordered_map<const Atlas::Sheet*, Known> all;
    const auto& sheet = atlas.GetSheet();
    // Sheets are known by address, and a new one may get the address of one that is gone. The weak
    // pointer reveals that, so old names are not used for it.
    if (const auto known = all.find(sheet.get()); known == all.end() || known->second.sheet.expired()) {
        std::erase_if(all, [](const auto& entry) { return entry.second.sheet.expired(); });
        all[sheet.get()].sheet = sheet;
    }
    auto& frames = all[sheet.get()].frames[prefix];
    if (!frames) {
        constexpr size_t kMost = 500;
        auto names = atlas.Frames(prefix);
        names.resize(std::min(names.size(), kMost));
        frames = std::make_shared<const std::vector<std::string>>(std::move(names));
    }
    return frames;
}

void SpriteAnimation::Describe(Description<SpriteAnimation>& type) {
    type.Field("prefix", &SpriteAnimation::m_prefix);
    type.Field("fps", &SpriteAnimation::m_fps);
    type.Field("loops", &SpriteAnimation::m_loops);
    type.Field("natural", &SpriteAnimation::m_natural);
    type.Field("back-to-first", &SpriteAnimation::m_backToFirst);
    type.Field("plays", &SpriteAnimation::m_playing);
}

void SpriteAnimation::OnStart() {
    if (m_frames->empty()) RebuildFrames();
}

void SpriteAnimation::SetPrefix(std::string prefix) {
    if (prefix == m_prefix) return;
    m_prefix = std::move(prefix);
    RebuildFrames();
}

void SpriteAnimation::RebuildFrames() {
    if (!m_sprite) m_sprite = Get<Sprite>();
    m_atlas = m_sprite ? m_sprite->GetAtlas() : nullptr;
    m_frames = m_atlas ? FramesOf(*m_atlas, m_prefix) : kNone;
    // The new list may be shorter than the old one.
    if (m_index >= static_cast<int>(m_frames->size())) m_index = 0;
    if (m_playing && Enabled()) ShowFrame();  // also a single one, which then stays
}

void SpriteAnimation::Restart() {
    m_playing = true;
    m_time = 0;
    m_index = 0;
    if (m_frames->empty()) RebuildFrames();
    ShowFrame();
}

void SpriteAnimation::SetIndex(int index) {
    m_index = index;
    ShowFrame();
}

void SpriteAnimation::OnFrame() {
    // RebuildFrames remembers the atlas, so one without matching frames is searched once and not
    // on every frame.
    if (m_frames->empty() && m_sprite && m_sprite->GetAtlas() != m_atlas)
        RebuildFrames();  // it has just arrived
    const float interval = Interval();
    if (!m_playing || m_frames->size() < 2 || interval <= 0) return;
    m_time += World::RealFrameTime();
    if (m_time <= interval) return;
    // With an interval of 0.1 and 0.35 piled up, 0.25 remains and is cut to 0.05: the animation
    // moves on by one picture and drops the other two steps.
    m_time -= interval;
    if (m_time > interval)
        m_time = std::fmod(m_time, interval);  // one frame at a time, whatever has piled up
    if (++m_index < static_cast<int>(m_frames->size())) return ShowFrame();
    // At the end the index returns to the first frame in any case, but without looping or
    // `back-to-first` the sprite keeps showing the last one.
    m_index = 0;
    m_playing = m_loops;
    if (m_loops || m_backToFirst) ShowFrame();
}

void SpriteAnimation::ShowFrame() {
    // SetIndex takes any number; one outside the list leaves the picture as it is.
    if (!m_sprite || m_index < 0 || m_index >= static_cast<int>(m_frames->size())) return;
    m_sprite->SetPicture((*m_frames)[static_cast<size_t>(m_index)]);
    if (m_natural) m_sprite->MakeNatural();
}
