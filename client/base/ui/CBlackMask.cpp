/*
 * Stays up until a removal leaves m_requesters empty, whoever asked for it first.
 */
#include "client/base/ui/CBlackMask.h"

void CBlackMask::RegisterAppear(const Requester& requester) {
    m_requesters.Add(requester);
    Appear();
}

void CBlackMask::LeaveRegDisappear(const Requester& requester) {
    m_requesters.Remove(requester);
    if (!m_requesters.Any()) Disappear();
}
