#pragma once
// The inn: it keeps pets, gives a night's rest, and is a place to come back to for those who have slept
// there.
class Visitor;

void OpenStable(Visitor& visitor);  // shows the form for pets; the client does so only during an event
void OfferRest(Visitor& visitor);
