#pragma once
// The picture behind the login: one of those that the server lists,
// or else the one that ships with the client.
#include "engine/core/Component.h"

class LoginPicture final : public Component {
private:
    void OnStart() override { Run(DownLoadTxtFile()); }
    Routine DownLoadTxtFile();
};
