#pragma once
// Shows HintMarks on the buttons of the main screen.
#include "client/base/ui/CBaseView.h"
#include "client/hud/HintMarks.h"

class Label;
class SpriteAnimation;

class MarkedButtons final : public CSingleView<MarkedButtons> {
public:
    // The gift of the lottery.
    void SetLotteryRemainInfo(const std::string& text);
    void SetLotteryBtnPic(bool light);
    void SetLotteryBtnAnimPlayTimes(uint8_t times) { m_byLotteryBtnAnimPlayTimes = times; }

private:
    void OnCreate() override;
    void OnFrame() override;

    struct Shown {
        Ref<SceneObject> mark;
        Ref<Label> count;
    };
    std::array<Shown, HintMarks::kMarks> m_marks;
    HintMarks::States m_states;
    Ref<SpriteAnimation> m_LotteryBtnAnim;
    uint8_t m_byLotteryBtnAnimPlayTimes = 0;
};
