/*
 * Fills an NPC's record from the table and passes calls about pose, place, speed and direction on
 * to its figure. The figure holds the state that is shown, so questions about it go there too.
 * While there is none, the answers are fixed: hidden, step 0, facing right and down.
 */
#include "client/chars/TBaseNpc.h"

#include "client/actions/CNpcAction.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/MapRules.h"
#include "client/base/types/E_Face.h"
#include "engine/text/Label.h"

void TBaseNpc::LoadFromNpcID(int NpcID) {
    const COneNpcData& npc = DataMgrs::NpcData->FindOne(NpcID);
    if (npc.ID == 0) return;
    Used = true;
    ID = npc.ID;
    // A pet's stands in the field in which it is renamed, where marks mean nothing.
    Name = Hum_Kind == E_HumKind::FollowNpc ? GivenName(StripMarks(npc.Name.Str()))
                                            : GivenName::OfTable(npc.Name.Str());
    DBKind = npc.Kind;
    NpcShowKind = npc.NpcKind;
    HeadPicNum = npc.HeadPic;

    // Name, kind and head picture are the NPC's own, but body and colours come from the one whose
    // look it has. For that, m_wModelingID has to be set before loading.
    const COneNpcData& look = DataMgrs::NpcData->FindOne(ModelingID());
    // Only the last three digits are the number of the picture: 12034 gives 34.
    Face = look.GMask % 1000;
    BodyStyle = look.GRole % 1000;
    HeadStyle = 0;
    Pallet = rPallet();
    int group = 0;
    // The order is the numbering of the groups: top 1, middle 2, bottom 3, weapon 4.
    for (const int code : {look.TopColorNo, look.MiddleColorNo, look.BottomColorNo, look.WeaponColorNo})
        Pallet.SeparatePatt(code, ++group);
}

std::string TBaseNpc::ColorTable() const {
    return m_cNpcShow ? m_cNpcShow->ColorTable() : DataMgrs::NpcData->GetColorTable(ModelingID());
}

void TBaseNpc::KillShowObj() {
    if (m_cNpcShow) Destroy(&m_cNpcShow->Object());
}

E_ShowState TBaseNpc::ShowStatus() const { return m_cNpcShow ? m_cNpcShow->ShowStatus() : E_ShowState::Hide; }
void TBaseNpc::SetShowStatus(E_ShowState state) {
    if (m_cNpcShow && state != ShowStatus()) m_cNpcShow->SetShowStatus(state);
}

void TBaseNpc::SetPose_Kind(E_Pose pose) {
    if (pose == E_Pose::Sit && NpcShowKind) return;
    if (m_cNpcShow) m_cNpcShow->SetPose(pose);
    // Read back from the figure, which may have taken another pose than the one asked for.
    m_Pose = m_cNpcShow ? m_cNpcShow->CurrPose() : pose;
}

uint8_t TBaseNpc::GetForceStep() const { return m_cNpcShow ? m_cNpcShow->ForceStep() : 0; }
void TBaseNpc::SetForceStep(uint8_t byForceStep) {
    if (m_cNpcShow) m_cNpcShow->SetForceStep(byForceStep);
}

void TBaseNpc::SetMapXY(float fMapX, float fMapY) {
    if (m_cNpcShow) m_cNpcShow->SetPosition(fMapX, fMapY);
}

void TBaseNpc::SetSpeed(float fVal) {
    if (m_cNpcShow) m_cNpcShow->SetMoveSpeed(fVal);
}

uint8_t TBaseNpc::Direction() const {
    return m_cNpcShow ? m_cNpcShow->Direction() : static_cast<uint8_t>(E_Face::RightDown);
}
void TBaseNpc::SetShowDirection(uint8_t byDirection) {
    if (m_cNpcShow) m_cNpcShow->SetDirection(byDirection);
}

void TBaseNpc::SetShowDirection2(Vec2 target) {
    if (!m_cNpcShow) return;
    // Both places get a negative y before they are compared, so a target at y 50 is the same as
    // one at -50. Rounding keeps fractions of a pixel from turning the figure.
    const auto whole = [](Vec2 place) { return TPoint::Round({place.x, -std::abs(place.y)}).ToV2(); };
    SetShowDirection(static_cast<uint8_t>(gGameRuleFunc::GetDirection(
        static_cast<E_Face>(Direction()), whole(m_cNpcShow->GetPosition()), whole(target))));
}
