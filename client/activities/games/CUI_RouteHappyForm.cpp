/*
 * Runs a board of prize cells round which a lamp runs to the cell the server names. Paying,
 * changing the board and doubling the stake all come before a run; DoStart then requests it,
 * RevChangeItem sends the lamp off, and Step calls EndRun when the lamp has stopped. PrizeInfos
 * turns cells into items, so the board has to stay in place until the result has been looked up.
 * Cells count from 1, with 0 for none, while the arrays behind them count from 0.
 */
#include "client/activities/games/CUI_RouteHappyForm.h"

#include <fmt/format.h>

#include "client/activities/sky/COneFireWorks.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CMaskFrame.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "engine/core/Random.h"
#include "engine/draw/Panel.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"

using namespace g_Func;
using gString::STR;

namespace {

enum Request : uint8_t { kNewBoard = 1, kDouble, kPayPoints, kPayTickets };

constexpr std::array kInPoints{1400810, 1400821, 1400823}, kInTokens{1400808, 1400820, 1400822};
constexpr int kBoardIsLocked = 1400824, kDoublePoints = 1400213, kDoubleTickets = 1400910,
              kDoubleIt = 1400115, kNotDoubled = 1400215, kYouWon = 30098;

// Ranks come in bands of 30. The list has room for one prize
// of the first, two of the second and three of the third.
constexpr int TGIntervalValue = 30;
// The first slot of each band in the list of good prizes; RevSerPrizeData counts on from a copy.
constexpr std::array<size_t, 3> kFirstSlotOfBand{0, 1, 3};

constexpr const char* C_BangerName = "FireWorks_Banger";
constexpr Vec3 kLaunchPlaces[] = {{-267, -120, 0}, {0, 0, 0}, {135, -88, 0}};

}  // namespace

CUI_RouteHappyForm::CUI_RouteHappyForm() : SeriesGameForm(gGameSysConst::Sport_TurnGame) {}

void CUI_RouteHappyForm::LinkGame() {
    OnClick("Btn_Close_s", &CUI_RouteHappyForm::Disappear);
    OnSpend("btn_Start", &CUI_RouteHappyForm::DoStart);
    OnSpend("btn_Change", &CUI_RouteHappyForm::DoTGFresh);
    OnSpend("btn_Double", &CUI_RouteHappyForm::DoTGDouble);
    DimUnless::On(Child("btn_Double"), [this] { return !m_bIsDoubleItem; });
    OnClick("btn_Lock", &CUI_RouteHappyForm::DoLock);
    OnClick("btn_Skip", &CUI_RouteHappyForm::DoSkip);
    DimUnless::On(Child("btn_Skip"), [this] { return m_lamp.IsRunning(); });
    LinkCountButtons("Btn_InCar");
    RedFramePic = Child("Background/BG/FramesParent/RedFrame");
    m_DoublePic = Child("Background/CG/title");
    m_dusk = Child("Dusk");
    for (size_t i = 0; i < ItemImages.size(); ++i)
        ItemImages[i] =
            LinkPrizeCell(fmt::format("Background/BG/item{}", i + 1), E_PopInfoShowkind::TGPrize, true);
    for (size_t i = 0; i < m_good.size(); ++i) {
        GoodPrize& good = m_good[i];
        const std::string row = fmt::format("Background2/{:02}/SaleThing/", i + 1);
        good.image = LinkPrizeCell(row + "IconPic", E_PopInfoShowkind::TGPrize2, true);
        good.name = Child<Label>(row + "Lab_Desc");
        good.frame = Child(fmt::format("Background/BG/FramesParent/PrizeFrame{}", i + 1));
        if (good.frame) good.frame->GetOrAdd<CMaskFrame>();
    }
}

void CUI_RouteHappyForm::OnAppearDo() {
    // Asked for at the opening, so that the template has time to arrive before the first win.
    QZ::CallDownload(C_BangerName, "Particle/", E_TemplateUseType::RouteHappy);
    ShowCount();
    ShowLock();
    ShowBoard();
}

// isLock isn't cleared here and so outlasts a closing; only ForgetAccount takes it back.
void CUI_RouteHappyForm::Reset() {
    EndSeries();
    m_terms.End();
    if (!Visible()) PrizeInfos = {};  // about to open. A result that comes after the closing still needs them
    for (GoodPrize& good : m_good) good.cell = 0;
    m_hasBoard = m_bIsDoubleItem = m_doubleConfirmed = false;
    m_lamp = RouteLamp(RandomInt(1, RouteLamp::kCells));
    m_won.reset();
    // The list is emptied before its objects are destroyed, so Step finds none of them in it.
    for (const auto& firework : std::exchange(m_PlayFireworksList, {}))
        if (firework) Destroy(&firework->Object());
}

void CUI_RouteHappyForm::ForgetAccount() {
    SeriesGameForm::ForgetAccount();
    PrizeInfos = {};
    isLock = false;
}

// --- The board

uint16_t CUI_RouteHappyForm::GetPrizeID(int cell) const {
    // Cells outside the board give 0, and so does the cell 0 of an unfilled good prize, which is
    // why callers needn't check.
    return cell >= 1 && cell <= RouteLamp::kCells ? PrizeInfos[static_cast<size_t>(cell - 1)].wItemID : 0;
}

void CUI_RouteHappyForm::RevSerPrizeData(PacketReader& in) {
    // A run still going is ended before its board is replaced. Whether the series goes on is kept
    // until the new board is in place.
    const bool goesOn = IsRunning() && EndRun();
    for (GoodPrize& good : m_good) good.cell = 0;
    auto nextSlot = kFirstSlotOfBand;
    for (int cell = 1; rPrizeInfo & prize : PrizeInfos) {
        // Each cell sends its rank, then item and quantity.
        const int rank = in.Read<uint8_t>();
        prize = {in.Read<uint16_t>(), in.Read<uint8_t>()};
        // Rank 30 gives band 0, 31 band 1 and 61 band 2; from 91 on a prize isn't listed. Rank 0
        // needs its own test, because -1 / 30 is 0 as well.
        if (const auto band = static_cast<size_t>((rank - 1) / TGIntervalValue);
            rank > 0 && band < nextSlot.size())
            if (const size_t slot = band == 0 ? 0 : nextSlot[band]++; slot < m_good.size())
                m_good[slot].cell = cell;
        ++cell;
    }
    m_hasBoard = true;
    ShowBoard();
    // However quickly one taps: it may be the best one.
    for (const char* button : {"btn_Start", "btn_Change"}) WidgetEvents::LetRead(Child(button));
    // Comes last, since the result of the next run is looked up on this board.
    if (goesOn) DoStart();
}

void CUI_RouteHappyForm::ShowBoard() {
    SetGOActive(Child("Background/UnknowParent"), !m_hasBoard);
    for (size_t i = 0; i < ItemImages.size(); ++i)
        if (ItemImages[i]) ItemImages[i]->ShowItem(PrizeInfos[i].wItemID, PrizeInfos[i].byQuant);
    for (const GoodPrize& good : m_good) {
        const uint16_t item = GetPrizeID(good.cell);
        if (good.image) good.image->ShowItem(item);
        SetLabelShow(good.name, item ? NameOf(item) : "");
        // An unfilled slot has no item, an empty name and no frame.
        SetGOActive(good.frame, good.cell != 0);
        if (good.cell) PutOnCell(good.frame, good.cell);
    }
}

// The cell has to be 1 or more: it isn't checked here, and 0 would be cast to a huge index.
void CUI_RouteHappyForm::PutOnCell(Ref<SceneObject> frame, int cell) const {
    if (const auto image = ItemImages[static_cast<size_t>(cell - 1)]; image && frame)
        frame->SetPosition(image->Object().Position());
}

// --- Paying and asking

std::string CUI_RouteHappyForm::PriceInPoints(int64_t price) const {
    return STR(kInPoints[CountChoice()], price);
}

std::string CUI_RouteHappyForm::PriceInTokens() const { return STR(kInTokens[CountChoice()]); }

int CUI_RouteHappyForm::NoRoomToChoose() const { return LacksRoom(Plays()) ? kNoRoom : 0; }

// For 1 play with prizes of 2 cells this asks for 2 cells, for 10 plays it asks for 10. PreCheck
// asks for the full product later.
int CUI_RouteHappyForm::NoRoomToPay(PayWay) const {
    return LacksRoom(std::max(Plays(), CellsPerPrize())) ? kNoRoom : 0;
}

void CUI_RouteHappyForm::OnPaid() {
    SeriesGameForm::OnPaid();
    // The server may deal another board or say nothing, so who starts at once doesn't wait for it.
    const Request request = m_way == PayWay::Points ? kPayPoints : kPayTickets;
    Manager<CConnect>()->SedMessage(57, 12, PacketWriter().Write<uint8_t>(request).Write<bool>(isLock));
}

// Changes to the board or stake use a pending request of their own, apart from that of the run.
void CUI_RouteHappyForm::SendTerms(uint8_t request, uint8_t value) {
    m_terms.Send(57, 12, PacketWriter().Write<uint8_t>(request, value), PendingRequest::kShortPatience);
}

// A payment covers the board and the stake only until its first run.
bool CUI_RouteHappyForm::PayFirst() {
    if (IsPaid() && !InSeries()) return false;
    HandleConsume();
    return true;
}

// A doubled single play with prizes of 2 cells counts as 2 stakes and needs 4 free cells. Money is
// checked before room, so a player short of both hears of the money.
bool CUI_RouteHappyForm::PreCheck() const {
    const int stakes = Plays() * (m_bIsDoubleItem ? 2 : 1);
    int refusal = TooPoor(m_way, stakes);
    if (!refusal && LacksRoom(stakes * CellsPerPrize())) refusal = kNoRoom;
    return !Refuse(refusal);
}

void CUI_RouteHappyForm::DoStart() {
    // Later runs of a series skip both payment and checks.
    if (IsBusy() || (!InSeries() && (PayFirst() || !PreCheck()))) return;
    BeginPlay();
    // InSeries is asked after BeginPlay, so the flag sent is the one that holds once the play has
    // begun.
    RequestPlay(PacketWriter().Write<uint8_t>(m_way).Write<bool>(InSeries()));
}

void CUI_RouteHappyForm::DoTGFresh() {
    // The lock is checked before payment, so nobody is sent to pay for a board that can't be
    // changed.
    if (isLock) return Tell(kBoardIsLocked);
    if (!IsBusy() && !PayFirst() && PreCheck()) SendTerms(kNewBoard, isLock);
}

void CUI_RouteHappyForm::DoTGDouble() {
    if (m_bIsDoubleItem || IsBusy() || PayFirst()) return;
    // PreCheck still counts a single stake here, because m_bIsDoubleItem is set only by the
    // server's answer. So the price of two is checked apart.
    if (const int refusal = TooPoor(m_way, 2)) return Tell(refusal);
    // The question is put until it has been confirmed once; Reset makes it come back.
    if (m_doubleConfirmed) return DoConfirmDouble();
    Ask(STR(m_way == PayWay::Points ? kDoublePoints : kDoubleTickets) + "\n" + STR(kDoubleIt),
        Both(ThisVisit(), [this] { return AwaitsPlayer(); }),
        Callback::To(this, &CUI_RouteHappyForm::DoConfirmDouble));
}

void CUI_RouteHappyForm::DoConfirmDouble() {
    // Checked again, as purse and bag may have changed while the question was open.
    if (!PreCheck()) return;
    SendTerms(kDouble, static_cast<uint8_t>(CountChoice() + 1));
    m_doubleConfirmed = true;
}

void CUI_RouteHappyForm::RevSetDoubleResult(PacketReader& in) {
    const auto granted = in.Read<uint8_t>();
    // 1 grants the doubling and 0 denies it; any other value changes nothing.
    if (granted > 1) return;
    m_bIsDoubleItem = granted;
    if (!granted) Tell(kNotDoubled);
}

void CUI_RouteHappyForm::DoLock() {
    if (IsRunning()) return;
    isLock = !isLock;
    ShowLock();
}

void CUI_RouteHappyForm::ShowLock() {
    if (const auto button = Child<Button>("btn_Lock"))
        button->SetNormalTint(isLock ? button->PressedTint() : Color());
}

// A series waits for the player; a single run has to be paid anew.
void CUI_RouteHappyForm::RevRefusal() {
    m_request.End();
    // EndRun's result is ignored, so a refusal doesn't start the next run of a series by itself.
    if (IsRunning()) EndRun();
    // Has to be told before EndSeries, while m_way still names the payment that was refused.
    Tell(m_way == PayWay::Points ? Texts::kTooFewPoints : kTooFewTokens);
    if (!InSeries()) EndSeries();
    m_bIsDoubleItem = false;
}

// --- The run

void CUI_RouteHappyForm::RevChangeItem(PacketReader& in) {
    m_request.End();
    if (IsRunning()) EndRun();
    const int cell = in.Read<uint8_t>();
    const uint16_t item = GetPrizeID(cell);
    m_won = {item, in.Read<uint8_t>()};
    // Items are compared, not cells: any cell holding the same item as a listed prize counts. Item
    // 0 is ruled out first, since unfilled slots give 0 too.
    m_bIsHintGoodPrize = item && std::ranges::any_of(m_good, [&](const GoodPrize& good) {
                             return GetPrizeID(good.cell) == item;
                         });
    if (cell < 1 || cell > RouteLamp::kCells)
        Log::Warning("games", "the route board has no cell {}", cell);
    else if (Visible())
        m_lamp.RunTo(cell);
    if (!Visible()) EndRun();  // the player has left since he paid
}

void CUI_RouteHappyForm::Step() {
    if (m_lamp.Step()) QZ::PlaySEB("wav1603");
    // The lamp has reached its cell or never set off. If EndRun says that the series goes on, the
    // next run starts in the same step.
    if (IsRunning() && !m_lamp.IsRunning() && EndRun()) DoStart();
    PutOnCell(RedFramePic, m_lamp.Cell());
    SetGOActive(RedFramePic, m_hasBoard && m_lamp.IsLit());
    SetGOActive(m_DoublePic, m_bIsDoubleItem);
    // The dusk lasts until the last firework has finished.
    SetGOActive(m_dusk,
                std::ranges::any_of(m_PlayFireworksList, [](auto one) { return one && !one->IsFinished; }));
}

void CUI_RouteHappyForm::ShowPendingPrize() {
    // Taken out first, so it is told once however many ways lead to EndRun. A prize without an
    // item or a quantity gives no text, but the sound still plays.
    const auto won = std::exchange(m_won, std::nullopt);
    if (!won) return;
    if (won->wItemID && won->byQuant)
        Tell(fmt::format("{}{}{}[{}]", STR(kYouWon), won->byQuant, STR(kPieces), NameOf(won->wItemID)));
    QZ::PlaySEB(m_bIsHintGoodPrize ? "wav0150" : kPrizeSound);
}

// Every way of ending a run passes through here. The doubled stake lasts for one run, and the
// result says whether the series goes on.
bool CUI_RouteHappyForm::EndRun() {
    m_lamp.Stop();
    m_bIsDoubleItem = false;
    ShowPendingPrize();
    if (m_bIsHintGoodPrize && Visible()) SetFireworks();
    return EndPlay();
}

// Without the template, which may still be on its way, there are none.
void CUI_RouteHappyForm::SetFireworks() {
    const auto form = FShowObj();
    if (!form) return;
    for (const Vec3& place : kLaunchPlaces) {
        // Finished fireworks are used again, and a copy is made only when all are still flying: a
        // second win during the first three brings the list to six.
        auto ready =
            std::ranges::find_if(m_PlayFireworksList, [](auto one) { return one && one->IsFinished; });
        if (ready == m_PlayFireworksList.end()) {
            const auto copy = QZ::InstanceGameObject(C_BangerName, form);
            if (!copy) return;
            ready = m_PlayFireworksList.insert(ready, copy->GetOrAdd<COneFireWorks>());
        }
        COneFireWorks& firework = **ready;
        // One above the form's own panel, so that the sparks are drawn over the board.
        if (const auto own = firework.Get<Panel>(), forms = form->Get<Panel>(); own && forms)
            own->SetDepth(forms->Depth() + 1);
        // A firework that is used again has to start from its first burst.
        firework.BombIdx = 0;
        firework.ShowFireWork(place);
    }
}
