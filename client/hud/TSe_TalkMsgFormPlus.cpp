/*
 * Keeps the messages of the dialogue box in a queue and shows the front one with its speaker,
 * text, buttons and choices. The showMsg overloads and Ask fill a TRe_MsgAppearInfo and hand it to
 * Queue, which numbers it, sorts it in by stage and brings up the box. A tap goes through Answer,
 * which runs the chosen callback and then closes that message by its number, so that the next one
 * can show. OnFrame closes what has lapsed or run out of time, and hides or shows the box as
 * fights and films come and go.
 */
#include "client/hud/TSe_TalkMsgFormPlus.h"

#include <algorithm>
#include <utility>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TBaseNpc.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/hud/NpcFace.h"
#include "client/hud/PlayerFace.h"
#include "client/social/CUI_ClickPlayer.h"
#include "engine/core/World.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"
#include "engine/widgets/SpriteAnimation.h"

using g_Func::SetGOActive;
using g_Func::SetLabelShow;

namespace {

// SetTalkingHuman puts the NPC's face back here, so a place given with SetFNpcFacePos has to be
// set after the speaker.
constexpr Vec3 kNpcFace{335, 0, 0};

// The order counts: Queue sorts by these numbers, and MakeWay and AfterFight lower them with
// std::min, so what covers more needs the higher number.
enum { kMap, kFilm, kFight };
// The fight is asked first, so a fight that breaks into a film counts as a fight.
int Stage() { return QZ::FightShows() ? kFight : CMovieObjDataManager::IsMoviePlaying() ? kFilm : kMap; }

// Two NPCs speak as the players whom the server honours.
Ref<CPlayerInfo> HonouredAs(int npc) {
    // A negative place means that this NPC stands for nobody. The result is null then, and also
    // without a player in the game, and the caller draws the NPC itself.
    const int which = gGameRuleFunc::HonouredPlayer(npc);
    const auto me = QZ::InGamePlayer();
    return me && which >= 0 ? me->showPlayerNpc[which] : nullptr;
}

}  // namespace

// Virtual, so that a derived form can bring its own measures; the code below reads them through
// this call alone.
const TSe_TalkMsgFormPlus::Geometry& TSe_TalkMsgFormPlus::Default() const {
    static const Geometry geometry{{0, -130, 0}, {800, 150}, {560, 120}, 1};
    return geometry;
}

// The speaker has to be set before Queue runs, because Queue takes it out of FTempShowInfo.
int TSe_TalkMsgFormPlus::showMsg(Callback ClickScreenDo, const std::string& strMsg, Ref<Tracked> oSrc,
                                 bool bShowFacePic) {
    SetTalkingHuman(oSrc, bShowFacePic);
    return Queue({.FClickScreen = std::move(ClickScreenDo)}, strMsg);
}

// The answers that stay empty here hide their buttons, since Buttons counts a part as used only
// when its callback is set.
int TSe_TalkMsgFormPlus::showMsg(Callback FOKDo, const std::string& strMsg, bool bNoRepeat) {
    return Queue({.FClickOK = std::move(FOKDo)}, strMsg, bNoRepeat);
}

int TSe_TalkMsgFormPlus::showMsg(Callback FOKDo, Callback FCancelDo, const std::string& strMsg,
                                 bool bNoRepeat) {
    return showMsg(std::move(FOKDo), std::move(FCancelDo), Callback(), strMsg, bNoRepeat);
}

int TSe_TalkMsgFormPlus::showMsg(Callback FOKDo, Callback FCancelDo, Callback FCloseDo,
                                 const std::string& strMsg, bool bNoRepeat) {
    return Queue({.FClickOK = std::move(FOKDo),
                  .FClickCancel = std::move(FCancelDo),
                  .FClickClose = std::move(FCloseDo)},
                 strMsg, bNoRepeat);
}

// The two empty callbacks are the pages, so neither page button shows.
int TSe_TalkMsgFormPlus::showMsg(Action<int> FSelectDo, Callback FCloseDo, const std::string& strMsg,
                                 std::vector<std::string> SelectMsgList) {
    return showMsg(std::move(FSelectDo), Callback(), std::move(FCloseDo), Callback(), strMsg,
                   std::move(SelectMsgList));
}

int TSe_TalkMsgFormPlus::showMsg(Action<int> FSelectDo, Callback FPrePage, Callback FCloseDo,
                                 Callback FNextPage, const std::string& strMsg,
                                 std::vector<std::string> SelectMsgList) {
    // The form links only C_MaxSelectionNum lines. Of 8 choices the last 2 are cut off, and
    // FSelectDo can hear 0 to 5.
    if (SelectMsgList.size() > C_MaxSelectionNum) {
        Log::Warning("ui", "only the first {} of {} choices are shown for: {}", int(C_MaxSelectionNum),
                     SelectMsgList.size(), strMsg);
        SelectMsgList.resize(C_MaxSelectionNum);
    }
    return Queue({.FClickClose = std::move(FCloseDo),
                  .FClickPrePage = std::move(FPrePage),
                  .FClickNextPage = std::move(FNextPage),
                  .FClickSelection = std::move(FSelectDo),
                  .FSelectionList = std::move(SelectMsgList)},
                 strMsg);
}

// From 0 seconds up this is a timed message; with 0 it goes at the first update in which it is
// shown. A negative time leaves it without time or answer, and Queue then lets it wait for a tap.
int TSe_TalkMsgFormPlus::showMsg(const std::string& strMsg, float fAppearTime, Ref<Tracked> oSrc,
                                 bool bShowFacePic) {
    SetTalkingHuman(oSrc, bShowFacePic);
    return Queue({.FAppearTime = fAppearTime}, strMsg);
}

int TSe_TalkMsgFormPlus::Ask(const std::string& text, Subject about, Callback yes, Callback close,
                             Callback no) {
    // Only questions with a subject are replaced, so messages from showMsg stay even when they
    // call the same object. This has to happen before `yes` is moved away below.
    const auto older = std::ranges::find_if(
        m_tAllMsgList, [&](const auto& one) { return one.about && one.FClickOK.Targets(yes.Target()); });
    // Closes the older question without running any of its callbacks. If it was the only message
    // the box disappears for the moment, and Queue brings it back.
    if (older != m_tAllMsgList.end()) DoClose(older->id);
    // Cancel gets a callback that does nothing when there is no `no`, as its button would be
    // hidden otherwise. A missing `close` stays empty, and so Close stays hidden.
    return Queue({.FClickOK = While(about, std::move(yes)),
                  .FClickCancel = no ? While(about, std::move(no)) : Callback::Do(this, [] {}),
                  .FClickClose = close ? While(about, std::move(close)) : close,
                  .about = InThisSession(about)},
                 text);
}

int TSe_TalkMsgFormPlus::Queue(TRe_MsgAppearInfo message, const std::string& strMsg, bool bNoRepeat) {
    // The speaker is used up even if the message is then refused as a repeat, so it doesn't pass
    // to the message after it.
    message.FHumInfo = std::exchange(FTempShowInfo, {});
    // The marks are replaced before the check for repeats, because the queue holds the replaced
    // texts.
    message.message = gGameRuleFunc::GetTransSymbolMsg(strMsg, message.Extra);
    // Numbers start at 1, so 0 belongs to no message, and Withdraw, Waits and setBtnPic do nothing
    // when they get it.
    if (bNoRepeat && FindRepeat(message.message)) return 0;
    // With neither an answer nor a time the message could not be closed by the player, so a tap on
    // the box is made its answer. CanBeAnswered is true for it from here on.
    if (!message.CanBeAnswered() && !message.IsTimerMsg()) message.FClickScreen = Callback::Do(this, [] {});
    if (message.CanBeAnswered()) Form<CUI_ClickPlayer>()->Disappear();  // would lie over the buttons
    message.id = ++s_lastId;
    message.stage = Stage();
    // Goes in before the first message of a lower stage, which keeps high stages in front and
    // equal ones in order of arrival. A film line (1) that meets the stages 2, 1, 0 makes them 2,
    // 1, 1, 0, as the second 1.
    const auto waits = [&](const auto& other) { return other.stage < message.stage; };
    m_tAllMsgList.insert(std::ranges::find_if(m_tAllMsgList, waits), std::move(message));
    Appear();
    return s_lastId;
}

// Compares whole texts as they are stored, with their marks replaced; a text that still has its
// marks won't match.
bool TSe_TalkMsgFormPlus::FindRepeat(std::string_view strMsg) const {
    return std::ranges::any_of(m_tAllMsgList, [&](const auto& one) { return one.message == strMsg; });
}

// The speaker is kept for the next message queued, but the face is moved at once, also under a
// message that shows now.
void TSe_TalkMsgFormPlus::SetTalkingHuman(Ref<Tracked> oSrc, bool bShowFacePic) {
    FTempShowInfo = {oSrc, bShowFacePic};
    SetFNpcFacePos(kNpcFace);
}

void TSe_TalkMsgFormPlus::SetFNpcFacePos(Vec3 position) {
    if (FNpcFace) FNpcFace->Object().SetPosition(position);
}

// --- The parts of the template. The objects of Close and Cancel bear each other's names.

void TSe_TalkMsgFormPlus::LinkAllObjs() {
    StayAt(Layer::Talk);
    FCollider = FShowObj()->Get<Collider>();
    FBackground = Child<Sprite>("Background");
    FMainTxtLabel = Child<Label>("MsgText");
    FIcon_ToNext = Child("Icon_Nextone");
    FPlayerFace = Child<Sprite>("Face_Player");
    FPlayerName = Child<Label>("Face_NpcName_Panel/Face_Name");
    FNpcFace = Child<Sprite>("Face_Npc_Panel/Face_Npc");
    FNPCName = Child<Label>("Face_NpcName_Panel/Face_NPCName");

    // The picture is the child "Background" of the button. ResetBtn needs both parts and leaves a
    // button alone that lacks one.
    const auto link = [&](ButtonPart& part, const char* name, void (TSe_TalkMsgFormPlus::*method)()) {
        part.button = Child<Button>(name);
        part.picture = Child<Sprite>(std::string(name) + "/Background");
        OnClick(name, method);
    };
    link(FBtn_OK, "btn_ok_1", &TSe_TalkMsgFormPlus::OnClickBtn_OK);
    link(FBtn_Close, "btn_cancel_1", &TSe_TalkMsgFormPlus::OnClickBtn_Close);
    link(FBtn_Cancel, "Btn_Close_1", &TSe_TalkMsgFormPlus::OnClickBtn_Cancel);
    link(FBtn_PrePage, "Btn_PrePage", &TSe_TalkMsgFormPlus::OnClickBtn_PrePage);
    link(FBtn_NextPage, "Btn_NextPage", &TSe_TalkMsgFormPlus::OnClickBtn_NextPage);
    // Remembered so that ResetBtn can go back to it after a message that brought pictures from
    // another atlas.
    m_Atlas = FBtn_OK.picture ? FBtn_OK.picture->GetAtlas() : nullptr;

    FSelectionPanel = Child("SelectionPanel");
    // Emptied first, so that linking a second time doesn't leave old lines in front of the new
    // ones.
    FSelectionLines.clear();
    for (int i = 0; i < C_MaxSelectionNum; ++i) {
        const std::string name = "Selection " + std::to_string(i + 1);
        // Goes in even when the template lacks the line, so that the index stays the number of the
        // choice: "Selection 1" is 0 here and in OnClickSelection.
        FSelectionLines.push_back(Child(name));
        OnClick(name, &TSe_TalkMsgFormPlus::OnClickSelection, i);
    }
    // The gap is measured between the last two lines: at -200 and -240 it is 40. Without both of
    // them the default of the header stays.
    if (FSelectionLines[4] && FSelectionLines[5]) {
        const auto y = [&](int line) { return FSelectionLines[line]->Position().y; };
        C_SelectionGapHeight = static_cast<int>(std::abs(y(5) - y(4)));
    }
    ClearFaces();
    ClearBtns();
    ClearSelection();
    if (const auto trigger = FShowObj()->Get<EventTrigger>())
        trigger->onClick.Set(Callback::To(this, &TSe_TalkMsgFormPlus::OnClickScreenToContinue));
}

// --- Showing the first message

void TSe_TalkMsgFormPlus::OnAppearDo() {
    // Position and height are set back before the message is laid out, because
    // DoUpdSeleAffectShowSet moves the box and makes it higher for messages with buttons or
    // choices.
    const Geometry& geometry = Default();
    FShowObj()->SetPosition(geometry.position);
    if (FBackground) FBackground->SetSize(int(geometry.size.x), int(geometry.size.y));
    if (FMainTxtLabel) FMainTxtLabel->SetSize(int(geometry.labelSize.x), int(geometry.labelSize.y));
    DoSetToLastMsgShow();
}

// Counts the timed messages at the head of the queue and stops at the first that wants an answer.
// With timedTogether 3 and a queue of timed, timed, question, timed it gives 2; with a question in
// front it gives 0.
size_t TSe_TalkMsgFormPlus::TimedShown() const {
    const auto most = std::min<size_t>(m_tAllMsgList.size(), Default().timedTogether);
    size_t count = 0;
    while (count < most && m_tAllMsgList[count].IsTimerMsg()) ++count;
    return count;
}

void TSe_TalkMsgFormPlus::DoSetToLastMsgShow() {
    if (m_tAllMsgList.empty()) return;
    const TRe_MsgAppearInfo& current = m_tAllMsgList.front();
    std::string text = current.message;
    // Starts at 1, as the front message is in the text already. With a question in front
    // TimedShown is 0 and nothing is added.
    for (size_t i = 1; i < TimedShown(); ++i) text += "\n" + m_tAllMsgList[i].message;
    SetLabelShow(FMainTxtLabel, std::move(text));
    // True only when another message has come to the front. Showing the same one again, as for new
    // button pictures, must not repeat the sound or clear a face that is already there.
    if (std::exchange(m_heard, current.id) != current.id) {
        if (current.Extra.Kind == E_MsgSyntaxExtraKind::PlaySEB) QZ::PlaySEB(current.Extra.Detail);
        ClearFaces();  // also when it has come in front of one that waits on
        LetAnswersBeRead(current);
    }
    DoChangeToNewTalkingFace(current.FHumInfo);
    // The icon shows only when there is neither a button nor a choice to tap.
    SetGOActive(FIcon_ToNext, !DoUpdNewBtnAndSelection(current));
    ResetBtn(current);
}

// Goes through all the buttons and lines, whether this message uses them or not, so it needn't
// wait for DoUpdNewBtnAndSelection.
void TSe_TalkMsgFormPlus::LetAnswersBeRead(const TRe_MsgAppearInfo& current) {
    for (const auto& [part, used] : Buttons(current))
        if (part->button) WidgetEvents::LetRead(&part->button->Object());
    for (const auto& line : FSelectionLines) WidgetEvents::LetRead(line);
}

// A speaker that is null or of another type matches no branch, and the text then stands without
// face and name. The parts of the earlier speaker are not hidden here; ClearFaces has done that
// when the message changed.
void TSe_TalkMsgFormPlus::DoChangeToNewTalkingFace(const RTalkHumInfo& speaker) {
    const auto show = [](Ref<Component> face, Ref<Label> label, const GivenName& name) {
        SetLabelShow(label, name.Shown());
        SetGOActive(face, true);
        SetGOActive(label, true);
    };
    const auto* npc = dynamic_cast<const TBaseNpc*>(speaker.oHumSrc.Get());
    // An honoured player goes before the NPC's own looks, with name, face and colours taken from
    // the player's data.
    if (const auto honoured = npc ? HonouredAs(npc->ID) : nullptr) {
        show(FPlayerFace, FPlayerName, honoured->Name);
        if (FPlayerFace)
            FPlayerFace->Object().GetOrAdd<PlayerFace>()->Show(honoured->Sex, honoured->HeadStyle,
                                                               honoured->PlayerPallet);
    } else if (npc) {
        // The picture is tried in order: the portrait if it is wanted and has a number, then a
        // copy of the figure on the map, then NpcFace for a follower without one.
        show(FNpcFace, FNPCName, npc->Name);
        if (FNpcFace && speaker.bIsShowFace && npc->HeadPicNum)
            DoGetNpcFace(*npc);
        else if (const auto figure = npc->CurrentShowObj())
            figure->CloneBodySpriteTo(FNpcFace, E_Pose::Stand, E_Face::RightDown);
        else if (FNpcFace && dynamic_cast<const CFollowNpc*>(npc))  // a pet that rests isn't on the map
            FNpcFace->Object().GetOrAdd<NpcFace>()->Show(npc->ID);
    } else if (const auto* player = dynamic_cast<const CBasePlayer*>(speaker.oHumSrc.Get())) {
        // Players have no portrait to choose, so bIsShowFace isn't asked.
        show(FPlayerFace, FPlayerName, player->Name);
        if (FPlayerFace) FPlayerFace->Object().GetOrAdd<PlayerFace>()->Show(*player);
    }
}

void TSe_TalkMsgFormPlus::DoGetNpcFace(const TBaseNpc& npc) {
    const auto atlases = CAtlasManager::Current();
    if (!atlases) return;
    const std::string colors = npc.ColorTable();
    // Stops a portrait that is still on its way, which could otherwise land on top of the one set
    // next.
    CBaseRoleAction::CancelDownload(FNpcFace);
    FNpcFace->SetAtlas(atlases->GetAtlas_NpcFace(npc.HeadPicNum, colors));
    // The atlas is null as long as the portrait isn't at hand; the download then gets the sprite
    // to fill, with the same number and colours.
    if (FNpcFace->GetAtlas())
        g_Func::SetspriteName(FNpcFace, "00-1");
    else
        CBaseRoleAction::DoAtlasDownload(FNpcFace, npc.HeadPicNum, colors, E_TemplateUseType::NpcHeadAtlas,
                                         false);
}

// The pointers lead into this form and the flags are copies, so the list may outlive the message
// it was made from.
std::vector<std::pair<TSe_TalkMsgFormPlus::ButtonPart*, bool>> TSe_TalkMsgFormPlus::Buttons(
    const TRe_MsgAppearInfo& current) {
    return {{&FBtn_OK, bool(current.FClickOK)},
            {&FBtn_Cancel, bool(current.FClickCancel)},
            {&FBtn_Close, bool(current.FClickClose)},
            {&FBtn_PrePage, bool(current.FClickPrePage)},
            {&FBtn_NextPage, bool(current.FClickNextPage)}};
}

// True when there is something to tap besides the box itself.
bool TSe_TalkMsgFormPlus::DoUpdNewBtnAndSelection(const TRe_MsgAppearInfo& current) {
    bool any = false;
    for (const auto& [part, used] : Buttons(current)) {
        SetGOActive(part->button, used);
        // A button that the template lacks doesn't count, as there would be nothing to tap.
        any |= used && part->button;
    }
    const auto choices = static_cast<int>(current.FSelectionList.size());
    for (int i = 0; i < C_MaxSelectionNum; ++i) {
        const auto& line = FSelectionLines[i];
        SetGOActive(line, i < choices);
        // Only needed for the call: what the marks of a choice ask for besides the text, such as a
        // sound, is dropped.
        rMsgExtraOut extra;
        if (i < choices)
            SetLabelShow(Child<Label>("Selection " + std::to_string(i + 1)),
                         gGameRuleFunc::GetTransSymbolMsg(current.FSelectionList[i], extra));
    }
    SetGOActive(FSelectionPanel, choices > 0);
    // One of the two colliders is on at a time. With choices the form's own is on as well, though
    // OnClickScreenToContinue ignores the tap, so a tap beside the lines answers nothing.
    const bool takesScreen = choices > 0 || current.FClickScreen;
    if (FCollider) FCollider->SetEnabled(takesScreen);
    // A tap on the box itself counts like one beside it.
    if (const auto own = FBackground ? FBackground->Get<Collider>() : nullptr) own->SetEnabled(!takesScreen);
    // Reckoned from the base height each time, so showing a message again doesn't make the box
    // grow further. With a height of 150, 3 choices and a gap of 40 it is 270.
    if (FBackground) FBackground->SetHeight(int(Default().size.y) + choices * C_SelectionGapHeight);
    if (any || choices > 0) DoUpdSeleAffectShowSet();
    return any || choices > 0;
}

// Makes room for the buttons below the text and the choices, and puts the box into the middle.
void TSe_TalkMsgFormPlus::DoUpdSeleAffectShowSet() {
    if (!FBackground) return;
    // Close gives the measure for the whole row. For a background of 150 and a button of 60 the
    // height becomes 150 + 40 = 190.
    const int button = FBtn_Close.picture ? FBtn_Close.picture->Height() : 0;
    int height = FBackground->Height() + 2 * button / 3;
    const float top = FBackground->Object().Position().y;
    float y = FBtn_OK.button ? FBtn_OK.button->Object().Position().y : 0;
    Vec3 place;
    // The caller has switched the panel on or off just before. With choices, a height of 270 and a
    // button of 60, the row goes 270 below the top and the box grows to 270 + 40 + 60 = 370. The
    // place then puts the top at 185, half of that.
    if (FSelectionPanel && FSelectionPanel->IsSelfActive()) {
        y = top - static_cast<float>(FBackground->Height());
        height += button;
        place.y = static_cast<float>(height / 2) - top;
    }
    // OK isn't moved, because its height is the measure for the others in a message without
    // choices.
    for (const ButtonPart* part : {&FBtn_Close, &FBtn_PrePage, &FBtn_NextPage}) SetY(part->button, y);
    FBackground->SetHeight(height);
    FShowObj()->SetPosition(place);
}

// OK on the left, Close in the middle, Cancel on the right. An OK without the others takes the middle.
void TSe_TalkMsgFormPlus::ResetBtn(const TRe_MsgAppearInfo& current) {
    const auto dress = [&](ButtonPart& part, const std::string& own, const std::string& usual, int side,
                           int gap = 20) {
        if (!part.button || !part.picture) return;
        // Set for each message, as the one before may have left its own atlas on the button.
        // Without a name or an atlas of its own the button takes the usual one.
        part.picture->SetAtlas(!own.empty() && current.pictures.atlas ? current.pictures.atlas : m_Atlas);
        // The usual names already end in their separator, while a message gives its names without:
        // "yes" becomes "yes-01", and "btn_Page_" becomes "btn_Page_01".
        const std::string name = own.empty() ? usual : own + "-";
        part.button->SetPictures(name + "01", name + "02", name + "03");
        // The natural size has to be set before the width is read. A picture 100 wide with the gap
        // of 20 puts OK at -120 and Cancel at 120.
        part.picture->MakeNatural();
        SetX(part.button, static_cast<float>(side * (part.picture->Width() + gap)));
    };
    const bool alone = !current.FClickClose && !current.FClickCancel;
    dress(FBtn_OK, current.pictures.ok, "btn_ok_1-", alone ? 0 : -1);
    dress(FBtn_Close, current.pictures.close, "btn_close_1-", 0);
    dress(FBtn_Cancel, current.pictures.cancel, "Btn_Cancel_1-", 1);
    dress(FBtn_PrePage, "", "btn_Page_", -1, 40);
    dress(FBtn_NextPage, "", "btn_Page_", 1, 40);
    // Both page buttons use the same pictures, so the next page is the mirrored one.
    if (FBtn_NextPage.button) FBtn_NextPage.button->Object().SetScale({-1, 1, 1});
}

// Also works for a message further back, whose pictures wait with it. A number that is no longer
// in the queue is ignored.
void TSe_TalkMsgFormPlus::setBtnPic(int id, TRe_MsgAppearInfo::Pictures pictures) {
    const auto message = std::ranges::find(m_tAllMsgList, id, &TRe_MsgAppearInfo::id);
    if (message == m_tAllMsgList.end()) return;
    message->pictures = std::move(pictures);
    OnShowStateChange();
}

// --- Answers

// What the player chose runs before the next message shows; what it says itself waits behind.
template <class Take>
void TSe_TalkMsgFormPlus::Answer(Take take) {
    if (m_tAllMsgList.empty()) return;
    // The number is kept because the callback may add messages or empty the queue, after which a
    // reference to the front one would no longer hold.
    const int id = m_tAllMsgList.front().id;
    take(m_tAllMsgList.front());
    DoClose(id);
}

void TSe_TalkMsgFormPlus::OnClickScreenToContinue() {
    // A message with buttons or choices but no tap of its own must not be closed by a tap beside
    // them.
    if (m_tAllMsgList.empty() || !m_tAllMsgList.front().FClickScreen) return;
    Answer([](auto& message) { std::exchange(message.FClickScreen, {})(); });
}

void TSe_TalkMsgFormPlus::OnClickBtn_OK() {
    // The callback is moved out before it runs, so it stays alive even if it makes the box
    // disappear and destroys its message. The other answers do the same.
    Answer([](auto& message) { std::exchange(message.FClickOK, {})(); });
}

void TSe_TalkMsgFormPlus::OnClickBtn_Close() {
    Answer([](auto& message) { std::exchange(message.FClickClose, {})(); });
}

void TSe_TalkMsgFormPlus::OnClickBtn_Cancel() {
    Answer([](auto& message) { std::exchange(message.FClickCancel, {})(); });
}

void TSe_TalkMsgFormPlus::OnClickBtn_PrePage() {
    Answer([](auto& message) { std::exchange(message.FClickPrePage, {})(); });
}

void TSe_TalkMsgFormPlus::OnClickBtn_NextPage() {
    Answer([](auto& message) { std::exchange(message.FClickNextPage, {})(); });
}

// The tag is the index that LinkAllObjs bound to the line, from 0.
void TSe_TalkMsgFormPlus::OnClickSelection(int iTag) {
    Answer([=](auto& message) { std::exchange(message.FClickSelection, {})(iTag); });
}

void TSe_TalkMsgFormPlus::Withdraw(int id) {
    const auto message = std::ranges::find(m_tAllMsgList, id, &TRe_MsgAppearInfo::id);
    if (message == m_tAllMsgList.end()) return;
    // The message need not be the front one. It is closed by number afterwards, since the callback
    // may have changed the queue.
    std::exchange(message->FClickClose, {})();
    DoClose(id);
}

// Also true for the message that shows now, until its callback has returned.
bool TSe_TalkMsgFormPlus::Waits(int id) const {
    return std::ranges::count(m_tAllMsgList, id, &TRe_MsgAppearInfo::id) > 0;
}

// Removes a message without running its callbacks; whoever wants an answer heard calls it first.
void TSe_TalkMsgFormPlus::DoClose(int id) {
    const auto message = std::ranges::find(m_tAllMsgList, id, &TRe_MsgAppearInfo::id);
    if (message == m_tAllMsgList.end()) return;  // the answer has closed the box
    m_tAllMsgList.erase(message);
    if (m_tAllMsgList.empty()) return Disappear();
    MakeWay();  // the next one may wait on, and isn't heard before
    OnShowStateChange();
}

void TSe_TalkMsgFormPlus::Disappear() {
    CBaseForm::Disappear();
    // Numbers aren't used again, so m_heard can keep the old one without silencing the next
    // message.
    m_tAllMsgList.clear();
    ClearFaces();
    ClearBtns();
    ClearSelection();
}

void TSe_TalkMsgFormPlus::ClearFaces() {
    CBaseRoleAction::CancelDownload(FNpcFace);  // a late portrait would replace the next speaker's
    if (FNpcFace) {
        CBaseRoleAction::CancelDownload(FNpcFace);
        // The next speaker may fill the same sprite in another way, from a portrait, a figure or
        // NpcFace, so what drove it before is taken off and not just hidden.
        Destroy(FNpcFace->Get<SpriteAnimation>());
        Destroy(FNpcFace->Get<NpcFace>());
        FNpcFace->SetAtlas(nullptr);
    }
    for (const Ref<Component> part : {Ref<Component>(FNpcFace), Ref<Component>(FNPCName),
                                      Ref<Component>(FPlayerFace), Ref<Component>(FPlayerName)})
        SetGOActive(part, false);
}

void TSe_TalkMsgFormPlus::ClearBtns() {
    // The empty message only serves to get the list of the parts.
    for (const auto& [part, used] : Buttons({})) SetGOActive(part->button, false);
}

void TSe_TalkMsgFormPlus::ClearSelection() {
    for (const auto& line : FSelectionLines) SetGOActive(line, false);
    SetGOActive(FSelectionPanel, false);
}

// --- Messages that close by themselves

void TSe_TalkMsgFormPlus::OnFrame() {
    // Lapsed questions go first and the stage is settled last, on the queue that is left. Any step
    // may empty the queue, and those after it cope with that.
    DropOutdated();
    DoTimerMsgUpdate(World::FrameTime());
    MakeWay();
}

// What outlives a fight belongs to the map, or to the film that the fight has held up.
void TSe_TalkMsgFormPlus::MakeWay() {
    const int stage = Stage();
    // Lowering all to the same limit keeps the queue sorted: 2, 1, 0 becomes 1, 1, 0 when a film
    // runs on after the fight, and 0, 0, 0 on the map.
    for (auto& message : m_tAllMsgList) message.stage = std::min(message.stage, stage);
    // No stage is above the present one now, so the front message either belongs to it and shows,
    // or lies below it and stays hidden.
    if (m_tAllMsgList.empty() || Visible() == (m_tAllMsgList.front().stage == stage)) return;
    // No message has the number 0, so the next showing counts as a new message, with its sound.
    m_heard = 0;  // it has to be read anew
    SetVisible(!Visible());
}

void TSe_TalkMsgFormPlus::AfterFight() {
    // Without this, a message left from one fight would still have stage 2 in the next and show
    // there. Lowered to 1 it waits, and new fight messages go in front of it.
    for (auto& message : m_tAllMsgList) message.stage = std::min<int>(message.stage, kFilm);
}

void TSe_TalkMsgFormPlus::DropOutdated() {
    // Numbers are gathered first, because DoClose erases from the queue that the loop runs over.
    std::vector<int> outdated;
    for (const auto& message : m_tAllMsgList)
        if (message.about && !message.about()) outdated.push_back(message.id);
    for (const int id : outdated) DoClose(id);
}

void TSe_TalkMsgFormPlus::DoTimerMsgUpdate(float seconds) {
    // Time runs only for the messages shown. With one at a time, two of 3 seconds each take 6 in
    // all, and none runs while a question is in front.
    const auto shown = m_tAllMsgList.begin() + static_cast<long>(TimedShown());
    std::vector<int> over;
    for (auto message = m_tAllMsgList.begin(); message != shown; ++message) {
        // Held at 0, since below that IsTimerMsg would no longer count it as timed while another
        // one is being closed.
        message->FAppearTime = std::max(0.f, message->FAppearTime - seconds);
        if (message->FAppearTime <= 0) over.push_back(message->id);
    }
    for (const int id : over) DoClose(id);
}

void TSe_TalkMsgFormPlus::GetNews() { Manager<CConnect>()->SedMessage(23, 77); }
