#pragma once
// What lies around something on its four sides.
struct RBorder {
    int Top = 0, Botton = 0, Left = 0, Right = 0;

    constexpr int borderWidth() const { return Left + Right; }
    constexpr int borderHeight() const { return Top + Botton; }
    constexpr bool IsUnset() const { return Top <= 0 && Botton <= 0 && Left <= 0 && Right <= 0; }

    constexpr bool operator==(const RBorder&) const = default;
};
