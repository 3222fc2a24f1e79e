// A player who taps, drags and types on whatever is shown.
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "engine/app/Target.h"
#include "engine/draw/Screen.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "tour/wild/Round.h"

namespace {

Vec2 Anywhere(Dice& dice) {
    return {float(dice.Roll(0, Screen::PixelWidth() - 1)), float(dice.Roll(0, Screen::PixelHeight() - 1))};
}

void Drag(Round& round) {
    const Vec2 from = round.Somewhere(), to = round.Somewhere();
    Input::FeedPointer(1, Input::Phase::Began, from);
    // The finger goes in thirds, with a step before each move, so the game runs between the
    // positions: a drag from x 0 to 300 passes 100 and 200.
    for (int i = 1; i <= 3; ++i) {
        round.Step();
        Input::FeedPointer(1, Input::Phase::Moved, from + (to - from) * (i / 3.f));
    }
    if (round.dice.Percent(10)) round.Tap(round.Somewhere());  // with another finger
    round.Step();
    Input::FeedPointer(1, Input::Phase::Ended, to);
    round.Step();
}

}  // namespace

// Tries up to 50 random colliders and takes the centre of the first that lies on the screen and is
// what a touch there would hit, so covered ones are passed over. With no such collider, or none at
// all, any pixel will do.
Vec2 Round::Somewhere() {
    const auto& all = Collider::All();
    for (int i = 0; i < 50 && !all.empty(); ++i) {
        const Collider& collider = *dice.Pick(all);
        const Vec2 pixels = Target::PixelOf(collider.Object().ToWorld().Point(collider.LocalBox().Center()));
        const bool onScreen = pixels.x >= 0 && pixels.y >= 0 && pixels.x < Screen::PixelWidth() &&
                              pixels.y < Screen::PixelHeight();
        if (onScreen && Input::ObjectAtPixels(pixels) == &collider.Object()) return pixels;
    }
    return Anywhere(dice);
}

void Round::MoveAnyhow() {
    constexpr const char* kTexts[] = {"1", "0", "-5", "99999999999999999999", "小满", "[FF0000]{0}#n%s", " "};
    // The limits below add up: 68 in 100 moves tap something, 5 tap anywhere, 15 drag, 2 press
    // back, 5 wait and 5 type. A roll of 80, for instance, is above 73 and drags.
    const int chance = dice.Roll(1, 100);
    if (chance <= 68) return Tap(Somewhere());
    if (chance <= 73) return Tap(Anywhere(dice));
    if (chance <= 88) return Drag(*this);
    if (chance <= 90) return PressBack();
    if (chance <= 95) return Steps(dice.Roll(1, 90));
    Input::FeedText(dice.Pick(kTexts));
    Step();
}

bool Wild::Player(const Options& options) {
    return Round::Each("player", options, [&](Round& round) {
        round.PlayPart();
        round.ForgetErrors();  // tours provoke some
        for (int i = 0; i < options.count; ++i) {
            round.MoveAnyhow();
            // A move may lead out to the login. Looking after each one, the last included, puts
            // the player back in the game for the next move and for ExpectOrder.
            if (Manager<GameRoot>()->InLoginScene()) {
                round.LoseLine();
                round.LogIn("rich");
            }
        }
        round.ExpectOrder();
    });
}
