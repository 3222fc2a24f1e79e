#pragma once
// The scenes. Each template of a dungeon also answers under the ten numbers of its running copies.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneSceneData.h"

enum class E_LandType : uint8_t {
    None,
    Outskirts,
    InCity,
    InRoom,
    Cave,
    Ship,
    Piece_Grass,
    FightBG,
    WorldMap,
    Piece_SuspensionLava,
    Piece_SeaIsland,
    Piece_SuspensionWater,
    Piece_Desert,
    InWater = 14
};

class CSceneDataManager final : public CDataBehaviour_Bytes<COneSceneData> {
public:
    const COneSceneData& FindOne(int scene) const { return DataMap[scene]; }
    bool Exists(int scene) const { return DataMap.Has(scene); }
    std::string GetName(int scene) const { return FindOne(scene).Name; }
    E_LandType GetLandType(int scene) const { return static_cast<E_LandType>(FindOne(scene).LandType); }
    uint8_t FindLimitType(int scene) const { return FindOne(scene).LimitType; }
    bool IsNoTravel(int scene) const { return FindLimitType(scene) & 4; }  // nothing takes the player away
    bool IsNoCamp(int scene) const { return FindLimitType(scene) & 64; }

    // The templates of dungeons in the order of the table, at most 25. The copies of the n-th one, from 0,
    // are the scenes 61501 + 10·n to 61510 + 10·n.
    const std::vector<uint16_t>& DungeonTemplates() const { return m_dungeons; }

private:
    bool LoadDataFromBytes(Bytes file) override;
    void HandleAddOne(const COneSceneData& scene) override;

    std::vector<uint16_t> m_dungeons;
};
