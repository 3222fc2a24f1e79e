/*
 * Runs movements by a hidden component that is put on the target when the first one is asked for.
 * Value and Path each become a track: a curve measured once, a speed and the callbacks. On each
 * frame a track adds speed times real time to the way it has gone, asks its curve for the place
 * there and passes that to the object or to the caller. Shaking is kept apart from the tracks and
 * laid over whatever position they leave.
 */
#include "engine/widgets/Motion.h"

#include <utility>

#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/widgets/Tween.h"

namespace {

// A Catmull-Rom curve through all points; the ends continue as if mirrored.
class Curve {
public:
    // Measures the curve as 32 straight pieces between each two points and sums them up. Three
    // points give 64 pieces and 65 entries, the first being 0; one point or none leaves just that
    // 0 and so a length of 0.
    explicit Curve(std::vector<Vec3> points) : m_points(std::move(points)) {
        m_lengths.push_back(0);
        for (int i = 1; i <= Pieces(); ++i)
            m_lengths.push_back(m_lengths.back() + (PieceEnd(i) - PieceEnd(i - 1)).Length());
    }
    float Length() const { return m_lengths.back(); }
    Vec3 At(float way) const {
        if (m_points.empty()) return {};
        // This also catches a curve of a single point, which must not reach Point, as that needs
        // two. Below the full length, the search that follows always finds an entry greater than
        // `way`.
        if (way >= Length()) return m_points.back();
        const auto next = std::upper_bound(m_lengths.begin(), m_lengths.end(), way);
        if (next == m_lengths.begin()) return m_points.front();
        const int piece = static_cast<int>(next - m_lengths.begin());
        // Two points 64 units apart give pieces of 2 units. For a way of 5 the next end is 6, at
        // index 3, so `first` is 4, `part` is 0.5 and the place is 2.5 / 32 between the points.
        const float first = *(next - 1), part = (way - first) / (*next - first);
        return Point((static_cast<float>(piece - 1) + part) / kPieces);
    }

private:
    static constexpr int kPieces = 32;  // between two points

    int Pieces() const { return std::max(static_cast<int>(m_points.size()) - 1, 0) * kPieces; }
    Vec3 PieceEnd(int piece) const { return Point(static_cast<float>(piece) / kPieces); }
    Vec3 Key(int index) const {
        const int last = static_cast<int>(m_points.size()) - 1;
        if (index < 0) return m_points[0] * 2 - m_points[1];
        if (index > last) return m_points[last] * 2 - m_points[last - 1];
        return m_points[index];
    }
    // The whole part of `place` is the key before it.
    Vec3 Point(float place) const {
        // Held to the last pair of points, so that the very end is reached there with t = 1
        // instead of starting a pair that does not exist.
        const int key = std::clamp(static_cast<int>(place), 0, static_cast<int>(m_points.size()) - 2);
        const float t = place - static_cast<float>(key);
        const Vec3 a = Key(key - 1), b = Key(key), c = Key(key + 1), d = Key(key + 2);
        return b + ((c - a) + ((a * 2 - b * 5 + c * 4 - d) + (b * 3 - c * 3 + d - a) * t) * t) * (t / 2);
    }

    std::vector<Vec3> m_points;
    std::vector<float> m_lengths;  // up to the end of each piece
};

struct Track {
    Curve curve;
    float speed;
    bool moves;  // the target itself
    Action<Vec3> value;
    Callback done, update, start;
    float way = 0;
    bool started = false, stopped = false;
};

// Sits on the target while something moves it.
class Mover final : public Component {
public:
    void Add(Track track) { m_tracks.push_back(std::make_shared<Track>(std::move(track))); }
    void Shake(Vec3 amount, float seconds);
    void Stop();
    bool HasDone() const {
        return std::any_of(m_tracks.begin(), m_tracks.end(),
                           [](const auto& track) { return bool(track->done); });
    }
    void OnFrame() override;

private:
    void Step(Track& track);
    void StepShake();

    std::vector<std::shared_ptr<Track>> m_tracks;
    Vec3 m_amount, m_rest, m_shaken;  // where it belongs, and where the shaking put it
    float m_shakes = 0, m_shakeTime = 0;
};

void Mover::OnFrame() {
    // Callbacks may add tracks or call Stop, which clears the list, so the loop runs over a copy
    // whose shared pointers keep the tracks alive. A track added now takes its first step on the
    // next frame.
    const auto tracks = m_tracks;
    for (const auto& track : tracks)
        if (!track->stopped) Step(*track);
    std::erase_if(m_tracks, [](const auto& track) { return track->stopped; });
    // After the tracks, so that a path moves the place of rest and the shaking is added on top of
    // it.
    if (Alive() && m_shakes > 0) StepShake();
}

void Mover::Step(Track& track) {
    if (!std::exchange(track.started, true)) track.start();
    // The start callback may have stopped this track or ended the target; the same is asked again
    // before `done`.
    if (track.stopped || !Alive()) return;
    track.way += track.speed * World::RealFrameTime();
    // Rounding costs no frame.
    const bool isOver = !(track.speed > 0) || !(track.way < track.curve.Length() * 0.9999f);
    const Vec3 place = track.curve.At(isOver ? track.curve.Length() : track.way);
    if (track.moves) Object().SetPosition(place);
    track.value(place);
    track.update();
    if (!isOver || track.stopped || !Alive()) return;
    track.stopped = true;
    track.done();
}

void Mover::Shake(Vec3 amount, float seconds) {
    // Only when no shaking runs, or else a displaced position would be taken for the place of
    // rest.
    if (m_shakes <= 0) m_rest = m_shaken = Object().Position();
    m_amount = amount;
    m_shakes = m_shakeTime = seconds;
}

void Mover::StepShake() {
    if (Object().Position() != m_shaken) m_rest = Object().Position();  // something else has moved it
    m_shakes -= World::RealFrameTime();
    // The reach shrinks evenly with the time left: an amount of 10 allows up to 5 either way at
    // half time. The divisor is above zero here, because a shake of 0 seconds never gets to this
    // step.
    const auto offset = [&](float most) { return RandomFloat(-1, 1) * most * m_shakes / m_shakeTime; };
    m_shaken =
        m_shakes > 0 ? m_rest + Vec3(offset(m_amount.x), offset(m_amount.y), offset(m_amount.z)) : m_rest;
    Object().SetPosition(m_shaken);
}

void Mover::Stop() {
    for (const auto& track : m_tracks) track->stopped = true;
    m_tracks.clear();
    // If something else has moved the object since the last shake, its new position stands.
    if (m_shakes > 0 && Object().Position() == m_shaken) Object().SetPosition(m_rest);
    m_shakes = 0;
}

}  // namespace

void Motion::Value(Ref<SceneObject> target, Vec3 from, Vec3 to, float speed, Action<Vec3> update,
                   Callback done, Callback start) {
    target->GetOrAdd<Mover>()->Add(
        {Curve({from, to}), speed, false, std::move(update), std::move(done), {}, std::move(start)});
}

void Motion::Path(Ref<SceneObject> target, std::vector<Vec3> points, float speed, Callback done,
                  Callback update, Callback start) {
    // The target jumps to the first point at once, before `start` is called. Without points it
    // stays where it is, and `done` comes on its first step.
    if (!points.empty())
        target->SetPosition(points.front());
    else
        points.push_back(target->Position());
    target->GetOrAdd<Mover>()->Add(
        {Curve(std::move(points)), speed, true, {}, std::move(done), std::move(update), std::move(start)});
}

float Motion::PathLength(const std::vector<Vec3>& points) { return Curve(points).Length(); }

void Motion::Shake(Ref<SceneObject> target, Vec3 amount, float seconds) {
    target->GetOrAdd<Mover>()->Shake(amount, seconds);
}

void Motion::Stop(Ref<SceneObject> target) {
    if (const auto mover = target ? target->Get<Mover>() : nullptr) mover->Stop();
}

bool Motion::IsMoving(Ref<SceneObject> target) {
    if (!target) return false;
    for (const auto& mover : target->GetAllBelow<Mover>())
        if (mover->HasDone()) return true;
    for (const auto& tween : target->GetAllBelow<Tween>())
        if (!tween->onFinished.Empty()) return true;
    return false;
}

Vec3 Motion::EaseTowards(Vec3 from, Vec3 goal, float strength) {
    // The exponent makes the pace independent of the frame rate: at strength 8, one step of 0.1 s
    // covers 55% of the way, just as two of 0.05 s do. Within 0.1 units it returns the goal
    // itself, so callers may compare for equality to see the end.
    const Vec3 next = from + (goal - from) * (1 - std::exp(-strength * World::RealFrameTime()));
    return (goal - next).LengthSquared() < 0.01f ? goal : next;
}
