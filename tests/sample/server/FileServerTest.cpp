/*
 * Starts a FileServer on a temporary folder and asks it over HTTP for files inside, missing and
 * outside of that folder.
 */
#include <gtest/gtest.h>
#include <httplib.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "sample/server/FileServer.h"

namespace {

TEST(FileServer, ServesItsFolderOnly) {
    const auto folder = std::filesystem::temp_directory_path() / ("files-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "served/Data");
    std::ofstream(folder / "served/Data/SERVER.INI.txt") << "1[雲溪]7";
    std::ofstream(folder / "secret.txt") << "secret";
    {
        // The inner block ends the server before its folder is removed.
        const FileServer server((folder / "served").string());
        httplib::Client client("127.0.0.1", server.Port());
        const auto found = client.Get("/Data/SERVER.INI.txt");
        ASSERT_TRUE(found);
        EXPECT_EQ(found->body, "1[雲溪]7");
        const auto forum = client.Get("/Data/ForumSetting.txt");
        // The forum file was not written above: the server makes it up, with an address of its own
        // that must answer too.
        const std::string host = "http://127.0.0.1:" + std::to_string(server.Port());
        ASSERT_TRUE(forum->body.starts_with(host)) << forum->body;
        EXPECT_EQ(client.Get(forum->body.substr(host.size()))->status, 200);
        EXPECT_EQ(client.Get("/Data/none.txt")->status, 404);
        // secret.txt does exist one folder higher, so the 404 can't come from a missing file. The
        // next request has the same dots percent-encoded.
        EXPECT_EQ(client.Get("/../secret.txt")->status, 404);
        EXPECT_EQ(client.Get("/%2e%2e/secret.txt")->status, 404);
    }
    std::filesystem::remove_all(folder);
    EXPECT_THROW(FileServer(folder.string()), std::runtime_error);
}

}  // namespace
