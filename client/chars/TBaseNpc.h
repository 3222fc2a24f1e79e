#pragma once
// An NPC: what the table says of it, and the figure that shows it.
#include "client/base/types/E_Pose.h"
#include "client/chars/CHuman.h"

class CNpcAction;

class TBaseNpc : public CHuman {
public:
    uint8_t DBKind = 0, NpcShowKind = 0;
    uint16_t Face = 0, BodyStyle = 0, HeadPicNum = 0;  // numbers of pictures
    uint8_t HeadStyle = 0;
    uint16_t m_wModelingID = 0;  // whose look it has, 0 for its own

    uint16_t ModelingID() const { return m_wModelingID ? m_wModelingID : static_cast<uint16_t>(ID); }
    Ref<CNpcAction> CurrentShowObj() const { return m_cNpcShow; }  // empty while it isn't shown

    // Fills the record from the table of NPCs. A number that the table lacks changes nothing.
    void LoadFromNpcID(int NpcID);

protected:
    Ref<CNpcAction> m_cNpcShow;
};
