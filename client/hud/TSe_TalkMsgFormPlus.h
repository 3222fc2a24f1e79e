#pragma once
// The box through which the game talks with the player: what somebody says, a question, a choice, or a line
// that goes away by itself. Messages wait in a queue; the first one shows, and its answer brings the next.
// What was said on the map waits until no cut-scene and no fight covers it any more, and a line of a
// cut-scene until no fight does.
#include <deque>
#include <string>
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/hud/TRe_MsgAppearInfo.h"

class Collider;
class Label;
class Sprite;
class TBaseNpc;

class TSe_TalkMsgFormPlus : public CBaseForm {
public:
    static constexpr int C_MaxSelectionNum = 6;

    // Each puts a message into the queue and answers with its number, for Withdraw. With `bNoRepeat` nothing
    // happens, and the answer is 0, when the same text waits already.
    int showMsg(Callback ClickScreenDo, const std::string& strMsg, Ref<Tracked> oSrc, bool bShowFacePic);
    int showMsg(Callback FOKDo, const std::string& strMsg, bool bNoRepeat);
    int showMsg(Callback FOKDo, Callback FCancelDo, const std::string& strMsg, bool bNoRepeat);
    int showMsg(Callback FOKDo, Callback FCancelDo, Callback FCloseDo, const std::string& strMsg,
                bool bNoRepeat);
    int showMsg(Action<int> FSelectDo, Callback FCloseDo, const std::string& strMsg,
                std::vector<std::string> SelectMsgList);
    int showMsg(Action<int> FSelectDo, Callback FPrePage, Callback FCloseDo, Callback FNextPage,
                const std::string& strMsg, std::vector<std::string> SelectMsgList);
    int showMsg(const std::string& strMsg, float fAppearTime, Ref<Tracked> oSrc, bool bShowFacePic);

    // OK, Cancel, of which only a `no` hears, and, with a `close`, a third answer. The question goes when its
    // subject has changed, and when the object that its `yes` calls asks another one.
    int Ask(const std::string& text, Subject about, Callback yes, Callback close = {}, Callback no = {});

    // Answers a message of its own with Close, as when an invitation has expired; the others stay.
    void Withdraw(int id);
    bool Waits(int id) const;  // it is neither answered nor dropped
    bool Shows(int id) const { return !m_tAllMsgList.empty() && m_tAllMsgList.front().id == id; }

    void SetTalkingHuman(Ref<Tracked> oSrc, bool bShowFacePic);  // speaks the next message
    void SetFNpcFacePos(Vec3 position);                          // until the next speaker
    // Other pictures for the buttons of a message, as long as it waits.
    void setBtnPic(int id, TRe_MsgAppearInfo::Pictures pictures);
    bool FindRepeat(std::string_view strMsg) const;

    void OnClickScreenToContinue();
    void OnClickBtn_OK();
    void OnClickBtn_Close();
    void OnClickBtn_Cancel();
    void OnClickBtn_PrePage();
    void OnClickBtn_NextPage();
    void OnClickSelection(int iTag);

    void Disappear() override;  // drops what waits, without any answer
    void ChangeSceneDo() { Disappear(); }
    void AfterFight();  // needed when the next one begins at once, with no map in between
    void GetNews();     // asks the server for them
    void OnFrame() override;

protected:
    struct Geometry {
        Vec3 position;
        Vec2 size, labelSize;
        int timedTogether;  // how many messages that close by themselves show at once, a line each
    };
    virtual const Geometry& Default() const;
    virtual void LinkAllObjs();
    std::string MyObjName() const override { return "se_TalkMsgFormPlus"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override { LinkAllObjs(); }
    void OnAppearDo() override;

    void DoTimerMsgUpdate(float seconds);
    Ref<Sprite> FBackground;
    Ref<Label> FMainTxtLabel;
    Ref<Collider> FCollider;
    std::deque<TRe_MsgAppearInfo> m_tAllMsgList;

private:
    int Queue(TRe_MsgAppearInfo message, const std::string& strMsg, bool bNoRepeat = false);
    struct ButtonPart {
        Ref<Button> button;
        Ref<Sprite> picture;
    };
    template <class Take>
    void Answer(Take take);
    void DoClose(int id);
    void DropOutdated();
    void MakeWay();
    size_t TimedShown() const;
    void DoSetToLastMsgShow();
    void LetAnswersBeRead(const TRe_MsgAppearInfo& current);
    std::vector<std::pair<ButtonPart*, bool>> Buttons(const TRe_MsgAppearInfo& current);
    bool DoUpdNewBtnAndSelection(const TRe_MsgAppearInfo& current);
    void DoUpdSeleAffectShowSet();
    void ResetBtn(const TRe_MsgAppearInfo& current);
    void DoChangeToNewTalkingFace(const RTalkHumInfo& speaker);
    void DoGetNpcFace(const TBaseNpc& npc);
    void ClearFaces();
    void ClearBtns();
    void ClearSelection();

    RTalkHumInfo FTempShowInfo;
    inline static int s_lastId = 0;  // who asked keeps the number, perhaps for longer than the form lives
    int m_heard = 0;                 // the message that showed last, whose sound was played

    Ref<SceneObject> FIcon_ToNext;
    Ref<Sprite> FPlayerFace, FNpcFace;
    Ref<Label> FPlayerName, FNPCName;
    ButtonPart FBtn_OK, FBtn_Close, FBtn_Cancel, FBtn_PrePage, FBtn_NextPage;
    Ref<SceneObject> FSelectionPanel;
    std::vector<Ref<SceneObject>> FSelectionLines;
    Ref<Atlas> m_Atlas;  // of the buttons' own pictures
    int C_SelectionGapHeight = 40;
};
