/*
 * Maps the name of a light to its effect, shift and speed. The getters share one private lookup,
 * so a name that isn't listed needs no check by the caller.
 */
#pragma once
// Lights of a fight that are shown as moving effects instead of pictures.
#include <unordered_map>

#include "client/base/data/CDataBehaviour_Text.h"
#include "engine/core/Math.h"

class CFightLightData final : public CDataBehaviour_Text {
public:
    // One bad line makes the load fail, though the good ones are kept.
    CFightLightData() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "FightLight"; }
    size_t Count() const override { return m_lights.size(); }

    std::string Get3DObjectName(const std::string& light) const {
        return Find(light).effect;
    }  // empty for a picture
    Vec3 GetShift(const std::string& light) const { return Find(light).shift; }
    float GetSpeed(const std::string& light) const { return Find(light).speed; }

private:
    struct Light {
        std::string effect;
        Vec3 shift;
        float speed = 1;
    };
    // Answers a shared default for an unknown name: no effect, speed 1.
    const Light& Find(const std::string& light) const;
    void Clear() override { m_lights.clear(); }
    void ReadLine(std::string_view line) override;

    std::unordered_map<std::string, Light> m_lights;
};
