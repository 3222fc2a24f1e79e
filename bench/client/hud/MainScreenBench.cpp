// The main screen, which stays in sight the whole time: its logic in a frame in which nothing changes, and
// its way from the template to the quads that are drawn. No form is larger.
#include <benchmark/benchmark.h>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/shop/CShoppingManager.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Stage.h"
#include "engine/resource/Resources.h"
#include "tests/Folders.h"

namespace {

class Game {
public:
    Game() {
        Log::SetLevel(Log::Level::Error);
        QZ::SetGameClosed(false);  // an earlier benchmark may have ended a whole client
        Resources::SetFolders({ProjectPath("sample/content/forms")});
        SceneObject::Create("UI Root_Form")->Add<Stage>();
        const auto game = SceneObject::Create("Game");
        game->Add<CHumManage>()->LoginCallCreatePlayer();
        game->Add<CShoppingManager>();
        game->Add<HintMarks>();
        game->Add<CDuplicationManager>();
        DataMgrs::SceneData = game->Add<CSceneDataManager>();
        Show();
    }
    void Show() { m_screen = Resources::Make("Prefabs/UI_Main", QZ::FormRoot()); }
    void Hide() { Destroy(m_screen); }
    void Step() { m_world.Step(); }
    void Draw() {
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }

private:
    World m_world;
    Ref<SceneObject> m_screen;
};

void MainScreenIdles(benchmark::State& state) {
    Game game;
    for (int i = 0; i < 10; ++i) game.Step();
    for (auto _ : state) game.Step();
}
BENCHMARK(MainScreenIdles)->Unit(benchmark::kMicrosecond);

void MainScreenOpens(benchmark::State& state) {
    Game game;
    for (auto _ : state) {
        state.PauseTiming();
        game.Hide();
        game.Step();
        state.ResumeTiming();
        game.Show();
        game.Step();
        game.Draw();
    }
}
BENCHMARK(MainScreenOpens)->Unit(benchmark::kMillisecond);

}  // namespace
