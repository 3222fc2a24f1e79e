#pragma once
// The scripted events of the scene in which the player stands. Taps, bumps and doors become triggers for the
// server, which decides what happens and sends it result by result; each is run here, and then the next one
// is asked for.
#include "client/base/app/CBaseManage.h"
#include "client/base/data/events/SceneEvents.h"

class CNpcAction;
class PacketReader;
class TMapNpc;

class CEventManage final : public CBaseManage, public SceneEvents {
public:
    void LoadEvent();  // those of the player's scene, with its NPCs, once its map is there
    uint16_t NowRunningEve() const { return m_wNowRunningEve; }  // 0 while none are loaded
    void DoUpdate();
    void OnTravel();  // the server has taken the player to another place

    // --- Taps. While an event runs, each of them only lets it go on.
    void RunEvent(int iTrigNpcIdx);
    void RunEvent() { RunEvent(NPCMousedownNO); }
    bool ClickDoor(Vec2 v2Pos);  // true when a door has taken the tap, and the player doesn't walk

    // --- The running event
    bool DoingEvent() const { return m_bIsDoingEvent; }
    void SetDoingEvent(bool doing);
    // The next result is asked for only here. What an event has opened holds an EventTurn until it is done;
    // GoOn is for messages that say so themselves. It does nothing while the player reads a line.
    void GoOn();
    void GoOnAtOnce();                                              // whatever holds the request back
    unsigned Step() const { return m_bIsDoingEvent ? m_step : 0; }  // by which an EventTurn knows it
    // These hold the request for the next result back.
    bool C_SSessioning = false;  // the server has yet to answer
    bool C_Interacting = false;  // so has the player
    uint8_t C_Effect_Kind = 0;   // a show covers the screen
    bool C_MapNpcMoving() const;
    void SignEventMovingMapNpc(Ref<CNpcAction> cNpc);  // for as long as it walks its path

    int riddle = 0;               // its number in the dialogue box
    bool C_MeetedDoor = false;    // the event takes the player to another scene
    uint16_t NPCMousedownNO = 0;  // whose event it is

    // --- Answers to its menu (EveConst::Answer)
    void AnswerMenu(int answer);
    void OnSerfaceSelectItem(int iItemIdx) { AnswerMenu(EveConst::Answer_Item + iItemIdx); }
    void OnSerfaceSelectClose() { AnswerMenu(EveConst::Answer_Close); }

    // --- Messages
    void RevNormalEventResult(PacketReader& in);
    void RevEveChangeScene();
    void RevSerEndEvent();
    void RevSerControlEveProcess();  // go on
    void RevAnswered() { C_SSessioning = false; }
    void RevWait();
    void RevSetExceptKind();
    void RevEventBegins();  // one that the server has started
    void RevEventFightBegins();

    void ResetOnLogout() override;

private:
    enum Trigger : uint8_t {
        kTapNpc = 1,
        kBumpNpc,
        kTapDoor = 4,
        kContinue = 6,
        kEnterDoor = 8,
        kMenuAnswer
    };

    void LoadEventFile(uint16_t wTarEveNo);
    void FreeEvent();
    void ClearState();
    void AwaitServer();
    void Start(Trigger trigger, uint16_t index);
    void SendContinue();
    void TheDeterminingEventCore();
    void ScanMeetDoor();
    void MapNpcBump();
    static void StopPlayer();

    // EventResults.cpp
    void Inter_RunResults(const TResult& result);
    void ModifyValue(const TResult& result);
    void ModifyNpc(const TResult& result);
    void RoleTalk(const TResult& result);
    void Fight();
    void RoleMove(const TResult& result);
    void PlaySty(const TResult& result);
    void MenuSelect(const TResult& result);
    bool ShowMenu(const TResult& result);
    std::string TextOf(const TSurface& menu, size_t line) const;
    void NpcFaceTo(const TResult& result);
    void PlayerFaceTo(const TResult& result);
    void ChangeBGM(const TResult& result);
    void HoldSpeaker(TMapNpc& npc);
    void ReleaseSpeakers();
    void CloseBox();

    uint16_t m_wNowRunningEve = 0;
    Ref<SceneObject> m_map;  // on which the NPCs stand
    bool m_bIsDoingEvent = false, IsCanAskServerEvent = false;
    unsigned m_step = 1;  // goes up with each request, and with what else ends the last one
    friend class EventTurn;
    unsigned m_heldStep = 0;  // for which a turn was taken last
    std::vector<Ref<CNpcAction>> m_tMovingMapNpc;
    double FNextScanTime = 0;
    uint16_t FCurrDoorID = 0, m_wClickDoorIndex = 0;
    uint16_t m_wEnterEventMapIdx = 0;  // whom the player has bumped into, and still touches

    std::array<uint16_t, 4> addition{};  // of the last result
    uint16_t NowWhoTalking = 0;
    std::vector<int> m_heldSpeakers;  // who has stopped on the way, to talk
    bool m_bMenuOpen = false;
    int m_box = 0;  // the message of the dialogue box that the event waits for
};
