#pragma once
// What a player lets the others do with the character: character.State<Switches>().
struct Switches {
    bool challenges = true, joiningFights = true, trade = true, teams = true;
};
