/*
 * Runs the game's server in steps: it waits for the network, accepts newcomers, reads and answers
 * requests, drops those who have left, and sends what has gathered. Connected visitors and
 * residents without a connection stand in two lists, which the searches and broadcasts treat as
 * one group of players. Time is moved separately, just before such a pass, so that what timers
 * send goes out with it. Chance comes from one set of dice for each feature.
 */
#include "sample/server/GameServer.h"

#include <poll.h>
#include <unistd.h>

#include <vector>

#include "engine/core/Log.h"
#include "sample/server/Caprice.h"
#include "sample/server/Requests.h"

namespace {

constexpr size_t kMostVisitors = 200;

// The feature's name is part of the seed, so each feature has its own series, and an extra roll in
// one doesn't shift the results of another.
Dice MakeDice(uint32_t seed, const std::string& feature) {
    const std::string text = feature + std::to_string(seed);
    std::seed_seq sequence(text.begin(), text.end());
    return Dice(sequence);
}

}  // namespace

GameServer::GameServer(const Options& options)
    : number(options.number),
      files(options.files),
      clock(options.date),
      m_port(options.address, options.port),
      m_key(options.key),
      m_seed(options.seed) {
    // The tables are lent for as long as the hooks run, since features may need the rules while
    // they start.
    const auto loan = files.LendToRules();
    Hooks::Start(*this);
}

GameServer::~GameServer() { ForgetStates(); }  // while what they may name is still there

void GameServer::Update(int milliseconds) {
    std::vector<pollfd> sources{{m_port.Handle(), POLLIN, 0}};
    for (const Visitor& visitor : visitors) sources.push_back({visitor.line.Handle(), POLLIN, 0});
    // Only waits, until something arrives or the time is up. Which source is ready isn't looked
    // at, because all of them are tried below.
    poll(sources.data(), sources.size(), milliseconds);

    const auto loan = files.LendToRules();
    for (int socket; (socket = m_port.Accept()) >= 0;) {
        // Beyond the limit a connection is still accepted, but closed at once, so it doesn't stay
        // waiting at the port.
        if (visitors.size() < kMostVisitors)
            visitors.emplace_back(*this, socket, m_key);
        else
            close(socket);
    }
    for (Visitor& visitor : visitors) {
        visitor.line.Receive();
        // All requests that have arrived are answered before the line is checked, so the last ones
        // sent before a break still count.
        for (PacketText request; visitor.line.PopMessage(request);) Answer(visitor, request);
        if (!visitor.line.Enable()) visitor.LogOut();
    }
    if (caprice) caprice->EndStep();
    // Done after the loop, as removing destroys the visitor. One whose line is gone stays in the
    // list while he still has an account.
    visitors.remove_if([](Visitor& visitor) { return !visitor.account && !visitor.line.Enable(); });
    m_residents.remove_if([](const Visitor& resident) { return !resident.character; });
    // The answers then stay with their lines until an update in which this is off.
    if (keepsAnswers) return;
    for (Visitor& visitor : visitors) visitor.line.Send();
}

void GameServer::Step(double seconds) {
    const auto loan = files.LendToRules();
    clock.Advance(seconds);
    Update();
}

// A request that looks wrong is logged but still passed on to be answered. One that nobody answers
// is logged only the first time for its type and kind.
void GameServer::Answer(Visitor& visitor, const PacketText& request) {
    const PacketReader in(request);
    if (const std::string wrong = WrongWith(visitor, request); !wrong.empty())
        Log::Error("GameServer", "request ({}, {}): {}", in.Type(), in.Kind(), wrong);
    if (Answers::Give(visitor, request)) return;
    if (unanswered.emplace(in.Type(), in.Kind()).second)
        Log::Info("GameServer", "no answer to ({}, {})", in.Type(), in.Kind());
}

// Visitors who haven't chosen a character are left out. The pointers lead into the lists, so they
// hold only until that visitor is removed.
std::vector<Visitor*> GameServer::Players() {
    std::vector<Visitor*> players;
    for (auto* list : {&visitors, &m_residents})
        for (Visitor& one : *list)
            if (one.character) players.push_back(&one);
    return players;
}

Visitor* GameServer::Find(int32_t id) {
    const auto players = Players();
    const auto found = std::ranges::find(players, id, &Visitor::Id);
    return found == players.end() ? nullptr : *found;
}

Visitor* GameServer::Find(const PacketText& name) {
    const auto players = Players();
    const auto found =
        std::ranges::find_if(players, [&](const Visitor* one) { return one->character->name == name; });
    return found == players.end() ? nullptr : *found;
}

// Two players in the same scene but in different copies of it don't find each other.
std::vector<Visitor*> GameServer::InScene(uint16_t scene, int32_t copy) {
    auto players = Players();
    std::erase_if(players, [&](const Visitor* one) {
        return !one->IsInScene() || one->character->scene != scene || one->sceneCopy != copy;
    });
    return players;
}

// The visitor must have a character, as its scene is read without a check. He himself is not in
// the result.
std::vector<Visitor*> GameServer::Around(const Visitor& one) {
    auto players = InScene(one.character->scene, one.sceneCopy);
    std::erase(players, &one);
    return players;
}

void GameServer::SendToScene(uint16_t scene, uint8_t type, int kind, const PacketText& fields) {
    for (Visitor* one : InScene(scene)) one->Send(type, kind, fields);
}

void GameServer::SendToAll(uint8_t type, int kind, const PacketText& fields) {
    for (Visitor* one : Players()) one->Send(type, kind, fields);
}

Visitor& GameServer::AddResident(Character character) {
    Visitor& resident = m_residents.emplace_back(*this);
    resident.account = &accounts.CreateForResident(character.id);
    // From here on the character lives in the first place of its account, and the visitor merely
    // points to it. Its number is then replaced by the account's.
    Character& settled = resident.account->characters[0].emplace(std::move(character));
    settled.id = resident.account->id;
    Prepare(*resident.account, settled, Hooks::NewCharacter);
    settled.Recover();  // his level was given to him
    resident.Play(settled);
    return resident;
}

// Hooks expect a visitor, so a passing one lends its shape to the account and character. It stands
// in neither list, so searches and broadcasts don't find it.
void GameServer::Prepare(Account& account, Character& character, const Hook<void(Visitor&)>& hook) {
    Visitor unseen(*this);
    unseen.account = &account;
    unseen.character = &character;
    unseen.stage = VisitStage::Playing;
    hook(unseen);
}

// Dice are made at their first use. Their series depends only on the seed and the name, not on
// which feature asks first.
Dice& GameServer::Chance(const std::string& feature) {
    const auto found = m_dice.find(feature);
    return (found == m_dice.end() ? m_dice.emplace(feature, MakeDice(m_seed, feature)).first : found)->second;
}

// Existing dice are overwritten where they stand, so references handed out by Chance stay good and
// follow the new seed. Those made later use it through m_seed.
void GameServer::Reseed(uint32_t seed) {
    m_seed = seed;
    for (auto& [feature, dice] : m_dice) dice = MakeDice(seed, feature);
}
