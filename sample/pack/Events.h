#pragma once
// Turns the readable events of the sample world into the files for client and server; see docs/events.md.
#include "sample/pack/Packer.h"

class TablesSource;

// Of all text files in a folder: "Eve.emg" with every scene of the tables, "EveDoorLinks", and the server's
// list of actions. What people say in them joins the table of talks. Throws a Mistake.
Packer::Output MakeEvents(const std::filesystem::path& folder, TablesSource& tables);
