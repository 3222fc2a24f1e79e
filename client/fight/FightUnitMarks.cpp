// What stands above a fighter: its life, level and element, arrows, and the numbers that fly up.
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/FormHelpers.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/motion/FieldSpeed.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fight/show/COneDynaminNum.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/fightui/CFightUI.h"
#include "engine/core/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using g_Func::GetChildComponent;
using g_Func::SetGOActive;

namespace {

// An NPC gets at most three bars, and Element values above 5 leave the element icon as it is.
constexpr int kMostBars = 3, kLastElement = 5;
enum Text { kMiss = 1700002, kFailed = 1700003, kLevel = 1700016 };

}  // namespace

// --- Bars and marks

void CFightUnit::SetHPBar() {
    // m_FightRoleAct must already be set when this runs, since it is used below without a check.
    const Bar first{GetChildComponent<Sprite>(m_RoleContainer, "Bar_Empty"),
                    GetChildComponent<Sprite>(m_RoleContainer, "Bar_HP")};
    // Each copy goes under the same parent as its model, so PlaceMarks can set its height just
    // like that of the first bar.
    const auto another = [](Ref<Sprite> model) {
        return model->Object().Copy(model->Object().Parent())->Get<Sprite>();
    };
    // HPTub counts the bars beyond the first: 0 gives one bar, 2 gives three, and 5 is cut to
    // three. A fighter without an NPC ID has one.
    const int count = m_wNPCID ? std::min(DataMgrs::NpcData->FindOne(m_wNPCID).HPTub + 1, kMostBars) : 1;
    // If either sprite is missing, m_bars stays empty, and the loops over it in PlaceMarks and
    // SyncHP do nothing.
    for (int bar = 0; bar < count && first.empty && first.fill; ++bar)
        m_bars.push_back(bar == 0 ? first : Bar{another(first.empty), another(first.fill)});
    m_FightRoleAct->SetHPBarCount(count);

    // The template stays hidden and serves only as the model for GetCloneLabel, which switches
    // each copy on.
    m_DynamicNumTemplate = GetChildComponent<Label>(m_RoleContainer, "Label_DynamicNum");
    SetGOActive(m_DynamicNumTemplate, false);
    m_Panel_Arrow = m_RoleContainer->Child("Panel_Arrow");
    m_Icon_Point = GetChildComponent<Sprite>(m_Panel_Arrow, "Icon_Point");
    m_Icon_Yellow = GetChildComponent<Sprite>(m_Panel_Arrow, "Icon_Yellow");
    SetGOActive(m_Icon_Point, false);
    SetGOActive(m_Icon_Yellow, false);
    // Arrows lie over the overlay's panels.
    if (const auto overlay = CFightStatusUI::Instance(); overlay && m_Panel_Arrow)
        m_Panel_Arrow->SetParent(overlay->Object().Parent());
}

void CFightUnit::SetFighterInfo() {
    m_Label_Lv = GetChildComponent<Label>(m_RoleContainer, "Label_Lv");
    m_Icon_Element = GetChildComponent<Sprite>(m_RoleContainer, "Icon_Element");
    // The label and icon are looked up before this test, so the other methods can place or hide
    // them even when there is no fighter info.
    const auto fighter = Info();
    if (!fighter) return;
    g_Func::SetLabelShow(m_Label_Lv, gString::STR(kLevel, fighter->LV));
    if (fighter->Element <= kLastElement)
        g_Func::SetspriteNameAndNoSnap(m_Icon_Element, Format("Icon_Element_{0}_1", fighter->Element));
}

void CFightUnit::PlaceMarks() {
    constexpr float kUnderArrow = 54;  // the bar of a fighter whose name lies just below its arrow
    if (!m_FightRoleAct) return;
    // SetHPBar may have moved the panel out of the fighter's container, so the fighter's own
    // position is added here. A first bar at height 100 lifts the arrow by 46; one at 54 or lower
    // leaves it unlifted.
    if (m_Panel_Arrow)
        m_Panel_Arrow->SetPosition(m_v3OriPos +
                                   Vec3(0, std::max(m_FightRoleAct->GetHPBarHeight(1) - kUnderArrow, 0.f)));
    // Bar heights are asked for by number from 1, hence the increment before the call.
    for (int bar = 0; const auto& [empty, fill] : m_bars) {
        const float height = m_FightRoleAct->GetHPBarHeight(++bar);
        SetY(empty, height);
        SetY(fill, height);
    }
    SetY(m_Label_Lv, m_FightRoleAct->GetInfoHeight());
    SetY(m_Icon_Element, m_FightRoleAct->GetInfoHeight());
}

void CFightUnit::SetInfoVisible(bool bVisible) {
    const auto screen = CFightUI::Instance();
    // Level and element appear only on fighters of the party opposing the player's; without a
    // fight screen they are hidden.
    const bool shown = bVisible && screen && screen->PlayerPartyKind() != FightPartyKind();
    SetGOActive(m_Label_Lv, shown);
    SetGOActive(m_Icon_Element, shown);
}

void CFightUnit::SyncHP() {
    const auto fighter = Info();
    const int life = fighter ? fighter->HP : 0;
    // The share of life per bar is at least 1, so a MaxHP of 0 or one smaller than the number of
    // bars can't cause a division by zero.
    const int each =
        fighter && !m_bars.empty() ? std::max(fighter->MaxHP / static_cast<int>(m_bars.size()), 1) : 1;
    // The first bar holds the lowest share of life, so the last one drains first. With MaxHP 3000,
    // three bars and 1500 life, the fills passed are 1.5, 0.5 and -0.5; nothing is clamped here.
    for (double below = 0; const Bar& bar : m_bars) {
        if (bar.fill) bar.fill->SetFill(static_cast<float>((life - below) / each));
        below += each;
    }
    // While a skill is current, death is not checked here, even at zero life.
    if (life <= 0 && !CurrentSkillID()) CheckDead();
    // Past this line the fighter was marked dead but has life again, so it stands up and can be
    // touched once more.
    if (life <= 0 || !m_bIsDead) return;
    m_bIsDead = false;
    SetPose(E_Pose::Prepare);
    SetTouch(true);
}

// --- Numbers and words

Ref<Label> CFightUnit::GetCloneLabel(const std::string& text) const {
    // Callers must expect null, which means that SetHPBar has found no template.
    if (!m_DynamicNumTemplate) return nullptr;
    const SceneObject& model = m_DynamicNumTemplate->Object();
    const auto copy = model.Copy(model.Parent(), "DynamicNum");
    copy->SetActive(true);
    const auto label = copy->Get<Label>();
    label->SetText(label->Text() + text);  // the template may begin it with a style
    return label;
}

void CFightUnit::ShowDynamicNum(int iNum, E_AttrKind eAttrKind) {
    constexpr float kHalf = 125 / 255.f;
    // Widening to 64 bits first keeps the lowest int from overflowing when its sign is dropped.
    // The sign itself shows only through the colour.
    const auto label = GetCloneLabel(std::to_string(std::abs(int64_t{iNum})));
    if (!label) return;
    // An Sp change of 0 is coloured as a loss. Hp losses, an Hp change of 0 and other kinds keep
    // the template's colours.
    if (eAttrKind == E_AttrKind::Sp)
        iNum < 1 ? label->SetGradient({1, 0, 1}, {kHalf, 0, 1})
                 : label->SetGradient({0, 1, 1}, {0, kHalf, 1});
    else if (eAttrKind == E_AttrKind::Hp && iNum >= 1)
        label->SetGradient({0, 1, 0}, {0, 1, 1});
    // The sideways drift is random so that numbers shown together spread out. With a drift of 30
    // the points are 0, 30 and 60 across, the last one lower than the middle.
    const float aside = RandomFloat(-50, 50);
    label->Object().GetOrAdd<COneDynaminNum>()->Fly(
        {{0, 80}, {aside, 150 + RandomFloat(-20, 20)}, {2 * aside, 60}}, FieldSpeed(2.5f));
}

void CFightUnit::ShowMiss() { ShowRisingText(kMiss); }
void CFightUnit::ShowFail() { ShowRisingText(kFailed); }

void CFightUnit::ShowRisingText(int text) {
    const auto label = GetCloneLabel(gString::STR(text));
    if (!label) return;
    label->SetColor({1, 0, 0});
    label->Object().GetOrAdd<COneDynaminNum>()->Fly({{0, 80}, {0, 120}, {0, 160}}, FieldSpeed(1));
}

// --- Choosing a target

void CFightUnit::ShowArrow(bool bShow, bool bIsEnemy) {
    // The sprite is chosen only when showing; hiding keeps the last one.
    if (bShow) g_Func::SetspriteName(m_Icon_Point, bIsEnemy ? "Arrow_Red" : "Arrow_Green");
    SetGOActive(m_Icon_Point, bShow);
}

void CFightUnit::ShowYellowArrow(bool bShow) {
    // The yellow arrow can only join a pointing arrow that is already on, so ShowArrow must come
    // first. Hiding it has no such condition.
    if (!bShow || IsShowArrow()) SetGOActive(m_Icon_Yellow, bShow);
}

bool CFightUnit::IsShowArrow() const { return m_Icon_Point && m_Icon_Point->Object().IsSelfActive(); }

void CFightUnit::SetTouch(bool bTouch) {
    if (m_FightRoleAct) m_FightRoleAct->SetTouch(bTouch);
}
