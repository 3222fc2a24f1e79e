#pragma once
// A choice from a list that opens on a tap. Filling it by code tells nobody.
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"

class PopupList final : public Component {
public:
    static void Describe(Description<PopupList>& type);

    ActionList<Ref<PopupList>> onChange;  // the chosen item really changed
    CallbackList onOpen;

    void Clear();
    void Add(std::string text, std::string data = {});
    void Remove(std::string_view text);
    int Count() const { return static_cast<int>(m_items.size()); }
    const std::string& TextAt(int index) const;  // throws std::out_of_range
    const std::string& DataAt(int index) const;
    int Chosen() const { return m_chosen; }      // -1 for none
    std::string ChosenText() const;
    void Choose(int index);

    bool IsOpen() const;
    void Open();
    void Close();

private:
    friend class WidgetEvents;
    struct Item { std::string text, data; };
    std::vector<Item> m_items;
    int m_chosen = -1;
    Ref<SceneObject> m_list;
};
