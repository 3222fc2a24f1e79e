/*
 * Puts small bundles straight into the stream manager, without a download, and checks how
 * templates are found in them and when bundles are given up. Add packs the entries in memory and
 * registers them under a name, and the tests then ask for templates by their own names.
 */
#include <gtest/gtest.h>

#include "client/base/resources/CStreamManager.h"
#include "engine/core/World.h"
#include "tests/engine/ZipFile.h"

namespace {

class Streams : public testing::Test {
protected:
    void Add(const std::string& name, const std::vector<std::pair<std::string, std::string>>& entries,
             E_DownloadType type = E_DownloadType::SingleTemplate) {
        const std::string file = MakeZip(entries);
        streams->AddDownloadedStream(name, Bundle::Open({file.begin(), file.end()}, name), type);
    }
    // Declared first, so that the world exists before the object is created in it and outlasts the
    // reference.
    World world;
    Ref<CStreamManager> streams = SceneObject::Create("Game")->Add<CStreamManager>();
};

TEST_F(Streams, FindTemplatesInAllBundles) {
    Add("Form_Bag", {{"Form_Bag.xml", "<panel/>"}, {"Row.xml", "<object><object name='First'/></object>"}});
    Add("Other", {{"Row.xml", "<object><object name='Second'/></object>"}});
    EXPECT_TRUE(streams->GetTemplateObj("Form/Form_Bag"));
    // Both bundles have a Row, and the one added first wins.
    EXPECT_TRUE(streams->GetTemplateObj("Row")->Child("First"));
    EXPECT_FALSE(streams->GetTexture("Row"));  // a template isn't a picture

    Add("Form_Bag", {{"Late.xml", "<panel/>"}});  // the first one stays
    EXPECT_FALSE(streams->GetTemplateObj("Late"));
}

TEST_F(Streams, WhatWasMissingIsFoundOnceItCanBeThere) {
    EXPECT_FALSE(streams->GetTemplateObj("Atlas_Elm_7"));
    EXPECT_FALSE(streams->GetTemplateObj("Drum"));
    Add("Atlas_Elm_7", {{"Atlas_Elm_7.xml", "<panel/>"}});
    EXPECT_TRUE(streams->GetTemplateObj("Atlas_Elm_7"));
    // The bundle has another name than the template, so a miss may not be remembered once any
    // bundle could hold it.
    Add("Sounds", {{"Drum.xml", "<panel/>"}}, E_DownloadType::MultiSound);
    EXPECT_TRUE(streams->GetTemplateObj("Drum"));
}

TEST_F(Streams, GiveBackWhatIsWantedOnce) {
    for (const char* name : {"Once", "Often", "Never"}) Add(name, {{std::string(name) + ".xml", "<panel/>"}});
    EXPECT_TRUE(streams->GetTemplateObj("Once", /*once=*/true));
    EXPECT_TRUE(streams->GetTemplateObj("Often"));
    // Gives up Once, which was asked for with the flag, and keeps Often.
    streams->ClearNeedDeleteStreams();
    EXPECT_FALSE(streams->ContainSingleObj("Once"));
    EXPECT_TRUE(streams->ContainSingleObj("Often"));
    EXPECT_TRUE(streams->FreeDownloadedStream("Never"));
    EXPECT_FALSE(streams->FreeDownloadedStream("Never"));
}

}  // namespace
