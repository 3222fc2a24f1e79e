// The line breaks in the middle of a tour, and somebody else logs in.
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "engine/app/Target.h"
#include "engine/text/Label.h"
#include "tour/wild/Round.h"

namespace {

std::set<std::string> ShownAfterAFirstLogin(const std::string& world, const std::string& way) {
    Playthrough game(world);
    if (!game.Play(way)) throw std::runtime_error(way + " fails");
    return Round::ShownForms();
}

}  // namespace

bool Wild::Line(const Options& options) {
    const std::string ways = options.tours[0].substr(0, options.tours[0].rfind('/') + 1) + "ways/";
    // These open by themselves: once a day, when the ways close it, and for who trained while he was away.
    std::set<std::string> usual{"Form_Loginbonus", "Form_OutLineExercise"};
    for (const char* way : {"demo.txt", "rich.txt"})
        usual.merge(ShownAfterAFirstLogin(options.world, ways + way));

    return Round::Each("line", options, [&](Round& round) {
        round.PlayPart();
        round.Steps(round.dice.Roll(0, 20));
        const std::string first = QZ::InGamePlayer()->Name.Typed();
        const bool wasRich = QZ::InGamePlayer()->m_strAccount == "rich";
        round.ForgetErrors();
        round.LoseLine();
        round.LogIn(wasRich ? "demo" : "rich");

        for (const std::string& form : Round::ShownForms())
            if (!usual.contains(form)) throw std::runtime_error(form + " still shows");
        for (const auto& label : QZ::FormRoot()->GetAllBelow<Label>(false))
            if (Target::IsShown(&label->Object()) && StripMarks(label->Text()) == first)
                throw std::runtime_error(label->Object().Path() + " still names the first character");
        round.ExpectOrder();
    });
}
