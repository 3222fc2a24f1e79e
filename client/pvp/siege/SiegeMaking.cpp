/*
 * Shows one item at a time from the chosen state's list, with its cost, chance and materials, and
 * sends the order to make it. Open sets the state and goes back to the first item, Choose steps
 * through the list, and both redraw through SetMakingInfo. Display and order both take their
 * figures from TermsOf, so what the player reads is what is checked before sending.
 */
#include "client/pvp/siege/SiegeMaking.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/hud/ItemInfoText.h"
#include "client/items/CThingManage.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "client/social/PlayerRow.h"
#include "engine/draw/Sprite.h"
#include "engine/input/WidgetEvents.h"

namespace {

constexpr int kMaterials = 4, kProductSize = 64, kMaterialSize = 42;
constexpr int kChanceIs = 1400671;

COrgOccupiedBattleMgr& Siege() { return *Manager<COrgOccupiedBattleMgr>(); }
const std::vector<CMakingInfo>& ListOf(int state) { return DataMgrs::OrgOccupiedBattleData->GetOne(state); }

// Only the owner of this very state gets better terms, but they grow with all the states it holds.
// A guild with states 1 and 3 passes 2 for either of them and 0 for state 2.
CMakingInfo TermsOf(const CMakingInfo& entry, int state) {
    return entry.ForOwnerOf(Siege().IsMine(state) ? Siege().GetOwnStateCount() : 0);
}
bool Lacks(const rMakingMaterial& need) { return CThingManage::GetAllQuant(need.MID, false) < need.MQuant; }
// Without a player everything is too dear. The comparison is by value, whatever the signs of the
// two types.
bool IsTooDear(const CMakingInfo& terms) {
    const auto me = QZ::InGamePlayer();
    return !me || std::cmp_greater(terms.MakingCost, me->Gold());
}
// The prefix is a colour tag that turns the number red in the label.
std::string Amount(uint32_t number, bool tooMuch) {
    return (tooMuch ? "[FF0000]" : "") + std::to_string(number);
}

}  // namespace

void SiegeMaking::OnCreate() {
    OnClick("Item_box/btn_left", &SiegeMaking::Choose, -1);
    OnClick("Item_box/btn_right", &SiegeMaking::Choose, 1);
    for (const char* arrow : {"Item_box/btn_left", "Item_box/btn_right"})
        DimUnless::On(Child(arrow), [this] { return ListOf(m_state).size() > 1; });
    OnClick("ItemPic_Parent", &SiegeMaking::ShowItem, 0);
    for (int n = 1; n <= kMaterials; ++n) OnClick(Format("Parent_ItemPic{0}", n), &SiegeMaking::ShowItem, n);
    OnSpend("Btn_creat", &SiegeMaking::SendMakingItem);
    // However quickly one taps, on a slow line out of impatience: each try costs a rare stone.
    m_request.onEnd = Callback::Do(this, [this] { WidgetEvents::LetRead(Child("Btn_creat")); });
}

void SiegeMaking::OnDisable() {
    // The item box belongs to another form and would stay on the screen after this panel. While
    // the game closes, that form isn't asked for.
    if (const auto box = QZ::GameClosed() ? nullptr : Form<CUI_PopInfo>()) box->PopInfoClose();
}

void SiegeMaking::Open(int state, const std::string& name) {
    m_state = state;
    m_iMakingItemIdx = 1;
    Object().SetActive(true);
    SetRowText(&Object(), "Label_StateName", name);
    SetMakingInfo();
}

// The index counts from 1, so an empty list already fails at index 1. An entry whose item isn't in
// the item data counts as none too, and callers have to expect null.
const CMakingInfo* SiegeMaking::Entry() const {
    const auto& list = ListOf(m_state);
    if (m_iMakingItemIdx > std::ssize(list)) return nullptr;
    const CMakingInfo& entry = list[m_iMakingItemIdx - 1];
    return DataMgrs::ItemData->GetOneItem(entry.MakingID).ID ? &entry : nullptr;
}

void SiegeMaking::Choose(int step) {
    const int count = static_cast<int>(ListOf(m_state).size());
    if (count == 0) return;
    // Goes round at both ends. With three items, a step of -1 from 1 gives (0 + 3 - 1) % 3 + 1 =
    // 3, and a step of 1 from 3 gives 1. Adding the count keeps the remainder from turning
    // negative; an empty list has to return earlier, as it would divide by 0.
    m_iMakingItemIdx = (m_iMakingItemIdx - 1 + count + step) % count + 1;
    SetMakingInfo();
}

void SiegeMaking::SetMakingInfo() {
    const Ref<SceneObject> panel = &Object();
    const CMakingInfo* entry = Entry();
    SetRowText(panel, "Label_OrgName", Siege().GetStateInfo(m_state).OwnOrgName.Shown());
    // Without an entry these parts are hidden and the rest is left as it was; the guild's name is
    // shown in either case.
    for (const char* part : {"MakingPanel", "ItemPic", "Label_SuccessRate"}) ShowRowPart(panel, part, entry);
    if (!entry) return;
    const CMakingInfo terms = TermsOf(*entry, m_state);
    const uint16_t item = terms.MakingID;
    ShowItemIcon(Child<Sprite>("ItemPic"), item, kProductSize);
    SetRowText(panel, "Label_SuccessRate", gString::STR(kChanceIs, terms.MakingRate));
    SetRowText(panel, "Label_AttrInfo",
               DataMgrs::ItemData->GetName(item) + "\n" + ItemInfoText::Bonuses(item));
    SetRowText(panel, "Label_Desc", DataMgrs::ItemData->GetOneItem(item).Desc);
    SetRowText(panel, "Label_Cost", Amount(terms.MakingCost, IsTooDear(terms)));
    ShowRowPart(panel, "Label_limited", terms.IsOrgItem == 1);
    const auto needs = terms.Materials();
    for (int n = 1; n <= kMaterials; ++n) {
        // An item may need fewer than four materials. The places left over get an empty one, which
        // hides the icon and clears the amount of the item shown before.
        const rMakingMaterial need = n <= std::ssize(needs) ? needs[n - 1] : rMakingMaterial{};
        ShowRowPart(panel, Format("ItemPic{0}", n), need.MID);
        SetRowText(panel, Format("Label_Quant{0}", n), need.MID ? Amount(need.MQuant, Lacks(need)) : "");
        if (need.MID) ShowItemIcon(Child<Sprite>(Format("ItemPic{0}", n)), need.MID, kMaterialSize);
    }
}

void SiegeMaking::ShowItem(int material) {
    const CMakingInfo* entry = Entry();
    if (!entry) return;
    const uint16_t item = material ? entry->MakingMaterials[material].MID : entry->MakingID;
    Form<CUI_PopInfo>()->ShowPopItemInfo({.item = item}, E_PopInfoShowkind::StateShowItemInfo, true);
}

// Checks everything anew, because gold, bag, owner and phase may have changed since the panel was
// drawn. Materials are tested against the same terms as the cost.
void SiegeMaking::SendMakingItem() {
    constexpr int kNotDuringSiege = 1400657, kOnlyForOwner = 1400687, kTooLittleGold = 1400659,
                  kTooFewMaterials = 1400658;
    if (!Entry()) return;
    const CMakingInfo terms = TermsOf(*Entry(), m_state);
    if (Refuse({{Siege().mbStartAction(), kNotDuringSiege},
                {terms.IsOrgItem == 1 && !Siege().IsMine(m_state), kOnlyForOwner},
                {IsTooDear(terms), kTooLittleGold},
                {!CThingManage::HasRoomFor(terms.MakingID, terms.MakingQuant), Texts::kBagIsFull},
                {std::ranges::any_of(terms.Materials(), Lacks), kTooFewMaterials}}))
        return;
    // Only the state and the item's place in its list are sent, one byte each and both from 1: the
    // second item of state 3 goes out as 3, 2. The order of the list therefore has to agree with
    // the server's.
    m_request.Send(SiegeRequests::kSiege, SiegeRequests::kMakeItem,
                   PacketWriter().Write<uint8_t>(m_state, m_iMakingItemIdx));
}
