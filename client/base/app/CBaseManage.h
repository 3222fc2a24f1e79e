#pragma once
// Base of the managers that hold something of the account that is logged in.
#include "engine/core/Component.h"

class CBaseManage : public Component {
public:
    virtual void ResetOnLogout() = 0;
};
