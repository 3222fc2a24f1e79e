/*
 * Queues texts and starts them one after the other as labels that rise, fade and destroy
 * themselves. AddMsg only fills the queue; OnFrame takes from its front once the wait is over and
 * hands the text to Show. All labels lie below one panel, made when the first is shown, so hiding
 * that panel hides them together.
 */
#include "client/base/ui/CFlyMsgManager.h"

#include <utility>

#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Layers.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/text/Label.h"
#include "engine/widgets/Tween.h"

namespace {

constexpr float C_MsgShowCD = 0.4f;

}  // namespace

void CFlyMsgManager::AddMsg(std::string text) {
    if (!text.empty()) m_MsgList.push_back(std::move(text));
}

void CFlyMsgManager::Hold(bool held) {
    m_held = held;
    g_Func::SetGOActive(m_MainPanel, !held);
}

void CFlyMsgManager::OnFrame() {
    if (m_held) return;
    if (m_MsgList.empty() && m_fWaitCDTime >= 0) return;
    m_fWaitCDTime += World::FrameTime();
    if (m_fWaitCDTime < C_MsgShowCD) return;
    const std::string text = std::move(m_MsgList.front());
    // Two line breaks set this to -0.8, so the next text comes at least 1.2 seconds later instead
    // of 0.4.
    m_fWaitCDTime = -C_MsgShowCD * std::ranges::count(text, '\n');  // until all its lines have risen
    m_MsgList.pop_front();
    Show(text);
}

void CFlyMsgManager::Show(const std::string& text) {
    // OnFrame has already taken the text off the queue, so without a form root it is dropped.
    if (!QZ::FormRoot()) return;
    if (!m_MainPanel) {
        m_MainPanel = SceneObject::Create("FlyMsgPanel", QZ::FormRoot());
        m_MainPanel->Add<Panel>()->SetDepth(Layer::Notices);
    }
    const auto label = SceneObject::Create("Msg", m_MainPanel)->Add<Label>();
    label->SetFontSize(25);
    label->SetEffect(TextEffect::Outline);
    label->SetOverflow(Overflow::Resize);
    label->SetMaxWidth(600);
    label->SetPivot(Pivot::Top);
    label->SetText("[00FF00]" + text);
    QZ::InstanceGameObject("NoticePlate", &label->Object());

    const auto rise = label->Object().Add<TweenPosition>();
    rise->ease = Ease::Curve;
    rise->curve = {{0, 0, 0, 1}, {0.8f, 0.5f, 0, 1}, {1, 1, 1, 0}};
    // The fade destroys the label after 2 seconds, so this run of 5 never gets to its end.
    rise->Run({}, {0, 400, 0}, 5);  // clear of the next line

    const auto fade = label->Object().Add<TweenAlpha>();
    fade->from = 1;
    fade->to = 0;
    fade->duration = 2;
    fade->ease = Ease::Curve;
    fade->curve = {{0, 0, 0, 0}, {0.6f, 0, 0, 1}, {1, 1, 1, 0}};  // whole until then
    fade->onFinished.Set(
        Callback::Do(&label->Object(), [line = Ref<SceneObject>(&label->Object())] { Destroy(line); }));
    fade->PlayForward();
}
