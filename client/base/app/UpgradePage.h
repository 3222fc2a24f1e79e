#pragma once
// The page in the browser from which a newer client can be had. Its address is a file of the download server.
class COneDownloadRec;

namespace UpgradePage {

void Call();                         // asks for the address; the rest follows by itself
void Open(COneDownloadRec& record);  // opens the page and ends the game
void Fail(COneDownloadRec& record);  // back to the login

}  // namespace UpgradePage
