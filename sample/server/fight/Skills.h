#pragma once
// The skills that a character has learned. They get better with use.
#include <cstdint>
#include <map>

class PacketWriter;
class Visitor;
struct Character;

// character.State<Skills>(). The first skills of all looks are known as gSkillConst::FirstSkill.
struct Skills {
    struct Learned {
        uint8_t level = 1;
        int32_t experience = 0;
        uint16_t key = 0;  // its place in the client's list
    };
    std::map<uint16_t, Learned> learned;
};

// These tell the client. False for a skill that characters can't learn.
bool TeachSkill(Visitor& one, uint16_t skill, int level = 1);
void PractiseSkill(Visitor& one, uint16_t skill);
// What the tree of the character's element offers to these attributes.
void LearnFromTree(Visitor& one);

void WriteSkills(PacketWriter& out, const Character& one);  // as the character's condition lists them
