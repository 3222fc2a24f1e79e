// From the first control file to the moment when the player may log in.
#include <gmock/gmock.h>

#include <random>

#include "client/base/resources/CDownloadUrlPathData.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/resources/CSpecPreloadMap.h"
#include "client/base/resources/CSpecPreloadUI.h"
#include "client/base/resources/CStreamingAssetsZipDownloader.h"
#include "client/base/resources/CUI_DownLoadCheck.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "engine/resource/Settings.h"
#include "engine/text/Label.h"
#include "tests/client/base/resources/Downloads.h"

namespace {

using Steps = UH_CBeforeGameStartDownloadsHandler;

// Joins the download manager to the two parts under test: the steps before the login, and the
// archives. Both references stay null until a test creates the part it is about.
class Start : public StartDownloads {
protected:
    Start() {
        // Settings go into the test's own folder, so that nothing stored by one test is found by
        // the next.
        Settings::Open(folder.Path("settings.json"));
        Config::Override("develop.localData", "true");
        game->Add<CLoadingAnimManager>();
        game->Add<CFlyMsgManager>();
        manager->Initialize(1, FuncAfterDownloadDo::Do(manager.Get(), [this](auto& file) { Arrived(file); }),
                            FuncAfterDownloadDo::Do(manager.Get(), [this](auto& file) { Failed(file); }));
    }
    // The override isn't tied to the fixture's life, so it is set back for the tests that follow.
    ~Start() override { Config::Override("develop.localData", "false"); }

    // Creates the components around the steps first and the steps last. Arrived needs the steps
    // for a text that isn't about archives, so such files may arrive only after this call.
    void BeginSteps() {
        game->Add<CPackageVersionManager>();
        game->Add<CServerIPData>();
        game->Add<CDownloadUrlPathData>();
        game->Add<CSpecPreloadUI>();
        game->Add<CSpecPreloadMap>();
        steps = game->Add<Steps>();
    }
    // Sorts what has arrived: names of files that aren't text are collected in order of arrival,
    // the two archive texts go to the archive downloader, and other texts go to the steps.
    void Arrived(COneDownloadRec& file) {
        if (!file.IsText())
            forms.push_back(file.DownloadFileName());
        else if (file.UseKindAs<E_TextKind>() == E_TextKind::SourseZipVision)
            archives->DownloadVisionTxTFiles(file.PureText());
        else if (file.UseKindAs<E_TextKind>() == E_TextKind::SourseZip)
            archives->DownloadTxTFiles(file.PureText());
        else
            steps->HndCompleteDownload(file);
    }
    // Either part may be absent, because a test may start just one of them. A failure is reported
    // to whichever exists.
    void Failed(COneDownloadRec& file) {
        if (steps) steps->HndFailedDownload(file);
        if (archives) archives->GiveUp();
    }

    std::string Unpacked(const std::string& file) const { return folder.Path("cache/unpacked/" + file); }

    // Initialised from the game object, which the base class has already created, and therefore
    // ready when the constructor's body calls Initialize.
    Ref<CDownloadManager> manager = game->Add<CDownloadManager>();
    Ref<Steps> steps;
    Ref<CStreamingAssetsZipDownloader> archives;
    std::vector<std::string> forms;
};

TEST_F(Start, FetchesWhatTheLoginNeeds) {
    server.Serve("Data/PackagesVersion.txt", "Form_Bag;3");
    server.Serve("Data/SERVER.INI.txt", "1[Main]7\ngs*10.0.0.1");
    // The second address isn't a web address, and must read back as empty below.
    server.Serve("Data/DownloadUrlPath.txt", "HK::" + server.Address() + "\nDEVELOP::file:///dev/stdin");
    // Just the first name may arrive. The comment behind it is cut off, Form_Lost gets a 404, and
    // the name with "../" must not come through. Form_TooLate is on the server, so its absence
    // shows that a list isn't followed a thousand lines down.
    server.Serve("Data/Preload_UI.txt", "Form_Bag // often used\n\nForm_Lost\n../Form_Evil\n" +
                                            std::string(1000, '\n') + "Form_TooLate\n");
    for (const char* form : {"Form/Form_Bag.bundle", "Form/Form_TooLate.bundle"})
        server.Serve(form, MakeZip({{"Form.xml", "<object/>"}}));
    BeginSteps();
    app.Step();
    EXPECT_FALSE(Steps::IsComplete());
    EXPECT_TRUE(Manager<CLoadingAnimManager>()->IsShowing());
    ASSERT_TRUE(Until([] { return Steps::IsComplete(); }));
    // Forms may still be on their way when the steps are complete, so the list is compared once
    // nothing is downloading.
    ASSERT_TRUE(Until([&] { return manager->NowDownloadingCount() == 0; }));
    EXPECT_THAT(forms, testing::ElementsAre("Form_Bag"));
    using Area = E_UrlPathAreaType;
    EXPECT_EQ(Manager<CDownloadUrlPathData>()->GetDownloadUrlPath(Area::HK), server.Address());
    EXPECT_EQ(Manager<CDownloadUrlPathData>()->GetDownloadUrlPath(Area::DEVELOP), "");
    // The missing Form_Lost must not lead to a question: a preloaded form can be done without.
    EXPECT_FALSE(IsAsked());
    EXPECT_FALSE(Manager<CLoadingAnimManager>()->IsShowing());
}

TEST_F(Start, AsksUntilEachFileIsGood) {
    // The order is that of the steps. A file is served only after the question about it, so a
    // different order would leave the loop waiting for the wrong file.
    const std::string good[][2] = {{"PackagesVersion.txt", "Form_Bag;3"},
                                   {"SERVER.INI.txt", "1[Main]7\ngs*10.0.0.1"},
                                   {"DownloadUrlPath.txt", "// no other server"},
                                   {"Preload_UI.txt", ""}};
    BeginSteps();
    for (const auto& [file, text] : good) {
        ASSERT_TRUE(UntilAsked()) << file;  // it is missing
        if (file == "PackagesVersion.txt" || file == "SERVER.INI.txt") {
            // A network with a login page answers any request with HTML and status 200. Such a
            // page must not pass for these two files, so the question has to come a second time.
            server.Serve("Data/" + file, "<html>\nWelcome to the airport\n</html>");
            // The form has to be hidden by the answer, or the next UntilAsked would be satisfied
            // by the old question.
            Confirm();
            ASSERT_TRUE(UntilAsked()) << file;
        }
        EXPECT_FALSE(Steps::IsComplete());
        server.Serve("Data/" + file, text);
        Confirm();
    }
    ASSERT_TRUE(Until([] { return Steps::IsComplete(); }));
}

TEST_F(Start, ArchivesAreFetchedOnceAndInOrder) {
    // Starts over with a new downloader, as a new run of the program would, while the files on the
    // disk stay.
    const auto begin = [&](const char* version, const char* count) {
        server.Serve("StreamingAssetsZip/StreamingAssetsVision.txt", version);
        server.Serve("StreamingAssetsZip/MaxStreamingAssets.txt", count);
        Destroy(archives);
        archives = game->Add<CStreamingAssetsZipDownloader>();
    };
    const auto finished = [&] { return archives->DownloadFinished(); };
    // The second entry makes a folder with the name of the next archive, which must not stop that
    // archive from being stored and unpacked.
    server.Serve("StreamingAssetsZip/StreamingAssets_1.zip",
                 MakeZip({{"Role/A.bundle", "a"}, {"StreamingAssets_2.zip/in its way.bundle", ""}}));
    // Unpacked as written, this entry would land in "cache/B", beside the folder for unpacked
    // files.
    server.Serve("StreamingAssetsZip/StreamingAssets_2.zip", MakeZip({{"../B", "b"}}));

    const auto offer = Form<CUI_DownLoadCheck>();
    const auto untilOffered = [&] { return Until([&] { return offer->Visible(); }); };

    begin("3 // the third set", "2");
    ASSERT_TRUE(untilOffered());
    offer->OnClickConfirm();
    ASSERT_TRUE(UntilAsked());  // the second one would leave the folder
    EXPECT_EQ(Files::ReadText(Unpacked("Role/A.bundle")), "a");
    EXPECT_FALSE(Files::Exists(folder.Path("cache/B")));
    server.Serve("StreamingAssetsZip/StreamingAssets_2.zip", MakeZip({{"Role/B.bundle", "b"}}));
    Confirm();
    ASSERT_TRUE(untilOffered());  // the same size once more is more than he has agreed to
    offer->OnClickConfirm();
    ASSERT_TRUE(Until(finished));
    EXPECT_EQ(Files::ReadText(Unpacked("Role/B.bundle")), "b");
    // The retry after the bad second archive must not fetch the first one again, since it was
    // already unpacked.
    EXPECT_EQ(server.Asked("StreamingAssetsZip/StreamingAssets_1.zip"), 2);  // its size, and once
    EXPECT_FALSE(Files::Exists(Unpacked("StreamingAssets_1.zip")));

    // Set 3 is complete by now, so its number brings no new offer, and the comment behind the
    // number didn't count when it was stored. A page instead of a number must not bring one
    // either.
    for (const char* version : {"3", "<html>"}) {
        begin(version, "2");
        ASSERT_TRUE(Until(finished));
        EXPECT_FALSE(offer->Visible());
    }

    begin("4", "2");
    ASSERT_TRUE(untilOffered());
    // The files of the old set are gone as soon as the new one is offered, before anything is
    // agreed to.
    EXPECT_FALSE(Files::Exists(Unpacked("Role/A.bundle")));
    // Declining ends the downloader's work too, so the start isn't held up.
    offer->OnClickDecline();
    ASSERT_TRUE(Until(finished));

    // Five million equal characters pack into very little, so the size of the archive says nothing
    // about the room it needs. It must lead to a question before the entry is unpacked.
    server.Serve("StreamingAssetsZip/StreamingAssets_1.zip",
                 MakeZip({{"Role/A.bundle", std::string(5000000, 'x')}}));
    begin("4", "1");  // little to fetch, and much on the disk
    ASSERT_TRUE(untilOffered());
    offer->OnClickConfirm();
    ASSERT_TRUE(UntilAsked());
    EXPECT_FALSE(Files::Exists(Unpacked("Role/A.bundle")));
    server.Serve("StreamingAssetsZip/StreamingAssets_1.zip", MakeZip({{"Role/A.bundle", "a"}}));
    Confirm();
    ASSERT_TRUE(untilOffered());
    // The archive grows between the offer and the consent. The consent doesn't cover the new size,
    // so nothing of it may be unpacked.
    server.Serve("StreamingAssetsZip/StreamingAssets_1.zip", MakeZip({{"Role/A.bundle", "a"}, {"B", "b"}}));
    offer->OnClickConfirm();  // for the size that it had
    ASSERT_TRUE(UntilAsked());
    EXPECT_FALSE(Files::Exists(Unpacked("Role/A.bundle")));
    Decline();

    server.Serve("StreamingAssetsZip/StreamingAssets_1.zip",
                 [](const auto&, auto& answer) { answer.status = 404; });
    // None of these counts may leave the downloader waiting. The last would mean two thousand
    // million archives, and finishing within the 20 seconds of Until rules out asking for the size
    // of each.
    for (const char* count : {"", "// none", "-5", "many", "<html>", "2000000000"}) {
        begin("4", count);
        EXPECT_TRUE(Until(finished)) << count;
    }
    // The text is reduced to its placeholder, so that the label shows the bare size.
    gString::LoadDataFromTextAsset("45084={0}");
    // The first archive still answers 404, so its size is unknown, and the second is tiny; the sum
    // shown is 100.00MB all the same.
    begin("4", "2");  // those of unknown size are offered all the same, and count together
    ASSERT_TRUE(untilOffered());
    EXPECT_EQ(offer->FShowObj()->Find("Label_1")->Get<Label>()->Text(), "100.00MB");
}

TEST_F(Start, AnArchiveThatHasBecomeShorterIsFetchedAnew) {
    const std::string archive = "StreamingAssetsZip/StreamingAssets_1.zip";
    const std::string shorter = MakeZip({{"Role/A.bundle", "a"}});
    server.Serve("StreamingAssetsZip/StreamingAssetsVision.txt", "1");
    server.Serve("StreamingAssetsZip/MaxStreamingAssets.txt", "1");
    // A part is 1,000,000 / 2 + 1 = 500,001 bytes, so the client holds more than the whole of the
    // shorter archive when the first request breaks off.
    server.ServeInParts(archive, std::string(1'000'000, ' '), 2);
    archives = game->Add<CStreamingAssetsZipDownloader>();
    ASSERT_TRUE(Until([&] { return Form<CUI_DownLoadCheck>()->Visible(); }));
    Form<CUI_DownLoadCheck>()->OnClickConfirm();
    // The server counts a request and picks its handler under the same lock, so the request
    // counted here still gets the long content, even if the file is replaced at once.
    ASSERT_TRUE(Until([&] { return server.Asked(archive) == 1 + 1; }));  // its size, and the first part
    server.Serve(archive, [=](const auto& ask, auto& answer) {
        // 416 is the standard answer to a range that begins behind the end of a file. The client
        // has to drop what it has and ask again without a range, without troubling the player.
        if (ask.has_header("Range"))
            answer.status = 416;
        else
            answer.set_content(shorter, "application/zip");
    });
    // Waiting for a question as well makes a wrong one fail the test at once instead of after the
    // time limit.
    ASSERT_TRUE(Until([&] { return archives->DownloadFinished() || IsAsked(); }));
    EXPECT_FALSE(IsAsked());
    EXPECT_EQ(Files::ReadText(Unpacked("Role/A.bundle")), "a");
}

TEST_F(Start, AnArchiveArrivesOnALineThatBreaksAgainAndAgain) {
    // Noise hardly shrinks when packed, so the archive stays near a million bytes and its parts
    // are large. The generator has its default seed, so each run has the same noise.
    std::string noise(1'000'000, ' ');
    std::ranges::generate(noise, std::minstd_rand());
    const std::string archive = "StreamingAssetsZip/StreamingAssets_1.zip";
    // Used twice with equal content, because the parts fetched after the interruption must fit
    // those from before it.
    const auto serve = [&] { server.ServeInParts(archive, MakeZip({{"Role/A.bundle", noise}}), 5); };
    server.Serve("StreamingAssetsZip/StreamingAssetsVision.txt", "1");
    server.Serve("StreamingAssetsZip/MaxStreamingAssets.txt", "1");
    serve();
    archives = game->Add<CStreamingAssetsZipDownloader>();
    ASSERT_TRUE(Until([&] { return Form<CUI_DownLoadCheck>()->Visible(); }));
    Form<CUI_DownLoadCheck>()->OnClickConfirm();
    ASSERT_TRUE(Until([&] { return server.Asked(archive) == 1 + 2; }));  // its size, and two parts
    EXPECT_FALSE(IsAsked());
    // A broken line is continued quietly, but a server that refuses leads to a question.
    server.Serve(archive, [](const auto&, auto& answer) { answer.status = 503; });
    ASSERT_TRUE(UntilAsked());
    serve();
    Confirm();
    ASSERT_TRUE(Until([&] { return archives->DownloadFinished() || IsAsked(); }));
    // Compared inside EXPECT_TRUE, since EXPECT_EQ would print a million characters of noise on
    // failure.
    EXPECT_TRUE(Files::ReadText(Unpacked("Role/A.bundle")) == noise);
    // The size, two parts and the refusal make 4, which leaves 4 of the 8 requests for the time
    // after the confirmation. A fresh start would need five for the parts alone, so the two parts
    // already fetched must have been kept.
    EXPECT_EQ(server.Asked(archive), 1 + 2 + 1 + 1 + 3);
}

}  // namespace
