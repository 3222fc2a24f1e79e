/*
 * Shows the notes of a house's blackboard and lets the player write, change or delete them. Info
 * holds what the server sent last, and ShowInfos draws all notes from it, apart from the text of
 * the one being written. m_iEditing is the number of that note, counted from 1, with 0 for none;
 * SelectingOne sets it and OnCancelDo ends it, also after a confirm. Writing only sends a request,
 * and the board changes when it is sent again, while a deletion shows at once.
 */
#include "client/household/CUI_BlackBoard.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/household/ShortText.h"
#include "client/household/ThisHouse.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using namespace g_Func;

namespace {

constexpr int kNothingWritten = 90389, kWritten = 90390, kNotYours = 90391, kFinishFirst = 90392,
              kReallyDelete = 1709672;
constexpr int kLongestName = 14, C_MaxWordsChsr = 20;  // Big5 bytes
// The bound is exclusive: as an OLE date 2958465 is the last day of 9999, so any hour of that day
// still passes.
constexpr double kLastDay = 2958466;                   // of the year 9999

// One that is too long is passed over; a length that the message can't keep ends it.
std::string ReadWords(PacketReader& in, int most) {
    const uint32_t length = in.Read<uint32_t>();
    const PacketText words = in.ReadBytes(length);
    // The bytes are taken from the message before their number is judged, so after a text that is
    // too long the next field is still read from its right place.
    return words.bytes.size() == length && std::cmp_less_equal(length, most)
               ? GTransWordsFunc::GetString(words, true)
               : "";
}

void Send(uint8_t kind, const PacketText& more = {}) {
    Manager<CConnect>()->SedMessage(72, kind,
                                    PacketWriter().Write<int32_t>(ThisHouse::OwnerId()).WriteBytes(more));
}

}  // namespace

void CUI_BlackBoard::Open() {
    // Ends any writing before the notes are emptied, so nothing typed for one house can be
    // confirmed in another.
    OnCancelDo();
    Info = {};  // they may be those of another house
    Appear();
    Send(1);
}

void CUI_BlackBoard::SetVisible(bool visible) {
    if (!visible) OnCancelDo();
    CBaseForm::SetVisible(visible);
}

void CUI_BlackBoard::OnCreateDo() {
    OnClick("Btn_Close", &CBaseForm::Disappear);
    OnClick("Btn_Cancel", &CUI_BlackBoard::OnCancelDo);
    OnClick("Btn_Confirm", &CUI_BlackBoard::OnComfirmDo);
    for (int note = 1; note <= kNotes; ++note) {
        const std::string path = Format("MessageContent/MessageLattice{0}", note);
        BoardObjs[note] = ShortText::On(Child(path), C_MaxWordsChsr);
        // A note without its text field is left out here, and ShowInfos passes over it for the
        // same reason.
        if (!BoardObjs[note]) continue;
        Child(path)->GetOrAdd<EventTrigger>()->onClick.Set(
            Callback::To(this, &CUI_BlackBoard::SelectingOne, note));
        OnClick(path + "/Btn_Delete", &CUI_BlackBoard::AskToDelete, note);
    }
}

void CUI_BlackBoard::RevMsgs(PacketReader& in) {
    if (in.Kind() == 1) ReadBoard(in);
    if (in.Kind() == 2 && in.Read<bool>()) Tell(kWritten);
    // Needed after a new board: if the note being written now bears another name, the writing is
    // dropped. One that is still empty or the player's own goes on.
    if (m_iEditing && !MayWrite(m_iEditing)) OnCancelDo();  // somebody else was quicker
    ShowInfos();
}

void CUI_BlackBoard::ReadBoard(PacketReader& in) {
    Info = {};
    while (!in.AtEnd()) {
        const int note = in.Read<uint8_t>();
        // A 0 stands alone, with no name, time or words after it.
        if (!note) continue;
        // The braces fix the order of the reads: name, time, words. The entry is read whole even
        // if its number is out of range, or the next one would start in the wrong place.
        rSaveBlackBoard told{GivenName(ReadWords(in, kLongestName)), in.Read<double>(),
                             ReadWords(in, C_MaxWordsChsr)};
        // A name over 14 bytes comes back empty from ReadWords, and then the whole note is left
        // out, as an empty name means an unwritten note.
        if (note <= kNotes && !told.SaveName.empty()) Info[note] = std::move(told);
    }
}

bool CUI_BlackBoard::MayWrite(int note) const {
    return Info[note].SaveName.empty() || Info[note].SaveName == QZ::PlayerName();
}

// The note that is being written keeps what was typed, under the player's name and a running clock.
void CUI_BlackBoard::ShowInfos() {
    if (!Visible()) return;
    for (const char* button : {"Btn_Cancel", "Btn_Confirm"}) SetGOActive(Child(button), m_iEditing != 0);
    for (int note = 1; note <= kNotes; ++note) {
        if (!BoardObjs[note]) continue;
        const Ref<SceneObject> paper = &BoardObjs[note]->Object();
        const bool editing = note == m_iEditing, written = !Info[note].SaveName.empty();
        const double time = editing ? OleDate::Now() : Info[note].SaveTime;
        // An empty note has time 0 and so shows neither date nor time.
        const bool dated = time > 0 && time < kLastDay;
        const auto write = [&](const char* label, const std::string& text) {
            SetLabelShow(GetChildComponent<Label>(paper, label), text);
        };
        write("Label_Date", dated ? OleDate::Text(time, "yyyy/MM/dd") : "");
        write("Label_Time", dated ? OleDate::Text(time, "HH : mm : ss") : "");
        write("Label_Name", (editing ? QZ::PlayerName().value_or(GivenName()) : Info[note].SaveName).Shown());
        SetGOActive(paper->Child("Messagewhitebackground"), editing);
        // The writer may delete his own note, and the owner of the house any that is written.
        SetGOActive(paper->Child("Btn_Delete"), written && (MayWrite(note) || ThisHouse::IsOwn()));
        // This runs again and again during writing, and would overwrite what the player has typed
        // so far.
        if (!editing) BoardObjs[note]->Show(Info[note].SaveWord);
    }
}

void CUI_BlackBoard::SelectingOne(int note) {
    if (note == m_iEditing) return;
    if (const int refusal = FirstReason({{m_iEditing != 0, kFinishFirst}, {!MayWrite(note), kNotYours}})) {
        // The tap may have put the cursor into the field, so a refused note has to give it up.
        BoardObjs[note]->Get<TextInput>()->Unfocus();
        return Tell(refusal);
    }
    m_iEditing = note;
    ShowInfos();
    // Keeps the clock on the note going until OnCancelDo stops it. A second tap on the same note
    // returns above and starts no second repetition.
    Repeat(0.5, 1, &CUI_BlackBoard::ShowInfos);
}

// The note itself changes when the server sends the board again.
void CUI_BlackBoard::OnComfirmDo() {
    if (!m_iEditing) return;
    // Nothing new was typed and the stored note has no words either.
    const bool isBlank = !BoardObjs[m_iEditing]->IsNew() && Info[m_iEditing].SaveWord.empty();
    // Three outcomes: no value sends nothing and gives no message here, an empty text counts as
    // nothing written, and any other is sent.
    const auto words = BoardObjs[m_iEditing]->CheckValid();
    if (isBlank || (words && words->empty()))
        Tell(kNothingWritten);
    else if (words)
        Send(2,
             PacketWriter().Write<uint8_t>(m_iEditing).WriteBytes(GTransWordsFunc::ToLocalStr(*words, true)));
    // In every case the writing ends, and the note shows its stored words until the server sends
    // the board.
    OnCancelDo();
}

void CUI_BlackBoard::OnCancelDo() {
    // The number is set to 0 before the field loses its focus, so whatever runs from then on sees
    // that no note is being written. Without one, this looks at place 0, which OnCreateDo never
    // fills.
    if (const auto typed = BoardObjs[std::exchange(m_iEditing, 0)]) typed->Get<TextInput>()->Unfocus();
    CancelDelayed(&CUI_BlackBoard::ShowInfos);
    ShowInfos();
}

// What a guest has written can't be brought back.
void CUI_BlackBoard::AskToDelete(int note) {
    if (m_iEditing) return Tell(kFinishFirst);
    // The player's own note goes without a question.
    if (MayWrite(note)) return DeleteOne(note);
    if (!ThisHouse::IsOwn()) return Tell(kNotYours);
    // The board may be sent again while the question is open. The time is copied now, so if note 3
    // has since been replaced by one with another time, this gives false.
    const Subject sameNote = [this, note, written = Info[note].SaveTime] {
        return Info[note].SaveTime == written;
    };
    Ask(gString::STR(kReallyDelete, Info[note].SaveName.Shown()), sameNote,
        Callback::To(this, &CUI_BlackBoard::DeleteOne, note));
}

void CUI_BlackBoard::DeleteOne(int note) {
    Send(3, PacketWriter().Write<uint8_t>(note));
    // Emptied without waiting for an answer; the next board from the server replaces all of Info
    // anyway.
    Info[note] = {};
    ShowInfos();
}
