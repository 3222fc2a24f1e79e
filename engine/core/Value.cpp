/*
 * Turns the texts of templates into values and back. The readers of numbers, points, colours and
 * truth values accept a text as a whole or throw through BadValue, so a half-read value never gets
 * out. Paths and bound methods depend on the tree instead: ReadObject walks it from the owner that
 * the source names, while ReadCallback keeps mere names, which NamedCall looks up at each call.
 */
#include "engine/core/Value.h"

#include <charconv>
#include <cmath>

#include "engine/core/Text.h"
#include "engine/core/World.h"

namespace detail {
namespace {

constexpr double kLargest = 10'000'000;  // with larger ones, those who add and multiply run out of room

// The number must fill the trimmed text: "12px" parses as 12 but stops at the "p", short of the
// end, and is refused. An empty text or a leading "+" fails in from_chars.
template <class N>
N ReadWhole(std::string_view text, std::string_view wanted) {
    const auto trimmed = Trim(text);
    N value{};
    const auto [end, error] = std::from_chars(trimmed.data(), trimmed.data() + trimmed.size(), value);
    if (error != std::errc() || end != trimmed.data() + trimmed.size()) BadValue(text, wanted);
    if (!(std::abs(static_cast<double>(value)) <= kLargest)) BadValue(text, wanted);  // NaN neither
    return value;
}

// What a template binds by name: the class and the method are looked up when the call comes, because the
// component that answers may be made later than the screen, or anew.
struct NamedCall final : Callback::Call {
    NamedCall(std::string aClass, std::string aMethod, Ref<SceneObject> reporter, std::string aPlace)
        : className(std::move(aClass)), methodName(std::move(aMethod)), place(std::move(aPlace)) {
        target = reporter;
    }
    void Run() const override {
        const Ref<SceneObject> reporter = static_cast<SceneObject*>(target.Get());
        if (!reporter) return;
        const Ref<Component> answering = Answering(*reporter);
        if (!answering) return Log::Warning(place, "nobody of the class {} is there to answer", className);
        if (const auto* method = answering->Type().Method(methodName))
            (*method)(*answering, reporter);
        else
            Log::Error(place, "{} has no method {}", className, methodName);
    }
    // The names stay, but the target moves to the copied reporter, so the search for who answers
    // starts within the copy.
    NamedCall* Copied(const CopyMap& copies) const override {
        auto* copy = new NamedCall(*this);
        copy->target = copies(target);
        return copy;
    }
    // The nearest one above the reporter, else the first one anywhere.
    Ref<Component> Answering(const SceneObject& reporter) const {
        // The reporter itself comes first. The class must match by its exact name, so a derived
        // class does not answer for its base.
        for (const SceneObject* object = &reporter; object; object = object->Parent().Get())
            for (Component* component : object->Components())
                if (component->ClassText() == className) return component;
        for (const SceneObject* root : World::Roots())
            for (const auto& component : root->GetAllBelow<Component>())
                if (component->ClassText() == className) return component;
        return nullptr;
    }
    std::string className, methodName, place;
};

}  // namespace

void BadValue(std::string_view text, std::string_view wanted) {
    throw std::invalid_argument(fmt::format("\"{}\" is not {}", text, wanted));
}

bool ReadBool(std::string_view text) {
    const auto trimmed = Trim(text);
    if (trimmed == "true") return true;
    if (trimmed == "false") return false;
    BadValue(text, "true or false");
}

double ReadNumber(std::string_view text) { return ReadWhole<double>(text, "a number"); }

// A value beyond kLargest already fails in ReadWhole, so wide bounds such as those of int never
// decide; narrow ones do: 300 is refused where most is 255.
long long ReadInteger(std::string_view text, long long least, long long most) {
    const auto value = ReadWhole<long long>(text, "a whole number");
    if (value < least || value > most) BadValue(text, fmt::format("between {} and {}", least, most));
    return value;
}

Vec3 ReadPoint(std::string_view text) {
    float parts[3] = {};
    size_t count = 0;
    for (std::string_view rest = text;; ++count) {
        if (count == 3) BadValue(text, "a point");
        const auto comma = rest.find(',');
        parts[count] = ReadWhole<float>(rest.substr(0, comma), "a point");
        if (comma == rest.npos) break;
        rest.remove_prefix(comma + 1);
    }
    // The break skips the increment, so count holds the commas passed: "10" leaves 0 and is
    // refused, "10,20" leaves 1 and z stays 0.
    if (count == 0) BadValue(text, "a point");
    return {parts[0], parts[1], parts[2]};
}

Color ReadColor(std::string_view text) {
    const auto trimmed = Trim(text);
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(trimmed.data(), trimmed.data() + trimmed.size(), value, 16);
    if (error != std::errc() || end != trimmed.data() + trimmed.size() ||
        (trimmed.size() != 6 && trimmed.size() != 8))
        BadValue(text, "a colour like FF8000 or FF8000C0");
    // Six digits mean opaque: FF8000 becomes FF8000FF, so the shifts below find red, green, blue
    // and alpha in the same places for both lengths.
    if (trimmed.size() == 6) value = value << 8 | 0xFF;
    return Color::Bytes(value >> 24, value >> 16 & 0xFF, value >> 8 & 0xFF, value & 0xFF);
}

// Nine significant digits are enough to get the same float back.
std::string WriteNumber(double value) { return fmt::format("{:.9g}", value); }

std::string WriteColor(Color color) {
    const auto byte = [](float part) { return RoundEven(Clamp01(part) * 255); };
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b),
                       byte(color.a));
}

// Steps up are taken here one at a time, the remainder goes to Find in one piece: "../A/B" moves
// to the parent, then asks it for "A/B". An empty path means no object and is no error; climbing
// above a root is one.
Ref<SceneObject> ReadObject(std::string_view path, const ValueSource& source) {
    Ref<SceneObject> at = source.Owner();
    std::string_view rest = path;
    while (at && !rest.empty()) {
        if (rest == ".") return at;
        if (rest.starts_with('/')) {
            while (at->Parent()) at = at->Parent();
            rest.remove_prefix(1);
        } else if (rest == ".." || rest.starts_with("../")) {
            at = at->Parent();
            // A final ".." has two characters, "../" three; the minimum keeps the cut within the
            // text.
            rest.remove_prefix(std::min<size_t>(3, rest.size()));
        } else {
            at = at->Find(rest);
            rest = {};
        }
    }
    if (!at && !path.empty()) Log::Error(source.Place(), "there is no object \"{}\"", path);
    return path.empty() ? nullptr : at;
}

std::string WritePath(Ref<SceneObject> object) { return object ? object->Path() : std::string(); }

Callback ReadCallback(std::string_view text, const ValueSource& source) {
    // Split at the first dot. Whether the class or method exists shows only when the call runs.
    const auto dot = text.find('.');
    if (dot == text.npos) BadValue(text, "a Class.Method");
    return Callback(new NamedCall(std::string(Trim(text.substr(0, dot))),
                                  std::string(Trim(text.substr(dot + 1))), source.Owner(), source.Place()));
}

}  // namespace detail
