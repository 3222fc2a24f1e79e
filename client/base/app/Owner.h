#pragma once
// The one object of a class, wherever it lives: its own Instance() if it has one, a form, or a manager. Empty
// while there is none.
#include "client/base/app/Managers.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/UIHandle.h"

template <class T>
Ref<T> Owner() {
    if constexpr (requires { T::Instance(); })
        return T::Instance();
    else if constexpr (std::derived_from<T, CBaseForm>)
        return Form<T>();
    else
        return Manager<T>();
}
