#pragma once
// Turns the readable cut-scenes and guide of the sample world into the client's files; see docs/events.md.
// Both take all text files of a folder, and throw a Mistake.
#include "sample/pack/Packer.h"

class TablesSource;

// "Sty/NUMBER.sty" for each, and the table of their sounds. What is said joins the table of talks.
Packer::Output MakeCutscenes(const std::filesystem::path& folder, TablesSource& tables);

// "MissionList" and "MissionList_Beginner".
Packer::Output MakeGuide(const std::filesystem::path& folder, const TablesSource& tables);
