// Walking and changing scenes. The server believes where a client says that it goes.
#include "client/base/rules/SceneRules.h"
#include "sample/server/Journey.h"

namespace {

void Walk(Visitor& one, PacketReader& in) {
    // A step sent on the way is dropped, or it would overwrite the x and y of the place that the
    // visitor is going to.
    if (IsOnTheWay(one)) return;
    const auto direction = in.Read<uint8_t>();
    const auto x = in.Read<uint16_t>(), y = in.Read<uint16_t>();
    one.character->x = x;
    one.character->y = y;
    one.SendToOthers(6, 1,
                     PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(direction).Write<uint16_t>(x, y));
    Hooks::Walk(one);
}

void Arrive(Visitor& one, PacketReader&) {
    // Set before the hook runs, so that its handlers find the new scene in shown.
    one.State<Journey>().shown = SceneAndStorey(one);
    Hooks::Arrive(one);
}

void Travel(Visitor& one) {
    const Character& at = *one.character;
    PacketWriter fields;
    fields.Write<int32_t>(one.Id()).Write<uint16_t>(at.scene, at.x, at.y);
    // Only these scenes get four more bytes: a 0 of two, the storey and the size of the house.
    if (gGameRuleFunc::IsFurSysSceneNum(at.scene))
        fields.Write<uint16_t>(0).Write<uint8_t>(one.storey, one.houseSize);
    one.Send(12, kNoKind, fields);
}

const Answers kAnswers{{6, 1, Walk}, {12, 1, Arrive}};
const On kTravel{Hooks::Travel, Travel};

}  // namespace
