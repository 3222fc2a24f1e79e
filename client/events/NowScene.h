#pragma once
// The NPCs of the scene in which the player stands, and what the server says of them.
#include <cstdint>
#include <map>

#include "engine/core/Ref.h"

class PacketReader;
class SceneObject;
class TMapNpc;
struct Rect;
struct SceneEvents;

namespace NowScene {

// By its index, from 1; empty when there is none. Index 0 is a record of nobody.
Ref<TMapNpc> MapNpc(int iIndex);

void DoBeforeLoadEvent();  // ends them all
void DoAfterLoadEvent(const SceneEvents& events, Ref<SceneObject> map);

// The view has moved: lets the figures load and show themselves.
void RefreshInScreenNpc(const Rect& rcCheck, bool bLoad);

inline int GroundNo = 0;  // the map that the loaded events belong to

// Signs on the small map that the server has told of a scene that isn't there yet. The key is an
// EveConst::SceneMStyle × 65536 + the index.
inline std::map<int, uint8_t> MiniMapInfoSave;

void ForgetUnreached();  // what the server has told of a scene that was only on the way

void RevMapNpcChangeStep(PacketReader& in);
void RevMapNpcMove(PacketReader& in);
void RevMapNpcHideTime(PacketReader& in);
void RevMapNpcVisibleTime(PacketReader& in);
void RevInitMNpcStatus(PacketReader& in);  // the state of many at once
void RevMapNpcTransPos(PacketReader& in);
void RevMapNpcShow(PacketReader& in);
void RevMapNpcEmotion(PacketReader& in);
void RevMapNpcPose(PacketReader& in);
void RevMapNpcPoseStep(PacketReader& in);
void RevChangeSignIcon(PacketReader& in);

}  // namespace NowScene
