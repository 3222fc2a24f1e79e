/*
 * The chat window: small, large or hidden, with one input bar for whispers and one for the other
 * channels. CUI_ChatMsgForm keeps the mode; every change of it goes through Appear, and OnAppearDo
 * then picks the matching text list and has it filled anew. Each frame UpdateChatListBuff adds
 * what ChatBuffer has received since, with BuffListCount as the number of the next line to show.
 * Typed text is saved when the window goes out of sight and put back when the form is created.
 */
#include "client/social/chat/CUI_NewChatMsgForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/GetURLOnClick.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/chat/ChatText.h"
#include "engine/draw/Panel.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/text/TextList.h"
#include "engine/widgets/PopupList.h"
#include "engine/widgets/TextInput.h"

using g_Func::SetGOActive;

namespace {

constexpr int kAllFriendsName = 1500045;
constexpr int kLongestName = 10;      // Big5 bytes
constexpr double kShowsInFight = 10;  // seconds

// In the order of E_ChatTab, as the template names them.
constexpr E_ChatChannel kTabs[] = {E_ChatChannel::Talk, E_ChatChannel::Private, E_ChatChannel::Team,
                                   E_ChatChannel::Group, E_ChatChannel::All};

}  // namespace

void CUI_NewChatMsgForm::OnCreateDo() {
    StayAt(Layer::Chat);
    m_firstNotice = -1;
    for (const auto& [bar, name] :
         {std::pair{&m_bar, std::string("InputBar")}, {&m_whisperBar, "InputBar2"}}) {
        bar->object = Child(name);
        bar->tabs = Child<PopupList>(name + "/Popup_Tab");
        bar->input = Child<TextInput>(name + "/Input_Chat");
        if (bar->tabs)
            bar->tabs->onChange.Set(Action<Ref<PopupList>>::To(this, &CUI_NewChatMsgForm::onPopupListChange));
        if (!bar->input) continue;
        bar->input->SetValue(bar->draft);
        bar->input->onSubmit.Set(Action<Ref<TextInput>>::To(this, &CUI_NewChatMsgForm::OnSubmit));
        OnClick(name + "/Btn_Send", &CUI_NewChatMsgForm::OnSubmit, bar->input);
    }
    uiNameInput = Child<TextInput>("Input_Name");
    if (uiNameInput) {
        // Put back before onChange is connected, because OnAddPrivate would forget the reader and
        // turn to the whisper tab.
        uiNameInput->SetValue(m_name);
        uiNameInput->onChange.Set(Action<Ref<TextInput>>::To(this, &CUI_NewChatMsgForm::OnAddPrivate));
    }
    OnClick("Btn_Fold", &CUI_NewChatMsgForm::SwitchChatMode, static_cast<int>(Small));
}

// Going out of sight, the form saves its texts and which input had the cursor. OnCreateDo puts the
// texts back, OnAppearDo the cursor.
void CUI_NewChatMsgForm::OnShowStateChange() {
    for (InputBar* bar : {&m_bar, &m_whisperBar})
        if (bar->input && !Visible()) {
            bar->draft = bar->input->Value();
            bar->isTyping = bar->input->HasFocus();
        }
    if (uiNameInput && !Visible()) m_name = uiNameInput->Value();
    if (!Visible()) UIHandle::DelOneDisappearForm(FShowObj());
    CBaseForm::OnShowStateChange();
}

// --- Modes and tabs

void CUI_NewChatMsgForm::Appear() {
    const bool hidden = Manager<CUI_ChatMsgForm>()->byChatMode == Hidden;
    if (!hidden || !FShowObj()) CBaseForm::Appear();  // the chat button needs the template
    // Asked again, because the Appear above may just have brought the template.
    if (hidden && FShowObj()) Disappear();
}

void CUI_NewChatMsgForm::SwitchChatMode(int byMode) {
    int& mode = Manager<CUI_ChatMsgForm>()->byChatMode;
    if (!TryLoadShowObj(/*downloaded=*/true)) {
        mode = byMode == Next ? Large : byMode;  // once the template has come, however often he taps
        return CBaseForm::Appear();
    }
    if (byMode == Next && mode == Large && Input::IsSecondTap()) return;  // a double tap only opens it
    // Next goes on by one, and from Hidden round to Small.
    mode = byMode == Next ? mode + 1 : byMode;
    if (mode > Hidden) mode = Small;
    Appear();
    // Only after Appear, which brings up the bar: an inactive input is passed over.
    if (mode == Large) FocusWords();
}

void CUI_NewChatMsgForm::FocusWords() {
    for (const InputBar* bar : {&m_bar, &m_whisperBar})
        if (bar->input && bar->input->Active()) bar->input->Focus();
}

void CUI_NewChatMsgForm::OnAppearDo() {
    const int mode = Manager<CUI_ChatMsgForm>()->byChatMode;
    m_shownList = nullptr;
    // Large, it comes in front of the other windows. Small, it lies behind them all.
    UIHandle::DelOneDisappearForm(FShowObj());
    if (const auto panel = FShowObj()->Get<Panel>()) panel->SetDepth(mode == Large ? 0 : Layer::Chat);
    if (mode == Large) UIHandle::AddOneAppearForm(FShowObj());
    for (const auto& [name, shown] : {std::pair{"ChatArea", mode == Small && !m_inFight},
                                      {"ChatAreaInFight", mode == Small && m_inFight},
                                      {"ChatArea2", mode == Large}}) {
        SetGOActive(Child(name), shown);
        if (shown && Child(name)) m_shownList = Child(name)->GetBelow<TextList>();
    }
    // Zero makes UpdateChatListBuff empty the list and fill it again, as another area may be
    // showing now.
    BuffListCount = 0;
    // The tab stays the same, but the bars have to follow the new mode.
    ChooseTab(SelectedTab);
    for (InputBar* bar : {&m_bar, &m_whisperBar})
        if (std::exchange(bar->isTyping, false) && bar->input && bar->input->Active()) bar->input->Focus();
}

void CUI_NewChatMsgForm::ChooseTab(E_ChatTab tab) {
    const auto chat = Manager<CUI_ChatMsgForm>();
    // Tabs count from 1, kTabs and the popup from 0: the whisper tab is 2 and its index 1.
    const int index = static_cast<int>(tab) - 1;
    // Set before the popups are, so that a change reported by them finds the same tab and isn't
    // taken for the player's choice.
    SelectedTab = tab;
    chat->SendChannel = kTabs[index];
    for (const InputBar* bar : {&m_bar, &m_whisperBar}) {
        if (bar->tabs) bar->tabs->Choose(index);
        const bool whispers = tab == E_ChatTab::Private;
        SetGOActive(bar->object, chat->byChatMode == Large && whispers == (bar == &m_whisperBar));
    }
}

void CUI_NewChatMsgForm::onPopupListChange(Ref<PopupList> list) {
    if (list->Chosen() < 0) return;
    const auto tab = static_cast<E_ChatTab>(list->Chosen() + 1);
    const bool byPlayer = tab != SelectedTab;
    ChooseTab(tab);
    if (byPlayer) FocusWords();
}

// --- Writing

void CUI_NewChatMsgForm::OnAddPrivateName(const std::string& strText, int id) {
    SwitchChatMode(Large);
    m_name = strText;
    if (uiNameInput) {
        uiNameInput->SetValue("");  // so that the same name counts as a new one
        uiNameInput->SetValue(strText);
    }
    // Comes last, since OnAddPrivate sets the reader to 0 whenever the name input changes.
    m_reader = id;
}

int CUI_NewChatMsgForm::ChatID() {
    // A reader once found stays until the name changes. A result of 0 isn't kept in this sense:
    // the name is looked up again for the next line, when its owner may have come into sight.
    if (m_reader) return m_reader;
    const std::string name = uiNameInput ? uiNameInput->Value() : "";
    const bool isForAll = name == gString::STR(kAllFriendsName);
    return m_reader = isForAll ? kAllFriends : CUI_ChatMsgForm::GetPrivateChatID(name);
}

void CUI_NewChatMsgForm::OnAddPrivate() {
    const std::string& name = uiNameInput->Value();
    m_reader = 0;
    // Also ends the call for the empty value that OnAddPrivateName sets first.
    if (name.empty()) return;
    // Five Chinese characters make ten bytes in Big5 and pass; eleven Latin letters don't. The
    // reader is already 0 by then.
    if (GTransWordsFunc::GetLength(name) > kLongestName) return Tell(Texts::kNameIsTooLong);
    ChooseTab(E_ChatTab::Private);
    const auto words = m_whisperBar.input;
    if (words && words->Active() && !uiNameInput->HasFocus()) words->Focus();  // the name came by a tap
}

void CUI_NewChatMsgForm::OnSubmit(Ref<TextInput> input) {
    // The window folds whether or not the line goes out; a refused one stays in the input.
    SwitchChatMode(Small);
    if (Manager<CUI_ChatMsgForm>()->Send(input->Value())) input->SetValue("");
}

// The cursor alone says nothing, since it is there from the start.
bool CUI_NewChatMsgForm::IsTyping() const {
    const auto types = [](Ref<TextInput> input) {
        return input && input->HasFocus() && !input->Value().empty();
    };
    // Stands in for the inputs while the window is out of sight, with what OnShowStateChange
    // saved.
    const auto isHalfWritten = [](const InputBar& bar) { return bar.isTyping && !bar.draft.empty(); };
    return types(uiNameInput) || types(m_bar.input) || types(m_whisperBar.input) || isHalfWritten(m_bar) ||
           isHalfWritten(m_whisperBar);
}

// --- Reading

void CUI_NewChatMsgForm::OnFrame() {
    const bool fights = QZ::FightShows(), changes = std::exchange(m_inFight, fights) != fights;
    // Marks where the chat stood when the fight began or ended; the area over the field shows
    // nothing older.
    if (changes) m_fightsFirst = Manager<ChatBuffer>()->Added();
    int& mode = Manager<CUI_ChatMsgForm>()->byChatMode;
    if (changes && fights && mode == Large && !IsTyping()) mode = Small;  // it covers half of the enemies
    // Comes after the lines above, so that a fight that starts while the window is hidden still
    // sets the mark and the mode.
    if (!m_shownList || !Visible()) return;
    if (changes) OnAppearDo();
    UpdateChatListBuff();
}

void CUI_NewChatMsgForm::UpdateChatListBuff() {
    const auto buffer = Manager<ChatBuffer>();
    if (!m_shownList || !buffer) return;
    // After the buffer has been cleared, the old line numbers no longer hold and the list starts
    // over.
    if (std::exchange(m_clearings, buffer->Clearings()) != buffer->Clearings()) BuffListCount = 0;
    if (BuffListCount == 0 && m_shownList->Count() > 0) m_shownList->Clear();

    const auto links = m_shownList->Get<GetURLOnClick>();  // elsewhere a name must not look like one
    const auto& lines = buffer->ChatListBuff();
    const int64_t oldest = buffer->Added() - std::ssize(lines);
    // Skips lines that the buffer has dropped; without this the index below would be negative.
    BuffListCount = std::max(BuffListCount, oldest);
    if (LiesOverField()) BuffListCount = std::max(BuffListCount, m_fightsFirst);
    if (LiesOverField() && BuffListCount < buffer->Added()) {
        // Each new line starts the ten seconds afresh for everything shown, so the area empties
        // only after a pause in the talk.
        CancelDelayed(&CUI_NewChatMsgForm::ClearField);
        Delay(kShowsInFight, &CUI_NewChatMsgForm::ClearField);
    }
    while (BuffListCount < buffer->Added()) {
        const int64_t number = BuffListCount++;
        const ChatLine& line = lines[static_cast<size_t>(number - oldest)];
        // Remembered by number, so that a refilled list gives the same line the same form.
        if (line.channel == E_ChatChannel::Notice && m_firstNotice < 0) m_firstNotice = number;
        std::string text = FormatChatLine(line, number == m_firstNotice);
        if (!links) text = ReplaceAll(ReplaceAll(text, "[u]", ""), "[/u]", "");
        if (!text.empty()) m_shownList->Add(std::move(text));
    }
    const bool isEmpty = m_shownList->Count() == 0;
    SetGOActive(m_shownList->Object().Parent()->Child("Background"), !isEmpty);
    if (const auto taps = m_shownList->Get<Collider>()) taps->SetEnabled(!isEmpty);  // the ground gets them
}

bool CUI_NewChatMsgForm::LiesOverField() const {
    return m_inFight && Manager<CUI_ChatMsgForm>()->byChatMode == Small;
}

// What was said has been read; the large window still has it.
void CUI_NewChatMsgForm::ClearField() {
    // With 250 lines added the mark becomes 250. Setting BuffListCount to 0 then empties the list
    // at the next update, and the mark keeps the old lines from coming back.
    m_fightsFirst = Manager<ChatBuffer>()->Added();
    if (LiesOverField()) BuffListCount = 0;
}
