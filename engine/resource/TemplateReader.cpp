/*
 * Turns the expanded node tree of a template into scene objects with components. Read first lets
 * the TemplateExpander resolve the XML into one tree, then hands that to a Builder, which lives
 * for one template. Fill walks the tree depth first: it adds components, sets attributes, settles
 * depths and sizes, then goes on to the child objects. Steps that fields put off through
 * Spot::WhenWhole run after the last object exists. The depth counters are shared by the whole
 * walk, so the order of the nodes decides what lies in front.
 */
#include "engine/resource/TemplateReader.h"

#include <deque>
#include <optional>

#include "engine/core/Allowance.h"
#include "engine/core/Log.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Widget.h"
#include "engine/resource/TemplateNode.h"
#include "engine/resource/XmlText.h"

namespace {

// Templates without a panel are put onto those that code has filled before.
constexpr int kInFront = 100;

class Builder {
public:
    explicit Builder(const ResourceSource& source) : m_resources(source) {}

    // Fills the whole tree before it runs the first postponed step, so that a step can look for
    // objects that come later in the file.
    Ref<SceneObject> Build(const TemplateNode& root, const std::string& name) {
        const auto made = SceneObject::CreateTemplate(name);
        try {
            Fill(made, root);
            for (size_t i = 0; i < m_whenWhole.size(); ++i) {
                Allowance::Spend(4 * m_objects);  // most steps look for a name, maybe among all of them
                m_allowance.Check();
                const auto& [place, step] = m_whenWhole[i];
                Log::Guard(place, step);
            }
        } catch (...) {
            // What gets past the guards must not leave a half-built template behind.
            Destroy(made);
            throw;
        }
        return made;
    }

private:
    // What a field's Read gets besides the text: the sources, the owning object, the place for
    // messages, and a way to put off work until the tree is complete.
    struct Spot final : ValueSource {
        Spot(Builder& b, Ref<SceneObject> o, std::string p) : builder(b), owner(o), place(std::move(p)) {}
        const ResourceSource& Resources() const override { return builder.m_resources; }
        Ref<SceneObject> Owner() const override { return owner; }
        void WhenWhole(std::function<void()> step) const override {
            builder.m_whenWhole.emplace_back(place, std::move(step));
        }
        std::string Place() const override { return place; }
        Builder& builder;
        Ref<SceneObject> owner;
        std::string place;
    };

    // The order matters: attributes need the components that take them, and Settle needs the
    // attributes and the parts written as child elements.
    void Fill(Ref<SceneObject> object, const TemplateNode& node) {
        ++m_objects;
        for (const auto& attribute : node.attributes)
            if (attribute.name == TemplateNode::kParts) AddParts(object, attribute);
        const auto* parts = node.Find(TemplateNode::kParts);
        // Taps need a Collider to block them. The search is for a piece of text, so a component
        // whose longer name contains it counts too.
        if (const auto* blocks = node.Find("blocks-taps");
            blocks && parts && parts->value.find("Collider") == std::string::npos)
            Add(object, "Collider", blocks->place);
        for (const auto& attribute : node.attributes) {
            m_allowance.Check();
            Log::Guard(attribute.place, [&] { SetAttribute(object, attribute); });
        }
        // Comes after the attributes, since "at" sets the position outright and would wipe out the
        // shift. At 10,20 with a shift of 5,0 the object ends up at 15,20.
        object->SetPosition(object->Position() + Vec3(node.shift));
        for (const auto& child : node.children)
            if (child.IsPart()) AddPart(object, child);
        // A panel starts the widget depths at 0 for what is inside it. Afterwards the widgets that
        // follow go on from the surrounding count. The panel depth isn't put back, so it keeps
        // rising through the file.
        const int outerDepth = m_widgetDepth;
        // Must precede the child objects: they take the next depths, and an inset child reads the
        // size of this widget.
        Log::Guard(node.place, [&] { Settle(object, node); });
        for (const auto& child : node.children) {
            if (child.IsPart()) continue;
            const auto* name = child.Find("name");
            Fill(SceneObject::Create(name ? name->value : child.element, object), child);
        }
        if (object->Get<Panel>()) m_widgetDepth = outerDepth;
    }

    Ref<Component> Add(Ref<SceneObject> object, std::string_view name, const std::string& place) {
        const TypeInfo* type = TypeInfo::Find(name);
        if (type && type->CanMake()) return object->Add(*type);
        Log::Error(place, "there is no component {}", name);
        return nullptr;
    }

    // Names are separated by one blank. "A B" gives "A", drops two characters, then gives "B"; the
    // std::min keeps the last step within the text.
    void AddParts(Ref<SceneObject> object, const TemplateNode::Attribute& parts) {
        for (std::string_view rest = parts.value; !rest.empty();) {
            const auto blank = std::min(rest.find(' '), rest.size());
            Add(object, rest.substr(0, blank), parts.place);
            rest.remove_prefix(std::min(blank + 1, rest.size()));
        }
    }

    // The attributes go to this one component, so "name" or "scale" here means a field of it and
    // not the object's own.
    void AddPart(Ref<SceneObject> object, const TemplateNode& node) {
        const auto part = Add(object, node.element, node.place);
        if (!part) return;
        for (const auto& attribute : node.attributes) {
            m_allowance.Check();
            Log::Guard(attribute.place, [&] {
                if (!SetField(*part, attribute.name, attribute)) Unknown(node.element, attribute);
            });
        }
    }

    void SetAttribute(Ref<SceneObject> object, const TemplateNode::Attribute& attribute) {
        const auto& [name, value, place] = attribute;
        // Fill and Settle use these; without this line they would be reported as unknown.
        if (name == TemplateNode::kParts || name == "blocks-taps" || name == "inset") return;
        if (name == "name") return object->SetName(value);
        if (name == "at") return object->SetPosition(detail::ReadPoint(value));
        if (name == "active") return object->SetActive(detail::ReadBool(value));
        if (name == "scale") {
            if (value.find(',') == value.npos)
                return object->SetScale(static_cast<float>(detail::ReadNumber(value)));
            const Vec2 scale = detail::ReadPoint(value).XY();
            return object->SetScale({scale.x, scale.y, 1});
        }
        if (name == "rotate") {
            if (value.find(',') != value.npos) return object->SetRotation(detail::ReadPoint(value));
            return object->SetRotation({0, 0, static_cast<float>(detail::ReadNumber(value))});
        }
        // Without a dot the first component that has the field takes it, and the others aren't
        // asked. "Class.field" picks the class, which also reaches fields hidden by the object's
        // own names above, such as "scale".
        const auto dot = name.find('.');
        for (Component* part : object->Components()) {
            if (dot == name.npos ? SetField(*part, name, attribute)
                                 : part->ClassText() == name.substr(0, dot) &&
                                       SetField(*part, name.substr(dot + 1), attribute))
                return;
        }
        Unknown(object->Name(), attribute);
    }

    // False means only that there is no such field. The Spot is kept because a postponed step may
    // use it long after Read has returned.
    bool SetField(Component& part, std::string_view name, const TemplateNode::Attribute& attribute) {
        const FieldInfo* field = part.Type().Field(name);
        if (!field) return false;
        field->Read(part, attribute.value, m_spots.emplace_back(*this, &part.Object(), attribute.place));
        return true;
    }

    static void Unknown(std::string_view what, const TemplateNode::Attribute& attribute) {
        Log::Error(attribute.place, "{} has nothing called \"{}\"", what, attribute.name);
    }

    // What follows from the rest: depths from the order of the file, sizes from what is shown.
    void Settle(Ref<SceneObject> object, const TemplateNode& node) {
        const bool hasDepth = node.Find("depth") != nullptr;
        if (const auto panel = object->Get<Panel>()) {
            // After a panel of depth 10, the next one without a depth gets 11. The first keeps the
            // depth it has.
            if (!hasDepth && m_panelDepth) panel->SetDepth(*m_panelDepth);
            m_panelDepth = panel->Depth() + 1;
            m_widgetDepth = 0;
        }
        const auto widget = object->Get<Widget>();
        if (!widget) return;
        // A widget on the panel's own object gets the 0 set above, even if "depth" is given; those
        // after it get 1, 2 and so on.
        if (!hasDepth || object->Get<Panel>()) widget->SetDepth(m_widgetDepth);
        m_widgetDepth = widget->Depth() + 1;

        const bool hasWidth = node.Find("width") || node.Find("size"),
                   hasHeight = node.Find("height") || node.Find("size");
        const bool isText = widget->Type().Field("overflow") != nullptr;
        // In a parent of 200 by 100, an inset of 10,5 gives 180 by 90, and never less than 1.
        // Without a parent widget the size stays as it is.
        if (const auto* inset = node.Find("inset"); inset && !hasWidth && !node.Find("overflow")) {
            const Vec2 margin = detail::ReadPoint(inset->value).XY();
            if (const auto outer = object->Parent() ? object->Parent()->Get<Widget>() : nullptr)
                widget->SetSize(std::max(outer->Width() - RoundEven(2 * margin.x), 1),
                                std::max(outer->Height() - RoundEven(2 * margin.y), 1));
        } else if (isText && !node.Find("overflow")) {
            // Text without a width grows freely, with only a width it grows in height, and with
            // both it shrinks to fit.
            const char* overflow = !hasWidth ? "resize" : hasHeight ? "shrink" : "resize-height";
            SetField(*widget, "overflow", {"overflow", overflow, node.place});
        } else if (!isText && !hasWidth && !hasHeight) {
            widget->MakeNatural();
        }
    }

    const Allowance m_allowance{Allowance::Ends::WhenAsked};
    const ResourceSource& m_resources;
    size_t m_objects = 0;
    // A deque, because adding at its end leaves references to earlier elements valid; a vector
    // would move them.
    std::deque<Spot> m_spots;  // the steps below refer to them
    std::vector<std::pair<std::string, std::function<void()>>> m_whenWhole;
    std::optional<int> m_panelDepth;  // of the next panel, once there is a first one
    int m_widgetDepth = kInFront;     // of the next widget of the panel
};

}  // namespace

Ref<SceneObject> TemplateReader::Read(const XmlText& xml, const std::string& name,
                                      const ResourceSource& source) {
    // XmlText has already logged why the root is empty.
    if (!xml.Root()) return nullptr;
    Ref<SceneObject> made;
    Log::Guard(xml.Place(xml.Root()), [&] {
        // The lambda ends the allowance for expanding before the Builder begins its own.
        const auto whole = [&] {
            const Allowance allowance;
            return TemplateExpander(source, /*tells=*/true)(xml);
        }();
        made = Builder(source).Build(whole, name);
    });
    return made;
}
