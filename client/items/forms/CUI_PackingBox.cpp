/*
 * Handles the use of two packing items: one asks and then sends a request to open it, the other
 * opens this form as a tool. In the form a tapped bag item goes into m_PackItem if WhyNotPacked
 * allows it, ConfirmPack asks the player, and SendPack sends the slots of tool and item. RevResult
 * closes the form on success.
 */
#include "client/items/forms/CUI_PackingBox.h"

#include "client/base/data/CPackingIDData.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThing.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/ItemCells.h"

using gSpecialIDConst::PackingBox2ID;
using gSpecialIDConst::PackingBoxID;
using gString::STR;

namespace {

constexpr int kNotPackable = 73052, kUseIt = 73054, kPacked = 73055, kOpenIt = 73056, kAreYouSure = 80663;
enum Request : uint8_t { kPack = 1, kOpen };

void DoOpenPackingBox(const ItemUse& use) {
    // The 0 stands where SendPack writes the slot of the item to pack; opening has no second item.
    use.Ask(STR(kOpenIt) + "\n" + STR(kAreYouSure),
            [](const ItemUse& use) { use.Send(23, 112, {kOpen, use.slot, 0}); });
}

// The form has a bag of its own.
void UseTool(const ItemUse& use) {
    use.CloseBag();
    Form<CUI_PackingBox>()->Open(use.slot);
}

const ItemUses kUses{{UseStep::General, PackingBoxID, DoOpenPackingBox},
                     {UseStep::General, PackingBox2ID, UseTool}};

}  // namespace

void CUI_PackingBox::Open(int toolSlot) {
    m_tool = ChosenThing(toolSlot);
    Appear();
}

void CUI_PackingBox::OnCreateDo() {
    using Cell = Ref<CTCY_EquipImage>;
    constexpr auto kInfo = E_PopInfoShowkind::PackingItem;
    if (const auto bag = CreateBag(kInfo, Action<int>::Do(this, [this](int slot) { m_PackItem.Put(slot); })))
        for (const Cell& cell : bag->All()) cell->canDrag = false;
    if (const Cell cell = LinkSlot("PackSlot", m_PackItem, kInfo))
        cell->onTap = Action<Cell>::To(this, &CUI_PackingBox::CancelPack);
    OnClick("Btn_Confirm", &CUI_PackingBox::ConfirmPack);
    DimUnless::On(Child("Btn_Confirm"), [this] { return m_tool && m_PackItem; });
    OnClick("Btn_Close", &CUI_PackingBox::Disappear);
}

int CUI_PackingBox::WhyNotPacked(const CThing& thing) {
    // An enhanced item is refused without a text even if its ID may be packed. A plain item that
    // is missing from the packing table gets kNotPackable.
    if (!DataMgrs::ItemData->Exists(thing.ID()) || thing.EnhanceLv || thing.BeatLv || thing.MagicSparId)
        return ItemSlot::kRefuseSilently;
    return DataMgrs::PackingIDData->IsPackingID(thing.ID()) ? 0 : kNotPackable;
}

void CUI_PackingBox::ConfirmPack() {
    if (m_request.Waiting() || !m_tool || !m_PackItem) return;
    Ask(STR(kUseIt) + DataMgrs::ItemData->GetName(PackingBox2ID) + "?",
        Both(SameThing(m_tool.Slot()),
             [this, chosen = ChosenThing(m_PackItem.Slot())] {
                 return chosen && m_PackItem.Slot() == chosen.Slot();
             }),
        Callback::To(this, &CUI_PackingBox::SendPack));
}

void CUI_PackingBox::SendPack() {
    // The tool is tested again because time has passed since the question. The slot hands its item
    // over to the request only once Send has succeeded; otherwise it keeps it.
    if (m_tool &&
        m_request.Send(23, 112, PacketWriter().Write<uint8_t>(kPack, m_tool.Slot(), m_PackItem.Slot())))
        m_request.Keep(m_PackItem.Pass());
}

void CUI_PackingBox::RevResult(PacketReader& in) {
    // After a failure the form stays open, and no text is shown from here.
    if (!in.Read<bool>()) return;
    Tell(kPacked);
    Disappear();
}
