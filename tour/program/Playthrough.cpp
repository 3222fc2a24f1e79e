/*
 * Runs a client, two game servers and a file server in one process and moves them in a fixed
 * order. A step takes the client's frame, waits for its errands, then moves the outage, both
 * servers by one frame, and the second client if it has been started. Steps and conditions of a
 * script reach the game through Current, which holds one Playthrough at a time: the constructor
 * sets it and the destructor clears it.
 */
#include "tour/program/Playthrough.h"

#include "client/base/app/QZ.h"
#include "client/base/ui/CBaseForm.h"
#include "client/chars/Cplayer.h"
#include "engine/app/Driver.h"
#include "engine/core/Errand.h"
#include "tour/program/OtherClient.h"

static Playthrough* g_current = nullptr;

static GameServer::Options FirstServer(const std::string& world, uint16_t port) {
    return {.files = world + "/served", .port = port};
}
// Both servers use one port number and differ in the address, because the client is told a single
// port.
static GameServer::Options SecondServer(const std::string& world, uint16_t port) {
    return {.files = world + "/served", .address = "127.0.0.2", .port = port, .number = 101};
}

// Members are made in the order in which the header declares them. The files and server ports are
// therefore known when the client takes them, while m_world isn't set yet, so the parameter is
// used instead.
Playthrough::Playthrough(const std::string& world, const std::string& pictures)
    : files(world + "/served"),
      server(FirstServer(world, PortFreeOnBoth())),
      secondServer(SecondServer(world, server.Port())),
      client({world, files.Port(), server.Port(), !pictures.empty(), server.clock.Date()}),
      m_world(world),
      m_pictures(pictures) {
    g_current = this;
}

Playthrough::~Playthrough() { g_current = nullptr; }

Playthrough& Playthrough::Current() {
    if (!g_current) throw std::runtime_error("this client has no server at hand");
    return *g_current;
}

bool Playthrough::Play(const std::string& file, std::function<bool(size_t, size_t)> stops) {
    const Driver::Options options{[this] { Step(); },
                                  m_pictures,
                                  !m_pictures.empty(),
                                  std::move(stops),
                                  patience,
                                  std::getenv("TOUR_ROUGH") != nullptr,
                                  endTap};
    return Driver(client.Application(), file, options).Run() == 0;
}

void Playthrough::BeginAnew() {
    m_other.reset();
    outage.reset();
    serversRun = true;
    // Read before the old server is destroyed. The client was given this port when it was made, so
    // the new servers must listen on it again.
    const uint16_t port = server.Port();
    // Builds the new server in the place of the old one, so references to the member stay good. If
    // a constructor threw in between, the destructor of Playthrough would destroy a server that
    // isn't there; noexcept ends the program instead.
    const auto renew = [](GameServer& one, const GameServer::Options& options) noexcept {
        std::destroy_at(&one);
        std::construct_at(&one, options);
    };
    renew(server, FirstServer(m_world, port));
    renew(secondServer, SecondServer(m_world, port));
    client.ForgetSettingsAndTime();
}

void Playthrough::StepAllButOther() {
    client.Step();
    Errand::AwaitAll();  // it may have begun to connect
    if (outage) outage->Step();
    if (!serversRun) return;
    server.Step(World::kFrame);
    secondServer.Step(World::kFrame);
}

void Playthrough::Step() {
    StepAllButOther();
    if (m_other) m_other->Step();
    if (!m_pictures.empty()) NoteShownForms();
}

void Playthrough::NoteShownForms() {
    if (const auto forms = World::Find("LogicUIHandle"))
        for (Component* component : forms->Components())
            if (const auto* form = dynamic_cast<CBaseForm*>(component); form && form->Visible())
                shownForms.insert(form->Type().Name());
}

Visitor* Playthrough::FindMe() {
    const auto player = QZ::InGamePlayer();
    for (GameServer* one : {&server, &secondServer})
        if (Visitor* me = player ? one->Find(player->ID()) : nullptr) return me;
    return nullptr;
}

Visitor& Playthrough::Me() {
    if (Visitor* me = FindMe()) return *me;
    throw std::runtime_error("the player isn't in the game");
}

void Playthrough::DoInOther(const std::string& script, const std::string& line) {
    // Only the first call starts the second client, so the script of later calls isn't looked at.
    if (!m_other)
        m_other =
            std::make_unique<OtherClient>(PlayedClient::Options{m_world, files.Port(), server.Port(),
                                                                !m_pictures.empty(), server.clock.Date()},
                                          script, m_pictures);
    // The second client gets a step that leaves itself out, as Step would call it again in the
    // middle of its own work.
    m_other->Do(line, [this] { StepAllButOther(); });
}
