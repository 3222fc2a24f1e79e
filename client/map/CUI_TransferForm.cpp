/*
 * Fills a list of destinations and the matching points on the world picture each time the form
 * appears, then turns a tap on either into a question and, after a yes, into a packet. Entry i of
 * m_entries stands for point i + 1, and both kinds of tap meet in CheckIsArrive. The slot and kind
 * of the item live in the player and not here; they are read up to the moment of sending and set
 * to zero on closing, so sending has to come before closing.
 */
#include "client/map/CUI_TransferForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CTransferPointData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/items/ItemUse.h"
#include "client/items/SlotLock.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/ScrollView.h"

namespace {

// Texts for regions 1 and 2, in that order; FillEntry looks them up by Region - 1.
constexpr int kRegions[] = {1300378, 1300363};
constexpr int kNotReachedYet = 1400276, kAskTransfer = 1400277, kAlreadyThere = 1300110;
constexpr int kToolForKnownPlaces = 3;  // goes only where the player's missions have led
constexpr double kHighlightSeconds = 3;

const rOneTransferPointData& DataOf(int point) {
    return DataMgrs::TransferPointData->GetData(static_cast<uint8_t>(point));
}

// A row without order number, mark or scene isn't a destination. OpenToWho 2 withholds a point
// from tools 1 and 2, and 3 withholds it from tool 3, so with tool 3 a point marked 2 is still
// offered. Needs a player in the game, which OnAppearDo makes sure of before it fills the list.
bool IsOffered(const rOneTransferPointData& point) {
    const int tool = QZ::InGamePlayer()->m_byToolsKind;
    const bool withheld =
        point.OpenToWho == 2 ? tool == 1 || tool == 2 : point.OpenToWho == 3 && tool == kToolForKnownPlaces;
    return point.OrderNum && point.MarkID && point.SceneID && !withheld;
}

// Tool 3 asks whether the mission numbered by the point's MarkID is finished; with another tool
// every offered point counts as reachable.
bool IsReachable(const rOneTransferPointData& point) {
    return QZ::InGamePlayer()->m_byToolsKind != kToolForKnownPlaces ||
           Manager<CHumManage>()->CheckPlayerMissionFinished(point.MarkID);
}

// Says why not.
bool CheckCanTransfer(const rOneTransferPointData& point) {
    // Asked twice for one journey, before the question and again after the yes, since the scene or
    // the item may have changed while the question stood open.
    const auto player = QZ::InGamePlayer();
    if (player->SceneNum() == point.SceneID) {
        Tell(kAlreadyThere);
        return false;
    }
    return ItemUse::CheckAndUseTransfer(player->m_byToolGridIdx);
}

}  // namespace

void CUI_TransferForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_TransferForm::Disappear);
    m_rows = Rows(Child("parent_Transfer"));
    m_ScrollView_Transfer = Child<ScrollView>("ScrollView_Transfer");
    // Remembered before the first scroll, because DoScrollToTarget counts its offsets from this
    // place and not from where the list happens to be.
    if (m_ScrollView_Transfer) m_v3InitSpringPanelTargetPos = m_ScrollView_Transfer->Object().Position().XY();
}

void CUI_TransferForm::OnAppearDo() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    m_tool = ChosenThing(player->m_byToolGridIdx);
    // Hides the points left from an earlier opening, perhaps with another tool; FillEntry shows
    // again those that are offered now.
    if (const auto points = Child("Parent_Points"))
        for (SceneObject* point : points->Children())
            if (point->Name().starts_with("Point")) point->SetActive(false);
    m_entries.clear();
    // A withheld point gets an entry too, though a hidden one, so that the index keeps matching
    // the number: row 0 is point 1.
    m_rows.Fill(DataMgrs::TransferPointData->LastOrder(), [this](Ref<SceneObject> entry, int index) {
        FillEntry(m_entries.emplace_back(entry), index + 1);
    });
    DoScrollToTarget(1);
}

// Lets go of the item, however the form was closed.
void CUI_TransferForm::AfterShowStateChange() {
    // Goes on just when the form was open and no longer is: the exchange yields the former state,
    // and the second test the present one.
    if (!std::exchange(m_isOpen, Visible()) || Visible()) return;
    m_question.Withdraw();
    DoNoTransfer();
    if (const auto player = QZ::InGamePlayer()) player->m_byToolGridIdx = player->m_byToolsKind = 0;
}

void CUI_TransferForm::OnThingsChange() {
    // The question goes with the form, since AfterShowStateChange withdraws it.
    if (!m_tool) Disappear();
}

Ref<SceneObject> CUI_TransferForm::MapPoint(int point) {
    return Child(fmt::format("Parent_Points/Point{}", point));
}

void CUI_TransferForm::FillEntry(Ref<SceneObject> entry, int point) {
    const rOneTransferPointData& data = DataOf(point);
    entry->SetName(fmt::format("parent_Transfer{:02}", point));
    entry->SetActive(IsOffered(data));
    if (!IsOffered(data)) return;
    if (const auto button = entry->Get<Button>())
        button->onClick.Set(Callback::To(this, &CUI_TransferForm::CheckIsArrive, point));
    if (const auto mark = MapPoint(point)) {
        mark->SetActive(true);
        if (const auto button = mark->Get<Button>())
            button->onClick.Set(Callback::To(this, &CUI_TransferForm::ClickMapObj, point));
    }

    const bool reachable = IsReachable(data);
    const auto complete = entry->Child("Btn_complete"), undone = entry->Child("Btn_undone");
    g_Func::SetGOActive(complete, reachable);
    g_Func::SetGOActive(undone, !reachable);
    g_Func::SetGOActive(entry->Child("Sprite_YellowFrame"), false);
    // Both buttons have labels of the same names, so the text goes to the one that is shown.
    const auto show = [&](const char* label, std::string text) {
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(reachable ? complete : undone, label),
                             std::move(text));
    };
    show("Label_location", data.MapName);
    // The test keeps the index within kRegions; another region leaves the label empty.
    show("Label_map", data.Region == 1 || data.Region == 2 ? gString::STR(kRegions[data.Region - 1]) : "");
    show("Label_point", Format("X:{0:D} Y:{1:D}", data.ShowMapX, data.ShowMapY));
    show("Label_WoodManLv", data.TargetObjLv ? Format("Lv{0:D}", data.TargetObjLv) : "");
    g_Func::SetGOActive(entry->Find("Icon_Wood"), data.TargetObjLv != 0);
}

// --- Choosing

void CUI_TransferForm::ClickMapObj(int point) {
    // The list scrolls even if the point is refused, so that the player sees which entry he
    // touched on the picture.
    CheckIsArrive(point);
    DoScrollToTarget(point);
}

void CUI_TransferForm::CheckIsArrive(int point) {
    const rOneTransferPointData& data = DataOf(point);
    // Highlight and frame come first, so that they show for a refused point as well. The highlight
    // goes out by itself, while the frame stays until a no, another choice or the closing of the
    // form.
    ShowMapPointHighlight(point);
    SetClickFocus(point);
    if (!IsReachable(data))
        Tell(kNotReachedYet);
    else if (CheckCanTransfer(data))
        m_question = Ask(gString::STR(kAskTransfer, data.MapName), SameThing(m_tool.Slot()),
                         Callback::To(this, &CUI_TransferForm::DoTransfer, point),
                         Callback::To(this, &CUI_TransferForm::DoNoTransfer));
}

void CUI_TransferForm::DoTransfer(int point) {
    const auto player = QZ::InGamePlayer();
    if (!Visible() || !player) return;
    if (CheckCanTransfer(DataOf(point)))
        SendTaking({player->m_byToolGridIdx}, 23, 89,
                   PacketWriter().Write<uint8_t>(point, player->m_byToolGridIdx, player->m_byToolsKind),
                   kHoldsAll);
    // Comes after the sending, because closing sets to zero the slot and kind that the packet
    // carries. The form closes even if the second check failed.
    Disappear();
}

void CUI_TransferForm::DoNoTransfer() {
    CloseShowMapPointHighlight();
    SetClickFocus(0);
}

// Brings its entry to the middle of the list.
void CUI_TransferForm::DoScrollToTarget(int point) {
    const auto grid = Child<Grid>("Grid_BtnList");
    // Also keeps begin() + point within the list in the count below.
    if (!m_ScrollView_Transfer || !grid || point > std::ssize(m_entries)) return;
    const float height = grid->CellSize().y;
    // Half the number of rows in sight, rounded up: a clip of 450 over cells of 100 gives 5 rows
    // and a half of 3.
    const float half = std::ceil(std::ceil(m_ScrollView_Transfer->Get<Panel>()->ClipSize().y / height) / 2);
    // Counts the shown entries up to and including this one, as hidden ones take no room. With a
    // half of 3, the fifth shown entry moves the list by 2 cells, and the first three leave it at
    // rest.
    const auto place = std::count_if(m_entries.begin(), m_entries.begin() + point,
                                     [](const auto& entry) { return entry->IsSelfActive(); });
    m_ScrollView_Transfer->SpringTo(m_v3InitSpringPanelTargetPos +
                                    Vec2{0, height * std::max(static_cast<float>(place) - half, 0.0f)});
}

void CUI_TransferForm::ShowMapPointHighlight(int point) {
    // A second tap on the same point doesn't prolong its highlight.
    if (point == m_byCurShowMapPointIdx) return;
    const auto show = [this](int which, const char* picture) {
        if (const auto mark = MapPoint(which)) g_Func::SetspriteName(mark->Get<Sprite>(), picture);
    };
    show(std::exchange(m_byCurShowMapPointIdx, point), "Icon_rudder");
    show(point, "Icon_rudder_yellow");
    // Otherwise the timer of the former point would put out the new one early: with 4 tapped and 7
    // two seconds later, 7 would be lit for one second.
    CancelDelayed(&CUI_TransferForm::CloseShowMapPointHighlight);
    if (point) Delay(kHighlightSeconds, &CUI_TransferForm::CloseShowMapPointHighlight);
}

void CUI_TransferForm::SetClickFocus(int point) {
    // Entries count from 0 and points from 1, so point 0 matches none and clears every frame.
    for (int i = 0; i < std::ssize(m_entries); ++i)
        if (m_entries[i]) g_Func::SetGOActive(m_entries[i]->Child("Sprite_YellowFrame"), i + 1 == point);
}
