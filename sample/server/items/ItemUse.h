#pragma once

class Visitor;
struct CarriedThing;

// Whether what has just restored so much is to be taken away. A bottle stays until it is empty.
bool IsUsedUp(Visitor& by, CarriedThing& thing, int restored);
