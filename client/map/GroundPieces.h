#pragma once
// The ground of a map as pictures of 1024 by 1024 units, copies of "Ground/0000". Each is fetched when it
// comes into sight, and takes the taps that make the player walk. A part of the map's object.
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"

class Sprite;

class GroundPieces final : public Component {
public:
    // `set` is the number in the names of the pictures; the size is that of the map.
    void CreateGroundPicList(int set, int width, int height, bool forMovie);
    void Refresh(const Rect& view, bool load);  // without `load`, those out of sight are hidden
    void AfterMapAtlasDownload(const std::string& file);

private:
    void OnLateFrame() override;
    struct Piece {
        Ref<Sprite> sprite;
        Ref<SceneObject> coarse;
    };
    void Fetch(Piece& piece);
    std::string FileOf(const Piece& piece) const;

    std::vector<Piece> FAryGroundPics;
    int m_set = 0;
    bool m_forMovie = false;
    double m_since = 0;  // when they were made
};
