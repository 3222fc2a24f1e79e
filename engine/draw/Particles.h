#pragma once
// Small copies of a picture that fly out of the widget's rectangle and fade: sparks, petals, snow. They begin
// anew whenever the widget is shown.
#include <random>

#include "engine/draw/Sprite.h"

// Two ends between which each particle gets a value of its own; in templates "0.5,2", or "1" for all.
struct Range {
    float from = 0, to = 0;
    bool operator==(const Range&) const = default;
};
void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(Range)>& set);
std::string WriteValueOf(const Range& range);

class Particles final : public Sprite {
public:
    static void Describe(Description<Particles>& type);
    Particles();

    void SetStartSize(float size) { m_startSize = {size, size}; }  // of those to come; 1 is the picture's own
    void SetPace(float pace) { m_pace = pace; }                    // 2 lets everything happen twice as fast
    void Restart();
    size_t Count() const { return m_flying.size(); }

    Vec2 NaturalSize() const override { return {}; }  // they come from one point
    void Draw(Quads& quads) const override;
    void OnFrame() override;

private:
    struct One {
        double born;
        float life, size, turn, spin;
        Vec2 from, speed;
    };
    void OnEnable() override;
    void Emit();
    float Pick(Range range);

    MaterialPtr m_ownMaterial;  // that of the atlas without one
    float m_rate = 20, m_duration = 0, m_pace = 1, m_fadeIn = 0, m_fadeOut = 0, m_endSize = 1;
    int m_burst = 0;
    Range m_life{1, 1}, m_speed{50, 50}, m_way{0, 360}, m_startSize{1, 1}, m_turn, m_spin;
    Vec2 m_pull;
    Color m_endColor{1, 1, 1, 0};

    double m_time = 0;  // since it began
    float m_due = 0;    // particles that are still to come
    std::vector<One> m_flying;
    std::minstd_rand m_random;
};
