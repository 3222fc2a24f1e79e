// The NPCs of a map: their rounds, what the server does with them, and their looks.
#include "client/base/app/GameRoot.h"
#include "client/base/resources/CStreamManager.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "engine/sound/Sound.h"
#include "tests/client/events/SceneTest.h"
#include "tests/engine/WavFile.h"
#include "tests/engine/ZipFile.h"

namespace {

using testing::ElementsAre;

// Adds what tests of NPCs share: messages that begin with an index, pictures by name, and a record
// of where somebody halts.
class Npcs : public SceneTest {
protected:
    static PacketWriter Of(int index) { return PacketWriter().Write<uint16_t>(index); }
    // Replaces the figure's pictures by a sheet with just these names, each a pose and a frame, as
    // in "12-2". The index is built after the last picture has gone in, so that it covers them
    // all.
    static void Draw(int index, std::initializer_list<const char*> names) {
        const auto sheet = std::make_shared<Atlas::Sheet>();
        for (const char* name : names) sheet->pictures.push_back({name, 0, 0, 60, 90});
        sheet->BuildIndex();
        const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
        atlas->SetSheet(sheet);
        Figure(index)->RoleSprite()->SetAtlas(atlas);
    }
    // The x of the first places at which it rests.
    std::vector<int> Stops(int index, size_t count) {
        std::vector<int> stops;
        // A halt counts in the frame in which IsArrive turns true, so a long rest isn't counted
        // twice. After 2000 frames the loop gives up, and the short list fails the caller's
        // comparison.
        for (int frame = 0; frame < 2000 && stops.size() < count; ++frame) {
            const bool before = Figure(index)->IsArrive();
            Step();
            if (!before && Figure(index)->IsArrive()) stops.push_back(PlaceOf(index).x);
        }
        return stops;
    }
};

TEST_F(Npcs, WalkTheirRounds) {
    // NPCs 1, 2 and 3 get the same path and differ in what they do behind its last node: the first
    // begins again from its starting place, the second takes the nodes in reverse, the third
    // doesn't set out at all.
    for (const uint8_t back : {1, 2, 3}) {
        TRe_Npc& npc = AddNpc(100, 100);
        npc.MoveMode = TRe_Npc::WalksNodes, npc.GoBackMode = back;
        npc.NodeAry = {{{110, 100}, 50}, {{120, 100}}, {{130, 100}}};
    }
    TRe_Npc& wanderer = AddNpc(100, 100);
    wanderer.MoveMode = TRe_Npc::Wanders;
    // For a wanderer the two nodes are corners of an area around its starting place: 100 - 10 = 90
    // may be reached, 100 + 10 = 110 may not.
    wanderer.NodeAry = {{{-10, -10}}, {{10, 10}}};
    Enter();
    // Stops moves the whole map on, so NPC 2 is held until its own turn; otherwise part of its
    // round would have gone by unseen.
    Figure(2)->isStopMove = true;
    EXPECT_THAT(Stops(1, 6), ElementsAre(110, 120, 130, 100, 110, 120));
    Figure(2)->isStopMove = false;
    // From 130 it first returns to 100, then visits 130, 120 and 110 backwards, and sets out
    // forwards again from 100.
    EXPECT_THAT(Stops(2, 9), ElementsAre(110, 120, 130, 100, 130, 120, 110, 100, 110));
    EXPECT_EQ(PlaceOf(3), TPoint(100, 100));
    EXPECT_THAT(Stops(4, 20), testing::AllOf(testing::SizeIs(20), testing::Each(testing::AllOf(
                                                                      testing::Ge(90), testing::Lt(110)))));
}

TEST_F(Npcs, TheServerMovesAndHidesThem) {
    AddNpc(100, 100);
    Enter();
    Receive(22, 2, Of(1).Write<uint16_t>(105, 100).Write<uint8_t>(8));
    // It covers 4 of the 5 pixels in two steps and has arrived after two more.
    Step(2);
    EXPECT_EQ(PlaceOf(1), TPoint(104, 100));
    Step(2);
    EXPECT_TRUE(Figure(1)->IsArrive());

    // Hidden for two seconds: still away after 1.9, back after 2.1. The second round shows that
    // hiding works again after the first has run out.
    for (int twice = 0; twice < 2; ++twice) {
        Receive(22, 3, Of(1).Write<uint16_t>(2));
        Wait(1.9);
        EXPECT_FALSE(Figure(1)->Object().IsActive());
        Wait(0.2);
        EXPECT_TRUE(Figure(1)->Object().IsActive());
    }
    Receive(22, 11, Of(1).Write<uint16_t>(1));
    Receive(22, 11, Of(1).Write<uint16_t>(65535));
    Wait(2);
    EXPECT_TRUE(Figure(1)->Object().IsActive());
    // The map has one NPC, so index 2 must be passed over by each of these kinds of message.
    for (int kind = 1; kind <= 11; ++kind) Receive(22, kind, Of(2).Write<int32_t>(1, 1, 1));  // nobody
}

TEST_F(Npcs, WearTheSignsOfTheirOwnScene) {
    AddNpc(100, 100), AddNpc(200, 100);
    Enter();
    const auto sign = [](int index, int icon) {
        Receive(22, 12, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(index).Write<uint8_t>(icon));
    };
    const auto signs = [] {
        return std::pair<int, int>(NowScene::MapNpc(1)->SignIcon, NowScene::MapNpc(2)->SignIcon);
    };
    sign(1, 3);
    EXPECT_EQ(signs(), std::pair(3, 0));
    Me()->DataSceneNum = 102;
    // From here on signs belong to the next scene. The one for NPC 2 mustn't show on the old map,
    // but has to be kept until the new one is built, while the 3 of the old scene goes.
    Manager<GameRoot>()->StartChangePlayerGameScene();
    sign(2, 5);
    EXPECT_EQ(signs(), std::pair(3, 0));
    Enter();
    EXPECT_EQ(signs(), std::pair(0, 5));
}

TEST_F(Npcs, AListOfStatesEndsAtTheFirstUnknownOne) {
    AddNpc(100, 100, {}, kChest), AddNpc(100, 100), AddNpc(100, 100);
    Enter();
    Draw(1, {"12-1", "12-2"});
    // One entry of the list: the index, two bytes, the place, whether it is shown, four bytes, and
    // one byte for pose and direction.
    const auto state = [](int index, int shown, int pose) {
        return Of(index)
            .Write<uint8_t>(1, 0)
            .Write<uint16_t>(300, 400)
            .Write<uint8_t>(shown)
            .Write<uint32_t>(0)
            .Write<uint8_t>(pose);
    };
    // Index 4 doesn't exist among three NPCs. Reading stops there, so the entry for NPC 3 behind
    // it goes unread and that one stays at 100,100.
    Receive(22, 4,
            state(1, 1, 0).WriteBytes(state(2, 2, 46)).WriteBytes(state(4, 1, 0)).WriteBytes(state(3, 1, 0)));
    Wait(1);
    EXPECT_EQ(Figure(1)->RoleSprite()->Picture(), "12-2");
    // The single byte 46 yields both the sitting pose and direction 5.
    EXPECT_EQ(std::tuple(PlaceOf(2), Figure(2)->ShowStatus(), Figure(2)->CurrPose(), +Figure(2)->Direction()),
              std::tuple(TPoint(300, 400), E_ShowState::Hide, E_Pose::Sit, 5));
    EXPECT_EQ(PlaceOf(3), TPoint(100, 100));
}

TEST_F(Npcs, AreHeardOnceThePlayerHasBeenThereForAMoment) {
    constexpr int kSmith = 20;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kSmith, .StepSound = 5}});
    AddNpc(100, 100, {}, kSmith);
    Enter();
    const std::string zip = MakeZip({{"wav0005.wav", MakeWav(9)}});
    // StepSound 5 asks for wav0005. With the sound already among the downloads, silence can't come
    // from a missing file.
    Manager<CStreamManager>()->AddDownloadedStream("wav0005", Bundle::Open({zip.begin(), zip.end()}, "steps"),
                                                   E_DownloadType::SingleAudioClip);
    const auto isHeard = [] {
        // Both frames are sent, so a step that sounds on only one of them is caught too.
        for (const int frame : {0, 1}) Receive(22, 1, Of(1).Write<uint8_t>(frame));
        return std::ranges::any_of(World::Find("AudioSource")->GetAllBelow<SoundSource>(),
                                   [](const auto& source) { return source->IsPlaying(); });
    };
    EXPECT_FALSE(isHeard());
    // This message makes the difference: the same frames were silent before it.
    Receive(5, 4);
    EXPECT_TRUE(isHeard());
}

TEST_F(Npcs, WhoFallsStaysDownUnlessTheServerHoldsTheFrame) {
    AddNpc(100, 100), AddNpc(100, 100);
    Enter();
    // 22, 8 lets the fall run by itself, and the single frame sent after it mustn't raise NPC 1
    // again. 22, 9 names a frame along with the pose and holds it. Frames count from 0 in messages
    // and from 1 in picture names.
    Receive(22, 8, Of(1).Write<uint8_t>(26));
    Receive(22, 1, Of(1).Write<uint8_t>(0));
    Receive(22, 9, Of(2).Write<uint8_t>(26, 0));
    Wait(1);
    EXPECT_EQ(Figure(1)->RoleSprite()->Picture(), "26-2");
    EXPECT_EQ(Figure(2)->RoleSprite()->Picture(), "26-1");
}

TEST_F(Npcs, FaceTheDirectionsThatTheyHave) {
    AddNpc(100, 100), AddNpc(100, 100, {}, kGiant);
    Enter();
    const auto faces = [](int index) {
        std::vector<int> shown;
        for (int wanted = 0; wanted < 8; ++wanted)
            Figure(index)->SetDirection(wanted), shown.push_back(Figure(index)->Direction());
        return shown;
    };
    // With these pictures only the odd directions are left, so each pair of wanted ones shares
    // one: 2 and 3 both become 3.
    Draw(1, {"09-1", "11-1"});
    EXPECT_THAT(faces(1), ElementsAre(1, 1, 3, 3, 5, 5, 7, 7));
    // This pose comes with a single direction, 4, whatever is wanted.
    Draw(1, {"12-1"});
    EXPECT_THAT(faces(1), testing::Each(4));
    // The giant has two directions: 0 to 3 become 0, the rest 4.
    EXPECT_THAT(faces(2), ElementsAre(0, 0, 0, 0, 4, 4, 4, 4));

    Figure(2)->ManualCheckBodySprite();
    const SceneObject& body = Figure(2)->RoleSprite()->Object();
    EXPECT_EQ(std::pair(body.Scale().x, body.Position().y), std::pair(1.5f, -150.f));
}

TEST_F(Npcs, TheCourierComesAndLeavesAgain) {
    Enter();
    Receive(25, 21, PacketWriter().Write<int32_t>(kVillager).Write<uint16_t>(0).Write<uint8_t>(2));
    float nearest = 9999;
    // The loop ends when the courier has gone, or after 300 frames. The smallest x must be exactly
    // 500, the player's own, so it comes up to him and never goes past.
    for (int frame = 0; frame < 300 && Find("DeliverBado"); ++frame, Step())
        nearest = std::min(nearest, Find("DeliverBado")->Position().x);
    EXPECT_EQ(nearest, 500);
    EXPECT_FALSE(Find("DeliverBado"));
}

}  // namespace
