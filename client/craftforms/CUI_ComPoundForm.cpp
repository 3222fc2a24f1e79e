/*
 * Mixes things of the bag that are laid on a table. Choose lays a thing down or takes it off; the
 * button leads through CheckClickUse and OnCompound, with their questions, to ConformToMixThing,
 * which sends the slots and empties the table. RevMixMsg notes the new item and its cells, and
 * OnFrame starts its flight from the pot once the lid is open. MixThingId and m_awaited hold that
 * state between the calls, and EndFlight clears both. SelectCompSkIdx picks the request that is
 * sent.
 */
#include "client/craftforms/CUI_ComPoundForm.h"

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/COneItemData.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CShortMsgForm.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "engine/input/Input.h"
#include "engine/widgets/Motion.h"
#include "engine/widgets/SpriteAnimation.h"

using gGameSysConst::C_SystemFlag_ShowAskQuant;
using gString::STR;

namespace {

const MainButton<CUI_ComPoundForm> kButton("Btn_BackGround_2/Btn_3");

constexpr int kNotHere = 81251, kInlaid = 81255, kSparIsLost = 81258;
constexpr int Prison_SceneNum = 10004;
// Steam rises before this frame, and the new item may fly from it on.
constexpr int kLidOpens = 14;  // a frame of the pot
constexpr float kFlightSpeed = 300;

// Levels count from 1 and rows from 0, so the middle level, 2, takes row 1 and sends request 87.
constexpr struct {
    int name;
    uint8_t request;
} kLevels[] = {{1950027, 14}, {1950028, 87}, {1950029, 101}};
constexpr uint8_t kSpecialRequest = 115;

}  // namespace

void CUI_ComPoundForm::OpenWithSpar(int slot) {
    Appear();
    Choose(slot);
}

void CUI_ComPoundForm::OnCreateDo() {
    m_bag = CreateBench(/*canDrag=*/true);
    if (m_bag) m_bag->asksBySwitch = true;
    for (int place = 0; ItemSlot & slot : CompoundItemAry)
        if (const Cell cell = ShowIn(Format("Material{0}", ++place), slot)) {
            // The capture refers to the element of CompoundItemAry itself, so it still holds after
            // the loop has ended.
            cell->onTap = Action<Cell>::Do(this, [&slot] { slot.Release(); });
            cell->OnDropFromBag(Action<int>::To(this, &CUI_ComPoundForm::Choose));
        }
    SprAnimation = Child<SpriteAnimation>("BoxSprite");
    if (SprAnimation) SprAnimation->SetBackToFirst(true);
    FlyItem = Child<Sprite>("FlyItem");
    m_steam = Child("Steam");
    m_tick = Child("Btn_CheckBox/Mark");
    OnSpend("Btn_Compound", &CUI_ComPoundForm::CheckClickUse);
    OnClick("Btn_CheckBox", &CUI_ComPoundForm::DoCheck);
    OnClick("Btn_Change", &CUI_ComPoundForm::ShowLevels, true);
    for (const Level level : {CompSk_Low, CompSk_Middle, CompSk_High}) {
        const std::string button = Format("Btn_Lv{0}", int{level});
        OnClick(button, &CUI_ComPoundForm::ChooseCompoundLv, level);
        SetText(button + "/Label", STR(kLevels[level - 1].name));
    }
}

void CUI_ComPoundForm::OnAppearDo() {
    g_Func::SetGOActive(Child("CompoundLevel"), BestLevel() > CompSk_Low);
    // With the middle level as the best, the list is shifted by 40 * (3 - 2) = 40 and the frame is
    // 40 * 2 + 26 = 106 high; with the high level it is 0 and 146.
    constexpr int kStep = 40, kMargins = 26;  // the best level stands on top
    g_Func::SetGOActive(Child("Btn_Lv3"), BestLevel() == CompSk_High);
    if (const auto levels = Child("Levels"))
        levels->SetPosition({0, kStep * float(CompSk_High - BestLevel()), 0});
    if (const auto frame = Child<Sprite>("Frame")) frame->SetHeight(kStep * BestLevel() + kMargins);
    // Chosen anew even if it is the same level, which writes the label, closes the list and checks
    // the level against the player's skills.
    ChooseCompoundLv(SelectCompSkIdx);
}

void CUI_ComPoundForm::OnClose() {
    SelectCompSkIdx = CompSk_Low;
    EndFlight();
    if (!SprAnimation) return;
    // Restart goes back to the beginning but also plays, hence the Pause after it.
    SprAnimation->Restart();
    SprAnimation->Pause();
}

void CUI_ComPoundForm::DoCheck() {
    Manager<CSystemFlagManager>()->SwitchFlag(C_SystemFlag_ShowAskQuant);
    Form<CUI_ThrowOrDropNumForm>()->Disappear();
}

// --- Levels

// The high skill is worth nothing without the middle one.
CUI_ComPoundForm::Level CUI_ComPoundForm::BestLevel() {
    const auto player = QZ::InGamePlayer();
    if (!player || !player->GetSkillLv(gSkillConst::C_Skill_Alchemy2)) return CompSk_Low;
    return player->GetSkillLv(gSkillConst::C_Skill_Alchemy3) ? CompSk_High : CompSk_Middle;
}

void CUI_ComPoundForm::ShowLevels(bool shown) { g_Func::SetGOActive(Child("ChangeForm"), shown); }

void CUI_ComPoundForm::ChooseCompoundLv(Level level) {
    // A level beyond the player's skills falls back to the low one and not to his best: asking for
    // the high one with only the middle one learnt gives the low.
    SelectCompSkIdx = level <= BestLevel() ? level : CompSk_Low;
    SetText("Btn_Change/Label", STR(kLevels[SelectCompSkIdx - 1].name));
    ShowLevels(false);
}

// --- The table

void CUI_ComPoundForm::Choose(int slot) {
    const uint16_t id = CThingManage::IdAt(slot);
    if (!id) return;
    // Choosing a thing that lies on the table already takes it off.
    for (ItemSlot& place : CompoundItemAry)
        if (place.Slot() == slot) return place.Release();
    if (const std::string why = CraftRules::WhyNotCompound(id); !why.empty()) return Tell(why);
    if (!CThingManage::CheckFree(slot)) return;
    // A place whose slot is 0 is free. When none is left, the choice has no effect.
    const auto free = std::ranges::find(CompoundItemAry, 0, &ItemSlot::Slot);
    // Several are laid in a row, and the box would stand over the next ones.
    if (free != CompoundItemAry.end() && free->Put(slot)) CloseItemBox();
}

// Has an entry for each place, empty ones too, whereas LaidThings leaves those out. The verdicts
// of CraftRules are made from this one.
CraftRules::CompoundTable CUI_ComPoundForm::Table() const {
    CraftRules::CompoundTable table;
    std::ranges::transform(CompoundItemAry, table.begin(), &ItemSlot::Thing);
    return table;
}

CraftForm::Things CUI_ComPoundForm::LaidThings() const {
    Things things;
    for (const ItemSlot& place : CompoundItemAry)
        if (place) things.push_back(place.Thing());
    return things;
}

void CUI_ComPoundForm::ClearMixItem() {
    for (ItemSlot& place : CompoundItemAry) place.Release();
}

// The player is told why not, and a mix that can't be is cleared away.
bool CUI_ComPoundForm::CheckTable(const CraftRules::CompoundVerdict& verdict) {
    // Checked before the verdict, so in this scene the table keeps its things even if the mix is
    // impossible.
    if (QZ::InGamePlayer()->SceneNum() == Prison_SceneNum) return Tell(kNotHere), false;
    if (verdict.clearsTable) ClearMixItem();
    if (!verdict.refusal.empty()) Tell(verdict.refusal);
    return verdict.refusal.empty();
}

void CUI_ComPoundForm::CheckClickUse() {
    if (!CheckTable(CraftRules::JudgeCompound(Table()))) return;
    const auto inlaid = CraftRules::InlayTarget(Table());
    const auto place = std::ranges::find(CompoundItemAry, inlaid, &ItemSlot::Thing);
    // The place is read only if there is a target, as the search for none may end on an empty
    // place or past the last one. Slot 0 is passed in that case.
    AskIfItBinds(inlaid ? place->Slot() : 0, LaidThings(), Callback::To(this, &CUI_ComPoundForm::OnCompound));
}

void CUI_ComPoundForm::OnCompound() {
    // Judged anew, because the table may have changed while a question stood open.
    const auto verdict = CraftRules::JudgeCompound(Table());
    if (!CheckTable(verdict)) return;
    const auto send = Callback::To(this, &CUI_ComPoundForm::ConformToMixThing, verdict.isSpecial);
    if (!verdict.losesSpar) return send();
    CloseItemBox();
    const Things laid = LaidThings();
    // The condition holds its own copy of what lay there when the question was asked, and compares
    // the table with it, order included.
    Form<CShortMsgForm>()->Ask(STR(kSparIsLost),
                               Both(AsTheyLie(laid), [this, laid] { return LaidThings() == laid; }), send);
}

void CUI_ComPoundForm::ConformToMixThing(bool isSpecial) {
    // The slots are gathered before ClearMixItem, which makes the places forget them.
    std::vector<int> slots;
    for (const ItemSlot& place : CompoundItemAry)
        if (place) slots.push_back(place.Slot());
    // The count comes first and then the slots, a byte each: things from slots 5 and 12 are sent
    // as 2, 5, 12.
    PacketWriter out = PacketWriter().Write<uint8_t>(slots.size());
    for (const int slot : slots) out.Write<uint8_t>(slot);
    // A flight from the last mix is ended before the pot starts anew, so that its item is not
    // mistaken for the coming one.
    EndFlight();
    if (SprAnimation) SprAnimation->Restart();
    ClearMixItem();
    CloseItemBox();
    // A special mix has its own request, whatever level is chosen.
    SendTaking(slots, 23, isSpecial ? kSpecialRequest : kLevels[SelectCompSkIdx - 1].request, out, kHoldsAll);
}

// --- Results. The items themselves come and go by the bag's messages. What lies on the table by now was
// laid there for the next try.

void CUI_ComPoundForm::RevMixMsg(PacketReader& in) {
    constexpr size_t kEntryBytes = 4;
    EndFlight();
    // An entry is two bytes of item, one that is skipped and one of slot. A rest shorter than that
    // ends the loop, and a hidden form reads nothing.
    while (Visible() && m_bag && in.Left() >= kEntryBytes) {
        const auto item = in.Read<uint16_t>();
        in.Skip(1);
        const Cell cell = m_bag->At(in.Read<uint8_t>());
        // All four bytes have been read by now, so the next entry is still found in its place.
        if (!item || !cell) continue;
        // With several entries the last one wins: its item is the one that flies, to the cell
        // added last. The other cells just wait with it.
        MixThingId = item;
        cell->SetReferenceThing(nullptr);
        m_awaited.push_back(cell);
    }
}

void CUI_ComPoundForm::RevMagciSparInlay(PacketReader& in) {
    CThing& piece = NamedThing(in.Read<uint8_t>());
    piece.KeepAll();
    // Stored before the message is put together, which takes the spar's name by this id.
    piece.MagicSparId = in.Read<uint16_t>();
    Tell(std::string(DataOf(piece.MagicSparId).Name) + STR(kInlaid) + "[ " + piece.Name() + " ]");
}

void CUI_ComPoundForm::OnFrame() {
    if (!Visible()) return;
    // A press on nothing at all closes the list as well as one on something outside it.
    if (const Ref<SceneObject> list = Child("CompoundLevel"), pressed = Input::Pressed();
        Input::PressedNow() && list && !(pressed && pressed->IsBelow(*list)))
        ShowLevels(false);  // it lies over the bag
    // Without an animation, or with one that has stopped, nothing boils and a waiting item flies
    // at once.
    const bool boils = SprAnimation && SprAnimation->IsPlaying() && !SprAnimation->Frames().empty() &&
                       SprAnimation->Index() < kLidOpens;
    g_Func::SetGOActive(m_steam, boils);
    g_Func::SetGOActive(m_tick, Manager<CSystemFlagManager>()->IsOn(C_SystemFlag_ShowAskQuant));
    if (MixThingId && !boils) StartFlight();  // also when the answer comes after the pot has opened
}

void CUI_ComPoundForm::StartFlight() {
    // There is a last cell whenever MixThingId is set, since RevMixMsg sets the two together and
    // EndFlight clears them together. Whoever sets one alone would break this.
    const Cell goal = m_awaited.back();
    if (!FlyItem || !SprAnimation || !goal) return EndFlight();
    SceneObject& flying = FlyItem->Object();
    // Positions are set relative to the parent of the flying sprite, so the world positions of pot
    // and cell are converted first.
    const auto placeOf = [&](const SceneObject& object) -> Vec3 {
        return flying.Parent()->FromWorld(object.WorldPosition().XY());
    };
    const Vec3 start = placeOf(SprAnimation->Object());
    flying.SetPosition(start);
    flying.SetActive(true);
    // Taking the id out here keeps OnFrame from starting the flight again in the next frame.
    // m_awaited stays filled until the landing.
    ShowItemIcon(FlyItem, std::exchange(MixThingId, 0), CTCY_EquipImage::kSide * 5 / 6);
    Motion::Path(&flying, {start, placeOf(goal->Object())}, kFlightSpeed,
                 Callback::To(this, &CUI_ComPoundForm::EndFlight));
}

// Ends a flight that has landed, is cut short or never began, so it may be called at any time. The
// waiting cells get their source reset here, which is why each path that drops a result has to
// come through it.
void CUI_ComPoundForm::EndFlight() {
    MixThingId = 0;
    // The list is emptied before its cells are touched, and a cell that is gone by now is passed
    // over.
    for (const Cell& cell : std::exchange(m_awaited, {}))
        if (cell) cell->SetSource({});
    if (FlyItem) Motion::Stop(&FlyItem->Object());
    g_Func::SetGOActive(FlyItem, false);
}
