/*
 * Turns what a script calls a thing into an object of the scene or a pixel on the screen, and
 * throws the reason when it can't. A path is tried exactly first and then loosely, with steps left
 * out; the object's area in the world then goes through a camera to pixels. For a press it also
 * works out which collider would take it and asks Input whether a finger there hits that one.
 * Between calls only the added places and the choice to accept longer texts are kept.
 */
#include "engine/app/Target.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Widget.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

static bool g_acceptsLonger = false;

namespace {

template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> format, Args&&... args) {
    throw std::runtime_error(fmt::format(format, std::forward<Args>(args)...));
}

// "@Ann" is whatever has a label with that text right on it, as a figure has its name.
bool IsCalled(const SceneObject& object, std::string_view name) {
    if (!name.starts_with('@')) return object.Name() == name;
    return std::ranges::any_of(object.Children(), [&](const SceneObject* child) {
        const auto label = child->Get<Label>();
        return label && Target::IsText(StripMarks(label->Text()), name.substr(1));
    });
}

// Whether the path leads to the object when steps may be left out.
bool LeadsTo(std::string_view path, const SceneObject& object) {
    // Works from the last name upwards. The last one has to fit the object itself, each earlier
    // one the nearest ancestor that it fits: `Bag/Close` leads to Root/Bag/Frame/Close, as Frame
    // is passed over.
    const SceneObject* at = &object;
    for (bool isLast = true; !path.empty(); isLast = false) {
        const size_t slash = path.rfind('/');
        const auto name = path.substr(slash + 1);  // all of it when there is no slash
        while (at && !IsCalled(*at, name)) at = isLast ? nullptr : at->Parent().Get();
        if (!at) return false;
        at = at->Parent().Get();
        path = path.substr(0, slash == path.npos ? 0 : slash);
    }
    return true;
}

void Collect(std::string_view path, SceneObject& object, std::vector<SceneObject*>& found) {
    if (LeadsTo(path, object)) found.push_back(&object);
    for (SceneObject* child : object.Children()) Collect(path, *child, found);
}

// What a finger would aim at.
Rect WorldArea(const SceneObject& object) {
    const Transform& toWorld = object.ToWorld();
    if (const auto collider = object.Get<Collider>()) return Around(toWorld, collider->LocalBox());
    if (const auto widget = object.Get<Widget>()) return widget->WorldRect();
    // A panel that clips counts with its window, since its content may reach far beyond what is
    // seen.
    if (const auto panel = object.Get<Panel>(); panel && panel->Clips())
        return Around(toWorld, panel->ClipRect());
    Rect area = Rect::None();
    for (const auto& widget : object.GetAllBelow<Widget>(false)) area = area.With(widget->WorldRect());
    const Vec2 place = object.WorldPosition().XY();
    // Without any widget the area is a single point, so the object still has a place to aim at.
    return area.IsNone() ? Rect{place.x, place.y, place.x, place.y} : area;
}

// The one in front that sees the point.
const Camera& CameraAt(Vec2 world) {
    const auto cameras = Camera::InOrder();
    if (cameras.empty()) Fail("there is no camera");
    const auto seeing = std::find_if(cameras.rbegin(), cameras.rend(),
                                     [&](const Camera* camera) { return camera->View().Contains(world); });
    // A point that no camera sees still gets pixels, from the foremost one; OnScreen can then
    // refuse them.
    return seeing == cameras.rend() ? *cameras.back() : **seeing;
}

// The keys are views, so the text of a name has to live as long as the map.
auto& AddedPlaces() {
    static std::map<std::string_view, Vec2 (*)(std::string_view)> places;
    return places;
}

// "120,-40", with 0,0 in the middle of the screen, or a place that the program has added.
std::optional<Vec2> PointOf(std::string_view text) {
    // Only an added name before the colon makes this a place; other text with a colon is taken for
    // a path.
    if (const size_t colon = text.find(':'); colon != text.npos)
        if (const auto added = AddedPlaces().find(text.substr(0, colon)); added != AddedPlaces().end())
            return added->second(text.substr(colon + 1));
    // Text of these characters alone is always a point, so an object called 12 can't be named that
    // way.
    if (text.find_first_not_of("0123456789.,-") != text.npos) return std::nullopt;
    const Vec2 units = detail::ReadPoint(text).XY();
    // Pixels for each unit: with 640 units on 1280 pixels of height it is 2, and in a width of
    // 1920, "120,-40" becomes 960 + 240 = 1200 and 640 + 80 = 720.
    const float scale = static_cast<float>(Screen::PixelHeight()) / static_cast<float>(Screen::Height());
    return Vec2{static_cast<float>(Screen::PixelWidth()) / 2 + units.x * scale,
                static_cast<float>(Screen::PixelHeight()) / 2 - units.y * scale};
}

Vec2 OnScreen(Vec2 pixel, std::string_view what) {
    const Rect screen{0, 0, static_cast<float>(Screen::PixelWidth()),
                      static_cast<float>(Screen::PixelHeight())};
    if (!screen.Contains(pixel)) Fail("{} lies outside the screen", what);
    return pixel;
}

Vec2 MiddleOf(const SceneObject& object) {
    return OnScreen(Target::PixelsOf(object).Center(), object.Path());
}

// Who gets a press on an object: itself, else what lies on it, else what it lies on.
const SceneObject* TakerOf(const SceneObject& object) {
    for (const auto& collider : object.GetAllBelow<Collider>(false))
        if (collider->Active()) return &collider->Object();
    // Null when neither the object, nor what lies on it, nor anything above it has an active
    // collider.
    for (const SceneObject* above = &object; above; above = above->Parent().Get())
        if (const auto collider = above->Get<Collider>(); collider && collider->Active()) return above;
    return nullptr;
}

// Figures stand in each other's way; a player aims at what looks out.
std::optional<Vec2> FreePlaceOf(const SceneObject& taker) {
    const Rect area = Target::PixelsOf(taker);
    // Tries nine places, the middle first and then near the edges: in an area 100 wide that begins
    // at 200, x is 250, 210 or 290. None is returned when something else is hit at each of them.
    for (const float y : {0.5f, 0.1f, 0.9f})
        for (const float x : {0.5f, 0.1f, 0.9f}) {
            const Vec2 place{area.left + x * area.Width(), area.bottom + y * area.Height()};
            if (Input::ObjectAtPixels(place) == &taker) return place;
        }
    return std::nullopt;
}

}  // namespace

Ref<SceneObject> Target::Find(std::string_view path) {
    const auto exact = World::Find(path);
    // A shown object at the exact path wins without a search, so loose matches elsewhere can't
    // make a full path ambiguous.
    if (IsShown(exact)) return exact;
    std::vector<SceneObject*> found;
    for (SceneObject* root : World::Roots()) Collect(path, *root, found);
    // Brings the shown ones to the front and keeps the order otherwise. Two of them can't be told
    // apart and fail, one wins over any number of hidden ones, and with none the first hidden one
    // is returned, so that FindShown can say it is hidden.
    const auto hidden = std::stable_partition(found.begin(), found.end(), IsShown);
    if (hidden - found.begin() > 1) Fail("{} may be {} or {}", path, found[0]->Path(), found[1]->Path());
    return found.empty() ? exact : found.front();
}

bool Target::IsShown(Ref<SceneObject> object) {
    if (!object || !object->IsActive()) return false;
    const auto panel = object->GetAbove<Panel>();
    // A panel faded to 0 hides what lies under it, though all of that is still active.
    return !panel || panel->FullAlpha() > 0;
}

Ref<SceneObject> Target::FindShown(std::string_view path) {
    const auto object = Find(path);
    if (!object) Fail("there is no {}", path);
    if (!IsShown(object)) Fail("{} is hidden", object->Path());
    return object;
}

Vec2 Target::Place(std::string_view pathOrPoint) {
    if (const auto point = PointOf(pathOrPoint)) return OnScreen(*point, pathOrPoint);
    return MiddleOf(*FindShown(pathOrPoint));
}

Vec2 Target::PlaceToPress(std::string_view pathOrPoint) {
    // For a bare point nobody asks what lies there; it only has to be on the screen.
    if (const auto point = PointOf(pathOrPoint)) return OnScreen(*point, pathOrPoint);
    const auto object = FindShown(pathOrPoint);
    const SceneObject* taker = TakerOf(*object);
    if (!taker) {
        MiddleOf(*object);  // outside the screen that may be the reason
        Fail("{} takes no taps", object->Path());
    }
    if (const auto button = taker->Get<Button>(); button && !button->IsEnabled())
        Fail("{} is disabled", taker->Path());
    // Aims at the taker when it lies on the named object, but at the named object when something
    // above takes the press: a label in a wide row is pressed on the label.
    const Vec2 place = MiddleOf(taker->IsBelow(*object) ? *taker : *object);
    const auto hit = Input::ObjectAtPixels(place);
    // Only things named by their label may be pressed off their middle; for others, being covered
    // is a failure to report.
    if (hit != taker && LastPart(pathOrPoint).starts_with('@'))
        if (const auto free = FreePlaceOf(*taker)) return *free;
    if (!hit) Fail("{} is cut off", object->Path());
    if (hit != taker) Fail("{} is covered by {}", object->Path(), hit->Path());
    return place;
}

Target::Places::Places(std::initializer_list<Row> rows) {
    for (const Row& row : rows)
        if (!AddedPlaces().emplace(row.name, row.find).second) Fail("there are two places {}", row.name);
}

Vec2 Target::PixelOf(Vec2 world) { return CameraAt(world).WorldToPixels(world); }

Rect Target::PixelsOf(const SceneObject& object) {
    const Rect area = WorldArea(object);
    // One camera, chosen by the middle, serves both corners, so an area across two views isn't
    // measured by both.
    const Camera& camera = CameraAt(area.Center());
    const Vec2 first = camera.WorldToPixels({area.left, area.top}),
               last = camera.WorldToPixels({area.right, area.bottom});
    return {first.x, first.y, last.x, last.y};
}

std::string Target::TextOf(const SceneObject& object) {
    const auto label = object.GetBelow<Label>(false);
    if (!label) Fail("{} shows no text", object.Path());
    return StripMarks(label->Text());
}

bool Target::IsText(std::string_view text, std::string_view wanted) {
    // After AcceptLongerTexts "Level" also fits "Level 12", in conditions as well as in names with
    // @.
    return g_acceptsLonger ? text.starts_with(wanted) : text == wanted;
}

// Nothing sets this back, so it holds for the rest of the program.
void Target::AcceptLongerTexts() { g_acceptsLonger = true; }
