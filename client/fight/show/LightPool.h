#pragma once
// The lights of one motion of a fighter. They are made when first needed, and serve all its later motions.
#include <string>
#include <vector>

#include "client/base/data/CH_TMotionInfo_RunTime.h"
#include "engine/core/SceneObject.h"

class CFightLight;
class COnceAttackMng;

class LightPool {
public:
    explicit LightPool(std::string head) : m_head(std::move(head)) {}  // begins the names of their objects

    void Set(COnceAttackMng& owner, const CH_TMotionInfo_RunTime& motion, TPoint shift = {},
             bool ofStatus = false);
    void Update(int step);
    void Restart();
    void Clear();
    void Clear(int lightID);

private:
    std::string m_head;
    std::vector<Ref<CFightLight>> m_lights;
};
