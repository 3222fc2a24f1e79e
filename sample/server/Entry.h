#pragma once
// What a player gets on entering the game. Features add theirs with Hooks::EnterGame.

class Visitor;

void SendEntry(Visitor& visitor);
