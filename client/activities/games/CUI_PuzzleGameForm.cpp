/*
 * Turns three rolls of pictures past a window and stops them from top to bottom on the result.
 * DoStart checks, pays or sends the request; StartWheels then sets the timers, and Step moves
 * every started roll until the last has stopped. m_started and m_stopped bound the rolls in
 * motion, so rolls below m_stopped stand still and those from m_started on haven't begun.
 */
#include "client/activities/games/CUI_PuzzleGameForm.h"

#include <fmt/format.h>

#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"

namespace {

constexpr int C_PicNum = 8, C_PicMoveX = 20;
constexpr int kBetweenStarts = 300, kLeastTurning = 5000;  // milliseconds
// The spellings differ on purpose of lookup: kPanels goes into child names such as Panel_bottom,
// C_Pics into picture names such as buttom_8.
constexpr std::array kPanels{"top", "mid", "bottom"}, C_Pics{"top_", "mid_", "buttom_"};
constexpr int kGameName = 78904, kUnavailable = 1200085;

}  // namespace

CUI_PuzzleGameForm::CUI_PuzzleGameForm()
    : WheelGameForm(gGameSysConst::Sport_PrizeRollThird, kGameName, C_PicNum) {}

void CUI_PuzzleGameForm::LinkGame() {
    OnClick("Btn_CloseForm", &CUI_PuzzleGameForm::Disappear);
    OnClick("Btn_play", &CUI_PuzzleGameForm::DoStart);
    OnClick("Btn_reward", &CUI_PuzzleGameForm::ShowRewardForm, true);
    OnClick("Form_GameReward/Btn_CloseForm", &CUI_PuzzleGameForm::ShowRewardForm, false);
    LinkCountButtons("Btn_02");
    LinkPrizes("Form_GameReward/RewardParent/Item_case{}/Item_box",
               "Form_GameReward/RewardParent/Item_case{}/Label_ItemName", E_PopInfoShowkind::PrizeRollThird);
    for (size_t roll = 0; roll < kWheels; ++roll)
        for (size_t column = 0; column < kColumns; ++column) {
            const auto sprite =
                Child<Sprite>(fmt::format("Panel/Panel_{}/Sprite_{}", kPanels[roll], column + 1));
            m_rolls[roll].sprites[column] = sprite;
            // Only the top roll is measured; its places of rest serve all three.
            if (!sprite || roll > 0) continue;
            m_restX[column] = sprite->Object().Position().x;
            // A width of at least one step lets ShowRoll keep up by taking off a single width at a
            // time.
            m_width = std::max(sprite->Width(), C_PicMoveX);
        }
}

void CUI_PuzzleGameForm::OnAppearDo() {
    WheelGameForm::OnAppearDo();
    ShowRewardForm(false);
    for (size_t roll = 0; roll < kWheels; ++roll) Draw(roll);
}

// The next opening shows the three figures of the last result, each in one piece.
void CUI_PuzzleGameForm::Reset() {
    WheelGameForm::Reset();
    // Until a roll has turned, the opening pictures stay as they are.
    if (!std::exchange(m_hasTurned, false)) return;
    for (Roll& roll : m_rolls) {
        roll.offset = 0;
        for (size_t column = 0; column < kColumns; ++column)
            roll.pictures[column] = std::max<int>(m_targets[column], 1);
    }
}

void CUI_PuzzleGameForm::ShowRewardForm(bool shown) {
    g_Func::SetGOActive(Child("Form_GameReward"), shown);
    if (!shown) Form<CUI_PopInfo>()->PopInfoClose();
}

void CUI_PuzzleGameForm::DoStart() {
    if (IsBusy()) return;
    // Room is asked for the whole count before a series begins, and not again during it.
    if (!InSeries() && LacksRoom(Plays() * CellsPerPrize())) return Tell(kBagIsFull);
    Form<CUI_PopInfo>()->PopInfoClose();
    // Without a payment the tap goes to paying, and no play is requested here.
    if (!IsPaid()) return HandleConsume();
    RequestPlay(PacketWriter().Write<uint8_t>(m_way));
    BeginPlay();
}

// A series waits for the player; a single play has to be confirmed anew.
void CUI_PuzzleGameForm::RevRefusal() {
    m_request.End();
    if (!InSeries()) EndSeries();
    Tell(Texts::kTooFewPoints);
}

void CUI_PuzzleGameForm::RevUnavailable() {
    m_request.End();
    Tell(kUnavailable);
}

void CUI_PuzzleGameForm::StartWheels() {
    m_started = 1;
    m_stopped = 0;
    m_hasTurned = true;
    m_nextStart.Set(kBetweenStarts);
    m_firstStop.Set(kLeastTurning);
}

void CUI_PuzzleGameForm::Step() {
    if (!IsRunning()) return;
    QZ::PlaySEB("wav9912");
    // The first roll starts at once, the others follow one by one at this interval.
    if (m_started < kWheels && m_nextStart.Every(kBetweenStarts)) ++m_started;
    for (size_t roll = m_stopped; roll < m_started; ++roll) ShowRoll(roll);
    if (m_stopped == kWheels && EndTurning()) DoStart();
}

// With a width of 160 a roll is drawn at offsets up to 80. The next step moves each picture one
// column on, so the offset falls to -80 and is drawn at -60; a picture thus lasts 8 steps.
void CUI_PuzzleGameForm::ShowRoll(size_t index) {
    Roll& roll = m_rolls[index];
    if (roll.offset >= m_width / 2) {  // the right picture is out of sight, and the next one comes in
        const int left = roll.pictures[0];
        // Numbers run down and wrap: 8, 1, 2 becomes 7, 8, 1.
        roll.pictures = {left > 1 ? left - 1 : C_PicNum, left, roll.pictures[1]};
        roll.offset -= m_width;
    }
    roll.offset += C_PicMoveX;
    // Only the topmost roll still turning may stop, and not before kLeastTurning is over. The
    // middle picture is the one that counts.
    if (index == m_stopped && m_firstStop.IsOver() && StopsOn(index, roll.pictures[1])) {
        roll.offset = 0;
        ++m_stopped;
    }
    Draw(index);
}

void CUI_PuzzleGameForm::Draw(size_t index) {
    const Roll& roll = m_rolls[index];
    for (size_t column = 0; column < kColumns; ++column) {
        const auto sprite = roll.sprites[column];
        if (!sprite) continue;
        sprite->SetPicture(C_Pics[index] + std::to_string(roll.pictures[column]));
        const Vec3 place = sprite->Object().Position();
        sprite->Object().SetPosition({m_restX[column] + static_cast<float>(roll.offset), place.y, place.z});
    }
}
