/*
 * Keeps a row of light objects that only grows, and hands the lights of each motion to them by
 * place. Set first clears what the motion before has left, then fills as many places as the new
 * one needs. Update, Restart and both Clears go through the whole row, used by this motion or not.
 */
#include "client/fight/show/LightPool.h"

#include "client/base/app/QZ.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/show/CFightLight.h"

constexpr size_t kMostLights = 10;

void LightPool::Set(COnceAttackMng& owner, const CH_TMotionInfo_RunTime& motion, TPoint shift,
                    bool ofStatus) {
    Clear();
    if (motion.Lights.size() > kMostLights)
        Log::Warning("LightPool", "a motion has {} lights", motion.Lights.size());
    for (size_t place = 0; place < std::min(motion.Lights.size(), kMostLights); ++place) {
        // With two lights made and four wanted, places 2 and 3 each add one; an eleventh light is
        // dropped.
        if (place == m_lights.size()) {
            auto object = QZ::InstanceGameObject("BaseLight", &owner.Object());
            if (!object) object = SceneObject::Create({}, &owner.Object());
            object->SetName(Format("{0}Light_{1:D2}", m_head, place + 1));
            m_lights.push_back(object->Add<CFightLight>());
        }
        Log::Guard("CFightLight",
                   [&] { m_lights[place]->SetLight(&owner, motion.Lights[place], shift, ofStatus); });
    }
}

void LightPool::Update(int step) {
    for (const auto& light : m_lights) light->DoUpdate(step);
}

void LightPool::Restart() {
    for (const auto& light : m_lights) light->StatusLightReset();
}

void LightPool::Clear() {
    for (const auto& light : m_lights) light->DoClear();
}

void LightPool::Clear(int lightID) {
    for (const auto& light : m_lights)
        if (light->GetLightID() == lightID) light->DoClear();
}
