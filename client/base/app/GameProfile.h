#pragma once
// A button over the game, which shows and hides what takes its memory and its time.
#include <map>
#include <string>

#include "engine/core/Component.h"

class GameProfile final : public Component {
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void Show();

    struct Kind {
        int count = 0;
        size_t bytes = 0;  // of the objects themselves, without what they point to
    };
    std::map<std::string, Kind> m_objects;  // by class
    bool m_visible = false;
    double m_counted = -1;
    bool m_sortBySize = true;
};
