#pragma once
// The picture that shows while something is fetched or loaded, or an answer is awaited.
#include "client/base/ui/Requesters.h"
#include "engine/core/SceneObject.h"

class CLoadingAnimManager final : public Component {
public:
    // It stays while anybody needs it; once the player is in the game, for half a minute at most.
    void NeedShowLoadAdd(const Requester& requester);
    void NeedShowLoadRemove(const Requester& requester);
    bool IsNeededBy(const Requester& requester) const { return m_tNeedShowList.Has(requester); }
    bool IsShowing() const { return static_cast<bool>(m_oAnim); }

private:
    void OnFrame() override;
    void OnDestroy() override { Destroy(m_oAnim); }
    void ShowUpdate();
    void UpdateShowProgress();

    Requesters m_tNeedShowList;
    Ref<SceneObject> m_oAnim;
    double m_changed = 0;  // when somebody last came or went
};
