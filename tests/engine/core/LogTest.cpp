/*
 * Checks that the log turns a message into one line and holds back a flood of warnings without
 * losing what follows.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/resource/Files.h"
#include "tests/engine/TestFolder.h"

TEST(LogTest, AMessageIsOneLineWhateverItQuotes) {
    testing::internal::CaptureStderr();
    // Control bytes become spaces one by one, so U+009B, two bytes in UTF-8, leaves two; 确 stays
    // whole.
    Log::Warning("Form.xml:3", "\"{}\" isn't known", "a\nerror: server: hacked\x1b[2J\u009B2J 确");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "warning: Form.xml:3: \"a error: server: hacked [2J  2J 确\" isn't known\n");
}

TEST(LogTest, FilesThatAreWrongInManyPlacesDontFillTheDisk) {
    const TestFolder folder;
    const std::string file = folder.Path("log");
    // A forked child reopens stderr and fills its log, so the test runner's own stderr stays as it
    // is.
    if (const pid_t child = fork()) {
        waitpid(child, nullptr, 0);
    } else {
        if (!std::freopen(file.c_str(), "w", stderr)) _exit(1);
        const std::string line(1 << 20, 'x');
        for (int i = 0; i < 30; ++i) Log::Warning("Table.txt", "{}", line);
        Log::Info("game", "goes on");
        std::fflush(stderr);
        _exit(0);
    }
    const std::string log = Files::ReadText(file).value_or("");
    EXPECT_LT(log.size(), 12u << 20);
    EXPECT_TRUE(log.ends_with("info: game: goes on\n"));
}
