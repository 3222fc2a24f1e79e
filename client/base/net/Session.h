#pragma once
// The time from a login until the logout or the loss of the line. Questions, slot locks and waiting requests
// remember its number, and are over once it has changed.

namespace Session {

unsigned Number();
void End();

}  // namespace Session
