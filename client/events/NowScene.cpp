/*
 * Keeps the NPCs of the current scene and applies the server's messages about them.
 * DoAfterLoadEvent fills the list from the events of the scene; the handlers then read an index,
 * look the NPC up with MapNpc and change it, and an index outside the list changes nothing. Sign
 * icons that arrive while the scene is changing are put aside and set once the list is filled.
 */
#include "client/events/NowScene.h"

#include "client/actions/CNpcAction.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/CGroundGoodManager.h"
#include "client/map/CUI_MiniMapForm.h"

namespace {

// The position in the list is the index the server uses, so nothing may be removed from the middle
// or put in another order.
std::vector<Ref<TMapNpc>> FMapNpcList;

Ref<TMapNpc> ReadNpc(PacketReader& in) { return NowScene::MapNpc(in.Read<uint16_t>()); }
uint32_t ReadSeconds(PacketReader& in) { return in.Read<uint16_t>() * 1000u; }
// The server counts frames from 0.
uint8_t FrameOf(uint8_t step) { return static_cast<uint8_t>(step + 1); }

void SetSignIcon(int key, uint8_t icon) {
    // The kind is in the upper half of the key and the index in the lower 16 bits: kind 2 with
    // index 5 is 131077.
    const int kind = key >> 16, index = key & 0xFFFF;
    const auto set = [&](auto& things) {
        if (const auto thing = things.find(index); thing != things.end()) thing->second.SignIcon = icon;
    };
    if (kind == EveConst::SceneMStyle_Door) set(Manager<CEventManage>()->DoorArray);
    if (kind == EveConst::SceneMStyle_Mine) set(Manager<CEventManage>()->MineArray);
    if (const auto npc = kind == EveConst::SceneMStyle_Npc ? NowScene::MapNpc(index) : nullptr)
        npc->SignIcon = icon;
}

}  // namespace

Ref<TMapNpc> NowScene::MapNpc(int iIndex) {
    return iIndex >= 0 && iIndex < std::ssize(FMapNpcList) ? FMapNpcList[iIndex] : nullptr;
}

void NowScene::DoBeforeLoadEvent() {
    g_Func::DestroyAll(FMapNpcList);
    FMapNpcList.clear();
}

void NowScene::DoAfterLoadEvent(const SceneEvents& events, Ref<SceneObject> map) {
    DoBeforeLoadEvent();
    // Fills place 0, since the NPCs of a scene count from 1.
    FMapNpcList.push_back(Record::Make<TMapNpc>());
    for (int index = 1; index <= events.NPCCount(); ++index) {
        const auto npc = FMapNpcList.emplace_back(Record::Make<TMapNpc>());
        // The NPC is in the list before it loads, so one that fails keeps its place and those
        // after it keep their indexes.
        Log::Guard("NowScene", [&] { npc->LoadFromSceneEve(index, events.NPCArray[index], map); });
    }
    // Has to come after the loop, because an icon for an NPC is set on its entry in the list.
    for (const auto& [key, icon] : std::exchange(MiniMapInfoSave, {})) SetSignIcon(key, icon);
}

void NowScene::ForgetUnreached() {
    MiniMapInfoSave.clear();
    Manager<CGroundGoodManager>()->ForgetWaiting();
}

void NowScene::RefreshInScreenNpc(const Rect& rcCheck, bool bLoad) {
    for (const auto& npc : FMapNpcList)
        if (const auto figure = npc ? npc->CurrentShowObj() : nullptr) figure->DoCheckShow(rcCheck, bLoad);
}

void NowScene::RevMapNpcChangeStep(PacketReader& in) {
    const auto npc = ReadNpc(in);
    if (!npc) return;
    // Read before the step is set, as the sound belongs to the change from 1 to 2 alone. The
    // server's frame 1 is step 2 here.
    const uint8_t before = npc->GetForceStep();
    npc->SetForceStep(FrameOf(in.Read<uint8_t>()));
    const auto me = QZ::InGamePlayer();
    const int sound = DataMgrs::NpcData->GetStepSound(npc->ID);
    if (me && me->Role() && me->m_IsShowHum && before == 1 && npc->GetForceStep() == 2 && sound)
        QZ::PlaySEB(Format("wav{0:D4}", sound));
}

void NowScene::RevMapNpcMove(PacketReader& in) {
    const auto npc = ReadNpc(in);
    // In a declaration the reads happen in the order written; as arguments of one call they could
    // happen in either order and swap x and y.
    const auto x = in.Read<uint16_t>(), y = in.Read<uint16_t>();
    if (npc) npc->Movement(x, y, in.Read<uint8_t>());
}

void NowScene::RevMapNpcTransPos(PacketReader& in) {
    const auto npc = ReadNpc(in);
    const auto x = in.Read<uint16_t>(), y = in.Read<uint16_t>();
    if (npc) npc->SetMapXY(x, y);
}

void NowScene::RevMapNpcHideTime(PacketReader& in) {
    if (const auto npc = ReadNpc(in)) npc->OnHide(ReadSeconds(in));
}

void NowScene::RevMapNpcVisibleTime(PacketReader& in) {
    if (const auto npc = ReadNpc(in)) npc->OnVisible(ReadSeconds(in));
}

void NowScene::RevMapNpcShow(PacketReader& in) {
    if (const auto npc = ReadNpc(in)) npc->SetShowStatus(E_ShowState{in.Read<uint8_t>()});
}

void NowScene::RevMapNpcEmotion(PacketReader& in) {
    constexpr int kFirstEmotion = 100;
    if (const auto npc = ReadNpc(in)) npc->SetEmotion(kFirstEmotion + in.Read<uint8_t>());
}

void NowScene::RevMapNpcPose(PacketReader& in) {
    if (const auto npc = ReadNpc(in)) npc->SetActPose(in.Read<uint8_t>());
}

void NowScene::RevMapNpcPoseStep(PacketReader& in) {
    const auto npc = ReadNpc(in);
    const auto pose = in.Read<uint8_t>(), step = in.Read<uint8_t>();
    // kNoStep is a mark and not a frame, so it is passed on without the added 1.
    if (npc) npc->SetActPose(pose, step == CNpcAction::kNoStep ? step : FrameOf(step));
}

void NowScene::RevInitMNpcStatus(PacketReader& in) {
    constexpr size_t kRecord = 14;
    // A record is 2 + 1 + 1 + 2 + 2 + 1 + 4 + 1 = 14 bytes. A shorter rest is left unread.
    while (in.Left() >= kRecord) {
        const auto npc = ReadNpc(in);
        if (!npc) return;
        const auto step = in.Read<uint8_t>();
        in.Skip(1);
        const auto x = in.Read<uint16_t>(), y = in.Read<uint16_t>();
        const E_ShowState state{in.Read<uint8_t>()};
        const auto hidden = in.Read<uint32_t>();
        const auto pose = in.Read<uint8_t>();

        const bool hasSteps = DataMgrs::NpcData->IsForceStep(npc->ID);
        // An NPC without steps that has a trace area faces down, and its pose from the packet is
        // passed over.
        if (!hasSteps && npc->TraceRadiusW && npc->TraceRadiusH)
            npc->SetShowDirection(static_cast<uint8_t>(E_Face::Down));
        else if (pose)
            npc->SetActPose(pose);
        if (hasSteps) npc->SetForceStep(FrameOf(step));
        npc->SetMapXY(x, y);
        npc->SetShowStatus(state);
        // Handed on as it comes, while the hide message counts seconds and is multiplied by 1000.
        if (hidden) npc->OnHide(hidden);
        Form<CUI_MiniMapForm>()->DownloadMNpcObj(npc->CurrentShowObj());
    }
}

void NowScene::RevChangeSignIcon(PacketReader& in) {
    const int kind = in.Read<uint8_t>(), index = in.Read<uint16_t>();
    const auto icon = in.Read<uint8_t>();
    // During a change the things of the new scene may not be loaded yet. A second icon for the
    // same key replaces the first.
    if (Manager<GameRoot>()->IsChangingPlayerScene())
        MiniMapInfoSave[kind << 16 | index] = icon;
    else
        SetSignIcon(kind << 16 | index, icon);
}
