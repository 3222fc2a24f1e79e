#pragma once
// A cover that is shown while one scene gives way to the next. A root scene may put one below its object
// "Game", which stays in all scenes.
#include "client/base/ui/CBaseView.h"

class CLoadingScreen final : public CSingleView<CLoadingScreen> {
public:
    void Show() { Object().SetActive(true); }
    void Hide() { Object().SetActive(false); }
};
