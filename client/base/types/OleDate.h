#pragma once
// Times of the server: days since 30 December 1899, with the time of day as the fraction. Both sides take
// them as local times.
#include <functional>
#include <string>
#include <string_view>

namespace OleDate {

double Now();
// Only differences count. They stay right when the clock is set, summer time begins or the machine has slept.
double Steady();
// Both then go by this clock, for runs that don't keep the system's pace. An empty one ends that.
void UseClock(std::function<double()> now);

bool IsValid(double days);  // a calendar knows it

// Fills in "yyyy-MM-dd HH:mm:ss" or parts of it;
// other characters stay. A time that no calendar knows counts as 0.
std::string Text(double days, std::string_view pattern);

}  // namespace OleDate
