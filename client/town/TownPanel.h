#pragma once
// What the main screen shows in the player's town: the resources, the buttons to zoom and to leave, and the
// menu of what can be built.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class TownPanel final : public CSingleView<TownPanel> {
public:
    void ShowMenu(bool shown);
    void SetSelectNone() { Highlight(0); }

    void OnStart() override;
    void OnFrame() override;

private:
    void InitTopInfo();
    void AddSource(int resource);
    void SetDownPage(int page);
    void TurnPage(int by) { SetDownPage(SelectPage + by); }
    int TypeAt(int entry) const;  // of the page, from 1; 0 for none
    void Onclick_DownSelect(int entry);
    void Highlight(int entry);

    Ref<SceneObject> m_btn_ListUp, m_menu;
    std::vector<int> m_CanBuildingList;  // as it was when the menu opened
    int SelectPage = 1;
    Watch<int> m_revision;
};
