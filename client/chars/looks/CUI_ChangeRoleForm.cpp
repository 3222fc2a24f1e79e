/*
 * Lets the player try other looks on TempPlayer, a character of the form's own, and sends the
 * result. The first page picks body, hair and clothes through DoPicBtnTagUp, the second mixes
 * colours in m_editor, and ShowPage switches between them and draws the figure. Until DoChangeRole
 * nothing touches the real player, who is read only to copy his name and element and to tell
 * whether the look is new. The item's slot stays locked from SetFormTypeThenOpen until the form is
 * hidden.
 */
#include "client/chars/looks/CUI_ChangeRoleForm.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/chars/looks/PaletteEditor.h"
#include "client/chars/looks/StartingLooks.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"

namespace {

// The number is padded to two digits, so picture 3 lies at Item_03.
std::string PathOf(int picture) {
    return Format("STEP_1/Window Panel/Scroll View/UIGrid/Item_{0:D2}", picture);
}

}  // namespace

void CUI_ChangeRoleForm::SetFormTypeThenOpen(uint8_t byIdx) {
    if (m_item.Take(byIdx)) Appear();
}

void CUI_ChangeRoleForm::OnCreateDo() {
    if (!TempPlayer) TempPlayer = Record::Make<CBasePlayer>();
    m_looks = Child("STEP_1");
    m_colors = Child("STEP_4");
    for (int picture = 1; picture <= StartingLooks::kPictures; ++picture)
        OnClick(PathOf(picture), &CUI_ChangeRoleForm::DoPicBtnTagUp, picture);
    OnClick("STEP_1/Btn_Prev", &CUI_ChangeRoleForm::Disappear);
    OnClick("STEP_1/Btn_Next", &CUI_ChangeRoleForm::ShowPage, m_colors);
    OnClick("STEP_4/Btn_Prev", &CUI_ChangeRoleForm::ShowPage, m_looks);
    OnSpend("STEP_4/Btn_Ok", &CUI_ChangeRoleForm::DoChangeRole);
    DimUnless::On(Child("STEP_4/Btn_Ok"), [this] { return IsNewLook(); });
    for (const auto& [page, step] : {std::pair(m_looks, 1), std::pair(m_colors, 4)})
        for (const bool right : {false, true})
            if (const auto button =
                    Child<Button>(Format("Btn_CreateRole_{0}_Arr{1}", step, right ? "R" : "L"));
                button && page)
                button->onClick.Set(
                    Callback::To(&CharacterView::Of(*page), &CharacterView::FaceTurnRight, right));
    // The editor lives on the colour page and can't be made without it.
    if (!m_colors) return;
    m_editor = m_colors->Add<PaletteEditor>();
    m_editor->onChange =
        Callback::Do(this, [this] { CharacterView::Of(*m_colors).Recolor(m_editor->Colors()); });
}

void CUI_ChangeRoleForm::OnAppearDo() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    TempPlayer->Name = player->Name;
    TempPlayer->Element = player->Element;
    g_Func::SetLabelShow(Child<Label>("STEP_1/Input_NameField/Label"), player->Name.Shown());
    if (const auto list = Child<ScrollView>("STEP_1/Window Panel/Scroll View")) list->ToStart();
    // Colours mixed on an earlier visit must not come back with the new one.
    if (m_editor) m_editor->Reset();
    // Choosing the first picture gives TempPlayer a sex, hair and clothes and also brings up the
    // first page.
    DoPicBtnTagUp(1);
}

// Released here and not in each place that closes the form, so that Btn_Prev and DoChangeRole both
// give the slot back.
void CUI_ChangeRoleForm::AfterShowStateChange() {
    if (!Visible()) m_item.Release();
}

void CUI_ChangeRoleForm::OnDestroy() {
    Destroy(TempPlayer);
    CBaseForm::OnDestroy();
}

void CUI_ChangeRoleForm::DoPicBtnTagUp(int picture) {
    for (int i = 1; i <= StartingLooks::kPictures; ++i)
        g_Func::SetGOActive(Child(PathOf(i) + "/Sprite"), i == picture);
    StartingLooks::TakeLook(*TempPlayer, StartingLooks::RowOf(picture));
    ShowPage(m_looks);
    // Who tries all looks would fill the memory with them.
    if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseFigures();
}

// The figure is undressed where its colours are chosen.
void CUI_ChangeRoleForm::ShowPage(Ref<SceneObject> page) {
    if (!page) return;
    const bool dyeing = page == m_colors;
    g_Func::SetGOActive(m_looks, !dyeing);
    g_Func::SetGOActive(m_colors, dyeing);
    // The first page is drawn in the default palette even after colours were mixed; the mix stays
    // in m_editor and is seen again on the second page.
    CharacterView::Of(*page).Show(*TempPlayer, dyeing ? m_editor->Colors() : rPallet(), !dyeing);
}

// Colours are compared as the two packed numbers that DoChangeRole sends, against Patt1 and Patt2.
// Clothes don't count: a look that differs from the player's in nothing else is not new.
bool CUI_ChangeRoleForm::IsNewLook() const {
    const auto player = QZ::InGamePlayer();
    const rPallet& colors = m_editor->Colors();
    return player && std::tuple(TempPlayer->Sex, TempPlayer->HeadStyle, colors.CombinePattToInt(1),
                                colors.CombinePattToInt(5)) !=
                         std::tuple(player->OwnSex(), player->HeadStyle, player->Patt1, player->Patt2);
}

void CUI_ChangeRoleForm::DoChangeRole() {
    if (!IsNewLook()) return;  // would use the item up for nothing
    const rPallet& colors = m_editor->Colors();
    // Sent before Disappear, because hiding the form releases m_item and the slot would no longer
    // be known.
    if (m_item)
        SendTaking({m_item.Slot()}, 10, 6,
                   PacketWriter()
                       .Write<uint8_t>(TempPlayer->Sex, 0, TempPlayer->HeadStyle, TempPlayer->BodyStyle)
                       .Write<int32_t>(colors.CombinePattToInt(1), colors.CombinePattToInt(5)),
                   kHoldsAll);
    Disappear();
}
