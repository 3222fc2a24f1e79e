#pragma once
// One round of a wild run: a game that has played a tour up to a random step, and the ways back to order.
#include <functional>
#include <set>
#include <span>

#include "engine/core/Log.h"
#include "tour/program/Playthrough.h"
#include "tour/wild/Wild.h"

class Round : public Playthrough {
public:
    // Plays the rounds; one fails by throwing. True when none has.
    // `prepare` gets each seed while there is no game.
    static bool Each(const char* kind, const Wild::Options& options, const std::function<void(Round&)>& play,
                     const std::function<void(uint32_t)>& prepare = {});
    Round(const std::string& world, std::string tour, std::seed_seq& seed, const std::string& pictures = {});
    ~Round();

    void PlayPart();                   // of the tour, and then on until the player is in the game
    void Do(const std::string& line);  // a step of the driver
    void Step();                       // who has quit the program starts it again
    std::function<void()> afterStep;
    void Steps(int frames);
    void Tap(Vec2 pixels);
    void PressBack();
    bool TapFirst(std::span<const char* const> paths);  // that can be tapped, if any
    Vec2 Somewhere();   // mostly something that a finger can reach; in WildPlayer.cpp, as the next
    void MoveAnyhow();  // taps, drags or types there

    void LoseLine();                         // and answers the box that tells of it
    void LogIn(const std::string& account);  // from the login screen
    static bool IsPlaying();
    // Logs in again, as a player does who wants to go on and taps what shows; automatic play gets no hand.
    void ComeBack();
    void EndStagedFight();  // that of the tour, which nobody else would end
    // The forms that show. Notices come and go by themselves.
    static std::set<std::string> ShownForms();
    // Gets back to the bare map as a player would,
    // by the back key, closing buttons, and answering what is asked.
    void BackToMap();
    // The player can walk, has the things, gold and points that the server knows, and no error was logged
    // since the last ForgetErrors.
    void ExpectOrder();
    // After a login: that, and nothing shows that wouldn't after a fresh start of the program, and no item is
    // held.
    void ExpectFreshGame();
    void ForgetErrors() { m_errors.clear(); }
    // What is logged meanwhile is neither shown nor counted.
    void Quietly(const std::function<void()>& provoke);

    const std::string tour;
    Dice dice;

private:
    void ExpectWalking();
    void ExpectNoErrors();

    Log::Listener m_former;
    std::set<std::string> m_errors;
};
