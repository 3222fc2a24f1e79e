#pragma once
// Those who sit on a piece of furniture, while it is moved, turned or taken away.
class CBasePlayer;
class TGdUtensil;
enum class E_Pose;

namespace HomeSeats {

E_Pose PoseOf(const CBasePlayer& player);  // he stands without a seat
void MoveAlong(const TGdUtensil& piece);
void GetUp(CBasePlayer& player);               // also out of a bath
void GetUpFrom(const TGdUtensil& piece);       // before it goes
void TakeAgain(CBasePlayer& player);           // his seat or place in a bath, with a new figure
void TakePetAlong(const CBasePlayer& player);  // whose pet has a new figure, if they train

}  // namespace HomeSeats
