#pragma once
// Chance.

int RandomInt(int first, int last);          // any of the whole numbers between them, both included
float RandomFloat(float first, float last);  // anything between them
