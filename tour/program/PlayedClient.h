#pragma once
// The whole client as on a machine where it never ran, with a clock that moves by Step only.
#include <optional>
#include <string>

#include "engine/app/App.h"

class PlayedClient {
public:
    struct Options {
        std::string world;  // the packed one
        int filesPort = 0, gamePort = 0;
        bool draws = false;  // off screen, and only for pictures
        double date = 0;     // at the start; see OleDate.h
    };
    explicit PlayedClient(Options options);
    ~PlayedClient();

    void Step();     // one frame, after all downloads have ended
    void Restart();  // with what it has stored
    void ForgetSettingsAndTime();
    App& Application() { return *m_app; }

private:
    const Options m_options;
    std::string m_folder;
    double m_seconds = 0;
    std::optional<App> m_app;
};
