/*
 * Scatters the dolls over the machine's floor, finds the one the claw gets hold of and lets it
 * fall. A catch runs from DoCatchCheck through DoUpMoveDoll to DropBack or DropIntoChute, which
 * pass the doll to OnFrame in m_falling. There it sinks a step each frame until it reaches its
 * restY. A count of the dolls, lowered at each opening over the chute, decides when the floor is
 * filled again.
 */
#include "client/activities/games/CDollManager.h"

#include <cmath>

#include "client/actions/CNpcAction.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/core/Random.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

namespace {

// The place in this list plus one is the look, so look 2 is 11006. Changing the order changes what
// each look number means.
constexpr std::array ChooseNpcDoll{17162, 11006, 11000, 11003, 17042, 17046, 17165};  // by look
constexpr int LeftX = -48, RightX = 250, Down = -100, Up = -54;                       // the floor
constexpr float kChuteBottom = -225, C_DropStepY = 3;
constexpr float kFirmReach = 15, kLooseReach = 40;  // from the middle of the claw

// Empty while its picture is on its way.
std::optional<Rect> BoxOf(CNpcAction& figure) {
    const auto body = figure.RoleSprite();
    const AtlasPicture* picture = body ? body->PictureData() : nullptr;
    if (!picture) return std::nullopt;
    const auto width = static_cast<float>(picture->width), height = static_cast<float>(picture->height);
    const Vec2 at = figure.GetPosition();
    // Half the body's own offset and half the picture's height are taken off the figure's y. With
    // a figure at 80, an offset of 20 and a height of 60, the box runs from 40 to 100.
    const float bottom = at.y - body->Object().Position().y / 2 - height / 2;
    return Rect{at.x - width / 2, bottom, at.x + width / 2, bottom + height};
}

}  // namespace

void CDollManager::OnCreate() {
    for (int number = 1; Doll & doll : NpcDolls) {
        doll.figure = CNpcAction::GetShowNpc(nullptr, 0, 0, 0, &Object(), false,
                                             "DollMachine" + std::to_string(number++), GivenName(" "));
        // A figure that could not be made leaves an empty place, which is why the other methods
        // test for it.
        if (!doll.figure) continue;
        doll.figure->bUpdateDepth = false;
        Destroy(doll.figure->MyPanel());  // they are drawn among each other, and behind the glass
    }
    RebornDoll();
}

void CDollManager::OnDestroy() {
    for (const Doll& doll : NpcDolls)
        if (doll.figure) Destroy(&doll.figure->Object());
}

void CDollManager::RebornDoll() {
    // Counts only the figures that exist, so the next filling does not wait for an empty place.
    m_iCurrentDollCount = 0;
    for (auto& [figure, restY] : NpcDolls) {
        if (!figure) continue;
        ++m_iCurrentDollCount;
        const int look = RandomInt(1, std::ssize(ChooseNpcDoll)),
                  npc = ChooseNpcDoll[static_cast<size_t>(look - 1)];
        figure->Object().SetActive(true);
        figure->BeforeStartSet(nullptr, look, npc, 0, false, GivenName(" "));
        figure->UpdateFNPCInfo(npc, 0, 0, "");
        figure->SetNameShow(false);
        figure->SetPose(E_Pose::Stand);
        figure->SetDirection(RandomInt(0, 1) ? 5 : 3);

        const int x = RandomInt(LeftX, RightX - 1), y = RandomInt(Down, Up - 1);
        restY = static_cast<float>(y);
        // SetPosition gets y with its sign turned, whereas OnFrame compares restY as it is with
        // GetPosition.
        figure->SetPosition(static_cast<float>(x), -restY);
        // The lower a doll lies, the greater its depth: y of -100 gives its shadow 100 and its
        // body 101, y of -60 gives 60 and 61. The body thus stays just above its own shadow.
        if (const auto shadow = figure->ShadowSprite()) shadow->SetDepth(-y);
        if (const auto body = figure->RoleSprite()) body->SetDepth(-y + 1);
    }
}

std::optional<CDollManager::Hold> CDollManager::DoCatchCheck(const Rect& claw) {
    std::optional<size_t> nearest;
    float least = 0;
    for (size_t i = 0; i < NpcDolls.size(); ++i) {
        const auto figure = NpcDolls[i].figure;
        // Dolls already taken out are inactive and are passed over, as are those whose picture has
        // not arrived.
        const auto box = figure && figure->Object().IsSelfActive() ? BoxOf(*figure) : std::nullopt;
        if (!box || !box->Overlaps(claw)) continue;
        const float distance = std::abs(claw.Center().x - figure->GetPosition().x);
        // On equal distances the doll with the lower index stays the choice.
        if (distance > kLooseReach || (nearest && distance >= least)) continue;
        nearest = i;
        least = distance;
    }
    if (!nearest) return std::nullopt;
    CNpcAction& held = *NpcDolls[*nearest].figure;
    held.SetPose(E_Pose::Hit);
    held.SetShadowActive(false);
    // A doll 10 from the claw's middle is held firmly and gives its look; one at 25 is held
    // loosely and gives 0; one at 41 was not taken at all.
    return Hold{*nearest, static_cast<uint8_t>(least <= kFirmReach ? held.InAryIndex() : 0)};
}

void CDollManager::DoUpMoveDoll(size_t doll, Vec2 by) {
    if (const auto figure = NpcDolls.at(doll).figure) figure->JumpTo(figure->GetPosition() + by);
}

void CDollManager::DropBack(size_t doll) {
    // restY is still the doll's place on the floor, so it sinks to its old height, but at the x
    // where the claw let go.
    m_falling = doll;
    m_bIsCatched = false;
}

void CDollManager::DropIntoChute(std::optional<size_t> doll, Ref<SceneObject> chute) {
    // Counted before the test for a doll, so that an empty claw counts too.
    --m_iCurrentDollCount;
    if (!doll) return;
    Doll& caught = NpcDolls.at(*doll);
    caught.restY = kChuteBottom;
    if (caught.figure && chute) caught.figure->Object().SetParent(chute);
    m_falling = doll;
    m_bIsCatched = true;
}

void CDollManager::OnFrame() {
    if (!m_falling) return;
    const auto [figure, restY] = NpcDolls[*m_falling];
    if (!figure) return;
    // The step is cut off at restY, so the doll lands on that very value and the comparison can
    // end the fall. From -50 to a rest of -55 it goes to -53 and then to -55.
    if (const Vec2 at = figure->GetPosition(); at.y != restY)
        return figure->JumpTo({at.x, std::max(at.y - C_DropStepY, restY)});
    m_falling.reset();
    figure->SetPose(E_Pose::Stand);
    figure->SetShadowActive(true);
    if (!m_bIsCatched) return;
    figure->Object().SetActive(false);
    // Back from the chute to this object, hidden, where RebornDoll can use the figure again.
    figure->Object().SetParent(&Object());
    if (m_iCurrentDollCount < 1) RebornDoll();
}
