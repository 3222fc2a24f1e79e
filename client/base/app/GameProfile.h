#pragma once
// Shows over the game what takes its memory and its time.
#include <map>
#include <string>

#include "engine/core/Component.h"

class GameProfile final : public Component {
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void Show();

    std::map<std::string, int> m_objects;  // how many live, by class
    double m_counted = -1;
    bool m_sortBySize = true;
};
