/*
 * Rebuilds the figure when something that shapes its look has changed since the last drawing. The
 * NPC number decides the path: 0 dresses the lasting child "Role" anew, while another number
 * creates a separate figure, which is destroyed at the next change. Whether SeatWhom was called
 * decides both whose looks are read and how the figure is posed.
 */
#include "client/items/forms/FigurePreview.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CChangeItemColorData.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_ItemForm.h"

static const TypeName<FigurePreview> kName;

using gRoleConst::Equip_Hand;

// A pet that can't sit stands facing direction 3 in a seated preview, but takes the Prepare pose
// in direction 5 otherwise.
void FigurePreview::Pose(CBaseRoleAction& figure, bool canSit) const {
    constexpr int kDownAndLeft = 3, kDownAndRight = 5;
    figure.bUpdateDepth = false;
    figure.SetDirection(m_seated ? kDownAndLeft : kDownAndRight);
    figure.SetPose(!m_seated ? E_Pose::Prepare : canSit ? E_Pose::Sit : E_Pose::Stand);
}

void FigurePreview::OnLateFrame() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto pet = m_seated ? m_seated() : Form<CUI_ItemForm>()->FocusHum();
    const auto& worn = pet ? pet->Equips : player->Equip;
    // A pet comes first. The player's changed body counts only while his Sex is 0; otherwise the
    // result is 0 and his own figure is drawn.
    const auto npc = static_cast<uint16_t>(pet ? pet->ID : player->Sex == 0 ? player->BodyOffId : 0);
    const uint16_t modeling = pet ? pet->ModelingID() : 0;
    std::array<uint16_t, 7> looks;
    for (size_t place = 0; place < looks.size(); ++place) looks[place] = worn[place]->ShowID();
    if (!m_drawn.Changed(npc, modeling, worn[Equip_Hand]->ID(), looks, player->Sex, player->HeadStyle,
                         player->PlayerPallet))
        return;
    g_Func::SetGOActive(Child("Role"), !npc);
    // The old figure has to go before UpdateFNPCFace overwrites the reference to it.
    if (m_FNpcRole) Destroy(Ref(&m_FNpcRole->Object()));
    npc ? UpdateFNPCFace(npc, modeling, worn[Equip_Hand]->ID(), looks[Equip_Hand]) : UpdateRoleFace(*player);
}

void FigurePreview::UpdateRoleFace(const Cplayer& player) {
    const auto role = Child<CRoleAction>("Role");
    if (!role || !player.Sex) return;
    role->SetSex(player.Sex);
    role->SetHair(player.Sex, player.HeadStyle);
    // The loop below adds only what is worn, so a piece that was taken off would stay on the
    // figure without this.
    role->ClearEquip();
    for (const auto& piece : player.Equip)
        if (piece->ID()) role->SetEquip(player.Sex, piece->ShowID());
    role->SetMaterialChangeColor(player.PlayerPallet);
    Pose(*role, true);
}

void FigurePreview::UpdateFNPCFace(uint16_t npc, uint16_t modeling, uint16_t weapon, uint16_t weaponLook) {
    m_FNpcRole =
        CNpcAction::GetShowNpc(nullptr, 0, npc, modeling, &Object(), /*bNeedClickTrigger=*/false, "FNpc_");
    if (!m_FNpcRole) return;
    const auto role = Child<CRoleAction>("Role");
    // "Role" is hidden now but still gives its depth, so that the new figure takes its place in
    // the drawing order.
    if (role) m_FNpcRole->SetCurrDepth(role->CurrDepth());
    m_FNpcRole->Object().SetPosition({});
    m_FNpcRole->SetNameShow(false);
    m_FNpcRole->SetShadowActive(false);
    const CItemDataManager& items = *DataMgrs::ItemData;
    // The picture follows from the look of the weapon, whereas the default colour is searched by
    // the weapon's own number together with that picture.
    const uint16_t picture = items.GetFNpcEquipPic(npc, modeling, weaponLook);
    m_FNpcRole->SetDefaultWeaponColor(DataMgrs::ChangeItemColorData->Find(weapon, picture));
    m_FNpcRole->UpdateFNPCInfo(npc, modeling, picture, items.GetFNpcEquipColor(weaponLook, npc, modeling));
    m_FNpcRole->CheckWeaponHSV(weaponLook);
    Pose(*m_FNpcRole, DataMgrs::NpcData->GetNpcKind(npc) == 0);
}
