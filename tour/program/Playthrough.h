#pragma once
// The client and the servers of the sample world in one program.
// They talk over real TCP and HTTP, but take their steps in turn and wait for no clock:
// a script runs as fast as the machine allows, and the same way each time.
#include <set>

#include "sample/server/FileServer.h"
#include "sample/server/GameServer.h"
#include "tour/program/Outage.h"
#include "tour/program/PlayedClient.h"

class OtherClient;

class Playthrough {
public:
    // `pictures` goes before the names of pictures. Without it nothing is drawn.
    explicit Playthrough(const std::string& world, const std::string& pictures = {});
    ~Playthrough();
    static Playthrough& Current();  // for steps and conditions

    // True when every step held; the log tells which one didn't. `stops` is that of the driver.
    bool Play(const std::string& file, std::function<bool(size_t, size_t)> stops = {});
    void Step();
    // For one tour after another: new servers, and no settings, for a client that runs on and is logged out.
    void BeginAnew();

    Visitor& Me();  // the client's player on its server. Throws while he isn't in the game
    Visitor* FindMe();
    // A step of the second client, which starts with its first one. `script` is the file that names it.
    void DoInOther(const std::string& script, const std::string& line);

    FileServer files;
    GameServer server, secondServer;  // the latter for those who choose another one
    bool serversRun = true;           // else they keep the lines, and answer nothing
    std::optional<Outage> outage;
    double patience = 0;  // of the driver, as the next
    std::function<void(Vec2 pixels, const std::function<void()>& lift)> endTap;
    PlayedClient client;
    std::set<std::string> takenOnce;   // the steps behind the word "once"
    std::set<std::string> shownForms;  // their classes; only while there are pictures

private:
    void StepAllButOther();
    void NoteShownForms();

    const std::string m_world, m_pictures;
    std::unique_ptr<OtherClient> m_other;
};
