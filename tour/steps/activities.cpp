// Words for the tours of the paid mini-games: whether what is shown is what the server has decided.
#include <fmt/format.h>

#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "engine/sound/Sound.h"
#include "sample/server/activities/Games.h"
#include "tour/program/Playthrough.h"

namespace {

// The server's record for this player, against which the conditions below hold the screen. It
// throws while the player isn't in the game.
GameVisit& Decided() { return Playthrough::Current().Me().State<GameVisit>(); }

// Missing and inactive parts fail alike, so a condition can't pass on something that exists but is
// hidden.
SceneObject& Part(std::string_view path) {
    const auto part = World::Find(path);
    if (!part || !part->IsActive()) throw std::runtime_error(fmt::format("{} isn't shown", path));
    return *part;
}

void ExpectPicture(const std::string& path, const std::string& picture) {
    // The right name isn't enough: the sprite must be active and its picture data present, or a
    // picture that never loaded would pass.
    const auto sprite = Part(path).Get<Sprite>();
    if (sprite->Picture() != picture || !sprite->Active() || !sprite->PictureData())
        throw std::runtime_error(fmt::format("{} shows {} in place of {}", path, sprite->Picture(), picture));
}

void SameReels(const Driver::Words&) {
    // Reels count from 1. If the second wheel is 7, Pet2 has to show SlotmachRing07.
    for (int reel = 1; const int picture : Decided().wheels)
        ExpectPicture(fmt::format("Slotmach/Pet{}/01", reel++), fmt::format("SlotmachRing{:02}", picture));
}

void SameRolls(const Driver::Words&) {
    const auto [top, middle, bottom] = Decided().wheels;
    ExpectPicture("Panel_top/Sprite_2", fmt::format("top_{}", top));
    ExpectPicture("Panel_mid/Sprite_2", fmt::format("mid_{}", middle));
    // Names are compared letter by letter, so "buttom" has to stay as it is spelled here.
    ExpectPicture("Panel_bottom/Sprite_2", fmt::format("buttom_{}", bottom));
}

void SameCards(const Driver::Words&) {
    for (int place = 1; const int face : Decided().cards)
        ExpectPicture(fmt::format("Grid/{}/Front", place++), fmt::format("PokeCard_{}", face));
}

void SameLamp(const Driver::Words&) {
    const int cell = Decided().lampCell;
    // The positions must be equal, so a lamp that is still between two cells fails.
    if (Part("FramesParent/RedFrame").Position() != Part(fmt::format("BG/item{}", cell)).Position())
        throw std::runtime_error(fmt::format("the lamp isn't on cell {}", cell));
}

// Whether the claw hangs right over a doll that lies in the machine.
void OverDoll(const Driver::Words&) {
    // A claw at 100 accepts dolls from 97 to 103. Inactive dolls don't count.
    const float claw = Part("Claw/Catch").Position().x;
    for (const SceneObject* doll : Part("Dolls").Children())
        if (doll->IsActive() && std::abs(doll->Position().x - claw) <= 3) return;
    throw std::runtime_error("no doll lies below the claw");
}

// What can be heard, which isn't always what was asked for.
void Music(const Driver::Words& words) {
    const auto source = World::Find("AudioSource")->Get<SoundSource>();
    // A script can ask for "silence" too, which holds when nothing is playing.
    const std::string playing = source->IsPlaying() ? source->Clip()->Name() : "silence";
    if (playing != words[0]) throw std::runtime_error("the music is " + playing);
}

// "card:2a" and "card:2b" are the two cards of the second of the four pairs.
Vec2 PlaceOfCard(std::string_view which) {
    const auto& cards = Decided().cards;
    // Sorting a copy brings the pairs together and leaves the places on the table alone. With the
    // cards 5 3 5 9 3 9 1 1, "2" takes index 2 of 1 1 3 3 5 5 9 9, so the face is 3. "2a" is then
    // the first 3, at Grid/2, and "2b" the next one, at Grid/5. This needs each face to lie there
    // exactly twice.
    auto sorted = cards;
    std::ranges::sort(sorted);
    const uint8_t face = sorted.at(static_cast<size_t>(which.at(0) - '1') * 2);
    auto card = std::ranges::find(cards, face);
    if (which.at(1) == 'b') card = std::find(card + 1, cards.end(), face);
    return Target::PixelsOf(Part(fmt::format("Grid/{}", card - cards.begin() + 1))).Center();
}

const Driver::Conditions kConditions{{"same-reels", 0, SameReels}, {"same-rolls", 0, SameRolls},
                                     {"same-cards", 0, SameCards}, {"same-lamp", 0, SameLamp},
                                     {"over-doll", 0, OverDoll},   {"music", 1, Music}};
const Target::Places kPlaces{{"card", PlaceOfCard}};

}  // namespace
