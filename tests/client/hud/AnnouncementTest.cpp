/*
 * Feeds announcement files to the news form as text and checks which pages become tabs. LoadData
 * takes the place of a finished download, so a test can deliver a file late, twice or damaged
 * without a network. Text is read back from the tab labels and from the one detail field that
 * shows the chosen page. A good page must survive whatever stands after it in the file.
 */
#include "client/hud/CUI_Form_Announcement.h"
#include "engine/widgets/Toggle.h"
#include "tests/client/fixtures/FormTest.h"

namespace {

class Announcements : public FormTest {
protected:
    using News = CUI_Form_Announcement;
    void SetUp() override {
        FormTest::SetUp();
        Download("Form_Announcement");
    }
    static std::string Page(const std::string& title, const std::string& text) {
        return "{\n\"title\": \"" + title + "\",\n\"oneAnnounceInfo\": \"" + text + "\"\n}\n";
    }
    int Tabs() {
        int count = 0;
        for (int i = 1; i <= 4; ++i) count += Shows<News>("infogrey_" + std::to_string(i));
        return count;
    }
};

// Six pages come in and the last two get no tab. The first page is chosen at the start, and a
// chosen third page falls back to the first when a new file has only one.
TEST_F(Announcements, ShowATabForEachOfAtMostFourPages) {
    std::string file;
    for (const char* title : {"A", "B", "C", "D", "E", "F"})
        file += Page(title, std::string("about ") + title);
    Form<News>()->LoadData(file);
    EXPECT_EQ(Tabs(), 4);
    EXPECT_EQ(Text<News>("infogrey_4"), "D");
    EXPECT_EQ(Text<News>("infodetail2"), "about A");

    Part<News>("infogrey_3")->Get<Toggle>()->Set(true);
    EXPECT_EQ(Text<News>("infodetail2"), "about C");
    Form<News>()->LoadData(file);  // the button was pressed twice on a slow line
    EXPECT_TRUE(Form<News>()->Visible());
    Form<News>()->LoadData(Page("New", "news"));  // the page that was chosen is gone
    EXPECT_EQ(Text<News>("infodetail2"), "news");
    EXPECT_TRUE(Part<News>("infogrey_1")->Get<Toggle>()->Value());
}

// A bad page ends the reading, but the pages before it count. If the very first page is broken,
// one tab with a standing text appears instead. A file that yields no page at all leaves the form
// closed.
TEST_F(Announcements, TakeWhatIsGoodOfAFile) {
    struct Case {
        const char* what;
        std::string file;
        int tabs;
        const char* title;
    };
    const Case cases[] = {
        {"remarks within a page", "{\n// no field\n\"title\": \"A\",\r\n\"oneAnnounceInfo\": \"a\"\n}", 1,
         "A"},
        {"fields beside the brace", "{\"title\": \"A\",\n\"oneAnnounceInfo\": \"a\"\n}\n" + Page("B", "b"), 2,
         "A"},
        {"a page without a text ends it", Page("A", "a") + Page("B", "b") + Page("C", "") + Page("D", "d"), 2,
         "A"},
        {"a broken page ends it", Page("A", "a") + "{\n\"title\n}\n" + Page("C", "c"), 1, "A"},
        {"the first page is broken", "{\n\"title\n}\n" + Page("B", "b"), 1, "暂无公告"},
        {"a field of another kind", "{\n\"title\": 5, \"oneAnnounceInfo\": \"a\"\n}\n", 0, ""},
        {"nothing in it", "", 0, ""},
        {"never closed", "{\n\"title\": \"A\"", 0, ""},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        Form<News>()->LoadData(one.file);
        EXPECT_EQ(Form<News>()->Visible(), one.tabs > 0);
        EXPECT_EQ(Tabs(), one.tabs);
        if (one.tabs == 0) continue;
        EXPECT_EQ(Text<News>("infogrey_1"), one.title);
        // The form must be closed before the next case, or one that expects no tabs would find it
        // still open.
        Form<News>()->Disappear();
    }
}

TEST_F(Announcements, LoseOnlyWhatTheirTemplateLacks) {
    WithoutEachPart("Form/Form_Announcement", [&] {
        Form<News>()->LoadData(Page("A", "a") + Page("B", "b"));
        EXPECT_TRUE(Form<News>()->Visible());
        // The body runs on templates that lack a part, which may be this very tab, so it is looked
        // up before use.
        if (const auto tab = Part<News>("infogrey_2")) tab->Get<Toggle>()->Set(true);
        Form<News>()->LoadData("");
    });
}

// A file asked for before the logout must not open the form for whoever comes next. Asking again
// in the new session makes the same file welcome.
TEST_F(Announcements, AreNotForWhoHasLoggedOutMeanwhile) {
    Form<News>()->LoadAnnouncementSetting();
    Session::End();
    Form<News>()->LoadData(Page("A", "a"));
    EXPECT_FALSE(Form<News>()->Visible());
    Form<News>()->LoadAnnouncementSetting();
    Form<News>()->LoadData(Page("A", "a"));
    EXPECT_TRUE(Form<News>()->Visible());
}

// The first failure leads to another try and shows nothing. The second gives up, shows the
// standing text and also takes away the red hint.
TEST_F(Announcements, SaySoWhenTheyCanNotBeFetched) {
    EXPECT_TRUE(Form<News>()->NeedShowRedHint());
    Form<News>()->DownloadFail();
    EXPECT_FALSE(Form<News>()->Visible()) << "it tries again first";
    Form<News>()->DownloadFail();
    EXPECT_EQ(Text<News>("infodetail2"), "[000000]暂无公告");
    EXPECT_FALSE(Form<News>()->NeedShowRedHint());
}

}  // namespace
