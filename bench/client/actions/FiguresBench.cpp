// A crowded town: 150 players in eight layers walk about, each in colours of its own, and a few turn in every
// frame. Counts all that happens up to drawing. Needs the project's folder as the working one.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "client/actions/CRoleAction.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "engine/app/App.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Stage.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "sample/pack/Image.h"

namespace {

// Writes a throwaway content folder of stub atlases, loads an item table to match, dresses the
// players from both, and then times a step of the app together with the building of its panels.
// The parts are tied by numbers: the BoyGID2 of an item has to name an atlas that WriteAtlases has
// written. The folders are set before the first resource is made, and the table is loaded before
// the players put on its items.
constexpr int kPlayers = 150, kClothes = 4201;  // and five more atlases behind it
constexpr uint8_t kMan = 3;

// One series of pictures for all atlases.
void WriteAtlases(const std::string& folder) {
    // Ten poses of four frames give forty names, and all of them point to the same rectangle, so
    // one picture of 60 by 90 serves for everything.
    std::string xml = R"(<atlas picture="Figure.png">)";
    for (const char* pose : {"00", "01", "02", "03", "04", "08", "09", "10", "11", "12"})
        for (int frame = 1; frame <= 4; ++frame)
            xml += fmt::format(R"(<picture name="{}-{}" at="0,0" size="60,90" margins="34,20,34,18"/>)", pose,
                               frame);
    xml += "</atlas>";
    Files::Write(folder + "/Figure.png", EncodePng(Image(60, 90)));
    for (const int number : {4000, 4100, 4201, 4202, 4203, 4204, 4205, 4206})
        Files::Write(fmt::format("{}/Atlas_Role_{}.xml", folder, number), Bytes(xml.begin(), xml.end()));
}

void WalkingTown(benchmark::State& state) {
    // The process number in the name keeps two runs at the same time out of each other's files.
    const auto content = std::filesystem::temp_directory_path() / fmt::format("figures-{}", getpid());
    std::filesystem::create_directories(content / "Atlas/Role");
    WriteAtlases(content / "Atlas/Role");
    Resources::SetFolders({content, "sample/content/forms"});

    App app({.display = App::Options::Display::None});
    const auto town = SceneObject::Create("UI Root");
    town->Add<Stage>();
    DataMgrs::ItemData = SceneObject::Create("Data")->Add<CItemDataManager>();
    Bytes table = COneItemData::Format().Begin();
    for (uint16_t slot = 1; slot <= 6; ++slot) {
        // Slot 1 gets 4201 and slot 6 gets 4206, which are the last six atlases written above.
        COneItemData item{.ID = slot, .BoyGID2 = static_cast<uint16_t>(kClothes + slot - 1)};
        item.FitType = static_cast<uint8_t>(slot);
        for (auto* colors : {&item.TopColorNo, &item.MiddleColorNo, &item.BottomColorNo, &item.WeaponColorNo})
            colors->fill(444444444);
        COneItemData::Format().Append(table, &item);
    }
    DataMgrs::ItemData->Load(table);

    std::vector<Ref<CRoleAction>> players;
    for (int i = 0; i < kPlayers; ++i) {
        const auto player = players.emplace_back(Resources::Make("Prefabs/Role", town)->Get<CRoleAction>());
        player->SetSex(kMan);
        player->SetHair(kMan, 0);
        for (int item = 1; item <= 6; ++item) player->SetEquip(kMan, item);
        player->SetMaterialChangeColor(rPallet(static_cast<uint8_t>(i % 10)));
        player->SetPose(E_Pose::Walk);
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < kPlayers; ++i) {
            SceneObject& figure = players[i]->Object();
            figure.SetPosition(figure.Position() + Vec3(i % 2 ? 0.5f : -0.5f, 0));
            // Spreads the turns over the frames: in frame 1 they fall to players 59 and 119, in
            // frame 60 to players 0, 60 and 120, so it is two or three a frame.
            if ((frame + i) % 60 == 0) players[i]->FaceTurnRight(true);
        }
        app.Step();
        for (Panel* panel : Panel::InOrder()) panel->Build();
    }
    std::filesystem::remove_all(content);
}
BENCHMARK(WalkingTown)->Unit(benchmark::kMillisecond);

}  // namespace
