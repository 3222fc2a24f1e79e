#pragma once
// Where the client keeps what belongs to its player. He may have the clients of several operators, and no
// server gets the logins of another one's.
#include <string>

namespace PlayerFolders {

// One for all, such as --data names, or the operator's own in the folders of the desktop. client.json and the
// content that ships must be there by then.
void Choose(const std::string& forAll = {});

}  // namespace PlayerFolders
