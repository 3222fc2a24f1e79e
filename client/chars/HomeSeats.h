#pragma once
// Those who sit on a piece of furniture, while it is moved, turned or taken away.
class TGdUtensil;

namespace HomeSeats {

void MoveAlong(const TGdUtensil& piece);
void GetUpFrom(const TGdUtensil& piece);  // before it goes

}  // namespace HomeSeats
