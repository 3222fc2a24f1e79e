/*
 * Drives the download manager against a test server and a folder on the disk, and checks who is
 * told what, in which order and after how many requests. A test puts files on the server, asks
 * through QZ::CallDownload and waits until enough records were told. The two handlers given to the
 * manager turn a record into a short string, so that a test can compare the strings with the
 * requests the server has counted. They pile up over a whole test, so the number to wait for
 * includes earlier ones unless the test cleared them.
 */
#include <gmock/gmock.h>
#include <zlib.h>

#include <random>

#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "engine/core/Errand.h"
#include "tests/client/base/resources/Downloads.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

// A success is told with + and a failure with -, followed by the name and the number of the use:
// Form_Bag asked for as UI becomes "+Form_Bag 6".
class DownloadManager : public Downloads {
protected:
    DownloadManager() {
        manager->Initialize(
            3, FuncAfterDownloadDo::Do(manager.Get(), [this](COneDownloadRec& r) { Note("+", r); }),
            FuncAfterDownloadDo::Do(manager.Get(), [this](COneDownloadRec& r) { Note("-", r); }));
    }
    // Text and bundle are overwritten at each telling, so they belong to the record that came
    // last.
    void Note(const char* result, const COneDownloadRec& record) {
        told.push_back(result + record.DownloadFileName() + " " + std::to_string(record.UseKind()));
        text = record.PureText();
        bundle = record.TakeBundle();
        // The hook is taken out before it runs, so it serves for one telling, and a test that
        // needs it again has to set it again.
        if (onTold) std::exchange(onTold, nullptr)(record);
    }
    // This waits for at least so many. A surplus doesn't fail here, but in the comparison that
    // follows.
    bool UntilTold(size_t count) {
        return Until([&] { return told.size() >= count; });
    }

    Ref<CDownloadManager> manager = game->Add<CDownloadManager>();
    std::vector<std::string> told;
    std::string text;
    BundlePtr bundle;
    std::function<void(const COneDownloadRec&)> onTold;
};

std::string Form(const std::string& name) { return MakeZip({{name + ".xml", "<object/>"}}); }
uint32_t Checksum(const std::string& file) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(file.data()), file.size()));
}

TEST_F(DownloadManager, OneDownloadServesAllWhoAsked) {
    server.Serve("Form/Form_Bag.bundle", Form("Form_Bag"));
    // The spaces around the name are dropped, or else this would be another download than the ones
    // below.
    const auto first = QZ::CallDownload(" Form_Bag ", "Form/", E_TemplateUseType::DownloadAll);
    EXPECT_EQ(QZ::CallDownload("Form_Bag", "Form/", E_TemplateUseType::UI), first);
    EXPECT_EQ(QZ::CallDownload("Form_Bag", "Form/", E_TemplateUseType::PreloadUI), first);
    // A use that has already asked isn't entered again, so 6 is told once and not twice.
    EXPECT_EQ(QZ::CallDownload("Form_Bag", "Form/", E_TemplateUseType::UI), first);
    ASSERT_TRUE(UntilTold(2));
    EXPECT_THAT(told, ElementsAre("+Form_Bag 6", "+Form_Bag 29"));  // and not the one who drops it
    ASSERT_TRUE(bundle);
    EXPECT_TRUE(bundle->Template("Form_Bag"));
    // The handle that the four calls shared turns false once the download is over.
    EXPECT_FALSE(first);
    EXPECT_EQ(server.Asked("Form/Form_Bag.bundle"), 1);
}

TEST_F(DownloadManager, WhatIsFetchedAheadOfTimeServesAsWhatItIsNeededFor) {
    server.Serve("BGM/BGM0001.bundle", Form("BGM0001"));
    QZ::CallDownload("BGM0001", "BGM/", E_TemplateUseType::DownloadAll);
    // The definite use takes the place of the earlier fetch: the record carries this type and the
    // number 1, and there is no second telling for DownloadAll.
    QZ::CallDownload("BGM0001", "BGM/", E_DownloadType::SingleAudioClip, 1);
    onTold = [](const auto& record) { EXPECT_EQ(record.DataType(), E_DownloadType::SingleAudioClip); };
    ASSERT_TRUE(UntilTold(1));
    EXPECT_THAT(told, ElementsAre("+BGM0001 1"));
}

// Announces 1000 bytes, sends 4 and gives up, so the client sees a transfer that ends too early.
void BreakOff(const httplib::Request&, httplib::Response& answer) {
    answer.set_content_provider(1000, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
        sink.write("half", 4);
        return false;
    });
}

TEST_F(DownloadManager, BadAnswersAreTriedAgainAndThenReported) {
    // Without a handler the server doesn't have the file. That, and a page which says so under a
    // good status, end after 4 requests. An error status, a transfer cut short and a web page sent
    // as plain text take 5.
    const struct {
        const char* file;
        DownloadServer::Handler handler;
        int tries;
    } cases[] = {
        {"missing.txt", nullptr, 4},
        {"broken.txt", [](const auto&, auto& answer) { answer.status = 500; }, 5},
        {"page.txt",
         [](const auto&, auto& answer) { answer.set_content("<h1>404 Not Found</h1>", "text/html"); }, 4},
        {"short.txt", BreakOff, 5},
        {"hotel.txt", [](const auto&, auto& answer) { answer.set_content("<html>\n1;2", "text/plain"); }, 5},
    };
    for (const auto& [file, handler, tries] : cases) {
        if (handler) server.Serve(std::string("Data/") + file, handler);
        ASSERT_TRUE(QZ::CallDownload(file, "Data/", E_TextKind::Data));
    }
    ASSERT_TRUE(UntilTold(std::size(cases)));
    // The failures may come in another order than the calls, so each is looked for by itself.
    for (const auto& [file, handler, tries] : cases) {
        EXPECT_THAT(told, testing::Contains("-" + std::string(file) + " 2"));
        EXPECT_EQ(server.Asked(std::string("Data/") + file), tries) << file;
    }
}

// An empty answer is doubted once. If the second one is empty too, that counts as a success with
// an empty text. The type text/html is no ground for refusal by itself.
TEST_F(DownloadManager, AnEmptyTextIsAskedForTwice) {
    for (const char* next : {"written meanwhile", ""}) {
        server.Serve("Data/a.txt", [&](const auto&, auto& answer) {
            // The count includes the request being answered: 1 and 3 are odd and get nothing, 2
            // and 4 get the text of their round.
            answer.set_content(server.Asked("Data/a.txt") % 2 ? "" : next, "text/html");
        });
        QZ::CallDownload("a.txt", "Data/", E_TextKind::Data);
        ASSERT_TRUE(UntilTold(1));
        EXPECT_THAT(std::exchange(told, {}), ElementsAre("+a.txt 2"));
        EXPECT_EQ(text, next);
    }
    EXPECT_EQ(server.Asked("Data/a.txt"), 4);
}

TEST_F(DownloadManager, ASilentServerIsAskedAgainAndThenReported) {
    // Set before the call, because five tries have to run out before the failure is told.
    Config::Override("download.patience", "1");
    server.Serve("Data/late.txt", [this](const auto&, auto&) { server.Silence(); });
    QZ::CallDownload("late.txt", "Data/", E_TextKind::Data);
    ASSERT_TRUE(UntilTold(1));
    EXPECT_THAT(told, ElementsAre("-late.txt 2"));
    EXPECT_EQ(server.Asked("Data/late.txt"), 5);
}

TEST_F(DownloadManager, OnlyWholeBundlesWithTheListedChecksumCount) {
    const std::string form = Form("F");
    const uint32_t crc = Checksum(form);
    const auto versions = game->Add<CPackageVersionManager>();
    // A line reads name;version//checksum. Good and Forged are served with the same bytes, so the
    // checksum, which is one too high for Forged, decides between them. Garbage has none and must
    // fail for what it holds.
    server.Serve("Data/PackagesVersion.txt",
                 fmt::format("// versions\nGood;2//{}\nForged;2//{}\nGarbage;2\n", crc, crc + 1));
    onTold = [&](const auto& record) { EXPECT_TRUE(versions->DoLoadFromDownload(record)); };
    QZ::CallDownload("PackagesVersion.txt", "Data/", E_TextKind::PackageVer);
    ASSERT_TRUE(UntilTold(1));
    EXPECT_EQ(versions->GetPackageVersion("Good"), 2);
    // A name that the list lacks counts as version 1.
    EXPECT_EQ(versions->GetPackageVersion("Unlisted"), 1);

    for (const char* name : {"Good", "Forged"}) server.Serve(fmt::format("Role/{}.bundle", name), form);
    server.Serve("Role/Garbage.bundle", "<html>welcome</html>");
    for (const char* name : {"Good", "Forged", "Garbage"})
        QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas);
    // Five are the first list, three bundles and the second list. The hook was used up by the
    // first list, so the second is told but not read here.
    ASSERT_TRUE(UntilTold(5));  // the list is read once more, since it may be older than the file
    EXPECT_THAT(told, UnorderedElementsAre("+PackagesVersion.txt 1", "+Good 2", "+PackagesVersion.txt 1",
                                           "-Forged 2", "-Garbage 2"));
    // A bundle refused for its content can't be asked for again at once: the call gives false,
    // where a caller that repeats it would otherwise cause one request after another.
    for (const char* name : {"Forged", "Garbage"})  // as a map does on each frame
        EXPECT_FALSE(QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas));

    // What is held in the listed version isn't fetched again.
    QZ::CallDownload("Good", "Role/", E_TemplateUseType::RoleAtlas);
    ASSERT_TRUE(UntilTold(6));
    EXPECT_EQ(server.Asked("Role/Good.bundle"), 1);
}

TEST_F(DownloadManager, AFileThatIsNewerThanTheListArrivesWithANewList) {
    const auto versions = game->Add<CPackageVersionManager>();
    // File and list change together, so after the second call the list that was read earlier still
    // has the checksum of the former F.
    const auto serve = [&](const std::string& content) {
        const std::string form = MakeZip({{"F.xml", content}});
        server.Serve("Form/F.bundle", form);
        server.Serve("Data/PackagesVersion.txt", fmt::format("F;1//{}\n", Checksum(form)));
    };
    const auto readList = [&](const auto& record) { versions->DoLoadFromDownload(record); };
    serve("<object/>");
    onTold = readList;
    versions->DoCallDownload();
    ASSERT_TRUE(UntilTold(1));

    serve("<panel/>");
    // The first hook is used up. This one reads the new list, which is told before F, so that F is
    // measured against its own checksum.
    onTold = readList;
    QZ::CallDownload("F", "Form/", E_TemplateUseType::UI);
    // Nothing was cleared, so three are the old list, the new list and F.
    ASSERT_TRUE(UntilTold(3));
    EXPECT_THAT(told, ElementsAre("+PackagesVersion.txt 1", "+PackagesVersion.txt 1", "+F 6"));
}

// Other than after wrong content, a new call is accepted right after these failures. The map isn't
// on the server at all, and Half ends too early.
TEST_F(DownloadManager, AMissingMapOrWhatBrokeOffCanBeAskedForAgainAtOnce) {
    server.Serve("Role/Half.bundle", BreakOff);
    const auto askForMap = [] { return QZ::CallDownload("101", "Map/", E_TemplateUseType::OneMapData); };
    const auto askForHalf = [] { return QZ::CallDownload("Half", "Role/", E_TemplateUseType::RoleAtlas); };
    ASSERT_TRUE(askForMap() && askForHalf());
    ASSERT_TRUE(UntilTold(2));
    EXPECT_TRUE(askForMap());
    EXPECT_TRUE(askForHalf());
}

TEST_F(DownloadManager, WhatBrokeOffComesByItselfWhileTheSceneLasts) {
    std::string name;
    const auto ask = [&] { QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas); };
    // Waits is told the failure and later the file, which makes 2. AsksAgain calls by itself and
    // still gets 2, so its call and the one set aside end in one download. Leaves gives up what
    // was set aside and stays at 1.
    const struct {
        const char* name;
        std::function<void()> meanwhile;
        int seconds;
        size_t told;
    } cases[] = {{"Waits", [] {}, 20, 2},
                 {"AsksAgain", ask, 5, 2},
                 {"Leaves", [this] { manager->LeaveScene(); }, 20, 1}};
    for (const auto& one : cases) {
        name = one.name;
        told.clear();
        server.Serve("Role/" + name + ".bundle", BreakOff);
        // This runs at the failure and is then used up, so the success that may follow isn't set
        // aside again.
        onTold = [&](const auto& record) { EXPECT_TRUE(manager->AskAgainLater(record)); };
        ask();
        ASSERT_TRUE(UntilTold(1));
        server.Serve("Role/" + name + ".bundle", Form(name));
        one.meanwhile();
        // Sixty steps stand for a second, and two more lead past the moment: 20 seconds make 1202
        // steps.
        app.Step(60 * one.seconds + 2);
        ASSERT_TRUE(Until([&] { return manager->NowDownloadingCount() == 0; }));
        EXPECT_EQ(told.size(), one.told) << name;
        EXPECT_EQ(manager->WaitingCount(), 0) << name;
    }
}

TEST_F(DownloadManager, WhoIsToldMayAskAgain) {
    // The same file is asked for while its failure is still being told, and then the hook throws.
    // Neither may cost the new download.
    onTold = [&](const auto&) {
        // Served only now, so the first download fails for want of the file and the second one
        // succeeds.
        server.Serve("Data/a.txt", "at last");
        EXPECT_TRUE(QZ::CallDownload("a.txt", "Data/", E_TextKind::Data));
        throw std::runtime_error("and may fail");
    };
    QZ::CallDownload("a.txt", "Data/", E_TextKind::Data);
    ASSERT_TRUE(UntilTold(2));
    EXPECT_THAT(told, ElementsAre("-a.txt 2", "+a.txt 2"));
    EXPECT_EQ(text, "at last");
}

TEST_F(DownloadManager, OthersWaitForAPlace) {
    manager->SetMaxDownloadPerOnceUpdate(2);
    for (int i = 0; i < 6; ++i) {
        const std::string name = fmt::format("{}.txt", i);
        server.Serve("Data/" + name, name);
        QZ::CallDownload(name, "Data/", E_TextKind::Data);
    }
    // With room for 2, six calls leave 4 waiting. Of the two files cancelled below, 1.txt is among
    // the first two asked for and 4.txt is not; cancelling the latter once more gives false, as it
    // is gone.
    EXPECT_EQ(manager->NowDownloadingCount(), 2);
    EXPECT_EQ(manager->WaitingCount(), 4);
    EXPECT_TRUE(QZ::CancelDownload("1.txt"));
    EXPECT_TRUE(QZ::CancelDownload("4.txt"));
    EXPECT_FALSE(QZ::CancelDownload("4.txt"));
    ASSERT_TRUE(Until([&] { return manager->NowDownloadingCount() == 0; }));
    EXPECT_THAT(told, UnorderedElementsAre("+0.txt 2", "+2.txt 2", "+3.txt 2", "+5.txt 2"));
    // Six were asked for and two cancelled, and the cancelled ones aren't told either.
    EXPECT_EQ(manager->AllDownloadFile(), 4);
}

TEST_F(DownloadManager, PicturesLeaveAPlaceToTheNextMapAndWhatNobodySeesLeavesOneToThem) {
    // The number is how many wait after the call. The second DownloadAll and the second RoleAtlas
    // join the line, whereas the Element and the map start at once although others have waited
    // longer.
    const struct {
        E_TemplateUseType use;
        int waiting;
    } cases[] = {{E_TemplateUseType::DownloadAll, 0}, {E_TemplateUseType::DownloadAll, 1},
                 {E_TemplateUseType::RoleAtlas, 1},   {E_TemplateUseType::RoleAtlas, 2},
                 {E_TemplateUseType::Element, 2},     {E_TemplateUseType::OneMapData, 2}};
    for (int number = 0; const auto& [use, waiting] : cases) {
        QZ::CallDownload(std::to_string(++number), "Role/", use);
        EXPECT_EQ(manager->WaitingCount(), waiting) << number;
    }
}

TEST_F(DownloadManager, WhatIsOnTheDiskComesInItsOrderAndDoesNotWaitForTheLine) {
    const auto ask = [](const std::string& name) {
        QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas);
    };
    // Fetching both first leaves copies on the disk for the second asking.
    for (const std::string name : {"Kept", "KeptToo"}) {
        server.Serve("Role/" + name + ".bundle", Form(name));
        ask(name);
    }
    ASSERT_TRUE(UntilTold(2));
    told.clear();
    // These get no answer and keep their places, while KeptToo, asked for after them, must still
    // arrive.
    for (const char* name : {"Slow", "Slower"})
        server.Serve(fmt::format("Role/{}.bundle", name), [this](const auto&, auto&) { server.Silence(); });
    for (const char* name : {"Kept", "Slow", "Slower", "KeptToo"}) ask(name);
    // Two steps are enough for what needs no server.
    app.Step(2);
    EXPECT_THAT(told, ElementsAre("+Kept 2", "+KeptToo 2"));
}

TEST_F(DownloadManager, RefusesNamesThatLeaveTheFolder) {
    // A way up is refused at the start and in the middle of a name, and so are an absolute path, a
    // backslash, an empty name and a plain 0.
    for (const char* name : {"", "0", "../secret", "a/../../b", "/etc/passwd", "a\\b"})
        EXPECT_FALSE(QZ::CallDownload(name, "", E_TemplateUseType::UI)) << name;
}

TEST_F(DownloadManager, UnpackedBundlesNeedNoServer) {
    // The last name would lead here if its %2e were read as dots, two folders up from
    // cache/unpacked/Role. The template "its own" shows that the name was taken as it stands.
    folder.Write("cache/secret.bundle", Form("secret"));
    for (const std::string name : {"Atlas", "圖 集", "50%", "a?b#c", "%2e%2e/%2e%2e/secret"}) {
        folder.Write("cache/unpacked/Role/" + name + ".bundle", Form("its own"));
        told.clear();
        QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas);
        ASSERT_TRUE(UntilTold(1));
        EXPECT_THAT(told, ElementsAre("+" + name + " 2"));
        EXPECT_TRUE(bundle && bundle->Template("its own")) << name;
        EXPECT_EQ(server.Asked("Role/" + name + ".bundle"), 0);
    }
}

// Somebody else may have left it: in an archive, or as the server's own on its way.
TEST_F(DownloadManager, WhatAWholeListLacksIsNotTakenFromTheDisk) {
    const auto versions = game->Add<CPackageVersionManager>();
    const auto readList = [&](const auto& record) { versions->DoLoadFromDownload(record); };
    server.Serve("Role/Kept.bundle", Form("F"));
    folder.Write("cache/unpacked/Role/Unpacked.bundle", Form("F"));
    EXPECT_FALSE(CDownloadManager::UnpackedCopy("Role/", "Unpacked"));  // before there is a list
    // The line *;0 marks a list as whole. Without it a name that is lacking may still come from
    // the disk, with it not. Kept is listed at 1, which is also the version of a name not listed,
    // so the copy from the first round still fits.
    const struct {
        std::string list, result;
    } cases[] = {{"Other;1", "+"}, {"Kept;1\nUnpacked;1\n*;0", "+"}, {"Other;1\n*;0", "-"}};
    for (const auto& [list, result] : cases) {
        server.Serve("Data/PackagesVersion.txt", list);
        onTold = readList;
        versions->DoCallDownload();
        for (const char* name : {"Kept", "Unpacked"})  // which wait for the list
            QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas);
        ASSERT_TRUE(UntilTold(3));
        EXPECT_THAT(told,
                    UnorderedElementsAre("+PackagesVersion.txt 1", result + "Kept 2", result + "Unpacked 2"));
        told.clear();
        // So the + of the second round can't come from the server, and the - of the third shows
        // that the copy was passed over.
        server.Serve("Role/Kept.bundle", DownloadServer::Handler());  // from now on it is only on the disk
    }
}

TEST_F(DownloadManager, NamesMayHoldWhatMeansSomethingInAnAddress) {
    // The name is what is asked for, the file what the server sees. A % without two hex digits
    // after it, as in 50%, arrives as a plain sign, whereas %E5%9C%96%20 is taken for an escape
    // and arrives decoded. The telling keeps the name as it was asked for.
    const struct {
        std::string name, file;
    } cases[] = {{"圖 集", "圖 集"}, {"50%", "50%"}, {"a?b#c%2", "a?b#c%2"}, {"%E5%9C%96%20", "圖 "}};
    for (const auto& [name, file] : cases) {
        server.Serve("Role/" + file + ".bundle", Form("F"));
        told.clear();
        QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas);
        ASSERT_TRUE(UntilTold(1));
        EXPECT_THAT(told, ElementsAre("+" + name + " 2"));
    }
}

// Before the login there are limits, of which honest files should know nothing.
TEST_F(DownloadManager, LargeFormsArePreloadedToo) {
    std::string noise(100'000, ' ');  // which doesn't pack, and is too long to be found again
    // Eight doublings make 25,600,000 bytes, the first size that isn't below 20 << 20, or
    // 20,971,520.
    std::ranges::generate(noise, std::minstd_rand());
    while (noise.size() < 20 << 20) noise += noise;
    const std::string large = MakeZip({{"Noise", noise}});
    const std::string copy = folder.Write("cache/unpacked/Form/Unpacked.bundle", large);
    server.Serve("Form/Fetched.bundle", large);
    server.Serve("Form/Damaged.bundle", "no zip");
    for (const char* form : {"Unpacked", "Fetched", "Damaged"})
        QZ::CallDownload(form, "Form/", E_TemplateUseType::PreloadUI);
    ASSERT_TRUE(UntilTold(3));
    EXPECT_THAT(told, UnorderedElementsAre("+Unpacked 29", "+Fetched 29", "-Damaged 29"));
    // An unpacked copy that opens well stays where it is, however large.
    EXPECT_TRUE(Files::Exists(copy));
    EXPECT_TRUE(QZ::CallDownload("Damaged", "Form/", E_TemplateUseType::UI));  // who opens it gets a new try
}

TEST_F(DownloadManager, AFrameOpensNoMoreThanItHasTimeFor) {
    // The patience belongs to the class and outlives the test, so it is put back at the end. The
    // loop therefore uses no ASSERT, which would return before that.
    const auto usual = CDownloadManager::patience;
    // With a patience of 0 a frame opens one bundle, and three frames tell 1, 2 and 3. With 60,000
    // milliseconds the first frame opens all three.
    for (const auto& [patience, frames] : {std::pair(0, 3), {60'000, 1}}) {
        CDownloadManager::patience = std::chrono::milliseconds(patience);
        told.clear();
        for (const char* name : {"A", "B", "C"}) {
            server.Serve(fmt::format("Role/{}.bundle", name), Form(name));
            QZ::CallDownload(name, "Role/", E_TemplateUseType::RoleAtlas);
        }
        // The background work ends before the first frame, so the count depends on the opening and
        // not on what has arrived.
        Errand::AwaitAll();
        for (int frame = 1; frame <= frames; ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(60));  // so it has several steps
            app.RunFrame();
            EXPECT_EQ(told.size(), 3 / frames * frame);
        }
    }
    CDownloadManager::patience = usual;
}

TEST_F(DownloadManager, WhatBrokeOffGoesOnWhereItEnded) {
    // A transfer that breaks off is tried 5 times before the failure is told. The parts from these
    // tries are kept, and two more requests after the wait complete the file, which makes 7.
    server.ServeInParts("Role/F.bundle", Form("F"), 7);
    onTold = [&](const auto& record) { EXPECT_TRUE(manager->AskAgainLater(record)); };
    QZ::CallDownload("F", "Role/", E_TemplateUseType::RoleAtlas);
    ASSERT_TRUE(UntilTold(1));
    app.Step(60 * 20);
    ASSERT_TRUE(UntilTold(2));
    EXPECT_THAT(told, ElementsAre("-F 2", "+F 2"));
    EXPECT_EQ(server.Asked("Role/F.bundle"), 7);
}

// At first both files are larger than what is fetched before the login.
TEST_F(DownloadManager, WhatIsTooLargeForTheStartIsLeftToWhoNeedsIt) {
    // The server's handlers add to this for both files while the test goes on, hence the atomic.
    std::atomic<size_t> sent = 0;
    for (const std::string form : {"Listed", "Opened"}) {
        const std::string file = fmt::format("Form/{}.bundle", form);
        server.Serve(file, [=, this, &sent](const auto&, auto& answer) {
            // The first request gets 65 MB of zeros, a later one the real form, which is small.
            if (server.Asked(file) > 1) return answer.set_content(Form(form), "application/zip");
            answer.set_content_provider(65 << 20, "application/zip",
                                        [&](size_t, size_t count, httplib::DataSink& sink) {
                                            // At most 65,536 bytes go out at a time, so a client
                                            // that hangs up is noticed at one of the next writes
                                            // and the sending ends.
                                            const std::string zeros(std::min<size_t>(count, 1 << 16), '\0');
                                            sent += zeros.size();
                                            return sink.write(zeros.data(), zeros.size());
                                        });
        });
        QZ::CallDownload(form, "Form/", E_TemplateUseType::PreloadUI);
    }
    // Opened is now needed as well as preloaded, so it is fetched once more and both uses succeed.
    // Nobody needs Listed, which fails after its one request.
    QZ::CallDownload("Opened", "Form/", E_TemplateUseType::UI);
    ASSERT_TRUE(UntilTold(3));
    EXPECT_THAT(told, UnorderedElementsAre("-Listed 29", "+Opened 29", "+Opened 6"));
    EXPECT_EQ(server.Asked("Form/Listed.bundle"), 1);
    EXPECT_LT(sent, 32u << 20);  // which lies between the two of us
}

TEST_F(DownloadManager, AnUnpackedBundleThatIsDamagedOrAnotherMakesWayForTheServers) {
    const std::string genuine = Form("Genuine");
    const auto versions = game->Add<CPackageVersionManager>();
    // With the genuine checksum in the list, a copy that opens well but holds something else is
    // found out too.
    server.Serve("Data/PackagesVersion.txt", fmt::format("Atlas;1//{}\n", Checksum(genuine)));
    onTold = [&](const auto& record) { versions->DoLoadFromDownload(record); };
    versions->DoCallDownload();
    ASSERT_TRUE(UntilTold(1));
    server.Serve("Role/Atlas.bundle", genuine);
    // The first copy doesn't open, the second opens but has the wrong checksum. Either is deleted,
    // and the asker gets the genuine bundle without being told of a failure.
    for (const std::string& bad : {std::string("no zip"), Form("Forged")}) {
        const std::string copy = folder.Write("cache/unpacked/Role/Atlas.bundle", bad);
        told.clear();
        QZ::CallDownload("Atlas", "Role/", E_TemplateUseType::RoleAtlas);
        ASSERT_TRUE(UntilTold(1));
        EXPECT_THAT(told, ElementsAre("+Atlas 2"));
        EXPECT_TRUE(bundle && bundle->Template("Genuine"));
        EXPECT_FALSE(Files::Exists(copy));
    }
}

}  // namespace
