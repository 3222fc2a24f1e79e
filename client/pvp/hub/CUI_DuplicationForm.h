#pragma once
// The activity hub: one window with tabs for dungeons, activities, cooperative fights and the exchange.
// Each page is a HubPage.
#include <optional>
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/pvp/hub/HubPage.h"

class Label;
class Toggle;

class CUI_DuplicationForm final : public CBaseForm {
public:
    void OpenOn(E_Page page);         // on the usual first page if that one isn't offered
    void SetChoosePageByDupStatus();  // to the player's own dungeon, or to the list when he has none

    // The page of that class while the player looks at it, else empty.
    template <class T>
    Ref<T> InView() const {
        return dynamic_cast<T*>(m_inView.Get());
    }

private:
    struct Tab {
        Ref<HubPage> page;
        Ref<Toggle> toggle;
    };

    std::string MyObjName() const override { return "Form_Activity"; }
    void OnCreateDo() override;
    void OnShowStateChange() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void SetPageBtnActive();
    bool DoChoosePage(E_Page page);  // false if it isn't offered
    void LeavePage();

    std::vector<Tab> m_tabs;
    Ref<HubPage> m_inView;
    Ref<Label> m_startCount;
    Ref<SceneObject> m_invitation;
    std::optional<E_Page> m_wanted;  // kept while the template is on its way
};
