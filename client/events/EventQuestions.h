#pragma once
// What the server asks or tells in the course of an event outside its results: a quiz, a night at the inn,
// a draw, and hints.
class PacketReader;

namespace EventQuestions {

void RevLightGuessQuestion(PacketReader& in);  // a riddle with four answers
void RevLightGuessAns(PacketReader& in);       // whether it was right
void RevPlayerRestINN(PacketReader& in);       // the price of a night
void RevInnResult(PacketReader& in);
void OfferGoldRandom(PacketReader& in);  // a draw, paid with gold
void OfferPointRandom(PacketReader& in);
void RevShowActiveTipMsg(PacketReader& in);  // a hint that depends on who was tapped
void ResultMsg(PacketReader& in);

}  // namespace EventQuestions
