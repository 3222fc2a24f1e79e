#pragma once
// The panel of the siege form that ranks the guilds of a state, and the members of the player's own.
#include <string>

#include "client/base/ui/CBaseView.h"

class SiegeScoreboard final : public CBaseView {
public:
    // For the first three states, the fourth and the fifth.
    static constexpr const char* kHeaders[] = {"Sprite_siege", "Sprite_siege_purple", "Sprite_siege_blue"};

    void Open(int state, const std::string& name);  // with what is known; Draw follows the server's answer
    void Draw();

private:
    int m_state = 0;
};
