#pragma once
// The camps of the map: the doors to the players' houses, each a picture under its owner's name and door
// plate. They cost nothing while they stand; a tap asks to go in.
#include <array>

#include "client/base/types/GivenName.h"
#include "client/base/types/gFurConst.h"
#include "engine/core/SceneObject.h"

class PacketReader;

struct TRe_CampData {
    int32_t MasterID = 0;  // 0 in a free slot
    uint16_t ID = 0;       // the item that has put it up
    int32_t MapX = 0, MapY = 0;
    uint8_t CampKind = 0, CampMake = 0;  // its look; see gFurConst::CampPicture
};

class CCampManager final : public Component {
public:
    void AddAllCamp();  // the map is ready
    void ClearAll();
    void ChangeCampSize();  // the player can have the camps of others drawn small
    int CampNum() const;    // that are shown

    void RevNewCamp(PacketReader& in);
    void RevOldCamp(PacketReader& in);  // all of the scene
    void RevPlayersCloseCamp(PacketReader& in);
    void RevChangCamp(PacketReader& in);
    void RevDoorplates(PacketReader& in);
    void RevNoDoorplate(PacketReader& in);

private:
    struct TRe_Camp : TRe_CampData {
        Ref<SceneObject> shown;
    };
    void OnCreate() override;
    TRe_Camp* FindId(int owner);  // 0 finds a free slot
    bool AddCamp(TRe_Camp& camp);
    static void DelCamp(TRe_Camp& camp);
    static void Draw(const TRe_Camp& camp);
    void ChangeDoorplateDo(int owner, GivenName text);
    void SendClickCamp(int owner);
    void SendEnterCamp(int owner);

    std::array<TRe_Camp, gFurConst::MaxCampPerScene> CampAry;
};
