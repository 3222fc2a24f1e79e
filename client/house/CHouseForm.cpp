/*
 * Runs the controls over a house. OnFrame derives the buttons, the panel for posts and the time
 * bar afresh from the player and the managers, while the other panels are opened by calls. Appear,
 * OpenOwnFur and OpenComputerForm go through ClosePanels first, which also tells the listeners and
 * raises the counter behind PanelsClosed. The panel for posts follows the work mode of
 * CPillarManage instead, so it is opened and closed by setting that mode.
 */
#include "client/house/CHouseForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/house/CComputerForm.h"
#include "client/house/CFurnitureForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CUtensilManage.h"
#include "client/house/HouseMusic.h"
#include "client/house/MakeList.h"
#include "client/house/TGdUtensil.h"
#include "engine/resource/Settings.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"

static const TypeName<CHouseForm> kName;

using g_Func::SetGOActive;

namespace {

constexpr int kGetUpFirst = 1400655;
// Used twice: OnCreate gives each button its mode, and OnFrame marks the button whose mode is the
// current one.
constexpr std::pair<const char*, E_PillarWorkMode> kPillarButtons[] = {
    {"Form_Pillar/Btn_increase", E_PillarWorkMode::Add},
    {"Form_Pillar/Btn_delete", E_PillarWorkMode::Del},
    {"Form_Pillar/Btn_move", E_PillarWorkMode::Move}};

// Under it the chosen tune is stored.
std::string MusicKey() { return std::to_string(QZ::InGamePlayer()->ID()) + "-Music"; }

// A missing panel counts as hidden.
bool IsShown(Ref<SceneObject> panel) { return panel && panel->IsSelfActive(); }

}  // namespace

// The list is created on the first call, so others can add to it before any house form exists.
CallbackList& CHouseForm::OnClosePanels() {
    static CallbackList list;
    return list;
}

void CHouseForm::OnCreate() {
    CSingleView::OnCreate();
    Form_OwnFur = Child("Form_OwnFur");
    Form_MusicCenter = Child("Form_MusicCenter");
    Form_Pillar = Child("Form_Pillar");
    m_menu = Child("Form_Furniture");
    BtnOwnFur = Child("Btn_OwnFur");
    BtnCompleteMake = Child("Buttons/Btn_CompleteMake");
    BtnOpenComputerForm = Child("Btn_OpenComputerForm");
    TimeBar = Child("TimeBar");
    OnClick("Btn_OwnFur", &CHouseForm::OpenOwnFur);
    OnClick("Buttons/Btn_CompleteMake", &CHouseForm::CompleteMake);
    OnClick("Btn_OpenComputerForm", &CHouseForm::OpenComputerForm);
    OnClick("Form_Pillar/Btn_close", &CHouseForm::DoAskSavePillar);
    OnClick("Form_MusicCenter/Btn_X", &CHouseForm::ClosePanels);
    for (const auto& [name, mode] : kPillarButtons)
        if (const auto button = Child<Button>(name))
            button->onClick.Set(Callback::To(Manager<CPillarManage>(), &CPillarManage::SetMode, mode));
    m_tracks = Rows(Child("Form_MusicCenter/Scroll View/Grid/BGM0011"));
}

void CHouseForm::OnFrame() {
    const auto model = Manager<CUtensilManage>();
    const auto player = QZ::InGamePlayer();
    const auto house = CHouseManager::Instance();
    if (!player || !house) return;
    const bool isHere = !QZ::FightShows();
    // Changed has to stand first, so that it also notes the end of a fight. Asked only during
    // fights, it would see the same value at the next one and the panels would stay open.
    if (m_fights.Changed(!isHere) && !isHere) {  // one may be challenged at any time
        ClosePanels();
        TGdUtensil::CancelDrag();
    }
    SetGOActive(BtnOwnFur, isHere && model->isOwner());
    SetGOActive(BtnOpenComputerForm, isHere && !player->MakingIdxList.empty());
    SetGOActive(BtnCompleteMake, isHere && player->MakingThingIdx);
    // Without a selected piece the menu would have nothing to act on.
    if (!house->SelectFurniture) SetGOActive(m_menu, false);

    const E_PillarWorkMode editing = Manager<CPillarManage>()->mEWorkMode();
    // A fight hides this panel but leaves the mode as it is here, so the panel returns afterwards
    // if the mode still stands.
    SetGOActive(Form_Pillar, isHere && editing != E_PillarWorkMode::None);
    for (const auto& [name, mode] : kPillarButtons)
        if (const auto button = IsShown(Form_Pillar) ? Child(name) : nullptr)
            SetGOActive(button->Child("Mark"), mode == editing);
    // Puts the pet that is making something back into its seat whenever it has taken another pose.
    // The test of the pose avoids setting it anew in each frame.
    if (MakeNpc && player->MakingThingIdx && MakeNpc->ID == player->MarkHumanID &&
        MakeNpc->CurrentShowObj() && MakeNpc->CurrentShowObj()->CurrPose() != E_Pose::Sit)
        MakeNpc->SetPose_Kind(E_Pose::Sit);
    ShowTimeBar();
}

void CHouseForm::ShowTimeBar() {
    const auto player = QZ::InGamePlayer();
    Ref<Component> maker;
    // The bar follows the pet in MakeNpc, or else the player as long as MarkHuman is not set. In
    // the remaining case maker stays null and the bar is hidden.
    if (MakeNpc)
        maker = MakeNpc->CurrentShowObj();
    else if (!player->MarkHuman)
        maker = player->Role();
    const bool isHere = maker && maker->Object().IsActive();  // and not on the other storey
    SetGOActive(TimeBar, isHere && player->MakingThingIdx && !QZ::FightShows());
    // The bar was made active only with a maker present, so past this line maker can be used
    // without a test.
    if (!IsShown(TimeBar)) return;
    TimeBar->SetWorldPosition(PlaceOnScreen(maker->Object()));
    if (const auto bar = TimeBar->GetBelow<ProgressBar>())
        bar->SetValue(Manager<CUtensilManage>()->Progress(player->MakingThingIdx));
}

// --- One panel at a time

void CHouseForm::MakeFormDisAppear() {
    if (const auto list = MakeList::Instance()) list->Close();
}

void CHouseForm::ClosePanels() {
    MakeFormDisAppear();
    // Form_Pillar is left out, since OnFrame would show it again while a work mode is set.
    for (const auto& panel : {m_menu, Form_OwnFur, Form_MusicCenter}) SetGOActive(panel, false);
    if (const auto queue = CComputerForm::Instance()) queue->FormDisAppear();
    // Counts each call, even if no panel was open. It is raised before the listeners run, so they
    // already read the new number.
    ++s_closed;
    OnClosePanels()();
}

void CHouseForm::Appear() {
    ClosePanels();
    if (const auto menu = CFurnitureForm::Instance()) menu->Appear();
}

void CHouseForm::OpenOwnFur() {
    if (QZ::FightShows()) return;  // the bag is open there, too
    // Has to come before the next line, because ClosePanels hides Form_OwnFur as well.
    ClosePanels();
    SetGOActive(Form_OwnFur, true);
}

void CHouseForm::OpenComputerForm() {
    ClosePanels();
    if (const auto queue = CComputerForm::Instance()) queue->FormAppear();
}

void CHouseForm::CompleteMake() {
    ClosePanels();
    Manager<CUtensilManage>()->CompleteMake();
}

void CHouseForm::OpenPillarForm() {
    const auto player = QZ::InGamePlayer();
    // Setting the mode is enough, as OnFrame then shows the panel. A player who sits or bathes is
    // refused and the mode stays.
    if (!Refuse({{player->mSitHomeIdx || player->isBathFuridx, kGetUpFirst}}))
        Manager<CPillarManage>()->SetMode(E_PillarWorkMode::Add);
}

// Hides nothing itself; the panel goes when OnFrame finds the mode at None.
void CHouseForm::DoAskSavePillar() { Manager<CPillarManage>()->SetMode(E_PillarWorkMode::None); }

void CHouseForm::OpenMusicCenter() {
    SetGOActive(Form_MusicCenter, true);
    const std::vector<int> tracks = HouseMusic::Tracks();
    // The key holds the player's ID, as in "123-Music" for ID 123, so each character keeps a
    // choice of its own.
    const std::string chosen = Settings::GetString(MusicKey());
    m_tracks.Fill(static_cast<int>(tracks.size()), [&](Ref<SceneObject> row, int index) {
        const std::string name = HouseMusic::NameOf(tracks[index]);
        row->SetName(name);
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(row, "Lable"), name);
        SetGOActive(row->Child("Mark"), name == chosen);
        // The callback carries the track itself and not the row. Rows are filled again after each
        // choice, so the button is reused if it is there.
        row->GetOrAdd<Button>()->onClick.Set(Callback::To(this, &CHouseForm::SelectBGMFunc, tracks[index]));
    });
}

void CHouseForm::SelectBGMFunc(int track) {
    const std::string name = HouseMusic::NameOf(track);
    Manager<CConnect>()->SedMessage(62, 61,
                                    PacketWriter().Write<int32_t>(track).WriteBytes(PacketText{name}));
    // Must be stored before OpenMusicCenter, which reads the name back to place the mark. The mark
    // moves without waiting for an answer from the server.
    Settings::Set(MusicKey(), name);
    Settings::Save();
    OpenMusicCenter();
}
