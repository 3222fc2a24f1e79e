#pragma once
// The residents who look for company at the mouth of the cave: they open dungeons, form teams and join those
// of players. Each comes into the game when he is first needed.
class GameServer;
class Visitor;

Visitor* HireAdventurer(GameServer& server);  // null when all are taken
void DismissAdventurer(Visitor& one);         // home and rested; nothing for anybody else
void BringAlong(Visitor& adventurer, Visitor& player, int place);  // to his side; places count from 0
