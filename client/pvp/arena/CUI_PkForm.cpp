/*
 * Wires the arena window's buttons once for each copy of the template, then redraws by polling.
 * While the window is open, every late frame compares the manager's counters and records with the
 * values last seen in m_view, and refills texts, chests and lists only where they differ; which
 * parts are visible is worked out anew each time. Most clicks therefore just send a request or set
 * the manager's dialog, and a later frame shows the result. OnCreateDo has to come first, since it
 * empties m_view and finds the window that the frame handler tests for.
 */
#include "client/pvp/arena/CUI_PkForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/common/RewardChest.h"
#include "client/social/PlayerRow.h"
#include "engine/input/EventTrigger.h"
#include "engine/widgets/Toggle.h"

using g_Func::SetGOActive;
using gString::STR;
using enum ArenaDialog;

namespace {

const MainButton<CUI_PkForm> kButton("Btn_BackGround_1/Btn_1");

constexpr int kNoDrink = 1900026, kEnergyComesIn = 1950011, kNotRanked = 1950012;
constexpr int Item_EnergyDrinks = 34456, kMostEnergy = 10;

// In the order of Page.
constexpr const char* kTabs[] = {"Btn_PlayerState", "Btn_Rule", "Btn_ranking", "Btn_Review"};
constexpr const char* kPages[] = {"Reward", "Rule", "Ranking", "Review"};

// ShowParts shows the entry that equals the manager's dialog, so one at most is up. None isn't
// listed, which is how it hides them all.
constexpr std::pair<ArenaDialog, const char*> kDialogs[] = {{SpaceFullBefore, "Form_SpaceFull_Before"},
                                                            {SpaceFullAfter, "Form_SpaceFull_After"},
                                                            {EnergyShortage, "Form_EnergyShortage"},
                                                            {AddEnergy, "Ask_AddEnergy"},
                                                            {ClearChest, "Ask_ClearChest"},
                                                            {LostLink, "Info_LostLink"}};
// NotChosen has no toggle: until the player has answered, neither of the two is on.
constexpr std::pair<OfflineFights, const char*> kOfflineToggles[] = {{OfflineFights::On, "ICON_YES"},
                                                                     {OfflineFights::Off, "ICON_NO"}};

CPkManager& Arena() { return *Manager<CPkManager>(); }

// The first slot from 1 to 50 that holds the drink. 0 stands for "none", so callers can use the
// result as a condition.
int SlotOfDrink() {
    for (int slot = 1; slot <= 50; ++slot)
        if (CThingManage::IdAt(slot) == Item_EnergyDrinks) return slot;
    return 0;
}

}  // namespace

// Begins with an empty m_view, so that no reference to a widget of an earlier copy, and no value
// remembered for it, is carried over.
void CUI_PkForm::OnCreateDo() {
    m_view = {};
    const auto window = m_view.window = Child("Window");
    const auto arena = Manager<CPkManager>();
    OnClick("Window/Btn_Close", &CUI_PkForm::Disappear);
    // The tab's position becomes its Page: "Btn_ranking" is number 2, which is Page::Ranking. A
    // tab that moves in kTabs has to move in the enum and in kPages too.
    for (int page = 0; const char* tab : kTabs)
        OnClick(tab, &CUI_PkForm::ChoosePage, static_cast<Page>(page++));
    OnRowClick(window, "Btn_Join", Callback::To(arena, &CPkManager::JoinPkSequence));
    OnRowClick(window, "Btn_Cancel", Callback::To(arena, &CPkManager::QuitPkSequence));

    for (int slot = 1; slot <= ArenaStanding::kSlots; ++slot)
        OnRowClick(Child(Format("RewardBox_{0}", slot)), "Btn_GetTreasure",
                   Callback::To(arena, &CPkManager::SendGetDailyRewardOrResetTreasure, slot));
    // The handler is assigned, so that of a new copy takes the place of the old one.
    arena->onChestOpened = decltype(arena->onChestOpened)::To(this, &CUI_PkForm::PopChest);

    OnSpend("Btn_Energy_BG", &CUI_PkForm::UseEnergyItem);
    // Pressing only sets a flag. ShowParts then puts "CheckEnergy" where "Time" was, and Disappear
    // clears the flag in case the release never comes.
    if (const auto bar = Child<EventTrigger>("energybar_BG")) {
        bar->onPress.Set(Callback::Do(this, [this] { m_view.checksEnergy = true; }));
        bar->onRelease.Set(Callback::Do(this, [this] { m_view.checksEnergy = false; }));
    }
    // Only a toggle that goes on sends its choice; one that goes off says nothing. The choice is
    // copied into the handler, which runs long after this loop.
    for (const auto& [choice, name] : kOfflineToggles)
        if (const auto toggle = Child<Toggle>(name))
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, [choice = choice](Ref<Toggle> changed) {
                if (changed->Value()) CPkManager::SendOffLineFight(choice);
            }));
    LinkDialogs();
    LinkLists();
}

void CUI_PkForm::LinkDialogs() {
    const auto arena = Manager<CPkManager>();
    const auto show = [&](ArenaDialog dialog) {
        return Callback::To(arena, &CPkManager::ShowDialog, dialog);
    };
    for (const auto& [dialog, name] : kDialogs) OnRowClick(Child(name), "Btn_Dismiss", show(None));
    const auto confirm = [&](const char* dialog, Callback yes) {
        OnRowClick(Child(dialog), "Btn_confirm", yes);
    };
    // A confirmation doesn't hide its dialog here. The dialog stays until the manager's value
    // changes, as ClickSpaceFullOk does when it moves on to EnergyShortage. SpaceFullAfter and
    // LostLink have no entry, as they can only be dismissed.
    confirm("Form_SpaceFull_Before", Callback::To(this, &CUI_PkForm::ClickSpaceFullOk));
    confirm("Form_EnergyShortage", Callback::To(arena, &CPkManager::SendJoinPkSequence));
    confirm("Ask_AddEnergy", Callback::To(arena, &CPkManager::SendGreenDimondRegainEnergy));
    confirm("Ask_ClearChest", Callback::To(arena, &CPkManager::ClearAskedTreasure));
    OnRowClick(FShowObj(), "Btn_recover", show(AddEnergy));

    OnClick("Btn_agree", &CUI_PkForm::AnswerOfflineQuestion, OfflineFights::On);
    OnClick("Btn_refuse", &CUI_PkForm::AnswerOfflineQuestion, OfflineFights::Off);
    // Decided once for each copy and not in ShowParts. AnswerOfflineQuestion hides the question at
    // once, without waiting for the standing to change.
    SetGOActive(Child("Ask_Form"), arena->Standing().offline == OfflineFights::NotChosen);
}

void CUI_PkForm::OnShowStateChange() {
    if (m_view.window && QZ::InGamePlayer()) CPkManager::RequireWinNum();
    CBaseForm::OnShowStateChange();
}

// Also runs on an open window, when OnLateFrame sees that Refreshes has gone up, so everything in
// it must bear repeating.
void CUI_PkForm::OnAppearDo() {
    if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseAtlasBeforeOpenForm(false);
    // Marks the present count as seen. Otherwise the next frame could take it for news and send
    // the player back to the first page.
    m_view.refreshes.Changed(Arena().Refreshes());
    ChoosePage(Page::PlayerState);
    // Looked up only here. If the last drink goes while the window is open, the button stays and
    // UseEnergyItem answers with kNoDrink.
    SetGOActive(Child("Btn_Energy_BG"), SlotOfDrink() != 0);
    CheckRewardGotten();
    if (Arena().Lists().top.rows.empty()) Arena().RequireTop10RankPlayersInfos();
}

// A dialog may come up in the manager while the window is closed, so a call on a hidden window
// must not wipe it. With closedToday back at 0, today's group can appear again at the next
// opening.
void CUI_PkForm::Disappear() {
    if (Visible()) Arena().ShowDialog(None);
    m_view.showsToday = m_view.checksEnergy = false;
    m_view.closedToday = 0;
    CBaseForm::Disappear();
}

// The place and the wins have a Watch of their own, because they stand in the player's record and
// not in the standing. FollowLists goes before ShowParts, so that its switch to the nearby places
// is visible in the same frame.
void CUI_PkForm::OnLateFrame() {
    const auto me = QZ::InGamePlayer();
    if (!Visible() || !m_view.window || !me) return;
    if (m_view.refreshes.Changed(Arena().Refreshes())) OnAppearDo();
    if (m_view.standing.Changed(Arena().Standing())) ShowStanding(Arena().Standing());
    if (m_view.place.Changed(me->m_iPkRankToday, me->m_uPKWinNum_Total)) ShowMyRank();
    FollowLists();
    ShowParts();
}

// Clears waitsForMyRank, so whoever wants to land on the own place must set it after this call.
void CUI_PkForm::ChoosePage(Page page) {
    m_view.page = page;
    m_view.waitsForMyRank = false;
    if (page == Page::Ranking) OpenRanking();
    if (page == Page::Review) ChooseReview(false);
}

void CUI_PkForm::ShowParts() {
    const auto show = [&](std::string_view part, bool shown) { SetGOActive(Child(part), shown); };
    const Page page = m_view.page;
    for (int each = 0; each < std::ssize(kPages); ++each) {
        const bool chosen = each == static_cast<int>(page);
        show(kPages[each], chosen);
        ShowRowPart(Child(kTabs[each]), "Mark", chosen);
    }
    const bool offersQueue = page == Page::PlayerState || page == Page::Rule;
    // A join that isn't answered yet counts as waiting. "Btn_Join" thus gives way to "Btn_Cancel"
    // from the request on and can't be pressed twice.
    const bool waits = Arena().IsInPkQueue() || Arena().IsJoining();
    show("Btn_Join", offersQueue && !waits);
    show("Btn_Cancel", offersQueue && waits);
    show("CheckEnergy", m_view.checksEnergy);
    show("Time", !m_view.checksEnergy && !Arena().Standing().resetTimeOnPage.empty());  // in the same place

    // AwaitsReview concerns the personal list alone, hence no loading sign while the guilds are
    // shown.
    show("NowLoading", page == Page::Ranking  ? Arena().AwaitsTop() || Arena().AwaitsNearby()
                       : page == Page::Review ? Arena().AwaitsReview() && !m_view.showsGuilds
                                              : false);
    for (const char* part : {"PKRanking", "Btn_MyNearbyRank"}) show(part, !m_view.showsNearby);
    for (const char* part : {"Nearby", "Btn_Top10"}) show(part, m_view.showsNearby);
    for (const char* part : {"personal_Ranking", "Btn_personal_select"}) show(part, !m_view.showsGuilds);
    for (const char* part : {"Guild_Ranking", "Btn_Guild_select"}) show(part, m_view.showsGuilds);
    // A reward that waits keeps the group up, whatever showsToday says.
    show("Form_10PlayerRank", m_view.showsToday || Arena().Standing().Pk_RewardRank_Today != 0);
    for (const auto& [dialog, name] : kDialogs) show(name, dialog == Arena().Dialog());
}

void CUI_PkForm::ShowStanding(const ArenaStanding& standing) {
    const auto form = FShowObj();
    // Slots count from 1, the treasures from 0: the first pair goes to "RewardBox_1". The cast
    // needs the states of the standing to be numbered like RewardChest::State.
    for (int slot = 1; const auto& [state, kind] : standing.treasures)
        if (const auto chest = Chest(slot++)) chest->Show(static_cast<RewardChest::State>(state), kind);
    SetRowText(form, "Label_Time", standing.resetTimeOnPage);
    for (const char* dialog : {"Form_SpaceFull_Before", "Ask_ClearChest"})
        SetRowText(Child(dialog), "Label_CountTime", standing.resetTime);

    SetRowText(form, "Label_energy_number", std::to_string(standing.Energy));
    // Energy above kMostEnergy gives just a full bar, while the label tells the real number.
    SetFill(Child<Sprite>("energybar"), Clamp01(FillOf(standing.Energy, kMostEnergy)));
    SetRowText(form, "Label_reciprocal", std::to_string(standing.MinutesTilEnergyRegain));
    SetRowText(form, "Label_energyTime", STR(kEnergyComesIn, standing.MinutesTilEnergyRegain));

    // Set silently, because a choice that came with the standing must not go out again through
    // onChange.
    for (const auto& [choice, name] : kOfflineToggles)
        if (const auto toggle = Child<Toggle>(name)) toggle->SetSilently(choice == standing.offline);

    const bool rewardWaits = standing.Pk_RewardRank_Today != 0;
    // Catches the moment when the reward is gone: 3 and then 0 closes the group, 0 and again 0
    // does nothing. The exchange stands first so that the new value is stored in either case. As
    // the standing is already at 0, CloseRank10UI hides the group without closing the window.
    if (std::exchange(m_view.rewardWaits, rewardWaits) && !rewardWaits) CloseRank10UI();
    ShowRowPart(form, "Btn_GetReward", rewardWaits);
    ShowRowPart(form, "BigConfirm", !rewardWaits);
}

void CUI_PkForm::ShowMyRank() {
    const auto me = QZ::InGamePlayer();
    const int place = me->m_iPkRankToday;
    for (const char* label : {"Label_MyRank", "Label_Rank"})
        SetRowText(FShowObj(), label, place ? std::to_string(place) : STR(kNotRanked));
    for (const char* goesThere : {"Btn_CheckRank", "Btn_MyRank"})
        if (const auto button = Child<Button>(goesThere)) button->SetUsable(place > 0);
    // Without a place, or with a negative count of wins, the label keeps its former text.
    if (place != 0 && me->m_uPKWinNum_Total >= 0)
        SetRowText(FShowObj(), "Label_result", std::to_string(me->m_uPKWinNum_Total));
}

void CUI_PkForm::UseEnergyItem() {
    if (const int slot = SlotOfDrink())
        Form<CUI_ItemForm>()->UseItem(slot);
    else
        Tell(kNoDrink);
}

void CUI_PkForm::AnswerOfflineQuestion(OfflineFights choice) {
    SetGOActive(Child("Ask_Form"), false);
    CPkManager::SendOffLineFight(choice);
}

// The second of two warnings may follow the first: whoever accepts the lack of space but has no
// energy is asked about that next. Otherwise the request goes out directly, since JoinPkSequence
// would ask about the space again.
void CUI_PkForm::ClickSpaceFullOk() {
    if (Arena().Standing().Energy == 0)
        Arena().ShowDialog(EnergyShortage);
    else
        Arena().SendJoinPkSequence();
}

Ref<RewardChest> CUI_PkForm::Chest(int slot) { return Child<RewardChest>(Format("RewardBox_{0}", slot)); }

void CUI_PkForm::PopChest(int slot, const std::vector<ArenaReward>& rewards) {
    const auto chest = Chest(slot);
    // The manager may report a chest while the window is closed or its box is hidden. Then nothing
    // pops up.
    if (!chest || !chest->Active()) return;
    for (const auto& [item, count] : rewards) chest->PopItem(item, count);
    chest->PopOpen();
}
