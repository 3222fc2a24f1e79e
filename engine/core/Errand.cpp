#include "engine/core/Errand.h"

#include <atomic>

static std::atomic<int> g_running = 0;

Errand::Errand() { ++g_running; }

Errand::~Errand() {
    if (--g_running == 0) g_running.notify_all();
}

void Errand::AwaitAll() {
    for (int running; (running = g_running) != 0;) g_running.wait(running);
}
