#pragma once
// Those who sit on a piece of furniture, while it is moved, turned or taken away.
class CBasePlayer;
class TGdUtensil;

namespace HomeSeats {

void MoveAlong(const TGdUtensil& piece);
void GetUpFrom(const TGdUtensil& piece);  // before it goes
void SitAgain(CBasePlayer& player);       // with a new figure, if he sat or bathed

}  // namespace HomeSeats
