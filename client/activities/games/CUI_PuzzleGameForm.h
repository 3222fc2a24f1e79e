#pragma once
// The three rolls: strips of heads, faces and bodies slide by and stop one after the other.
#include "client/activities/games/FrameTimer.h"
#include "client/activities/games/WheelGameForm.h"

class CUI_PuzzleGameForm final : public WheelGameForm {
public:
    CUI_PuzzleGameForm();
    void RevRefusal();
    void RevUnavailable();
    void RevChangeItem(PacketReader& in) { ReadResult(in); }
    void RevMissChangeItem(PacketReader& in) { ReadResult(in, 1); }

private:
    static constexpr size_t kColumns = 3;
    struct Roll {
        std::array<Ref<Sprite>, kColumns> sprites;    // from left to right
        std::array<int, kColumns> pictures{8, 1, 2};  // on them
        int offset = 0;                               // to the right of their places of rest
    };

    std::string MyObjName() const override { return "Form_PuzzleGame"; }
    void LinkGame() override;
    void OnAppearDo() override;
    void Reset() override;
    void Step() override;
    void DoStart();
    void StartWheels() override;
    void ShowRoll(size_t roll);
    void Draw(size_t roll);
    void ShowRewardForm(bool shown);

    std::array<Roll, kWheels> m_rolls;
    std::array<float, kColumns> m_restX{};
    int m_width = 160;                    // of a picture
    size_t m_started = 0, m_stopped = 0;  // how many rolls, from the top
    bool m_hasTurned = false;
    FrameTimer m_nextStart, m_firstStop;
};
