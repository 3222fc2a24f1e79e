// The main screen with its template, and a player whose record changes.
#include <gmock/gmock.h>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/COnePumpItem.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CMainForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/HintMarks.h"
#include "client/hud/PowerUpList.h"
#include "client/items/CThing.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/shop/CShoppingManager.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/Resources.h"
#include "engine/resource/Settings.h"
#include "tests/client/base/data/Tables.h"
#include "tests/client/base/net/ServerEar.h"
#include "tests/client/fixtures/FormTest.h"
#include "tests/engine/TestFolder.h"

namespace {

using testing::ElementsAre;

// The fixture puts the template UI_Main under the form root, so tests find buttons and labels by
// the names they have there. A test changes the player's record or a manager, steps the world and
// reads the screen, because the screen catches up with the record during a step.
class MainScreen : public FormTest {
protected:
    void SetUp() override {
        FormTest::SetUp();
        Settings::Open(m_folder.Path("settings.json"));
        // At this scale 450 units of the interface span 2 units of the world.
        SceneObject::Create("UI Root")->SetScale(2.f / 450);
        const auto game = Managers::Root();
        game->Add<CFlyMsgManager>();
        game->Add<CConnect>();
        // The player has to be created here, before QZ::InGamePlayer is asked for it below.
        game->Add<CHumManage>()->LoginCallCreatePlayer();
        game->Add<HintMarks>();
        game->Add<CShoppingManager>();
        player = QZ::InGamePlayer();
        // The number ends up in the name of a setting: the shop test finds this player's day under
        // "ShopHint7".
        player->SetID(7);
        screen = Resources::Make("Prefabs/UI_Main", QZ::FormRoot());
        m_world.Step();
    }

    void Steps(int frames) {
        for (int i = 0; i < frames; ++i) m_world.Step();
    }
    // Each part of a path is looked for anywhere below the one before.
    Ref<SceneObject> Part(std::string_view path) {
        Ref<SceneObject> found = screen;
        // Traced for "Status/Hp", 9 characters long: the first slash is at 6, so "Status" is
        // looked for and at becomes 7. No slash follows, so min turns npos into 9, "Hp" is looked
        // for below Status, and at becomes 10, which ends the loop. A part that isn't found ends
        // it too, and the result is null.
        for (size_t at = 0; found && at <= path.size();) {
            const size_t end = std::min(path.find('/', at), path.size());
            found = found->Find(path.substr(at, end - at));
            at = end + 1;
        }
        return found;
    }
    // A missing part counts as hidden here, while Text and Tap use the part unchecked and need a
    // path that exists.
    bool Shows(std::string_view path) { return Part(path) && Part(path)->IsActive(); }
    std::string Text(std::string_view path) { return Part(path)->GetBelow<Label>()->Text(); }
    void Tap(std::string_view path) { Part(path)->Get<Button>()->onClick(); }

    TestFolder m_folder;
    Ref<Cplayer> player;
    Ref<SceneObject> screen;
};

TEST_F(MainScreen, FollowsThePlayer) {
    // The bar is never drawn shorter than 0.3, and health fills the other 0.7: 50 of 100 gives 0.3
    // + 0.7 * 0.5 = 0.65. A maximum of 0 must not be divided by, so 7 of 0 leaves the bar at 0.3.
    constexpr struct {
        int hp, most;
        float fill;
    } kCases[] = {{0, 100, 0.3f}, {50, 100, 0.65f}, {100, 100, 1}, {7, 0, 0.3f}};
    for (const auto& [hp, most, fill] : kCases) {
        player->Hp = hp;
        player->SetMaxHp(most);
        m_world.Step();
        // Two parts differ only in the case of a letter: Hp carries the bar and HP the text.
        EXPECT_FLOAT_EQ(Part("Status/Hp")->Get<Sprite>()->Fill(), fill) << hp << " of " << most;
        EXPECT_EQ(Text("Status/HP"), std::to_string(hp) + "/" + std::to_string(most));
    }
    // Btn_Town comes with level 10, so the last level without it and the first with it are tried.
    player->SetLv(9);
    player->SetGold(12345);
    m_world.Step();
    EXPECT_EQ(Text("Status/Gold"), "12345");
    EXPECT_FALSE(Shows("Btn_Town"));
    player->SetLv(10);
    m_world.Step();
    EXPECT_EQ(Text("Status/LV"), "10");
    EXPECT_TRUE(Shows("Btn_Town"));
}

TEST_F(MainScreen, HasNoDeadButtons) {
    for (const auto& button : screen->GetAllBelow<Button>()) {
        if (button->Object().Parent()->Name() == "OnePowerUpInfo") continue;  // its lines bind them
        EXPECT_FALSE(button->onClick.Empty()) << button->Object().Path();
    }
}

// There is nothing to expect at the end: the body passes if it gets through with an incomplete
// template. The record is set up first so that the parts which depend on it, such as the boosts,
// the dungeon's list and the social mark, have something to show.
TEST_F(MainScreen, LosesOnlyWhatItsTemplateLacks) {
    player->isMercenary = true;
    player->SetSceneNum(61501);
    Manager<HintMarks>()->SetOrganSocialRedHint(true, 2);
    WithoutEachPart("Prefabs/UI_Main", [&] {
        // The new screen is made before the old one is destroyed, because exchange needs its value
        // first. The step then lets the new one settle before CMainForm::Instance is asked for.
        Destroy(std::exchange(screen, QZ::InstanceGameObject("UI_Main", QZ::FormRoot())));
        m_world.Step();
        const auto form = CMainForm::Instance();
        form->TriggerSocialPanel();
        form->SetPKBtnStatus(CMainForm::PKBtn::Pressed);
        form->PlayMarquee();
        // Entering the war and leaving it run different code, and ending on War_None gives the
        // next round the same start.
        for (const auto style : {E_WarType::War_Server, E_WarType::War_None}) {
            player->SetWar_Style(style);
            m_world.Step();
        }
        PowerUpList::Tell(E_PowerType::Mercenary, "1 minute");
        m_world.Step();
    });
}

TEST_F(MainScreen, LiesBelowAllForms) {
    // Forms are meant to cover the main screen, so a panel at depth 0 would already fail. Only
    // what lies below Announcements is exempt.
    for (const auto& panel : screen->GetAllBelow<Panel>())
        if (!panel->Object().IsBelow(*screen->Find("Announcements"))) {
            EXPECT_LT(panel->Depth(), 0) << panel->Object().Path();
        }
}

TEST_F(MainScreen, TheBackKeyAndFormsCloseTheSocialPanel) {
    Tap("Btn_BackGround_1/Btn_5");
    EXPECT_TRUE(Shows("Socially"));
    // HasClosePopInfo both closes and reports: true says that it found something to close, so the
    // second call, with nothing left open, has to return false.
    EXPECT_TRUE(CMainForm::Instance()->HasClosePopInfo());
    EXPECT_FALSE(Shows("Socially"));
    EXPECT_FALSE(CMainForm::Instance()->HasClosePopInfo());
    Tap("Btn_BackGround_1/Btn_5");
    Form<CShortMsgForm>()->Appear();
    EXPECT_FALSE(Shows("Socially"));

    Tap("Btn_BackGround_1/Btn_5");
    // The social panel and the list of boosts exclude each other. The tap closes the panel at
    // once, but the list itself opens only when Tell brings the answer.
    Tap("Btn_PowerUpList");
    EXPECT_FALSE(Shows("Socially"));
    PowerUpList::Tell(E_PowerType::Spring, "an hour");
    EXPECT_TRUE(Shows("UI_PowerUpList"));
    Tap("Btn_BackGround_1/Btn_5");
    EXPECT_FALSE(Shows("UI_PowerUpList"));
}

TEST_F(MainScreen, OpensItsPanelsInFrontOfAWindow) {
    const auto window = SceneObject::Create("Window", QZ::FormRoot())->Add<Panel>();
    UIHandle::AddOneAppearForm(&window->Object());
    Tap("Btn_BackGround_1/Btn_5");
    // FullDepth is compared, not the panel's own Depth, which LiesBelowAllForms wants below zero
    // for this screen.
    EXPECT_GT(Part("Socially")->Get<Panel>()->FullDepth(), window->FullDepth());
    UIHandle::AddOneAppearForm(&window->Object());  // or the next tap would close what nobody sees
    EXPECT_FALSE(Shows("Socially"));
    Tap("Btn_PowerUpList");
    PowerUpList::Tell(E_PowerType::Spring, "an hour");
    EXPECT_GT(Part("UI_PowerUpList")->Get<Panel>()->FullDepth(), window->FullDepth());
    // Once a window has closed the list, a further answer must not bring it back in front of that
    // window.
    UIHandle::AddOneAppearForm(&window->Object());
    PowerUpList::Tell(E_PowerType::Spring, "half an hour");
    EXPECT_FALSE(Shows("UI_PowerUpList"));
}

TEST_F(MainScreen, AFightHasAListOfBoostsOfItsOwn) {
    const auto opens = [this] {
        PowerUpList::Tell(E_PowerType::Spring, "an hour");
        m_world.Step();
        return Shows("UI_PowerUpList");
    };
    // The list is asked for in peace and the answer comes in the war, so it must be dropped. Asked
    // for again during the war, it opens, and the end of the war closes it.
    PowerUpList::Instance()->ShowPowerUpList();
    player->SetWar_Style(E_WarType::War_Server);
    m_world.Step();
    EXPECT_FALSE(opens()) << "the answer comes late";
    PowerUpList::Instance()->ShowPowerUpList();
    EXPECT_TRUE(opens());
    player->SetWar_Style(E_WarType::War_None);
    m_world.Step();
    EXPECT_FALSE(Shows("UI_PowerUpList"));
}

TEST_F(MainScreen, AddsUpWhatWaitsBehindTheSocialButton) {
    const auto marks = Manager<HintMarks>();
    // Gives the number on a button's mark, or an empty text if the mark is hidden, after a step
    // that lets the screen read the marks again.
    const auto shown = [&](const char* button) {
        m_world.Step();
        const std::string mark = std::string(button) + "/redhint";
        return Shows(mark) ? Text(mark) : "";
    };
    const char* social = "Btn_BackGround_1/Btn_5";
    EXPECT_EQ(shown(social), "");
    marks->SetOrganSocialRedHint(true, 2);
    EXPECT_EQ(shown(social), "2");
    // The social button shows the sum, 2 + 3 = 5. The 3 counts although the first argument is
    // false.
    marks->SetCheckinRedHint(false, 3);
    EXPECT_EQ(shown(social), "5");
    Tap(social);
    // Inside the panel the sum is split up again: Btn_19 shows just its own 2.
    EXPECT_EQ(shown("Btn_19"), "2");
    EXPECT_EQ(shown("Btn_22"), "");
}

TEST_F(MainScreen, TheShopHasAMarkOnTheDaysAfterItWasOpened) {
    const auto marks = Manager<HintMarks>();
    // LoadShopHint is called each time, as after a change of map, so the answer comes from what
    // was stored and not only from the last mark set.
    const auto isMarked = [&] {
        marks->LoadShopHint();
        return marks->All()[HintMarks::Shop].active;
    };
    EXPECT_FALSE(isMarked());
    marks->ShopOpened();
    EXPECT_FALSE(isMarked());
    marks->ShowShopHint();
    EXPECT_TRUE(isMarked()) << "the server's news stays through a change of map";
    marks->SetRedHint(HintMarks::Shop, false);
    // Changes the stored day to another one, whatever today is: 100 becomes 101, and 365 becomes
    // 1. The mark returns because the stored day is no longer today.
    Settings::Set("ShopHint7", Settings::GetInt("ShopHint7") % 365 + 1);
    EXPECT_TRUE(isMarked());
}

// A dungeon is marked when three things meet: the scene has IsDupMis, the player has reached
// DupLimitLv, and the task behind DupMark is his. Each check that expects false breaks one of them
// and keeps the other two.
TEST_F(MainScreen, MarksADungeonThatATaskLeadsTo) {
    DataMgrs::SceneData = MakeManager<CSceneDataManager>();
    DataMgrs::SceneData->Load(FileOf<COneSceneData>(
        {{.ID = 1, .IsDupMis = 1, .DupMark = 9, .DupLimitLv = 5}, {.ID = 2, .DupMark = 9}}));
    DataMgrs::MarkData = MakeManager<CMarkDataManager>();
    DataMgrs::MarkData->Load(FileOf<COneMarkData>({{.ID = 9, .BitID = 3}}));
    const auto isMarked = [&](uint16_t scene) {
        Manager<HintMarks>()->CheckDupAndShowRedHint(scene);
        return Manager<HintMarks>()->All()[HintMarks::Dungeon].active;
    };
    player->SetLv(5);
    EXPECT_FALSE(isMarked(1));  // the player doesn't have the task
    // DupMark 9 leads to the mark with BitID 3. Bits are counted from 1, so the third one, 0b100,
    // says that he has the task.
    player->BitMission[1] = 0b100;
    player->SetLv(4);
    EXPECT_FALSE(isMarked(1));
    player->SetLv(5);
    EXPECT_FALSE(isMarked(2));
    EXPECT_TRUE(isMarked(1));
    // The mark was on a moment ago, but saving and loading the status has to leave it off.
    Manager<HintMarks>()->SaveDupRedHintStatus();
    Manager<HintMarks>()->LoadDupRedHintStatus();
    EXPECT_FALSE(Manager<HintMarks>()->All()[HintMarks::Dungeon].active);
}

TEST_F(MainScreen, ListsWhatIsInForceForAWhile) {
    m_world.Step();
    EXPECT_FALSE(Shows("Btn_PowerUpList"));
    player->isMercenary = true;
    m_world.Step();
    EXPECT_TRUE(Shows("Btn_PowerUpList"));

    PowerUpList::Tell(E_PowerType::Spring, "too early");  // nobody has asked: a short message
    EXPECT_EQ(Told(), "too early");
    EXPECT_FALSE(Shows("UI_PowerUpList"));
    Tap("Btn_PowerUpList");
    PowerUpList::Tell(E_PowerType::Mercenary, "1 minute");
    PowerUpList::Tell(E_PowerType::BodyOff, "an hour");
    // The second answer about Mercenary rewrites the line that the first one made, so three
    // answers fill two lines and there is no OnePowerUpInfo3.
    PowerUpList::Tell(E_PowerType::Mercenary, "0 minutes");
    EXPECT_EQ(Text("OnePowerUpInfo1/Label_PowerUpInfo"), "0 minutes");
    EXPECT_EQ(Text("OnePowerUpInfo2/Label_PowerUpInfo"), "an hour");
    EXPECT_TRUE(Shows("OnePowerUpInfo2/Btn_Pause"));
    EXPECT_FALSE(Shows("OnePowerUpInfo1/Btn_Pause"));
    EXPECT_FALSE(Part("OnePowerUpInfo3"));
    // Heights grow upwards, so the second line has the smaller y.
    EXPECT_LT(Part("OnePowerUpInfo2")->Position().y, Part("OnePowerUpInfo1")->Position().y);

    // The list closes by itself somewhere between 840 and 960 steps after the last answer. Then
    // the request is over, and a late answer doesn't open it again.
    Steps(14 * 60);
    EXPECT_TRUE(Shows("UI_PowerUpList"));
    Steps(2 * 60);
    EXPECT_FALSE(Shows("UI_PowerUpList"));
    PowerUpList::Tell(E_PowerType::Mercenary, "too late");
    EXPECT_FALSE(Shows("UI_PowerUpList"));
}

TEST_F(MainScreen, DoesNotAskAboutAPausedBoostInAFight) {
    player->isMercenary = player->IsUseStopExp = true;
    m_world.Step();
    Tap("Btn_PowerUpList");
    PowerUpList::Tell(E_PowerType::ExpUp, "paused");
    Tap("OnePowerUpInfo1/Btn_Enable");
    EXPECT_TRUE(Form<CUI_WarningMsgForm>()->Visible());
    // The question about the paused boost is a form of its own, so the start of a war has to close
    // it as well.
    player->SetWar_Style(E_WarType::War_Server);
    m_world.Step();
    EXPECT_FALSE(Form<CUI_WarningMsgForm>()->Visible());
}

// Adds what the list of enemies reads: texts, names and the manager that takes the server's
// messages. The scene is set last, when all of that is in place.
class Dungeon : public MainScreen {
protected:
    void SetUp() override {
        MainScreen::SetUp();
        gString::ProcseeData("1200681=heading\n1200692=beat\n1200697=done");
        DataMgrs::NpcData = MakeManager<CNpcDataManager>();
        DataMgrs::NpcData->Load(FileOf<COneNpcData>({{.Name = Big5("fox"), .ID = 1},
                                                     {.Name = Big5("owl"), .ID = 2},
                                                     {.Name = Big5("king"), .ID = 3}}));
        DataMgrs::SceneData = MakeManager<CSceneDataManager>();
        Managers::Root()->Add<CDuplicationManager>();
        player->SetSceneNum(61501);
    }
    // Hands the fields straight to the manager's handler, without a connection. The first byte
    // tells the kind: 3 sets a target, 1 reports kills, 4 names one more enemy and 2 clears.
    void Says(PacketWriter fields) {
        PacketReader in(fields);
        Manager<CDuplicationManager>()->RevDupKillNum(in);
    }
    void Target(int row, int need, int npc) {
        // Row and need travel as single bytes, so they have to stay below 256, while the npc takes
        // two bytes.
        Says(PacketWriter().Write<uint8_t>(3, row, need).Write<uint16_t>(npc));
    }
    void Killed(int row, int count) { Says(PacketWriter().Write<uint8_t>(1, row, count)); }
    std::vector<std::string> Lines() {
        m_world.Step();
        std::vector<std::string> lines;
        for (const auto& label : Part("DupEnemyList")->GetAllBelow<Label>(false))
            lines.push_back(label->Text());
        return lines;
    }
};

TEST_F(Dungeon, ListsWhoIsLeft) {
    // With nobody left to beat, "done" stands under the heading.
    EXPECT_THAT(Lines(), ElementsAre("heading", "done"));
    Target(1, 5, 1);
    Target(2, 1, 2);
    Killed(1, 2);
    // A target that needs more than one shows its count, 2/5, while one that needs a single kill
    // is only named.
    EXPECT_THAT(Lines(), ElementsAre("heading", "fox 2/5", "beat : owl"));
    Says(PacketWriter().Write<uint8_t>(4).Write<uint16_t>(3));
    EXPECT_THAT(Lines(), ElementsAre("heading", "fox 2/5", "beat : owl", "beat : king"));
    // 6 kills where 5 were needed also count as enough, so the row goes away instead of showing
    // 6/5.
    Killed(1, 6);
    Killed(2, 1);
    EXPECT_THAT(Lines(), ElementsAre("heading", "beat : king"));
    Says(PacketWriter().Write<uint8_t>(2, 1));
    EXPECT_THAT(Lines(), ElementsAre("heading", "done"));
}

TEST_F(Dungeon, OffersTheWaysInAndOut) {
    const auto offers = [&](uint16_t scene, uint8_t status) {
        player->SetSceneNum(scene);
        // The pair holds the status and the dungeon's scene. With status 2 the way out is offered
        // in both scenes and the way in only outside, in 101. With status 1 there is neither.
        player->DupStatus = {status, 61501};
        m_world.Step();
        return std::pair(Shows("Btn_EnterDup"), Shows("Btn_LeaveDup"));
    };
    EXPECT_EQ(offers(101, 2), std::pair(true, true));
    EXPECT_EQ(offers(61501, 2), std::pair(false, true));
    EXPECT_EQ(offers(101, 1), std::pair(false, false));
    EXPECT_FALSE(Shows("DupEnemyList"));
}

TEST_F(MainScreen, ShowsThePetInItsOwnColours) {
    DataMgrs::NpcData = MakeManager<CNpcDataManager>();
    // The colours are packed as hexadecimal digits. In 0x21000053 the lowest digit, 3, is _HueFrom
    // and the next, 5, is _HueTo. At the other end 1 and 2 are tenths: _SatTo is 0.1 and _ValTo
    // 0.2.
    DataMgrs::NpcData->Load(FileOf<COneNpcData>({{.ID = 5, .SpareInt1 = 0x21000053}}));
    const auto pet = player->aryFollowNpc[1] = Record::Make<CFollowNpc>();
    pet->LoadFromNpcID(5);
    pet->HP = 30;
    pet->m_iMaxHP = 40;
    // Having the pet isn't enough: its status appears only once it is the one in m_cGoFightNpc.
    EXPECT_FALSE(Shows("FNpcStatus"));
    player->m_cGoFightNpc = pet;
    m_world.Step();
    EXPECT_TRUE(Shows("FNpcStatus"));
    // 30 of 40 is 0.75, so this bar starts from 0, unlike the player's.
    EXPECT_FLOAT_EQ(Part("Bar_Hp")->Get<Sprite>()->Fill(), 0.75f);

    const auto head = Part("Icon_Head")->Get<Sprite>();
    const auto common = SceneObject::Create("Atlas")->Add<Atlas>();
    head->SetAtlas(common);  // it has been fetched
    m_world.Step();
    // The head needs an atlas of its own, because colours set on the material of the common one
    // would change whatever else is drawn with it.
    EXPECT_NE(head->GetAtlas(), common);
    const Material& material = *head->GetAtlas()->GetMaterial();
    EXPECT_FLOAT_EQ(material.Float("_HueFrom"), 3);
    EXPECT_FLOAT_EQ(material.Float("_HueTo"), 5);
    EXPECT_FLOAT_EQ(material.Float("_HueFrom2"), 0);
    EXPECT_FLOAT_EQ(material.Float("_SatTo"), 0.1f);
    EXPECT_FLOAT_EQ(material.Float("_ValTo"), 0.2f);
}

class Recovery : public MainScreen {
protected:
    enum : uint16_t { kLife = 401, kSpirit = 402 };
    using Uses = std::vector<std::pair<int, int>>;  // the place in the bag, and the slot of the pet

    void SetUp() override {
        MainScreen::SetUp();
        gString::ProcseeData("0=\n");
        m_ear.emplace(Manager<CConnect>());
        DataMgrs::ItemData = MakeManager<CItemDataManager>();
        DataMgrs::ItemData->Load(FileOf<COneItemData>({
            {.ID = kLife, .Attribute = {25}, .Value = {130}, .SpecialAbility = 151},
            {.ID = kSpirit, .Attribute = {26}, .Value = {600}, .SpecialAbility = 151},
        }));
        // Player and pet start at their maximum, so a test lowers only what it wants restored.
        player->SetMaxHp(100);
        player->SetMaxSp(100);
        player->Hp = player->Sp = 100;
        const auto pet = player->aryFollowNpc[2] = Record::Make<CFollowNpc>();
        pet->DoFNpcInit(2, player, 1);
        pet->Used = true;
        pet->CanGrow = E_FollowNpcType::None;
        pet->HP = pet->SP = pet->m_iMaxHP = pet->m_iMaxSP = 50;
    }
    void TearDown() override {
        // The ear was given the connection, so it goes first, before the base class takes the rest
        // down. It is optional because there is no connection until SetUp has run.
        m_ear.reset();
        MainScreen::TearDown();
    }
    Uses Used(size_t due) {
        Uses uses;
        // Byte 2 is the place in the bag and byte 4 the slot of the pet, where 0 stands for the
        // player himself. A packet too short for that makes at throw.
        for (const std::string& sent : m_ear->Heard(due)) uses.emplace_back(sent.at(2), sent.at(4));
        return uses;
    }

    std::optional<ServerEar> m_ear;
};

TEST_F(Recovery, NeedsNothingWhenAllAreWell) {
    player->Thing[1]->AddItem(kLife, 1, {});
    Tap("Btn_Restore");
    EXPECT_EQ(Told(), "#1400223");
}

TEST_F(Recovery, GoesOnUntilAllAreWellOrTheBottlesEnd) {
    player->Hp = 60;
    player->aryFollowNpc[2]->HP = 40;
    player->Thing[3]->AddItem(kSpirit, 1, {});
    for (const int slot : {2, 4}) player->Thing[slot]->AddItem(kLife, 1, {});
    player->Thing[2]->SetVender(500);  // he sells that one
    Tap("Btn_Restore");
    // The bottle in 4 serves the player, who has 60 of 100, and then the pet, with 40 of 50. The
    // one in 2 is for sale and is left alone, and nobody lacks spirit, so 3 isn't touched.
    EXPECT_EQ(Used(2), (Uses{{4, 0}, {4, 2}}));
    EXPECT_EQ(Told(), "#1400219");

    player->Thing[5]->AddItem(kLife, 1, {});
    // No server answers here, so Hp and the pet's HP are still low and life is asked for again.
    // The low Sp now brings in the bottle in 3.
    player->Sp = 10;
    Tap("Btn_Restore");
    EXPECT_EQ(Used(5), (Uses{{3, 0}, {4, 0}, {4, 2}, {5, 0}, {5, 2}}));  // the first one left him nothing
    EXPECT_EQ(Told(), "#1400222");
}

TEST_F(MainScreen, RewardsJumpUpAndFade) {
    for (const bool hasPicture : {true, false}) {
        const auto icon = SceneObject::Create("Icon", QZ::FormRoot());
        if (hasPicture) icon->Add<Sprite>();
        const auto jump = icon->Add<COnePumpItem>();
        int calls = 0;
        // Adding the index checks two things at once: 3 means one call with the right index, while
        // 6 would mean a second call.
        jump->OnStopDo = Action<uint8_t>::Do(jump.Get(), [&](uint8_t index) { calls += index; });
        jump->m_byindex = 3;
        jump->dopump();
        Steps(47);
        EXPECT_EQ(calls, 0);
        EXPECT_TRUE(icon);
        Steps(53);
        EXPECT_EQ(calls, 3);
        // The icon removes itself after the jump, so the reference to it turns null.
        EXPECT_FALSE(icon);
    }
}

}  // namespace
