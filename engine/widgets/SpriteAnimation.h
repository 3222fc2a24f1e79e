#pragma once
// Plays the pictures of a sprite's atlas whose names begin with a prefix, in their order.
#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/draw/Sprite.h"

class SpriteAnimation : public Component {
public:
    static void Describe(Description<SpriteAnimation>& type);

    const std::string& Prefix() const { return m_prefix; }
    void SetPrefix(std::string prefix);  // finds the frames at once
    void RebuildFrames();                // after another atlas came
    const std::vector<std::string>& Frames() const { return *m_frames; }
    int FramesPerSecond() const { return m_fps; }
    void SetFramesPerSecond(int fps) { m_fps = fps; }
    bool Loops() const { return m_loops; }
    void SetLoops(bool loops) { m_loops = loops; }
    void SetBackToFirst(bool back) { m_backToFirst = back; }  // at the end, instead of the last frame

    bool IsPlaying() const { return m_playing; }  // also without any frames, which never end
    void Play() { m_playing = true; }
    void Pause() { m_playing = false; }
    void Restart();  // plays from the first frame, and shows it
    int Index() const { return m_index; }
    void SetIndex(int index);

    void OnFrame() override;

protected:
    static inline const auto kNone = std::make_shared<const std::vector<std::string>>();
    void OnStart() override;
    virtual void ShowFrame();
    virtual float Interval() const {
        return m_fps < 1 ? 0 : 1.0f / static_cast<float>(m_fps);
    }  // 0 stands still
    Ref<Sprite> m_sprite;
    Ref<Atlas> m_atlas;  // that the frames are from
    std::shared_ptr<const std::vector<std::string>> m_frames = kNone;
    std::string m_prefix;
    int m_fps = 30;
    int m_index = 0;
    float m_time = 0;
    bool m_loops = true, m_natural = true, m_playing = true, m_backToFirst = false;
};
