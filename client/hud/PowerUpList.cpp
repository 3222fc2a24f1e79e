/*
 * Lists the boosts that run for the player, filled by answers that come in one by one. A tap on
 * the button sets m_isAsked and asks about each kind that runs; the answers reach the static Tell,
 * which adds or renews a line while m_isAsked holds and otherwise shows a short message. The panel
 * appears with the first line, not with the tap. Closing, be it by timer, button, fight or another
 * form, drops the lines and ends the asking.
 */
#include "client/hud/PowerUpList.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Training.h"
#include "client/hud/CMainForm.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"

static const TypeName<PowerUpList> kName;

namespace {

constexpr double kOpenFor = 15;  // seconds
constexpr int kHeightOfOne = 100, kIcon = 36;
constexpr int kMostShown = 4;  // one scrolls to further lines
constexpr int kAskEnableExp = 1200714, kTrainingHall = 13050;

// Turns a fixed message into a plain function that fits the ask pointer: Request<23, 119, 2> sends
// message 23, 119 with the single byte 2, and Request<5, 14> sends no fields.
template <uint8_t Type, uint8_t Kind, uint8_t... Bytes>
void Request() {
    PacketWriter fields;
    (fields.Write<uint8_t>(Bytes), ...);
    Manager<CConnect>()->SedMessage(Type, Kind, fields);
}

// What can be in force, and how to ask for the time that is left.
constexpr struct {
    // The lambdas below capture nothing, which is what lets them convert to these plain pointers
    // in a constexpr table.
    bool (*runs)(const Cplayer&);
    void (*ask)();
} kKinds[] = {
    {[](auto& player) { return player.AttrAddPlusKind > 0; }, Request<23, 119, 2>},
    {[](auto& player) { return player.isExpDBUse == 1; }, Request<5, 14>},
    {[](auto& player) { return player.isUseLuckyGrass; }, Request<5, 15>},
    {[](auto& player) { return player.isSIUse == 1; }, Request<5, 16>},
    {[](auto& player) { return player.isReserveExp; }, Request<74, 3, 1>},
    {[](auto& player) { return player.isMercenary; }, Request<15, 16>},
    {[](auto& player) { return player.IsChangeStus != 0; },
     [] { Manager<CChangeBodyManager>()->UnChangeBody(); }},
    {[](auto& player) { return player.TrainingKind != 0; }, CHumManage::C_GSSendCheckTrainTime},
    {[](auto& player) { return player.IsUseWoodManExpDouble(); },
     CHumManage::C_GSSendCheckWoodManExpDoubleTime},
};

// Stands in for types without a condition, so that Show can call pauses without a null check.
bool NeverPauses(const Cplayer&) { return false; }

// The item whose picture stands for it, and when it pauses.
constexpr struct {
    E_PowerType type;
    int picture;
    bool (*pauses)(const Cplayer&) = NeverPauses;
} kPictures[] = {
    {E_PowerType::ExpUp, 1996, [](auto& player) { return player.IsUseStopExp; }},
    {E_PowerType::LuckyGrass, 1979},
    {E_PowerType::Spring, 2016},
    {E_PowerType::ReserveExp, 1768},
    {E_PowerType::BodyOff, 3170},
    {E_PowerType::PuSa, 1973},
    {E_PowerType::Train, 5029, [](auto& player) { return !CHumManage::IsInTrainScene(player.SceneNum()); }},
    {E_PowerType::WoodManExp, 5031, [](auto& player) { return !player.m_bUseHangingNet; }},
};

}  // namespace

void PowerUpList::OnCreate() {
    CSingleView::OnCreate();
    m_button = Child("Btn_PowerUpList");
    m_panel = Child("UI_PowerUpList");
    m_background = Child<Widget>("UI_PowerUpList/Background");
    m_grid = Child<Grid>("Grid_PowerUpList");
    m_rows = Rows(Child("OnePowerUpInfo"));
    OnClick("Btn_PowerUpList", &PowerUpList::ShowPowerUpList);
    OnClick("Btn_ClosePowerUp", &PowerUpList::ClosePoweUpList);
    g_Func::SetGOActive(m_panel, false);
    UIHandle::FormCameInFront().Add(Callback::To(this, &PowerUpList::MakeWay));
}

void PowerUpList::OnFrame() {
    const bool fights = QZ::FightShows();
    g_Func::SetGOActive(m_button, !fights && HasAny());
    // Changed reports the start and the end of a fight alike, so either one closes the list.
    if (m_fights.Changed(fights)) ClosePoweUpList();  // even if its answer is still on the way
}

bool PowerUpList::HasAny() {
    const auto player = QZ::InGamePlayer();
    // Uses the same table as ShowPowerUpList, so the button is there only when there is something
    // to ask for.
    return player && std::ranges::any_of(kKinds, [&](auto& kind) { return kind.runs(*player); });
}

bool PowerUpList::IsAsked() { return Instance() && Instance()->m_isAsked; }

void PowerUpList::Tell(E_PowerType ePowerType, const std::string& showMsg) {
    // IsAsked is true only with an instance, which makes the next line's use of it valid.
    if (IsAsked())
        Instance()->AddLine(ePowerType, showMsg);
    else
        ::Tell(showMsg);
}

void PowerUpList::ShowPowerUpList() {
    const auto player = QZ::InGamePlayer();
    if (!player || !m_panel) return;
    if (const auto screen = CMainForm::Instance()) screen->CloseSocialPanel();  // which needs the same place
    // Has to come before the requests: a text that reaches Tell while this is false becomes a
    // short message instead of a line.
    m_isAsked = true;
    StayOpen();
    for (const auto& kind : kKinds)
        if (kind.runs(*player)) kind.ask();
}

// The list closes in time even if no answer has come: what the server says by itself later is none.
void PowerUpList::StayOpen() {
    // Drops the timer that is running, or an older one would close the list before the full 15
    // seconds are over.
    CancelDelayed(&PowerUpList::ClosePoweUpList);
    Delay(kOpenFor, &PowerUpList::ClosePoweUpList);
}

void PowerUpList::AddLine(E_PowerType ePowerType, const std::string& showMsg) {
    // Keeps one line for each type: a repeated answer replaces the text and leaves the line in its
    // place.
    const auto known = std::ranges::find(m_lines, ePowerType, &Line::type);
    if (known != m_lines.end())
        known->text = showMsg;
    else
        m_lines.push_back({ePowerType, showMsg});
    // Only the line that opens the panel starts the time anew; further lines don't prolong it.
    if (!m_panel->IsSelfActive()) {
        StayOpen();
        UIHandle::AddOneAppearForm(m_panel);  // before it shows, or it would make way for itself
        m_panel->SetActive(true);
    }

    const int count = static_cast<int>(m_lines.size());
    m_rows.Fill(count, [&](Ref<SceneObject> row, int i) { Show(*row, m_lines[i]); });
    const int shown = std::min(count, kMostShown);
    if (m_grid) m_grid->Layout();  // a new line would take the taps of the first one
    // With cells 80 high, one line gives 100 and three give 2 * 80 + 100 = 260; from four lines on
    // it stays at 340 and the rest is scrolled to.
    if (m_background && m_grid)
        m_background->SetHeight((shown - 1) * static_cast<int>(m_grid->CellSize().y) + kHeightOfOne);
}

void PowerUpList::Show(SceneObject& row, const Line& line) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(&row, "Label_PowerUpInfo"), line.text);

    const auto picture = std::ranges::find(kPictures, line.type, [](auto& one) { return one.type; });
    // A type that kPictures lacks is still listed, but without a picture and never as paused.
    const bool hasPicture = picture != std::end(kPictures);
    const auto icon = g_Func::GetChildComponent<Sprite>(&row, "Icon_PowerUP");
    g_Func::SetGOActive(icon, hasPicture);
    if (hasPicture) ShowItemPicture(icon, picture->picture, kIcon);
    // Rests on the order of E_PowerType: whatever stands up to SpdUp counts as an attribute, so a
    // new type placed before it gets this icon too.
    g_Func::SetGOActive(row.Child("Icon_Attribute"), line.type <= E_PowerType::SpdUp);
    g_Func::SetGOActive(row.Child("Icon_StopExp"), hasPicture && picture->pauses(*player));

    const bool isBody = line.type == E_PowerType::BodyOff;
    // Sets the button either way, and binds the answer only where it is offered.
    const auto offer = [&](const char* name, bool offered, void (PowerUpList::*answer)()) {
        const auto button = g_Func::GetChildComponent<Button>(&row, name);
        g_Func::SetGOActive(button, offered);
        if (button && offered) button->onClick.Set(Callback::To(this, answer));
    };
    // With IsChangeStus 1 only Btn_Pause shows, with 2 only Btn_BodyOff, with other values both;
    // either leads to ChangeBody.
    offer("Btn_Pause", isBody && player->IsChangeStus != 2, &PowerUpList::ChangeBody);
    offer("Btn_BodyOff", isBody && player->IsChangeStus != 1, &PowerUpList::ChangeBody);
    offer("Btn_Enable", line.type == E_PowerType::ExpUp && player->IsUseStopExp, &PowerUpList::EnableExpDB);
    offer("Btn_GoToTrain",
          line.type == E_PowerType::Train && player->SceneNum() != kTrainingHall && player->TrainingKind != 0,
          &PowerUpList::GoToTrain);
}

void PowerUpList::MakeWay() {
    // A list that is asked for but has no line yet is left alone, so its answers can still open
    // it.
    if (m_panel && m_panel->IsSelfActive()) ClosePoweUpList();
}

void PowerUpList::ClosePoweUpList() {
    // Otherwise the old timer could close a list that is opened again soon after.
    CancelDelayed(&PowerUpList::ClosePoweUpList);
    m_lines.clear();
    g_Func::SetGOActive(m_panel, false);
    // Undoes AddOneAppearForm from AddLine; it also runs when the panel has never appeared.
    UIHandle::DelOneDisappearForm(m_panel);
    m_isAsked = false;
}

void PowerUpList::EnableExpDB() {
    ClosePoweUpList();
    // Looks the player up at each call instead of keeping the pointer, and is false when there is
    // none.
    const Subject isPaused = [] { return QZ::InGamePlayer() && QZ::InGamePlayer()->IsUseStopExp; };
    Ask(gString::STR(kAskEnableExp), isPaused, Callback::Do(this, Request<23, 110, 0>));
}

void PowerUpList::ChangeBody() {
    ClosePoweUpList();
    Manager<CChangeBodyManager>()->Acquire_Yes();
}

void PowerUpList::GoToTrain() {
    ClosePoweUpList();
    Training::AskGoToTrainScene();
}
