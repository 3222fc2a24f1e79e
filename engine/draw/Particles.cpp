/*
 * Lets copies of one atlas picture fly out of the widget's rectangle, each with its own random
 * life, way, size and turn. Emit fixes these numbers at birth; OnFrame moves the clock on, drops
 * those whose life is over and lets out new ones. Draw works out place, size and colour from the
 * age alone and changes no state.
 */
#include "engine/draw/Particles.h"

#include <numbers>

#include "engine/core/World.h"

static const TypeName<Particles> kName;

// The first limit holds for one object, the second for all of them together in a frame.
constexpr size_t kMostFlying = 2000, kMostTogether = 50000;
constexpr float kRadians = std::numbers::pi_v<float> / 180;

// A single number stands for both ends: "3" gives 3 to 3, while "1,5" gives 1 to 5.
void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(Range)>& set) {
    if (text.find(',') == text.npos) {
        const auto both = static_cast<float>(detail::ReadNumber(text));
        set({both, both});
    } else {
        const Vec3 ends = detail::ReadPoint(text);
        set({ends.x, ends.y});
    }
}
std::string WriteValueOf(const Range& range) { return WriteValue(Vec2{range.from, range.to}); }

void Particles::Describe(Description<Particles>& type) {
    type.Base<Sprite>();
    type.Field("shader", &Particles::m_ownMaterial);
    type.Field("rate", &Particles::m_rate);
    type.Field("burst", &Particles::m_burst);
    type.Field("duration", &Particles::m_duration);
    type.Field("pace", &Particles::m_pace);
    type.Field("life", &Particles::m_life);
    type.Field("way", &Particles::m_way);
    type.Field("speed", &Particles::m_speed);
    type.Field("pull", &Particles::m_pull);
    type.Field("start-size", &Particles::m_startSize);
    type.Field("end-size", &Particles::m_endSize);
    type.Field("turn", &Particles::m_turn);
    type.Field("spin", &Particles::m_spin);
    type.Field("fade-in", &Particles::m_fadeIn);
    type.Field("fade-out", &Particles::m_fadeOut);
    type.Field("end-color", &Particles::m_endColor);
}

void Particles::OnEnable() {
    Sprite::OnEnable();
    Restart();
}

void Particles::Restart() {
    m_flying.clear();
    m_time = 0;
    // The burst is only owed here; the next OnFrame lets it out.
    m_due = static_cast<float>(m_burst);
    Changed();
}

Particles::Particles() {
    static unsigned count = 0;
    m_random.seed(++count);  // neighbours look different, and every run of the program alike
}

// A draw of 0.25 from 10 to 20 gives 12.5. Ends in reverse order work as well.
float Particles::Pick(Range range) {
    return std::uniform_real_distribution(0.0f, 1.0f)(m_random) * (range.to - range.from) + range.from;
}

void Particles::Emit() {
    const Rect place = LocalRect();
    const float way = Pick(m_way) * kRadians;
    // Braces are evaluated from left to right, so the random numbers are drawn in this order;
    // moving a field changes how every effect looks. The least life of 0.01 keeps Draw from
    // dividing by zero.
    m_flying.push_back({.born = m_time,
                        .life = std::max(Pick(m_life), 0.01f),
                        .size = Pick(m_startSize),
                        .turn = Pick(m_turn),
                        .spin = Pick(m_spin),
                        .from = {Pick({place.left, place.right}), Pick({place.bottom, place.top})},
                        .speed = Vec2{std::cos(way), std::sin(way)} * Pick(m_speed)});
}

void Particles::OnFrame() {
    const float step = World::FrameTime() * std::max(m_pace, 0.0f);
    m_time += step;
    // Done before new ones start, so that in Draw the age stays below the life.
    std::erase_if(m_flying, [&](const One& one) { return m_time - one.born >= one.life; });
    // The fraction is carried over: a rate of 10 with a step of 0.25 owes 2.5, so two start and
    // 0.5 waits. A duration of 0 or less never ends.
    if (m_duration <= 0 || m_time <= m_duration) m_due += m_rate * step;
    m_due = std::min(m_due, static_cast<float>(kMostFlying));
    static double frame = -1;
    static size_t others = 0;  // in this frame
    // The first object to see a new time starts the sum anew; those after it in the same frame add
    // to it.
    if (std::exchange(frame, World::RealTime()) != World::RealTime()) others = 0;
    // m_due falls even when there is no room, so what is refused is dropped and doesn't come later
    // in a rush.
    for (; m_due >= 1; --m_due)
        if (m_flying.size() < kMostFlying && others + m_flying.size() < kMostTogether) Emit();
    others += m_flying.size();
    if (!m_flying.empty()) Changed();
}

void Particles::Draw(Quads& quads) const {
    const AtlasPicture* picture = PictureData();
    if (!picture || !GetAtlas()->GetSheet()->texture || m_flying.empty()) return;
    const Atlas::Sheet& sheet = *GetAtlas()->GetSheet();
    const TexturePtr& texture = sheet.TextureOf(*picture);
    quads.Use(texture, m_ownMaterial ? m_ownMaterial : GetAtlas()->GetMaterial());

    // What is left of the picture after trimming, around its middle.
    const float left = picture->marginLeft - picture->FullWidth() / 2.0f;
    const float bottom = picture->marginBottom - picture->FullHeight() / 2.0f;
    // With a full width of 100, a left margin of 10 and a width of 60, this reaches from -40 to
    // 20.
    const Rect place{left, bottom, left + picture->width, bottom + picture->height};
    const Rect source = sheet.InTexture(*texture, picture->Place());

    for (const One& one : m_flying) {
        const auto age = static_cast<float>(m_time - one.born);
        const float done = age / one.life;
        // Computed from the start instead of summed up, so the path doesn't depend on the frame
        // rate. A pull of -100 has moved it by -200 after 2 seconds.
        const Vec2 middle = one.from + one.speed * age + m_pull * (age * age / 2);
        // The end size is a factor: 0.5 gives 0.75 of the start size at half the life.
        const float size = one.size * (1 + (m_endSize - 1) * done);
        const float turn = (one.turn + one.spin * age) * kRadians;
        // Sine and cosine already carry the size, so one transform both turns and scales.
        const float x = std::cos(turn) * size, y = std::sin(turn) * size;
        const Transform toWidget{x, y, -y, x, middle.x, middle.y};

        const auto mixed = [&](float end) { return 1 + (end - 1) * done; };
        Color color = GetColor() * Color{mixed(m_endColor.r), mixed(m_endColor.g), mixed(m_endColor.b),
                                         mixed(m_endColor.a)};
        // With a fade of 0 the condition is false and nothing is divided by it. In a short life
        // both fades may apply at once and multiply.
        if (age < m_fadeIn) color.a *= age / m_fadeIn;
        if (one.life - age < m_fadeOut) color.a *= (one.life - age) / m_fadeOut;
        const uint32_t packed = PackColor(color);
        quads.Add({{toWidget.Point({place.left, place.bottom}), {source.left, source.bottom}, packed},
                   {toWidget.Point({place.right, place.bottom}), {source.right, source.bottom}, packed},
                   {toWidget.Point({place.right, place.top}), {source.right, source.top}, packed},
                   {toWidget.Point({place.left, place.top}), {source.left, source.top}, packed}});
    }
}
