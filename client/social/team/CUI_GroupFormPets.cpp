// The tab of the pets: each can be sent to fight or to rest, ridden, released and renamed.
#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/E_FWSType.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/fight/CFightManager.h"
#include "client/fightui/CFightUI.h"
#include "client/house/CUtensilManage.h"
#include "client/hud/NpcFace.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/TEquip.h"
#include "client/pvp/cooperate/CCooperateFightManager.h"
#include "client/social/PlayerNews.h"
#include "client/social/PlayerRow.h"
#include "client/social/team/CUI_GroupForm.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/widgets/TextInput.h"

using namespace g_Func;
using gString::STR;

namespace {

// Slots count from 1, so m_pets has five elements and the first is unused.
constexpr int kPets = 4;
constexpr uint8_t kFollowers = 15, kRelease = 2, kRename = 6, kRide = 11, kGetOff = 12;
constexpr uint8_t kFighters = 19, kGoFight = 1, kComeBack = 2;

constexpr int kFaithful = 40, kTeamChallenge = 50017;
constexpr auto kRenamable = E_FollowNpcType::None;

constexpr int kIsTraining = 1300067, kTooShyForContest = 90368, kTooShyForSiege = 1200064,
              kNotInFight = 40277, kNotAtStall = 40005, kAnotherActs = 72292;
constexpr int kFishes = 90208, kGathers = 90337, kBodyIsChanged = 60068, kFights = 60062, kDrives = 72103,
              kBathes = 90271, kKeepsStall = 90063;
constexpr int kDoesHouseWork = 1100032, kDelivers = 90217, kSearches = 1300019, kIsForSale = 90216,
              kIsRidden = 50074, kBeforeUndress = 80505, kUndress = 80506, kReallyRelease = 20372,
              kMercenary = 20376;

// Null would match when no pet fights, so the callers make sure of a pet first.
bool Fights(Ref<CFollowNpc> pet) { return pet == QZ::InGamePlayer()->m_cGoFightNpc; }
bool IsMount(const CFollowNpc& pet) { return QZ::InGamePlayer()->IsMount(pet); }

bool MayChangeFighter() { return CCooperateFightManager::CheckCanChangePet(true); }

// Also false without a player, but then without a text. The refusal needs the three conditions
// together: at home as the owner, seated, and on a piece of sport furniture.
bool CheckCanChangePetStatus() {
    const auto me = QZ::InGamePlayer();
    return me &&
           !Refuse({{Manager<CUtensilManage>()->isOwner() && me->mSitHomeIdx != 0 && me->wSportFurID != 0,
                     kIsTraining}});
}

void SendAbout(uint8_t kind, const CFollowNpc& pet) {
    Manager<CConnect>()->SedMessage(kFollowers, kind,
                                    PacketWriter().Write<uint8_t>(pet.m_byIndex).Write<int32_t>(pet.ID));
}

// What was made for one pet alone goes with it.
bool WearsSomething(const CFollowNpc& pet) {
    // The first element is left out, and the list must have at least that one. An item with a
    // non-zero AssignId doesn't hold the pet back unless it is an equipment bag.
    return std::any_of(pet.Equips.begin() + 1, pet.Equips.end(), [](const Ref<TEquip>& worn) {
        const auto items = DataMgrs::ItemData;
        return worn && worn->ID() != 0 &&
               (items->GetOneItem(worn->ID()).AssignId == 0 || items->IsEquipBag(worn->ID()));
    });
}

bool MayLeave(const CFollowNpc& pet) {
    using enum E_ExtraPetState;
    const E_ExtraPetState state = pet.ExtraState();
    if (Refuse({{QZ::IsFighting(), kNotInFight},
                {state == HouseWork, kDoesHouseWork},
                {state == Express, kDelivers},
                {state == SearchItem, kSearches},
                {state == BeSelling, kIsForSale},
                {state == BeRiding, kIsRidden}}))
        return false;
    // Tells which pet has to be undressed and returns false in one statement; the value before the
    // comma is dropped.
    if (WearsSomething(pet)) return TellOfPlayer(kBeforeUndress, pet.Name, kUndress), false;
    return true;
}

// Much may have changed while the player was asked.
void OkAssignLeaveProc(Ref<CFollowNpc> pet) {
    // The limit on changing fighters matters only if this pet is the one that fights. It is asked
    // here and not in MayLeave, so it doesn't keep the question from being put.
    if (!MayLeave(*pet) || (Fights(pet) && !MayChangeFighter())) return;
    pet->Leaves.Send(kFollowers, kRelease, PacketWriter().Write<uint8_t>(pet->m_byIndex));
}

}  // namespace

// --- What is shown

void CUI_GroupForm::LinkPets() {
    for (int slot = 1; slot <= kPets; ++slot) {
        const auto object = Child("Pet" + std::to_string(slot));
        if (!object) continue;
        // Replaces the whole row, so the name field has to be set after it. A slot without an
        // object keeps an empty row, which the other methods pass over.
        PetRow& row = m_pets[slot] = {object, object->Find("Orders")};
        // The methods share one signature, a slot and no result, which lets SwitchSubPanel stand
        // in the same table as the orders.
        for (const auto& [button, method] : {std::pair{"Btn_Release", &CUI_GroupForm::OnLeaveBtnTagUp},
                                             {"Btn_Status", &CUI_GroupForm::SwitchSubPanel},
                                             {"Btn_Fight", &CUI_GroupForm::OnAssignFightBtnTagUp},
                                             {"Btn_Rest", &CUI_GroupForm::OnAssignRestBtnTagUp},
                                             {"Btn_Ride", &CUI_GroupForm::OnAssignRideBtnTagUp}})
            OnRowClick(object, button, Callback::To(this, method, slot));
        row.name = GetChildComponent<TextInput>(object, "Input_Name");
        if (row.name)
            row.name->onSubmit.Set(Action<Ref<TextInput>>::To(this, &CUI_GroupForm::OnTagSubmitName, slot));
    }
}

void CUI_GroupForm::RefreshNpcAbout() {
    bool any = false;
    for (int slot = 1; slot <= kPets; ++slot) {
        PetRow& row = m_pets[slot];
        const auto pet = MyPetAt(slot);
        // Before the row hides: what was typed for one pet mustn't go to the next.
        const std::string name = pet ? pet->Name.Typed() : "";
        // Typing means that the field has the focus and differs from the name last seen in the
        // record. Focus alone doesn't count, so an untouched field still follows a new name.
        const bool isTyping = row.name && row.name->HasFocus() && row.name->Value() != row.named;
        // Another pet in the slot overwrites the field even during typing. A new name for the same
        // pet doesn't: if "Rex" is renamed while "Ma" stands in the focused field, "Ma" stays.
        if (row.name && (row.pet.Changed(pet) || (name != row.named && !isTyping))) row.name->SetValue(name);
        // Stored after the comparisons above, which need the name from the pass before.
        row.named = name;
        SetGOActive(row.object, static_cast<bool>(pet));
        if (!pet || !row.object) continue;
        any = true;
        // The face is built anew only when the model changes. The head is tested first, so a model
        // isn't noted as seen while there is nothing to show it on.
        if (const auto head = row.object->Find("Head"); head && row.look.Changed(pet->ModelingID()))
            head->GetOrAdd<NpcFace>()->Show(pet->ModelingID());
        ShowElement(row.object, pet->Element);
        SetRowText(row.object, "Level", std::to_string(pet->Lv));
        using enum E_AttrKind;
        for (const auto& [bar, now, most] : {std::tuple{"Hp", Hp, MaxHp}, {"Sp", Sp, MaxSp}})
            SetFill(GetChildComponent<Sprite>(row.object, bar),
                    FillOf(pet->GetAttr(now), pet->GetAttr(most)));

        const bool renamable = pet->CanGrow == kRenamable;
        if (const auto taps = row.name ? row.name->Get<Collider>() : nullptr) taps->SetEnabled(renamable);
        ShowRowPart(row.object, "Pen", renamable);
        ShowRowPart(row.object, "Editing", row.name && row.name->HasFocus());

        // Fighting goes before being ridden, so a pet that does both shows the picture for
        // fighting. Resting is what remains.
        const std::string state = Fights(pet)     ? "Btn_AssignFight_1"
                                  : IsMount(*pet) ? "Btn_AssignRide_1"
                                                  : "Btn_AssignRest_1";
        const auto status = GetChildComponent<Button>(row.object, "Btn_Status");
        // Only the beginning is compared, since the picture's name has a suffix:
        // "Btn_AssignFight_1-01" already fits "Btn_AssignFight_1". The pictures are thus set only
        // when the state has changed.
        if (status && !status->NormalPicture().starts_with(state))
            status->SetPictures(state + "-01", state + "-02", state + "-03");
    }
    ShowRowPart(m_Panel_FNpc, "Lab_Empty", !any);
}

// 0 fits no slot and folds all the orders. A slot opens its own and folds the others, and called
// again for the same slot it folds that one, too.
void CUI_GroupForm::SwitchSubPanel(int byIdx) {
    if (byIdx && Input::IsSecondTap()) return;  // a double tap only opens it
    for (int slot = 1; slot <= kPets; ++slot)
        if (const auto orders = m_pets[slot].orders)
            orders->SetActive(slot == byIdx && !orders->IsSelfActive());
}

// --- Fighting, resting and riding

Ref<CFollowNpc> CUI_GroupForm::BeginOrder(int slot) {
    // Folds the orders whatever comes of the click. Null means either that changes are refused,
    // and then the form closes, or that the slot is empty, so callers have to test it.
    SwitchSubPanel(0);
    if (CheckCanChangePetStatus()) return MyPetAt(slot);
    Disappear();
    return nullptr;
}

bool CUI_GroupForm::DoSetNpcGoFight(Ref<CFollowNpc> cNpc) {
    const auto me = QZ::InGamePlayer();
    const auto screen = CFightUI::Instance();
    // Catches the null that BeginOrder may hand on through OnAssignFightBtnTagUp. A pet that
    // already fights needs no request either, and neither case says anything.
    if (!me || !cNpc || cNpc->ID < 1 || Fights(cNpc)) return false;
    if (Refuse({{QZ::IsFighting() && screen && !screen->IsSettingPlayerAtk(), kAnotherActs},
                {me->KeepsStall(), kNotAtStall},
                {cNpc == me->DeliverFNpc, kDelivers}}))
        return false;
    // Faith of 40 is enough to skip these checks. With 39 the pet can still fight elsewhere, but
    // not in a siege, a contest or the team challenge.
    if (cNpc->Faith < kFaithful) {
        const bool challenge = Manager<CHumManage>()->CheckPlayerMissionFinished(kTeamChallenge);
        if (Refuse({{gGameRuleFunc::IsCastleWarScene(me->SceneNum()), kTooShyForSiege},
                    {challenge || IsPkField(Manager<CFightManager>()->FFWarType()), kTooShyForContest}}))
            return false;
    }
    if (!MayChangeFighter()) return false;
    Manager<CConnect>()->SedMessage(kFighters, kGoFight, PacketWriter().Write<int32_t>(cNpc->ID));
    // Getting off is a message of its own, so a pet that is ridden causes two.
    if (IsMount(*cNpc)) SendAbout(kGetOff, *cNpc);
    if (screen) screen->SendChangeFighter();
    return true;
}

void CUI_GroupForm::OnAssignFightBtnTagUp(int slot) {
    // Closes only after a request has gone out. After a refusal in DoSetNpcGoFight the form stays
    // open for another choice.
    if (DoSetNpcGoFight(BeginOrder(slot))) Disappear();
}

void CUI_GroupForm::OnAssignRestBtnTagUp(int slot) {
    const auto pet = BeginOrder(slot);
    const auto me = QZ::InGamePlayer();
    // The pet is tested first: if there is one, BeginOrder has also made sure of the player, so me
    // can be used.
    if (!pet || Refuse({{me->KeepsStall(), kNotAtStall}})) return;
    // The two states are handled one after the other, as a pet may be in both. One that already
    // rests causes no message.
    if (Fights(pet)) {
        if (!MayChangeFighter()) return;
        // Carries no pet, so it means whichever one fights. That is why it is sent only after
        // Fights has confirmed that it is this one.
        Manager<CConnect>()->SedMessage(kFighters, kComeBack);
        if (const auto screen = CFightUI::Instance()) screen->ChangeMember();
    }
    if (IsMount(*pet)) SendAbout(kGetOff, *pet);
}

void CUI_GroupForm::OnAssignRideBtnTagUp(int slot) {
    const auto pet = BeginOrder(slot);
    if (!pet) return;
    const Cplayer& me = *QZ::InGamePlayer();
    // The list is evaluated as a whole before Refuse runs, so each condition must be valid
    // whatever the others say. In a fight, riding is open only to a player whose war type is
    // War_Guest.
    if (Refuse({
            {me.isDoFishing, kFishes},
            {me.m_bisAutoGather, kGathers},
            {me.BodyOffId != 0, kBodyIsChanged},
            {QZ::IsFighting() && Manager<CFightManager>()->PlayerWarType() != E_WarType::War_Guest, kFights},
            {me.isTrafficTool() == E_TrafficUse::Use, kDrives},
            {me.isDoBathinHome, kBathes},
            {me.KeepsStall(), kKeepsStall},
            {pet == me.DeliverFNpc, kDelivers},
        }))
        return;
    // The fighter is called back before the request to ride goes out. If it may not be changed
    // now, neither message is sent and the form stays open.
    if (Fights(pet)) {
        if (!MayChangeFighter()) return;
        Manager<CConnect>()->SedMessage(kFighters, kComeBack);
    }
    SendAbout(kRide, *pet);
    Disappear();
}

// --- Releasing and renaming

void CUI_GroupForm::OnLeaveBtnTagUp(int slot) {
    const auto pet = MyPetAt(slot);
    if (!pet || !MayLeave(*pet)) return;
    const std::string kind = DataMgrs::NpcData->IsMercenary(pet->ID) ? "#R" + STR(kMercenary) + "/#R" : "";
    // Describes what the question is about: the same pet in the same slot with the same id. The id
    // is copied when the question is put, so a record that has since been given another id no
    // longer fits.
    const Subject samePet = [pet, slot, npc = pet->ID] {
        return pet && pet == MyPetAt(slot) && pet->ID == npc;
    };
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->SetTalkingHuman(pet, false);
    box->Ask(STR(kReallyRelease) + kind + pet->Name.Shown() + "?", samePet,
             Callback::Do(this, [pet] { OkAssignLeaveProc(pet); }));
}

void CUI_GroupForm::OnTagSubmitName(int slot) {
    const auto pet = MyPetAt(slot);
    const auto input = m_pets[slot].name;
    if (!pet) return;
    // The name is compared both as typed and trimmed. With "Rex" as the old name, " Rex " counts
    // as unchanged and the field goes back to "Rex".
    const std::string name(Trim(input->Value())), before = pet->Name.Typed();
    const PacketText bytes = GTransWordsFunc::ToLocalStr(name, true);
    const bool canBeSent = !bytes.bytes.empty() && gGameRuleFunc::IsTalkValidStr(name);
    // Refuse comes last, so an unchanged or empty name is put back without a text. Only a name
    // that can't be converted or isn't allowed is answered with one.
    if (input->Value() == before || name == before || name.empty() ||
        Refuse({{!canBeSent, Texts::kForbiddenWord}}))
        return input->SetValue(before);
    // The field keeps the new name while the record still has the old one, because RefreshNpcAbout
    // writes only when the pet or its recorded name changes.
    Manager<CConnect>()->SedMessage(kFollowers, kRename,
                                    PacketWriter().Write<uint8_t>(pet->m_byIndex).WriteBytes(bytes));
}
