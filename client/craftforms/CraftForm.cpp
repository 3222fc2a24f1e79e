/*
 * Sets up the shared bench of the crafting forms and puts their questions to the player. A form
 * calls CreateBench first; from then on a tap in the bag runs through to the form's own Choose.
 * ShowPreview refills a single CThing owned by the form, and the preview cell fetches it through
 * its source.
 */
#include "client/craftforms/CraftForm.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/text/Label.h"

namespace {

constexpr int kEndsItsTrade = 73142;
// Over the bag, never over the bench.
constexpr auto kItemBoxPlace = E_PopInfoShowkind::SewingItem;

}  // namespace

const COneItemData& CraftForm::DataOf(int item) { return DataMgrs::ItemData->GetOneItem(item); }

CThing& CraftForm::NamedThing(int slot) {
    // The id is tested first, so no reference is made from an empty slot and a message naming one
    // ends in an exception.
    if (!CThingManage::IdAt(slot)) throw std::out_of_range(Format("the bag has nothing in slot {0}", slot));
    return *CThingManage::ThingAt(slot);
}

void CraftForm::CloseItemBox() { Form<CUI_PopInfo>()->PopInfoClose(); }

Ref<ItemCells> CraftForm::CreateBench(bool canDrag) {
    OnClick("Btn_Close", &CraftForm::Disappear);
    // The source looks through a reference to the form and yields null once the form is gone.
    if (const Cell cell = BenchCell("Preview"))
        cell->SetSource([form = Ref(this)] { return form ? form->m_preview : nullptr; });
    const auto bag = CreateBag(kItemBoxPlace);
    if (!bag) return nullptr;
    for (const Cell& cell : bag->All()) cell->canDrag = canDrag;
    bag->OnTap(Action<Cell>::Do(this, [this, bag](Cell cell) {
        bag->ShowInfo(cell->Index());
        Choose(cell->Index());
    }));
    return bag;
}

CraftForm::Cell CraftForm::BenchCell(std::string_view path) {
    const Cell cell = CTCY_EquipImage::HandleCreate(Child(path));
    if (!cell) return nullptr;
    cell->showsLock = cell->canDrag = false;
    cell->ShowInfoOnTap(kItemBoxPlace, true);
    return cell;
}

void CraftForm::ShowPreview(uint16_t item, const ThingState& state) {
    // Made on first use, then refilled in place, so the cell goes on showing the same object.
    if (!m_preview) m_preview = Record::Make<CThing>();
    m_preview->Refill(item, 1, state);
}

void CraftForm::SetText(std::string_view label, std::string text) {
    g_Func::SetLabelShow(Child<Label>(label), std::move(text));
}

Subject CraftForm::AsTheyLie(const Things& things) {
    Subject about = [form = Ref(this)] { return form && form->Visible(); };
    // Adds one condition per thing to the one about the form; an empty list leaves just the form's
    // visibility.
    for (const auto& thing : things) about = Both(std::move(about), SameThing(thing));
    return about;
}

void CraftForm::AskAbout(const Things& things, std::string text, Callback yes) {
    CloseItemBox();
    Ask(std::move(text), AsTheyLie(things), std::move(yes));
}

void CraftForm::AskIfItBinds(int slot, const Things& things, Callback improve) {
    // Here improve has already run when this returns; in the other case it waits for the player's
    // yes and may not run at all.
    if (!CThingManage::CheckCanTradeThingToFirstUpSet(slot)) return improve();
    AskAbout(things, gString::STR(kEndsItsTrade), std::move(improve));
}

void CraftForm::OnDestroy() {
    Destroy(m_preview);
    CUI_ItemGridForm::OnDestroy();
}
