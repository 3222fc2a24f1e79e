#pragma once
// Short notices that rise over the picture and fade, one after the other.
#include <deque>
#include <string>

#include "client/base/app/CBaseManage.h"

class CFlyMsgManager final : public CBaseManage {
public:
    void AddMsg(std::string text);  // an empty one is no message
    void Hold(bool held);           // those that rise, too: they go on afterwards
    void OnLogoutClear() { m_MsgList.clear(); }
    void ResetOnLogout() override { OnLogoutClear(); }

    void OnFrame() override;

private:
    void Show(const std::string& text);

    std::deque<std::string> m_MsgList;
    bool m_held = false;
    float m_fWaitCDTime = 0;  // since the last line started
    Ref<SceneObject> m_MainPanel;
};
