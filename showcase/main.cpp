// The showcase: everything that the engine puts on a screen, on pages written by hand.
//   showcase [--script FILE] [--offscreen] [SCREEN.xml] FOLDER…
// takes its screens and pictures from these folders. A screen that is named is shown instead of the pages.
#include <fmt/format.h>

#include <filesystem>
#include <string_view>

#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Stage.h"
#include "engine/input/Input.h"
#include "engine/resource/Resources.h"
#include "engine/sound/Sound.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"
#include "engine/web/WebRequest.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/DragItem.h"
#include "engine/widgets/Motion.h"
#include "engine/widgets/PopupList.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/Tween.h"

namespace {

// Answers what the pages ask for. It stands above all of them.
class Showcase final : public Component {
public:
    // None of these handlers is called from C++ here; a page reaches one through the text it is
    // registered under. Renaming the method alone changes nothing for the pages, while changing
    // the text cuts off those that use it.
    static void Describe(Description<Showcase>& type) {
        type.Method("ShowPage", &Showcase::ShowPage);
        type.Method("TellTap", &Showcase::TellTap);
        type.Method("TellVolume", &Showcase::TellVolume);
        type.Method("OpenLink", &Showcase::OpenLink);
        type.Method("Say", &Showcase::Say);
        type.Method("Drop", &Showcase::Drop);
        type.Method("Walk", &Showcase::Walk);
        type.Method("Shake", &Showcase::Shake);
        type.Method("Shoot", &Showcase::Shoot);
        type.Method("Explode", &Showcase::Explode);
        type.Method("ShowWeather", &Showcase::ShowWeather);
        type.Method("SetAura", &Showcase::SetAura);
    }

private:
    void OnStart() override {
        const auto servers = Part<PopupList>("Popup_Server");
        for (const char* name : {"春风谷", "夏日港", "秋枫镇", "冬雪原"}) servers->Add(name);
        // Comes after the loop, because entry 0, the first name, has to be in the list before it
        // can be chosen.
        servers->Choose(0);
        const auto chat = Part<TextList>("Chat_Text");
        for (const char* line : {"[FFD766]系统：[-]欢迎来到展示间！", "[8FD0EA]小明：[-]大家好～",
                                 "[F39A8C]小华：[-]今天要去哪里冒险？"})
            chat->Add(line);
    }

    // "Tab_Texts" brings the page "Texts".
    void ShowPage(Ref<SceneObject> tab) {
        // One handler both shows and hides: a tab that goes off hands over false and so hides its
        // page. It therefore has to run for the tab that is left as well as for the one that is
        // entered.
        Object().Child(tab->Name().substr(4))->SetActive(tab->Get<Toggle>()->Value());
    }

    void TellTap(Ref<SceneObject> button) {
        // A button without a label below it is told by its object name instead.
        const auto label = button->GetBelow<Label>();
        Part<Label>("Lab_Tapped")->SetText("按了“" + (label ? label->Text() : button->Name()) + "”");
    }
    void TellVolume(Ref<SceneObject> slider) {
        // The slider's value is a fraction: 0.25 is told as 25%.
        const int percent = RoundEven(slider->Get<Slider>()->Value() * 100);
        Part<Label>("Lab_Volume")->SetText(fmt::format("音量 Volume {}%", percent));
    }

    void OpenLink(Ref<SceneObject> label) {
        // The link is looked up under the pointer at the moment of the call. Where there is none
        // the address is empty, and no browser opens.
        const std::string address = label->Get<Label>()->LinkAt(Input::PointerWorld());
        if (!address.empty()) Web::OpenInBrowser(address);
    }
    void Say() {
        const auto input = Part<TextInput>("Edit_Say");
        // An empty field adds no line to the chat. What was typed is read before the field is
        // cleared below.
        if (!input->Value().empty()) Part<TextList>("Chat_Text")->Add("[C9E8B4]我：[-]" + input->Value());
        input->SetValue("");
    }

    void Drop(Ref<SceneObject> thing) {
        // There may be no target, and one that isn't called "Cell_…" doesn't take the thing
        // either. In both cases its position isn't touched here.
        const auto target = thing->Get<DragItem>()->Target();
        if (target && target->Name().starts_with("Cell_")) thing->SetWorldPosition(target->WorldPosition());
    }

    void Walk() {
        const auto walker = Object().Find("Walker");
        // A second call during a walk is ignored. Otherwise the start would be read somewhere on
        // the way, and the walker would end there instead of at its old place.
        if (Motion::IsMoving(walker)) return;
        const Vec3 start = walker->Position();
        // The path is closed: it leads from the start over four corners back to the start, so the
        // walk can be repeated without drifting.
        Motion::Path(walker, {start, {0, 60}, {80, 20}, {20, -30}, {-60, -40}, start}, 120);
    }
    void Shake() { Motion::Shake(Object().Find("Window"), {8, 5}, 0.6f); }

    void Shoot() {
        const auto flare = Object().Find("Flare");
        // The bang of the last shot may still be shown, so it goes first. The flare has to be
        // active again before its flight restarts, as Explode switched it off.
        Object().Find("Bang")->SetActive(false);
        flare->SetActive(true);
        flare->Get<TweenPosition>()->Restart();
    }
    void Explode(Ref<SceneObject> flare) {
        flare->SetActive(false);
        Object().Find("Bang")->SetActive(true);
    }

    // "Show_Snow" lets the particles "Snow" fall.
    void ShowWeather(Ref<SceneObject> choice) {
        Object().Find(choice->Name().substr(5))->SetActive(choice->Get<Toggle>()->Value());
    }
    void SetAura(Ref<SceneObject> slider) {
        // Both particle systems get the same size. The 0.2 keeps them visible at the slider's
        // zero; a value of 0.5 gives 0.7.
        for (const char* name : {"Behind", "Before"})
            Part<Particles>(name)->SetStartSize(0.2f + slider->Get<Slider>()->Value());
    }

    template <class T>
    Ref<T> Part(std::string_view name) const {
        // The object has to exist and carry such a component, for callers use the result without
        // checking it.
        return Object().Find(name)->Get<T>();
    }
};
const TypeName<Showcase> kShowcase;

// Paints the pictures of the page with the same name, each with a material of its own.
class Colours final : public Component {
public:
    static void Describe(Description<Colours>& type) {
        type.Method("Choose", &Colours::Choose);
        type.Method("Dye", &Colours::Dye);
    }

private:
    void OnStart() override {
        constexpr const char* kHue = "Unlit/Transparent Colored ChangeHSV2";
        // The eight pictures get the hues 0, 2, 4 and so on up to 14.
        for (int i = 1; i <= 8; ++i)
            Own(fmt::format("Hue_{}", i), kHue)->SetFloat("_HueTo", static_cast<float>(i - 1) * 2);
        // Three rows of four pictures: the first has saturation 0, value 0.4 and brightness 0.5,
        // the last 1.5, 1.3 and 2.
        for (int i = 0; i < 4; ++i) {
            const auto step = static_cast<float>(i);
            Own(fmt::format("Saturation_{}", i + 1), kHue)->SetFloat("_SatTo", step * 0.5f);
            Own(fmt::format("Value_{}", i + 1), kHue)->SetFloat("_ValTo", 0.4f + step * 0.3f);
            Own(fmt::format("Bright_{}", i + 1), "Unlit/Transparent Colored Bright")
                ->SetFloat("_Bright", 0.5f + step * 0.5f);
        }
        for (const char* name : {"Added_1", "Added_2", "Added_3"}) Own(name, "Unlit/Additive Colored");
        // These three are kept, as they change later: OnFrame turns the mask, and Dye colours body
        // and hair.
        m_mask = Own("Masked", "Custom/Mask_Transparent");
        m_body = Own("Body", "Custom/Figure");
        m_hair = Own("Hair", "Custom/Figure");
        // Has to stay behind the lines above: Choose reads m_hair, so it must not run before that
        // is set.
        Object().Find("Dye_Hair")->Get<Toggle>()->Set(true);
    }
    // The angle is kept in the material itself, which is read back and moved on by 3 in every
    // frame.
    void OnFrame() override { m_mask->SetFloat("_Angle", m_mask->Float("_Angle") + 3); }

    // Gives the sprite a copy of its atlas before it changes the shader. Without the copy, the
    // shader and all values set later would also reach other sprites that use the same atlas. The
    // material returned is the copy's, so changing it changes this sprite.
    MaterialPtr Own(const std::string& name, const char* shader) {
        const auto sprite = Object().Find(name)->Get<Sprite>();
        sprite->SetAtlas(sprite->GetAtlas()->CopyWithOwnMaterial());
        sprite->GetAtlas()->GetMaterial()->SetShader(shader);
        return sprite->GetAtlas()->GetMaterial();
    }

    // "Dye_Hair" lets the sliders change "_HairColorR", "…G" and "…B".
    void Choose(Ref<SceneObject> choice) {
        // The choice that goes off may report too; only the one that is on sets the sliders.
        if (!choice->Get<Toggle>()->Value()) return;
        // Moving a slider can lead into Dye, which does nothing while the region is empty. With
        // the old region still set, the new positions would be written into that one.
        m_region.clear();  // the sliders only follow
        const std::string region = "_" + choice->Name().substr(4) + "Color";
        // A material holds 0 for an unchanged colour, and the slider stands in the middle for it:
        // 0.2 in the material puts it at 0.7. Reading the hair is enough, since Dye gives body and
        // hair the same values.
        for (const char* channel : {"R", "G", "B"})
            Object()
                .Find(std::string("Slider_") + channel)
                ->Get<Slider>()
                ->SetValue(0.5f + m_hair->Float(region + channel));
        m_region = region;
    }
    void Dye(Ref<SceneObject> slider) {
        if (m_region.empty()) return;
        // The last letter of the slider's name is the channel: "Slider_G" at 0.7 sets
        // "_HairColorG" to 0.2, which undoes the shift in Choose.
        for (const auto& material : {m_body, m_hair})
            material->SetFloat(m_region + slider->Name().back(), slider->Get<Slider>()->Value() - 0.5f);
    }

    MaterialPtr m_mask, m_body, m_hair;
    // The start of a property's name, such as "_HairColor", to which the channel is added. Empty
    // before the first choice and while Choose moves the sliders.
    std::string m_region;
};
const TypeName<Colours> kColours;

// A template by itself, as it would stand in the game.
void ShowScreen(const std::string& name) {
    const auto world = SceneObject::Create("World"), forms = SceneObject::Create("Forms");
    world->Add<Stage>();
    SceneObject::Create("Camera", world)->Add<Camera>()->SetBackground(Color::Bytes(0x8F, 0xB8, 0xA0));
    forms->Add<Stage>()->SetOrder(1);
    // A name without a template ends the program: main catches this, prints it and returns 1.
    if (!Resources::Make(name, forms)) throw std::runtime_error(name + " can't be shown");
}

}  // namespace

int main(int count, char** words) try {
    constexpr const char* kHelp =
        "usage: showcase [--offscreen] [--script FILE] [SCREEN.xml] FOLDER…\n"
        "The folders hold what is shown; ./play --showcase names them.\n";
    // Counts only as the sole argument. Beside others, "--help" falls through to the branch for
    // unknown options, which gives the same text as an error.
    if (count == 2 && std::string_view(words[1]) == "--help") return fmt::print(kHelp), 0;
    App::Options options{"Showcase", 1280, 720, App::Options::Display::Window};
    std::vector<std::string> folders;
    std::string script, screen;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        if (word == "--offscreen")
            options.display = App::Options::Display::Offscreen;
        else if (word == "--script" && i + 1 < count)
            script = words[++i];
        else if (const std::filesystem::path path = word; path.extension() == ".xml") {
            // "forms/Shop.xml" gives the screen "Shop" and puts the folder "forms" before those
            // named so far. If several are given, the last one is shown.
            screen = path.stem();
            folders.insert(folders.begin(), std::filesystem::absolute(path).parent_path());
        } else if (word.starts_with("--"))
            throw std::invalid_argument(kHelp);
        else
            folders.emplace_back(word);
    }
    App app(options);
    // Must come before a screen is made, as its template is looked for in these folders.
    Resources::SetFolders(folders);
    // The cast drops what Load returns, so that both branches are void.
    screen.empty() ? void(SceneLoader::Load("Showcase")) : ShowScreen(screen);
    return script.empty() ? app.Run() : Driver(app, script).Run();
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
