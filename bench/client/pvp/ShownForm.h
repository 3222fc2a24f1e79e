#pragma once
// A form in the whole client, with frames up to the quads that are drawn.
#include <benchmark/benchmark.h>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/UIHandle.h"
#include "engine/draw/Panel.h"
#include "tests/Folders.h"
#include "tour/program/Playthrough.h"

class ShownForm : public Playthrough {
public:
    explicit ShownForm(Ref<CBaseForm> (*find)()) : Playthrough(BuildPath("world")) {
        Log::SetLevel(Log::Level::Error);
        if (!Play(ProjectPath("tour/ways/rich.txt"))) throw std::runtime_error("no way into the game");
        form = find();
        form->Appear();
        Frames(300);  // the template and its pictures come
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Step();
            for (Panel* panel : Panel::InOrder()) panel->Build();
        }
    }
    void Click(std::string_view button) { form->FShowObj()->Find(button)->Get<Button>()->onClick(); }

    Ref<CBaseForm> form;
};

template <class T>
Ref<CBaseForm> FormOf() {
    return Form<T>();
}

// Copied from its template, as the first time in each scene.
template <class T>
void ContestFormOpens(benchmark::State& state) {
    ShownForm game(FormOf<T>);
    for (auto _ : state) {
        state.PauseTiming();
        game.form->Disappear();
        Destroy(game.form->FShowObj());
        game.Frames(1);
        state.ResumeTiming();
        game.form->Appear();
        game.Frames(1);
    }
}
