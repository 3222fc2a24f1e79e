/*
 * Keeps one question of another player open, shows it in the dialogue box and gives `send` the
 * answer, or NoAnswer when the time is up. Whether `send` is set tells if a question is open. Ask
 * replaces an open one without answering it, so IsBusy has to be asked first.
 */
#include "client/social/OpenQuestion.h"

#include <utility>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/Players.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "engine/core/World.h"

bool OpenQuestion::IsBusy() const {
    return m_open.send || QZ::IsFighting() || CMovieObjDataManager::IsMoviePlaying();
}

void OpenQuestion::Ask(Question question) {
    Withdraw();
    m_open = std::move(question);
    m_fWaitResponeTime = 0;
    if (!m_open.text.empty()) Show();
}

void OpenQuestion::Show() {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    box->SetTalkingHuman(FindPlayer(m_open.from), m_open.portrait);
    m_box = box->showMsg(Callback::To(this, &OpenQuestion::Reply, Yes),
                         Callback::To(this, &OpenQuestion::Reply, No), m_open.text, /*bNoRepeat=*/false);
}

void OpenQuestion::Reply(Answer answer) {
    if (!m_open.send) return;
    // A refused Yes keeps the question open and its clock running: refused after 4 seconds, it has
    // 6 left.
    if (answer == Yes && m_open.mayAccept && !m_open.mayAccept()) {
        // He has been told why, and may have the time to do something about it.
        if (FindPlayer(m_open.from)) Show();
        return;
    }
    // Emptied before the call, so that a new question asked from within `send` isn't wiped out.
    std::exchange(m_open, {}).send(answer);
}

void OpenQuestion::OnFrame() {
    if (!m_open.send) return;
    m_fWaitResponeTime += World::FrameTime();
    if (m_fWaitResponeTime < C_AutoResonseTime) return;
    Withdraw();
    Reply(NoAnswer);
}

void OpenQuestion::Withdraw() {
    if (const int id = std::exchange(m_box, 0)) Form<TSe_TalkMsgFormPlus>()->Withdraw(id);
}

void OpenQuestion::ResetOnLogout() {
    Withdraw();
    m_open = {};
}
