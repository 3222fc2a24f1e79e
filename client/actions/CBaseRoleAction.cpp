#include "client/actions/CBaseRoleAction.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "client/base/app/CMemoryManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/SpriteAnimation.h"

static const TypeName<CBaseRoleAction> kName;

void CBaseRoleAction::OnCreate() { m_Panel = Get<Panel>(); }

// --- Pose and direction

void CBaseRoleAction::SetPose(E_Pose ePose) {
    const E_Pose before = CurrPose();
    m_ePose = ePose;
    if (CurrPose() != before) Refresh();
}

void CBaseRoleAction::SetNowForcePose(E_Pose ePose) {
    const E_Pose before = CurrPose();
    m_eNowForcePose = ePose;
    if (CurrPose() != before) Refresh();
}

void CBaseRoleAction::SetDirection(int direction) {
    const auto facing = static_cast<uint8_t>(direction & 7);
    if (facing == m_byFaceTo) return;
    m_byFaceTo = facing;
    Refresh();
}

bool CBaseRoleAction::CheckCanChangePose(E_Pose ePose, uint8_t byDirection) {
    const auto body = RoleSprite();
    return body && body->GetAtlas() && body->GetAtlas()->Has(GetActionPicName(ePose, byDirection) + "-1");
}

void CBaseRoleAction::OnLateFrame() {
    if (!std::exchange(m_bChanged, false)) return;
    const auto container = FShowContainer();
    SceneObject& turned = container ? *container : Object();
    turned.SetRotation({0, m_byFaceTo > 4 ? 180.f : 0.f, 0});
    Show();
}

void CBaseRoleAction::Show() {
    const auto body = RoleSprite();
    if (body) CommSetSpriteAnim(body->Object().GetOrAdd<SpriteAnimation>(), CurrPose(), m_byFaceTo);
}

// --- Parts

Ref<Sprite> CBaseRoleAction::RoleSprite() {
    if (!m_RoleBodySprite) m_RoleBodySprite = g_Func::GetChildComponent<Sprite>(&Object(), "Body");
    return m_RoleBodySprite;
}
Ref<Sprite> CBaseRoleAction::ShadowSprite() {
    if (!m_ShadowSprite) m_ShadowSprite = g_Func::GetChildComponent<Sprite>(&Object(), "Shadow");
    return m_ShadowSprite;
}
Ref<SceneObject> CBaseRoleAction::FShowContainer() const { return Object().Child("ShowBodyContainer"); }
Ref<SceneObject> CBaseRoleAction::FShowTraffic() const { return Object().Child("ShowTraffic"); }

// --- Pictures

bool CBaseRoleAction::is2WayPose(E_Pose eAction) { return CClientPubFunc::GetMotionRjCount(eAction) != 8; }

std::string CBaseRoleAction::GetActionPicName(E_Pose eAction, int byDirection) {
    const bool eightWays = !is2WayPose(eAction) || eAction == E_Pose::Bath;
    return Format("{0:D2}", static_cast<int>(eAction) + (eightWays ? gRoleConst::C_8Way.at(byDirection) : 0));
}

int CBaseRoleAction::GetFace(Vec2 vStart, Vec2 vEnd) {
    // Counted from upwards, to the left; each direction has 45 degrees.
    const float angle = std::atan2(vEnd.y - vStart.y, vEnd.x - vStart.x) / 3.1415927f * 180;
    return static_cast<int>(std::fmod(angle - 90 + 360 + 22, 360.f) / 45);
}

uint8_t CBaseRoleAction::GetRj(E_Pose eAction, int byDirection) {
    return static_cast<uint8_t>(static_cast<int>(eAction) +
                                (is2WayPose(eAction) ? int{byDirection > 4} : byDirection));
}

E_Pose CBaseRoleAction::GetPose(uint8_t byRj) {
    using enum E_Pose;
    // In the order of their numbers, each reaches up to the next one.
    static constexpr E_Pose kPoses[] = {Walk, Stand, Prepare, Riding,    Lie,      Defend, Hit,
                                        Long, Short, Jump,    ShortSpec, LongSpec, Magic,  Archery,
                                        Sit,  Wave,  shoot,   Run,       Bath};
    if (byRj >= static_cast<int>(Bath) + 8) return Stand;
    const auto next =
        std::ranges::upper_bound(kPoses, byRj, {}, [](E_Pose pose) { return static_cast<int>(pose); });
    return *std::prev(next);
}

void CBaseRoleAction::CommSetSpriteAnim(Ref<SpriteAnimation> cSprAni, E_Pose ePose, int byDirection) {
    cSprAni->SetPrefix(GetActionPicName(ePose, byDirection) + "-");
    cSprAni->SetFramesPerSecond(5);
    cSprAni->SetLoops(ePose != E_Pose::Lie);  // who fell stays down
    cSprAni->Restart();
}

void CBaseRoleAction::SetEmotionAnim(int iEmotion, Ref<SpriteAnimation> cSprAni, bool bLoop) {
    cSprAni->SetPrefix("E" + std::to_string(iEmotion));
    cSprAni->SetFramesPerSecond(5);
    cSprAni->SetLoops(bLoop);
    cSprAni->Restart();
}

// --- Atlases

namespace {

struct Wanted {
    Ref<Sprite> sprite;
    std::string file;
    int number;
    std::string colors;
    E_TemplateUseType use;
};
std::vector<Wanted> g_wanted;  // each sprite once

Ref<Atlas> Find(const Wanted& wanted) {
    const auto atlases = CAtlasManager::Current();
    if (!atlases) return nullptr;
    const auto& [sprite, file, number, colors, use] = wanted;
    switch (use) {
        case E_TemplateUseType::RoleAtlas:
            if (const auto atlas = atlases->GetAtlas_Equip(number, colors)) return atlas;
            return atlases->GetAtlas_Npc(number, colors);
        case E_TemplateUseType::FightAtlas:
            if (const auto atlas = atlases->GetAtlas_Npc(number, colors)) return atlas;
            return atlases->GetAtlas_Equip(number, colors);
        case E_TemplateUseType::NpcAtlas:
        case E_TemplateUseType::NpcHeadAtlas:
        case E_TemplateUseType::MiniMapObj:
            return atlases->GetAtlas_Npc(number, colors);
        case E_TemplateUseType::NpcWeapon:
            return atlases->GetAtlas_Equip(number, colors);
        case E_TemplateUseType::TrafficSkinAtlas: {  // "03_01", or none
            const auto part = [&](size_t at) {
                const auto digits = std::string_view(colors).substr(std::min(at, colors.size()), 2);
                return ParseNumber<int>(digits).value_or(0);
            };
            return atlases->GetAtlas_TrafficSkin(number, part(0), part(3));
        }
        default:
            return atlases->GetAtlas_Role(number);
    }
}

}  // namespace

void CBaseRoleAction::DoAtlasDownload(Ref<Sprite> cSp, int wPicNum, std::string_view colors,
                                      E_TemplateUseType eType, bool NeedCheckRam) {
    CancelDownload(cSp);
    if (wPicNum == 0) return;
    const auto memory = Manager<CMemoryManager>();
    if (eType == E_TemplateUseType::RoleAtlas && NeedCheckRam && memory && !memory->CanDownloadRoleAtlas())
        return;
    auto name = gGameRuleFunc::CombineNumAndColorToFileName(wPicNum, colors);
    if (!name.Colored) name = gGameRuleFunc::CombineNumAndTrafficSkinToFileName(wPicNum, colors);
    const std::string file = "Atlas_Role_" + name.Name;
    g_wanted.push_back({cSp, file, wPicNum, std::string(name.Colored ? colors : ""), eType});
    QZ::CallDownload(file, "Role/", eType);
}

void CBaseRoleAction::CancelDownload(Ref<Sprite> cSp) {
    std::erase_if(g_wanted, [&](const Wanted& wanted) { return !wanted.sprite || wanted.sprite == cSp; });
}

void CBaseRoleAction::OnCompleteDownloadAtlas(const COneDownloadRec& cDown) {
    // A figure that hears of its atlas may ask for others.
    std::vector<Wanted> served;
    std::erase_if(g_wanted, [&](Wanted& wanted) {
        if (wanted.file != cDown.DownloadFileName() || !Find(wanted)) return false;
        served.push_back(wanted);
        return true;
    });
    for (const Wanted& wanted : served) {
        if (!wanted.sprite) continue;
        wanted.sprite->SetAtlas(Find(wanted));
        wanted.sprite->MakeNatural();
        if (const auto figure = wanted.sprite->Object().GetAbove<CBaseRoleAction>())
            figure->AfterAtlasDownloadDo(wanted.sprite, wanted.use);
        else if (wanted.use == E_TemplateUseType::NpcHeadAtlas)
            g_Func::SetspriteName(wanted.sprite, "00-1");
    }
}

void CBaseRoleAction::AfterAtlasDownloadDo(Ref<Sprite>, E_TemplateUseType) { Refresh(); }
