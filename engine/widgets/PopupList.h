#pragma once
// A choice from a list that opens on a tap.
// Its template names the items, or code adds them, which tells nobody.
//
// Its child "Label" shows the chosen text. A child "List", hidden at first, gives the list its looks: in it,
// "Item" is the sample of a row, with a label, and "Background" is made as high as all rows. Without one the
// list is plain.
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"

class Label;

class PopupList final : public Component {
public:
    static void Describe(Description<PopupList>& type);

    ActionList<Ref<PopupList>> onChange;  // the chosen item really changed
    CallbackList onOpen;                  // before it is shown, so that it can still be filled

    void Clear();
    void Add(std::string text) { m_items.push_back(std::move(text)); }
    int Count() const { return static_cast<int>(m_items.size()); }
    int Chosen() const { return m_chosen; }  // -1 for none
    std::string ChosenText() const;
    void Choose(int index);

    bool IsOpen() const;
    void Open();
    void Close();

private:
    friend class WidgetEvents;
    std::string ItemsField() const { return m_itemsField; }
    void SetItemsField(std::string items);  // with commas between them
    void OnCreate() override;
    void OnDisable() override;
    void OnFrame() override;
    void MakeList();
    void MakeRows();
    void GrowBackground(int by);  // beyond its height in the sample
    void Take(int index);
    void ShowChosen();

    std::vector<std::string> m_items;
    std::string m_itemsField;
    int m_chosen = -1;
    Ref<Label> m_label;
    Ref<SceneObject> m_list;
    std::vector<Ref<SceneObject>> m_rows;
    int m_grown = 0;
};
