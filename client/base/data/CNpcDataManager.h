#pragma once
// The people, pets and monsters. A number that the table lacks reads as a record of zeros.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneNpcData.h"

// What a figure on the map is.
enum class NpcKind : uint8_t {
    None,
    Npc_MasCot,
    Npc_Famous,
    Npc_Merchant,
    Npc_Village,
    Npc_FourFace,
    Npc_Box,
    Npc_Minon,
    Npc_AniPic,
    Npc_Pic,
    Npc_Entrace,
    Npc_Invisible = 23,
};
// The side of a figure's pictures in pixels.
enum class E_JmaPicSize : uint8_t { _128, _256 };

class CNpcDataManager final : public CDataBehaviour_Bytes<COneNpcData> {
public:
    const COneNpcData& FindOne(int id) const { return DataMap[id]; }

    std::string GetName(int id) const;
    uint8_t GetKind(int id) const { return FindOne(id).Kind; }
    uint8_t GetNpcKind(int id) const { return FindOne(id).NpcKind; }
    uint8_t GetBodyKind(int id) const { return FindOne(id).BodyKind; }
    E_JmaPicSize GetBodySizeKind(int id) const { return static_cast<E_JmaPicSize>(FindOne(id).SizeKind); }
    uint8_t GetVisibleKind(int id) const { return FindOne(id).VisibleKind; }
    uint16_t GetBodyPicNum(int id) const { return FindOne(id).GRole; }
    uint16_t GetWeaponPicNum(int id) const { return FindOne(id).WeaponPic; }
    uint16_t GetSmallHeadPicNum(int id) const { return FindOne(id).GMask; }
    uint16_t GetFacePicNum(int id) const { return FindOne(id).HeadPic; }
    uint8_t GetElement(int id) const { return FindOne(id).Element; }
    uint8_t GetGrowKey(int id) const { return FindOne(id).GrowKey; }
    uint8_t GetGenusKind(int id) const { return FindOne(id).GenusKind; }
    uint16_t GetStepSound(int id) const { return FindOne(id).StepSound; }
    uint8_t GetShadowSize(int id) const { return FindOne(id).ShadowSize; }
    uint8_t GetHangKind(int id) const { return FindOne(id).HangKind; }
    uint16_t IsMercenary(int id) const { return FindOne(id).MercenaryTime; }
    std::string GetColorTable(int id) const;  // 36 digits, nothing for a number that the table lacks
    bool IsForceStep(int id) const;           // whether an event picks the frames of its figure
    bool IsNoShowName(int id) const;
    bool GetIsForceStepNpc(int id) const;
    uint8_t FindNpcSkill(int id, int skill) const;  // its place among the three skills, 0 when it isn't there

    // Pets that grow are known by a key; reborn ones get a new number.
    uint16_t GetGrowKeyToId(uint8_t key) const;
    uint16_t NewNpcToOldNpc(uint16_t id) const;
    static uint16_t OldNpcToNewNpc(uint16_t id);
    static uint16_t RevDegreeFalg(uint16_t id);  // the mark of the pet's rebirth

private:
    void HandleAddOne(const COneNpcData& npc) override;

    std::unordered_map<uint16_t, uint16_t> NewIdToOldId;
    std::unordered_map<uint8_t, uint16_t> GrowKey_To_Id;
};
