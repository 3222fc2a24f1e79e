#pragma once
// The three slot machines: a pull of the rod sets three reels of 16 pictures going. They differ only in their
// templates, prices and prizes.
#include "client/activities/games/FrameTimer.h"
#include "client/activities/games/WheelGameForm.h"

class SlotMachineForm : public WheelGameForm {
public:
    void RevResult(PacketReader& in) { ReadResult(in); }
    void RevRefusal();

protected:
    struct Machine {
        const char* form;
        uint8_t kind;
        int nameText;
        E_PopInfoShowkind infoKind;
    };
    explicit SlotMachineForm(const Machine& machine);

private:
    struct Reel {
        Ref<Sprite> sprite;
        int picture = 0;
    };

    std::string MyObjName() const override { return m_machine.form; }
    void LinkGame() override;
    void Reset() override;
    void Step() override;
    bool AwaitsPlayer() const override { return !m_goesOn && WheelGameForm::AwaitsPlayer(); }
    void CheckSlotm();  // a pull of the rod
    void StartWheels() override;
    void StepRod();
    void StepReels();

    const Machine m_machine;
    std::array<Reel, kWheels> m_reels;
    size_t m_stopped = 0;  // how many reels, from the left
    Ref<Sprite> m_Rod;
    size_t m_rodStepsLeft = 0;
    bool m_goesOn = false;  // the next play of a series is about to start
    FrameTimer m_nextPicture, m_nextStop, m_nextRodStep, m_nextPlay;
};

class CUI_SlotmachForm1 final : public SlotMachineForm {
public:
    CUI_SlotmachForm1();
};

class CUI_SlotmachForm2 final : public SlotMachineForm {
public:
    CUI_SlotmachForm2();
};

class CUI_SlotmachForm3 final : public SlotMachineForm {
public:
    CUI_SlotmachForm3();
};
