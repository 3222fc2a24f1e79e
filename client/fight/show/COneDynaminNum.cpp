/*
 * Sends its object along a path and destroys it at the end, at once, or after m_stays seconds when
 * that is above zero.
 */
#include "client/fight/show/COneDynaminNum.h"

#include "engine/widgets/Motion.h"

static const TypeName<COneDynaminNum> kName;

void COneDynaminNum::Describe(Description<COneDynaminNum>& type) {
    type.Field("stays", &COneDynaminNum::m_stays);
}

void COneDynaminNum::Fly(std::vector<Vec3> path, float speed) {
    Motion::Path(&Object(), std::move(path), speed, Callback::To(this, &COneDynaminNum::OnTweenComplete));
}

void COneDynaminNum::OnTweenComplete() { m_stays > 0 ? Delay(m_stays, &COneDynaminNum::End) : End(); }
