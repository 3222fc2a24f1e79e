/*
 * Fetches the news file, cuts it into JSON blocks and shows each as a page behind a tab.
 * LoadAnnouncementSetting starts the download, which ends in LoadData or DownloadFail; these fill
 * the pages and only then call Appear. OnAppearDo fits the tabs to the pages, and a change of tab
 * leads through DoChoosePage to the text. The session number noted at the request keeps an answer
 * from reaching the player after a logout.
 */
#include "client/hud/CUI_Form_Announcement.h"

#include <nlohmann/json.hpp>
#include <optional>

#include "client/base/app/QZ.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TextParts.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr const char* kNoNews = "暂无公告";

// The lines from one that begins with { to the next one that begins with }. Nothing when the file is through.
std::optional<std::string> NextBlock(std::string_view& file) {
    std::string block;
    while (!file.empty()) {
        const std::string_view line = NextLine(file);
        // Lines starting with // are left out inside a block too, and whatever stands between
        // blocks is skipped.
        if (line.starts_with("//") || (block.empty() && !line.starts_with('{'))) continue;
        // Only a later line can end the block: one written as {...} on a single line stays open
        // until a line begins with }.
        const bool ends = !block.empty() && line.starts_with('}');
        block += line;
        if (ends) return block;
    }
    return std::nullopt;
}

std::string TextOf(const nlohmann::json& page, const char* field) {
    const auto text = page.find(field);
    return text != page.end() && text->is_string() ? text->get<std::string>() : std::string();
}

}  // namespace

void CUI_Form_Announcement::LoadAnnouncementSetting() {
    m_session = Session::Number();
    QZ::CallDownload("AnnouncementSetting.txt", "Data/", E_TextKind::AnnounceSetting);
}

void CUI_Form_Announcement::LoadData(std::string_view file) {
    if (m_session != Session::Number()) return;
    m_pages.clear();
    while (m_pages.size() < C_MaxAnnouncementDataNumber) {
        const auto block = NextBlock(file);
        if (!block) break;
        // With exceptions switched off, broken text gives a value that isn't an object, which the
        // next test catches.
        const auto json = nlohmann::json::parse(*block, nullptr, false);
        if (!json.is_object()) {
            Log::Warning("announcements", "page {} can't be read", m_pages.size() + 1);
            // Only when the very first page is broken; otherwise the pages read so far are kept
            // and shown. NeedShowRedHint knows the notice by this title.
            if (m_pages.empty()) m_pages.push_back({kNoNews, "[000000]当前无公告"});
            break;
        }
        oneAnnouncementData page{TextOf(json, "title"), TextOf(json, "oneAnnounceInfo")};
        // A page lacking its title or text ends the reading, and later pages are dropped with it.
        // If it was the first, the list stays empty and OnAppearDo closes the form again.
        if (page.title.empty() || page.oneAnnounceInfo.empty()) break;
        m_pages.push_back(std::move(page));
    }
    Appear();
}

void CUI_Form_Announcement::DownloadFail() {
    if (m_session != Session::Number()) return;
    m_pages = {{kNoNews, std::string("[000000]") + kNoNews}};
    // Turns at each failure: one that finds it false asks again, one that finds it true clears it
    // and shows the notice instead. So two failures in a row don't lead to endless requests.
    NeedReDownloadData = !NeedReDownloadData;
    if (NeedReDownloadData)
        LoadAnnouncementSetting();
    else
        Appear();
}

bool CUI_Form_Announcement::NeedShowRedHint() const {
    // An empty list counts as possible news, because nothing has been fetched yet; only the notice
    // standing alone does not.
    return !HadeShowTheForm && !(m_pages.size() == 1 && m_pages.front().title == kNoNews);
}

void CUI_Form_Announcement::OnCreateDo() {
    OnClick("btn_close", &CUI_Form_Announcement::Disappear);
    textList = Child<TextList>("infodetail2");
    for (int i = 0; i < C_MaxAnnouncementDataNumber; ++i) {
        const std::string name = "infogrey_" + std::to_string(i + 1);
        m_tabs[i] = {Child<Toggle>(name), Child<Label>(name + "/Label")};
        if (!m_tabs[i].toggle) continue;
        m_tabs[i].toggle->onChange.Set(
            Action<Ref<Toggle>>::To(this, &CUI_Form_Announcement::DoChoosePage, i));
        m_tabs[i].toggle->Set(i == NowAnnounceChoose);
    }
}

void CUI_Form_Announcement::OnAppearDo() {
    HadeShowTheForm = true;
    if (m_pages.empty()) return Disappear();
    const int count = static_cast<int>(m_pages.size());
    for (int i = 0; i < C_MaxAnnouncementDataNumber; ++i) {
        g_Func::SetGOActive(m_tabs[i].toggle, i < count);
        if (i < count) g_Func::SetLabelShow(m_tabs[i].caption, m_pages[i].title);
    }
    // A new file may have fewer pages than the last: with the fourth tab chosen (3) and two pages
    // now, the choice falls back to the first.
    if (NowAnnounceChoose >= count) {
        NowAnnounceChoose = 0;
        if (m_tabs[0].toggle) m_tabs[0].toggle->Set(true);
    }
    ShowAnnounceInfo();
}

void CUI_Form_Announcement::DoChoosePage(int page) {
    const auto [toggle, caption] = m_tabs.at(page);
    if (caption) caption->SetColor(toggle->Value() ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1});
    // Both the tab let go and the one chosen come here for their colour, but only the chosen one
    // may change the page.
    if (!toggle->Value()) return;
    NowAnnounceChoose = page;
    ShowAnnounceInfo();
}

void CUI_Form_Announcement::ShowAnnounceInfo() {
    // A tab can change while the form is hidden or before there are pages; the choice is kept, and
    // OnAppearDo shows its text later.
    if (!Visible() || !textList || NowAnnounceChoose >= static_cast<int>(m_pages.size())) return;
    textList->Clear();
    textList->Add(m_pages[NowAnnounceChoose].oneAnnounceInfo);
    textList->SetScrolled(0);
}
