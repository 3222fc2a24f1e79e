#pragma once
// A training ticket buys time in scenes of their own.
#include <string>

class PacketReader;

namespace Training {

std::string TimeLeftText(int minutes);  // with the name of the ticket that is in use
void RevTrainMsg(PacketReader& in);
void AskGoToTrainScene();

}  // namespace Training
