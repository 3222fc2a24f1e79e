#include "client/hud/FollowerPanel.h"

#include "client/actions/CBaseRoleAction.h"
#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/chars/Cplayer.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<FollowerPanel> kName;

void FollowerPanel::OnCreate() {
    m_Panel_FNpcStatus = Child("FNpcStatus");
    m_Icon_FNpcHead = Child<Sprite>("FNpcStatus/Icon_Head");
    m_Label_FNpcLv = Child<Label>("FNpcStatus/Label_Lv");
    m_Bar_FNpcHp = Child<Sprite>("FNpcStatus/Bar_Hp");
    m_Bar_FNpcSp = Child<Sprite>("FNpcStatus/Bar_Sp");
    m_Bar_FNpcExp = Child<Sprite>("FNpcStatus/Bar_Exp");
    m_Label_FNpcExp = Child<Label>("FNpcStatus/Label_Exp");
}

void FollowerPanel::OnFrame() {
    const auto player = QZ::InGamePlayer();
    const auto pet = player ? player->m_cGoFightNpc : nullptr;
    const bool shown = pet && !QZ::IsFighting();
    g_Func::SetGOActive(m_Panel_FNpcStatus, shown);
    if (!shown) return;
    const int npc = pet->ModelingID();
    if (m_who.Changed(npc)) ShowHead(npc);
    if (m_Icon_FNpcHead && m_Icon_FNpcHead->GetAtlas() && m_Icon_FNpcHead->GetAtlas() != m_ownHead)
        ColourHead(npc);
    SetFill(m_Bar_FNpcHp, FillOf(pet->HP, pet->m_iMaxHP));
    SetFill(m_Bar_FNpcSp, FillOf(pet->SP, pet->m_iMaxSP));
    if (!m_exp.Changed(pet->Exp, pet->Lv, pet->Degree)) return;
    SetFill(m_Bar_FNpcExp, ShowExp(m_Label_FNpcExp, pet->Exp, pet->Lv, pet->Degree));
    g_Func::SetLabelShow(m_Label_FNpcLv, std::to_string(pet->Lv));
}

// Its pictures may have to be fetched first. Those of an NPC with shifted colours are drawn in neutral ones.
void FollowerPanel::ShowHead(int npc) {
    if (!m_Icon_FNpcHead) return;
    const int picture = DataMgrs::NpcData->GetSmallHeadPicNum(npc);
    const std::string colours = DataMgrs::NpcData->FindOne(npc).SpareInt1
                                    ? std::string(36, '4')
                                    : DataMgrs::NpcData->GetColorTable(npc);
    const auto atlases = CAtlasManager::Current();
    CBaseRoleAction::CancelDownload(m_Icon_FNpcHead);  // of the pet before
    m_Icon_FNpcHead->SetAtlas(atlases ? atlases->GetAtlas_Npc(picture, colours) : nullptr);
    g_Func::SetspriteName(m_Icon_FNpcHead, "00-1");
    if (!m_Icon_FNpcHead->GetAtlas())
        CBaseRoleAction::DoAtlasDownload(m_Icon_FNpcHead, picture, colours, E_TemplateUseType::NpcHeadAtlas,
                                         false);
}

// The shifts are packed into one number: three pairs of hues, then saturation and value in tenths.
void FollowerPanel::ColourHead(int npc) {
    Destroy(std::exchange(m_ownHead, CDupFunc::DuplicateAtlasAndMat(m_Icon_FNpcHead)));
    const auto shifts = static_cast<uint32_t>(DataMgrs::NpcData->FindOne(npc).SpareInt1);
    if (!m_ownHead || shifts == 0) return;
    Material& material = *m_ownHead->GetMaterial();
    material.SetShader("Unlit/Transparent Colored ChangeHSV2");
    constexpr const char* kNames[] = {"_HueFrom",  "_HueTo",  "_HueFrom2", "_HueTo2",
                                      "_HueFrom3", "_HueTo3", "_SatTo",    "_ValTo"};
    for (size_t i = 0; i < std::size(kNames); ++i) {
        const auto shift = static_cast<float>(shifts >> (4 * i) & 15);
        material.SetFloat(kNames[i], i < 6 ? shift : shift / 10);
    }
}

void FollowerPanel::OnDestroy() { Destroy(m_ownHead); }
