/*
 * Poses questions in the one warning box and ties each to conditions that must go on holding. Ask
 * adds that the asking form stays open and that fighting neither begins nor ends, then hands over
 * to AskToSave, which adds the session. The Question returned carries the number by which the box
 * knows it.
 */
#include "client/base/ui/Question.h"

#include "client/base/app/QZ.h"
#include "client/base/net/Session.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"

namespace {

// What an open form asks goes with it, as on the way to another map.
Subject WhileOpen(Ref<Tracked> asker) {
    const Ref<CBaseForm> form = dynamic_cast<CBaseForm*>(asker.Get());
    // An asker that is no form, or isn't showing, sets no condition; otherwise its question would
    // be withdrawn at once.
    if (!form || !form->Visible()) return {};
    return [form] { return form && form->Visible(); };
}

}  // namespace

Subject SameObject(Ref<Tracked> object) {
    return [object] { return static_cast<bool>(object); };
}

Subject Both(Subject first, Subject second) {
    return [first, second] { return (!first || first()) && (!second || second()); };
}

Subject InThisSession(Subject subject) {
    return Both([session = Session::Number()] { return session == Session::Number(); }, std::move(subject));
}

bool Question::Open() const {
    const auto box = Form<CUI_WarningMsgForm>();
    return box && box->Asks(m_id);
}

void Question::Withdraw() const {
    // Another question may have taken over the box by now, and that one must stay.
    if (Open()) Form<CUI_WarningMsgForm>()->Disappear();
}

Question AskToSave(std::string text, Subject about, Callback yes, Callback no) {
    const auto box = Form<CUI_WarningMsgForm>();
    if (!box) return Question();
    // A logout changes the subject too, and the no must not act in the next session.
    const Callback cancel = Callback::Do(box.Get(), [no, sameSession = InThisSession({})] {
        if (sameSession()) no();
    });
    return Question(box->Pose(std::move(yes), cancel, std::move(text), InThisSession(std::move(about))));
}

Question Ask(std::string text, Subject about, Callback yes, Callback no) {
    // What may be done on the map is another matter in a fight, and the other way round.
    const Subject situation = [fights = QZ::IsFighting()] { return fights == QZ::IsFighting(); };
    const Subject asked = Both(WhileOpen(yes.Target()), std::move(about));
    return AskToSave(std::move(text), Both(situation, asked), std::move(yes), std::move(no));
}
