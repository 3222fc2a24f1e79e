/*
 * Keeps the table of hot keys, draws the page that shows and turns taps, drags and page buttons
 * into uses or changes of keys. A change by the player runs through SetHotKey or ClearHotKey into
 * Put, which writes the table, sends the key to the server and redraws, while ReceiveData writes
 * the table and sends nothing back. What a tap does is left to Use, and a choice of target that
 * still waits there is ended before a tap, a page turn or a change of the selected key goes on. In
 * a fight, ShowHotImg sets the fighter by whom IsCanUse judges the skills.
 */
#include "client/hud/CUI_HotKeyForm.h"

#include <algorithm>
#include <utility>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightUnit.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/SkillUser.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/widgets/Anchor.h"
#include "engine/widgets/DragItem.h"

namespace {

constexpr int kIcon = 42;  // the side of an icon
// Bytes of one record from the server: kind 1, ID 2, page 1 and key 1.
constexpr size_t kRecord = 5;
constexpr int kNotOnKeys = 40332, kLiesOnKey = 20327, kPageOfKeys = 1700100;

bool IsFirstSkill(uint16_t skill) { return gGameRuleFunc::CheckNewSkill(skill) == gSkillConst::FirstSkill; }

bool IsCommand(uint16_t skill) {
    return skill == gSkillConst::C_Skill_Hand || skill == gSkillConst::C_Skill_Def ||
           skill == gSkillConst::C_Skill_Esc;
}

// What is used up or works again and again from the bag.
bool MayLieOnKey(uint16_t item) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (items.IsKungDoll(item) || items.IsFillBottle(item) || items.IsEmergency(item)) return true;
    return items.GetCanOverlap(item) && !items.IsPresentItem(item) && !items.IsAlderfly(item) &&
           !items.IsForgetItem(item) && items.GetSpec(item) != 139;
}

// Each look has a first skill of its own. Whichever of them is meant, the player's is the one.
THotKey AsPlayersOwn(THotKey content) {
    const auto player = QZ::InGamePlayer();
    if (content.Kind != E_HotKeyKind::HotKey_Skill || !player || !IsFirstSkill(content.ID)) return content;
    const int own = CSkillDataManager::FindRoleFirstSkill(player->OwnSex(), player->HeadStyle);
    return std::in_range<uint16_t>(own) ? THotKey{static_cast<uint16_t>(own), content.Kind} : content;
}

bool Carries(uint16_t item) {
    const auto player = QZ::InGamePlayer();
    return player && player->FindItem(item, 0);
}

void SendSetHotkey(THotKey content, int page, int key) {
    // The order kind, ID, page, key is the one ReceiveData reads. An emptied key goes out in the
    // same form, with the kind and ID of an empty THotKey.
    Manager<CConnect>()->SedMessage(
        40, 1,
        PacketWriter().Write<uint8_t>(content.Kind).Write<uint16_t>(content.ID).Write<uint8_t>(page, key));
}

std::string SkillPicture(uint16_t skill, bool usable) {
    const int icon = DataMgrs::SkillData->GetSkillIcon(skill);
    // These three icons have names of their own pattern: 60021 gives Icon_sk60021s or, when grey,
    // Icon_sk60021g, while an icon 100 would give icon_sk100s or icon_sk100s_g.
    if (icon == 60021 || icon == 60022 || icon == 60041)
        return fmt::format("Icon_sk{}{}", icon, usable ? "s" : "g");
    return fmt::format("icon_sk{}{}", icon, usable ? "s" : "s_g");
}

}  // namespace

THotKey CUI_HotKeyForm::GetHotKeyAry(int key) const {
    // A key outside 1 to 6 reads as empty, so callers need not check it first.
    return key >= 1 && key <= kKeys ? HotKeyAry[m_iCurrentPage][key] : THotKey();
}

int CUI_HotKeyForm::GetEmptyHotKeyIndex() const {
    for (int key = 1; key <= kKeys; ++key)
        if (!GetHotKeyAry(key)) return key;
    return 0;
}

bool CUI_HotKeyForm::SetHotKey(THotKey content, int key) {
    // While no key has been tapped yet, the selected one is 0 too, and the next line refuses it.
    if (key == 0) key = m_byCurrSelectedIdx;
    if (key < 1 || key > kKeys || !content) return false;
    if (content.Kind == E_HotKeyKind::HotKey_Item) {
        if (!Carries(content.ID)) return false;
        if (!MayLieOnKey(content.ID)) {
            Tell(kNotOnKeys);
            return false;
        }
    }
    Put(AsPlayersOwn(content), key);
    Tell(kLiesOnKey);
    return true;
}

void CUI_HotKeyForm::ClearHotKey(int key) {
    if (key >= 1 && key <= kKeys) Put({}, key);
}

// The key must be 1 to 6 already, for it is an index here. A choice of target that belongs to the
// old content of the selected key ends before that content is replaced.
void CUI_HotKeyForm::Put(THotKey content, int key) {
    if (key == m_byCurrSelectedIdx) Use.ReturnHotState(/*tell=*/false);
    HotKeyAry[m_iCurrentPage][key] = content;
    SendSetHotkey(content, m_iCurrentPage, key);
    RefresHotImg();
}

bool CUI_HotKeyForm::IsCanUse(THotKey content) const {
    const auto player = QZ::InGamePlayer();
    const uint16_t skill = content.ID;
    // Items and the three commands pass without a look at the player or the fighter.
    if (content.Kind != E_HotKeyKind::HotKey_Skill || IsCommand(skill)) return true;
    if (!player) return false;
    const auto& pets = player->aryFollowNpc;
    const bool fights = QZ::IsFighting();
    // For a pet in a fight only its own skills count; what the player or the other pets know does
    // not matter.
    if (fights && m_iTempFightFIndex > 0) {
        const auto& pet = pets.at(m_iTempFightFIndex);
        return pet && (pet->GetSkillLv(skill) > 0 || pet->HaveExtraSkill(skill));
    }
    // A first skill needs no level: outside fights it is always usable, in a fight SkillUser
    // decides.
    if (IsFirstSkill(skill)) return !fights || SkillUser::Player().MayUse(skill);
    if (player->GetSkillLv(skill) > 0 || player->HaveExtraSkill(skill)) return true;
    return !fights && std::ranges::any_of(pets, [&](const auto& pet) {
        return pet && pet->Used && DataMgrs::NpcData->FindNpcSkill(pet->ID, skill);
    });
}

// Such a key is grey, and a tap on it tells why.
bool CUI_HotKeyForm::IsBeyondFighter(THotKey content) {
    const auto screen = CFightUI::Instance();
    const auto unit = screen ? screen->CurrentChooseFighter() : nullptr;
    return unit && content.Kind == E_HotKeyKind::HotKey_Skill &&
           CommandRules::IsBeyondBody(*unit, content.ID);
}

void CUI_HotKeyForm::ReceiveData(PacketReader& in) {
    // Only whole records are read: of 12 bytes, two records are taken and the last 2 stay unread.
    while (in.Left() >= kRecord) {
        const auto kind = static_cast<E_HotKeyKind>(in.Read<uint8_t>());
        const auto id = in.Read<uint16_t>();
        const auto page = in.Read<uint8_t>(), key = in.Read<uint8_t>();
        // The table holds pages 0 to 3 and keys 0 to 8; at() throws for anything beyond.
        THotKey& place = HotKeyAry.at(page).at(key);
        if (kind == E_HotKeyKind::HotKey_Skill ||
            (kind == E_HotKeyKind::HotKey_Item && Carries(id) && MayLieOnKey(id)))
            place = AsPlayersOwn({id, kind});
    }
    RefresHotImg();
}

void CUI_HotKeyForm::OnCreateDo() {
    StayAt(Layer::HotKeys);
    Use.ReturnHotState(/*tell=*/false);  // its mark has gone with the last scene
    // This must come before ReturnToDefaultParent, which places the bar by m_OldBottomPos.
    if (const auto anchor = Child<Anchor>("Widget")) m_OldBottomPos = anchor->bottom.offset;
    ReturnToDefaultParent();
    OnClick("btn_changeup", &CUI_HotKeyForm::PreHotPage);
    OnClick("btn_changedown", &CUI_HotKeyForm::NextHotPage);
    OnClick("Btn_Minimize", &CUI_HotKeyForm::Minimize);
    OnClick("Btn_Maxmize", &CUI_HotKeyForm::Maxmize);
    for (int key = 1; key <= kKeys; ++key) {
        const std::string number = std::to_string(key);
        const auto object = Child("HotKey_" + number);
        if (!object) continue;
        m_keys[key] = {object->Get<Sprite>(), Child("Select_" + number), object->Get<DragItem>()};
        object->GetOrAdd<EventTrigger>()->onClick.Set(Callback::To(this, &CUI_HotKeyForm::onClickDo, key));
        Collider::MarkSpending(object);  // in a fight the second tap would be the pet's command
        if (const auto drag = m_keys[key].drag) {
            drag->onDragStart.Set(Callback::To(this, &CUI_HotKeyForm::onMainFormHotDragStart, key));
            drag->onDragEnd.Set(Callback::To(this, &CUI_HotKeyForm::onMainFormHotDragEnd, key));
        }
    }
    ShowWhole(bMaxmize);
    StepBack(nullptr, false);  // what covers it may have come first
}

// What the player has used up leaves the bar. The server knows that, too.
void CUI_HotKeyForm::OnAppearDo() {
    // Without a player Carries says no to everything, so the loop would empty every item key of
    // the page.
    if (!QZ::InGamePlayer()) return;
    for (THotKey& content : HotKeyAry[m_iCurrentPage])
        if (content.Kind == E_HotKeyKind::HotKey_Item && !Carries(content.ID)) content = {};
    RefresHotImg();
}

// Nothing waits for a target through the beginning or the end of a fight. After it, the bar shows no longer
// what the last fighter could do, nor at the beginning of the next one.
void CUI_HotKeyForm::OnFrame() {
    const bool fights = QZ::IsFighting();
    if (m_fights.Changed(fights)) {
        Use.ReturnHotState(/*tell=*/false);
        if (!fights) ShowHotImg(0);
    }
    const auto screen = CFightUI::Instance();
    // The mark goes off as soon as nobody chooses a target, but m_byCurrSelectedIdx stays, so
    // SetHotKey without a key still means the key tapped last.
    const bool chooses = Use.Choosing() || (screen && screen->ChoosesTarget());
    if (m_byCurrSelectedIdx && !chooses) g_Func::SetGOActive(m_keys[m_byCurrSelectedIdx].mark, false);
}

void CUI_HotKeyForm::ShowHotImg(int fighter) {
    m_iTempFightFIndex = fighter;
    RefresHotImg();
}

void CUI_HotKeyForm::RefresHotImg() {
    for (int key = 1; key <= kKeys; ++key) {
        const THotKey content = GetHotKeyAry(key);
        const auto& [icon, mark, drag] = m_keys[key];
        if (!icon) continue;
        ShowIcon(icon, content, IsCanUse(content) && !IsBeyondFighter(content));
        if (drag) drag->SetInteractive(static_cast<bool>(content));
    }
}

void CUI_HotKeyForm::ShowIcon(Ref<Sprite> icon, THotKey content, bool usable) {
    if (content.Kind == E_HotKeyKind::HotKey_Item)
        ShowItemIcon(icon, content.ID, kIcon);
    else if (!content)
        ShowNoIcon(icon);
    else
        ShowSkillPicture(icon, SkillPicture(content.ID, usable), kIcon);
}

void CUI_HotKeyForm::StepBack(Ref<Tracked> forWhom, bool back) {
    // Each covering form is entered by itself, so the bar comes back only when the last of them
    // has gone. OnCreateDo passes nullptr merely to bring the alpha in line with those already
    // entered.
    back ? m_mirrors.Add(forWhom) : m_mirrors.Remove(forWhom);
    if (const auto panel = m_keys[1].icon ? m_keys[1].icon->GetPanel() : nullptr)
        panel->SetAlpha(m_mirrors.Any() ? 0 : 1);
}

void CUI_HotKeyForm::StepBelow(Ref<Tracked> shade, bool below) {
    // ShadesHotKeys calls this in every frame while it is enabled, so the depth is set anew only
    // when something changes.
    if (m_shades.Has(shade) == below) return;
    below ? m_shades.Add(shade) : m_shades.Remove(shade);
    UpdateDepth();
}

void CUI_HotKeyForm::ShowWhole(bool whole) {
    bMaxmize = whole;
    g_Func::SetGOActive(Child("Bg_HotKey"), whole);
    g_Func::SetGOActive(Child("Go_Maxmize"), !whole);
    RefresHotImg();
}

void CUI_HotKeyForm::TurnPage(int step) {
    Use.ReturnHotState(/*tell=*/false);
    // Adding kPages keeps the dividend from going below zero: from page 1 back, (1-1-1+3)%3+1 is
    // 3; from page 3 on, (3-1+1+3)%3+1 is 1.
    m_iCurrentPage = (m_iCurrentPage - 1 + step + kPages) % kPages + 1;
    // Used-up items are cleared only from the page that shows, so a page is cleaned when it is
    // turned to.
    OnAppearDo();
    Tell(kPageOfKeys, m_iCurrentPage);
}

void CUI_HotKeyForm::ShowSelectedGrid(int key) {
    m_byCurrSelectedIdx = key;
    for (int i = 1; i <= kKeys; ++i) g_Func::SetGOActive(m_keys[i].mark, i == key);
}

void CUI_HotKeyForm::onClickDo(int key) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    if (player->KeepsStall()) return Tell(Texts::kStallIsOpen);
    Use.ReturnHotState(/*tell=*/false);  // also when this key is refused, since the mark is on it now
    ShowSelectedGrid(key);
    Use.UseHotKey(GetHotKeyAry(key), IsCanUse(GetHotKeyAry(key)));
}

void CUI_HotKeyForm::onMainFormHotDragStart(int key) {
    if (const auto copy = m_keys[key].drag->Dragged()) copy->GetOrAdd<Panel>()->SetDepth(Layer::Dragged);
}

// What is dropped on another key changes places with that one; outside the bar, it is thrown away.
void CUI_HotKeyForm::onMainFormHotDragEnd(int from) {
    const auto target = m_keys[from].drag->Target();
    // m_keys[0] has no icon and never matches, so the position found is the number of the key.
    const auto to = std::ranges::find_if(
        m_keys, [&](const Key& key) { return key.icon && target && &key.icon->Object() == target.Get(); });
    if (to == m_keys.end()) {
        if (!target || !target->IsBelow(*FShowObj())) ClearHotKey(from);
        return;
    }
    SwapKeys(from, static_cast<int>(to - m_keys.begin()));
}

void CUI_HotKeyForm::SwapKeys(int from, int to) {
    const THotKey dragged = GetHotKeyAry(from), former = GetHotKeyAry(to);
    if (to == from || !dragged) return;
    // Both keys are emptied first, so content that SetHotKey refuses, such as an item used up
    // meanwhile, leaves its key empty. Two filled keys take four messages to the server.
    Put({}, from);
    Put({}, to);
    SetHotKey(dragged, to);
    if (former) SetHotKey(former, from);
}

void CUI_HotKeyForm::ChangeToFightBottomUI(int shift) { UpdatPos(shift, true); }
void CUI_HotKeyForm::ReturnToDefaultParent() { UpdatPos(0, false); }

void CUI_HotKeyForm::UpdatPos(int shift, bool inFight) {
    const float size = inFight ? 0.9f : 1;
    m_liesInFight = inFight;
    UpdateDepth();
    const auto anchor = Child<Anchor>("Widget");
    if (!anchor) return;
    // Counted from the kept offset, so repeated calls do not add up: a shift of 100 given twice
    // still moves the bar by 100.
    anchor->bottom.offset = m_OldBottomPos + shift;
    anchor->Object().SetScale({size, size, 1});
}

void CUI_HotKeyForm::UpdateDepth() {
    const auto panel = FShowObj() ? FShowObj()->Get<Panel>() : nullptr;
    if (panel) panel->SetDepth(m_liesInFight || m_shades.Any() ? Layer::FightPanel + 1 : Layer::HotKeys);
}
