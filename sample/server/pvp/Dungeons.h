#pragma once
// Dungeons and cooperative teams; nobody belongs to both.
class Visitor;

bool IsInDungeon(Visitor& one);
bool IsInCooperativeTeam(Visitor& one);
