/*
 * Base for tests that open a form from the sample's templates and then read or press its parts.
 * SetUp makes two root objects, one of which Download looks up by name; Text, Shows and Click
 * reach into the shown form through Part. TearDown runs while m_world still exists, and whatever
 * holds on to that world has to let go of it there.
 */
#pragma once
// Forms with their templates, in a world without anything else.
#include <gtest/gtest.h>

#include <memory>

#include "client/app/QZ.h"
#include "client/boot/CStreamManager.h"
#include "client/ui/UIHandle.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "tests/engine/ZipFile.h"

class FormTest : public testing::Test {
protected:
    void SetUp() override {
        QZ::SetGameClosed(false);
        Log::SetLevel(Log::Level::Error);  // the pictures aren't drawn yet
        Resources::SetFolders({kForms});
        SceneObject::Create("UI Root_Form");
        SceneObject::Create("Game");
    }
    void TearDown() override {
        UIHandle::OnGameFinalize();
        Resources::SetFolders({});  // its templates belong to this world
        Log::SetLevel(Log::Level::Info);
    }

    // As if the template had been downloaded.
    void Download(const std::string& name) {
        const std::string zip =
            MakeZip({{name + ".xml", Files::ReadText(kForms + "/Form/" + name + ".xml").value()}});
        World::Find("Game")->GetOrAdd<CStreamManager>()->AddDownloadedStream(
            name, Bundle::Open(Bytes(zip.begin(), zip.end()), name), E_DownloadType::SingleTemplate);
    }

    template <class F>
    Ref<SceneObject> Part(std::string_view name) {
        // Null when the form isn't shown. Shows takes that as a no, while Text and Click need a
        // part that exists.
        const auto shown = Form<F>()->FShowObj();
        return shown ? shown->Find(name) : nullptr;
    }
    template <class F>
    std::string Text(std::string_view name) {
        return Part<F>(name)->template GetBelow<Label>()->Text();
    }
    template <class F>
    bool Shows(std::string_view name) {
        const auto part = Part<F>(name);
        return part && part->IsActive();
    }
    template <class F>
    void Click(std::string_view name) {
        Part<F>(name)->template GetBelow<Button>()->onClick();
    }

    // What the player has been told last.
    std::string Told() {
        // Sixty steps give a notice time to appear. The panel is destroyed after reading, so the
        // next call can't return the same text again; without a notice the result is empty.
        for (int i = 0; i < 60; ++i) m_world.Step();
        const auto notices = QZ::FormRoot()->Child("FlyMsgPanel");
        if (!notices || notices->ChildCount() == 0) return "";
        const std::string text =
            StripMarks(notices->ChildAt(notices->ChildCount() - 1)->Get<Label>()->Text());
        Destroy(notices);
        return text;
    }

    World m_world;

private:
    inline static const std::string kForms = PROJECT_FOLDER "/sample/content/forms";
};
