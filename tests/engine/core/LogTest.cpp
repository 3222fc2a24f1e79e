#include <gtest/gtest.h>

#include "engine/core/Log.h"

TEST(LogTest, AMessageIsOneLineWhateverItQuotes) {
    testing::internal::CaptureStderr();
    Log::Warning("Form.xml:3", "\"{}\" isn't known", "a\nerror: server: hacked\x1b[2J\u009B2J 确");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "warning: Form.xml:3: \"a error: server: hacked [2J  2J 确\" isn't known\n");
}
