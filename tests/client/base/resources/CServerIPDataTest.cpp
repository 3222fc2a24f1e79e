/*
 * Sends texts for the list of game servers through a real download and checks which databases and
 * addresses come out of them. Read serves a text, has the list ask for it and returns whether the
 * list accepted it. The tests then look at the names, the lookup by number and what can be
 * selected.
 */
#include <gmock/gmock.h>

#include "client/base/app/QZ.h"
#include "client/base/resources/CServerIPData.h"
#include "tests/client/base/resources/Downloads.h"

namespace {

class ServerList : public Downloads {
protected:
    // As it comes from the server.
    bool Read(const std::string& text) {
        // Both handlers store a result, so a failed download ends the wait as well and counts as
        // not read.
        manager->Initialize(3,
                            FuncAfterDownloadDo::Do(
                                manager.Get(), [&](auto& file) { read = list->DoLoadFromDownload(file); }),
                            FuncAfterDownloadDo::Do(manager.Get(), [&](auto&) { read = false; }));
        server.Serve("Data/SERVER.INI.txt", text);
        // Emptied before the call, or the result of the former text would end the wait at once.
        read = std::nullopt;
        EXPECT_TRUE(list->DoCallDownload());
        EXPECT_TRUE(Until([&] { return read.has_value(); }));
        return read.value_or(false);
    }
    std::string Names() const {
        std::string names;
        for (const auto& db : list->CurrentDBInfoList()) names += db.DBName + " ";
        return names;
    }

    Ref<CDownloadManager> manager = game->Add<CDownloadManager>();
    Ref<CServerIPData> list = game->Add<CServerIPData>();
    std::optional<bool> read;
};

TEST_F(ServerList, DatabasesHaveGameServers) {
    // The literal is split after the byte order mark, because the e of "early" would be read as
    // another hex digit.
    ASSERT_TRUE(
        Read("\xEF\xBB\xBF"
             "early*0.0.0.0\n"
             "1 [ Main ] 7 // the first one\n"
             "  one * 10.0.0.1 \r\n"
             "two*10.0.0.2\n"
             "again*10.0.0.1\n"
             "nothing here\n"
             "x[Odd]y\n"
             "2[Hidden]95\n"
             "-1[Listed]300\n"));
    EXPECT_EQ(Names(), "Main Odd Hidden Listed ");
    const COneDBInfo* main = list->FindOneByDBNo(7);
    ASSERT_TRUE(main);
    // The third server repeats the address of the first and is dropped. The one above the first
    // database belongs to none.
    ASSERT_EQ(main->GSIpList.size(), 2);
    EXPECT_EQ(main->GSIpList[1].Name, "two");
    EXPECT_THAT(main->GetOneRandomGSIp(), testing::StartsWith("10.0.0."));
    EXPECT_EQ(list->GetLastCanSelect(), main);
    EXPECT_FALSE(list->FindOneByDBNo(300));
    EXPECT_THAT(list->CanSelectDBs(), testing::SizeIs(2));

    // A new text replaces the former list. Old keeps its place among the names although its number
    // finds nothing.
    ASSERT_TRUE(Read("1[Old]1\n1[New]2\n2[Never]95\n3[Again]2"));
    EXPECT_EQ(Names(), "Old New Never Again ");
    EXPECT_FALSE(list->FindOneByDBNo(1));
    EXPECT_THAT(list->CanSelectDBs(), testing::SizeIs(1));
}

TEST_F(ServerList, SomethingElseLeavesTheFormerList) {
    ASSERT_TRUE(Read("1[Main]7"));
    // The script holds brackets as a database line does, and is still refused.
    for (const char* text :
         {"", "Please log in to the hotel's network", "<html><script>a[0] = 1;</script></html>"}) {
        EXPECT_FALSE(Read(text));
        EXPECT_EQ(Names(), "Main ");
    }
}

TEST_F(ServerList, NewerClientsGetTheReviewersDatabases) {
    // The client counts as newer than 1068.0 but not than 1068.1, and a version without a second
    // part doesn't count. Lines marked <-- then replace the others, except those above the
    // version.
    const struct {
        const char* version;
        bool forReviewers;
    } cases[] = {{"1068.1", false}, {"1068", false}, {"1069.0", false}, {"1068.0", true}, {"1067.9", true}};
    for (const auto& [version, forReviewers] : cases) {
        ASSERT_TRUE(
            Read(fmt::format("<--1[Too early]5\n"
                             "<--CurrentVersion:{}\n"
                             "1[Main]7\n"
                             "<--1[Review]8\n"
                             "<--gs*10.0.0.8//9\n"
                             "<--x[Wrong]9\n"
                             "<--lost*10.0.0.9\n",
                             version)));
        EXPECT_EQ(list->IsForReveiwer(), forReviewers) << version;
        EXPECT_EQ(Names(), forReviewers ? "Review " : "Main ") << version;
        if (!forReviewers) continue;
        EXPECT_EQ(list->GetReviewerDB()->GetOneRandomGSIp(), "10.0.0.8//9");
        // The server that follows the faulty database line isn't added to the one before it.
        EXPECT_EQ(list->GetReviewerDB()->GSIpList.size(), 1);
    }
}

}  // namespace
