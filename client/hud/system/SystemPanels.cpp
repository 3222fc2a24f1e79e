/*
 * Runs the small windows that the settings open. A window hides itself when it is created; Open
 * makes its object active and then calls OnOpen, where the server and title lists are filled
 * afresh. What the player picks leaves as a network message, a server change or a download.
 * Deleting the account takes two steps: the typed password waits in Darkword between them and is
 * wiped on closing and on destruction.
 */
#include "client/hud/system/SystemPanels.h"

#include <openssl/crypto.h>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CPlayerTitleData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/system/CUI_SystemForm.h"
#include "client/login/CChangeServerManager.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginRequests.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/TextInput.h"

using gString::STR;

namespace {

constexpr int kThisServer = 1500061, kOtherServer = 1500062, kNoCode = 1500082, kAskDownload = 1500095;
constexpr int kNoPassword = 20421, kPasswordTooLong = 20426, kPasswordsDiffer = 1500104;

// The player's database, from the list by whose places one changes the server.
const COneDBInfo* Database() {
    // The list holds pointers, and the one returned must point into CurrentDBInfoList, because
    // StartChangeGS turns it into a position by subtraction.
    const auto offered = Manager<CServerIPData>()->CanSelectDBs();
    const auto found = std::ranges::find(offered, Manager<ServerSettings>()->DatabaseID(), &COneDBInfo::DBNo);
    return found == offered.end() ? nullptr : *found;
}
// The last two digits of the id, counted from 0: 1203 gives 2. An id that ends in 00 gives -1,
// which matches no row.
int ServerIndex() { return Manager<ServerSettings>()->ServerID() % 100 - 1; }
std::string NameOf(const COneDBInfo& database, int server) {
    // at() throws outside the list, so callers check the index first or take it from the list's
    // size.
    return database.DBName + "-" + database.GSIpList.at(server).Name;
}

// A line of a list: a button with a text, and a mark while it is the chosen one.
Ref<Button> ShowRow(Ref<SceneObject> row, std::string text, bool chosen, Callback tap) {
    g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(row, "Lable_Server"), std::move(text));
    g_Func::SetGOActive(row->Child("Chosen"), chosen);
    const auto button = row->Get<Button>();
    // Set at each fill, because the row's index or title is bound into the callback.
    if (button) button->onClick.Set(std::move(tap));
    return button;
}

void Wipe(std::string& secret) {
    // Must come before clear(), which sets the size to 0 and would leave nothing to overwrite.
    // Unlike a plain memset, this call isn't optimised away.
    OPENSSL_cleanse(secret.data(), secret.size());
    secret.clear();
}

}  // namespace

void SystemPanel::OnCreate() {
    OnClick("Btn_X", &SystemPanel::Close);
    Object().SetActive(false);
}

void SystemPanel::Open() {
    Object().SetActive(true);
    OnOpen();
}

// --- Servers

std::string ServerPanel::CurrentName() {
    const COneDBInfo* database = Database();
    const int index = ServerIndex();
    return database && index >= 0 && index < std::ssize(database->GSIpList) ? NameOf(*database, index) : "";
}

void ServerPanel::OnCreate() {
    SystemPanel::OnCreate();
    m_rows = Rows(Child("Scroll View/Grid/0"));
    OnClick("Btn_OK", &ServerPanel::StartChangeGS);
}

// No row has the index -1, so the window opens without a mark and with "Btn_OK" unusable.
void ServerPanel::OnOpen() { SelectGSBtnFunc(-1); }

void ServerPanel::SelectGSBtnFunc(int index) {
    SelectGSidx = index;
    // All rows are drawn again, since the old mark has to go and "Btn_OK" depends on the choice.
    ShowRows();
}

void ServerPanel::ShowRows() {
    const COneDBInfo* database = Database();
    // Without a database the count is 0, so the lambda never runs and never follows the null
    // pointer.
    m_rows.Fill(database ? static_cast<int>(database->GSIpList.size()) : 0, [&](Ref<SceneObject> row, int i) {
        const bool current = i == ServerIndex();
        const auto button = ShowRow(row, STR(current ? kThisServer : kOtherServer) + NameOf(*database, i),
                                    i == SelectGSidx, Callback::To(this, &ServerPanel::SelectGSBtnFunc, i));
        if (button) button->SetUsable(!current);
    });
    if (const auto ok = Child<Button>("Btn_OK")) ok->SetUsable(SelectGSidx >= 0);
}

void ServerPanel::StartChangeGS() {
    const COneDBInfo* database = Database();
    // The database is looked up again, as it may have left the offered list since the rows were
    // drawn.
    if (SelectGSidx < 0 || !database) return;
    Manager<LoginRecords>()->ChangeGSDoSave();
    // The place in the whole list, not among those offered: if the places 1 and 3 are offered, the
    // second of them gives 3.
    const auto place = database - Manager<CServerIPData>()->CurrentDBInfoList().data();
    Manager<CChangeServerManager>()->ChangeGS(static_cast<int>(place), SelectGSidx);
}

// --- Titles

void TitlePanel::OnCreate() {
    SystemPanel::OnCreate();
    m_rows = Rows(Child("Scroll View/Grid/0"));
}

void TitlePanel::OnOpen() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    // Each byte is the number of a title. With 3 and 7 won, the rows are 0, 3 and 7; with none
    // won, the row for 0 remains.
    const std::string titles = '\0' + player->PlayerTitleData;  // the first choice is none
    m_rows.Fill(static_cast<int>(titles.size()), [&](Ref<SceneObject> row, int i) {
        // A plain char may be signed, and 200 would then be read as -56.
        const auto title = static_cast<uint8_t>(titles[i]);
        ShowRow(row, DataMgrs::PlayerTitleData->GetTitle(title, /*useColor=*/false),
                title == player->PlayerTitle, Callback::To(this, &TitlePanel::ChangeTitleFunc, title));
    });
}

void TitlePanel::ChangeTitleFunc(uint8_t title) {
    // PlayerTitle isn't set here, so the mark moves when the list is opened after that field has
    // changed.
    Manager<CConnect>()->SedMessage(10, 4, PacketWriter().Write<uint8_t>(title));
    Close();
    Form<CUI_SystemForm>()->Disappear();
}

// --- Gift codes

void GiftCodePanel::OnCreate() {
    SystemPanel::OnCreate();
    m_SerialInput = Child<TextInput>("Input");
    OnSpend("Btn_OK", &GiftCodePanel::StartSerialExchange);
}

// The player may type the next one by now.
void GiftCodePanel::Clear() {
    // A code that differs from the one sent stays: after sending "ABC", a field with "ABCD" is
    // left alone.
    if (m_SerialInput && m_SerialInput->Value() == m_sent) m_SerialInput->SetValue("");
}

void GiftCodePanel::StartSerialExchange() {
    if (!m_SerialInput || m_SerialInput->Value().empty()) return Tell(kNoCode);
    const auto code = GTransWordsFunc::ToPlainBytes(m_SerialInput->Value());
    // Text that can't be turned into plain bytes is answered like an empty field.
    if (!code) return Tell(kNoCode);
    // If Send returns false, m_sent keeps the code of the earlier request, and Clear goes on
    // comparing with that.
    if (m_request.Send(1, 4, *code)) m_sent = m_SerialInput->Value();
}

// --- Downloading everything

void DownloadPanel::OnCreate() {
    SystemPanel::OnCreate();
    m_DLSlider = Child<ProgressBar>("bg_form/Control - Colored Progress Bar");
    OnClick("bg_form/exit_form", &DownloadPanel::OpenDownload);
}

void DownloadPanel::Open() {
    if (Manager<CDownloadManager>()->DownloadAllFileCount() > 0) return SystemPanel::Open();
    // On agreement OpenDownload finds the window hidden, so it shows it and starts the download.
    Ask(STR(kAskDownload), SameObject(this), Callback::To(this, &DownloadPanel::OpenDownload));
}

// Opens the panel or closes it. Either way what is new on the server, or was lost on the way, is fetched.
void DownloadPanel::OpenDownload() {
    // The base class is named on purpose: the override of Open would ask again while the file
    // count is still 0.
    Object().IsSelfActive() ? Close() : SystemPanel::Open();
    Manager<CDownloadManager>()->DownloadAllFiles();
}

// Empty until the list has come.
void DownloadPanel::OnFrame() {
    const auto downloads = Manager<CDownloadManager>();
    const int all = downloads->DownloadAllFileCount();
    // With 200 files and 50 left, the bar gets 150 of 200, three quarters.
    if (m_DLSlider) m_DLSlider->SetValue(FillOf(all - downloads->DownloadAllFilesLeft(), all));
    const auto complete = Child("bg_form/exit_form/Complete");
    // Without a "Complete" mark the label stays, so that something is shown at the end too.
    g_Func::SetGOActive(Child("bg_form/exit_form/Label"), !complete || !downloads->HasAllFiles());
    g_Func::SetGOActive(complete, downloads->HasAllFiles());
}

// --- Deleting the account

void DeleteAccountPanel::OnCreate() {
    SystemPanel::OnCreate();
    m_Input_PassforDelete = Child<TextInput>("Password_Input1");
    m_Input_CheckPassforDelete = Child<TextInput>("Password_Input2");
    OnClick("Btn_Confirm", &DeleteAccountPanel::ConfirmPassForDelete);
    OnClick("Btn_Cancel", &DeleteAccountPanel::Close);

    // This window lies beside the object, not below it. Hiding the object doesn't hide it, and its
    // buttons are bound through its own object.
    m_Panel_CheckDeleteAccount = Object().Parent()->Child("Deleteaccount");
    g_Func::SetGOActive(m_Panel_CheckDeleteAccount, false);
    if (const auto button = g_Func::GetChildComponent<Button>(m_Panel_CheckDeleteAccount, "Btn_Confirm"))
        button->onClick.Set(Callback::To(this, &DeleteAccountPanel::ConfirmDeleteAccount));
    if (const auto button = g_Func::GetChildComponent<Button>(m_Panel_CheckDeleteAccount, "Btn_Cancel"))
        button->onClick.Set(Callback::To(this, &DeleteAccountPanel::Close));
}

// The form may end while the last question is still open, without a call of Close.
void DeleteAccountPanel::OnDestroy() { Wipe(Darkword); }

void DeleteAccountPanel::ClearInputs() {
    for (const auto& input : {m_Input_PassforDelete, m_Input_CheckPassforDelete})
        if (input) input->SetValue("");
}

// Close is virtual, so "Btn_X", which SystemPanel binds, arrives here as well, and so do both
// cancel buttons.
void DeleteAccountPanel::Close() {
    SystemPanel::Close();
    g_Func::SetGOActive(m_Panel_CheckDeleteAccount, false);
    ClearInputs();
    Wipe(Darkword);
}

void DeleteAccountPanel::ConfirmPassForDelete() {
    if (!m_Input_PassforDelete || !m_Input_CheckPassforDelete) return Close();
    const std::string& typed = m_Input_PassforDelete->Value();
    // The first reason that holds is told. Two empty fields are equal, so they get kNoPassword;
    // "abc" beside an empty field gets kPasswordsDiffer.
    const int refusal = FirstReason({{typed != m_Input_CheckPassforDelete->Value(), kPasswordsDiffer},
                                     {typed.empty(), kNoPassword},
                                     {Utf8::Count(typed) > gGameSysConst::C_MaxPasswdLen, kPasswordTooLong}});
    const bool good = !Refuse(refusal) && LoginRequests::CanBeSent(typed);
    // Copied before ClearInputs, because typed may refer to the text inside the field.
    if (good) Darkword = typed;
    ClearInputs();
    if (!good) return;
    // Hides the first window alone. The override of Close would wipe the password that the next
    // step sends.
    SystemPanel::Close();
    g_Func::SetGOActive(m_Panel_CheckDeleteAccount, true);
}

void DeleteAccountPanel::ConfirmDeleteAccount() {
    Manager<CConnect>()->SedMessage(
        35, 6, PacketWriter().WriteText(GTransWordsFunc::ToPlainBytes(Darkword).value()));
    Close();
}
