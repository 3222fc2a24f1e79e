/*
 * Plays a slot machine from the pull of the rod to the stop of the last reel. CheckSlotm takes a
 * pull, by hand or from a running series, and leads it to the payment dialogue or to a request to
 * the server. StartWheels sets the reels going, and Step moves them frame by frame until they have
 * stopped from left to right. The rod has its own countdown, so it swings back whatever the reels
 * do.
 */
#include "client/activities/games/CUI_SlotmachForm.h"

#include <fmt/format.h>

#include <span>

#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"

using namespace gGameSysConst;

namespace {

constexpr int C_RingPicNum = 16;
// Milliseconds
constexpr int kPictureTime = 50, C_RingStopTimes = 3000, kBetweenStops = 500, kRodStepTime = 100,
              ContinuousRingTimeInterval = 300;
constexpr std::array kRodPictures{2, 3, 2, 1};
constexpr int kFruitMachine = 78902, kGemMachine = 78908, kStarMachine = 78907;

}  // namespace

CUI_SlotmachForm1::CUI_SlotmachForm1()
    : SlotMachineForm({"Form_Slotmach", Sport_Slotmach, kFruitMachine, E_PopInfoShowkind::Slotmach1}) {}
CUI_SlotmachForm2::CUI_SlotmachForm2()
    : SlotMachineForm({"Form_Slotmach2", Sport_Slotmach2, kGemMachine, E_PopInfoShowkind::Slotmach2}) {}
CUI_SlotmachForm3::CUI_SlotmachForm3()
    : SlotMachineForm({"Form_Slotmach3", Sport_Slotmach3, kStarMachine, E_PopInfoShowkind::Slotmach3}) {}

SlotMachineForm::SlotMachineForm(const Machine& machine)
    : WheelGameForm(machine.kind, machine.nameText, C_RingPicNum), m_machine(machine) {}

void SlotMachineForm::LinkGame() {
    OnClick("Btn_Close_s", &SlotMachineForm::Disappear);
    m_Rod = Child<Sprite>("Rod");
    if (const auto trigger = Child<EventTrigger>("Rod")) {
        trigger->onClick.Set(Callback::To(this, &SlotMachineForm::CheckSlotm));
        trigger->onDragEnd.Set(Callback::Do(this, [this] {
            // A drag that ends because the input was lost is no pull.
            if (!Input::LostNow()) CheckSlotm();
        }));
    }
    for (size_t i = 0; i < kWheels; ++i)
        m_reels[i].sprite = Child<Sprite>(fmt::format("Slotmach/Pet{}/01", i + 1));
    LinkPrizes("Background3/{:02}", nullptr, m_machine.infoKind);
    LinkCountButtons("Btn_InCar");
}

void SlotMachineForm::Reset() {
    WheelGameForm::Reset();
    m_goesOn = false;
    m_rodStepsLeft = std::min<size_t>(m_rodStepsLeft, 1);  // straight back to its place
}

void SlotMachineForm::CheckSlotm() {
    if (IsBusy()) return;
    // Cleared before the checks that can return, so that a full bag ends the automatic play
    // instead of being reported again on every frame.
    m_goesOn = false;
    // The whole rest of the series has to fit: 10 plays at 2 cells per prize need 20 empty cells.
    if (LacksRoom((InSeries() ? PlaysLeft() : Plays()) * CellsPerPrize())) return Tell(kBagIsFull);
    Form<CUI_PopInfo>()->PopInfoClose();
    if (!IsPaid()) return HandleConsume();
    constexpr uint8_t kNoLuckyStar = 0;
    RequestPlay(PacketWriter().Write<uint8_t>(m_way, kNoLuckyStar));
    BeginPlay();
    m_rodStepsLeft = kRodPictures.size();
    m_nextRodStep.Set(0);
}

// The payment stands: the next pull asks the server again.
void SlotMachineForm::RevRefusal() {
    m_request.End();
    Tell(Texts::kTooFewPoints);
}

void SlotMachineForm::StartWheels() {
    QZ::PlaySEB("wav9916");
    QZ::PlaySEB("wav9915");
    m_stopped = 0;
    m_nextPicture.Set(0);
    m_nextStop.Set(C_RingStopTimes);
}

void SlotMachineForm::Step() {
    StepRod();
    if (IsRunning())
        StepReels();
    else if (m_goesOn && m_nextPlay.IsOver())
        CheckSlotm();
}

void SlotMachineForm::StepRod() {
    if (m_rodStepsLeft == 0 || !m_nextRodStep.Every(kRodStepTime)) return;
    // The count goes down while the list is read forwards: 4 left gives entry 0, picture 2, and 1
    // left gives entry 3, picture 1.
    const int picture = kRodPictures[kRodPictures.size() - m_rodStepsLeft--];
    g_Func::SetspriteNameAndNoSnap(m_Rod, fmt::format("SlotmachBtnBG{:02}", picture));
}

void SlotMachineForm::StepReels() {
    if (m_nextPicture.Every(kPictureTime))
        for (Reel& reel : std::span(m_reels).subspan(m_stopped)) {
            // Pictures count from 1: 15 gives 16, 16 gives 1, and so does the initial 0.
            reel.picture = reel.picture % C_RingPicNum + 1;
            g_Func::SetspriteName(reel.sprite, fmt::format("SlotmachRing{:02}", reel.picture));
        }
    // When its time is over, a reel still turns on until its picture fits, so it may stop later
    // than the timer says. m_stopped must be below kWheels here, since it indexes m_reels.
    if (!m_nextStop.IsOver() || !StopsOn(m_stopped, m_reels[m_stopped].picture)) return;
    m_nextStop.Set(kBetweenStops);
    if (++m_stopped < kWheels) return;
    m_goesOn = EndTurning();
    m_nextPlay.Set(ContinuousRingTimeInterval);
}
