#pragma once
// The glow or the sparks that some items bring to the figure that wears them: a copy of the template
// "ItemAni_" and the item's number, which is fetched when it is first needed.
#include <map>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"

class CItemAniManager final : public Component {
public:
    static Ref<SceneObject> Of(uint16_t item, Ref<SceneObject> figure);  // the copy, if the figure has it

    // At most one for each item and figure. Items without an animation get nothing.
    void GetItemAni(uint16_t item, Ref<SceneObject> figure);
    void ClearItemAni(uint16_t item, Ref<SceneObject> figure);  // also while it is on its way
    // Two pets bring an animation that belongs to no item; other NPCs get nothing.
    static constexpr uint16_t kHandLight = 1;
    void AddHandLight(int npc, Ref<SceneObject> figure);

    void AfterDownloadDo(const std::string& name);
    void FailDownloadDo(const std::string& name);

private:
    static bool Attach(uint16_t item, Ref<SceneObject> figure);

    std::map<uint16_t, std::vector<Ref<SceneObject>>> m_WaitList;
};
