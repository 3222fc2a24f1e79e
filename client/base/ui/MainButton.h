#pragma once
// A form says in its own file which button of the main screen opens it:
//
//   const MainButton<CUI_WellForm> kButton("Btn_Well");
#include <utility>
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/UIHandle.h"

// The buttons by their paths, for the main screen.
inline auto& MainButtons() {
    static std::vector<std::pair<const char*, Ref<CBaseForm> (*)()>> all;
    return all;
}

template <class T>
struct MainButton {
    explicit MainButton(const char* path) {
        MainButtons().emplace_back(path, []() -> Ref<CBaseForm> { return Form<T>(); });
    }
};
