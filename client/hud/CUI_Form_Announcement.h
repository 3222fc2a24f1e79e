#pragma once
// The news: up to four pages that the operators write into a file on the download server. It is fetched anew
// each time somebody wants to read them.
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/net/Session.h"
#include "client/base/ui/CBaseForm.h"

class Label;
class TextList;
class Toggle;

class CUI_Form_Announcement final : public CBaseForm {
public:
    void LoadAnnouncementSetting();  // then the form opens
    void LoadData(std::string_view file);
    void DownloadFail();

    bool HaveAnnounce() const { return !m_pages.empty(); }
    bool NeedShowRedHint() const;  // there may be news that the player hasn't seen

private:
    static constexpr int C_MaxAnnouncementDataNumber = 4;
    struct oneAnnouncementData {
        std::string title, oneAnnounceInfo;
    };
    struct Tab {
        Ref<Toggle> toggle;
        Ref<Label> caption;
    };

    std::string MyObjName() const override { return "Form_Announcement"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void DoChoosePage(int page);
    void ShowAnnounceInfo();

    std::vector<oneAnnouncementData> m_pages;
    std::array<Tab, C_MaxAnnouncementDataNumber> m_tabs;
    Ref<TextList> textList;
    int NowAnnounceChoose = 0;
    bool NeedReDownloadData = false;  // the last attempt failed, and this is the second one
    bool HadeShowTheForm = false;
    unsigned m_session = Session::Number();  // in which they were asked for; nobody wants them after a logout
};
