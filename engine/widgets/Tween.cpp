/*
 * Moves a factor between 0 and 1 over time and hands its eased form to Apply, through which each
 * kind of tween writes its own property. Play sets the direction, OnFrame first uses up the delay
 * and then advances the factor, and Eased shapes it. Only a tween that runs once reaches
 * onFinished; the other styles go on until stopped.
 */
#include "engine/widgets/Tween.h"

#include <array>
#include <cmath>
#include <utility>

#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Widget.h"

static const TypeName<TweenPosition> kPosition;
static const TypeName<TweenScale> kScale;
static const TypeName<TweenRotation> kRotation;
static const TypeName<TweenAlpha> kAlpha;
static const TypeName<TweenColor> kColor;
static const TypeName<TweenOnClick> kOnClick;

namespace {

constexpr float kPi = 3.14159265f;
constexpr float kWhole = 0.9999f;  // so that the rounding of many small steps costs no frame

// Weighting both ends, rather than adding a difference to the first, gives exactly `from` at 0 and
// exactly `to` at 1.
template <class V>
V Between(const V& from, const V& to, float factor) {
    return from * (1 - factor) + to * factor;
}

template <>
Color Between(const Color& from, const Color& to, float factor) {
    const auto mix = [&](float a, float b) { return Between(a, b, factor); };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

}  // namespace

// --- Curves

float Evaluate(const TweenCurve& curve, float time) {
    // An empty curve is a straight line. Before the first key and after the last one, the value of
    // that key holds.
    if (curve.empty()) return time;
    if (time <= curve.front().time) return curve.front().value;
    for (size_t i = 1; i < curve.size(); ++i) {
        const CurveKey &a = curve[i - 1], &b = curve[i];
        // Passing over every key that isn't later than the time also keeps the span above zero
        // when two keys share a time.
        if (time >= b.time) continue;
        const float span = b.time - a.time, t = (time - a.time) / span, u = 1 - t;
        // A cubic Hermite curve; the slopes are per unit of time and so are scaled by the span.
        // For "0,0,0,2; 1,1,0,0" at 0.5, the second value gives 0.5 and the first slope 0.25,
        // together 0.75.
        return a.value * u * u * (1 + 2 * t) + b.value * t * t * (3 - 2 * t) + a.slopeOut * span * t * u * u -
               b.slopeIn * span * t * t * u;
    }
    return curve.back().value;
}

void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(TweenCurve)>& set) {
    TweenCurve curve;
    for (std::string_view rest = text; !rest.empty();) {
        std::string_view key = rest.substr(0, rest.find(';'));
        // The last key has no semicolon after it, so the cut is limited to what is left.
        rest.remove_prefix(std::min(key.size() + 1, rest.size()));
        std::array<float, 4> numbers{};
        for (float& number : numbers) {
            if (key.empty()) detail::BadValue(text, "a curve: time,value,slope in,slope out; …");
            const std::string_view part = key.substr(0, key.find(','));
            number = static_cast<float>(detail::ReadNumber(part));
            key.remove_prefix(std::min(part.size() + 1, key.size()));
        }
        curve.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
    }
    set(std::move(curve));
}

std::string WriteValueOf(const TweenCurve& curve) {
    std::string text;
    for (const CurveKey& key : curve)
        text += fmt::format("{}{},{},{},{}", text.empty() ? "" : "; ", key.time, key.value, key.slopeIn,
                            key.slopeOut);
    return text;
}

// --- Tween

void Tween::Describe(Description<Tween>& type) {
    type.Field("duration", &Tween::duration);
    type.Field("delay", &Tween::delay);
    type.Field("repeats", &Tween::style);
    type.Field("ease", &Tween::ease);
    type.Field("curve", &Tween::curve);
    type.Field("real-time", &Tween::realTime);
    type.Field("plays", &Tween::m_plays);
    type.Field("finished", &Tween::onFinished);
}

void Tween::OnStart() {
    // A tween that code has already started or moved before its first frame is left as it is.
    if (m_plays && m_direction == 0 && m_factor == 0) PlayForward();
}

void Tween::PlayForward() { Play(1); }
void Tween::PlayBackward() { Play(-1); }

void Tween::Play(int direction) {
    const float end = direction > 0 ? 1 : 0;
    // One that runs once and already stands at its end stays stopped, and onFinished isn't called.
    // A loop or ping-pong starts from there all the same.
    m_direction = m_factor == end && style == TweenStyle::Once ? 0 : direction;
    SetEnabled(true);
}

void Tween::Rewind() {
    // The delay counts anew after a rewind, whereas Stop followed by a play resumes the wait where
    // it was.
    m_waited = 0;
    JumpTo(0);
}

void Tween::Stop() { m_direction = 0; }

void Tween::JumpTo(float factor) {
    m_factor = Clamp01(factor);
    Apply(Eased());
}

void Tween::OnFrame() {
    if (m_direction == 0) return;
    const float seconds = realTime ? World::RealFrameTime() : World::FrameTime();
    // The frame that completes the delay doesn't move the factor yet, and its surplus time is
    // dropped.
    if (m_waited < delay * kWhole) {
        m_waited += seconds;
        return;
    }
    // A duration of 0.5 with frames of 0.1 gives steps of 0.2, so five frames. Without a duration
    // a single step covers the whole way.
    const float step = duration > 0 ? seconds / duration : 1;
    m_factor += step * static_cast<float>(m_direction);
    const bool isOver = m_direction > 0 ? m_factor > kWhole : m_factor < 1 - kWhole;
    if (!isOver) return Apply(Eased());
    if (style == TweenStyle::Loop) {
        // Carries the surplus into the next round, so that the loop keeps its pace: 1.05 becomes
        // 0.05, and backwards -0.05 becomes 0.95. The clamp catches 0.99995, which would fall
        // below zero, and very long frames.
        m_factor = std::clamp(m_factor - static_cast<float>(m_direction), 0.0f, 1.0f);
        return Apply(Eased());
    }
    m_factor = m_direction > 0 ? 1 : 0;
    if (style == TweenStyle::PingPong) {
        // Turns around at the exact end without waiting for the delay again.
        m_direction = -m_direction;
        return Apply(Eased());
    }
    Apply(Eased());
    // Direction and delay are reset before the call, because a handler may play this tween again
    // and a later reset would stop it.
    m_direction = 0;
    m_waited = 0;
    onFinished();
}

float Tween::Eased() const {
    const float t = m_factor;
    // Comes before the test for the ends, since a curve may begin and end at values other than 0
    // and 1.
    if (ease == Ease::Curve) return Evaluate(curve, t);
    // The formulas below could miss the ends by a rounding error.
    if (t <= 0 || t >= 1) return t;
    switch (ease) {
        case Ease::EaseIn:
            return 1 - std::cos(t * kPi / 2);
        case Ease::EaseOut:
            return std::sin(t * kPi / 2);
        case Ease::EaseInOut:
            return (1 - std::cos(t * kPi)) / 2;
        case Ease::OutCircular:
            return std::sqrt(t * (2 - t));
        // A swing that fades as `left` shrinks, added to the straight way. It overshoots: halfway
        // it is already at about 1.05.
        case Ease::Spring: {
            const float left = 1 - t;
            return (std::sin(t * kPi * (0.2f + 2.5f * t * t * t)) * std::pow(left, 2.2f) + t) *
                   (1 + 1.2f * left);
        }
        default:
            return t;
    }
}

// --- What they change

void TweenPosition::Describe(Description<TweenPosition>& type) {
    type.Base<Tween>();
    type.Field("from", &TweenPosition::from);
    type.Field("to", &TweenPosition::to);
    type.Field("in-world", &TweenPosition::inWorld);
}

void TweenPosition::Run(Vec3 aFrom, Vec3 aTo, float seconds) {
    from = aFrom;
    to = aTo;
    // Equal ends still run through OnFrame, so onFinished comes as usual, after the delay if there
    // is one.
    duration = from == to ? 0 : seconds;
    Restart();
}

void TweenPosition::Apply(float factor) {
    const Vec3 place = Between(from, to, factor);
    if (inWorld)
        Object().SetWorldPosition(place);
    else
        Object().SetPosition(place);
}

void TweenScale::Describe(Description<TweenScale>& type) {
    type.Base<Tween>();
    type.Field("from", &TweenScale::from);
    type.Field("to", &TweenScale::to);
}

void TweenScale::Apply(float factor) { Object().SetScale(Between(from, to, factor)); }

void TweenRotation::Describe(Description<TweenRotation>& type) {
    type.Base<Tween>();
    type.Field("from", &TweenRotation::from);
    type.Field("to", &TweenRotation::to);
}

// Each angle is blended as a plain number: from 350 to 10 it passes 180 and doesn't take the short
// way round.
void TweenRotation::Apply(float factor) { Object().SetRotation(Between(from, to, factor)); }

void TweenAlpha::Describe(Description<TweenAlpha>& type) {
    type.Base<Tween>();
    type.Field("from", &TweenAlpha::from);
    type.Field("to", &TweenAlpha::to);
}

void TweenAlpha::Apply(float factor) {
    const float alpha = Between(from, to, factor);
    // With neither a panel nor a widget the tween still runs and finishes, but changes nothing.
    if (const auto panel = Get<Panel>())
        panel->SetAlpha(alpha);
    else if (const auto widget = Get<Widget>())
        widget->SetAlpha(alpha);
}

void TweenColor::Describe(Description<TweenColor>& type) {
    type.Base<Tween>();
    type.Field("from", &TweenColor::from);
    type.Field("to", &TweenColor::to);
}

void TweenColor::Apply(float factor) {
    if (const auto widget = Get<Widget>()) widget->SetColor(Between(from, to, factor));
}

// --- TweenOnClick

void TweenOnClick::Describe(Description<TweenOnClick>& type) {
    type.Field("target", &TweenOnClick::target);
    type.Field("backward", &TweenOnClick::backward);
}

void TweenOnClick::Play() {
    if (!target) return;
    // Goes through a copy, so that components added or removed while tweens start can't upset the
    // loop. All tweens on the target are played, whatever they change.
    for (Component* component : std::vector(target->Components()))
        if (auto* tween = dynamic_cast<Tween*>(component))
            backward ? tween->PlayBackward() : tween->PlayForward();
}
