/*
 * Drives several sprite animations by one clock and one frame index. ResetAndSyncPlay gathers the
 * layers, takes the one with the most frames as the main one and pads the others to its length.
 * OnFrame then moves the index on, and ShowFrame puts the picture of that place on the layers. A
 * layer in a group no longer runs its own animation.
 */
#include "client/base/ui/CSpriteAnimationGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/core/World.h"

static const TypeName<UISpriteAnimation3> kLayerName;
static const TypeName<CSpriteAnimationGroup> kName;

void UISpriteAnimation3::OnFrame() {
    if (!m_grouped) SpriteAnimation::OnFrame();
}

// Puts each picture at the place of its number, "…-1" first; what a layer hasn't got stays empty.
void UISpriteAnimation3::FillUp(size_t count) {
    if (m_frames->size() >= count) return;
    std::vector<std::string> all = *m_frames;
    // With "a-1", "a-3" and a count of 4, "a-3" isn't the picture for place 1, so an empty name
    // goes in before it; the last place is then filled too: "a-1", "", "a-3", "".
    for (size_t place = 0; all.size() < count; ++place) {
        const bool inside = place < all.size();
        if (!inside || !all[place].ends_with("-" + std::to_string(place + 1)))
            all.insert(all.begin() + static_cast<long>(std::min(place, all.size())), "");
    }
    m_frames = std::make_shared<const std::vector<std::string>>(std::move(all));
}

void CSpriteAnimationGroup::ResetAndSyncPlay() {
    m_layers = Object().GetAllBelow<UISpriteAnimation3>(false);
    m_main = nullptr;
    int fps = m_fps;
    for (const auto& layer : m_layers) {
        layer->m_grouped = true;
        layer->RebuildFrames();
        if (!m_main || m_main->Frames().size() < layer->Frames().size()) m_main = layer;
        // One layer at 10 slows a group set to 30 down to 10, an interval of 0.1 seconds.
        if (layer->FramesPerSecond() > 0) fps = std::min(fps, layer->FramesPerSecond());
    }
    for (const auto& layer : m_layers) layer->FillUp(m_main->Frames().size());
    m_interval = fps > 0 ? 1.f / static_cast<float>(fps) : 0;
    m_time = 0;
    m_index = 0;
    m_playing = true;
    ShowFrame();
}

Ref<Sprite> CSpriteAnimationGroup::mMainPic() const { return m_main ? m_main->Get<Sprite>() : nullptr; }

void CSpriteAnimationGroup::OnFrame() {
    if (!m_playing || !m_main || m_main->Frames().empty() || m_interval <= 0) return;
    m_time += World::RealFrameTime();
    if (m_time <= m_interval) return;
    // A long frame still moves on by one picture only: at an interval of 0.1, a time of 0.25
    // leaves 0.05.
    m_time = std::fmod(m_time - m_interval, m_interval);
    if (++m_index >= static_cast<int>(m_main->Frames().size())) {
        m_index = 0;
        m_playing = m_main->Loops();
        // Returns before ShowFrame, so the last picture stays up although the index is back at 0.
        if (!m_playing) return;
    }
    ShowFrame();
}

void CSpriteAnimationGroup::ShowFrame() {
    for (const auto& layer : m_layers) {
        const auto sprite = layer ? layer->Get<Sprite>() : nullptr;
        if (!sprite || !sprite->Object().IsSelfActive()) continue;
        const auto& frames = layer->Frames();
        const auto place = static_cast<size_t>(m_index);
        const std::string picture = place < frames.size() ? frames[place] : "";
        if (!picture.empty()) {
            sprite->SetAlpha(1);
            sprite->SetPicture(picture);
        } else if (!m_alwaysShown) {
            // Hidden by alpha, not by switching the object off: the check above skips inactive
            // layers, which would then never come back.
            sprite->SetAlpha(0);
        }
        if (m_natural) sprite->MakeNatural();
    }
}
