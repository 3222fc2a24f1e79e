#pragma once
// Threads that do one job after the other in the background. Whoever gives the jobs looks for their results
// at the start of a frame; no job may touch the scene.
#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>

// Its threads begin with the first job and never end, so it has to outlive everything: new it once.
class Worker {
public:
    explicit Worker(int threads) : m_threads(threads) {}
    void Add(std::function<void()> job);

private:
    void Run();
    std::mutex m_lock;
    std::condition_variable m_wake;
    std::deque<std::function<void()>> m_jobs;
    int m_threads;  // still to be started
};
