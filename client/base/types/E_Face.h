#pragma once

// Where a figure looks.
enum class E_Face { Up, LeftUp, Left, LeftDown, Down, RightDown, Right, RightUp, Max };
