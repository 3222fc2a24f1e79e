#include "engine/widgets/PopupList.h"

#include <utility>

#include "engine/text/Label.h"

static const TypeName<PopupList> kName("popup");


void PopupList::Describe(Description<PopupList>& type) {
    type.Field("label", &PopupList::m_label);
    type.Field("list", &PopupList::m_list);
    type.Field("change", &PopupList::onChange);
    type.Field("open", &PopupList::onOpen);
}

void PopupList::OnCreate() {
    if (const auto child = Object().Child("Label"); child && !m_label) m_label = child->Get<Label>();
    if (!m_list) m_list = Object().Child("List");
    if (m_list) m_list->SetActive(false);
}

// --- The items

void PopupList::Clear() {
    m_items.clear();
    m_chosen = -1;
    ShowChosen();
}

void PopupList::Add(std::string text, std::string data) {
    m_items.push_back({std::move(text), std::move(data)});
}

void PopupList::Remove(std::string_view text) {
    const auto item =
        std::find_if(m_items.begin(), m_items.end(), [&](const Item& i) { return i.text == text; });
    if (item == m_items.end()) return;
    const int index = static_cast<int>(item - m_items.begin());
    m_items.erase(item);
    if (index < m_chosen)
        --m_chosen;
    else if (index == m_chosen)
        m_chosen = -1;
    ShowChosen();
}

const std::string& PopupList::TextAt(int index) const { return m_items.at(index).text; }
const std::string& PopupList::DataAt(int index) const { return m_items.at(index).data; }
std::string PopupList::ChosenText() const { return m_chosen < 0 ? "" : m_items.at(m_chosen).text; }

void PopupList::Choose(int index) {
    if (index < 0 || index >= Count()) index = -1;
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
    onOpen();
    if (m_items.empty()) return;
    if (!m_list) MakeList();
    m_list->SetActive(true);
    MakeRows();
}

void PopupList::Close() {
    for (const auto& row : std::exchange(m_rows, {})) Destroy(row);
    GrowBackground(0);
    if (m_list) m_list->SetActive(false);
}

void PopupList::OnDisable() { Close(); }

void PopupList::OnFrame() {}
void PopupList::MakeList() {}
void PopupList::MakeRows() {}
void PopupList::GrowBackground(int) {}
