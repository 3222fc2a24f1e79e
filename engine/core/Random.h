#pragma once
// Chance.

void SeedRandom(unsigned seed);  // from here on it falls the same way each time

int RandomInt(int first, int last);          // any of the whole numbers between them, both included
float RandomFloat(float first, float last);  // anything between them
