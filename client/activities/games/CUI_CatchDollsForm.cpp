/*
 * Plays one grab of the claw machine as a chain of states that Step advances. A confirmed payment
 * sets IsCheckOne, which lets StartMove leave None; Left and Right fall back to None on release,
 * while Down runs on by itself through Catch, Up, Return and Over. The catch is worked out and
 * sent between Catch and Up, and the server's prize waits in m_prize until the doll is let go.
 * m_iPicIndex passes from state to state, so each one has to leave it as the next expects it.
 */
#include "client/activities/games/CUI_CatchDollsForm.h"

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "engine/input/EventTrigger.h"

using gString::STR;

namespace {

// The claw itself only moves sideways. Its pictures hang
// down from its place, and the longer ones reach deeper.
constexpr const char *C_Prefix_NormalCatch = "CatcherDroping", *C_Prefix_MoveCatch = "CatcherMoving",
                     *C_Prefix_Catching = "Catching";
// Pictures are numbered from 1 up to these counts, so an index of 0 means that a series hasn't
// begun or has run out.
constexpr int C_NormalCatchPicNum = 4, C_MoveCatchPicNum = 5, C_CatchingPicNum = 6;
constexpr int kPictureTime = 200;                                                 // milliseconds
constexpr float ClipBorderLeft = -207, ClipBorderRight = 242, kRailHeight = 204;  // the chute is on the left
constexpr float C_MoveStepX = 3, C_CatchSize = 1.2f;
constexpr float kGripInset = 20, kGripHeight = 57;  // what holds, at the lower end of the picture

constexpr int kInPoints = 1400812, kInTokens = 1400808, kPayFirst = 1400813, kCaught = 1200018,
              kConsolation = 1200001;

}  // namespace

CUI_CatchDollsForm::CUI_CatchDollsForm() : PaidGameForm(gGameSysConst::Sport_CatchDoll, true) {}

void CUI_CatchDollsForm::LinkGame() {
    using enum E_MoveDirection;
    OnClick("BTN/Btn_Close", &CUI_CatchDollsForm::DoDisappear);
    OnClick("BTN/Btn_Play", &CUI_CatchDollsForm::DoPlay);
    OnClick("BTN/Btn_Down", &CUI_CatchDollsForm::StartMove, Down);
    for (const auto& [name, move] : {std::pair{"BTN/Btn_Left", Left}, {"BTN/Btn_Right", Right}})
        if (const auto trigger = Child<EventTrigger>(name)) {
            trigger->onPress.Set(Callback::To(this, &CUI_CatchDollsForm::StartMove, move));
            trigger->onRelease.Set(Callback::To(this, &CUI_CatchDollsForm::DoCancelMove));
        }
    m_claw = Child<Sprite>("Catch");
    if (m_claw) m_claw->Object().SetScale({C_CatchSize, C_CatchSize, 1});
}

void CUI_CatchDollsForm::OnAppearDo() {
    SetCatchPic(C_Prefix_NormalCatch, 1);
    MoveSideways(0);
    if (const auto floor = Child("Dolls")) m_DollManager = floor->GetOrAdd<CDollManager>();
}

void CUI_CatchDollsForm::Reset() {
    Destroy(m_DollManager);
    m_state = E_MoveDirection::None;
    m_clawX = ClipBorderLeft;
    IsCheckOne = m_closesAtRest = false;
    m_hold.reset();
    m_prize.reset();
}

void CUI_CatchDollsForm::DoDisappear() {
    // Closes only from rest. In mid-grab the call does nothing, but m_closesAtRest makes Step
    // close the form once the state is None again.
    if (m_state == E_MoveDirection::None) Disappear();
}

void CUI_CatchDollsForm::CloseByServer() {
    m_closesAtRest = true;
    DoDisappear();
}

// --- Paying, and the prize

void CUI_CatchDollsForm::DoPlay() {
    // The flag stays set until the last picture of Over is done, so a tap during a grab can't
    // start a second payment.
    if (!IsCheckOne) HandleConsume();
}

std::string CUI_CatchDollsForm::PriceInPoints(int64_t price) const { return STR(kInPoints, price); }

std::string CUI_CatchDollsForm::PriceInTokens() const { return STR(kInTokens); }

int CUI_CatchDollsForm::NoRoomToChoose() const { return LacksRoom(1) ? kNoRoom : 0; }

int CUI_CatchDollsForm::NoRoomToPay(PayWay) const { return LacksRoom(CellsPerPrize()) ? kNoRoom : 0; }

void CUI_CatchDollsForm::RevRefusal() {
    IsCheckOne = false;
    Tell(Texts::kTooFewPoints);
}

// It waits for the doll to be let go, unless there is none.
void CUI_CatchDollsForm::RevChangeItem(PacketReader& in) {
    // A prize still waiting is shown first, because the next line overwrites it.
    ShowPendingPrize();
    m_prize = {in.Read<int32_t>(), in.Read<uint8_t>(), in.Read<bool>()};
    // Below Up the claw holds nothing. A consolation with a doll still in the claw waits for Rise
    // to drop it; a caught doll waits for the end of Over.
    if (m_state < E_MoveDirection::Up || (!m_prize->caught && !m_hold)) ShowPendingPrize();
}

void CUI_CatchDollsForm::ShowPendingPrize() {
    // Taken out before the checks, so it is shown once at most, and one without an item or a
    // quantity is dropped silently.
    const auto prize = std::exchange(m_prize, std::nullopt);
    if (!prize || prize->item <= 0 || prize->quantity == 0) return;
    ShowPrize(STR(prize->caught ? kCaught : kConsolation) + std::to_string(prize->quantity) + STR(kPieces) +
              QuotedName(prize->item));
}

// --- The claw

void CUI_CatchDollsForm::StartMove(E_MoveDirection move) {
    if (!IsCheckOne) return Tell(kPayFirst);
    if (m_state != E_MoveDirection::None) return;
    m_state = move;
    m_iPicIndex = 0;
    m_nextPicture.Set(0);
}

void CUI_CatchDollsForm::DoCancelMove() {
    // Only the sideways moves end on release; a claw on its way down can't be called back.
    if (m_state == E_MoveDirection::Left || m_state == E_MoveDirection::Right)
        m_state = E_MoveDirection::None;
}

// Sideways states move the claw on every step, the others change pictures at the pace of
// kPictureTime.
void CUI_CatchDollsForm::Step() {
    using enum E_MoveDirection;
    switch (m_state) {
        case None:
            if (m_closesAtRest) Disappear();
            return;
        case Left:
            return MoveSideways(-C_MoveStepX);
        case Right:
            return MoveSideways(C_MoveStepX);
        case Return:
            return m_clawX > ClipBorderLeft ? MoveSideways(-C_MoveStepX) : ReachChute();
        default:
            if (m_nextPicture.Every(kPictureTime)) NextPicture();
    }
}

void CUI_CatchDollsForm::MoveSideways(float by) {
    // The held doll gets the distance really covered, not the one asked for. From 242 the claw
    // comes to -205 after 149 steps of 3; the last step is cut at -207, and the doll moves by 2 as
    // well.
    const float before = std::exchange(m_clawX, std::clamp(m_clawX + by, ClipBorderLeft, ClipBorderRight));
    if (m_claw) m_claw->Object().SetPosition({m_clawX, kRailHeight, 0});
    if (HoldsFirmly() && m_DollManager) m_DollManager->DoUpMoveDoll(m_hold->doll, {m_clawX - before, 0});
}

// Down shows pictures 1 to 5, Catch 1 to 6. Catch leaves the index at 6, from which Rise counts
// down through 5 to 1, and Over goes from 3 to 1.
void CUI_CatchDollsForm::NextPicture() {
    using enum E_MoveDirection;
    if (m_state == Down) {
        if (++m_iPicIndex <= C_MoveCatchPicNum) return SetCatchPic(C_Prefix_MoveCatch, m_iPicIndex);
        m_iPicIndex = 0;
        m_state = Catch;
    } else if (m_state == Catch) {
        if (m_iPicIndex < C_CatchingPicNum) return SetCatchPic(C_Prefix_Catching, ++m_iPicIndex);
        m_state = Up;
        SendCatchResult();
    } else if (m_state == Up) {
        Rise();
    } else {
        if (--m_iPicIndex > 0) return SetCatchPic(C_Prefix_NormalCatch, m_iPicIndex);
        m_state = None;
        IsCheckOne = false;
        ShowPendingPrize();
    }
}

void CUI_CatchDollsForm::SetCatchPic(const char* series, int number) {
    g_Func::SetspriteName(m_claw, series + std::to_string(number));
}

Vec2 CUI_CatchDollsForm::ClawSize() const {
    return m_claw && m_claw->PictureData() ? m_claw->NaturalSize() * C_CatchSize : Vec2();
}

void CUI_CatchDollsForm::SendCatchResult() {
    const Vec2 size = ClawSize();
    // The gripping area hangs from the rail: a picture of 120 by 240 after scaling reaches 40 to
    // each side and from -36 up to 21.
    const float reach = size.x / 2 - kGripInset, bottom = kRailHeight - size.y;
    if (m_DollManager)
        m_hold =
            m_DollManager->DoCatchCheck({m_clawX - reach, bottom, m_clawX + reach, bottom + kGripHeight});
    // Sent even when nothing was gripped, with 0 for the look.
    Manager<CConnect>()->SedMessage(71, Kind(),
                                    PacketWriter().Write<uint8_t>(m_way, m_hold ? m_hold->look : 0));
}

// Runs the moving pictures backwards and lifts the doll by as much as each shorter picture draws
// in. The change from the last Catch picture to number 5 doesn't lift it.
void CUI_CatchDollsForm::Rise() {
    const auto dolls = m_hold ? m_DollManager : nullptr;
    if (--m_iPicIndex > 0) {
        // Has to be measured before the picture changes, since ClawSize reads the current one.
        const float before = ClawSize().y;
        SetCatchPic(C_Prefix_MoveCatch, m_iPicIndex);
        if (dolls && m_iPicIndex < C_MoveCatchPicNum)
            dolls->DoUpMoveDoll(m_hold->doll, {0, before - ClawSize().y});
        return;
    }
    m_state = E_MoveDirection::Return;
    // A hold with look 0 goes up with the claw but slips at the top, and a consolation that was
    // waiting for this is shown now.
    if (!dolls || HoldsFirmly()) return;
    dolls->DropBack(m_hold->doll);
    if (m_prize && !m_prize->caught) ShowPendingPrize();
}

void CUI_CatchDollsForm::ReachChute() {
    m_state = E_MoveDirection::Over;
    m_iPicIndex = C_NormalCatchPicNum;
    m_nextPicture.Set(0);
    // A doll that slipped is already back among the others, so the chute is called only for a firm
    // hold or, with no doll, for an empty claw.
    if (m_DollManager && (!m_hold || HoldsFirmly()))
        m_DollManager->DropIntoChute(m_hold ? std::optional(m_hold->doll) : std::nullopt,
                                     Child("Panel_MaskDoll"));
    m_hold.reset();
}
