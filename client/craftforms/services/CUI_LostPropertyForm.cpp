/*
 * Shows the manager's list of lost equipment in pages and collects ticks for a request. The
 * manager opens it through OpenInEvent when a list has come. Ticks are kept as server numbers, not
 * rows, so they last while pages are turned; closing drops them. DoGetBack puts the question and
 * DoOk sends the ticked numbers and closes.
 */
#include "client/craftforms/services/CUI_LostPropertyForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/UIHandle.h"
#include "client/craftforms/services/CLostPropertyManager.h"
#include "client/events/CEventManage.h"
#include "client/map/CMap.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using g_Func::GetChildComponent;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;

namespace {

constexpr int kCostIs = 1400339, kPoints = 1400340, kGetBack = 1300141, kPiecesFor = 1300142, kSure = 1300143;
constexpr size_t kMostTicks = UINT8_MAX;  // as many as the request can count

const std::vector<rLostEquipInfo>& Lost() { return Manager<CLostPropertyManager>()->mLostEquipInfoList(); }

std::string RowName(int row) { return fmt::format("EquipObj{:02}", row); }

std::string NameWithLevels(const rLostEquipInfo& piece) {
    const ThingState& state = piece.state;
    std::string name = DataMgrs::ItemData->GetName(piece.wEquipID);
    // BeatLv goes first, and SaddleBeatLv counts only when that is 0. With BeatLv 3 and
    // SaddleBeatLv 5, +3 follows the name; a level from EnhanceLv adds a second plus.
    if (const int level = state.BeatLv ? state.BeatLv : state.SaddleBeatLv) name += fmt::format("+{}", level);
    if (state.EnhanceLv) name += fmt::format("+{}", gGameRuleFunc::GetEnhanceLevel(state.EnhanceLv));
    return name;
}

}  // namespace

void CUI_LostPropertyForm::OpenInEvent() {
    // The manager keeps the list even when the form stays shut here.
    if (!Manager<CEventManage>()->DoingEvent()) return;
    CMap::StayHere();  // a door on the way would close it
    Appear();
}

void CUI_LostPropertyForm::OnCreateDo() {
    using Self = CUI_LostPropertyForm;
    OnClick("Btn_Close", &Self::Disappear);
    OnClick("Btn_determine", &Self::DoGetBack);
    DimUnless::On(Child("Btn_determine"), [this] { return !m_SelectIdxList.empty(); });
    OnClick("LArrowBtn", &Self::TurnPage, -1);
    OnClick("RArrowBtn", &Self::TurnPage, 1);
    DimUnless::On(Child("LArrowBtn"), [this] { return m_pages.MayTurn(-1); });
    DimUnless::On(Child("RArrowBtn"), [this] { return m_pages.MayTurn(1); });
    for (int row = 1; row <= C_CountPerPage; ++row) OnClick(RowName(row), &Self::DoSelect, row);
    SetLabelShow(Child<Label>("Label_Cost"), STR(kCostIs, 0) + STR(kPoints, 0));
}

void CUI_LostPropertyForm::OnAppearDo() {
    // The list may be another length than last time, so the pages are counted anew.
    m_pages = {C_CountPerPage, static_cast<int>(Lost().size())};
    FreshItemInfo();
}

const rLostEquipInfo* CUI_LostPropertyForm::PieceIn(int row) const {
    const int index = m_pages.IndexOf(row);
    // With 8 pieces, the second page has indexes 6 and 7 in rows 1 and 2 and null in the others.
    // The pointer leads into the manager's vector and must not be kept past the next update.
    return index >= 0 && index < std::ssize(Lost()) ? &Lost()[index] : nullptr;
}

void CUI_LostPropertyForm::FreshItemInfo() {
    constexpr int kPictureSide = 46;
    SetLabelShow(Child<Label>("Label_Page"), m_pages.Text());
    SetGOActive(Child("Label_Empty"), Lost().empty());
    for (int row = 1; row <= C_CountPerPage; ++row) {
        const auto entry = Child(RowName(row));
        const rLostEquipInfo* piece = PieceIn(row);
        SetGOActive(entry, piece != nullptr);
        if (!entry || !piece) continue;
        // Modeling changes the picture only; the name still comes from wEquipID.
        const uint16_t look = piece->state.Modeling ? piece->state.Modeling : piece->wEquipID;
        ShowItemIcon(GetChildComponent<Sprite>(entry, "EquipPic"), look, kPictureSide);
        SetLabelShow(GetChildComponent<Label>(entry, "Label_EquipName"), NameWithLevels(*piece));
        SetGOActive(entry->Find("BG_Select"), std::ranges::count(m_SelectIdxList, piece->iServerAryIdx) != 0);
    }
}

void CUI_LostPropertyForm::TurnPage(int by) {
    if (!m_pages.Turn(by)) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    FreshItemInfo();
}

void CUI_LostPropertyForm::DoSelect(int row) {
    const rLostEquipInfo* piece = PieceIn(row);
    if (!piece) return;
    // The erase returns how many it removed: 1 means that the click took a tick away, 0 that the
    // piece is to be added, if fewer than 255 are ticked.
    if (!std::erase(m_SelectIdxList, piece->iServerAryIdx) && m_SelectIdxList.size() < kMostTicks)
        m_SelectIdxList.push_back(piece->iServerAryIdx);
    FreshItemInfo();
    Form<CUI_PopInfo>()->ShowPopItemInfo({.item = piece->wEquipID, .state = piece->state},
                                         E_PopInfoShowkind::LostProperty, false);
}

void CUI_LostPropertyForm::DoGetBack() {
    if (m_SelectIdxList.empty()) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    // The question holds only while the ticks are those that were counted in it; the list is
    // copied for that comparison.
    Ask(
        fmt::format("{}[FF0000]{}[-]{}[FF0000]0[-]{}", STR(kGetBack), m_SelectIdxList.size(), STR(kPiecesFor),
                    STR(kSure)),
        [this, asked = m_SelectIdxList] { return m_SelectIdxList == asked; },
        Callback::To(this, &CUI_LostPropertyForm::DoOk));
}

void CUI_LostPropertyForm::DoOk() {
    // One byte for the count, then two for each number, so three ticks make 7 bytes.
    PacketWriter out = PacketWriter().Write<uint8_t>(m_SelectIdxList.size());
    for (const int32_t number : m_SelectIdxList) out.Write<uint16_t>(number & UINT16_MAX);
    Manager<CConnect>()->SedMessage(86, 2, out);
    // Comes last because closing clears the list of ticks.
    Disappear();
}
