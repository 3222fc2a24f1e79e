// What the pages of docs/ show works as it stands there.
#include <regex>

#include "client/base/app/OperatorKeys.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "sample/pack/Content.h"
#include "tests/sample/OwnWorld.h"
#include "tests/sample/WorldTest.h"

namespace fs = std::filesystem;

namespace {

// What stands in a page between "```LANGUAGE" and "```".
std::vector<std::string> BlocksOf(const std::string& page, const std::string& language = "") {
    // A page that can't be read counts as empty and gives no blocks, so callers have to make sure
    // that they got some.
    const std::string text = Files::ReadText(ProjectPath("docs/" + page)).value_or("");
    std::vector<std::string> blocks;
    for (size_t begin = 0; (begin = text.find("```", begin)) != text.npos;) {
        const size_t code = text.find('\n', begin) + 1, end = text.find("```", code);
        // The language is what stands between the fence and the line's end. With "```xml" at 0 the
        // code begins at 7, and 7 - 0 - 4 = 3 characters are compared. The match is exact, so a
        // fence without a language is found by the empty default only.
        if (text.substr(begin + 3, code - begin - 4) == language)
            blocks.push_back(text.substr(code, end - code));
        // Steps over the closing fence, which would otherwise be taken for the opening of the next
        // block.
        begin = end + 3;
    }
    return blocks;
}

TEST(Docs, TheScreensInThemWorkAsWritten) {
    const World world;
    const TestFolder folder;
    std::vector<std::string> errors;
    Log::Listen([&](Log::Level level, std::string_view where, std::string_view text) {
        if (level == Log::Level::Error) errors.push_back(fmt::format("{}: {}", where, text));
    });
    for (const char* page : {"templates.md", "forms.md"}) {
        int screens = 0;
        for (const auto& block : BlocksOf(page, "xml")) {
            // A whole screen ends with its panel's closing tag at the start of a line; an indented
            // one belongs to a fragment.
            if (block.find("\n</panel>") == block.npos) continue;  // only a part
            ++screens;
            folder.Write("Form_First.xml", block);
            Resources::SetFolders({folder.Path(), ProjectPath("sample/content/forms")});
            EXPECT_TRUE(Resources::Make("Form_First", nullptr)) << block;
        }
        // Without this a page whose blocks are no longer recognised would pass unchecked.
        EXPECT_GT(screens, 0) << page;
    }
    EXPECT_THAT(errors, testing::IsEmpty());
    // Folders and listener outlast the test, and the listener refers to the local list of errors,
    // so both are reset before that list goes.
    Resources::SetFolders({});
    Log::Listen({});
}

TEST(Docs, TellAllThatAnOperatorCanSet) {
    const std::string page = Files::ReadText(ProjectPath("docs/client.md")).value();
    // The first pattern finds table rows whose first cell begins with a dotted name, the second
    // picks each name out of that cell. A cell with "A.x, A.y" thus tells of two keys.
    const std::regex row(R"(\n\| (\w+\.[^|]+) \|)"), key(R"(\w+\.\w+)");
    std::vector<std::string> told;
    for (std::sregex_iterator found(page.begin(), page.end(), row), end; found != end; ++found) {
        const std::string cell = (*found)[1];
        for (std::sregex_iterator name(cell.begin(), cell.end(), key); name != end; ++name)
            told.push_back(name->str());
    }
    // Fails for a key that the page leaves out, for one that doesn't exist and for one that is
    // told twice.
    EXPECT_THAT(told, testing::UnorderedElementsAreArray(kOperatorKeys));
}

class Page : public WorldTest {};

// Takes the first block without a language. If there is none, at() throws and the test fails.
TEST_F(Page, OfTheDriverHasAScriptThatLogsIn) { EXPECT_TRUE(Follow(BlocksOf("driver.md").at(0))); }

// The project with the new feature of docs/forms.md. The build has written the page's files into a folder.
struct WithFeature : OwnWorld {
    WithFeature() {
        for (const char* folder : {"sample", "tour/ways"})
            LinkAll(ProjectPath(folder), m_project.Path(folder));
        const fs::path page = BuildPath("page");
        for (const auto& file : fs::recursive_directory_iterator(page)) {
            if (file.is_directory()) continue;
            const std::string name = file.path().lexically_relative(page);
            const std::string text = Files::ReadText(file.path()).value();
            const bool adds = name == "sample/content/requests.txt";  // the others are new
            const std::string old = adds ? Files::ReadText(m_project.Path(name)).value() : "";
            // What stands here may be a link into the real project, so it is removed first and the
            // new file doesn't write through it. The old text has to be read before that.
            fs::remove(m_project.Path(name));
            m_project.Write(name, old + text);
        }
        // Throwing keeps the test from running against content without the feature.
        if (PackWorld(m_project.Path("sample/content"), m_links.Path(), {}, false) != 0)
            throw std::runtime_error("the feature's content can't be packed");
    }
    TestFolder m_project;
};

// The order of the bases matters: WithFeature packs the content before WorldTest is constructed
// with the folder of links, and its folders are removed only after WorldTest is gone.
class NewFeature : protected WithFeature, public WorldTest {
protected:
    NewFeature() : WorldTest(m_links.Path()) {}
};

TEST_F(NewFeature, IsMadeAsItsPageTells) { EXPECT_TRUE(Play(m_project.Path("tour/well.txt"))); }

}  // namespace
