/*
 * Shows what a machine can make, then what the chosen product needs, and sends the order for it.
 * Open collects the recipes of a piece of furniture into CompoundList, Choose picks one by its
 * place counted from 1, and OnFrame refills the material rows when recipe, count or stock has
 * changed. Later steps read the choice back through Recipe() and the count through Quant(), so
 * CompoundIdx and the number field are shared state. OnBtnMakeUp leads through CheckOrder, and
 * perhaps a question, to StartMaking. Tapping a material goes to the machine that makes it, and
 * LastFur keeps the way back.
 */
#include "client/house/MakeList.h"

#include <set>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CUtensilManage.h"
#include "client/house/MakingTexts.h"
#include "client/house/TGdUtensil.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThingManage.h"
#include "client/shop/CShoppingManager.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextInput.h"

static const TypeName<MakeList> kName;

using namespace gFurConst;
using namespace MakingTexts;
using g_Func::SetGOActive;
using gString::STR;

namespace {

constexpr int kMinutes = 72263, kPieces = 73138, kNeeds = 80331, kTooFewMaterials = 80101,
              kNotInTheBath = 90265, kQueueIsFull = 80332, kThreeAtMost = 80342, kHasNoPicture = 80105,
              kCannotBeMade = 1400345, kMachineIsMissing = 1400346, kHasEnough = 1500049,
              kMakeAnyway = 1500050, kPointsAndCost = 1400363, kBuyThese = 1400504, kAndThese = 1400505;
constexpr uint16_t kGasStove = 39085, kBigGasCan = 39122, kSmallGasCan = 39123, kConveyor = 38052;
constexpr int kIconBox = 36, kPointsForLevel = 3;

std::string Highlighted(uint16_t item) { return "[1C6FA8]" + Items().GetName(item) + "[-]"; }

void SetText(Ref<SceneObject> parent, const char* name, std::string text) {
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(parent, name), std::move(text));
}

void FillRow(Ref<SceneObject> row, uint16_t item, const std::string& name, const std::string& detail,
             Callback tapped) {
    ShowItemIcon(g_Func::GetChildComponent<Sprite>(row, "Sprite"), item, kIconBox);
    SetText(row, "Label", name);
    SetText(row, "Label2", detail);
    row->GetOrAdd<Button>()->onClick.Set(std::move(tapped));
}

bool IsOnPlainStorey() {
    return CUtensilManage::IsInHouse() && gGameRuleFunc::IsFurNormalFloor(QZ::InGamePlayer()->NowFloorIdx);
}

// Two conditions must hold: no machine makes the material, and the list of unbuyable items that
// the server sent doesn't name it.
bool IsForSale(uint16_t material) {
    return !DataMgrs::Compound2Data->GetMachineId(material) &&
           Manager<CUtensilManage>()->IsCanBuyMaterial(material);
}

struct rMachineInfo {
    uint16_t wMachineId = 0;  // 0 when it isn't made in a house
    uint16_t idx = 0;         // the furniture to open, 0 when the house has none
};

// Has three results. When no machine makes the material the player is told and both fields are 0;
// when the machine isn't of a home kind both are 0 without a word; otherwise wMachineId is set,
// and idx stays 0 if the house has no such machine.
rMachineInfo GetwMaterialIDIdx(uint16_t material) {
    const auto model = Manager<CUtensilManage>();
    const uint16_t machine = DataMgrs::Compound2Data->GetMachineId(material);
    if (!machine) return Tell(kCannotBeMade, Items().GetName(material)), rMachineInfo{};
    if (!Items().IsHomeKind(machine)) return {};
    return {machine, Items().IsBigSizeItem(machine) ? model->FindFurnitureIdx(machine)
                                                    : model->FindFurnitureIdxFromWorkPlatform(machine)};
}

}  // namespace

void MakeList::OnCreate() {
    CSingleView::OnCreate();
    Form_MakeList = Child("Form_MakeList");
    Form_MakeList2 = Child("Form_MakeList2");
    m_recipes = Rows(Child("Form_MakeList/Scroll View/Grid/Recipe"));
    m_materials = Rows(Child("Form_MakeList2/Scroll View/Grid/Material"));
    OnClick("Form_MakeList/Btn_Close_s", &MakeList::Close);
    OnClick("Form_MakeList2/Btn_Close_s", &MakeList::StepBack);
    OnSpend("Form_MakeList2/Btn_OK", &MakeList::OnBtnMakeUp);
    OnClick("Btn_Obtain", &MakeList::DoAskBuyMaterials);
    for (const auto& [button, step] : {std::pair{"Btn_Add", 1}, {"Btn_Dec", -1}}) {
        OnClick(button, &MakeList::ChangeQuant, step);
        // A button is dim when its step would change nothing. At a count of 1, Btn_Dec asks for
        // Allowed(0), which is 1 again; without a chosen recipe both buttons are dim.
        DimUnless::On(Child(button), [this, step] { return Allowed(Quant() + step) != Quant(); });
    }
    MakeQuantField = Child<TextInput>("Input_Num");
    if (MakeQuantField)
        MakeQuantField->onChange.Set(Action<Ref<TextInput>>::To(this, &MakeList::OnChangeMakeQuantField));
}

bool MakeList::IsOpen() const { return Form_MakeList && Form_MakeList->IsSelfActive(); }

bool MakeList::ShowsMaterials() const { return Form_MakeList2 && Form_MakeList2->IsActive(); }

// The pointer leads into CompoundList, so it must not be kept across Open, which replaces that
// list.
const COneCompoundItemRdData* MakeList::Recipe() const {
    return CompoundIdx >= 1 && CompoundIdx <= std::ssize(CompoundList) ? &CompoundList[CompoundIdx - 1]
                                                                       : nullptr;
}

// --- Recipes

bool MakeList::Open(uint16_t furniture) {
    const auto model = Manager<CUtensilManage>();
    const rdRE_Furniture& machine = model->Furniture(furniture);
    std::vector<COneCompoundItemRdData> recipes;
    if (machine.ID) DataMgrs::Compound2Data->FindUtensil(machine.ID, recipes);
    // A work platform also offers the recipes of the tools on it. Its places count from 1, and
    // those without a tool have ID 0 and are skipped.
    for (int place = 1; machine.ID == WorkPlatformID && place <= MaxUtensilContent; ++place)
        if (const uint16_t tool = model->Furniture(machine.ContentIdxAry[place]).ID)
            DataMgrs::Compound2Data->FindUtensil(tool, recipes);
    // Nothing of this view has changed yet, so a return here leaves the panels, the list and
    // m_machine as they were.
    if (recipes.empty()) return false;
    std::erase_if(recipes,
                  [](const auto& recipe) { return Items().GetOneItem(recipe.ItemId).OpenUsed == 1; });

    const auto isNear = [&](uint16_t item, int cells) {
        return model->FindFurIdxBeta(furniture, item, cells) != 0;
    };
    // The comparisons add up as 0 or 1, and the two kinds of window count once between them. Grass
    // with a flower pool and both windows near gets 2, so a recipe with MakeNum 1 is shown as x3.
    m_bonus = machine.ID != SpecFur_Grass
                  ? 0
                  : isNear(SpecFur_FlowerPool, 6) + isNear(SpecFur_Hedge, 6) +
                        (isNear(SpecFur_FrenchWindow, 6) || isNear(SpecFur_FrenchWindow2, 6));
    const auto player = QZ::InGamePlayer();
    if (machine.ID == kGasStove) {  // the tanks beside it serve the other machines, too
        player->HasGasCan = isNear(kBigGasCan, 3);
        player->HasSmallGasCan = isNear(kSmallGasCan, 3);
    }
    m_machine = furniture;

    Close();
    CompoundList = std::move(recipes);
    // The old choice would point into the new list, so it is dropped. LastFur stays, because
    // OpenMaterialMakeForm comes through here in the middle of a chain; Choose decides whether to
    // clear it.
    CompoundIdx = 0;
    SetGOActive(Form_MakeList, true);
    SetText(Form_MakeList, "Title/Label", Items().GetName(machine.ID));
    ShowRecipes();
    if (const auto view = Child<ScrollView>("Form_MakeList/Scroll View")) view->ToStart();
    return true;
}

void MakeList::ShowRecipes() {
    m_recipes.Fill(static_cast<int>(CompoundList.size()), [&](Ref<SceneObject> row, int index) {
        const COneCompoundItemRdData& recipe = CompoundList[index];
        const int made = recipe.MakeNum * (m_bonus + 1);
        FillRow(row, recipe.ItemId,
                Items().GetName(recipe.ItemId) + (made > 1 ? "x" + std::to_string(made) : ""),
                std::to_string(recipe.Timez) + " " + STR(kMinutes),
                Callback::To(this, &MakeList::Choose, index + 1, false));
        SetGOActive(row->Child("Mark"), index + 1 == CompoundIdx);
    });
}

void MakeList::Close() {
    // Asked before the panels are hidden, since IsOpen would be false afterwards. A Close while
    // the list is already closed thus leaves the info form alone.
    if (IsOpen()) Form<CUI_PopInfo>()->PopInfoClose();
    SetGOActive(Form_MakeList, false);
    SetGOActive(Form_MakeList2, false);
}

// The index counts from 1 and must lie within CompoundList, because Recipe() is dereferenced
// unchecked below. The row is marked and its info shown even if the materials then stay hidden.
void MakeList::Choose(int index, bool keepsHistory) {
    constexpr Vec2 kInfoCorner{-395, 75};
    const auto model = Manager<CUtensilManage>();
    CompoundIdx = index;
    ShowRecipes();
    SetGOActive(Form_MakeList2, false);
    if (MakeQuantField) MakeQuantField->SetValue("1");
    const COneCompoundItemRdData& recipe = *Recipe();
    Form<CUI_PopInfo>()->ShowPopMakeThingInfo(recipe.ItemId, kInfoCorner);
    // FindBluePrint itself tells the player which blueprint is needed, so nothing more has to be
    // said here.
    if (!model->FindBluePrint(recipe)) return;
    // If the same product already rests in the queue, the computer form opens in place of the
    // materials, so that order can be continued there. While the question about aborting still
    // waits, nothing opens over it.
    for (uint8_t row = 1; row <= MaxMakingThingNum; ++row)
        if (const rMakingThingData& order = model->MakingThingAry[row];
            order.Id == recipe.ItemId && !order.bMaking) {
            if (model->AsksToAbort()) return;
            return CHouseForm::Instance()->OpenComputerForm();
        }
    if (!keepsHistory) LastFur.clear();
    LastFur.push_back(recipe.ItemId);
    SetGOActive(Form_MakeList2, true);
    SetGOActive(Child("ContinueMake"), model->FindFurnitureIdx(kConveyor) != 0);
    SetText(Form_MakeList2, "Label", STR(kMaking) + Highlighted(recipe.ItemId) + STR(kNeeds));
    // With the watched values forgotten, OnFrame sees a change and fills the rows at once;
    // otherwise choosing the same recipe again could leave them as they were.
    m_shown = {};
    OnFrame();
}

// --- Materials

int MakeList::Allowed(int batches) const {
    // MostBatches has to be at least 1, as std::clamp needs its lower bound not to exceed the
    // upper one. With a most of 5, asking for 9 gives 5 and asking for 0 gives 1.
    return Recipe() ? std::clamp(batches, 1, Materials::MostBatches(*Recipe())) : 1;
}

int MakeList::Quant() const {
    // Text that isn't a number counts as 1, as does a missing field, so callers can multiply by
    // the result without a check.
    return Allowed(MakeQuantField ? ParseNumber<int>(MakeQuantField->Value()).value_or(1) : 1);
}

void MakeList::ChangeQuant(int step) {
    if (MakeQuantField) MakeQuantField->SetValue(std::to_string(Quant() + step));
}

void MakeList::OnChangeMakeQuantField() {
    // An empty field is left alone so that the player can delete the number and type another;
    // Quant takes it as 1 meanwhile. Other text is replaced by the allowed count, so 0 becomes 1.
    if (!MakeQuantField->Value().empty()) MakeQuantField->SetValue(std::to_string(Quant()));
}

Materials MakeList::CheckStuff() const { return Materials::Count(*Recipe(), Quant(), m_machine); }

void MakeList::OnFrame() {
    if (!IsOpen() || !QZ::InGamePlayer()) return;
    // The furniture may go while its panels are open; its record then has no ID, and the list
    // closes before anything is ordered from it.
    if (!Manager<CUtensilManage>()->Furniture(m_machine).ID) return Close();
    if (!Recipe() || !ShowsMaterials()) return;
    if (const Materials::Counts owned = CheckStuff().OwnThingQuant;
        m_shown.Changed(Recipe()->ItemId, Quant(), owned))
        ShowMaterials(owned);
}

void MakeList::ShowMaterials(const Materials::Counts& owned) {
    const COneCompoundItemRdData& recipe = *Recipe();
    bool canBuy = false;
    m_materials.Fill(Materials::KindsOf(recipe), [&](Ref<SceneObject> row, int index) {
        // StuffAry and the counts in owned both begin at 1, while the rows begin at 0. With 3
        // pieces each and a count of 2, owning 4 shows 4 of 6 in red.
        const auto [material, each] = recipe.StuffAry[index + 1];
        const int have = owned[index + 1], need = Quant() * each;
        canBuy = canBuy || (have < need && IsForSale(material));
        FillRow(row, material, Items().GetName(material),
                Format("[{0}]{1}[-] /{2,3} ", have < need ? "FF0000" : "00AA00", have, need) + STR(kPieces),
                Callback::To(this, &MakeList::OpenMaterialMakeForm, material));
    });
    SetGOActive(Child("Btn_Obtain"), canBuy);
    g_Func::SetLabelShow(Child<Label>("Label_QuantTime"),
                         std::to_string(Quant() * recipe.Timez) + STR(kMinutes));
}

// Goes to the machine that makes it, or to the one that makes that machine, and so on.
void MakeList::OpenMaterialMakeForm(uint16_t wanted) {
    rMachineInfo info = GetwMaterialIDIdx(wanted);
    // Each round puts the missing machine in the place of the wanted item, until a machine is
    // found in the house or none can be named. A machine met twice means that the chain runs in a
    // circle, and the set ends it there.
    for (std::set<uint16_t> missing; info.wMachineId && !info.idx; info = GetwMaterialIDIdx(wanted)) {
        if (!missing.insert(info.wMachineId).second) return;
        Tell(kMachineIsMissing, Items().GetName(info.wMachineId), Items().GetName(wanted));
        wanted = info.wMachineId;
    }
    if (!info.idx || !Open(info.idx)) return;
    // Here wanted may be a machine from the loop above and no longer the tapped material. Open
    // leaves out some recipes, so the search can fail; the list then stays open with nothing
    // chosen.
    const auto found = std::ranges::find(CompoundList, wanted, &COneCompoundItemRdData::ItemId);
    if (found == CompoundList.end()) return;
    const auto index = static_cast<int>(found - CompoundList.begin());
    if (const auto grid = Child<Grid>("Form_MakeList/Scroll View/Grid")) {
        constexpr int kRowsAbove = 2;
        grid->Layout();
        // Keeps two rows visible above the found one: index 5 scrolls down by 3 cells, and indexes
        // 0 to 2 stay at the top.
        grid->Object().GetAbove<ScrollView>()->Scroll(
            {0, grid->CellSize().y * static_cast<float>(std::max(0, index - kRowsAbove))});
    }
    Choose(index + 1, true);
}

void MakeList::StepBack() {
    SetGOActive(Form_MakeList2, false);
    if (LastFur.size() < 2) return LastFur.clear();
    const uint16_t before = LastFur[LastFur.size() - 2];
    // The last entry is the product on show, the one before it the goal. Both go, because Choose
    // adds the goal again: from A, B the list becomes empty, then A. With fewer than two entries
    // there is nowhere to return to.
    LastFur.resize(LastFur.size() - 2);
    OpenMaterialMakeForm(before);
}

// --- Orders

bool MakeList::CheckOrder() {
    const auto model = Manager<CUtensilManage>();
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (!Recipe()) return false;
    if (!IsOnPlainStorey()) return Close(), false;
    const uint16_t product = Recipe()->ItemId;
    // Decides which checks apply below: a product for the bag needs room there, any other needs a
    // picture and a free place in the house.
    const bool intoBag = items.GetFurPutKind(product) == FurPutKind_4 || items.IsCanPutInHome(product) != 0;
    // All these conditions are worked out before Refuse is called, so the null recipe has to be
    // ruled out above and can't be one of the rows.
    return !Refuse(
        {{model->isPCinHouse() && !model->FindMakingThingAryEmpty(), kQueueIsFull},
         {!model->isPCinHouse() && QZ::InGamePlayer()->MakingIdxList.size() >= MakeNum_NOPC, kThreeAtMost},
         {!CheckStuff().enough, kTooFewMaterials},
         {!items.Exists(product), Refusal::kSilently},
         {intoBag && !CThingManage::FindEmpty(product) &&
              !CThingManage::HasRoomFor(product, Quant() * Recipe()->MakeNum),
          kBagIsFull},
         {!intoBag && !items.GetLeftPicID(product), kHasNoPicture},
         {!intoBag && !model->CheckEmpty(), kHouseIsFull}});
}

void MakeList::OnBtnMakeUp() {
    const auto model = Manager<CUtensilManage>();
    const auto player = QZ::InGamePlayer();
    if (Refuse({{model->bWaitRespond.Waiting(), Refusal::kSilently},
                {player->KeepsStall(), Texts::kStallIsOpen},
                {!Recipe(), Refusal::kSilently},
                {player->isDoBathinHome, kNotInTheBath},
                {player->MakingThingIdx != 0, kIsMakingAlready},
                {player->Team.LeaderID && !player->IsMe(player->Team.LeaderID), kOnlyTheLeader}}))
        return;
    // StartMaking sends both fields as the maker, so they are cleared to make this an order
    // carried out by the player.
    player->MarkHuman = player->MarkHumanID = 0;
    if (!CheckOrder()) return;
    // Past the suggested number the order waits for a yes; SameRecipe drops the question once the
    // list closes or another recipe is chosen.
    if (!model->CheckOverSuggest(*Recipe())) return StartMaking();
    Form<CShortMsgForm>()->Ask(
        STR(kHasEnough) + Stressed(Items().GetName(Recipe()->ItemId)) + "\n" + STR(kMakeAnyway), SameRecipe(),
        Callback::To(this, &MakeList::StartMaking));
}

// Needs a chosen recipe when called. It keeps the item's id and not the pointer, since
// CompoundList may have been replaced by the time the answer comes.
Subject MakeList::SameRecipe() const {
    return [self = Ref(this), item = Recipe()->ItemId] {
        return self && self->IsOpen() && self->Recipe() && self->Recipe()->ItemId == item;
    };
}

// Can run long after the button was pressed, as the answer to a question, so recipe, blueprint and
// materials are looked up again.
void MakeList::StartMaking() {
    const auto model = Manager<CUtensilManage>();
    const auto player = QZ::InGamePlayer();
    const auto plan = Recipe() ? model->FindBluePrint(*Recipe()) : std::nullopt;
    if (!plan) return;
    const Materials materials = CheckStuff();
    if (Refuse({{!materials.enough, kTooFewMaterials}})) return;
    const uint16_t product = Recipe()->ItemId;
    // The order of these writes is the layout of the message: machine, recipe, materials,
    // blueprint, then the maker.
    const PacketText order = PacketWriter()
                                 .Write<uint16_t>(m_machine, DataMgrs::Compound2Data->FindOneIdx(product))
                                 .WriteBytes(materials.SedMsg)
                                 .Write<uint8_t>(plan->kind, plan->slot, player->MarkHuman)
                                 .Write<int32_t>(player->MarkHumanID);
    // A timed order is announced by OrderStarted when the server answers. One without time is
    // announced here, and only if bWaitRespond let it go out.
    if (Recipe()->Timez)
        Manager<CConnect>()->SedMessage(64, 1, order);
    else if (model->bWaitRespond.Send(64, 1, order))
        Tell(ClosesList(product) ? Making(product) + STR(kIsDone) : STR(kBegins) + Making(product));
    if (Recipe()->Timez || ClosesList(product)) Close();
    model->CheckCoolair();
}

bool MakeList::CheckMakeMachine() const {
    const auto model = Manager<CUtensilManage>();
    return Recipe() && (model->Furniture(m_machine).ID == Recipe()->MachineId ||
                        model->HoldsItem(m_machine, Recipe()->MachineId));
}

void MakeList::DoAskBuyMaterials() {
    if (!CheckMakeMachine()) return;
    const COneCompoundItemRdData& recipe = *Recipe();
    std::vector<std::pair<uint16_t, int>> missing;
    // The missing materials are all put into this one local grid, because each may fit alone while
    // together they don't.
    CTRE_ItemGrid bag = CThingManage::BagGrid();
    bool fits = true;
    int64_t price = 0;
    for (int i = 1; i <= Materials::KindsOf(recipe); ++i) {
        const auto [material, each] = recipe.StuffAry[i];
        // What is owned is taken off first: a count of 2 at 3 each needs 6, and with 4 owned only
        // 2 are bought.
        const int count = Quant() * each - CThingManage::GetAllQuant(material, true);
        if (count <= 0 || !IsForSale(material)) continue;
        missing.emplace_back(material, count);
        fits &= bag.AddAll(material, count);
        // Widened before multiplying so that large counts can't overflow an int. Two pieces of
        // level 10 cost 10 * 2 * 3 = 60 points.
        price += int64_t{Items().GetLevel(material)} * count * kPointsForLevel;
    }
    const int64_t points = Manager<CShoppingManager>()->SavePoint();
    if (!fits) return Tell(kBagIsFull);
    if (points < price) return Tell(STR(Texts::kTooFewPoints) + "\n" + STR(kPointsAndCost, points, price));
    if (price < 1) return;
    std::string text;
    for (const auto& [material, count] : missing)
        text += text.empty() ? STR(kBuyThese, price, Items().GetName(material), count)
                             : STR(kAndThese, Items().GetName(material), count);
    // Built now and not on the answer, so it carries the quantity for which the price was quoted,
    // even if the number field changes meanwhile.
    const PacketText request = PacketWriter().Write<uint16_t>(
        m_machine, DataMgrs::Compound2Data->FindOneIdx(recipe.ItemId), Quant());
    // If the stock changes while the question is open, the quoted counts and price no longer hold,
    // so the question lapses.
    const auto sameNeed = [this, owned = CheckStuff().OwnThingQuant] {
        return CheckStuff().OwnThingQuant == owned;
    };
    Ask(text, Both(SameRecipe(), sameNeed),
        Callback::Do(this, [request] { Manager<CConnect>()->SedMessage(64, 7, request); }));
}
