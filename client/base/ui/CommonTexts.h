#pragma once
// The numbers of message texts that several features say; `cmake/text-places NUMBER` lists who does.
// Two of them may read alike here, and not on another server.
namespace Texts {

// Why something can't be done.
inline constexpr int kInFight = 72106, kInCrew = 2000024, kKeepsStall = 72178, kStallIsOpen = 90241,
                     kFishes = 90208, kGathers = 90337, kBagIsFull = 80335, kBagHasNoRoom = 73006,
                     kNoTravelFromHere = 1200150, kForbiddenWord = 90277, kNotWhileFighting = 1400025,
                     kTooFewPoints = 1100002, kNameIsTooLong = 1500048, kNotHere = 40097,
                     kNotUsableNow = 60045, kShowsReplay = 1400501, kBetterInFights = 80608,
                     kNoExchangeInFight = 80605, kNotExchangeable = 80606, kSpringStillWorks = 1100023,
                     kStopGathering = 90340, kNotDownloaded = 1600001, kIsLed = 1709620;

// Parts of sentences.
inline constexpr int kPieces = 40088, kColon = 80201, kComma = 80202, kOpenQuote = 80205, kCloseQuote = 80206,
                     kNoLimit = 1400902;

}  // namespace Texts
