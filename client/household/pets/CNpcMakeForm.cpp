/*
 * Lists those who could do the next piece of making and hands the work to the one clicked. Makers
 * builds the candidates afresh for filling the rows and again on a click, so a row that went stale
 * is noticed. Marks run on from the player, 0, over the followers, 1 to 4, to the slots of the
 * house. A click has to pass the refusals, then it continues the waiting order or starts the
 * recipe chosen in MakeList.
 */
#include "client/household/pets/CNpcMakeForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/house/MakeList.h"
#include "client/household/ThisHouse.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/hud/NpcFace.h"
#include "client/hud/PlayerFace.h"
#include "engine/text/Label.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kFirstTitle = 1400727, kNoteFights = 1500052, kNoteRidden = 1500053, kNoteMercenary = 1500054;
constexpr int kFightingPet = 1100030, kRiddenPet = 1100029, kCannotMake = 73108, kMercenary = 72206;
constexpr int kMakesAlready = 80340, kBathes = 90265;
constexpr int kFollowers = CIdleNpcInHouseManager::kMakersBefore;

bool Is(Ref<CFollowNpc> pet, int mark) { return pet && pet->m_byIndex == mark; }

std::string NoteOf(const Cplayer& player, int mark, int npc) {
    const int text = FirstReason({{DataMgrs::NpcData->IsMercenary(npc) != 0, kNoteMercenary},
                                  {Is(player.FHorse, mark), kNoteRidden},
                                  {Is(player.m_cGoFightNpc, mark), kNoteFights}});
    return text ? STR(text) : "";
}

}  // namespace

// The page is set back before the base class shows the form. DoChangePage goes straight to
// OnAppearDo, because a way through here would undo its choice.
void CNpcMakeForm::Appear() {
    m_EPageKind = BodyPet;
    CBaseForm::Appear();
}

void CNpcMakeForm::OnCreateDo() {
    m_rows = Rows(Child("Info_player/Row"));
    OnClick("Btn_Close_s", &CBaseForm::Disappear);
    for (const char* arrow : {"Left_Arrow", "Right_Arrow"}) OnClick(arrow, &CNpcMakeForm::DoChangePage);
}

void CNpcMakeForm::DoChangePage() {
    m_EPageKind = m_EPageKind == BodyPet ? BedPet : BodyPet;
    OnAppearDo();
}

std::vector<CNpcMakeForm::Maker> CNpcMakeForm::Makers() const {
    const Cplayer& player = *QZ::InGamePlayer();
    const auto canMake = [](int npc) { return npc && !DataMgrs::NpcData->GetNpcKind(npc); };
    std::vector<Maker> makers;
    if (m_EPageKind == BodyPet) {
        makers.push_back({.name = player.Name});
        // A gap among the followers is kept: with only 1 and 3 present the marks are 1 and 3, as
        // they are compared with m_byIndex later.
        for (int follower = 1; follower <= kFollowers; ++follower)
            if (const auto pet = player.GetFollowNpc(follower); pet && canMake(pet->ID))
                makers.push_back({follower, pet->ID, pet->ModelingID(), pet->Name});
        return makers;
    }
    // In someone else's house the condition fails at once and the page stays empty. A pet in slot
    // 2 gets mark 4 + 2 = 6, and OnListClick subtracts the 4 again for its request.
    for (int slot = 1; ThisHouse::IsOwn() && slot <= CIdleNpcInHouseManager::kSlots; ++slot) {
        const auto& [bed, place, pet] = Manager<CUtensilManage>()->SIFFNpcAry[slot];
        if (canMake(pet.ID) && Manager<CIdleNpcInHouseManager>()->GetIsShowList(slot) &&
            ThisHouse::IsOnPlayersFloor(bed))
            makers.push_back({kFollowers + slot, pet.ID, pet.ModelingID(), pet.Name});
    }
    return makers;
}

void CNpcMakeForm::OnAppearDo() {
    const Cplayer& player = *QZ::InGamePlayer();
    const std::vector<Maker> makers = Makers();
    // The page's enum value, 0 or 1, is added to the text number, so the enum's order must match
    // the texts.
    SetLabelShow(Child<Label>("Title/Label"), STR(kFirstTitle + m_EPageKind));
    SetGOActive(Child("Lab_Empty"), makers.empty());
    m_rows.Fill(static_cast<int>(makers.size()), [&](Ref<SceneObject> row, int index) {
        const Maker& maker = makers[index];
        SetLabelShow(GetChildComponent<Label>(row, "Label_Name"), maker.name.Shown());
        SetLabelShow(GetChildComponent<Label>(row, "Label_Msg"), NoteOf(player, maker.mark, maker.npc));
        const auto pet = row->Child("Icon_Head"), own = row->Child("Icon_Player");
        SetGOActive(pet, maker.npc != 0);
        SetGOActive(own, maker.npc == 0);
        if (pet && maker.npc) pet->GetOrAdd<NpcFace>()->Show(maker.look);
        if (own && !maker.npc) own->GetOrAdd<PlayerFace>()->Show(player);
        // Mark and pet are handed over instead of the row's index, which could mean someone else
        // by the time of the click.
        if (const auto button = row->Get<Button>())
            button->onClick.Set(Callback::To(this, &CNpcMakeForm::OnListClick, maker.mark, maker.npc));
    });
}

void CNpcMakeForm::OnListClick(int mark, int npc) {
    Cplayer& player = *QZ::InGamePlayer();
    const auto house = Manager<CUtensilManage>();
    const auto list = MakeList::Instance();
    const auto isStillThere = [&](const Maker& maker) { return maker.mark == mark && maker.npc == npc; };
    // Both numbers must match, since another pet may have taken the same slot meanwhile. In that
    // case the list is only filled again.
    if (!list || std::ranges::none_of(Makers(), isStillThere)) return OnAppearDo();
    if (Is(player.m_cGoFightNpc, mark)) return Tell(STR(kFightingPet) + STR(kCannotMake));
    if (Is(player.FHorse, mark)) return Tell(STR(kRiddenPet) + STR(kCannotMake));

    const bool goesOn = house->NextOrder().Id && !house->NextOrder().bMaking, ofHouse = mark > kFollowers;
    // The bath and the stall don't hold back a pet of the house, and being a team member holds
    // back only the player himself, whose npc is 0.
    if (Refuse({{DataMgrs::NpcData->IsMercenary(npc) != 0, kMercenary},
                {player.UseComputer == 1, Refusal::kSilently},
                {!goesOn && !ofHouse && player.isDoBathinHome, kBathes},
                {player.MakingThingIdx != 0, kMakesAlready},
                {!npc && player.m_TeamStatus == E_TeamStatus::Member, kCannotMake},
                {goesOn && !ofHouse && player.KeepsStall(), Texts::kStallIsOpen}}))
        return;
    // The order for which it was opened may be finished. A new one is meant only while its materials show.
    if (!goesOn && !list->ShowsMaterials()) return Disappear();
    if (!(goesOn ? house->CheckNextOrder() : list->CheckOrder())) return;

    Disappear();
    house->CheckCoolair();
    // This request names the slot itself, so the player's marks stay untouched. A house pet that
    // begins a new recipe does go through the marks below.
    if (goesOn && ofHouse) return Manager<CIdleNpcInHouseManager>()->C_SSendMakeThing(mark - kFollowers);
    // Neither StartMaking nor SedContinueMaking is given the maker, so the marks have to be in
    // place before the call.
    player.MarkHuman = mark;
    player.MarkHumanID = npc;
    if (!goesOn) {
        player.Fag_UseMakeFronm = true;
        return list->StartMaking();
    }
    house->SedContinueMaking();
}
