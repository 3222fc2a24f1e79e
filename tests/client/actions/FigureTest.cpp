// What all figures do: walking, depth, what floats over them, and taps.
#include "client/actions/CRoleAction.h"
#include "client/actions/CRoleTriggerCtrl.h"
#include "client/actions/CUI_EmotionActionForm.h"
#include "client/chars/Cplayer.h"
#include "engine/draw/Frame.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextureSpot.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

constexpr float kUnit = 225;  // map units to one of the scene

// Pictures of 60 × 90 in squares of 128.
Ref<Atlas> AtlasOf(std::initializer_list<const char*> names) {
    const auto sheet = std::make_shared<Atlas::Sheet>();
    // The margins run left, top, right, bottom and fill the square: 30 + 60 + 38 and 10 + 90 + 28
    // are both 128. Left and right differ, so the middle of a picture lies 4 to the left of the
    // square's middle.
    for (const char* name : names)
        sheet->pictures.push_back({name, 0, 0, 60, 90, /*margins*/ 30, 10, 38, 28});
    sheet->BuildIndex();
    const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
    atlas->SetSheet(sheet);
    return atlas;
}

// Gives each test a map with the player's own figure on it. Member initialisers run before the
// body of the constructor, so map is there when own is put on it.
class Figures : public GameTest {
protected:
    Figures() {
        own = Resources::Make("Prefabs/Role", map)->Get<CRoleAction>();
        Me()->SetRole(own);
        own->RoleSprite(E_PlayerShowPart::Body)->SetAtlas(AtlasOf({"08-1", "12-1", "30-1", "46-1"}));
        Step();
    }
    // One that is a single picture, and is turned as a whole.
    Ref<CBaseRoleAction> MakePlain() {
        const auto object = SceneObject::Create("Plain", map);
        object->Add<Panel>();
        SceneObject::Create("Body", object)->Add<Sprite>()->SetAtlas(AtlasOf({"10-1", "12-1"}));
        SceneObject::Create("Label", object)->Add<Label>()->SetSize(100, 20);
        return object->Add<CBaseRoleAction>();
    }
    static Vec2 PlaceOf(Ref<Component> part) { return part->Object().Position().XY(); }

    Ref<SceneObject> map = SceneObject::Create("Map", QZ::GameRootObj());
    Ref<CRoleAction> own;
};

// On a busy machine the pictures of body, hair and clothes come into memory one after the other.
TEST_F(Figures, AreSeenWithAllTheirPartsOrAsTheyWere) {
    const auto wear = [&](E_PlayerShowPart part) {
        const auto atlas = AtlasOf({"08-1", "12-1"});
        const auto sheet = std::make_shared<Atlas::Sheet>(*atlas->GetSheet());
        sheet->texture = Texture::Create(128, 128);
        atlas->SetSheet(sheet);
        own->RoleSprite(part)->SetAtlas(atlas);
        own->Refresh();
        Step();
        return sheet->texture;
    };
    struct Frame frame;
    frame.mostTexels = 1;  // one picture for each frame
    // Plays the part of the graphics card: what the frame wants uploaded is marked as filled, so
    // that it can be drawn. The result is the number of pictures drawn, at four corners each.
    const auto draw = [&] {
        Step();
        frame.Build();
        for (const TexturePtr& texture : frame.toUpload) {
            texture->TakeChanges();
            texture->Spot()->MarkFilled();
        }
        return frame.corners.size() / 4;
    };
    own->SetShadowActive(false);
    own->SetNameShow(false);
    wear(E_PlayerShowPart::Body), wear(E_PlayerShowPart::Hair), wear(E_PlayerShowPart::Equip_Body);
    // Three textures at one a frame are complete in the third, so the figure appears then as a
    // whole and not bit by bit.
    EXPECT_EQ(draw(), 0);
    EXPECT_EQ(draw(), 0);
    EXPECT_EQ(draw(), 3);

    // Two more need two frames; until then the figure keeps the three pictures it had.
    wear(E_PlayerShowPart::Equip_Head), wear(E_PlayerShowPart::Equip_Boot);
    EXPECT_EQ(draw(), 3);
    EXPECT_EQ(draw(), 5);
}

TEST_F(Figures, WalkOneLegAtATime) {
    const auto figure = MakePlain();
    int arrivals = 0;
    figure->SetOnWalkFinished(Callback::Do(figure.Get(), [&] { ++arrivals; }));
    figure->WalkTo_MapPt(0, 0.7f * kUnit);  // a second
    EXPECT_EQ(figure->CurrPose(), E_Pose::Walk);
    Step(30);
    // Map points count y downwards and positions upwards, hence the minus. Thirty frames are half
    // a second, and the tolerance of 3 covers about one frame of 157.5 / 60 = 2.6 units.
    EXPECT_NEAR(figure->GetPosition().y, -0.35f * kUnit, 3);

    const float y = figure->GetPosition().y;
    figure->WalkTo(map->ToWorld().Point({-100, y}));
    EXPECT_EQ(figure->Direction(), 2);
    Wait(1);
    EXPECT_NEAR(figure->GetPosition().x, -100, 0.001);
    EXPECT_EQ(arrivals, 1);  // not of the leg that was replaced

    // Following is quicker than walking, 135 map units in 0.25 seconds. Fourteen frames are 0.23
    // seconds, so the stop comes just before the goal and must not count as an arrival. Here y has
    // the sign of a position, unlike in WalkTo_MapPt; if it were flipped, the last call would have
    // a way to go.
    figure->FollowTargetWalkTo_MapPt(-100 + 0.6f * kUnit, y);  // a quarter of a second
    Step(14);
    EXPECT_TRUE(figure->IsWalking());
    figure->StopMove();
    Wait(1);
    EXPECT_EQ(arrivals, 1);
    figure->FollowTargetWalkTo_MapPt(figure->GetPosition().x, y);  // goes nowhere, and arrives
    Step(2);
    EXPECT_EQ(arrivals, 2);
}

TEST_F(Figures, AreDrawnByHowLowTheyStand) {
    const auto depth = [&] { return Step(), own->CurrDepth(); };
    // The fraction is cut off. Bathing at home adds 26, and flying 450 + 600 on top; UseFurDepth
    // replaces the whole sum.
    own->SetPosition(0, 300.9f);
    EXPECT_EQ(depth(), 300);
    own->bBathInHome = true;
    EXPECT_EQ(depth(), 326);
    own->SetFlyTrafficDepth();
    EXPECT_EQ(depth(), 326 + 450 + 600);
    own->UseFurDepth = 501;
    EXPECT_EQ(depth(), 501);

    // Below the root of the forms a figure does not stand on the map: it keeps the depth it was
    // given, and its collider is off.
    const auto preview = Resources::Make("Prefabs/Role", QZ::FormRoot())->Get<CRoleAction>();
    preview->SetCurrDepth(7);
    Step(2);
    EXPECT_EQ(preview->CurrDepth(), 7);
    EXPECT_FALSE(preview->Get<Collider>()->Enabled());
}

TEST_F(Figures, StackTheirTextsOverTheHeadAndKeepThemReadable) {
    const auto figure = MakePlain();
    const auto guild = figure->AddOneTextOnHead("Lab_Guild"), title = figure->AddOneTextOnHead("Lab_Title");
    guild->SetText("Guild");
    guild->SetFontSize(25);
    title->SetText("Title");
    title->SetFontSize(18);
    figure->SetDirection(6);
    Step();
    // A line over the name adds a height that goes with its own font size, 29 at 25 and 20 at 18.
    // With the name at 117 the title is at 117 + 29 + 20 = 166, and at 137 once the guild is gone.
    const float name = 90 + 28 - 21 + 20;
    EXPECT_EQ(PlaceOf(figure->LabelName()).y, name);
    EXPECT_EQ(PlaceOf(guild).y, name + 29);
    EXPECT_EQ(PlaceOf(title).y, name + 29 + 20);
    // Direction 6 mirrors the picture by a negative scale; texts that took part in it would read
    // backwards.
    EXPECT_LT(figure->RoleSprite()->Object().ToWorld().a, 0);
    for (const auto& text : {figure->LabelName(), guild}) EXPECT_GT(text->Object().ToWorld().a, 0);

    figure->DelOneTextOnHead("Lab_Guild");
    Step();
    EXPECT_FALSE(guild);
    EXPECT_EQ(PlaceOf(title).y, name + 20);
}

TEST_F(Figures, ShowAnEmotionThreeTimes) {
    own->EmotionPic()->SetAtlas(AtlasOf({"E112-1", "E112-2"}));  // 0.4 seconds
    Receive(32, 1, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(112));
    EXPECT_EQ(PlaceOf(own->EmotionPic()), PlaceOf(own->LabelName()) + (Vec2{14, -20}));
    // Three rounds of 0.4 seconds are 1.2: at 1.1 the emotion still shows, at 1.4 it is gone.
    Wait(1.1);
    EXPECT_TRUE(Shown("Role/Emotion"));
    Wait(0.3);
    EXPECT_FALSE(Shown("Role/Emotion"));
    own->SetEmotion(200);
    EXPECT_FALSE(Shown("Role/Emotion"));
}

TEST_F(Figures, StayHiddenInAVehicleWhateverTheyDo) {
    // The names given are those left visible. A change of pose must not bring the others back.
    own->HideAllSprite({"Shadow"});
    own->SetPose(E_Pose::Hit);
    Step();
    EXPECT_FALSE(Shown("Role/Body"));
    EXPECT_TRUE(Shown("Role/Shadow"));
    own->UnHideAllHidedSprite();
    Step();
    EXPECT_TRUE(Shown("Role/Body"));
    EXPECT_FALSE(Shown("Role/FightSmoke"));
}

TEST_F(Figures, HaveNoShadowOnTheWater) {
    own->SetBodyOff(5);
    own->ChangeToSpringPic();
    own->ClearBodyOff();  // which the water washes off
    EXPECT_FALSE(Shown("Role/Shadow"));
    own->ChangeToNormalPic(E_Pose::Stand);
    EXPECT_TRUE(Shown("Role/Shadow"));
}

TEST_F(Figures, ShowNamesAsTheyAreTyped) {
    // The brackets have the form of a colour mark, as in table names; in a name typed by a player
    // they are plain letters and must not vanish.
    Me()->Name = GivenName("[00000000]Ann");
    Me()->SetVender(GivenName("[00000000]Apples"), 0);
    own->SetRoleName(Me()->Name, E_HumKind::Player);
    EXPECT_EQ(TextOf("Role/Label"), "[00000000]Ann");
    EXPECT_EQ(TextOf("VenderName"), "[00000000]Apples");
}

TEST_F(Figures, TakeTapsOnTheirPicture) {
    own->SetPosition(200, 0);
    const auto figure = MakePlain();
    figure->SetRoleName(GivenName("Ann"), E_HumKind::Players);
    figure->RoleSprite()->Object().SetScale(2);
    figure->RoleSprite()->Object().SetPosition({0, -64});
    int taps = 0;
    for (int time = 1; time <= 2; ++time) {  // also after it took none for a while
        const auto target = figure->Object().Add<CRoleTriggerCtrl>();
        target->SetMainSprite(figure->RoleSprite());
        target->AddTrigger(E_TriggerAddType::onClick, Callback::Do(figure.Get(), [&] { ++taps; }));
        Step(2);
        // Scale 2 doubles 60 × 90. The middle of the picture is 30 + 30 - 64 = -4 from the axis
        // and 28 + 45 = 73 up, which doubled and moved by -64 gives -8 and 82.
        EXPECT_EQ(target->FCollider()->Size(), (Vec2{120, 180}));
        EXPECT_EQ(target->FCollider()->Center(), (Vec2{-8, 2 * (45 + 28) - 64}));
        Tap("@Ann");
        EXPECT_EQ(taps, time);
        // The callback has to go with its trigger; if the first were left, the second tap would
        // count twice.
        Destroy(target);
    }
}

TEST_F(Figures, DoNotStayBrightWhenTheyGoFromUnderThePointer) {
    const auto figure = MakePlain();
    const auto atlas = figure->RoleSprite()->GetAtlas();
    atlas->GetMaterial()->SetShader("Unlit/Transparent Colored Bright");
    const auto trigger = figure->Object().Add<EventTrigger>();
    figure->Object().Add<CRoleTriggerCtrl>()->SetMainSprite(figure->RoleSprite());
    Step(2);
    trigger->onHoverOver();
    EXPECT_EQ(atlas->GetMaterial()->Float("_Bright"), 1.5f);
    // The figure goes while the pointer is still over it. The material belongs to the atlas, so a
    // brightness of 1.5 left there would light up other figures that use it.
    Destroy(&figure->Object());
    EXPECT_EQ(atlas->GetMaterial()->Float("_Bright"), 1);  // others look the same
}

TEST_F(Figures, TheOwnOneTellsTheServerWhereItGoes) {
    own->WalkTo(map->ToWorld().Point({300, -200}));
    const Messages sent = Sent();
    ASSERT_EQ(sent.size(), 1u);
    // Right and down is direction 5, and y goes out without its minus. Two bytes name the message
    // and five hold direction, x and y; of the last two only the count is checked here.
    EXPECT_EQ(sent[0].substr(0, 7),
              Message(6, 1, PacketWriter().Write<uint8_t>(5).Write<uint16_t>(300, 200)));
    EXPECT_EQ(sent[0].size(), 9u);
    EXPECT_FALSE(Me()->Arrive());

    own->SetPosition(10.9f, 20.9f);
    own->StopMove();
    // Fractions are cut off, 10.9 to 10. The stop repeats the eighth byte of the walk and ends
    // with 0; the standing pose follows as a message of its own.
    const PacketText stop =
        PacketWriter().Write<uint8_t>(5).Write<uint16_t>(10, 20).Write<uint8_t>(uint8_t(sent[0][7]), 0);
    EXPECT_EQ(Sent(), (Messages{Message(6, 1, stop), Message(32, 2, PacketWriter().Write<uint8_t>(8 + 5))}));
    EXPECT_TRUE(Me()->Arrive());

    Me()->bIsBridal = true;
    own->WalkTo_MapPt(50, 50);
    EXPECT_FALSE(own->IsWalking());
    EXPECT_EQ(Sent(), Messages{});
}

TEST_F(Figures, FollowALeaderAStepBehind) {
    const auto leader = SceneObject::Create("Leader", map);
    const auto follower = Resources::Make("Prefabs/Role", map)->Get<CRoleAction>();
    leader->SetPosition({100, 0});
    follower->SetFollowTarget(leader);
    // The follower heads for the place where the leader stood before, here 100, once he is more
    // than 40 from it: 140 is not enough, 141 is.
    for (const auto& [x, goal] : {std::pair{100.f, 0.f}, {140, 0}, {141, 100}}) {
        leader->SetPosition({x, 0});
        Wait(1);
        EXPECT_EQ(follower->GetPosition().x, goal) << x;
    }
    // They are now 201 apart, and the follower is set at the leader's place within one frame
    // instead of walking there.
    follower->SetPosition(-60, 0);
    Step();
    EXPECT_EQ(follower->GetPosition().x, 141);
    EXPECT_EQ(Sent(), Messages{});
}

TEST_F(Figures, StrikeThePoseThatThePlayerPicks) {
    const auto pose = [](int code) { return Messages{Message(32, 2, PacketWriter().Write<uint8_t>(code))}; };
    Form<CUI_EmotionActionForm>()->Appear();
    Step(2);
    own->SetDirection(6);
    const std::pair<const char*, Messages> taps[] = {
        {"Btn_Action_13", pose(46 + 6)},
        {"Btn_Action_13", {}},  // sits already
        {"Btn_Action_6", pose(30 + 1)},
        {"Btn_Action_12", pose(8 + 6)},  // has no pictures for it
    };
    for (const auto& [button, sent] : taps) {
        Tap(button);
        EXPECT_EQ(Sent(), sent) << button;
    }
    // While fishing a tap changes nothing; the figure still stands from the last case.
    Me()->isDoFishing = true;
    Tap("Btn_Action_13");
    EXPECT_EQ(own->CurrPose(), E_Pose::Stand);

    Tap("Tog_EmotionSelect");
    EXPECT_FALSE(Shown("Btn_Action_13"));
    Tap("Btn_mood_5");
    EXPECT_EQ(Sent(), Messages{Message(32, 1, PacketWriter().Write<uint8_t>(105))});
}

}  // namespace
