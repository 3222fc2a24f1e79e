/*
 * Lets the player lock one pet on each of two pages, then sends both places and the tool's slot to
 * the server. StepPet changes the pet of an unlocked page, DoLockPet checks it and fixes it there,
 * and OnFrame redraws a page when its card or lock changes. DoAskConfirm puts the question, and
 * DoConfirm checks everything again before sending, because fights, pets and items can change
 * while the question stands open.
 */
#include "client/growth/CUI_PetvaryForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThingManage.h"

static const TypeName<CUI_PetvaryForm> kName;

namespace {

constexpr int kPlaces = 4;
constexpr int kItFights = 1400721, kItIsRidden = 1400722, kItGrows = 1400723, kWrongGenus = 1400724,
              kLockedAlready = 1400725, kLockBoth = 1400731, kReally = 1400732, kWearsSomething = 1400734,
              kToolGone = 2480002;
constexpr int kGrowthPetsThatVary[] = {17914, 31036, 17454};  // they may take a look, but give none

std::string PathOf(int page, const char* part = "") { return Format("Pet{0}", page + 1) + part; }

}  // namespace

void CUI_PetvaryForm::Open(int toolSlot) {
    // A question left from an earlier opening was about other pets. The pages are emptied before
    // Appear, since appearing draws them at once.
    m_question.Withdraw();
    m_pages = {};
    m_tool = ChosenThing(toolSlot);
    Appear();
}

void CUI_PetvaryForm::OnCreateDo() {
    m_shown = {};
    OnClick("Btn_Close_s", &CUI_PetvaryForm::Disappear);
    OnClick("btn_vary", &CUI_PetvaryForm::DoAskConfirm);
    for (int page = 0; page < C_PageCount; ++page) {
        for (const auto& [arrow, step] : {std::pair{"LeftArrow", -1}, {"RightArrow", 1}}) {
            const std::string button = PathOf(page, "/Btn_Change/Btn_") + arrow;
            OnClick(button, &CUI_PetvaryForm::StepPet, page, step);
            // The condition is asked again later, after the loop has ended, so page is captured by
            // value.
            DimUnless::On(Child(button), [this, page] { return !m_pages[page].isLocked; });
        }
        OnClick(PathOf(page, "/Btn_Change/btn_lock"), &CUI_PetvaryForm::DoLockPet, page);
        OnClick(PathOf(page, "/Btn_Change/btn_remove"), &CUI_PetvaryForm::DoUnLockPet, page);
    }
}

void CUI_PetvaryForm::AfterShowStateChange() {
    if (Visible()) return;
    m_question.Withdraw();
    m_pages = {};
    m_tool = {};
}

void CUI_PetvaryForm::OnFrame() {
    if (!Visible() || !FShowObj()) return;
    for (int page = 0; page < C_PageCount; ++page) {
        // The whole page is reset, so a lock does not outlast the pet it was set on.
        if (m_pages[page].pet.HasLeft()) m_pages[page] = {};
        const bool isLocked = m_pages[page].isLocked;
        PetCard card;
        if (const auto pet = m_pages[page].pet.Pet())
            card = {static_cast<uint16_t>(pet->ID), pet->ModelingID(), pet->Name, pet->Lv, pet->Element};
        // Without a pet the card keeps its defaults, so an emptied page is drawn once as empty and
        // its lock button cannot be used.
        if (!m_shown[page].Changed(card, isLocked)) continue;
        card.ShowOn(Child(PathOf(page)));
        g_Func::SetGOActive(Child(PathOf(page, "/Role_rivet/Red")), isLocked);
        g_Func::SetGOActive(Child(PathOf(page, "/Btn_Change/btn_lock")), !isLocked);
        if (const auto lock = Child<Button>(PathOf(page, "/Btn_Change/btn_lock")))
            lock->SetUsable(card.npc != 0);
        g_Func::SetGOActive(Child(PathOf(page, "/Btn_Change/btn_remove")), isLocked);
    }
}

// Page::Locked gives 0 for an unlocked page, so ask only with a real place: 0 would match every
// page that is not locked.
bool CUI_PetvaryForm::IsLocked(int place) const { return std::ranges::count(m_pages, place, &Page::Locked); }

void CUI_PetvaryForm::StepPet(int page, int step) {
    if (m_pages[page].isLocked) return;
    int place = m_pages[page].pet.Place();
    // Places run from 1 to 4 and wrap: 4 and a step of 1 give 5, which becomes 1. Four tries come
    // back to the starting place at the latest, and if no place fits the page stays as it was.
    for (int tries = 0; tries < kPlaces; ++tries) {
        place += step;
        place = place < 1 ? kPlaces : place > kPlaces ? 1 : place;
        const ChosenPet next(place);
        if (!next || IsLocked(place) || DataMgrs::NpcData->GetNpcKind(next.Pet()->ID) != 1) continue;
        m_pages[page].pet = next;
        return;
    }
}

// The page must have a pet, which both callers make sure of first. The first reason that holds is
// the one told.
int CUI_PetvaryForm::WhyNot(int page) const {
    const auto me = QZ::InGamePlayer();
    const auto pet = m_pages[page].pet.Pet();
    const COneNpcData& kind = DataMgrs::NpcData->FindOne(pet->ID);
    // A kind with a GrowKey is refused, except for the listed ones on the page of the pet that
    // stays.
    const bool mayGrow = page == C_ValuePetIdx && std::ranges::count(kGrowthPetsThatVary, pet->ID);
    constexpr int kItDelivers = 1400720;
    return FirstReason({{pet == me->DeliverFNpc, kItDelivers},
                        {pet == me->m_cGoFightNpc, kItFights},
                        {pet == me->FHorse, kItIsRidden},
                        {kind.GrowKey && !mayGrow, kItGrows},
                        {kind.GenusKind == 1 || kind.GenusKind == 2, kWrongGenus}});
}

void CUI_PetvaryForm::DoLockPet(int page) {
    Page& shown = m_pages[page];
    if (!shown.pet) return;
    if (const int text = WhyNot(page)) return Tell(text);
    // StepPet skips only locked pets, so both pages can show the same pet while neither is locked.
    // The second lock is stopped here.
    if (IsLocked(shown.pet.Place())) return Tell(kLockedAlready);
    shown.isLocked = true;
}

void CUI_PetvaryForm::DoUnLockPet(int page) {
    // The open question was about both locked pets, so it goes when either is released.
    m_question.Withdraw();
    m_pages[page].isLocked = false;
}

void CUI_PetvaryForm::DoAskConfirm() {
    // The pages are copied, so the question watches the two pets it was asked about, whatever the
    // form shows later.
    const auto bothStay = [pages = m_pages] { return !pages[0].pet.HasLeft() && !pages[1].pet.HasLeft(); };
    m_question = Ask(gString::STR(kReally), bothStay, Callback::To(this, &CUI_PetvaryForm::DoConfirm));
}

void CUI_PetvaryForm::DoConfirm() {
    const Page &model = m_pages[C_ModelingPetIdx], &value = m_pages[C_ValuePetIdx];
    if (Refuse({{QZ::IsFighting(), Texts::kNotWhileFighting}, {!m_tool, kToolGone}}) ||
        !CThingManage::CheckFree(m_tool.Slot()))
        return;
    // This must come before WhyNot, which reads the pet of each page.
    if (!model.Locked() || !value.Locked()) return Tell(kLockBoth);
    for (int page = 0; page < C_PageCount; ++page)
        if (const int text = WhyNot(page)) return Tell(text);
    if (model.pet.WearsSomething()) return Tell(kWearsSomething);
    // Three bytes in this order: the tool's slot, the place of the pet whose look is taken, the
    // place of the one that stays.
    Manager<CConnect>()->SedMessage(
        188, 1, PacketWriter().Write<uint8_t>(m_tool.Slot(), model.Locked(), value.Locked()));
    Disappear();
}
