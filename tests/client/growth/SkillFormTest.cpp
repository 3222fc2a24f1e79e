/*
 * Opens the skill form beside the hot keys and checks what it lists, tells and hands out. The
 * fixture puts a few skills and one pet into the tables and lets the player learn some of them;
 * the tests then tap tabs and rows, or drag icons onto keys. A change made straight to the
 * player's data shows after the next steps, so those tests step before they look.
 */
#include <gmock/gmock.h>

#include "client/actions/CFollowNpc.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/Cplayer.h"
#include "client/growth/CUI_SkillForm.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "engine/draw/Sprite.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;

class SkillForm : public GameTest {
protected:
    void SetUp() override {
        Load<CSkillDataManager, COneSkillData>(
            DataMgrs::SkillData,
            {
                {.ID = 11016, .Element = 3, .FightWay = 1, .Key = 1, .GId = 1, .LvLimit = 2},
                {.ID = 17019, .FightWay = 1, .Key = 2},
                {.ID = 19001, .FightWay = 20, .Key = 3},
                {.ID = 19002, .FightWay = 2, .Key = 4},
                {.ID = 15101, .Element = 3, .FightWay = 1, .Key = 5, .GId = 2},
            });
        Load<CNpcDataManager, COneNpcData>(DataMgrs::NpcData, {{.ID = 77, .Skill = {0, 17019, 19001}}});
        // The index is the Key of the table above. Skill 15101 has key 5 and stays unlearned, so
        // none of the lists may show it.
        for (int key = 1; key <= 4; ++key) Me()->Skill[key].Lv = 2;
        Me()->Element = 3;
        Form<CUI_HotKeyForm>()->Appear();
        Form<CUI_SkillForm>()->Appear();
        Step(2);
    }
    std::vector<std::string> Listed(const char* tab) {
        Tap(tab);
        std::vector<std::string> names;
        // The grid can hold rows that are switched off, and those do not count as listed.
        for (const SceneObject* row : Find("Scroll View/Grid")->Children())
            if (row->IsActive()) names.push_back(row->Name());
        return names;
    }
    // The id of the skill on a hot key, or 0 when the key is empty.
    static int Key(int key) { return Form<CUI_HotKeyForm>()->GetHotKeyAry(key).ID; }
};

TEST_F(SkillForm, SortsTheSkillsOfThePlayerAndOfPets) {
    EXPECT_THAT(Listed("TabMag"), ElementsAre("19002"));
    EXPECT_THAT(Listed("TabAssis"), ElementsAre("17019", "19001"));
    EXPECT_THAT(Listed("TabPhy"), ElementsAre("10001", "60021", "11016"));
    Tap("Grid/11016");
    EXPECT_EQ(TextOf("Lab_SkillProficient"), "#80236");

    const auto pet = Me()->aryFollowNpc[3] = Record::Make<CFollowNpc>();
    pet->ID = 77;
    Tap("Btn_NextRole");
    EXPECT_THAT(Listed("TabAssis"), ElementsAre());
    // The same skill is sorted by its owner: 17019 is under TabAssis for the player and under
    // TabPhy for the pet.
    EXPECT_THAT(Listed("TabPhy"), ElementsAre("10001", "60021", "17019"));
    // The pet goes while its skills are on show, and the form has to return to those of the
    // player, who has 11016.
    Destroy(pet);
    Step();
    EXPECT_TRUE(Shown("11016"));
}

// Its level is kept under the one skill that stands for the first skills of all looks.
TEST_F(SkillForm, TellsTheKindOfTheFirstSkillItself) {
    // The two differ in FightWay and AtkKind, so the tab and the text tell which of them was read.
    Load<CSkillDataManager, COneSkillData>(
        DataMgrs::SkillData, {{.ID = gSkillConst::FirstSkill, .FightWay = 1, .Key = 1},
                              {.ID = gSkillConst::BD_FirstSkill, .AtkKind = 3, .FightWay = 2, .Key = 2}});
    Me()->Sex = gRoleConst::Role_Boy;
    Tap("TabMag");
    Tap(fmt::format("Grid/{}", +gSkillConst::BD_FirstSkill));
    EXPECT_EQ(TextOf("Lab_SkillLv"), "2");
    EXPECT_EQ(TextOf("Lab_SkillType"), "#80238");
}

TEST_F(SkillForm, TellsWhatATapDoesAlsoAfterNothingWasPicked) {
    const auto form = Form<CUI_SkillForm>();
    // Picking comes first, so the second round shows that its hint does not stay behind when the
    // form opens as usual.
    for (const bool picks : {true, false}) {
        form->Disappear();
        picks ? form->AppearToPick(0, Action<uint16_t>::Do(form.Get(), [](uint16_t) {})) : form->Appear();
        Step(2);
        EXPECT_EQ(std::pair(Shown("Lab_PickHint"), Shown("Form_Skills/Lab_Hint")), std::pair(picks, !picks));
    }
}

TEST_F(SkillForm, OffersSkillsToPickAfterTheTree) {
    uint16_t picked = 0;
    const auto form = Form<CUI_SkillForm>();
    // Leaves the form on the tree, where there are no rows to tap. AppearToPick must bring the
    // list back, or the tap on 11016 finds nothing.
    Tap("TabExpla");
    form->Disappear();
    form->AppearToPick(0, Action<uint16_t>::Do(form.Get(), [&](uint16_t skill) { picked = skill; }));
    Step(2);
    Tap("Grid/11016");
    EXPECT_EQ(picked, 11016);
}

TEST_F(SkillForm, ShowsTheTreeOfTheElement) {
    Tap("TabExpla");
    EXPECT_EQ(Find("SkillsTreebg/1/bg")->Get<Sprite>()->Picture(), "icon_sk1s");
    EXPECT_NE(Find("SkillsTreebg/2/bg")->Get<Sprite>()->Picture(), "icon_sk2s");
    Tap("SkillsTreebg/5");
    EXPECT_EQ(TextOf("NeedPoint"), "STR 65 , WIS 2 ");
    // The tree follows the element while it is open, without another tap on its tab.
    Me()->Element = 5;
    Step(2);
    EXPECT_FALSE(Shown("SkillsTreebg/13"));
    Tap("SkillsTreebg/6");
    EXPECT_EQ(TextOf("NeedPoint"), "Lv 100");
}

TEST_F(SkillForm, FillsMovesAndClearsHotKeys) {
    Tap("Grid/11016");
    Tap("Btn_SetHotkey");
    Drag("60021/Icon", "ItemFormHotKey_4");
    // Dropping one key on another swaps them: 11016 moves from 1 to 4 and 60021 from 4 to 1.
    Drag("ItemFormHotKey_1", "ItemFormHotKey_4");
    EXPECT_THAT((std::array{Key(1), Key(4)}), ElementsAre(60021, 11016));
    // A drop on something that is not a hot key empties the key it came from.
    Drag("ItemFormHotKey_1", "Lab_RoleName");
    EXPECT_EQ(Key(1), 0);
    for (int i = 0; i < 5; ++i) Tap("Btn_SetHotkey");
    // Drops whatever the five taps had to say, so the refusal below belongs to the sixth, when no
    // key is free any more.
    Told();
    Tap("Btn_SetHotkey");
    EXPECT_THAT(Told(), ElementsAre("#20326"));
}

}  // namespace
