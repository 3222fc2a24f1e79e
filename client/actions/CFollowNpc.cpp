/*
 * Holds a pet's record on the client: whom it follows, its name, attributes, skills and worn
 * items. OnCreate fills the equipment slots and DoFNpcInit sets the master; the numbers then come
 * from the NPC table through SetFNpcParam, or one at a time through SetAttr, which also adjusts
 * what depends on the one just set. Its figure, m_cNpcShow, may be absent, so the record is
 * changed first and the figure is touched where there is one.
 */
#include "client/actions/CFollowNpc.h"

#include <algorithm>

#include "client/actions/CNpcAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/CombatValues.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/SkillNews.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/TEquip.h"
#include "engine/text/Label.h"

namespace {

using Kind = E_AttrKind;

constexpr uint8_t kFirstFaith = 60;
constexpr int kFaithRose = 50064, kFaithFell = 50065;

// One table for each width of field, so that SetAttr can narrow the number to the type it is
// stored in. GetAttr reads through the same pairs.
constexpr std::pair<Kind, uint8_t CFollowNpc::*> kBytes[] = {
    {Kind::Element, &CFollowNpc::Element}, {Kind::Lv, &CFollowNpc::Lv}, {Kind::Degree, &CFollowNpc::Degree}};
constexpr std::pair<Kind, uint16_t CFollowNpc::*> kWords[] = {{Kind::Int, &CFollowNpc::Int},
                                                              {Kind::Str, &CFollowNpc::Stg},
                                                              {Kind::Con, &CFollowNpc::Con},
                                                              {Kind::Agi, &CFollowNpc::Agi},
                                                              {Kind::Wis, &CFollowNpc::Wis}};
constexpr std::pair<Kind, int32_t CFollowNpc::*> kInts[] = {{Kind::Hp, &CFollowNpc::HP},
                                                            {Kind::Sp, &CFollowNpc::SP},
                                                            {Kind::Exp, &CFollowNpc::Exp},
                                                            {Kind::MaxHp, &CFollowNpc::m_iMaxHP},
                                                            {Kind::MaxSp, &CFollowNpc::m_iMaxSP}};
// SetAttr and SetFNpcCalParam write these fields, but GetAttr doesn't read them: it computes the
// value anew, which may differ from what the server last sent.
constexpr std::pair<Kind, uint16_t CFollowNpc::*> kDerived[] = {{Kind::Atk, &CFollowNpc::Atk},
                                                                {Kind::Def, &CFollowNpc::Def},
                                                                {Kind::MAtk, &CFollowNpc::MAtk},
                                                                {Kind::MDef, &CFollowNpc::MDef},
                                                                {Kind::Spd, &CFollowNpc::Spd}};

int MaxHpOf(const CFollowNpc& pet) {
    return gGameRuleFunc::CalcMaxHp(pet.TrueLv(), pet.Con, pet.EMHpEx, 0, 0);
}
int MaxSpOf(const CFollowNpc& pet) {
    return gGameRuleFunc::CalcMaxSp(pet.TrueLv(), pet.Wis, pet.EMSpEx, 0, 0);
}

// Equips has 7 places so that a slot's number is its index; place 0 is filled but refused here.
bool IsSlot(int slot) { return slot >= 1 && slot <= 6; }

}  // namespace

// Gives all 7 places a record, so the other methods can use Equips[slot] without a null check.
// Taking an item off clears its record and leaves it in place.
void CFollowNpc::OnCreate() {
    Hum_Kind = E_HumKind::FollowNpc;
    for (uint8_t slot = 0; slot < Equips.size(); ++slot) {
        Equips[slot] = Record::Make<TEquip>();
        Equips[slot]->DoEquipInit(slot);
    }
}

void CFollowNpc::OnDestroy() {
    g_Func::DestroyAll(Equips);
    DropFigure();
}

void CFollowNpc::DoFNpcInit(uint8_t byIdx, Ref<CBasePlayer> cMaster, uint8_t byFollowNpcNum) {
    m_byIndex = byIdx;
    m_cMaster = cMaster;
    PosOrder = byFollowNpcNum;
}

int CFollowNpc::MasterID() const { return m_cMaster ? m_cMaster->ID() : 0; }

// The first match wins: a pet that is for sale and also works in the house counts as HouseWork.
// For that work both place and ID must agree, since a place alone could belong to another pet by
// now.
E_ExtraPetState CFollowNpc::ExtraState() const {
    using enum E_ExtraPetState;
    const auto me = QZ::InGamePlayer();
    if (!me || m_cMaster != me) return None;
    if (me->MakingThingIdx && me->MarkHuman == m_byIndex && me->MarkHumanID == ID) return HouseWork;
    if (me->DeliverFNpc.Get() == this) return Express;
    if (isStall) return BeSelling;
    return me->IsMount(*this) ? BeRiding : None;
}

// One without a name of its own may come with that of its kind, whose marks are colours.
void CFollowNpc::SetName(GivenName name) {
    const std::string kind = DataMgrs::NpcData->GetName(ID);
    // The comparison uses the kind's name with its marks still in it; only then are they stripped.
    Name = name.empty() || name == GivenName(kind) ? GivenName(StripMarks(kind)) : std::move(name);
    if (m_cNpcShow) m_cNpcShow->SetRoleName(Name, Hum_Kind);
}

void CFollowNpc::SetLook(int npc, uint16_t modeling) {
    if (ID == npc && m_wModelingID == modeling) return;
    // A pet that turns into another kind doesn't keep its name: given stays empty, and the name is
    // whatever LoadFromNpcID leaves.
    const GivenName given = ID == npc ? Name : GivenName();
    m_wModelingID = modeling;
    LoadFromNpcID(npc);
    if (!given.empty()) Name = given;
    DropFigure();
}

// --- Attributes

int CFollowNpc::TrueLv() const { return gGameRuleFunc::CalcTrueLv(Lv, Degree); }

int CFollowNpc::GetAttr(E_AttrKind kind) const {
    if (const auto field = FieldOf(kBytes, kind)) return this->*field;
    if (const auto field = FieldOf(kWords, kind)) return this->*field;
    if (const auto field = FieldOf(kInts, kind)) return this->*field;
    if (kind == Kind::Job) return static_cast<int>(Job);
    if (kind == Kind::TrueLv) return TrueLv();
    // What no stored field answers is worked out from the present level, attributes and bonuses.
    return CombatValue(
        kind,
        {TrueLv(), Element, Job, {Stg, Con, Int, Wis, Agi}, {EAtkEx, EDefEx, EMAtkEx, EMDefEx, ESpdEx}});
}

// Works in two steps: the tables store the plain number, then the switch corrects it or updates
// what depends on it. By then Lv is already overwritten, which is why the old level is saved
// first.
void CFollowNpc::SetAttr(E_AttrKind kind, int Num, int iAttrParam) {
    const uint8_t levelBefore = Lv;
    if (const auto field = FieldOf(kBytes, kind)) this->*field = static_cast<uint8_t>(Num);
    if (const auto field = FieldOf(kWords, kind)) this->*field = static_cast<uint16_t>(Num);
    if (const auto field = FieldOf(kDerived, kind)) this->*field = static_cast<uint16_t>(Num);
    if (const auto field = FieldOf(kInts, kind)) this->*field = Num;
    SetBonus(kind, Num);

    switch (kind) {
        case Kind::Hp:
            // Replaces the raw number stored above. With a maximum of 500, 620 becomes 500 and -5
            // becomes 0. The maximum has to arrive first: while it is 0, health is cut to 0 too.
            HP = std::min(std::max(Num, 0), m_iMaxHP);
            return CAutoPlayManager::EatAnswered();
        case Kind::Sp:
            SP = std::min(std::max(Num, 0), m_iMaxSP);
            return CAutoPlayManager::EatAnswered();
        case Kind::MaxHp:
            // A lower maximum pulls health down with it; a higher one leaves health as it is.
            HP = std::min(HP, m_iMaxHP);
            return;
        case Kind::MaxSp:
            // The number wraps at 65536, so 70000 is kept as 4464.
            m_iMaxSP = static_cast<uint16_t>(Num);  // as wide as spirit is in every other message
            SP = std::min(SP, m_iMaxSP);
            return;
        case Kind::Job:
            Job = static_cast<E_CareerType>(static_cast<uint8_t>(Num));
            return;
        case Kind::Lv:
            // Starts again from 0 only on a real rise, and only for the pet its master has out to
            // fight.
            if (Lv > levelBefore && m_cMaster && m_cMaster->m_cGoFightNpc.Get() == this) SportExp = 0;
            return CalcMaxHpSp();
        case Kind::EMHp:
            m_iMaxHP = MaxHpOf(*this);
            return;
        case Kind::Wis:
        case Kind::EMSp:
            m_iMaxSP = MaxSpOf(*this);
            return;
        case Kind::Faith:
            // Faith is in none of the tables, so the old value is still there for ChangeFaith to
            // compare with.
            return ChangeFaith(static_cast<uint8_t>(Num));
        case Kind::Skill: {
            // A skill that it doesn't have goes to the place 0, which nothing shows.
            rdSkillInfo& skill = Skills.at(DataMgrs::NpcData->FindNpcSkill(ID, iAttrParam));
            // Taken before SetLv, because skill is a reference and would already show the new
            // level.
            const int before = skill.Lv;
            skill.SetLv(Num);
            return TellSkillRise(static_cast<uint16_t>(iAttrParam), before, Num);
        }
        case Kind::SkillExp:
            // Unlike a level, experience for a skill the pet doesn't have is dropped, not put in
            // place 0.
            if (const int place = DataMgrs::NpcData->FindNpcSkill(ID, iAttrParam)) Skills.at(place).Exp = Num;
            return;
        default:
            return;
    }
}

void CFollowNpc::ChangeFaith(uint8_t faith) {
    // Stores the new value and yields the difference from the old: 60 to 55 gives -5, told as a
    // fall of 5. During a fight the value still changes, but silently.
    const int change = faith - std::exchange(Faith, faith);
    if (change != 0 && !QZ::IsFighting())
        Tell(Name.Shown() + gString::STR(change > 0 ? kFaithRose : kFaithFell) +
             std::to_string(std::abs(change)));
}

void CFollowNpc::SetFNpcParam() {
    const COneNpcData& npc = DataMgrs::NpcData->FindOne(ID);
    // A kind the table doesn't know leaves the pet untouched.
    if (npc.ID == 0) return;
    Element = npc.Element;
    SkillPot = 0;
    Lv = 1;
    // Degree and Job aren't set in this method, yet they enter the values computed here, so they
    // must be right before the call.
    Exp = gGameRuleFunc::GetUpExp(1, Degree);
    std::tie(Int, Stg, Con, Agi, Wis) = std::tie(npc.Int, npc.Stg, npc.Con, npc.Agi, npc.Wis);
    Die = 0;
    Faith = kFirstFaith;
    // A place for which the table names a skill starts at level 1, the others at 0; place 0 is
    // left alone.
    for (size_t i = 1; i < Skills.size(); ++i) Skills[i] = {.Lv = npc.Skill[i] != 0};
    for (const auto& item : Equips) item->Clear();
    EquipSkillIDList.clear();
    // Has to follow the attributes and the emptied slots, and precede the two lines below, which
    // fill health and spirit up to the new maxima.
    SetFNpcCalParam();
    HP = m_iMaxHP;
    SP = m_iMaxSP;
}

void CFollowNpc::SetFNpcCalParam() {
    for (const auto& [kind, field] : kDerived) this->*field = static_cast<uint16_t>(GetAttr(kind));
    CalcMaxHpSp();
}

// Changes the maxima alone; HP and SP are left to the caller.
void CFollowNpc::CalcMaxHpSp() {
    m_iMaxHP = MaxHpOf(*this);
    m_iMaxSP = MaxSpOf(*this);
}

// --- Skills and equipment

bool CFollowNpc::HaveExtraSkill(int skill) const { return BringsSkill(Equips, EquipSkillIDList, skill); }

uint8_t CFollowNpc::GetSkillLv(int skill) const {
    // Place 0 means that this kind has no such skill, and the answer is then level 0.
    const int place = DataMgrs::NpcData->FindNpcSkill(ID, skill);
    return place ? Skills.at(place).Lv : 0;
}

void CFollowNpc::FitEquip_FNpc(int wItemID, const ThingState& state, bool bForceUpdate) {
    const auto& item = DataMgrs::ItemData->GetOneItem(wItemID);
    if (!IsSlot(item.FitType)) return;
    TEquip& worn = *Equips[item.FitType];
    worn.SetID(item.ID);
    // Copies just the state; the ID was set separately above. AddEquipSkill comes last because it
    // looks the item up by that ID.
    static_cast<ThingState&>(worn) = state;
    AddEquipSkill(item.FitType);
    if (item.FitType == gRoleConst::Equip_Hand || bForceUpdate) ShowWeapon();
}

void CFollowNpc::FitEquip_FNpc(Ref<CBaseThing> cBaseThing) {
    // The state is passed as a copy because the thing may be the worn record itself, as when
    // GoToMaster puts the weapon on again.
    if (cBaseThing) FitEquip_FNpc(cBaseThing->ID(), ThingState(*cBaseThing));
}

void CFollowNpc::UnFitEquip_FNpc(int byEquIdx) {
    if (!IsSlot(byEquIdx)) return;
    Equips[byEquIdx]->Clear();
    // The list holds slot numbers, not skill IDs, so the slot is what gets removed.
    std::erase(EquipSkillIDList, byEquIdx);
    if (byEquIdx == gRoleConst::Equip_Hand && m_cNpcShow) m_cNpcShow->NpcWeaponShowStatus(false);
}

void CFollowNpc::AddEquipSkill(int iFitType) {
    // A slot is listed once at most, however often its item is put on again.
    if (!IsSlot(iFitType) || std::ranges::count(EquipSkillIDList, iFitType)) return;
    if (DataMgrs::ItemData->GetOneItem(Equips[iFitType]->ID()).SkillLink)
        EquipSkillIDList.push_back(iFitType);
}

void CFollowNpc::ShowFitEquipInfo(int item, E_EquipState state) const {
    ShowEquipChange(item, state, Manager<CHumManage>()->TempAttr, *this);
}
