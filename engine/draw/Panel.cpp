/*
 * Collects the quads of a panel's widgets in drawing order and makes them anew only after a
 * change. Widgets come and go through Enter and Leave, which merely mark the list; Build then
 * sorts it, lets the visible widgets draw into m_quads and moves their corners into panel points.
 * The panels share g_panels and the corner total g_corners: InOrder counts the total afresh from
 * the panels it lists, and Build takes its own share out and puts the new one in. RenewOne picks a
 * panel with old textures or missing widgets and has it built again or emptied.
 */
#include "engine/draw/Panel.h"

#include <limits>
#include <tuple>

#include "engine/core/World.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/draw/Widget.h"

namespace {

std::vector<Panel*> g_panels;  // the active ones

// That is 524288 corners, or 131072 quads of four.
constexpr ptrdiff_t kMostCorners = 1 << 19;  // of all that is drawn; few bytes may ask for gigabytes of them
ptrdiff_t g_corners = 0;

bool (*g_isOld)(const Texture&) = [](const Texture&) { return false; };

bool ShowOld(const Quads& quads) {
    return std::ranges::any_of(quads.runs,
                               [](const Quads::Run& run) { return run.texture && g_isOld(*run.texture); });
}

// So that what finds no room again doesn't cost much. Each world begins its time anew.
bool IsLongAgo(double time) { return std::abs(World::RealTime() - time) >= 1; }

}  // namespace

static const TypeName<Panel> kName("panel");

void Panel::Describe(Description<Panel>& type) {
    type.Field("depth", &Panel::m_depth);
    type.Field("alpha", &Panel::m_alpha);
    type.Field("size", &Panel::ClipSize, &Panel::SetSizeField);  // a panel with a size clips
    type.Field("clips", &Panel::m_clips);
    type.Field("clip-center", &Panel::m_clipCenter);
    type.Field("clip-offset", &Panel::m_clipOffset);
    type.Field("softness", &Panel::m_clipSoftness);
}

Panel::Panel()
    : m_made([] {
          static uint32_t count = 0;
          return ++count;
      }()) {}

// Only the described field comes through here and switches clipping on; SetClipSize leaves m_clips
// as it is.
void Panel::SetSizeField(Vec2 size) {
    m_clipSize = size;
    m_clips = true;
}

// The factors multiply up the chain: 0.5 within a panel of 0.5 gives 0.25.
float Panel::FullAlpha() const { return m_outer ? m_alpha * m_outer->FullAlpha() : m_alpha; }

Rect Panel::ClipRect() const {
    const Vec2 center = m_clipCenter + m_clipOffset, half = m_clipSize / 2;
    return {center.x - half.x, center.y - half.y, center.x + half.x, center.y + half.y};
}

// Each panel on the way up converts the world point into its own points, so nested panels may be
// scaled or moved against each other.
bool Panel::ShowsPoint(Vec2 worldPoint) const {
    if (m_clips && !ClipRect().Contains(Object().FromWorld(worldPoint))) return false;
    return !m_outer || m_outer->ShowsPoint(worldPoint);
}

// Sorted by the stage's order, then full depth, then age, so that equal depths keep a steady
// order. The list is static: the next call overwrites what the reference shows.
const std::vector<Panel*>& Panel::InOrder() {
    static std::vector<Panel*> ordered;
    using Key = std::tuple<int, int, uint32_t, Panel*>;
    static std::vector<Key> keys;
    keys.clear();
    for (Panel* panel : g_panels)
        if (const Stage* stage = panel->m_stage.Get(); stage && stage->Active())
            keys.emplace_back(stage->Order(), panel->FullDepth(), panel->m_made, panel);
    std::sort(keys.begin(), keys.end());
    ordered.clear();
    for (const Key& key : keys) ordered.push_back(std::get<Panel*>(key));
    g_corners = 0;
    for (const Panel* panel : ordered) g_corners += std::ssize(panel->m_quads.vertices);
    return ordered;
}

bool Panel::IsDrawn() const {
    const Stage* stage = m_stage.Get();
    return stage && stage->Active() && FullAlpha() > 0;
}

// m_changed has to be set with the clearing, or the next Build could return early and leave the
// panel empty.
void Panel::Forget() {
    m_quads.Clear();
    m_lastLook.Clear();
    m_isShown = m_isCut = false;
    m_changed = true;
}

// The second since the last build keeps a panel that is still cut from being built again with
// every picture.
bool Panel::WantsRenewal() const {
    return IsLongAgo(m_built) && (m_isCut || ShowOld(m_quads) || ShowOld(m_lastLook));
}

void Panel::RenewWhatShows(bool (*isOld)(const Texture&)) { g_isOld = isOld; }

void Panel::RenewOne() {
    static double wasNone = -1;
    if (!IsLongAgo(wasNone)) return;
    Panel* next = nullptr;
    // The one built longest ago goes first. Build renews m_built, so a panel that was just served
    // falls behind the others and all get their turn.
    for (Panel* panel : g_panels)
        if ((!next || panel->m_built < next->m_built) && panel->WantsRenewal()) next = panel;
    if (!next)
        wasNone = World::RealTime();
    else if (next->IsDrawn() && (next->m_isCut || ShowOld(next->m_quads)))
        next->m_changed = true;
    else
        next->Forget();  // nobody sees it
}

// --- Who belongs to whom

void Panel::OnCreate() {
    Object().SetLayer(true);
    if (!Object().IsActive()) return;  // what lies below finds its panel when it is shown
    for (const auto& widget : Object().GetAllBelow<Widget>(false)) widget->FindPanel();
    for (const auto& panel : Object().GetAllBelow<Panel>(false)) panel->FindOuter();
}

void Panel::OnEnable() {
    g_panels.push_back(this);
    FindOuter();
}

void Panel::OnDisable() {
    std::erase(g_panels, this);
    Forget();  // it may come back as somebody else, and mustn't keep textures that nobody sees
}

void Panel::OnParentChange() { FindOuter(); }

void Panel::OnDestroy() {
    if (Object().Ending()) {
        // The widgets hold plain pointers to this panel, which must not outlive it.
        for (Widget* widget : m_widgets)
            if (widget) widget->m_panel = nullptr;
        return;
    }
    // Only the panel goes: what lay on it belongs to the next one above.
    const Ref<SceneObject> object = &Object();
    // This has to come before the searches below, so that they no longer find this panel.
    EndRefs();
    object->SetLayer(false);
    // The loop walks a copy, because a widget that changes its panel may come back through Leave
    // and write into m_widgets.
    for (Widget* widget : std::vector(m_widgets))
        if (widget) widget->FindPanel();
    for (const auto& panel : object->GetAllBelow<Panel>(false))
        if (panel) panel->FindOuter();  // this one is still among them, but reads as empty
}

void Panel::FindOuter() {
    const Ref<SceneObject> parent = Object().Parent();
    // The search begins at the parent: a panel that found itself would make FullAlpha and Lift
    // call themselves without end.
    m_outer = parent ? parent->GetAbove<Panel>() : nullptr;
    m_stage = Object().GetAbove<Stage>();
}

void Panel::Enter(Widget& widget) {
    widget.m_place = static_cast<uint32_t>(m_widgets.size());
    m_widgets.push_back(&widget);
    m_sorted = false;
    m_changed = true;
}

// A gap is left instead of closing up, so that m_place of the other widgets stays right.
// SortWidgets removes the gaps and numbers the places anew.
void Panel::Leave(Widget& widget) {
    m_widgets[widget.m_place] = nullptr;
    m_sorted = false;
    m_changed = true;
}

// --- Building

void Panel::SortWidgets() {
    if (m_sorted) return;
    std::erase(m_widgets, nullptr);
    struct Key {
        int depth;
        uint32_t made;
        int side, ownDepth;
        uint32_t ownMade;
        Widget* widget;
        auto operator<=>(const Key&) const = default;
    };
    std::vector<Key> keys;
    keys.reserve(m_widgets.size());
    for (Widget* widget : m_widgets) {
        // A widget with a companion sorts by the companion's depth and age, then by its side. Next
        // to a companion of depth 5, side -1 comes just before it and side 1 just after, whatever
        // the widget's own depth; that only decides among those on the same side.
        const Widget* companion = widget->m_companion.Get();
        const Widget& by = companion ? *companion : *widget;
        keys.push_back(
            {by.m_depth, by.m_made, companion ? widget->m_side : 0, widget->m_depth, widget->m_made, widget});
    }
    std::sort(keys.begin(), keys.end());
    for (uint32_t i = 0; i < keys.size(); ++i) {
        m_widgets[i] = keys[i].widget;
        m_widgets[i]->m_place = i;
    }
    m_sorted = true;
}

static bool operator==(const Quads& a, const Quads& b) {
    const auto vertex = [](const Vertex& v) {
        return std::tie(v.place.x, v.place.y, v.picture.x, v.picture.y, v.color);
    };
    const auto run = [](const Quads::Run& r) { return std::tie(r.texture, r.material, r.first, r.count); };
    return std::ranges::equal(a.runs, b.runs, {}, run, run) &&
           std::ranges::equal(a.vertices, b.vertices, {}, vertex, vertex);
}

bool Panel::Build() {
    if (!m_changed && m_movesWithin == Object().MovesWithin() && m_pixelHeight == Screen::PixelHeight())
        return false;
    m_changed = m_isCut = false;
    m_built = World::RealTime();
    m_pixelHeight = Screen::PixelHeight();
    m_movesWithin = Object().MovesWithin();
    SortWidgets();
    static Quads before;
    before = m_quads;
    // The old corners leave the total while the panel is rebuilt, or they would count against the
    // limit twice.
    g_corners -= std::ssize(before.vertices);
    m_quads.Clear();

    const SceneObject* lastParent = nullptr;  // siblings share the way up
    Transform fromParent;
    // Chains the steps from an object up to the panel, whose own transform is left out: the quads
    // stay in panel points and needn't change when the panel moves as a whole.
    const auto toPanel = [&](const auto& self, const SceneObject& object) -> Transform {
        return &object == &Object() ? Transform() : object.ToParent().Then(self(self, *object.Parent()));
    };
    constexpr float kFar = std::numeric_limits<float>::max();
    // Inside out, so that the first corner sets all four sides. Without any corner, left stays
    // greater than right.
    m_bounds = {kFar, kFar, -kFar, -kFar};
    for (const Widget* widget : m_widgets) {
        if (!(widget->m_color.a > 0)) continue;
        // Asked before each widget, so the last one may go beyond the limit. With 524000 corners
        // elsewhere and 300 here, the sum of 524300 is too much and the remaining widgets are left
        // out.
        if (g_corners + std::ssize(m_quads.vertices) > kMostCorners) {
            static bool isTold = false;
            if (!std::exchange(isTold, true)) Log::Error(Object().Name(), "there is too much to draw");
            m_isCut = true;
            break;
        }
        // The corners from here on are this widget's, in its own points until the loop below
        // places them.
        const size_t first = m_quads.vertices.size();
        Log::Guard(widget->ClassText(), [&] { widget->Draw(m_quads); });
        Transform place;
        if (const SceneObject& object = widget->Object(); &object != &Object()) {
            if (const SceneObject* parent = object.Parent().Get(); parent != lastParent) {
                lastParent = parent;
                fromParent = toPanel(toPanel, *parent);
            }
            place = object.ToParent().Then(fromParent);
        }
        for (size_t i = first; i < m_quads.vertices.size(); ++i) {
            Vec2& point = m_quads.vertices[i].place;
            point = place.Point(point);
            m_bounds = {std::min(m_bounds.left, point.x), std::min(m_bounds.bottom, point.y),
                        std::max(m_bounds.right, point.x), std::max(m_bounds.top, point.y)};
        }
    }
    g_corners += std::ssize(m_quads.vertices);
    // Much that moves ends up where it was, and then nothing has to be drawn.
    static uint32_t versions = 0;
    // The counter is shared by all panels, so a version names one set of quads. A panel that
    // became empty also drops its last look, which would otherwise stay on the screen.
    if (!(m_quads == before)) {
        m_version = ++versions;
        m_isShown = false;
        if (m_quads.vertices.empty()) m_lastLook.Clear();
    }
    before.Clear();  // it mustn't keep textures
    return true;
}

// The copy is made once for each look; Build clears the flag when the quads differ.
void Panel::SetShown() {
    if (!std::exchange(m_isShown, true)) m_lastLook = m_quads;
}
