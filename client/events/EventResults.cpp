// What the results of an event do. One that names somebody
// or something unknown does nothing, and the event goes on.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/fight/CFightManager.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/map/CMap.h"
#include "client/shop/stores/CUI_NpcStoreForm.h"

using namespace EveConst;

namespace {

constexpr const char* kWho = "CEventManage";

// Index 0 is nobody.
Ref<TMapNpc> Npc(int index) { return index ? NowScene::MapNpc(index) : nullptr; }

// Nobody, or somebody without a figure, has no place. Callers take that as nothing to look at and
// leave the direction alone.
std::optional<Vec2> PlaceOf(Ref<TMapNpc> npc) {
    return npc && npc->CurrentShowObj() ? std::optional(npc->CurrentShowObj()->GetPosition()) : std::nullopt;
}

// A point 10 units away, used only to give somebody a place to look at. The ways are listed from
// Dir_T on, so Dir_T + 2 is {1, 0} and turns (100, 50) into (110, 50). IsDir keeps the index
// inside the table.
std::optional<Vec2> Beside(Vec2 position, int dir) {
    static constexpr Vec2 kWays[] = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
    return IsDir(dir) ? std::optional(position + kWays[dir - Dir_T] * 10) : std::nullopt;
}

// The player and the pets stand and look there.
void SetPlayerTalkGoal(Cplayer& me, std::optional<Vec2> goal) {
    // The turn comes before the pose, because the pose message below takes its direction from the
    // figure.
    if (goal) me.Direction2(*goal);
    if (const auto figure = me.Role()) {
        const E_Pose before = figure->CurrPose();
        figure->SetPose(E_Pose::Stand);
        // The pose is read back and compared, so a figure that stood already sends nothing. Nor
        // does one for which Arrive() is false.
        if (figure->CurrPose() != before && me.Arrive())
            me.C_GSSendChangePose(CBaseRoleAction::GetRj(E_Pose::Stand, figure->Direction()));
    }
    for (const auto& pet : me.aryFollowNpc) {
        if (!pet || !pet->CurrentShowObj()) continue;
        pet->SetPose_Kind(E_Pose::Stand);
        if (goal) pet->SetShowDirection2(*goal);
    }
}

// Two talks of each group of servers name one of the players whom it honours.
std::string NpcTalk(uint16_t number, const Cplayer& me) {
    constexpr int kFirst = 56547, kSecond = 56557;
    // Servers from 10 upwards share one group. For group 3 the two talks are 56550, which names
    // the first honoured player, and 56560, which names the second. If that player isn't there,
    // XXX becomes an empty text.
    const int group = std::min(Manager<ServerSettings>()->DatabaseID(), 10);
    const std::string text = DataMgrs::TalkData->GetTalkMemo(number);
    if (number != kFirst + group && number != kSecond + group) return text;
    const auto honoured = me.showPlayerNpc[number <= kSecond ? 0 : 1];
    return ReplaceAll(text, "XXX", honoured ? honoured->Name.Shown() : "");
}

}  // namespace

// Reads one result and runs it. The reads follow the layout of the packet, so the skipped bytes
// matter as much as the fields. The words at the end go into the member `addition`, where TextOf
// finds them when this result opens a menu.
void CEventManage::RevNormalEventResult(PacketReader& in) {
    TResult result;
    in.Skip(1);
    result.ResultGroupNo = in.Read<uint16_t>();
    result.ResultNo = in.Read<uint8_t>();
    result.ResultType = E_RunResultType{in.Read<uint8_t>()};
    result.ResultClass = in.Read<uint8_t>();
    result.Parameter = in.Read<uint16_t>();
    result.ParameterStyle = in.Read<uint8_t>();
    result.ResultValue = in.Read<int32_t>();
    result.ResultMeanNo = in.Read<uint16_t>();
    in.Skip(1);  // the number of its condition
    for (uint16_t& word : addition) word = in.Read<uint16_t>();

    // These are set before the result runs, because the result may set them anew: Fight turns
    // C_SSessioning on again, and would lose that if this came later.
    C_SSessioning = false;
    SetDoingEvent(true);
    StopPlayer();
    // A result that throws, as RoleTalk does for a missing talk, would leave the event waiting for
    // a box that never came. So the menu is closed and the event may ask the server again.
    if (!Log::Guard(kWho, [&] { Inter_RunResults(result); })) {
        OnSerfaceSelectClose();
        IsCanAskServerEvent = true;
    }
}

void CEventManage::Inter_RunResults(const TResult& result) {
    using Type = E_RunResultType;
    // For results that are done at once. The flag is set before the method runs, so the event can
    // go on even if the method returns early because it doesn't know the NPC. Results that open
    // something deal with the flag on their own.
    const auto thenGoOn = [&](void (CEventManage::*run)(const TResult&)) {
        IsCanAskServerEvent = true;
        (this->*run)(result);
    };
    switch (result.ResultType) {
        case Type::ModifyValue:
            return thenGoOn(&CEventManage::ModifyValue);
        case Type::RoleMove:
            return thenGoOn(&CEventManage::RoleMove);
        case Type::NpcFaceTo:
            return thenGoOn(&CEventManage::NpcFaceTo);
        case Type::PlayerFaceTo:
            return thenGoOn(&CEventManage::PlayerFaceTo);
        case Type::ChangeBGM:
            return thenGoOn(&CEventManage::ChangeBGM);
        case Type::RoleTalk:
            return RoleTalk(result);
        case Type::MenuSelect:
            return MenuSelect(result);
        case Type::PlaySty:
            return PlaySty(result);
        case Type::Fight:
            return Fight();
        default:  // the server does all the others by messages of their own
            return;
    }
}

// --- Values

void CEventManage::ModifyValue(const TResult& result) {
    Cplayer& me = *QZ::InGamePlayer();
    if (result.ResultClass == Class_Npc) return ModifyNpc(result);
    if (result.ResultClass == Class_Item)
        return Tell(DataMgrs::ItemData->GetName(result.Parameter) + std::to_string(result.ResultValue));
    if (result.ResultClass != Class_Mission || result.Parameter >= me.Mission.size()) return;
    // Style 1 adds and style 2 takes away; with any other the quantity stays as it is.
    const int sign = result.ParameterStyle == 1 ? 1 : result.ParameterStyle == 2 ? -1 : 0;
    TMission& mission = me.Mission[result.Parameter];
    // Summed in 64 bits so that a large value can't overflow. A sum outside 0 to 255 is dropped
    // whole and not clipped: 250 plus 10 changes nothing, and neither does 3 minus 5.
    const int64_t step = mission.Quantity + sign * int64_t{result.ResultValue};
    if (!std::in_range<uint8_t>(step)) return;
    mission.ModifyQuantity(static_cast<int>(step), true);
    me.TellInfoChange();
}

void CEventManage::ModifyNpc(const TResult& result) {
    enum { kChase = 2, kHide, kShow, kStep };
    const auto npc = Npc(result.Parameter);
    if (!npc) return;
    // The value counts seconds. It is brought into 16 bits first, so the product is at most
    // 65535000 and fits.
    const uint32_t milliseconds = Limit<uint16_t>(result.ResultValue) * 1000u;
    switch (result.ParameterStyle) {
        case kChase:
            // The chase is paced by the player's own speed: at speed 4 and a trace level of 3 the
            // NPC gets 4 * 0.5 * 3 = 6.
            if (const auto figure = npc->CurrentShowObj()) {
                figure->SetPathMedIndex(2);
                npc->SetSpeed(QZ::InGamePlayer()->Speed() * 0.5f *
                              NPCArray.at(result.Parameter).TraceSpeedLevel);
            }
            return;
        case kHide:
            return npc->OnHide(milliseconds);
        case kShow:
            return npc->OnVisible(milliseconds);
        case kStep:
            return npc->SetForceStep(Limit<uint8_t>(result.ResultValue));
    }
}

// --- Talks and menus

// Somebody who stands or walks stops and turns to the player; a chest doesn't.
void CEventManage::HoldSpeaker(TMapNpc& npc) {
    const auto figure = npc.CurrentShowObj();
    if (!figure || (figure->CurrPose() != E_Pose::Walk && figure->CurrPose() != E_Pose::Stand)) return;
    npc.StopMove();
    // Noted right after the stop and before the return for chests, since ReleaseSpeakers has to
    // lift the stop from a chest too.
    m_heldSpeakers.push_back(figure->InAryIndex());
    const auto me = QZ::InGamePlayer();
    if (npc.DBKind == static_cast<uint8_t>(NpcKind::Npc_Box) || me->m_bisAutoGather) return;
    npc.SetPose_Kind(E_Pose::Stand);
    npc.SetShowDirection2(me->LocalPos());
}

void CEventManage::ReleaseSpeakers() {
    // The tapped NPC is released along with the others, whether or not it spoke. Index 0 is nobody
    // and is passed over below. The list is emptied before the loop starts, so speakers held later
    // begin a new one.
    m_heldSpeakers.push_back(NPCMousedownNO);
    for (const int index : std::exchange(m_heldSpeakers, {})) {
        const auto npc = Npc(index);
        if (!npc || !npc->CurrentShowObj() || !Role(index)) continue;
        npc->DistopMove();
        // Only one that has arrived turns back to the direction it began with; one still on its
        // way keeps the direction of its walk.
        if (npc->CurrentShowObj()->IsArrive()) npc->SetShowDirection(Role(index)->BeginningDirection);
    }
}

void CEventManage::RoleTalk(const TResult& result) {
    enum { kToTheTapped = 1, kToAnNpc, kInADirection };  // where the player speaks
    const auto me = QZ::InGamePlayer();
    // The event has to wait for the player. The box gets a callback that calls RunEvent, and that
    // takes the event further.
    IsCanAskServerEvent = false;
    NowWhoTalking = 0;
    Ref<Tracked> speaker;
    std::optional<Vec2> goal;
    std::string text;
    if (result.ResultClass == Class_Npc) {
        // If the NPC isn't in the scene, the speaker and the goal stay empty and NowWhoTalking
        // stays 0, but the talk is still shown.
        const auto npc = Npc(result.Parameter);
        if (npc) NowWhoTalking = result.Parameter;
        if (npc && result.ParameterStyle == 1) HoldSpeaker(*npc);
        speaker = npc;
        goal = PlaceOf(npc);
        text = NpcTalk(result.ResultMeanNo, *me);
    } else if (result.ResultClass == Class_Player) {
        speaker = me;
        // When the player speaks, Parameter means an NPC for style 2 and a direction for style 3,
        // and style 1 doesn't use it. Other styles give no goal, so the player stands still
        // without turning.
        if (result.ParameterStyle == kToTheTapped) goal = PlaceOf(Npc(NPCMousedownNO));
        if (result.ParameterStyle == kToAnNpc) goal = PlaceOf(Npc(result.Parameter));
        if (result.ParameterStyle == kInADirection) goal = Beside(me->LocalPos(), result.Parameter);
        text = DataMgrs::TalkData->GetTalkMemo(result.ResultMeanNo);
    } else {
        return;
    }
    // Leaves through the guard in RevNormalEventResult, which sets IsCanAskServerEvent again after
    // it was cleared above.
    if (text.empty()) throw std::out_of_range(fmt::format("there is no talk {}", result.ResultMeanNo));
    if (!me->m_bisAutoGather) SetPlayerTalkGoal(*me, goal);
    const auto goOn = Callback::Do(this, [this] { RunEvent(); });
    m_box = Form<TSe_TalkMsgFormPlus>()->showMsg(goOn, text, speaker, true);
}

void CEventManage::MenuSelect(const TResult& result) {
    enum { kClientGoesOn, kServerGoesOn };
    // Style 0 lets the client go on by itself and style 1 leaves that to the server. Higher styles
    // touch neither flag.
    if (result.ParameterStyle <= kServerGoesOn) {
        IsCanAskServerEvent = result.ParameterStyle == kClientGoesOn;
        C_Interacting = true;
    }
    m_bMenuOpen = true;
    // Cleared first, because a store has no box to remember. A menu in a box puts its own handle
    // here in ShowMenu.
    m_box = 0;
    if (ShowMenu(result)) return;
    Log::Warning(kWho, "menu {} of NPC {} can't be shown", result.ResultMeanNo, result.Parameter);
    OnSerfaceSelectClose();
}

// Returns false when the menu is unknown, its NPC isn't in the scene, or it is neither a box nor
// one of the two stores. An NPC menu with Parameter 0 is allowed and has no asker. NowWhoTalking
// is set before any text is put together, as TextOf depends on it.
bool CEventManage::ShowMenu(const TResult& result) {
    const auto me = QZ::InGamePlayer();
    const auto found = SurfaceArray.find(result.ResultMeanNo);
    const auto asker = Npc(result.Parameter);
    if (found == SurfaceArray.end() || (result.ResultClass == Class_Npc && result.Parameter && !asker))
        return false;
    const TSurface& menu = found->second;

    if (result.ResultClass == Class_Player && Npc(NPCMousedownNO)) NowWhoTalking = NPCMousedownNO;
    if (result.ResultClass == Class_Npc) {
        NowWhoTalking = result.Parameter;
        if (asker) HoldSpeaker(*asker);
    }
    if (NowWhoTalking && !gGameRuleFunc::IsFurSysSceneNum(me->SceneNum()))
        SetPlayerTalkGoal(*me, PlaceOf(Npc(NowWhoTalking)));

    if (menu.ListActMode != TSurface::Box) {
        if (menu.ListActMode != TSurface::EquipStore && menu.ListActMode != TSurface::ThingStore)
            return false;
        std::vector<uint16_t> items;
        // A store takes only the list lines that name an item, in the order of the menu.
        for (const TSection& line : menu.Sentence)
            if (line.ObjStyle == ItrSub_ListItem && line.DBStyle == DB_Item) items.push_back(line.DBNo);
        Form<CUI_NpcStoreForm>()->OpenStore(
            menu.ListActMode == TSurface::EquipStore ? E_NpcStoreKind::Equip : E_NpcStoreKind::Thing, items);
        return true;
    }

    std::string message;
    std::vector<std::string> choices;
    int buttons = 0;
    // Labels are joined into one message with nothing between them, each list line becomes a
    // choice, and buttons are merely counted.
    for (size_t line = 0; line < menu.Sentence.size(); ++line) {
        const uint8_t kind = menu.Sentence[line].ObjStyle;
        if (kind == ItrSub_Label) message += TextOf(menu, line);
        if (kind == ItrSub_ListItem) choices.push_back(TextOf(menu, line));
        buttons += kind == ItrSub_Button;
    }
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const auto answer = [this](int code) { return Callback::To(this, &CEventManage::AnswerMenu, code); };
    box->SetTalkingHuman(result.Parameter ? Ref<Tracked>(asker) : Ref<Tracked>(me), true);
    // With choices, a pick goes to OnSerfaceSelectItem. Without them the box has OK and Cancel,
    // and a menu of exactly two buttons gets an empty callback for closing.
    if (!choices.empty())
        m_box = box->showMsg(Action<int>::To(this, &CEventManage::OnSerfaceSelectItem), answer(Answer_Close),
                             message, std::move(choices));
    else
        m_box = box->showMsg(answer(Answer_OK), answer(Answer_Cancel),
                             buttons == 2 ? Callback() : answer(Answer_Close), message, false);
    return true;
}

std::string CEventManage::TextOf(const TSurface& menu, size_t line) const {
    const TSection& sentence = menu.Sentence[line];
    const bool choice = sentence.ObjStyle == ItrSub_ListItem;
    if (sentence.DBStyle == DB_Item) {
        const COneItemData& item = DataMgrs::ItemData->GetOneItem(sentence.DBNo);
        const std::string offer =
            fmt::format("{} ${}", DataMgrs::ItemData->GetName(sentence.DBNo), item.Price);
        return choice ? fmt::format("{}      ${}", offer, item.Level) : offer;
    }
    // The empty text still becomes a choice in ShowMenu, so the choices after it keep their
    // indexes.
    if (sentence.DBStyle != DB_Talk) return {};
    // One NPC's choices come with the result.
    constexpr int kScene = 10201, kNpc = 5;
    const bool told = choice && QZ::InGamePlayer()->SceneNum() == kScene && NowWhoTalking == kNpc &&
                      line >= 1 && line <= addition.size() && addition[line - 1];
    return DataMgrs::TalkData->GetTalkMemo(told ? addition[line - 1] : sentence.DBNo);
}

// --- Fights, walks, cut-scenes, turns and music

void CEventManage::Fight() {
    Manager<CConnect>()->SedMessage(11, 1,
                                    PacketWriter().Write<uint8_t>(Manager<CFightManager>()->FightResult()));
    // Holds until the next result arrives and clears it.
    C_SSessioning = true;
}

void CEventManage::RoleMove(const TResult& result) {
    const auto npc = Npc(result.Parameter);
    if (result.ResultClass != Class_Npc || !npc) return;
    // The NPC is shown before the style and the path are checked, so a result without a usable
    // path still makes it visible.
    npc->SetShowStatus(E_ShowState::Visible);
    if (result.ParameterStyle != 1 && result.ParameterStyle != CNpcAction::kVanishOnArrival) return;
    const auto& paths = NPCArray.at(result.Parameter).ParaNodeAry;
    const auto path = paths.find(Limit<uint16_t>(result.ResultValue));
    if (path == paths.end()) return;
    npc->SetEventMove(path->second, static_cast<uint8_t>(result.ParameterStyle));
    // Lifts a stop that HoldSpeaker may have put on this NPC in an earlier talk.
    npc->DistopMove();
}

void CEventManage::PlaySty(const TResult& result) {
    if (result.ParameterStyle < 1 || result.ParameterStyle > 4) return;
    IsCanAskServerEvent = true;
    // Styles 1 and 3 play the movie as OnEvent, 2 and 4 as OnEvent2.
    Manager<CMovieObjDataManager>()->CallPlayMovie(
        std::to_string(result.ResultValue),
        result.ParameterStyle % 2 ? E_MovieState::OnEvent : E_MovieState::OnEvent2);
}

void CEventManage::NpcFaceTo(const TResult& result) {
    enum { kToThePlayer = 1, kToAnNpc, kInADirection };
    // Here ResultClass is the index of the NPC that turns, not a class. What it turns to is in
    // ResultValue: another NPC or a direction.
    const auto npc = Npc(result.ResultClass);
    const auto here = PlaceOf(npc);
    if (!here) return;
    std::optional<Vec2> goal;
    if (result.ParameterStyle == kToThePlayer) goal = QZ::InGamePlayer()->LocalPos();
    if (result.ParameterStyle == kToAnNpc) goal = PlaceOf(Npc(result.ResultValue));
    if (result.ParameterStyle == kInADirection) goal = Beside(*here, result.ResultValue);
    if (goal) npc->SetShowDirection2(*goal);
}

void CEventManage::PlayerFaceTo(const TResult& result) {
    enum { kToAnNpc = 1, kInADirection };
    const auto me = QZ::InGamePlayer();
    std::optional<Vec2> goal;
    // ResultClass picks the manner, and Parameter is then the index of an NPC or a direction.
    if (result.ResultClass == kToAnNpc) goal = PlaceOf(Npc(result.Parameter));
    if (result.ResultClass == kInADirection) goal = Beside(me->LocalPos(), result.Parameter);
    if (goal && me->Role()) me->Direction2(*goal);
}

void CEventManage::ChangeBGM(const TResult& result) {
    enum { kThisOne = 1, kThatOfTheScene };
    // The number is padded to four digits, so 7 plays BGM0007.
    if (result.ResultClass == kThisOne) QZ::PlayBGM(Format("BGM{0:D4}", result.ResultValue));
    if (result.ResultClass == kThatOfTheScene && CMap::Current()) CMap::Current()->PlaySceneBGM();
}
