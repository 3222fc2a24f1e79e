/*
 * Counts sessions; the number rises before the waiting requests are ended.
 */
#include "client/base/net/Session.h"

#include "client/base/net/PendingRequest.h"

static unsigned g_number = 1;

unsigned Session::Number() { return g_number; }

void Session::End() {
    ++g_number;
    PendingRequest::EndAll();
}
