/*
 * Tells clients where other players are and what they look like. A newcomer's record goes to the
 * other players in the game, and those around him are introduced both ways as he enters a scene.
 * Introduce sends the record first and then runs its hook, through which TellPose and other code
 * add more. A pose is remembered with the place where it was taken, so moving ends it without a
 * message. The scene number that is sent depends on the viewer, as SceneFor decides.
 */
#include "sample/server/chars/Figures.h"

#include "sample/server/GameServer.h"

namespace {

constexpr int kFirstEmotion = 101, kLastEmotion = 124;
constexpr int kBeforeOthers = -10;  // whoever tells more of a player needs the client to know him

// It lasts as long as the player stays where he took it.
struct Pose {
    std::optional<uint8_t> code;
    uint16_t x = 0, y = 0;
};

// A client knows no copies of scenes, and shows whoever has the number of its own.
uint16_t SceneFor(const Visitor& viewer, const Visitor& one) {
    // Somebody in another copy of the viewer's scene is given scene 0, or the client would draw
    // him there. If the numbers differ there is no such danger: a viewer in 12 is told 15 of
    // somebody in 15.
    const bool seen = one.IsInScene() && one.SharesSceneWith(viewer);
    return seen || one.character->scene != viewer.character->scene ? one.character->scene : 0;
}

void SendRecord(Visitor& viewer, const Visitor& shown) {
    const Character& one = *shown.character;
    PacketWriter out;
    out.Write<int32_t>(one.id).Write<uint8_t>(one.figure, one.element, one.level);
    out.WriteBytes(PlaceAndLook(one, SceneFor(viewer, shown)));
    out.Write<uint8_t>(0, 0, 0, one.degree, one.job).WriteText(one.name).WriteText({});
    viewer.Send(4, kNoKind, out.Write<uint8_t>(0, one.vip, 0));
}

void SendPlace(Visitor& viewer, const Visitor& one, uint16_t scene) {
    viewer.Send(
        7, kNoKind,
        PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(scene, one.character->x, one.character->y));
}

void EnterGame(Visitor& newcomer) {
    for (Visitor* other : newcomer.server.Players()) {
        if (other == &newcomer) continue;
        SendRecord(*other, newcomer);
        // Those in the same scene are left out here, since EnterScene introduces them.
        if (!other->SharesSceneWith(newcomer)) SendRecord(newcomer, *other);
    }
}

void EnterScene(Visitor& newcomer) {
    for (Visitor* other : newcomer.server.Around(newcomer)) {
        Introduce(newcomer, *other);
        Introduce(*other, newcomer);
    }
}

void Travel(Visitor& traveller) {
    // Without this a pose would come back if the new scene put him on the same coordinates.
    traveller.State<Pose>() = {};
    for (Visitor* other : traveller.server.Players())
        if (other != &traveller) SendPlace(*other, traveller, SceneFor(*other, traveller));
}

void LeaveGame(Visitor& leaver) {
    for (Visitor* other : leaver.server.Players())
        if (other != &leaver) other->Send(1, 1, PacketWriter().Write<int32_t>(leaver.Id()));
}

void ShowEmotion(Visitor& one, PacketReader& in) {
    const auto emotion = in.Read<uint8_t>();
    if (emotion >= kFirstEmotion && emotion <= kLastEmotion)
        one.SendToOthers(32, 1, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(emotion));
}

void TakePose(Visitor& one, PacketReader& in) {
    const auto code = in.Read<uint8_t>();
    one.State<Pose>() = {code, one.character->x, one.character->y};
    one.SendToOthers(32, 2, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(code));
}

void TellPose(Visitor& viewer, Visitor& one) {
    const Pose& pose = one.State<Pose>();
    if (pose.code && pose.x == one.character->x && pose.y == one.character->y)
        viewer.Send(32, 2, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(*pose.code));
}

const On kIntroduce{Hooks::Introduce, TellPose, kBeforeOthers};
const On kEnterGame{Hooks::EnterGame, EnterGame, kBeforeOthers};
const On kEnterScene{Hooks::EnterScene, EnterScene, kBeforeOthers};
const On kTravel{Hooks::Travel, Travel};
// The sign is turned: 10 puts this behind the other hooks, which may still speak of the leaver to
// clients that know him.
const On kLeaveGame{Hooks::LeaveGame, LeaveGame, -kBeforeOthers};
const Answers kAnswers{{32, 1, ShowEmotion}, {32, 2, TakePose}};

}  // namespace

PacketText PlaceAndLook(const Character& one, uint16_t scene) {
    PacketWriter out;
    out.Write<uint16_t>(scene, one.x, one.y).Write<uint8_t>(one.face, one.hair, one.body);
    out.Write<int32_t>(one.colours1, one.colours2);
    // The count tells how many items follow, so it must pass over empty slots just as the loop
    // does: 0, 20001, 0, 30001 gives 2.
    out.Write<uint8_t>(std::ranges::count_if(one.equipment, std::identity()));
    for (const uint16_t item : one.equipment)
        if (item) out.Write<uint16_t>(item);
    return out.Write<uint16_t>(0);
}

void Introduce(Visitor& viewer, Visitor& one) {
    // Nothing is sent to a resident, though he can be the one who is shown.
    if (viewer.IsResident()) return;
    SendRecord(viewer, one);
    Hooks::Introduce(viewer, one);
}
