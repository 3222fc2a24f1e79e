/*
 * Keeps a drawn building in step with its data and passes its taps on. Link has to come first: it
 * finds the strips, stores the slot that tells ruins from the rest, and hands taps and drags to
 * the map's manager. After that Show compares building and picture with the last ones and redraws
 * if either differs, while SetBuildPos handles position, turn and depth apart from it. Strips that
 * the template lacks stay empty, so a strip is tested before it is used.
 */
#include "client/town/TownBuilding.h"

#include "client/base/data/COneBuildingData.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UISpriteAnimation2.h"
#include "client/town/CTownManager.h"
#include "client/town/CTownMapManager.h"
#include "engine/core/Random.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

namespace {

// The middle strip stands lowest, and each further pair a cell behind.
constexpr Vec2 kFeet[] = {{0, -100}, {-48, -76}, {48, -76}, {-98, -51}, {98, -51}, {-148, -26}, {148, -26}};
constexpr int kDepth = 174, kLiftedDepth = 10, kFireDepth = 3, kRuinDepth = -400;
constexpr float kLift = 15;

// Only what is drawn takes taps, not the margins of its picture.
void FitCollider(Sprite& sprite, const AtlasPicture& picture) {
    const auto collider = sprite.Object().GetOrAdd<Collider>();
    const Vec2 size = TPoint{picture.width, picture.height}.ToV2();
    const Rect whole = sprite.LocalRect();
    // Margins count from the lower left corner: with 20 free at the left and a drawn width of 100,
    // the centre lies 70 from the left edge.
    collider->SetCenter(Vec2{whole.left, whole.bottom} +
                        TPoint{picture.marginLeft, picture.marginBottom}.ToV2() + size / 2);
    collider->SetSize(size);
}

void Kindle(Sprite& fire, const Sprite& strip) {
    const Vec2 size = strip.NaturalSize();
    // On a strip taller than 180 the flames sit higher up: at 200, somewhere from 60 to 160.
    const float height = size.y > 180 ? RandomFloat(0.3f, 0.8f) : RandomFloat(0.08f, 0.28f);
    fire.Object().SetPosition({size.x * RandomFloat(0.04f, 0.28f), size.y * height});
    fire.SetSize(RandomInt(60, 119), RandomInt(60, 119));
    const auto flames = fire.Object().GetOrAdd<UISpriteTownAnimation>();
    flames->SetPrefix("S10593");
    flames->SetSecondsPerFrame(0.2f);
    flames->SetIndex(RandomInt(1, 7));
}

}  // namespace

Vec2 TownBuilding::PositionOf(TPoint cell) {
    // A step in x goes 50 right and 25 down, one in y 50 right and 25 up; cell (10, 4) lands at
    // (1049, -900).
    return TPoint{50 * (cell.x + cell.y) + 349, 25 * (cell.y - cell.x) - 750}.ToV2();
}

bool TownBuilding::IsRuin() const { return m_slot >= CTownManager::kFirstRuin; }

void TownBuilding::Link(Ref<CTownMapManager> view, int slot) {
    m_slot = slot;
    const auto takeTaps = [&](SceneObject& object) {
        const auto taps = object.GetOrAdd<EventTrigger>();
        taps->onClick.Set(Callback::To(view, &CTownMapManager::OnClickBuildingPic, slot));
        taps->onPress.Set(Callback::To(view, &CTownMapManager::OnPress));
        taps->onDragStart.Set(Callback::To(view, &CTownMapManager::OnDragStart, slot));
        taps->onDragEnd.Set(Callback::To(view, &CTownMapManager::OnDragEnd));
    };
    // The name over a damaged building: another one may stand in front of all the rest.
    if (const auto name = Child<Label>("Label_BuildingName"); name && !IsRuin()) {
        const auto withBar = name->Object().GetOrAdd<Collider>();
        withBar->SetSize({120, 44});
        withBar->SetCenter({0, -8});
        takeTaps(name->Object());
    }
    for (size_t i = 0; i < m_parts.size(); ++i) {
        const auto object = Object().Child(fmt::format("Container/BuildPic/Pic_{}", i + 1));
        if (!object) continue;
        m_parts[i] = {object->Get<Sprite>(), g_Func::GetChildComponent<Sprite>(object, "Fire")};
        object->SetPosition(kFeet[i]);
        if (!IsRuin()) takeTaps(*object);
    }
}

void TownBuilding::Show(const rOneBuilding& building, const TownPicture& picture) {
    if (building == m_shown && picture == m_picture) return;
    // True for a fire that goes out as well, so that ShowFires also removes flames.
    const bool caughtFire = std::exchange(m_shown, building).Calamity != building.Calamity;
    const bool looksOther = std::exchange(m_picture, picture) != picture;
    // Pictures come before fires, since Kindle measures the strip's new picture. Fires are rolled
    // anew only on such a change; doing it at each call would make them jump about.
    if (looksOther) SetBuildPic();
    if (looksOther || caughtFire) ShowFires();
    ShowBars();
}

void TownBuilding::SetBuildPos(TownPlace place, bool lifted) {
    if (std::exchange(m_placed, std::pair{place, lifted}) == std::pair{place, lifted}) return;
    Object().SetPosition(PositionOf(place.Cell()) + Vec2{0, lifted ? kLift : 0});
    if (const auto group = Object().Child("Container/BuildPic"))
        group->SetRotation({0, place.turned ? 180.0f : 0, 0});
    // A greater x - y stands lower on the screen and so nearer the front. For (10, 4) the middle
    // strip gets 2 * 6 + 174 = 186, and the pairs behind it 184, 182 and 180.
    const int foremost =
        2 * (place.x - place.y) + kDepth + (lifted ? kLiftedDepth : 0) + (IsRuin() ? kRuinDepth : 0);
    for (int i = 0; i < std::ssize(m_parts); ++i) {
        const int depth = foremost - 2 * ((i + 1) / 2);
        if (m_parts[i].picture) m_parts[i].picture->SetDepth(depth);
        if (m_parts[i].fire) m_parts[i].fire->SetDepth(depth + kFireDepth);
    }
}

void TownBuilding::SetBuildPic() {
    const float interval = RandomFloat(0.2f, 0.3f);  // so that neighbours don't move in step
    for (int number = 1; const Part& part : m_parts) {
        const std::string strip = m_picture.Strip(number++);
        if (!part.picture) continue;
        SceneObject& object = part.picture->Object();
        // The old animation has to go, or it would keep putting its own frames over the new
        // picture.
        Destroy(object.Get<UISpriteTownAnimation>());
        g_Func::SetspriteName(part.picture, strip + m_picture.ending);
        const AtlasPicture* frame = part.picture->PictureData();
        // A strip without a picture in the atlas is hidden, which lets a building use fewer than
        // seven.
        object.SetActive(frame != nullptr);
        if (!frame) continue;
        if (!IsRuin()) FitCollider(*part.picture, *frame);
        if (m_picture.IsAnimated()) {
            const auto animation = object.Add<UISpriteTownAnimation>();
            animation->SetPrefix(strip);
            animation->SetSecondsPerFrame(interval);
        }
    }
}

// The middle burns, and of the other strips about every second one.
void TownBuilding::ShowFires() {
    for (const Part& part : m_parts) {
        if (!part.fire || !part.picture) continue;
        // The middle strip is left out of the draw, so chance can't spare it in a burning
        // building; a field burns nowhere else.
        const bool burns =
            m_shown.Calamity &&
            (&part == &m_parts[0] || (m_shown.BuildID != gTownConst::kField && RandomInt(0, 99) > 50));
        part.fire->Object().SetActive(burns);
        if (burns) Kindle(*part.fire, *part.picture);
    }
}

void TownBuilding::ShowBars() {
    const auto bars = Object().Child("Container/Spr_BuildingBar");
    if (!bars) return;
    const float work = m_shown.WorkDone();
    // Without a known maximum the building counts as whole, which also avoids a division by zero.
    const float health =
        m_shown.BuildMaxHp ? static_cast<float>(m_shown.BuildHp) / static_cast<float>(m_shown.BuildMaxHp) : 1;
    bars->SetActive((work != 1 || health != 1) && m_shown.BuildStatus != gTownConst::Struct_Broken);
    if (!bars->IsSelfActive()) return;
    const auto fill = [this](const char* name, float value, bool shown) {
        const auto bar = Child<Sprite>(name);
        g_Func::SetGOActive(bar, shown);
        if (bar) bar->SetFill(value);
    };
    // Work under way goes before damage: the bar of hit points shows only when nothing is being
    // done.
    fill("BuildingBar_Process", work, work != 1);
    fill("BuildingBar_Hp", health, work == 1);
    g_Func::SetLabelShow(Child<Label>("Label_BuildingName"), m_shown.Data().Name);
    const float height = m_parts[0].picture ? static_cast<float>(m_parts[0].picture->Height()) : 0;
    bars->SetPosition(m_shown.BuildID == gTownConst::kGate ? Vec2{-45, 50} : Vec2{0, height - 68});
}
