#include "client/chars/TBaseNpc.h"

#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"

void TBaseNpc::LoadFromNpcID(int NpcID) {
    const COneNpcData& npc = DataMgrs::NpcData->FindOne(NpcID);
    if (npc.ID == 0) return;
    Used = true;
    ID = npc.ID;
    Name = std::string(npc.Name);
    DBKind = npc.Kind;
    NpcShowKind = npc.NpcKind;
    HeadPicNum = npc.HeadPic;

    const COneNpcData& look = DataMgrs::NpcData->FindOne(ModelingID());
    Face = look.GMask % 1000;
    BodyStyle = look.GRole % 1000;
    HeadStyle = 0;
    Pallet = rPallet();
    int group = 0;
    for (const int code : {look.TopColorNo, look.MiddleColorNo, look.BottomColorNo, look.WeaponColorNo})
        Pallet.SeparatePatt(code, ++group);
}
