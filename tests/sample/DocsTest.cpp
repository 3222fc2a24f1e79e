#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"

namespace {

// What stands in a page between "```xml" and "```", if it is a whole screen.
std::vector<std::string> ScreensOf(const std::string& page) {
    const std::string text = Files::ReadText(std::string(ProjectPath("docs/")) + page).value_or("");
    const std::string_view begin = "```xml\n", end = "```";
    std::vector<std::string> screens;
    for (size_t at = 0; (at = text.find(begin, at)) != text.npos;) {
        at += begin.size();
        const std::string block = text.substr(at, text.find(end, at) - at);
        if (block.find("\n</panel>") != block.npos) screens.push_back(block);
    }
    return screens;
}

TEST(Docs, TheScreensInThemWorkAsWritten) {
    const World world;
    const TestFolder folder;
    std::vector<std::string> errors;
    Log::Listen([&](Log::Level level, std::string_view where, std::string_view text) {
        if (level == Log::Level::Error) errors.push_back(fmt::format("{}: {}", where, text));
    });
    for (const char* page : {"templates.md", "forms.md"}) {
        const auto screens = ScreensOf(page);
        EXPECT_FALSE(screens.empty()) << page;
        for (const auto& screen : screens) {
            folder.Write("Form_First.xml", screen);
            Resources::SetFolders({folder.Path(), ProjectPath("sample/content/forms")});
            EXPECT_TRUE(Resources::Make("Form_First", nullptr)) << screen;
        }
    }
    EXPECT_THAT(errors, testing::IsEmpty());
    Resources::SetFolders({});
    Log::Listen({});
}

}  // namespace
