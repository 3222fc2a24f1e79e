#pragma once
// Follows a script as a player would; see docs/driver.md.
// The first step that fails ends the run with status 1.
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"

class App;

class Driver {
public:
    using Words = std::vector<std::string>;
    struct Options {
        // Takes the place of the application's step, and nobody waits between two.
        std::function<void()> frame;
        std::string pictures;       // goes before the name of each
        bool savesPictures = true;  // else their objects are only checked
        // Asked before each step; true ends the run well.
        std::function<bool(size_t step, size_t steps)> stops;
        double patience = 0;  // seconds for which taps and expectations wait
        bool goesOn = false;  // behind a step that fails
        // Lifts the finger of a tap, which `lift` does; not in a double tap.
        std::function<void(Vec2 pixels, const std::function<void()>& lift)> endTap;
    };

    Driver(App& app, const std::string& file, Options options);
    Driver(App& app, const std::string& file) : Driver(app, file, Options()) {}
    ~Driver();
    // 0 when every step held.
    int Run();

    // For steps that consist of others. Throws when the line fails.
    void Do(const std::string& line);
    void Frame();
    const std::string& File() const;
    static std::string Join(const Words& words);  // to a line

    // Any file of a program may teach its scripts more. What fails or doesn't hold throws std::runtime_error
    // with the reason.
    //
    //   const Driver::Conditions kBag{{"holds", 2, CheckHolds}};
    static constexpr size_t kAllWords = 1000;
    struct Steps {
        struct Row {
            const char* name;
            size_t least, most;  // words behind the name
            void (*run)(Driver&, const Words&);
        };
        Steps(std::initializer_list<Row> rows);
    };
    struct Conditions {
        struct Row {
            const char* name;
            size_t words;  // behind the name
            void (*check)(const Words&);
        };
        Conditions(std::initializer_list<Row> rows);
    };

private:
    struct Private;
    std::unique_ptr<Private> m_private;
};
