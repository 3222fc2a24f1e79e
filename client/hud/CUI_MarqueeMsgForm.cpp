/*
 * Scrolls announcements from right to left through a clipped strip. In each frame HandleMarqueeMsg
 * fetches a new text once the last has made its passes, then MoveMarqueeMsg moves it; the first
 * sets m_passesLeft and the second counts it down. When nothing waits, the strip hides, and it
 * takes another Play to start it again.
 */
#include "client/hud/CUI_MarqueeMsgForm.h"

#include <cmath>
#include <utility>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Layers.h"
#include "client/hud/Announcements.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/text/Label.h"

namespace {

constexpr int kPasses = 2;
constexpr float kMove = -5, kStep = 1.f / 30;

}  // namespace

void CUI_MarqueeMsgForm::CreateObj(std::string_view name) {
    auto strip = Object().Find(name);
    if (!strip) {
        strip = SceneObject::Create(std::string(name), &Object());
        strip->SetPosition({0, 329, 0});
        const auto panel = strip->Add<Panel>();
        panel->SetDepth(Layer::Marquee);
        panel->SetClips(true);
        panel->SetClipSize({500, 32});
        const auto label = SceneObject::Create("Text", strip)->Add<Label>();
        label->SetFontSize(24);
    }
    m_strip = strip->Get<Panel>();
    if (const auto text = strip->Child("Text")) m_text = text->Get<Label>();
    if (m_text) {
        m_text->SetPivot(Pivot::Left);
        m_text->SetOverflow(Overflow::Resize);
    }
    ResetData();
}

void CUI_MarqueeMsgForm::SetMarqueeEnable(bool enable) {
    // Stopping a running strip also drops its text and its passes; one that does not run is merely
    // hidden.
    if (m_runs && !enable) return ResetData();
    g_Func::SetGOActive(m_strip, enable);
    m_runs = enable;
}

void CUI_MarqueeMsgForm::ResetData() {
    m_passesLeft = 0;
    m_runs = false;
    SetMsg("");
    g_Func::SetGOActive(m_strip, false);
}

void CUI_MarqueeMsgForm::SetMsg(const std::string& text) { g_Func::SetLabelShow(m_text, text); }

// The text starts at the right edge of the strip.
void CUI_MarqueeMsgForm::ResetToBeginning() {
    m_sinceStep = 0;
    const Rect strip = m_strip->ClipRect();
    m_text->Object().SetPosition({strip.right, strip.Center().y, 0});
}

bool CUI_MarqueeMsgForm::IsArrival() const {
    if (!m_text || !m_strip || m_text->Text().empty()) return true;
    // The pivot is on the left, so x is the start of the text: with the strip's left edge at -250
    // and a text 300 wide, it is through at -550.
    return m_text->Object().Position().x <= m_strip->ClipRect().left - m_text->PrintedSize().x;
}

void CUI_MarqueeMsgForm::OnFrame() {
    HandleMarqueeMsg();
    MoveMarqueeMsg();
}

void CUI_MarqueeMsgForm::HandleMarqueeMsg() {
    if (!m_runs || m_passesLeft > 0 || !IsArrival()) return;
    const auto waiting = Manager<Announcements>();
    // TakeNext is asked only when the text can be shown, so no announcement is taken in vain.
    const std::string text = m_strip && m_text && waiting && QZ::IsInGame() ? waiting->TakeNext() : "";
    if (text.empty()) return SetMarqueeEnable(false);
    SetMsg(text);
    ResetToBeginning();
    m_passesLeft = kPasses;
}

void CUI_MarqueeMsgForm::MoveMarqueeMsg() {
    if (!m_runs || !m_text || m_text->Text().empty()) return;
    if (IsArrival()) {
        if (--m_passesLeft > 0) ResetToBeginning();
        return;
    }
    m_sinceStep += World::RealFrameTime();
    if (m_sinceStep <= kStep) return;
    // One call moves the text by one step at most. After 0.05 s about 0.017 s are carried over;
    // whole steps missed in a longer frame are dropped, so the text does not jump.
    m_sinceStep = std::fmod(m_sinceStep - kStep, kStep);
    SetX(m_text, m_text->Object().Position().x + kMove);
}

void CUI_MarqueeMsgForm::ChangeShowObj(Ref<CUI_MarqueeMsgForm> other) {
    if (!m_strip || !m_text || !QZ::IsInGame() || !other || !other->m_text) return;
    if (other->m_text->Text().empty() || other->m_passesLeft < 1) return;
    SetMsg(other->m_text->Text());
    // This sets the height for this strip and restarts the step time; the next line then puts back
    // the x the text had in the other one.
    ResetToBeginning();
    SetX(m_text, other->m_text->Object().Position().x);
    m_passesLeft = other->m_passesLeft;
    other->SetMarqueeEnable(false);
}
