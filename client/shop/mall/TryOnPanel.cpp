/*
 * Dresses a figure of the player in pieces from the mall and shows his values with what those
 * pieces would add. m_worn remembers what he really wears, m_ShopEquip what the figure wears;
 * OnFrame copies a change of the first into the second, while OnClickEquip changes just the
 * second. Both lead to RefreshAddPoint, which works out the gains anew from m_ShopEquip.
 */
#include "client/shop/mall/TryOnPanel.h"

#include <fmt/format.h>

#include <map>

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gItemConst.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/items/TEquip.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kDirection = 5;
constexpr int kPutOn = 73004, kTakenOff = 73011, kTakenOffEnd = 73012;

}  // namespace

void TryOnPanel::OnCreate() {
    CSingleView::OnCreate();
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    CharacterView::Of(Object()).Show(*me);
    SetGOActive(Child("Job"), me->Job != E_CareerType{});
    // The figure must be found before OnFrame runs below, since that first pass dresses it: m_worn
    // starts with zeros, so each piece the player wears counts as a change.
    m_RoleAct = Child<CRoleAction>("Role");
    if (m_RoleAct) m_RoleAct->SetDirection(kDirection);

    for (const auto& [label, value] : {std::pair{"Label_Str", me->Stg},
                                       {"Label_Con", me->Con},
                                       {"Label_Int", me->Int},
                                       {"Label_Wis", me->Wis},
                                       {"Label_Agi", me->Agi},
                                       {"Label_AttrPot", me->AttrPot}})
        SetLabelShow(Child<Label>(label), std::to_string(value));
    SetFill(Child<Sprite>("Bar_Exp"), ShowExp(Child<Label>("Label_Exp"), me->Exp, me->Lv(), me->Degree));
    OnFrame();
}

void TryOnPanel::OnFrame() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    if (m_gold.Changed(me->Gold())) SetLabelShow(Child<Label>("Gold"), std::to_string(me->Gold()));
    // The bag opens in front of the mall, and what was bought is put on at once.
    for (uint8_t slot = 1; slot < m_worn.size(); ++slot) {
        const TEquip& worn = *me->Equip[slot];
        // The exchange stores the new ID and compares the old one in a single step. A change
        // overwrites whatever was being tried on in that place; the other places keep theirs.
        if (std::exchange(m_worn[slot], worn.ID()) == worn.ID()) continue;
        m_ShopEquip[slot] = worn.ID();
        if (!m_RoleAct) continue;
        m_RoleAct->ClearEquip(slot);
        m_RoleAct->SetEquip(me->OwnSex(), worn.ShowID());
        m_RoleAct->SetMaterialChangeColor(me->OwnPallet());  // clothes bring colours
    }
    // m_worn is watched along with the nine values, so a new piece refreshes the sums even if the
    // values stay the same.
    if (m_values.Changed(m_worn, {me->Hp, me->MaxHp(), me->Sp, me->MaxSp(), me->Atk, me->Def, me->MAtk,
                                  me->MDef, me->Spd}))
        RefreshAddPoint();
}

void TryOnPanel::SetPose(E_Pose pose) {
    if (m_RoleAct) m_RoleAct->SetPose(pose);
}

void TryOnPanel::OnClickEquip(uint16_t wItemID) {
    const auto me = QZ::InGamePlayer();
    const CItemDataManager& items = *DataMgrs::ItemData;
    // An article with a present ID is tried on as that present, not as itself.
    const COneItemData& item =
        items.GetOneItem(items.GetPresentID(wItemID) ? items.GetPresentID(wItemID) : wItemID);
    // The order matters: the player is checked before his Equip is read, and FitType serves as an
    // index only once the item is known to be equipment.
    if (!me || !m_RoleAct || !items.IsEquipItemId(item.ID) || item.AssignId ||
        me->Equip[item.FitType]->ID() == item.ID)
        return;
    // The reference writes straight into m_ShopEquip. With 501 in the place, tapping 501 makes it
    // 0, and tapping 502 replaces it with 502. m_worn stays as it is, so OnFrame leaves the try-on
    // alone until the player's own piece there changes.
    uint16_t& worn = m_ShopEquip[item.FitType];
    worn = worn == item.ID ? 0 : item.ID;
    if (worn) {
        m_RoleAct->SetEquip(me->OwnSex(), worn);
        Tell(STR(kPutOn) + item.Name.Str() + "]");
    } else {
        m_RoleAct->ClearEquip(item.FitType);
        Tell(STR(kTakenOff) + item.Name.Str() + STR(kTakenOffEnd));
    }
    RefreshAddPoint();
}

// What the pieces would replace is not taken off the sum.
void TryOnPanel::RefreshAddPoint() {
    // The player is not checked here; both callers have done so before.
    const Cplayer& me = *QZ::InGamePlayer();
    std::map<int, int> gains;
    for (size_t slot = 1; slot < m_ShopEquip.size(); ++slot) {
        const COneItemData& item = DataMgrs::ItemData->GetOneItem(m_ShopEquip[slot]);
        // A piece the player already wears is skipped, as it would add nothing new. Values are
        // stored with kNoChange as their zero point: kNoChange + 15 adds 15, kNoChange - 5 takes 5
        // away, and a plain 0 means no entry.
        for (const int i : {0, 1})
            if (item.ID != me.Equip[slot]->ID() && item.Value[i])
                gains[item.Attribute[i]] += item.Value[i] - gItemConst::kNoChange;
    }
    // A loss is not shown: gains of 10 and -25 in the same attribute sum to -15 and count as 0.
    const auto gainOf = [&](E_AttrKind kind) { return std::max(gains[static_cast<int>(kind)], 0); };
    const auto write = [&](const std::string& name, const std::string& text, int gain) {
        SetLabelShow(Child<Label>("Label_" + name), gain ? "[D92B3A]" + text + "[-]" : text);
    };
    // The gain raises the maximum, not the current value: 300 of 500 with a gain of 80 reads
    // 300/580, and the bar is filled by the same proportion.
    const auto bar = [&](const std::string& name, int now, int most, int gain) {
        write(name, fmt::format("{}/{}", now, most + gain), gain);
        SetFill(Child<Sprite>("Bar_" + name), FillOf(now, most + gain));
    };
    const auto value = [&](const std::string& name, int now, int gain) {
        write(name, gain ? fmt::format("{}+{}", now, gain) : std::to_string(now), gain);
    };
    bar("Hp", me.Hp, me.MaxHp(), gainOf(E_AttrKind::EMHp));
    bar("Sp", me.Sp, me.MaxSp(), gainOf(E_AttrKind::EMSp));
    value("Atk", me.Atk, gainOf(E_AttrKind::EAtk));
    value("Def", me.Def, gainOf(E_AttrKind::EDef));
    value("MAtk", me.MAtk, gainOf(E_AttrKind::EMAtk));
    value("MDef", me.MDef, gainOf(E_AttrKind::EMDef));
    value("Spd", me.Spd, gainOf(E_AttrKind::ESpd));
}
