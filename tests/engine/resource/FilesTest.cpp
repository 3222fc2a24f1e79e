/*
 * Tests the helpers that touch the disk: whole files and archives, the settings of the player, the
 * configuration of the operator, and the notes on which files were read last. They work on real
 * files in a test folder. Settings, Config and the folders of Files are shared by the whole
 * program, so a test opens or loads its own before it relies on them. Where several clients
 * matter, the test forks; such a child ends by itself and never returns to the test runner.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/wait.h>

#include "engine/core/Text.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/LastRead.h"
#include "engine/resource/Settings.h"
#include "tests/engine/TestFolder.h"
#include "tests/engine/ZipFile.h"

namespace {

TEST(Files, AreReplacedAsAWhole) {
    const TestFolder folder;
    // Neither of the two folders exists yet; writing the file makes them.
    const std::string path = folder.Path("a/b/file");
    EXPECT_FALSE(Files::Read(path));
    EXPECT_TRUE(Files::Write(path, "first"));
    EXPECT_TRUE(Files::Write(path, "second"));
    EXPECT_EQ(Files::ReadText(path), "second");
    // The mask leaves only the rights of owner, group and others, without special bits such as the
    // sticky one.
    const auto rights = [&] {
        return std::filesystem::status(path).permissions() & std::filesystem::perms::all;
    };
    EXPECT_EQ(rights(), std::filesystem::perms(0600));
    // The text is the same as before, so a write that skipped equal content would leave the old
    // rights.
    EXPECT_TRUE(Files::Write(path, "second", Files::Readers::Everybody));
    EXPECT_EQ(rights(), std::filesystem::perms(0644));
    EXPECT_FALSE(Files::Write(folder.Path("a"), "over a folder"));
    EXPECT_FALSE(Files::Read(folder.Path("a")));
    const auto left = std::filesystem::recursive_directory_iterator(folder.Path());
    // The three are a, a/b and a/b/file. Counting after the refused write also catches what that
    // one might have left behind.
    EXPECT_EQ(std::distance(begin(left), end(left)), 3);  // no temporary files
    Files::Remove(folder.Path("a"));
    EXPECT_FALSE(Files::Exists(path));
}

TEST(Files, SafeNamesStayInTheirFolder) {
    for (const char* good : {"a", "a/b.txt", "a b/確定.png", "a..b", ".hidden", "./a"})
        EXPECT_TRUE(Files::IsSafeName(good)) << good;
    // Two dots are refused as a whole part of the path, even in "a/..", which doesn't leave the
    // folder; within a name, as in "a..b", they are fine. Backslashes and line breaks are refused
    // everywhere.
    for (const char* bad : {"", "/a", "..", "../a", "a/../../b", "a/..", "a\\b", "a\nb"})
        EXPECT_FALSE(Files::IsSafeName(bad)) << bad;
}

TEST(Files, TheDiskTellsItsRoomBeforeThereIsAFolder) {
    const TestFolder folder;
    // UINT64_MAX stands for a size that isn't known. A folder that is still missing, a relative
    // path and an empty one must all give a real number instead.
    for (const std::string& missing : {folder.Path("not/yet"), std::string("not/yet"), std::string()})
        EXPECT_LT(Files::FreeBytes(missing), UINT64_MAX) << missing;
    EXPECT_EQ(Files::FreeBytes("/proc/self/comm"), UINT64_MAX);  // one that doesn't tell its size
}

class Archives : public testing::Test {
protected:
    // Takes what was unpacked off the room, so one allowance can serve several archives.
    bool Unzip(const std::string& archive, uint64_t& room, std::stop_token stop = {}) const {
        return Files::Unzip(archive, target, ".txt", room, std::move(stop));
    }
    // Writes the archive anew for each call, because unpacking removes it. The room is a copy
    // here, so what is left of it is lost.
    bool Unzip(std::vector<std::pair<std::string, std::string>> entries, uint64_t room = 1 << 20) const {
        return Unzip(folder.Write("x.zip", MakeZip(entries)), room);
    }

    const TestFolder folder;
    // Has to stand after the folder, as members are made in this order.
    const std::string target = folder.Path("deep/target");
};

TEST_F(Archives, StayInTheirFolderAndLimit) {
    constexpr uint64_t kBlock = 4096;  // taken by each file and folder, also by empty ones
    // Five blocks are two files and three folders: deep, deep/target and Data. The 3 bytes are the
    // text "old".
    EXPECT_TRUE(Unzip({{"Data/a.txt", "old"}, {"empty.txt", ""}}, 5 * kBlock + 3));
    // The folders are there already, so only the replaced file counts: one block and its 3 bytes.
    EXPECT_TRUE(Unzip({{"Data/a.txt", "new"}}, kBlock + 3));
    EXPECT_EQ(Files::ReadText(target + "/Data/a.txt"), "new");
    EXPECT_TRUE(Files::Exists(target + "/empty.txt"));
    // a, a/b, a/b/c and the file need four blocks; one byte less is too little.
    EXPECT_FALSE(Unzip({{"a/b/c/d.txt", ""}}, 4 * kBlock - 1));
    for (const char* name : {"../escaped.txt", "/tmp/escaped.txt", "a\\..\\..\\escaped.txt"})
        EXPECT_FALSE(Unzip({{name, "x"}}));
    // From the target, "../escaped.txt" would land here, and so would the name with backslashes if
    // they were taken for slashes.
    EXPECT_FALSE(Files::Exists(folder.Path("deep/escaped.txt")));
    // The room is one byte short of the 5000000 that come out.
    EXPECT_FALSE(Unzip({{"large.txt", std::string(5000000, 'x')}}, kBlock + 4999999));  // small while packed
    uint64_t room = 2 * kBlock + 100;
    EXPECT_FALSE(Unzip(folder.Write("y.zip", "no archive"), room));
    EXPECT_FALSE(Unzip(folder.Write("z.zip", ""), room));
    EXPECT_FALSE(Unzip(folder.Path("missing.zip"), room));
    EXPECT_TRUE(Unzip(folder.Write("x.zip", MakeZip({{"a.txt", "12345"}, {"b.txt", "67"}})), room));
    // The three failures before took nothing. Of the 2 * 4096 + 100 bytes the two files took a
    // block each and 5 + 2 bytes, which leaves 93.
    EXPECT_EQ(room, 93u);
}

TEST_F(Archives, LeaveNothingInTheWayOfOthers) {
    // Leaves a file where the next archive has the folder Data, and a folder where it has the file
    // b.txt. Both must give way.
    EXPECT_TRUE(Unzip({{"Data", ""}, {"b.txt/c.txt", ""}, {"t", ""}}));
    // A backslash within an entry's name separates folders, so the last file lands in a folder of
    // its own.
    EXPECT_TRUE(Unzip({{"Data/", ""}, {"Data/a.txt", "a"}, {"b.txt", "b"}, {"窗 口\\50%.txt", "c"}}));
    EXPECT_EQ(Files::ReadText(target + "/Data/a.txt"), "a");
    EXPECT_EQ(Files::ReadText(target + "/b.txt"), "b");
    EXPECT_EQ(Files::ReadText(target + "/窗 口/50%.txt"), "c");
}

TEST_F(Archives, EndWhenToldOrWhenTheDiskIsNearlyFull) {
    const auto unzip = [&](std::stop_token stop) {
        uint64_t room = 1 << 20;
        return Unzip(folder.Write("x.zip", MakeZip({{"a.txt", "a"}})), room, stop);
    };
    std::stop_source leaving;
    leaving.request_stop();
    EXPECT_FALSE(unzip(leaving.get_token()));
    // The room to be left on the disk; no disk has so much, so unpacking must give up. The value
    // is shared by the program and has to be put back before the next test.
    const auto usual = std::exchange(Files::leftToOthers, UINT64_MAX);
    EXPECT_FALSE(unzip({}));
    Files::leftToOthers = usual;
    EXPECT_FALSE(Files::Exists(target + "/a.txt"));
    // The archive is removed even though nothing came out of it.
    EXPECT_FALSE(Files::Exists(folder.Path("x.zip")));
}

TEST(SettingsFile, RemembersAndSurvivesDamage) {
    const TestFolder folder;
    const std::string path = folder.Path("settings.json");
    Settings::Open(path);
    EXPECT_EQ(Settings::GetInt("zipVision", 1), 1);
    Settings::Set("number", -5);
    Settings::Set("part", 0.35f);
    Settings::Set("text", "確定;\"\n");
    // These two bytes are no valid UTF-8, which JSON can't hold as they are. So below only the
    // presence of the key is checked, not its value.
    Settings::Set("bytes", std::string("\xFF\xFE", 2));
    Settings::Set("gone", 1);
    Settings::Remove("gone");
    Settings::Save();
    // Comes after Save, so it is lost when the file is opened again.
    Settings::Set("unsaved", 1);

    Settings::Open(path);
    EXPECT_EQ(Settings::GetInt("number"), -5);
    EXPECT_EQ(Settings::GetFloat("number"), -5.0f);
    EXPECT_EQ(Settings::GetFloat("part"), 0.35f);
    EXPECT_EQ(Settings::GetString("text"), "確定;\"\n");
    EXPECT_TRUE(Settings::Has("bytes"));
    // A text is no number, so the given default is returned.
    EXPECT_EQ(Settings::GetInt("text", 7), 7);
    EXPECT_FALSE(Settings::Has("gone"));
    EXPECT_FALSE(Settings::Has("unsaved"));

    // JSON that ends in the middle. Opening it starts without values, but puts the old text aside
    // as ".broken", and saving works again afterwards.
    folder.Write("settings.json", "{\"number\": ");
    Settings::Open(path);
    EXPECT_FALSE(Settings::Has("number"));
    EXPECT_EQ(Files::ReadText(path + ".broken"), "{\"number\": ");
    Settings::Set("number", 1);
    Settings::Save();
    Settings::Open(path);
    EXPECT_EQ(Settings::GetInt("number"), 1);
}

TEST(SettingsFile, IsSharedByClientsThatGoOnWithTheirOwn) {
    const TestFolder folder;
    const std::string path = folder.Path("settings.json");
    Settings::Open(path);
    for (const char* key : {"login", "gone"}) Settings::Set(key, "mine");
    Settings::Set("number", 1);
    Settings::Save();
    // Opening again makes these values the ones that later changes are measured against.
    Settings::Open(path);
    // Plays another client that saved in the meantime: it changed two values, added one and
    // dropped "gone".
    folder.Write("settings.json", R"({"login": "theirs", "number": 2, "new": 1})");
    Settings::Set("number", 1);  // as it was
    Settings::Set("volume", 3);
    Settings::Save();
    // Saving wrote only "volume" over the other client's file. This client keeps the values it has
    // in memory until it opens the file again.
    EXPECT_EQ(Settings::GetString("login"), "mine");
    Settings::Open(path);
    EXPECT_EQ(Settings::GetString("login"), "theirs");
    EXPECT_EQ(Settings::GetInt("number"), 2);
    for (const char* key : {"new", "volume"}) EXPECT_TRUE(Settings::Has(key));
    EXPECT_FALSE(Settings::Has("gone"));

    // Nothing is lost with the file, whatever becomes of it.
    for (const auto& spoil : {+[](const std::string& file) { Files::Remove(file); },
                              +[](const std::string& file) { Files::Write(file, "[1]"); }}) {
        // Once the file is missing, once it is valid JSON but no object. Saving then writes all
        // the values from memory, not only the changed one. Two rounds take "volume" from 3 to 5.
        spoil(path);
        Settings::Set("volume", Settings::GetInt("volume") + 1);
        Settings::Save();
        Settings::Open(path);
        EXPECT_EQ(Settings::GetString("login"), "theirs");
    }
    EXPECT_EQ(Settings::GetInt("volume"), 5);
}

TEST(SettingsFile, KeepsWhatIsSavedAtTheSameMoment) {
    const TestFolder folder;
    const std::string path = folder.Path("new/settings.json");
    constexpr int kClients = 4, kSaves = 25;
    const auto key = [](int client, int save) { return fmt::format("{}-{}", client, save); };
    std::vector<pid_t> clients;
    for (int client = 0; client < kClients; ++client) {
        // In the child fork returns 0, so it goes on below, while the parent starts the next one.
        // The folder "new" is missing at first, so the clients also compete in making it.
        clients.push_back(fork());
        if (clients.back()) continue;
        Settings::Open(path);
        for (int save = 0; save < kSaves; ++save) {
            // One key for each save: if two clients read the file at once and then wrote it one
            // after the other, a key would be missing from the 100 in the end.
            Settings::Set(key(client, save), 1);
            Settings::Save();
        }
        // Ends the child here; otherwise it would run on through this loop and the remaining
        // tests.
        _exit(0);
    }
    for (const pid_t client : clients) waitpid(client, nullptr, 0);
    Settings::Open(path);
    int kept = 0;
    for (int client = 0; client < kClients; ++client)
        for (int save = 0; save < kSaves; ++save) kept += Settings::Has(key(client, save));
    EXPECT_EQ(kept, kClients * kSaves);
}

TEST(SettingsFile, DoesNotWaitForAClientThatIsStopped) {
    const TestFolder folder;
    Settings::Open(folder.Path("settings.json"));
    Settings::Set("volume", 1);
    // The lock belongs to this opening of the folder, not to the process, so it also holds up the
    // Save of this same process.
    const int stopped = open(folder.Path().c_str(), O_RDONLY);
    ASSERT_EQ(flock(stopped, LOCK_EX), 0);
    EXPECT_TRUE(Settings::Save());
    Settings::Set("volume", 2);
    const auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(Settings::Save());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));  // once is enough
    close(stopped);
    // Who went on without his turn doesn't keep it.
    const int next = open(folder.Path().c_str(), O_RDONLY);
    // Would block for good if one of the saves still had the lock. The first descriptor had to be
    // closed before, as it held one too.
    EXPECT_EQ(flock(next, LOCK_EX), 0);
    close(next);
}

TEST(LastReadFiles, AreGoneOnceTheProgramHasDied) {
    const TestFolder folder;
    Files::SetFolders(folder.Path("data"), folder.Path("cache"));
    const auto write = [&](const char* name) { return folder.Write(name, "x"); };
    const std::string early = write("cache/early.bundle"), late = write("cache/a/late.bundle"),
                      unread = write("cache/unread.bundle"), other = write("other.bundle");
    // Plays one run of the program in a child. The early bundle is noted 600 frames before the
    // end, the others in the last frame. One note goes on behind the bundle's name with a line
    // break and another bundle's name, and one leaves the cache by way of "..".
    const auto play = [&](auto end) {
        if (const pid_t child = fork()) return void(waitpid(child, nullptr, 0));
        // Made with new, so that only the given end decides whether its destructor runs.
        auto* const lastRead = new LastRead;
        LastRead::Note(early);
        for (int frame = 0; frame < 600; ++frame) lastRead->BeginFrame();
        for (const std::string& file :
             {late + "/Picture.png\nunread.bundle", other, folder.Path("cache/a/../../other.bundle")})
            LastRead::Note(file);
        end(lastRead);
        _exit(0);
    };
    // Making a LastRead is what removes the files of a run that died. The names that remain are
    // strung together in a fixed order.
    const auto left = [&] {
        const LastRead next;
        std::string names;
        for (const std::string& file : {early, late, unread, other})
            if (Files::Exists(file)) names += LastPart(file);
        return names;
    };
    play([](LastRead* lastRead) { delete lastRead; });
    play([](LastRead*) { std::exit(1); });  // as the library of the desktop does when the player logs out
    EXPECT_EQ(left(), "early.bundlelate.bundleunread.bundleother.bundle");
    const LastRead running;
    LastRead::Note(unread);
    // A kill lets no code of the child run any more. Only late.bundle goes: early was read too
    // long before, other lies outside the cache, and unread is noted by a client that still runs.
    play([](LastRead*) { raise(SIGKILL); });
    EXPECT_EQ(left(), "early.bundleunread.bundleother.bundle");
}

TEST(ConfigFile, IsReadByPathsAndOverridden) {
    const TestFolder folder;
    Config::Load(folder.Write("client.json", R"({
        // an operator explains
        "wire": {"key": 5, "salt": "abc", "on": true}, "list": [1, 2]})"));
    EXPECT_EQ(Config::Number("wire.key"), 5);
    EXPECT_EQ(Config::Text("wire.key"), "5");
    EXPECT_EQ(Config::Text("wire.salt"), "abc");
    EXPECT_TRUE(Config::Flag("wire.on"));
    EXPECT_EQ(Config::Number("wire.salt", 3), 3);
    // 5 lies outside 1 to 4, and the default is given instead of the nearest bound.
    EXPECT_EQ(Config::Number("wire.key", 3, 1, 4), 3);
    EXPECT_EQ(Config::Text("missing", "x"), "x");
    Config::Override("wire.key", "6");
    EXPECT_EQ(Config::Number("wire.key"), 6);
    // A file that can't be read drops the values of the one before, but not what was overridden.
    Config::Load(folder.Write("client.json", "[1"));
    EXPECT_EQ(Config::Text("wire.salt"), "");
    EXPECT_EQ(Config::Number("wire.key"), 6);
}

TEST(ConfigFile, ItsMistakesAreToldOnce) {
    const TestFolder folder;
    std::vector<std::string> lines;
    const auto former = Log::Listen([&](auto, std::string_view where, std::string_view text) {
        lines.push_back(fmt::format("{}: {}", where, text));
    });
    Config::Override("wire.prot", "1");
    Config::Load(
        folder.Write("client.json", R"({"wire": {"port": 70000, "on": "yes"}, "wndow": {"title": "x"}})"));
    // "wire.key" is among them because the override of the test before may still hold; Check would
    // report it otherwise.
    constexpr std::string_view kKnown[] = {"wire.port", "wire.on", "wire.key"};
    for (int time = 0; time < 3; ++time) {
        Config::Check(kKnown);
        EXPECT_EQ(Config::Number("wire.port", 5, 1, 65535), 5);
        EXPECT_FALSE(Config::Flag("wire.on"));
    }
    // The listener refers to the local lines, so the former one has to be back before they are
    // gone.
    Log::Listen(former);
    EXPECT_THAT(lines, testing::ElementsAre(
                           "--set: \"wire.prot\" is no setting", "client.json: \"wndow.title\" is no setting",
                           "client.json: \"wire.port\" is no whole number between 1 and 65535",
                           "client.json: \"wire.on\" is neither true nor false"));
}

}  // namespace
