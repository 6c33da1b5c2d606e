/*
 * Runs pieces of work in order on one background thread, which the first add starts. Both sides
 * share the deque and the end flag under one mutex, and the condition variable wakes the thread.
 */
#include "engine/builders.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

namespace engine {

struct Worker::Queue {
    std::mutex guard;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    bool ended = false;
    std::thread thread;

    void work() {
        for (std::unique_lock lock(guard);;) {
            changed.wait(lock, [this] { return ended || !waiting.empty(); });
            if (ended) return;
            const auto next = std::move(waiting.front());
            waiting.pop_front();
            // Unlocked while the work runs, so that add can take the guard meanwhile.
            lock.unlock();
            next();
            lock.lock();
        }
    }
};

Worker::Worker() : queue_(std::make_unique<Queue>()) {}

Worker::~Worker() {
    {
        const std::lock_guard lock(queue_->guard);
        queue_->ended = true;
    }
    queue_->changed.notify_one();
    // Work already running is waited for: its thread still uses the queue, which is destroyed
    // next.
    if (queue_->thread.joinable()) queue_->thread.join();
}

void Worker::add(std::function<void()> work) {
    {
        const std::lock_guard lock(queue_->guard);
        queue_->waiting.push_back(std::move(work));
    }
    if (!queue_->thread.joinable()) queue_->thread = std::thread([queue = queue_.get()] { queue->work(); });
    queue_->changed.notify_one();
}

}  // namespace engine
