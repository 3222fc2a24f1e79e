#pragma once
// The contents of a map file (docs/maps.md): the map's size, its block grid, where its scenery stands, and
// the tiles of a maze or a world map.
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "client/base/types/gDataConst.h"
#include "client/map/BlockGrid.h"

struct rElmInfo {
    uint32_t uiName = 0;            // in the table of elements
    int16_t shLeft = 0, shTop = 0;  // y downwards
};

struct rMazeElmInfo {
    uint16_t GroundID = 0, BlockID = 0;  // atlases; 0 for none
    uint8_t GroundKind = 0;              // the picture, from 1
    uint8_t BlockIndex = 0;              // is added to the atlas's number
    uint8_t BlockKind = 0;
    int32_t BaseY = 0;  // the depth at which the block is drawn
};

struct rWaveRecord {
    uint16_t WaveBlockX = 0, WaveBlockY = 0;
    uint8_t WaveNo = 0, WaveDist = 0;
};

struct rGeolRecord {
    uint8_t Attr = 0;
    uint16_t Left = 0, Top = 0, Right = 0, Bottom = 0;
};

struct rRGBInfo {
    uint8_t Red = 0, Green = 0, Blue = 0;
};

struct COneGroundData {
    // Throws std::runtime_error for a file that is cut or names sizes that no map has.
    static std::shared_ptr<COneGroundData> LoadGround(std::span<const uint8_t> file);

    int32_t mMapWidth = 0, mMapHeight = 0;
    uint16_t mNewID = 0;       // the set of ground pictures
    BlockGrid arybyTempBlock;  // furniture changes it
    std::vector<rElmInfo> aryElmInfo;

    uint8_t mMazeKind = gDataConst::Maze_None, mMazeCol = 0, mMazeRow = 0;
    std::vector<rMazeElmInfo> aryMazeElmInfo;  // column by column

    // What map editors note; the game asks for none of it.
    uint16_t mNewX = 0, mNewY = 0;
    std::vector<rWaveRecord> aryWaveRecord;
    uint8_t mGarNpcCnt = 0, mGeolBaseAtt = 0;
    std::vector<rGeolRecord> aryGeolRecord;
    std::string PlaceName;
    int32_t iGM_MapX = 0, iGM_MapY = 0;
    rRGBInfo RGB;
};
