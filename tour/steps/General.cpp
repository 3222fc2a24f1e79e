// What all tours can say beyond the driver's own steps. A feature's own words stand in a file of its name
// beside this one.
#include "client/base/app/QZ.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "engine/text/Label.h"
#include "sample/server/Caprice.h"
#include "tour/program/Playthrough.h"

namespace {

// Tours know at once what the server has done. They act on it as players would, who have been told.
void TellPlayers() {
    for (GameServer* one : {&Playthrough::Current().server, &Playthrough::Current().secondServer})
        if (one->caprice) one->caprice->SendAll();
}

void Command(const Driver::Words& words) {
    TellPlayers();
    CommandWords command(words);
    Commands::Run(Playthrough::Current().Me(), command);
}

// The client has heard of it by the next step.
void Server(Driver& driver, const Driver::Words& words) {
    Command(words);
    TellPlayers();
    for (int i = 0; i < 2; ++i) driver.Frame();
}

void Other(Driver& driver, const Driver::Words& words) {
    Playthrough::Current().DoInOther(driver.File(), Driver::Join(words));
}

void Once(Driver& driver, const Driver::Words& words) {
    const std::string step = Driver::Join(words);
    if (Playthrough::Current().takenOnce.insert(step).second) driver.Do(step);
}

// A template, as a developer's setting would put it on the screen.
void Put(Driver& driver, const Driver::Words& words) {
    QZ::InstanceGameObject(words[0], QZ::FormRoot());
    driver.Frame();
}

Ref<Label> LabelWith(const SceneObject& within, std::string_view text) {
    for (const auto& label : within.GetAllBelow<Label>(false))
        if (Target::IsShown(&label->Object()) && StripMarks(label->Text()).find(text) != std::string::npos)
            return label;
    throw std::runtime_error(fmt::format("nothing in {} says \"{}\"", within.Path(), text));
}

void Says(const Driver::Words& words) { LabelWith(*Target::FindShown(words[0]), words[1]); }
void Told(const Driver::Words& words) { Says({"FlyMsgPanel", words[0]}); }

// "text:Form_Shop:青草茶"
Vec2 PlaceOfText(std::string_view rest) {
    const size_t colon = rest.find(':');
    if (colon == rest.npos) throw std::runtime_error("it is written text:PATH:TEXT");
    return Target::PixelsOf(
               LabelWith(*Target::FindShown(rest.substr(0, colon)), rest.substr(colon + 1))->Object())
        .Center();
}

const Driver::Steps kSteps{{"server", 1, Driver::kAllWords, Server},
                           {"other", 1, Driver::kAllWords, Other},
                           {"once", 1, Driver::kAllWords, Once},
                           {"put", 1, 1, Put}};
const Driver::Conditions kConditions{
    {"server", Driver::kAllWords, Command}, {"says", 2, Says}, {"told", 1, Told}};
const Target::Places kPlaces{{"text", PlaceOfText}};

}  // namespace
