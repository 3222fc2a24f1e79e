#pragma once
// What the parts of the client do when the game gets somewhere:
// lists of steps in the .cpp, to which each part adds its own.
// A part that isn't there is passed over; a fault in one step is logged and costs only that one.
namespace GameSteps {

void EachFrame();
bool GoBack();  // the back key: closes what is in front; false when there was nothing

void BeforeScene();      // the old scene is still there
void AfterScene();       // the new one is there
void AfterLoginScene();  // and it is the login scene, or
void AfterGameScene();   // the game scene
void InGame();           // a moment after the game scene has come
void FirstInGame();      // the same, once after each login
void ForgetAccount();    // on the way to the login scene

}  // namespace GameSteps
