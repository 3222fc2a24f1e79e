/*
 * Looks up the marks below the main screen's buttons once, at creation, and hides them; afterwards
 * OnFrame copies onto them what HintMarks holds. The scene is touched only when the whole set of
 * states differs from the copy kept in m_states. The lottery button has a second path: its text,
 * picture and number of animation runs come in through the public setters, and OnFrame uses up the
 * runs one after another.
 */
#include "client/hud/MarkedButtons.h"

#include "client/base/app/Managers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_Form_Announcement.h"
#include "engine/text/Label.h"
#include "engine/widgets/SpriteAnimation.h"

static const TypeName<MarkedButtons> kName;

namespace {

constexpr const char* kLottery = "Btn_BackGround_1/Btn_11";

// Where each stands: on a button, or the button itself.
constexpr struct {
    HintMarks::Mark mark;
    const char* button;
    // Left empty where the button as a whole is the mark; such a place gets no label for a count.
    const char* part = "";
} kPlaces[] = {
    {HintMarks::Social, "Btn_BackGround_1/Btn_5", "redhint"},
    {HintMarks::Guild, "Btn_19", "redhint"},
    {HintMarks::GuildChest, "Btn_19", "Greenhint"},
    {HintMarks::Checkin, "Btn_22", "redhint"},
    {HintMarks::Lottery, kLottery, "redhint"},
    {HintMarks::Announcement, "Btn_Announcement", "redhint"},
    {HintMarks::SiegeReward, "Btn_SiegeWar", "redhint"},
    {HintMarks::Shop, "Btn_BackGround_1/Btn_9", "redhint"},
    {HintMarks::Dungeon, "Btn_BackGround_1/Btn_7", "Dupredhint"},
    {HintMarks::LevelUp, "Btn_BackGround_2/Btn_1", "redhint"},
    {HintMarks::SearchingPK, "Btn_BackGround_1/Btn_1", "Lable_PKwait"},
    {HintMarks::InvitePK, "Btn_BackGround_1/Btn_1", "Lable_PKinvite"},
    {HintMarks::CooperatePK, "Btn_BackGround_1/Btn_7", "Lable_CooperatePKinvite"},
    {HintMarks::ActivityLoading, "Form_ActivityLoading"},
    {HintMarks::CheckinBtn, "Btn_22"},
    {HintMarks::LotteryBtn, kLottery},
    {HintMarks::SiegeBtn, "Btn_SiegeWar"},
};

}  // namespace

void MarkedButtons::OnCreate() {
    CSingleView::OnCreate();
    for (const auto& [mark, button, part] : kPlaces) {
        auto object = Child(button);
        if (object && *part) object = object->Find(part);
        g_Func::SetGOActive(object, false);
        // The mark itself is the index, so the order of kPlaces is free, but OnFrame relies on the
        // marks being numbered below kMarks.
        m_marks[mark] = {object, *part ? g_Func::GetChildComponent<Label>(object, "Label_hint") : nullptr};
    }
    m_LotteryBtnAnim = Child<SpriteAnimation>(std::string(kLottery) + "/Background");
    // Stands still until SetLotteryBtnAnimPlayTimes grants it runs.
    if (m_LotteryBtnAnim) m_LotteryBtnAnim->Pause();
    SetLotteryRemainInfo("");
    const auto marks = Manager<HintMarks>();
    if (!marks) return;
    const bool hasNews = Form<CUI_Form_Announcement>()->NeedShowRedHint();
    marks->SetRedHint(HintMarks::Announcement, hasNews, hasNews);
}

void MarkedButtons::OnFrame() {
    // Compares all states at once, so one changed mark refreshes every object and count.
    if (const auto marks = Manager<HintMarks>(); marks->All() != m_states) {
        m_states = marks->All();
        for (int i = 0; i < HintMarks::kMarks; ++i) {
            g_Func::SetGOActive(m_marks[i].mark, m_states[i].active);
            g_Func::SetLabelShow(m_marks[i].count, std::to_string(m_states[i].count));
        }
    }
    // A run is taken only after the former one has ended: with 3 set, the animation restarts three
    // times in a row and then rests at 0.
    if (m_byLotteryBtnAnimPlayTimes == 0 || !m_LotteryBtnAnim || m_LotteryBtnAnim->IsPlaying()) return;
    --m_byLotteryBtnAnimPlayTimes;
    m_LotteryBtnAnim->Restart();
}

void MarkedButtons::SetLotteryRemainInfo(const std::string& text) {
    g_Func::SetLabelShow(Child<Label>(std::string(kLottery) + "/Label_timing"), text);
}

void MarkedButtons::SetLotteryBtnPic(bool light) {
    if (m_LotteryBtnAnim) m_LotteryBtnAnim->Get<Sprite>()->SetPicture(light ? "Btn_Gift_04" : "Btn_Gift_00");
}
