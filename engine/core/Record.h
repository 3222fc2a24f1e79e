#pragma once
// Data objects that live outside the tree: they are made and destroyed like scene objects and held by Refs,
// have a hook for either end, and stand in a list of all that live.
#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"

class Record : public Tracked {
public:
    template <class T, class... Args>
    static Ref<T> Make(Args&&... args) {
        auto made = std::make_unique<T>(std::forward<Args>(args)...);
        const Ref<T> ref = made.get();
        Enter(std::move(made));
        return ref;
    }

    static std::vector<Ref<Record>> All();  // in the order of making
    static size_t Count();

protected:
    virtual void OnCreate() {}
    virtual void OnDestroy() {}

private:
    friend void Destroy(Ref<Tracked>);
    static void Enter(std::unique_ptr<Record> record);
    void End();
};
