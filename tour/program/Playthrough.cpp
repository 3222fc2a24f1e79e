#include "tour/program/Playthrough.h"

#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "engine/app/Driver.h"
#include "engine/core/Errand.h"
#include "tour/program/OtherClient.h"

static Playthrough* g_current = nullptr;

Playthrough::Playthrough(const std::string& world, const std::string& pictures)
    : files(world + "/served"),
      server({.files = world + "/served"}),
      secondServer(
          {.files = world + "/served", .address = "127.0.0.2", .port = server.Port(), .number = 101}),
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
    const Driver::Options options{[this] { Step(); }, m_pictures, !m_pictures.empty(), std::move(stops)};
    return Driver(client.Application(), file, options).Run() == 0;
}

void Playthrough::StepAllButOther() {
    client.Step();
    Errand::AwaitAll();  // it may have begun to connect
    if (!serversRun) return;
    server.Step(World::kFrame);
    secondServer.Step(World::kFrame);
}

void Playthrough::Step() {
    StepAllButOther();
    if (m_other) m_other->Step();
}

Visitor& Playthrough::Me() {
    if (const auto player = QZ::InGamePlayer())
        for (GameServer* one : {&server, &secondServer})
            if (Visitor* me = one->Find(player->ID())) return *me;
    throw std::runtime_error("the player isn't in the game");
}

void Playthrough::DoInOther(const std::string& script, const std::string& line) {
    if (!m_other)
        m_other =
            std::make_unique<OtherClient>(PlayedClient::Options{m_world, files.Port(), server.Port(),
                                                                !m_pictures.empty(), server.clock.Date()},
                                          script, m_pictures);
    m_other->Do(line, [this] { StepAllButOther(); });
}
