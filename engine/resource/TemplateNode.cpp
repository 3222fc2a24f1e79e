/*
 * Turns the XML of a template into a tree of nodes in which repeats, styles and used templates are
 * resolved. Expansion has two passes: Read copies the elements, fills in numbers and unrolls
 * repeats; Complete then replaces each `use` by its template, lays styles beneath the node and
 * goes on to the children. Both build on Merge, in which the later node refines the earlier one.
 * Limits on nodes, depth and letters end templates that contain themselves or grow by
 * multiplication; exceeding one throws std::length_error and gives up the whole template.
 */
#include "engine/resource/TemplateNode.h"

#include <algorithm>
#include <map>

#include "engine/core/Log.h"
#include "engine/core/Value.h"
#include "engine/resource/TemplateReader.h"
#include "engine/resource/XmlText.h"

namespace {

// Not quite the size of the tree: a plain element counts once when it is read and again when it is
// completed, and each pass of a repeat counts as well.
constexpr int kMostNodes = 50000;
constexpr int kDeepest = 100;
constexpr size_t kMostLetters = 250000;  // in all values; lists copy their rows hundreds of times

// The parts that each element brings. What a `text` attribute means without a Label, see WriteOn.
const std::map<std::string_view, std::string_view> kElements = {
    {"object", ""},
    {"scene", ""},
    {"panel", "Panel"},
    {"sprite", "Sprite"},
    {"texture", "TextureWidget"},
    {"label", "Label"},
    {"button", "Sprite Collider Button"},
    {"toggle", "Sprite Collider Toggle"},
    {"input", "Sprite Collider TextInput"},
    {"scroll", "Panel Collider ScrollView"},
    {"grid", "Grid"},
    {"bar", "Sprite ProgressBar"},
    {"slider", "Sprite Collider Slider"},
    {"scrollbar", "Sprite Collider ScrollBar"},
    {"popup", "Sprite Collider PopupList"},
    {"text-list", "Label Collider TextList"},
    {"animation", "Sprite SpriteAnimation"},
    {"particles", "Particles"},
};

// Fields that find a child by its usual name.
constexpr struct {
    // A toggle with a child named "Mark" gets mark="Mark" unless it has that attribute already.
    std::string_view element, field, child;
} kUsualChildren[] = {
    {"toggle", "mark", "Mark"},
    {"input", "label", "Label"},
    {"popup", "label", "Label"},
    {"bar", "foreground", "Foreground"},
    {"slider", "foreground", "Foreground"},
    {"slider", "thumb", "Thumb"},
    {"scrollbar", "foreground", "Foreground"},
};

// Merging compares each with each.
void CheckAttributes(const TemplateNode& node) {
    constexpr size_t kMost = 200;
    if (node.attributes.size() > kMost) throw std::length_error("an element has too many attributes");
}

// The numbers of the repeats around a place, by their names.
using Numbers = std::map<std::string, int>;

// "Item_{n:D2}" becomes "Item_07". Other braces are text.
std::string FillIn(std::string_view text, const Numbers& numbers) {
    // An opening brace counts only if a closing one follows before another opening one. In
    // "{a{n}}" the first brace is copied as text and just "{n}" is replaced. Unknown names and
    // other formats stay as they are.
    std::string filled;
    for (size_t at = 0; at < text.size();) {
        const size_t end = text[at] == '{' ? text.find_first_of("{}", at + 1) : text.npos;
        if (end != text.npos && text[end] == '}') {
            const auto inner = text.substr(at + 1, end - at - 1);
            const auto colon = inner.find(':');
            const auto number = numbers.find(std::string(inner.substr(0, colon)));
            const bool twoDigits = colon != inner.npos && inner.substr(colon) == ":D2";
            if (number != numbers.end() && (colon == inner.npos || twoDigits)) {
                filled += twoDigits ? fmt::format("{:02}", number->second) : std::to_string(number->second);
                at = end + 1;
                continue;
            }
        }
        filled += text[at++];
    }
    return filled;
}

// Holds the styles, which are read once, and the counters, which start anew with each template.
// The source is kept by reference and must outlive it.
class Expander {
public:
    Expander(const ResourceSource& source, bool tells) : m_source(source), m_tells(tells) {
        for (const auto& [place, text] : source.Styles()) {
            const XmlText xml(text, place);
            for (const auto& style : xml.Root().children("style")) {
                TemplateNode node = Read(xml, style, {}, 0);
                // Of two styles with the same name the first stays, as emplace doesn't replace.
                m_styles.emplace(node.Take("name"), std::move(node));
            }
        }
    }

    TemplateNode Expand(const XmlText& xml) {
        m_nodes = 0;
        m_letters = 0;
        TemplateNode root = Read(xml, xml.Root(), {}, 0);
        Complete(root, 0);
        return root;
    }

private:
    template <class... Args>
    void Tell(const std::string& place, fmt::format_string<Args...> format, Args&&... args) const {
        if (m_tells) Log::Error(place, format, std::forward<Args>(args)...);
    }

    // Throws another type than the one ReadChildren catches, so a limit isn't mistaken for a bad
    // repeat and skipped.
    void Count(int level) {
        if (++m_nodes > kMostNodes || level > kDeepest) throw std::length_error("the template has no end");
    }

    TemplateNode ReadAlone(const XmlText& xml, const pugi::xml_node& from, const Numbers& numbers,
                           int level) {
        TemplateNode node{from.name(), xml.Place(from)};
        for (const auto& attribute : from.attributes()) {
            // Each attribute keeps the place where it was written, so that it is still known after
            // merging with nodes from elsewhere.
            node.attributes.push_back({attribute.name(), FillIn(attribute.value(), numbers), node.place});
        }
        Count(level);
        CheckAttributes(node);
        return node;
    }

    TemplateNode Read(const XmlText& xml, const pugi::xml_node& from, const Numbers& numbers, int level) {
        TemplateNode node = ReadAlone(xml, from, numbers, level);
        ReadChildren(node, xml, from, numbers, level);
        return node;
    }

    void ReadChildren(TemplateNode& node, const XmlText& xml, const pugi::xml_node& from,
                      const Numbers& numbers, int level) {
        for (const auto& child : from.children()) {
            if (child.type() != pugi::node_element) continue;
            // A repeat leaves no node of its own; what it makes goes straight into the children of
            // the element around it.
            if (std::string_view(child.name()) != "repeat") {
                node.children.push_back(Read(xml, child, numbers, level + 1));
                continue;
            }
            // A malformed repeat costs only its own remaining passes; its siblings are still read.
            try {
                Repeat(node, xml, child, numbers, level + 1);
            } catch (const std::invalid_argument& mistake) {
                Tell(xml.Place(child), "{}", mistake.what());
            }
        }
    }

    void Repeat(TemplateNode& node, const XmlText& xml, const pugi::xml_node& from, const Numbers& numbers,
                int level) {
        const TemplateNode repeat = ReadAlone(xml, from, numbers, level);
        // The views point into `repeat`, which therefore has to live until the end of the method.
        const auto text = [&](const char* name, std::string_view otherwise) {
            const auto* attribute = repeat.Find(name);
            return attribute ? std::string_view(attribute->value) : otherwise;
        };
        const auto number = [&](const char* name, int otherwise) {
            const auto given = text(name, "");
            return given.empty() ? otherwise : static_cast<int>(detail::ReadInteger(given, 0, kMostNodes));
        };
        // At least one column, as the column count divides below and would be 0 with count="0".
        const int count = number("count", 0), first = number("first", 1),
                  columns = std::max(number("columns", count), 1);
        const Vec2 way = detail::ReadPoint(text("step", "0,0")).XY();
        Numbers inner = numbers;
        // A copy, so a repeat within another sees the outer numbers, and may hide one by using its
        // name, without changing it for the outer repeat.
        int& place = inner[std::string(text("as", "n"))];
        for (int i = 0; i < count; ++i) {
            // Counted even when a pass makes nothing, or nested empty repeats could multiply
            // without reaching the limit.
            Count(level);
            place = first + i;
            const size_t before = node.children.size();
            ReadChildren(node, xml, from, inner, level);
            // Without columns a single line may also run aslant.
            const Vec2 shift = repeat.Find("columns")
                                   ? Vec2{way.x * float(i % columns), way.y * float(i / columns)}
                                   : way * float(i);
            // With step "10,-20" and 3 columns, i = 4 is column 1 of row 1 and moves by (10,-20);
            // without columns it moves by (40,-80). The shift is added, since a repeat within this
            // one may have moved the same nodes already.
            for (size_t c = before; c < node.children.size(); ++c) node.children[c].shift += shift;
        }
    }

    // Puts styles, used templates and the element's own parts beneath what the node says.
    void Complete(TemplateNode& node, int level) {
        // A loop, since the root of a used template may be a `use` itself. One that uses itself
        // ends at the node limit, as every round reads nodes. After a failure the element is still
        // "use", and the parent removes it.
        while (node.element == "use")
            if (!Use(node)) return;
        if (!node.IsPart()) {
            // Built from the weakest to the strongest: the element's parts, the style named like
            // the element, the style it asks for, and last what the node says itself.
            TemplateNode whole;
            const auto element = kElements.find(node.element);
            if (element == kElements.end())
                Tell(node.place, "there is no element <{}>", node.element);
            else
                whole.attributes.push_back({TemplateNode::kParts, std::string(element->second), node.place});
            if (const auto common = m_styles.find(node.element); common != m_styles.end())
                whole.Merge(common->second);
            if (const auto* style = node.Find("style")) whole.Merge(Style(style->value, node.place, 0));
            whole.Merge(node);
            whole.Take("style");
            if (whole.element == "text-list") {
                whole.SetDefault("align", "left");
                whole.SetDefault("from-top", "true");
            }
            // Comes after merging, so that a text from a style counts too, and before the children
            // are completed, because the label it may add needs that as well.
            WriteOn(whole);
            node = std::move(whole);
        }
        Count(level);
        // Counted after merging, so a long value from a style weighs anew for each node that
        // receives it.
        for (const auto& attribute : node.attributes) m_letters += attribute.value.size();
        if (m_letters > kMostLetters) throw std::length_error("the texts of the template have no end");
        for (auto& child : node.children) Complete(child, level + 1);
        std::erase_if(node.children, [](const TemplateNode& child) { return child.element == "use"; });
    }

    bool Use(TemplateNode& node) {
        const std::string name = node.Take("template");
        const auto found = m_source.FindXml(name);
        if (!found) {
            Tell(node.place, "there is no template \"{}\"", name);
            return false;
        }
        const XmlText xml(found->text, found->place);
        if (!xml.Root()) return false;
        // The template is read without numbers, so those of a repeat around the `use` don't reach
        // into it.
        TemplateNode whole = Read(xml, xml.Root(), {}, 0);
        // "Prefabs/Role" is called "Role", unless the template or the `use` gives a name. Without
        // a slash, rfind gives npos, and adding 1 makes it 0, which takes the whole name.
        whole.SetDefault("name", name.substr(name.rfind('/') + 1));
        whole.Merge(node);
        node = std::move(whole);
        return true;
    }

    TemplateNode Style(const std::string& name, const std::string& place, int level) {
        const auto found = m_styles.find(name);
        if (found == m_styles.end()) {
            Tell(place, "there is no style \"{}\"", name);
            return {};
        }
        // Ends a circle of styles that name each other; a chain may hold 21 of them.
        if (level > 20) throw std::length_error(fmt::format("the style \"{}\" builds on itself", name));
        const auto* base = found->second.Find("style");
        if (!base) return found->second;
        // The base comes first, so the style that builds on it wins where both set an attribute.
        TemplateNode whole = Style(base->value, found->second.place, level + 1);
        whole.Merge(found->second);
        return whole;
    }

    // A text on a picture is that of its child "Label", which stays within it.
    static void WriteOn(TemplateNode& node) {
        const auto* parts = node.Find(TemplateNode::kParts);
        if (!parts || !parts->value.starts_with("Sprite")) return;
        const auto* text = node.Find("text");
        if (text) {
            if (!node.Child("Label"))
                node.children.push_back({"label", text->place, {{"name", "Label", text->place}}});
            // Replaces a text that the label had. Take erases what `text` points to, so from here
            // on it may only be tested for null.
            node.Child("Label")->Set("text", node.Take("text"));
        }
        // The label of a plain sprite without a text of its own is an ordinary child and keeps its
        // layout.
        if (TemplateNode* label = node.Child("Label"); label && (text || node.element != "sprite")) {
            label->SetDefault("inset", "6,2");
            if (node.element == "input") label->SetDefault("align", "left");
        }
        // Children aren't completed yet, so a `use` among them is found only if it bears the name
        // itself, not by the name of its template.
        for (const auto& [element, field, child] : kUsualChildren)
            if (element == node.element && node.Child(child)) node.SetDefault(field, child);
    }

    const ResourceSource& m_source;
    const bool m_tells;
    std::map<std::string, TemplateNode> m_styles;
    int m_nodes = 0;
    size_t m_letters = 0;
};

}  // namespace

std::function<TemplateNode(const XmlText&)> TemplateExpander(const ResourceSource& source, bool tells) {
    // A std::function has to be copyable, so its copies share one expander, including its
    // counters; two expansions must not run at the same time.
    return [expander = std::make_shared<Expander>(source, tells)](const XmlText& xml) {
        return expander->Expand(xml);
    };
}

bool TemplateNode::IsPart() const { return !element.empty() && element[0] >= 'A' && element[0] <= 'Z'; }

// The pointer holds only until the attributes change.
const TemplateNode::Attribute* TemplateNode::Find(std::string_view attribute) const {
    const auto found = std::find_if(attributes.begin(), attributes.end(),
                                    [&](const auto& a) { return a.name == attribute; });
    return found == attributes.end() ? nullptr : &*found;
}

std::string TemplateNode::Take(std::string_view attribute) {
    const auto* found = Find(attribute);
    if (!found) return {};
    std::string value = found->value;
    attributes.erase(attributes.begin() + (found - attributes.data()));
    return value;
}

void TemplateNode::SetDefault(std::string_view attribute, std::string_view value) {
    if (!Find(attribute)) attributes.push_back({std::string(attribute), std::string(value), place});
}

// The value must not be a view into the attribute that is being replaced, because Take erases that
// first.
void TemplateNode::Set(std::string_view attribute, std::string_view value) {
    Take(attribute);
    SetDefault(attribute, value);
}

TemplateNode* TemplateNode::Child(std::string_view name) {
    for (auto& child : children)
        if (const auto* own = child.Find("name"); own && own->value == name) return &child;
    return nullptr;
}

// Attributes of `over` replace those of the same name, and shifts add up. A `use` doesn't pass on
// its element, so the template's root keeps its own kind.
void TemplateNode::Merge(const TemplateNode& over) {
    if (over.element != "use") element = over.element;
    place = over.place;
    shift += over.shift;
    for (const auto& attribute : over.attributes) {
        const auto* own = Find(attribute.name);
        if (own)
            attributes[own - attributes.data()] = attribute;
        else
            attributes.push_back(attribute);
    }
    CheckAttributes(*this);
    if (over.children.empty()) return;
    if (children.empty()) {
        children = over.children;
        return;
    }
    // Of several that are called the same, each refines the next one.
    const auto called = [](const TemplateNode& child) {
        // Parts match by element, other nodes by name. The "=" keeps an object named "Sprite"
        // apart from the part <Sprite>.
        const auto* name = child.Find("name");
        return child.IsPart() ? child.element : name ? "=" + name->value : "";
    };
    // Holds indices, which stay valid while children are appended.
    std::multimap<std::string, size_t> own;
    for (size_t i = 0; i < children.size(); ++i) own.emplace(called(children[i]), i);
    // Children without a name can't be matched; those of `over` are appended.
    own.erase("");
    for (const auto& child : over.children) {
        const auto same = own.lower_bound(called(child));
        if (same == own.end() || same->first != called(child)) {
            children.push_back(child);
        } else {
            // The match is used up, so with two children called "Item" here and three in `over`,
            // the first two are refined in order and the third is appended.
            children[same->second].Merge(child);
            own.erase(same);
        }
    }
}
