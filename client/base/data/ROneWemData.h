#pragma once
// A decoration of the map: where it stands, and how its picture moves.
#include <cstdint>
#include <string>

class RecordLayout;

struct ROneWemData {
    int32_t Number;
    int32_t indexX, indexY;
    uint8_t Frame;  // pictures on top of each other
    uint16_t GapTime;
    uint16_t Width, Height;  // of all frames together
    uint8_t Alpha;
    uint8_t Level;
    uint8_t FStart;

    std::string ElmName() const { return std::to_string(Number); }
    uint16_t HalfWidth() const { return (Width + 1) / 2; }
    uint16_t OneFrameHeight() const { return Frame > 1 ? Height / Frame : Height; }

    static const RecordLayout& Layout();
};
