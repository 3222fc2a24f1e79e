/*
 * Checks DES texts written as hex and as Base64, with key and vector taken from Config at the time
 * of the call.
 */
#include <gtest/gtest.h>

#include "client/base/types/DesTexts.h"
#include "engine/resource/Config.h"

// The expected texts are those of `openssl enc -des-cbc`.
TEST(DesTexts, AreWhatOthersRead) {
    using namespace g_Func;
    Config::Override("des.key", "12345678");
    Config::Override("des.iv", "abcdefgh");
    EXPECT_EQ(EncryptDES("hello 云 world"), "279B7818A24D0ECB34F18CD0910792DB");
    // The odd digit at the end is ignored, and 云 comes back as ? in this form, unlike in Base64.
    EXPECT_EQ(DecryptDES("279B7818A24D0ECB34F18CD0910792DB7"), "hello ? world");
    EXPECT_EQ(EncryptDESBase64("云溪"), "BooZL1tiUX8=");
    EXPECT_EQ(DecryptDESBase64("BooZL1tiUX8="), "云溪");
    for (const char* bad : {"no digits at all", "0011223344556677", ""})
        EXPECT_EQ(DecryptDES(bad) + DecryptDESBase64(bad), "");
    Config::Override("des.key", "");
    EXPECT_EQ(EncryptDES("hello"), "");
}
