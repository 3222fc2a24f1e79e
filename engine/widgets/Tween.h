#pragma once
// Components that change a value of their object over time. A new one does nothing until it is played. At the
// end it writes the exact end value, switches itself off and only then calls back, so that a handler can
// start the next leg on the same tween. It rests while its object is hidden, and ends silently with it.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

enum class TweenStyle { Once, Loop, PingPong };
ENGINE_ENUM(TweenStyle, "once", "loop", "ping-pong");
enum class Ease { Linear, EaseIn, EaseOut, EaseInOut, OutCircular, Spring, Curve };
ENGINE_ENUM(Ease, "linear", "ease-in", "ease-out", "ease-in-out", "out-circular", "spring", "curve");

// A smooth curve through keys, each with the slopes of its arrival and departure. Templates write the four
// numbers of each key, with semicolons between the keys: "0,0,0,2; 1,1,0,0".
struct CurveKey {
    float time, value, slopeIn, slopeOut;
};
using TweenCurve = std::vector<CurveKey>;
float Evaluate(const TweenCurve& curve, float time);
void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(TweenCurve)>& set);
std::string WriteValueOf(const TweenCurve& curve);

class Tween : public Component {
public:
    static void Describe(Description<Tween>& type);

    CallbackList onFinished;

    float duration = 1, delay = 0;  // seconds
    TweenStyle style = TweenStyle::Once;
    Ease ease = Ease::Linear;
    TweenCurve curve;      // for Ease::Curve
    bool realTime = true;  // not slowed by the time scale

    void PlayForward();  // from where it stands; at the end there is nothing to do
    void PlayBackward();
    void Rewind();  // to the value `from`, at once
    void Restart() {
        Rewind();
        PlayForward();
    }
    void Stop();  // stays where it is and calls nobody
    void JumpTo(float factor);
    float Factor() const { return m_factor; }  // exactly 0 at the start and 1 at the end
    bool IsPlaying() const { return m_direction != 0; }

    void OnFrame() override;

protected:
    virtual void Apply(float factor) = 0;  // 0..1, eased; may overshoot in between
    void OnStart() override;

private:
    void Play(int direction);
    float Eased() const;
    float m_factor = 0, m_waited = 0;
    int m_direction = 0;
    bool m_plays = false;  // by itself, once it is shown
};

class TweenPosition final : public Tween {
public:
    static void Describe(Description<TweenPosition>& type);
    Vec3 from, to;
    bool inWorld = false;
    void Run(Vec3 aFrom, Vec3 aTo,
             float seconds);  // from the beginning; an equal start and end is done next frame
private:
    void Apply(float factor) override;
};

class TweenScale final : public Tween {
public:
    static void Describe(Description<TweenScale>& type);
    Vec3 from{1, 1, 1}, to{1, 1, 1};

private:
    void Apply(float factor) override;
};

class TweenRotation final : public Tween {
public:
    static void Describe(Description<TweenRotation>& type);
    Vec3 from, to;

private:
    void Apply(float factor) override;
};

class TweenAlpha final : public Tween {  // of a panel if there is one, else of a widget
public:
    static void Describe(Description<TweenAlpha>& type);
    float from = 1, to = 1;

private:
    void Apply(float factor) override;
};

class TweenColor final : public Tween {
public:
    static void Describe(Description<TweenColor>& type);
    Color from, to;

private:
    void Apply(float factor) override;
};

// A tap on this object plays the tweens of another one.
class TweenOnClick final : public Component {
public:
    static void Describe(Description<TweenOnClick>& type);
    Ref<SceneObject> target;
    bool backward = false;

private:
    friend class WidgetEvents;
    void Play();
};
