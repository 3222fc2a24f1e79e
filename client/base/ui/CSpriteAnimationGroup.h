#pragma once
// Plays the layers of a figure together: all of them show the same frame, at the pace of the slowest.
#include <string>
#include <vector>

#include "engine/widgets/SpriteAnimation.h"

// One layer. It moves only as its group tells it; alone it plays like any animation.
class UISpriteAnimation3 final : public SpriteAnimation {
public:
    static void Describe(Description<UISpriteAnimation3>& type) { type.Base<SpriteAnimation>(); }

private:
    friend class CSpriteAnimationGroup;
    void FillUp(size_t count);
    void OnFrame() override;
    bool m_grouped = false;
};

class CSpriteAnimationGroup final : public Component {
public:
    void ResetAndSyncPlay();  // after a layer has come, gone, or got another atlas or pose
    void Play() { m_playing = true; }
    void Pause() { m_playing = false; }
    bool IsPlaying() const { return m_playing; }
    int Index() const { return m_index; }
    void SetFramesPerSecond(int fps) { m_fps = fps; }  // the most; slower layers slow it down
    void SetNeedAlwaysShown(bool always) {
        m_alwaysShown = always;
    }  // also in frames that a layer hasn't got
    void SetNeedMakePixelPerfect(bool natural) { m_natural = natural; }
    Ref<Sprite> mMainPic() const;  // of the layer with the most frames

    void OnFrame() override;

private:
    void ShowFrame();
    std::vector<Ref<UISpriteAnimation3>> m_layers;
    Ref<UISpriteAnimation3> m_main;
    int m_fps = 30;
    float m_interval = 1.f / 30;
    float m_time = 0;
    int m_index = 0;
    bool m_playing = true, m_natural = true, m_alwaysShown = false;
};
