#pragma once
// Follows a script as a player would; see docs/driver.md. The first step that fails ends the run with
// status 1.
#include <memory>
#include <string>

class App;

class Driver {
public:
    Driver(App& app, const std::string& file);
    ~Driver();
    // 0 when every step held.
    int Run();

private:
    struct Private;
    std::unique_ptr<Private> m_private;
};
