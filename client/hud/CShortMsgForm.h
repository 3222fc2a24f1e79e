#pragma once
// Tells the player something short, and asks smaller questions: a dialogue box of its own above the other
// one, which stays through a change of scene.
#include "client/hud/TSe_TalkMsgFormPlus.h"

class CShortMsgForm final : public TSe_TalkMsgFormPlus {
public:
    using TSe_TalkMsgFormPlus::showMsg;
    // Rises over the picture; the time says nothing.
    void showMsg(const std::string& strMsg, float fAppearTime = 0);

private:
    const Geometry& Default() const override;
    void LinkAllObjs() override;
    void OnAppearDo() override;
    void OnClickMsgForm();
    void DoUpdateFormSize();
};
