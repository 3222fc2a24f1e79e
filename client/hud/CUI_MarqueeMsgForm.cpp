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

constexpr int C_MarqueeMsgShowCount = 2;
constexpr float C_MoveDistance = -5, kStep = 1.f / 30;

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
    m_MarqueeMsgParent = strip->Get<Panel>();
    if (const auto text = strip->Child("Text")) m_MarqueeMsg = text->Get<Label>();
    if (m_MarqueeMsg) {
        m_MarqueeMsg->SetPivot(Pivot::Left);
        m_MarqueeMsg->SetOverflow(Overflow::Resize);
    }
    ResetData();
}

void CUI_MarqueeMsgForm::SetMarqueeEnable(bool enable) {
    if (m_bMarqueeEnable && !enable) return ResetData();
    g_Func::SetGOActive(m_MarqueeMsgParent, enable);
    m_bMarqueeEnable = enable;
}

void CUI_MarqueeMsgForm::ResetData() {
    m_iMarqueeMsgShowCount = 0;
    m_bMarqueeEnable = false;
    SetMsg("");
    g_Func::SetGOActive(m_MarqueeMsgParent, false);
}

void CUI_MarqueeMsgForm::SetMsg(const std::string& text) { g_Func::SetLabelShow(m_MarqueeMsg, text); }

// The text starts at the right edge of the strip.
void CUI_MarqueeMsgForm::ResetToBeginning() {
    mDelta = 0;
    const Rect strip = m_MarqueeMsgParent->ClipRect();
    m_MarqueeMsg->Object().SetPosition({strip.right, strip.Center().y, 0});
}

bool CUI_MarqueeMsgForm::IsArrival() const {
    if (!m_MarqueeMsg || !m_MarqueeMsgParent || m_MarqueeMsg->Text().empty()) return true;
    return m_MarqueeMsg->Object().Position().x <=
           m_MarqueeMsgParent->ClipRect().left - m_MarqueeMsg->PrintedSize().x;
}

void CUI_MarqueeMsgForm::OnFrame() {
    HandleMarqueeMsg();
    MoveMarqueeMsg();
}

void CUI_MarqueeMsgForm::HandleMarqueeMsg() {
    if (!m_bMarqueeEnable || m_iMarqueeMsgShowCount > 0 || !IsArrival()) return;
    const auto waiting = Manager<Announcements>();
    const std::string text =
        m_MarqueeMsgParent && m_MarqueeMsg && waiting && QZ::IsInGame() ? waiting->TakeNext() : "";
    if (text.empty()) return SetMarqueeEnable(false);
    SetMsg(text);
    ResetToBeginning();
    m_iMarqueeMsgShowCount = C_MarqueeMsgShowCount;
}

void CUI_MarqueeMsgForm::MoveMarqueeMsg() {
    if (!m_bMarqueeEnable || !m_MarqueeMsg || m_MarqueeMsg->Text().empty()) return;
    if (IsArrival()) {
        if (--m_iMarqueeMsgShowCount > 0) ResetToBeginning();
        return;
    }
    mDelta += World::RealFrameTime();
    if (mDelta <= kStep) return;
    mDelta = std::fmod(mDelta - kStep, kStep);
    SetX(m_MarqueeMsg, m_MarqueeMsg->Object().Position().x + C_MoveDistance);
}

void CUI_MarqueeMsgForm::ChangeShowObj(Ref<CUI_MarqueeMsgForm> other) {
    if (!m_MarqueeMsgParent || !m_MarqueeMsg || !QZ::IsInGame() || !other || !other->m_MarqueeMsg) return;
    if (other->m_MarqueeMsg->Text().empty() || other->m_iMarqueeMsgShowCount < 1) return;
    SetMsg(other->m_MarqueeMsg->Text());
    ResetToBeginning();
    SetX(m_MarqueeMsg, other->m_MarqueeMsg->Object().Position().x);
    m_iMarqueeMsgShowCount = other->m_iMarqueeMsgShowCount;
    other->SetMarqueeEnable(false);
}
