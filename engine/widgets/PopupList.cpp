/*
 * Opens a list of rows under a widget, or above it, and keeps the index of the chosen one. Open
 * lets its listeners fill the items, builds a plain list if the template has none, and copies the
 * sample "Item" once for each entry. A click on a row leads to Take, which closes the list and
 * then chooses; a press elsewhere or disabling the component only closes it. The rows live just
 * while the list is open, whereas the list itself is kept and its background grows and shrinks
 * with them.
 */
#include "engine/widgets/PopupList.h"

#include <utility>

#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/TextureWidget.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"

static const TypeName<PopupList> kName("popup");

namespace {

constexpr int kAboveItsForm = 50;  // panel depth
constexpr int kRowHeight = 28;
constexpr Color kFrame{0.55f, 0.42f, 0.25f, 1}, kPaper{0.99f, 0.96f, 0.88f, 1}, kInk{0.25f, 0.16f, 0.06f, 1};
constexpr Color kLight{1, 0.87f, 0.62f, 1};

Ref<TextureWidget> MakeBox(const char* name, Ref<SceneObject> parent, Color color, int depth) {
    const auto box = SceneObject::Create(name, parent)->Add<TextureWidget>();
    box->SetColor(color);
    box->SetDepth(depth);
    return box;
}

}  // namespace

void PopupList::Describe(Description<PopupList>& type) {
    type.Field("label", &PopupList::m_label);
    type.Field("list", &PopupList::m_list);
    type.Field("items", &PopupList::ItemsField, &PopupList::SetItemsField);
    type.Field("change", &PopupList::onChange);
    type.Field("open", &PopupList::onOpen);
}

void PopupList::OnCreate() {
    if (const auto child = Object().Child("Label"); child && !m_label) m_label = child->Get<Label>();
    if (!m_list) m_list = Object().Child("List");
    if (m_list) m_list->SetActive(false);
}

// --- The items

void PopupList::SetItemsField(std::string items) {
    m_itemsField = std::move(items);
    // Adds to the items already there. "a,b," gives two, as a comma at the end starts no new one,
    // but "a,,b" gives three with an empty one in the middle.
    for (std::string_view rest = m_itemsField; !rest.empty();) {
        const size_t end = std::min(rest.find(','), rest.size());
        Add(std::string(rest.substr(0, end)));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
}

void PopupList::Clear() {
    m_items.clear();
    m_chosen = -1;
    ShowChosen();
}

std::string PopupList::ChosenText() const { return m_chosen < 0 ? "" : m_items.at(m_chosen); }

void PopupList::Choose(int index) {
    // Every index out of range means none, so that ChosenText finds either -1 or an item as long
    // as the items stay.
    if (index < 0 || index >= Count()) index = -1;
    // Choosing the same item again tells nobody. Clear also drops the choice without a call of
    // onChange.
    if (std::exchange(m_chosen, index) == index) return;
    ShowChosen();
    onChange(this);
}

void PopupList::ShowChosen() {
    if (m_label) m_label->SetText(ChosenText());
}

// --- The list

bool PopupList::IsOpen() const { return m_list && m_list->IsActive(); }

void PopupList::Open() {
    if (IsOpen()) return;
    // Before the items are counted, since a listener may only now add them.
    onOpen();
    if (m_items.empty()) return;
    if (!m_list) MakeList();
    m_list->SetActive(true);
    MakeRows();
}

void PopupList::Close() {
    // Harmless when nothing is open: there are no rows then, and the background has no growth to
    // take back.
    for (const auto& row : std::exchange(m_rows, {})) Destroy(row);
    GrowBackground(0);
    if (m_list) m_list->SetActive(false);
}

void PopupList::OnDisable() { Close(); }

void PopupList::OnFrame() {
    if (!IsOpen() || !Input::PressedNow()) return;
    const Ref<SceneObject> pressed = Input::Pressed();
    // Rows hang below this object too, so a press on one leaves the list open for its click to
    // arrive.
    if (!pressed || !pressed->IsBelow(Object())) Close();
}

// Uses the same child names as a template would, so that MakeRows need not know where the list
// came from.
void PopupList::MakeList() {
    const Ref<Widget> widget = Get<Widget>();
    const int width = widget ? widget->Width() : 120;
    m_list = SceneObject::Create("List", &Object());
    const auto panel = m_list->Add<Panel>();
    if (const auto outer = panel->Outer()) panel->SetDepth(outer->Depth() + kAboveItsForm);
    // One row high with a rim of 1 unit all round. For five rows it later grows by 4 * 28, from 30
    // to 142, which is again the rows and the rim.
    MakeBox("Background", m_list, kFrame, -1)->SetSize(width, kRowHeight + 2);

    const auto item = MakeBox("Item", m_list, kPaper, 0);
    item->SetSize(width - 2, kRowHeight);
    item->Object().Add<Collider>();
    const auto trigger = item->Object().Add<EventTrigger>();
    trigger->onHoverOver.Add(Callback::To(item, &Widget::SetColor, kLight));
    trigger->onHoverOut.Add(Callback::To(item, &Widget::SetColor, kPaper));
    const auto label = SceneObject::Create("Label", &item->Object())->Add<Label>();
    label->SetDepth(1);
    label->SetSize(width - 16, kRowHeight);
    label->SetFontSize(16);
    label->SetColor(kInk);
}

void PopupList::MakeRows() {
    const Ref<SceneObject> sample = m_list->Child("Item");
    const Ref<Widget> look = sample ? sample->Get<Widget>() : nullptr;
    if (!look) return Log::Error(Object().Path(), "the list has no widget \"Item\" to make its rows from");
    sample->SetActive(false);
    const auto height = static_cast<float>(look->Height()), whole = height * static_cast<float>(Count());
    for (int i = 0; i < Count(); ++i) {
        const Ref<SceneObject> row = sample->Copy(m_list, std::to_string(i + 1));
        // Rows hang down from the list's origin, placed by their middles: at a height of 28 these
        // are at -14, -42, -70 and so on.
        row->SetPosition({sample->Position().x, -height * (static_cast<float>(i) + 0.5f)});
        row->SetActive(true);
        row->GetOrAdd<Collider>();
        row->GetOrAdd<EventTrigger>()->onClick.Add(Callback::To(this, &PopupList::Take, i));
        if (const auto label = row->GetBelow<Label>()) label->SetText(m_items[i]);
        m_rows.push_back(row);
    }
    // By one row less than there are, because the sample background already has room for one.
    GrowBackground((Count() - 1) * look->Height());
    if (const auto background = m_list->Child("Background"))
        background->SetPosition({background->Position().x, -whole / 2});

    // Below the widget; above it where the picture ends too soon.
    const Rect own = Get<Widget>() ? Get<Widget>()->LocalRect() : Rect{};
    // With a widget from 14 down to -14 and 140 units of rows, the list would end at -154. If that
    // lies under the camera's view, its origin goes to 154 instead and the last row ends at 14,
    // the widget's top. Without a camera it opens below.
    const float x = m_list->Position().x, below = own.bottom - whole;
    const auto camera = Camera::Main();
    const bool fits = !camera || Object().ToWorld().Point({x, below}).y > camera->View().bottom;
    m_list->SetPosition({x, fits ? own.bottom : own.top + whole});
}

void PopupList::GrowBackground(int by) {
    // Only the difference to the last growth is applied, so repeated calls do not add up: going
    // from 112 to 0 takes off 112, and a second 0 changes nothing.
    const int before = std::exchange(m_grown, by);
    const Ref<SceneObject> background = m_list ? m_list->Child("Background") : nullptr;
    if (const auto widget = background ? background->Get<Widget>() : nullptr)
        widget->SetHeight(widget->Height() + by - before);
}

void PopupList::Take(int index) {
    // First, so that handlers of onChange find the list closed.
    Close();
    Choose(index);
}
