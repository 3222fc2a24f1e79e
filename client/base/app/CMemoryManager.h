#pragma once
// Watches how much memory the computer has left. When it is little, pictures of other players wait, and what
// can be had again goes.
#include "engine/core/Component.h"

class CMemoryManager final : public Component {
public:
    int64_t FreeMemory() const { return m_freeMemory; }  // in MB; -1 while unknown
    bool CanDownloadRoleAtlas() const;

private:
    void OnFrame() override;

    int64_t m_freeMemory = -1;
    double m_nextCheck = 0;
};
