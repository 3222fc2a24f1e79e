/*
 * A base for tests that open real forms. It builds the roots that forms need, takes templates from
 * the sample's folder, and can hand one to the download manager as a zip made in memory. The
 * templates for single parts reach them through the form's type and the part's name, and Told
 * reads the notices on the screen.
 */
#pragma once
// Forms with their templates, in a world without anything else.
#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <pugixml.hpp>
#include <sstream>

#include "client/base/app/QZ.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/ui/UIHandle.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "tests/client/base/data/Tables.h"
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
    // Runs before m_world is destroyed, so the forms are ended while their objects still exist.
    void TearDown() override {
        UIHandle::OnGameFinalize();
        Resources::SetFolders({});  // its templates belong to this world
        Log::SetLevel(Log::Level::Info);
    }

    // As if the template had been downloaded.
    void Download(const std::string& name) {
        Download(name, Files::ReadText(kForms + "/Form/" + name + ".xml").value());
    }
    void Download(const std::string& name, const std::string& text) {
        const std::string zip = MakeZip({{name + ".xml", text}});
        const auto streams = World::Find("Game")->GetOrAdd<CStreamManager>();
        // The former template of that name has to go first, as WithoutEachPart brings a changed
        // one under the same name each time.
        streams->FreeDownloadedStream(name);
        streams->AddDownloadedStream(name, Bundle::Open(Bytes(zip.begin(), zip.end()), name),
                                     E_DownloadType::SingleTemplate);
    }

    // Uses a template again and again, each time without another one of its named parts.
    void WithoutEachPart(const std::string& path, const std::function<void()>& use) {
        // The path is like "Form/Form_x": the folder is cut off, and the rest is the name under
        // which the template is downloaded. The query finds each element that has a name.
        const std::string name = path.substr(path.find('/') + 1), kNamed = "//*[@name]";
        pugi::xml_document whole;
        ASSERT_TRUE(whole.load_file((kForms + "/" + path + ".xml").c_str()));
        const size_t count = whole.select_nodes(kNamed.c_str()).size();
        ASSERT_GT(count, 0u);
        for (size_t i = 0; i < count; ++i) {
            pugi::xml_document cut;
            // Starts from the whole template again, so that the i-th match is the same part as in
            // the count above and just this one is lacking, together with what lies within it.
            cut.reset(whole);
            const pugi::xml_node part = cut.select_nodes(kNamed.c_str())[i].node();
            const std::string without = name + " without " + part.attribute("name").value();
            part.parent().remove_child(part);
            std::ostringstream text;
            cut.save(text);
            Download(name, text.str());
            // Listens from here on, so only lines logged by the use count. No line at all is fine
            // too: then nothing refers to the part.
            Logged logged;
            EXPECT_NO_THROW(use()) << without;
            // What refers to the part is told of while reading.
            EXPECT_THAT(logged.lines, testing::Each(testing::HasSubstr("there is no object"))) << without;
            // Ends the form, or the next round would still use the object built from this
            // template.
            UIHandle::OnGameFinalize();
        }
    }

    template <class F>
    Ref<SceneObject> Part(std::string_view name) {
        // Null while the form has no object. Text and Click need a part that exists; Shows takes a
        // missing one for hidden.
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
        // Gives a notice one second to appear.
        for (int i = 0; i < 60; ++i) m_world.Step();
        const auto notices = QZ::FormRoot()->Child("FlyMsgPanel");
        if (!notices || notices->ChildCount() == 0) return "";
        const std::string text =
            StripMarks(notices->ChildAt(notices->ChildCount() - 1)->Get<Label>()->Text());
        // Removes the notices with their panel, so that the next call can't return an old one.
        Destroy(notices);
        return text;
    }

    World m_world;

private:
    inline static const std::string kForms = PROJECT_FOLDER "/sample/content/forms";
};
