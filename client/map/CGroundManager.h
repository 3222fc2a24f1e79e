#pragma once
// Lays the tiles of the maps that are made of them: the slanted floor and the standing blocks of a maze, and
// the large squares of a world map, before a black backdrop. A part of the map's object.
#include <map>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"

class Sprite;
enum class E_TemplateUseType;
struct COneGroundData;
struct rMazeElmInfo;

class CGroundManager final : public Component {
public:
    void SetGround(const COneGroundData* ground);  // in the place of the one before; null for none
    void CheckMazeInScreenDownload(const Rect& view);
    void AfterAtlasDownloadDo(const std::string& file);

private:
    struct Tile {
        int atlas;
        std::string picture;
        bool stands;  // a copy of "Maze/MazeElm" instead of "Maze/MazeGround"
        Vec2 place;
        Vec2 size;                 // none keeps that of the template
        std::optional<int> depth;  // likewise
        E_TemplateUseType use;
        Ref<Sprite> sprite;  // once it has been in sight
    };

    void OnLateFrame() override;
    void AddMazeCell(const COneGroundData& ground, const rMazeElmInfo& cell, int column, int row);
    void Show(Tile& tile);
    void Fetch(const Tile& tile);
    void ShowBackdrop(int below);

    std::vector<Tile> m_tiles;
    Ref<SceneObject> BlackMask;
};
