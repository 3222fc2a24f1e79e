/*
 * Runs web requests and the bundle cache against a server in the same process, and checks what
 * they do when answers are refused, late, broken off or damaged. A fixture sets the folders and
 * starts a server with some common paths; tests add further ones, whose handlers often count how
 * often they were asked. A request shows its result only once Web::BeginFrame has run, so the
 * tests go through Wait, which plays the frames. The last tests need no server: they check how
 * pages are recognised, how text is escaped and how an address reaches the browser.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include <zlib.h>

#include <filesystem>
#include <mutex>
#include <random>
#include <set>
#include <thread>

#include "engine/resource/Files.h"
#include "engine/web/WebRequest.h"
#include "sample/server/WebServer.h"
#include "tests/engine/TestFolder.h"
#include "tests/engine/ZipFile.h"

namespace {

using testing::HasSubstr;

class Requests : public testing::Test {
protected:
    void SetUp() override {
        Files::SetFolders(folder.Path("data"), folder.Path("cache"));
        server.Get("/hello", [](const auto&, auto& answer) { answer.set_content("hello", "text/plain"); });
        server.Get("/moved", [](const auto&, auto& answer) { answer.set_redirect("/hello"); });
        // Leads from the web to a local file, which a client that follows every redirect would
        // read.
        server.Get("/to-file",
                   [](const auto&, auto& answer) { answer.set_redirect("file:///etc/hostname"); });
        server.Get("/large", [](const auto&, auto& answer) {
            answer.set_content(std::string(300000, 'x'), "text/plain");
        });
        // An error with a body: the page must not be taken for the data that was asked for.
        server.Get("/broken", [](const auto&, auto& answer) {
            answer.status = 500;
            answer.set_content("a page that tells of it", "text/html");
        });
        // Holds its thread until TearDown sets the flag, so a client that asks here has to give up
        // by itself.
        server.Get("/silent", [this](const auto&, auto&) {
            while (!ending) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        });
        server.Post("/echo", [](const auto& ask, auto& answer) {
            answer.set_content(ask.get_header_value("Content-Type") + "|" + ask.body, "text/plain");
        });
        server.Get("/together", [this](const auto&, auto& answer) {  // answers once twenty wait
            ++together;
            // Waits at most 1000 times 5 ms, so a client that sends fewer at a time gets "0" after
            // about five seconds instead of hanging.
            for (int i = 0; i < 1000 && together < 20; ++i)
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            answer.set_content(std::to_string(together >= 20), "text/plain");
        });
        server.set_keep_alive_max_count(1);  // so that it stops at once
        server.Begin();
    }
    // The flag comes first, because the handlers that wait for it have to return for the server to
    // finish. One test calls this itself, so End runs a second time when gtest calls it again.
    void TearDown() override {
        ending = true;
        server.End();
    }

    std::string At(std::string path) const {
        return fmt::format("http://127.0.0.1:{}{}", server.Port(), path);
    }
    // Plays frames for about ten seconds at most (2000 times 5 ms), since a request isn't done
    // before a frame has taken over its answer. A failed ASSERT leaves only this method; the test
    // that called it goes on.
    static void Wait(const WebRequestPtr& request) {
        for (int i = 0; i < 2000 && !request->Done(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            Web::BeginFrame();
        }
        ASSERT_TRUE(request->Done());
    }

    TestFolder folder;
    WebServer server;
    // Set by the test and read by handlers on the server's threads, hence atomic.
    std::atomic<bool> ending = false;
    std::atomic<int> together = 0;
};

TEST_F(Requests, AnswersAppearWithAFrame) {
    const auto request = WebRequest::Get(At("/moved"));
    // Time enough for the answer to come in; as no frame is played, it must stay out of sight.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_FALSE(request->Done());
    EXPECT_EQ(request->Text(), "");
    Wait(request);
    EXPECT_EQ(request->Text(), "hello");
    EXPECT_EQ(request->Error(), "");
    // The status is that of the page the redirect led to, not that of the redirect.
    EXPECT_EQ(request->Status(), 200);
    EXPECT_EQ(request->Progress(), 1);

    const auto head = WebRequest::Head(At("/large"));
    Wait(head);
    // This is the length of the body that a GET would bring; a HEAD brings none.
    EXPECT_EQ(head->Header("Content-Length"), "300000");

    WebRequest::Options options;
    const auto post = WebRequest::Post(At("/echo"), "a=%20&b", options);
    Wait(post);
    // The body goes out as it was given: %20 is not escaped again. The type is the one used when
    // the options name no other.
    EXPECT_EQ(post->Text(), "application/x-www-form-urlencoded|a=%20&b");
}

TEST_F(Requests, RefusalsAreErrorsAndNoAnswers) {
    WebRequest::Options small, impatient, toFile;
    small.limit = 1000;
    impatient.seconds = 1;
    toFile.toFile = folder.Path("kept/page");
    // The requests start while this table is built and run side by side; the loop below only
    // collects them.
    const struct {
        WebRequestPtr request;
        std::string error;
    } cases[] = {
        {WebRequest::Get(At("/nowhere")), "404 Not Found"},
        {WebRequest::Get(At("/nowhere"), toFile), "404 Not Found"},
        {WebRequest::Get("file://" + folder.Write("file", "the player's")), "file"},
        {WebRequest::Get(At("/broken")), "500 Internal Server Error"},
        {WebRequest::Get(At("/large"), small), "larger than 1000 bytes"},
        {WebRequest::Get(At("/silent"), impatient), "Operation too slow"},
        {WebRequest::Get(At("/to-file")), "file"},
        {WebRequest::Get("ftp://127.0.0.1/x"), "ftp"},
        {WebRequest::Get("http://127.0.0.1:1/x"), "connect"},
        {WebRequest::Get(""), "URL"},
        {WebRequest::Get("Data/Item.Dat"), "none"},
    };
    for (const auto& [request, error] : cases) {
        Wait(request);
        EXPECT_THAT(request->Error(), HasSubstr(error));
        // This holds for /broken too, which sent a page along with its 500.
        EXPECT_TRUE(request->Data().empty());
        EXPECT_FALSE(request->TakeBundle());
    }
    // The request with this option ended with a 404, and an error must not leave a file.
    EXPECT_FALSE(Files::Exists(toFile.toFile));
}

TEST_F(Requests, TwentyRunAtOnce) {
    std::vector<WebRequestPtr> requests;
    for (int i = 0; i < 20; ++i) requests.push_back(WebRequest::Get(At("/together")));
    for (const auto& request : requests) {
        Wait(request);
        // A handler says 1 only if twenty requests are with the server together, so a lower limit
        // in the client would show here.
        EXPECT_EQ(request->Text(), "1");
    }
}

TEST_F(Requests, CanBeCancelled) {
    const auto request = WebRequest::Get(At("/silent"));
    // Takes effect at once, without a frame.
    request->Cancel();
    EXPECT_TRUE(request->Done());
    EXPECT_EQ(request->Error(), "cancelled");
    WebRequest::Get(At("/silent"));  // dropped at once
    // Where nobody answers for names, the system looks for one for many seconds.
    const auto lost = WebRequest::Get("http://no-such-host.invalid/");
    // Lets the search for the name begin, so that it is cancelled in its midst.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    lost->Cancel();
    const auto after = WebRequest::Get(At("/hello"));
    // Wait gives up after about ten seconds, so a search that went on blocking other requests for
    // longer would fail the test.
    Wait(after);
    EXPECT_EQ(after->Text(), "hello");
}

TEST_F(Requests, FilesAreWholeOrNotThere) {
    WebRequest::Options options;
    options.toFile = folder.Path("deep/below/file");
    const auto request = WebRequest::Get(At("/large"), options);
    Wait(request);
    EXPECT_EQ(request->Error(), "");
    EXPECT_EQ(Files::ReadText(options.toFile)->size(), 300000u);
    const auto files = std::filesystem::directory_iterator(folder.Path("deep/below"));
    EXPECT_EQ(std::distance(begin(files), end(files)), 1);  // no remains
}

// The first answer breaks off, and who asks for the rest may get something else.
TEST_F(Requests, AFileThatBrokeOffGoesOnWhereItEnded) {
    constexpr size_t kPart = 100000;
    // The same seed gives the same bytes and another seed others, so a file joined from two of
    // them differs from both.
    const auto file = [](int seed) {
        std::string bytes(300000, ' ');
        std::ranges::generate(bytes, std::minstd_rand(seed));
        return bytes;
    };
    // The shorter one has 50000 bytes and ends before the place where the first answer breaks off;
    // the longer one has 600000.
    const std::string first = file(1), other = file(2), shorter = other.substr(0, kPart / 2),
                      longer = other + first;
    const std::string rest = fmt::format("bytes={}-", kPart);
    // Each case makes as many requests as it has ranges, and only the last may succeed; an empty
    // range means a start from the beginning. Where a tag is known, If-Range lets the server send
    // another file whole, so the second request is enough. Without one, the rest of the longer
    // file doesn't fit the kept beginning, and a 416 says that the shorter one has no such place:
    // both need a third request from the start. A 503 says nothing about the file, so the part is
    // kept and the same rest is asked for again.
    const struct {
        const char *name, *tag, *newTag;
        const std::string& content;  // from the second answer on
        int status;                  // of the second answer, if that is an error
        bool knowsParts;
        std::vector<std::string> ranges;  // that are asked for
    } cases[] = {
        {"the rest", "\"1\"", "\"1\"", first, 0, true, {"", rest}},
        {"the rest of a file without a tag", "", "", first, 0, true, {"", rest}},
        {"another file", "\"1\"", "\"2\"", other, 0, true, {"", rest}},
        {"a longer file without a tag", "", "", longer, 0, true, {"", rest, ""}},
        {"a shorter file without a tag", "", "", shorter, 416, true, {"", rest, ""}},
        {"no parts", "", "", first, 0, false, {"", rest}},
        {"nothing for now", "\"1\"", "\"1\"", first, 503, true, {"", rest, rest}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<std::string> ranges;
        // Each case has a path of its own, because the handler refers to locals of its round and
        // stays with the server after they are gone.
        server.Get(fmt::format("/{}", &c - cases), [&](const auto& ask, auto& answer) {
            ranges.push_back(ask.get_header_value("Range"));
            const bool isFirst = ranges.size() == 1;
            if (ranges.size() == 2 && c.status) return void(answer.status = c.status);
            const std::string tag = isFirst ? c.tag : c.newTag, known = ask.get_header_value("If-Range");
            // With the ranges cleared, the library sends the whole content, as a server does that
            // knows no parts or has another tag than If-Range names. Without tags both strings are
            // empty and thus equal, so the part is sent.
            if (!c.knowsParts || known != tag) const_cast<httplib::Request&>(ask).ranges.clear();
            if (!tag.empty()) answer.set_header("ETag", tag);
            const std::string& content = isFirst ? first : c.content;
            answer.set_content_provider(
                content.size(), "text/plain", [=, &content](size_t from, size_t count, auto& sink) {
                    // The first answer promises 300000 bytes, writes 100000 and returns false,
                    // which breaks it off.
                    return sink.write(content.data() + from, isFirst ? kPart : count) && !isFirst;
                });
        });
        WebRequest::Options options;
        options.toFile = folder.Path(c.name);
        // Taken from the file that the later answers have, so a wrongly joined one doesn't match.
        options.checksum =
            uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(c.content.data()), c.content.size()));
        WebRequestPtr request;
        for (size_t i = 0; i < c.ranges.size(); ++i) {
            // Through the former request the new one learns which part is there already.
            options.former = request;
            request = WebRequest::Get(At(fmt::format("/{}", &c - cases)), options);
            Wait(request);
            EXPECT_EQ(request->Error().empty(), i + 1 == c.ranges.size()) << request->Error();
        }
        // It is 200 even where the last answer was a 206, for the request stands for the whole
        // file.
        EXPECT_EQ(request->Status(), 200);
        EXPECT_EQ(request->Size(), c.content.size());
        EXPECT_TRUE(Files::ReadText(options.toFile) == c.content);
        EXPECT_EQ(ranges, c.ranges);
    }
}

// After a change of the network, what was open before is dead and doesn't look it.
TEST_F(Requests, OnceNobodyHasAnsweredAllAskOnNewLines) {
    constexpr size_t kLines = 3;
    std::mutex lock;
    std::set<int> dead;
    // Notes a client's port, which tells its connections apart, and returns how many are known; 0
    // only asks for the number.
    const auto count = [&](int port) {
        const std::lock_guard guard(lock);
        if (port) dead.insert(port);
        return dead.size();
    };
    server.set_keep_alive_max_count(kLines);
    // Longer than the one second that the first request below waits, so that the server doesn't
    // close the old lines before the next one asks.
    server.set_keep_alive_timeout(3);
    server.Get("/before", [&](const auto& ask, auto&) {
        for (count(ask.remote_port); count(0) < kLines && !ending;)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    server.Get("/after", [&](const auto& ask, auto&) {
        const size_t known = count(0);
        // A port that is known adds nothing to the set: the count stays at 3 and an old line
        // hangs. A new port makes it 4 and is answered at once.
        while (count(ask.remote_port) == known && !ending)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    std::vector<WebRequestPtr> before;
    for (size_t i = 0; i < kLines; ++i) before.push_back(WebRequest::Get(At("/before")));
    for (const auto& request : before) Wait(request);

    WebRequest::Options options;
    options.seconds = 1;
    const auto first = WebRequest::Get(At("/after"), options);
    Wait(first);
    EXPECT_NE(first->Error(), "");
    // The other old lines still look usable, and on one of them this request would fail like the
    // first.
    const auto next = WebRequest::Get(At("/after"), options);
    Wait(next);
    EXPECT_EQ(next->Error(), "");
    // The handlers refer to lock and dead, which end with this body, so the server has to stop
    // before that.
    TearDown();  // while the handlers still have their lines
}

// On a line that all files share, a large one holds up the small ones until they are given up.
TEST_F(Requests, FilesOverHttpsShareNoLine) {
    // A bare socket will do, as only the client's greeting matters. Its port is left at 0, so the
    // system chooses one, and getsockname tells which.
    const int door = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof(place);
    ASSERT_EQ(bind(door, reinterpret_cast<sockaddr*>(&place), size), 0);
    ASSERT_EQ(listen(door, 1), 0);
    getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
    const auto request = WebRequest::Get(fmt::format("https://127.0.0.1:{}/", ntohs(place.sin_port)));
    const int line = accept(door, nullptr, nullptr);
    std::string greeting(4000, ' ');
    EXPECT_GT(read(line, greeting.data(), greeting.size()), 0);
    // 9 is the length of the list and 8 that of a name in it: 1 + 8 = 9 leaves no room for a
    // second one such as h2, with which requests could share a line.
    EXPECT_THAT(greeting, HasSubstr("\x09\x08http/1.1")) << "the whole list of what it offers to speak";
    close(line);
    close(door);
    Wait(request);  // nothing may speak TLS when this program ends
}

TEST_F(Requests, TheRestOfAFileIsWholeOnlyAtItsEnd) {
    const std::string content = "0123456789";
    server.Get("/file", [&](const auto& ask, auto& answer) {
        const bool isFirst = ask.ranges.empty();
        const auto from = isFirst ? 0 : static_cast<size_t>(ask.ranges[0].first);
        // Promises ten bytes, sends four and breaks off.
        if (isFirst)
            return answer.set_content_provider(content.size(), "text/plain", [&](size_t, size_t, auto& sink) {
                sink.write(content.data(), 4);
                return false;
            });
        // Cleared so that the library doesn't cut out the range itself; status, header and piece
        // are made by hand here.
        const_cast<httplib::Request&>(ask).ranges.clear();
        answer.status = 206;
        answer.set_header("Content-Range", fmt::format("bytes {}-9/10", from));
        // Three bytes and then a proper end, though the header speaks of the rest up to byte 9.
        // Only the total of 10 shows that some are missing.
        answer.set_content_provider("text/plain", [&content, from](size_t, auto& sink) {  // without a length
            sink.write(content.data() + from, 3);
            sink.done();
            return true;
        });
    });
    WebRequest::Options options;
    options.toFile = folder.Path("file");
    for (const uint64_t size : {4, 7, 10}) {
        // The new request is made while the options still hold the one before, and then takes its
        // place. The file grows from 4 to 4 + 3 = 7 and 7 + 3 = 10 bytes, and only then is there
        // no error.
        options.former = WebRequest::Get(At("/file"), options);
        Wait(options.former);
        EXPECT_EQ(options.former->Size(), size);
        EXPECT_EQ(options.former->Error().empty(), size == content.size()) << options.former->Error();
    }
    EXPECT_EQ(Files::ReadText(options.toFile), content);
}

TEST_F(Requests, BundlesAreKeptByVersion) {
    std::atomic<int> asked = 0;
    server.Get("/form.bundle", [&](const auto&, auto& answer) {
        // The text is the number of the fetch, which tells a kept bundle from a new one.
        answer.set_content(MakeZip({{"Text.txt", std::to_string(++asked)}}), "application/zip");
    });
    const auto text = [&](int version) {
        const auto request = WebRequest::GetBundle(At("/form.bundle"), version);
        Wait(request);
        const auto bundle = request->TakeBundle();
        // Taking the bundle doesn't use it up.
        EXPECT_EQ(bundle, request->TakeBundle());
        return bundle ? bundle->Text("text") : std::nullopt;
    };
    EXPECT_TRUE(BundleCache::Ready());
    EXPECT_EQ(text(1), "1");
    EXPECT_EQ(text(1), "1");
    EXPECT_EQ(text(2), "2");
    EXPECT_EQ(text(1), "3");  // another version replaced it
    BundleCache::Drop(At("/form.bundle"));
    EXPECT_EQ(text(1), "4");
    EXPECT_TRUE(BundleCache::Clear());
    EXPECT_EQ(text(1), "5");
}

TEST_F(Requests, AKeptBundleWithAnotherChecksumIsFetchedAgain) {
    std::string file;
    server.Get("/b", [&](const auto&, auto& answer) { answer.set_content(file, "application/zip"); });
    // Address and version are the same in both rounds; only the checksum tells that the kept file
    // isn't the wanted one.
    for (const std::string text : {"forged", "genuine"}) {
        file = MakeZip({{"Text.txt", text}});
        WebRequest::Options options;
        options.checksum = uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(file.data()), file.size()));
        const auto request = WebRequest::GetBundle(At("/b"), 1, options);
        Wait(request);
        const auto bundle = request->TakeBundle();
        ASSERT_TRUE(bundle);
        EXPECT_EQ(bundle->Text("text"), text);
    }
}

TEST_F(Requests, ABundleWithAChecksumIsStillKnownWhenItsServerHasMoved) {
    const std::string file = MakeZip({{"Text.txt", "text"}}), left = folder.Write("cache/bundles/0a-1-0", "");
    int asked = 0;
    // The pattern fits /old/b as well as /b.
    server.Get("(/old)?/b", [&](const auto&, auto& answer) {
        ++asked;
        answer.set_content(file, "application/zip");
    });
    WebRequest::Options options;
    const auto fetchFromBoth = [&] {
        for (const char* place : {"/old/b", "/b"}) {
            const auto request = WebRequest::GetBundle(At(place), 1, options);
            Wait(request);
            EXPECT_TRUE(request->TakeBundle());
        }
        return std::exchange(asked, 0);
    };
    EXPECT_EQ(fetchFromBoth(), 2);  // each may have another one
    options.checksum = uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(file.data()), file.size()));
    // With a checksum, what came from the first place serves for the second. The copies kept
    // without one aren't used, so one fetch remains.
    EXPECT_EQ(fetchFromBoth(), 1);
    EXPECT_FALSE(Files::Exists(left));  // by a client that named them otherwise
}

TEST_F(Requests, OfABundleOnlyTheLastVersionStaysOnDisk) {
    server.Get("/b", [&](const auto&, auto& answer) {
        answer.set_content(MakeZip({{"Text.txt", "text"}}), "application/zip");
    });
    const auto fetch = [&](int version) {
        const auto request = WebRequest::GetBundle(At("/b"), version);
        Wait(request);
        EXPECT_TRUE(request->TakeBundle());
    };
    const auto copies = [] {
        const auto files = std::filesystem::directory_iterator(Files::CacheFolder() + "/bundles");
        return std::distance(begin(files), end(files));
    };
    fetch(1);
    // After the way to another folder and back, version 1 has to be found on the disk again, or
    // two copies would stay in the first folder.
    Files::SetFolders(folder.Path("data"), folder.Path("other cache"));
    fetch(1);
    Files::SetFolders(folder.Path("data"), folder.Path("cache"));  // as if the program had started again
    fetch(2);
    EXPECT_EQ(copies(), 1);
    fetch(3);
    EXPECT_EQ(copies(), 1);
}

TEST_F(Requests, OnANearlyFullDiskNothingNewIsKept) {
    server.Get("/b", [&](const auto&, auto& answer) {
        answer.set_content(MakeZip({{"Text.txt", "text"}}), "application/zip");
    });
    // Counts the files in the whole cache folder after a fetch. The bundle itself has to arrive
    // whether it is kept or not.
    const auto kept = [&](int version) {
        const auto request = WebRequest::GetBundle(At("/b"), version);
        Wait(request);
        EXPECT_TRUE(request->TakeBundle());
        const auto files = std::filesystem::recursive_directory_iterator(Files::CacheFolder());
        return std::count_if(begin(files), end(files), [](const auto& file) { return !file.is_directory(); });
    };
    EXPECT_EQ(kept(1), 1);
    // No disk has that many bytes free, so each counts as full from here on. The value is static
    // and has to be set back, or later tests would run with it.
    const auto usual = std::exchange(Files::leftToOthers, UINT64_MAX);
    EXPECT_EQ(kept(1), 1);
    EXPECT_EQ(kept(2), 0);  // the older one makes room
    WebRequest::Options options;
    options.toFile = folder.Path("file");
    // A bundle can do without its copy, but a download to a file can't, so this one fails.
    const auto large = WebRequest::Get(At("/large"), options);
    Wait(large);
    EXPECT_THAT(large->Error(), HasSubstr("room"));
    Files::leftToOthers = usual;
    EXPECT_EQ(kept(2), 1);
}

TEST_F(Requests, BundlesArriveWhereNoFolderCanBeMade) {
    server.Get("/b", [&](const auto&, auto& answer) {
        answer.set_content(MakeZip({{"Text.txt", "text"}}), "application/zip");
    });
    std::filesystem::create_symlink("/not/there", folder.Path("link"));
    // The first folder lies below a link to nowhere and the second below a plain file, so neither
    // can be made.
    for (const std::string& cache : {folder.Path("link/cache"), folder.Write("file", "") + "/cache"}) {
        Files::SetFolders(folder.Path("data"), cache);
        const auto request = WebRequest::GetBundle(At("/b"), 1);
        Wait(request);
        EXPECT_TRUE(request->TakeBundle()) << cache;
    }
}

TEST_F(Requests, WhatFillsTheDiskMakesRoomAtTheNextStart) {
    // Demands 1 << 40 bytes more than are free, so the disk counts as too full by that much.
    const auto usual = std::exchange(Files::leftToOthers, Files::FreeBytes(folder.Path("")) + (1ull << 40));
    const std::string old = folder.Write("full cache/bundles/old.bundle", "");
    // Its size is twice the whole demand, so removing it would more than make up for what is
    // lacking.
    std::filesystem::resize_file(old, 2 * Files::leftToOthers);  // of which it takes nothing
    Files::SetFolders(folder.Path("data"), folder.Path("full cache"));
    // Ends with a 404 and brings nothing to keep; it only sets the cache to work in its new
    // folder.
    Wait(WebRequest::GetBundle(At("/nowhere"), 1));
    EXPECT_FALSE(Files::Exists(old));
    Files::leftToOthers = usual;
}

TEST_F(Requests, ABrokenBundleIsFetchedAgain) {
    std::atomic<int> asked = 0;
    server.Get("/b", [&](const auto&, auto& answer) {
        // Neither answer is a bundle. Had the first been kept, the second round wouldn't reach the
        // server and asked would stay at 1.
        answer.set_content(++asked == 1 ? "no zip" : "", "text/plain");
    });
    for (int i = 1; i <= 2; ++i) {
        const auto request = WebRequest::GetBundle(At("/b"), 1);
        Wait(request);
        EXPECT_FALSE(request->TakeBundle());
        EXPECT_EQ(asked, i);
    }
}

TEST_F(Requests, ACopyThatWasDamagedOnDiskIsDropped) {
    std::string text;
    // These are 2537 digits, enough for the damage at byte 200 to fall within the text's own data.
    for (int i = 0; i < 500; ++i) text += std::to_string(i * i);
    server.Get("/b", [&](const auto&, auto& answer) {
        answer.set_content(MakeZip({{"Text.txt", text}}), "application/zip");
    });
    const auto fetch = [&] {
        const auto request = WebRequest::GetBundle(At("/b"), 1);
        Wait(request);
        return request->TakeBundle();
    };
    ASSERT_TRUE(fetch());
    // The stream opens for reading and writing, which keeps the content: eight bytes change in
    // place and the length stays.
    for (const auto& copy : std::filesystem::directory_iterator(Files::CacheFolder() + "/bundles"))
        std::fstream(copy.path()).seekp(200).write("\0\0\0\0\0\0\0\0", 8);
    // The damaged copy yields no bundle but is dropped on the way, so the next request fetches a
    // new one.
    EXPECT_FALSE(fetch());
    const auto again = fetch();
    ASSERT_TRUE(again);
    EXPECT_EQ(again->Text("Text"), text);
}

TEST(Web, KnowsAPageByWhatItSays) {
    // A page may begin with blanks, a comment or an XML line, in capitals or not. The files
    // further down hold markup or begin with < as well, but don't start as a page does.
    for (const char* page :
         {"<html>\n", "\r\n <!DOCTYPE html PUBLIC", "<HTML lang=en>", "<script>location.href='/'",
          "<!-- login --><body>", "<?xml version=\"1.0\"?><html>"})
        EXPECT_TRUE(Web::IsPage(page)) << page;
    for (const char* file :
         {"", "<", "<--CurrentVersion:1068.1\n", "// <html>\n1[Main]7", "<规则>\n", "7=<b>"})
        EXPECT_FALSE(Web::IsPage(file)) << file;
}

// Escaping goes by bytes, so the one Chinese character becomes the three of its UTF-8 form. RFC
// 3986 lets ~ stay as it is.
TEST(Web, EscapesForQueries) { EXPECT_EQ(Web::Escape("a b&c=確~"), "a%20b%26c%3D%E7%A2%BA~"); }

TEST(Web, OnlyWebAddressesReachTheBrowser) {
    const TestFolder folder;
    const std::string seen = folder.Path("seen");
    // Stands in for the system's program. It writes each argument with a | behind it and renames
    // the file when done, so that the loop below doesn't read half of it.
    const std::string program = folder.Write(
        "xdg-open", "#!/bin/sh\nprintf '%s|' \"$@\" > " + seen + ".new; mv " + seen + ".new " + seen);
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    const std::string path = std::getenv("PATH");
    // The folder is searched first; the old path stays behind it, because the script needs mv and
    // mkdir.
    setenv("PATH", (folder.Path() + ":" + path).c_str(), 1);
    for (const char* bad : {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "http://a b", "HTTP"})
        EXPECT_FALSE(Web::OpenInBrowser(bad)) << bad;
    // Full of characters that a shell would act on. It must arrive unchanged and as one argument,
    // which the single | shows.
    const std::string good = "https://example.org/?a=$(id)&b=;'\"";
    EXPECT_TRUE(Web::OpenInBrowser(good));
    for (int i = 0; i < 500 && !Files::Exists(seen); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(Files::ReadText(seen), good + "|");

    // A server that sends page after page gets no further.
    std::filesystem::remove(seen);
    // Now seen is a folder, and as $$ is the number of the shell's process, each start leaves an
    // entry of its own.
    folder.Write("xdg-open", "#!/bin/sh\nmkdir -p " + seen + "/$$");
    for (int i = 0; i < 50; ++i) Web::OpenInBrowser(good);
    const auto pages = [&] {
        // The folder is missing until a script has run; with the error code that counts as 0 pages
        // instead of throwing.
        std::error_code none;
        return std::distance(std::filesystem::directory_iterator(seen, none), {});
    };
    for (int i = 0; i < 500 && pages() < 4; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(pages(), 4);  // and the first one
    setenv("PATH", path.c_str(), 1);
}

}  // namespace
