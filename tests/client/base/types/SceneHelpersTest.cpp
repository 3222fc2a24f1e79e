/*
 * Checks the helpers that find, switch, copy and end things in a scene. The fixture provides a
 * world and one topmost object, Form, under which the tests build small trees. Finders return an
 * empty Ref when nothing fits, and the setters accept one, so callers may chain them without
 * testing. The last test leaves the scene and ends records, which are counted globally.
 */
#include <gtest/gtest.h>

#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/Tween.h"

namespace {

using namespace g_Func;

class SceneHelpers : public testing::Test {
protected:
    // Declared before m_form, so that the world is there when Form is created and goes only after
    // m_form is released.
    World m_world;
    Ref<SceneObject> m_form = SceneObject::Create("Form");
};

TEST_F(SceneHelpers, PassOverWhatIsMissing) {
    const Ref<SceneObject> nobody;
    SetGOActive(nobody, true);
    SetGOActive(Ref<Label>(), true);
    // Form has no parent; the call must do nothing and not switch off Form itself, which the last
    // check confirms.
    SetGOParentActive(m_form, false);
    SetLabelShow(nullptr, "text");
    SetspriteName(nullptr, "picture");
    EXPECT_FALSE(GetChildComponent<Label>(nobody, "Name"));
    EXPECT_FALSE(GetChildComponent<Label>(m_form, ""));
    EXPECT_FALSE(GetObjMasterParent(nobody));
    EXPECT_FALSE(CDupFunc::CloneGameObject(nobody, {}));
    EXPECT_FALSE(CDupFunc::DuplicateAtlasAndMat(nullptr));
    EXPECT_TRUE(m_form->IsSelfActive());
}

TEST_F(SceneHelpers, FindPartsByPathThenByName) {
    const auto box = SceneObject::Create("Box", m_form);
    const auto deep = SceneObject::Create("Name", box)->Add<Label>();
    // Parts under an inactive object must still be found.
    box->SetActive(false);
    EXPECT_EQ(GetChildComponent<Label>(m_form, "Name"), deep);
    EXPECT_EQ(GetChildComponent<Label>(m_form, "Box/Name"), deep);
    SceneObject::Create("Name", m_form);
    EXPECT_FALSE(GetChildComponent<Label>(m_form, "Name"));  // the child counts, though it has no label
    // Given a component, it switches the object that carries it.
    SetGOActive(deep, false);
    EXPECT_FALSE(deep->Object().IsSelfActive());
}

TEST_F(SceneHelpers, FindTheTopmostAbove) {
    const auto panel = SceneObject::Create("RolePanel", m_form);
    const auto role = SceneObject::Create("Role", panel);
    const auto body = SceneObject::Create("Body", role);
    const auto hair = SceneObject::Create("Hair", body);
    EXPECT_EQ(GetObjMasterParent(hair), m_form);
    // With a name to stop at, the answer is the object just below it, not the named one.
    EXPECT_EQ(GetObjMasterParent(hair, "RolePanel"), role);
    EXPECT_EQ(GetObjMasterParent(m_form), m_form);

    EXPECT_EQ(GetNameParent(hair, "Role"), role);
    // A copy with (Clone) behind its name still counts as Role.
    role->SetName("Role(Clone)");
    EXPECT_EQ(GetNameParent(hair, "Role"), role);
    EXPECT_FALSE(GetNameParent(hair, "Form"));
    // The search starts above the given object, whereas GetMasterParentLv below counts that object
    // as level 0.
    EXPECT_FALSE(GetNameParent(hair, "Hair"));
    EXPECT_EQ(GetMasterParentLv(hair, "Hair"), 0);
    EXPECT_EQ(GetMasterParentLv(hair, "RolePanel"), 3);
    // An unknown name gives the number of steps to the top, here 4, and not an error; only a
    // missing object gives -1.
    EXPECT_EQ(GetMasterParentLv(hair, "nobody"), 4);
    EXPECT_EQ(GetMasterParentLv(nullptr, "Form"), -1);
}

TEST_F(SceneHelpers, TellWhereAScrollBarStands) {
    const auto bar = SceneObject::Create("Bar", m_form)->Add<ScrollBar>();
    // Four steps split the bar into quarters, and a border belongs to the lower step: 0.25 is
    // still 0 and 0.26 is 1.
    const std::pair<float, int> cases[] = {{0, 0}, {0.25f, 0}, {0.26f, 1}, {0.75f, 2}, {1, 3}};
    for (const auto& [value, step] : cases) {
        bar->SetValue(value);
        EXPECT_EQ(GetScrollStepValue(bar, 4), step) << value;
    }
    // A single step leaves nothing to choose and answers -1, just like a missing bar.
    EXPECT_EQ(GetScrollStepValue(bar, 1), -1);
    EXPECT_EQ(GetScrollStepValue(nullptr, 4), -1);
}

TEST_F(SceneHelpers, PlayOneTweenOfAKind) {
    const auto first = m_form->Add<TweenScale>();
    m_form->Add<TweenAlpha>();
    const auto second = m_form->Add<TweenScale>();
    PureCallWidgetTweenPlay<TweenScale>(m_form, 1);
    // The second TweenScale plays although a TweenAlpha was added between the two, and the first
    // must stand still, or both would set the scale.
    PureCallWidgetTweenPlay<TweenScale>(m_form, 2);
    EXPECT_FALSE(first->IsPlaying());
    EXPECT_TRUE(second->IsPlaying());
}

TEST_F(SceneHelpers, CopyModelsBesideThem) {
    const auto row = SceneObject::Create("Row", m_form);
    row->SetScale(3);
    const auto copy = CDupFunc::CloneGameObject(row, {5, 6});
    EXPECT_EQ(copy->Name(), "Row");
    EXPECT_EQ(copy->Parent(), m_form);
    // The copy keeps name and parent but not the scale of 3, which is set back to 1.
    EXPECT_EQ(copy->Scale(), (Vec3{1, 1, 1}));
    EXPECT_EQ(copy->Position(), (Vec3{5, 6}));
}

TEST_F(SceneHelpers, DyeOneSpriteAlone) {
    const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
    const auto first = SceneObject::Create("First", m_form)->Add<Sprite>();
    const auto second = SceneObject::Create("Second", m_form)->Add<Sprite>();
    first->SetAtlas(atlas);
    second->SetAtlas(atlas);
    // Both sprites share one atlas and so one material; the copy is put into first alone, and the
    // colour set on it can't reach second.
    const auto own = CDupFunc::DuplicateAtlasAndMat(first);
    own->GetMaterial()->SetFloat("_SkinColorR", 1);
    EXPECT_EQ(first->GetAtlas(), own);
    EXPECT_EQ(second->GetAtlas()->GetMaterial()->Float("_SkinColorR"), 0);

    // Taken before Destroy, because own no longer leads to its object afterwards.
    const Ref<SceneObject> holder = &own->Object();
    Destroy(own);
    EXPECT_FALSE(holder) << "or each recoloured head leaves an object behind";
}

// A record whose end can be made to fail, to see whether the others are still ended.
struct Thing : CBaseClientObj {
    explicit Thing(bool fails = false) : fails(fails) {}
    void OnDestroy() override {
        if (fails) throw std::runtime_error("stuck");
    }
    bool fails;
};

TEST_F(SceneHelpers, EndRecords) {
    std::vector<Ref<Thing>> things{Record::Make<Thing>(), nullptr, Record::Make<Thing>()};
    DestroyAll(things);
    // DestroyAll passes over the empty entry and keeps the length: three Refs remain, all empty.
    EXPECT_EQ(things, (std::vector<Ref<Thing>>(3)));
    // The middle record throws while it ends, and FreeAll must still go on to the one after it.
    for (const bool fails : {false, true, false}) Record::Make<Thing>(fails);
    CBaseClientObj::FreeAll();
    EXPECT_EQ(Record::Count(), 0u);
}

}  // namespace
