/*
 * These tests seal texts with a key kept in a file of the data folder and open them again. The
 * fixture points Files at a folder of its own before each test, so a test begins without a key and
 * the first Seal has to make one. From then on what was sealed opens only as long as that key and
 * the sealed letters stay as they were.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "engine/resource/Files.h"
#include "engine/resource/Secrets.h"
#include "tests/engine/TestFolder.h"

namespace {

class Sealed : public testing::Test {
protected:
    Sealed() { Files::SetFolders(m_folder.Path("data"), m_folder.Path("cache")); }
    TestFolder m_folder;
};

TEST_F(Sealed, OpensAgainAndSaysNothing) {
    for (const std::string text : {"", "a", "secret", "密碼; 12"}) {
        const std::string sealed = Secrets::Seal(text);
        EXPECT_EQ(Secrets::Unseal(sealed), text);
        // Sealing the same text twice must differ, or equal secrets could be told by their sealed
        // form.
        EXPECT_NE(sealed, Secrets::Seal(text));
        EXPECT_EQ(
            sealed.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/="),
            std::string::npos);
    }
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(m_folder.Path("data/key")).permissions() & perms::all,
              perms::owner_read | perms::owner_write);
}

TEST_F(Sealed, StaysShutWhenAnythingHasChanged) {
    const std::string sealed = Secrets::Seal("secrets!");  // fills the last letter
    for (size_t i = 0; i < sealed.size(); i += 3) {
        std::string changed = sealed;
        changed[i] = changed[i] == 'A' ? 'B' : 'A';
        EXPECT_FALSE(Secrets::Unseal(changed)) << i;
    }
    for (const char* text : {"", "secret", "====", "AAAA"}) EXPECT_FALSE(Secrets::Unseal(text)) << text;

    Files::Remove(m_folder.Path("data/key"));
    EXPECT_FALSE(Secrets::Unseal(sealed));
    // This seals with a new key, which must not open the older text either.
    Secrets::Seal("another");
    EXPECT_FALSE(Secrets::Unseal(sealed));
}

TEST_F(Sealed, OpensForClientsThatStartedAtTheSameMoment) {
    std::array<std::string, 8> sealed;
    {
        // Leaving this block joins the threads, so all eight texts are written before they are
        // read.
        std::vector<std::jthread> clients;
        for (std::string& text : sealed) clients.emplace_back([&] { text = Secrets::Seal("secret"); });
    }
    for (const std::string& text : sealed) EXPECT_EQ(Secrets::Unseal(text), "secret");
}

}  // namespace
