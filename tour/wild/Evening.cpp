// One client stays logged in for hours, while strangers in new clothes come, chat and go, all forms open and
// shut, fights are fought and maps change. Does anything run full?
#include <epoxy/gl.h>
#include <malloc.h>

#include <ctime>
#include <filesystem>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/app/Target.h"
#include "engine/core/Record.h"
#include "engine/draw/Panel.h"
#include "engine/input/Input.h"
#include "engine/resource/Files.h"
#include "engine/text/Font.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/Button.h"
#include "tour/wild/Round.h"

std::vector<const TypeInfo*> TypesOfForms();  // of all that the client has; cmake/forms writes it

namespace {

constexpr int kSecond = 60;  // in frames
constexpr int kHour = 280;   // in strangers

std::string Words(Dice& dice, int length) {
    std::string text;
    for (; length > 0; --length) Utf8::Append(text, static_cast<char32_t>(dice.Roll(0x4E00, 0x6E00)));
    return text;
}

// Everybody wears something else.
Character Stranger(Dice& dice, Visitor& beside) {
    const Character& me = *beside.character;
    const auto near = [&](int place) { return static_cast<uint16_t>(place + dice.Roll(-300, 300)); };
    Character one = Character::Named(Words(dice, 3), me.scene, near(me.x), near(me.y),
                                     static_cast<uint8_t>(dice.Roll(1, 4)));
    const auto& items = beside.server.Table<CItemDataManager>();
    for (int left = 3; left > 0;) {
        const int item = dice.Roll(1, 0xFFFF);
        if (!items.IsEquipItemId(item) || !items.GetEquipPic(one.figure, item)) continue;
        one.equipment[items.GetFitType(item) - 1u] = static_cast<uint16_t>(item);
        --left;
    }
    return one;
}

std::vector<Ref<CBaseForm>> Forms() {  // those that the client has made so far
    std::vector<Ref<CBaseForm>> forms;
    for (Component* component : World::Find("LogicUIHandle")->Components())
        if (auto* form = dynamic_cast<CBaseForm*>(component)) forms.push_back(form);
    return forms;
}

void SendAway(Round& game, int32_t stranger) {
    if (Visitor* one = game.server.Find(stranger)) one->LogOut();
}

// Those who are still there. Between them the forms open and shut, so each is drawn at another time.
std::deque<int32_t> MeetStrangers(Round& game, int count, const std::vector<Ref<CBaseForm>>& forms) {
    constexpr size_t kMostThere = 40;
    constexpr uint8_t kChat = 2, kNear = 2;
    std::deque<int32_t> there;
    for (int i = 0; i < count; ++i) {
        there.push_back(game.server.AddResident(Stranger(game.dice, game.Me())).Id());
        game.Steps(4 * kSecond);
        for (int line = 0; line < 2; ++line) {
            if (Visitor* one = game.server.Find(game.dice.Pick(there)))
                one->Ask(kChat, kNear, GTransWordsFunc::Unicode_StrToChar(Words(game.dice, 20)));
            game.Steps(4 * kSecond);
        }
        if (const auto form = forms.empty() ? nullptr : forms[size_t(i) % forms.size()];
            form && !form->Visible()) {
            form->Appear();
            game.Steps(kSecond);
            form->Disappear();
        }
        if (there.size() < kMostThere) continue;
        SendAway(game, there.front());
        there.pop_front();
    }
    return there;
}

// Nobody presses the buttons of these.
constexpr std::string_view kOnlyShown[] = {
    "CUI_SystemForm",  // one hides all other players
    // What these ask for belongs to the item, the figure or the partner for whom they open.
    "CUI_GPSForm", "CUI_PlayerChangeColor", "CUI_TrashCanForm", "CUI_WeddingForm"};

// What asks first gets no answer.
void PressButtons(Round& game, CBaseForm& form) {
    std::set<CBaseForm*> usual;
    for (const auto& one : Forms())
        if (one->Visible()) usual.insert(one.Get());
    const auto closeOthers = [&] {
        for (const auto& one : Forms())
            if (one && one->Visible() && !usual.contains(one.Get())) one->Disappear();
    };
    form.Appear();
    game.Steps(30);
    const auto shown = form.FShowObj();
    if (!shown || std::ranges::count(kOnlyShown, form.Type().Name())) return closeOthers();
    for (const auto& button : shown->GetAllBelow<Button>(false)) {
        if (!form.Visible()) form.Appear();
        if (!button || !Target::IsShown(&button->Object())) continue;
        const Vec2 place = Target::PixelsOf(button->Object()).Center();
        if (Input::ObjectAtPixels(place) != &button->Object()) continue;
        game.Tap(place);
        game.Steps(10);
        closeOthers();
        if (Manager<GameRoot>()->InLoginScene())
            throw std::runtime_error(button->Object().Path() + " ends the evening");
    }
    closeOthers();
}

void OpenAllForms(Round& game) {
    for (const TypeInfo* type : TypesOfForms()) {
        PressButtons(game, static_cast<CBaseForm&>(*UIHandle::GetForm(*type)));
        if (QZ::IsFighting()) game.BackToMap();  // an old fight is shown again
    }
    game.BackToMap();
}

void Travel(Round& game) {
    for (const char* place : {"102 520 800", "103 1300 420"}) {
        game.Do(fmt::format("server goto {}", place));
        game.Steps(5 * kSecond);
        game.BackToMap();
    }
    game.Do("server fight 12001");
    game.Steps(10 * kSecond);
    game.Do("server leave-fight");
    game.BackToMap();
    // Past all people of the town, since the pictures of who was seen stay.
    for (const char* place :
         {"500 400", "1400 400", "1400 1000", "500 1000", "500 1600", "1300 1600", "1010 1020"}) {
        game.Do(fmt::format("server goto 101 {}", place));
        game.Steps(5 * kSecond);
    }
}

// What a picture does for letters. Painting it takes much longer, and shows no more of them.
void BuildPanels() {
    Panel::RenewOne();
    for (Panel* panel : Panel::InOrder())
        if (panel->FullAlpha() > 0) panel->Build();
}

// What may run full, and by how much there may be more of it than before anybody came.
struct Figure {
    const char* name;
    double share, more;
    double value = 0;
};
using Figures = std::vector<Figure>;

size_t ObjectsBelow(const SceneObject& object) {
    size_t count = 1 + object.Components().size();
    for (const SceneObject* child : object.Children()) count += ObjectsBelow(*child);
    return count;
}

// The software renderer keeps the data of a picture until the next one begins, which would count, too.
void PaintNothing() {
    glFinish();
    glClear(GL_COLOR_BUFFER_BIT);
}

Figures Measure(Round& game, bool withTime) {
    PaintNothing();
    const TexturePtr letters = Font::Default()->Get(U'一', {}).texture;
    const auto sheets = std::ranges::count_if(Texture::All(), [&](const Texture* one) {
        return one->Width() == letters->Width() && one->Height() == letters->Height();
    });
    size_t objects = 0;
    for (const SceneObject* root : World::Roots()) objects += ObjectsBelow(*root);
    const auto files = std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd"));
    // Pictures of a megabyte and more, which come and go, count only when they fill a gap of the heap.
    // That is what the twenty are for.
    Figures figures{{"open files", 1, 10, double(files)},
                    {"sheets of letters", 2, 2, double(sheets)},
                    {"objects and components", 1.02, 0, double(objects)},
                    {"records", 1.02, 0, double(Record::Count())},
                    {"MB of small things", 1.05, 20, double(mallinfo2().uordblks >> 20)}};
    if (!withTime) return figures;
    constexpr int kTimes = 10, kFrames = 60;
    clock_t quickest = CLOCKS_PER_SEC;  // others use the machine, too
    for (int time = 0; time < kTimes; ++time) {
        const clock_t before = clock();
        for (int i = 0; i < kFrames; ++i) game.client.Step();
        quickest = std::min(quickest, clock() - before);
    }
    figures.push_back({"ms for a frame's logic", 2, 0.1, double(quickest) * 1000 / CLOCKS_PER_SEC / kFrames});
    return figures;
}

// And prints them.
bool HaveNotGrown(const Figures& now, const Figures& before) {
    bool good = true;
    for (size_t i = 0; i < now.size(); ++i) {
        const Figure& one = now[i];
        const bool grows = one.value > before[i].value * one.share + one.more;
        fmt::print("  {:.4g} {}{}", one.value, one.name, grows ? ", which is TOO MUCH" : "");
        good = good && !grows;
    }
    fmt::print("\n");
    std::fflush(stdout);
    return good;
}

}  // namespace

bool Wild::Evening(const Options& options) {
    // With threads, the software renderer keeps as many pictures as ever waited at once.
    setenv("LP_NUM_THREADS", "0", /*overwrite=*/0);
    const std::string pictures = options.world + "/../pictures-of-the-evening/";
    std::filesystem::create_directories(pictures);
    std::seed_seq seed{options.seed};
    Round game(options.world, options.tours[0], seed, pictures);
    int frame = 0;
    game.afterStep = [&] {
        if (++frame % (60 * kSecond) == 0) game.client.Application().DrawFrame();
        if (frame % 20 == 0) BuildPanels();
    };
    game.LogIn("rich");
    const auto takePicture = [&](int round, const char* name) {
        game.client.Application().SavePicture(fmt::format("{}{}-{}.png", pictures, round, name));
    };
    const auto measureAlone = [&](int round, const char* name) {
        for (int i = 0; i < 4; ++i) {  // until nothing of the others should be left
            game.Steps(30 * kSecond);
            game.client.Application().DrawFrame();
        }
        takePicture(round, name);
        fmt::print("after {:.1f} hours and {} forms:", World::RealTime() / 3600, game.shownForms.size());
        // A short run would tell by the time what else the machine does.
        return Measure(game, options.count >= kHour);
    };
    Figures before;  // the most of two rounds, since some buttons switch things on and off in turn
    bool good = true;
    for (int round = 1; round <= options.rounds; ++round) {
        const bool isBusy = round <= (options.rounds + 1) / 2;  // then he only stands there, as with a stall
        if (isBusy) Travel(game), OpenAllForms(game);
        if (round <= 2) {
            Figures now = measureAlone(round, "before");
            for (size_t i = 0; i < before.size(); ++i) now[i].value = std::max(now[i].value, before[i].value);
            before = now;
            HaveNotGrown(now, before);
        }
        const auto there =
            MeetStrangers(game, options.count, isBusy ? Forms() : std::vector<Ref<CBaseForm>>());
        takePicture(round, "town");
        Form<CUI_ItemForm>()->Appear();
        game.Steps(kSecond);
        takePicture(round, "bag");
        for (const int32_t id : there) SendAway(game, id);
        game.ExpectOrder();
        const Figures now = measureAlone(round, "alone");
        good = HaveNotGrown(now, before) && good;
    }
    return good;
}
