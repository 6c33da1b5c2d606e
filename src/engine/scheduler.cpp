/*
 * Keeps callbacks for every frame and timers, and calls them from advance(). Each timer stands in
 * two maps, by id and by due time, which start(), stop() and fire() change together. Registrations
 * hold the tasks weakly and remove their callback by id, so they may outlive the scheduler.
 */
#include "engine/scheduler.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

namespace engine {

// Timers stand in the order in which they are due; a frame looks only at the first.
struct Scheduler::Tasks {
    // It may end itself, and remembers what it has counted until the next time.
    template <class... Args>
    using Callback = std::shared_ptr<std::function<void(Args...)>>;
    struct Timer {
        Callback<> callback;
        double interval;
        bool repeats;
        // Part of the timer's key in the queue: take the queue entry out before changing it.
        double due;
    };
    using Queue = std::map<std::pair<double, std::uint64_t>, std::uint64_t>;

    std::map<std::uint64_t, Timer> timers;
    Queue queue;
    std::map<std::uint64_t, Callback<double>> frames;
    double now = 0;
    // Shared by timers and frame callbacks; it only grows, so a higher id was registered later.
    std::uint64_t nextId = 1;

    std::uint64_t start(double seconds, bool repeats, std::function<void()> callback) {
        const auto id = nextId++;
        const double due = now + std::max(seconds, 0.0);
        timers.emplace(
            id, Timer{std::make_shared<std::function<void()>>(std::move(callback)), seconds, repeats, due});
        queue.emplace(std::pair(due, id), id);
        return id;
    }

    void stop(std::uint64_t id) {
        if (auto found = timers.find(id); found != timers.end()) {
            queue.erase({found->second.due, id});
            timers.erase(found);
        }
    }

    void fire(std::uint64_t id) {
        auto& timer = timers.at(id);
        queue.erase({timer.due, id});
        // This copy keeps the function alive while it runs, even if it ends its own timer.
        const auto callback = timer.callback;
        if (timer.repeats) {
            // Due at 1 with interval 1, a timer fired at 1.2 is next due at 2, which keeps the
            // rhythm. Fired at 3.5 it is due at 3.5 again, and the missed calls are dropped.
            timer.due = std::max(timer.due + timer.interval, now);
            queue.emplace(std::pair(timer.due, id), id);
        } else {
            timers.erase(id);
        }
        (*callback)();
    }
};

Scheduler::Scheduler() : tasks_(std::make_shared<Tasks>()) {}
Scheduler::~Scheduler() = default;

Registration Scheduler::everyFrame(std::function<void(double)> callback) {
    const auto id = tasks_->nextId++;
    tasks_->frames.emplace(id, std::make_shared<std::function<void(double)>>(std::move(callback)));
    return Registration([tasks = std::weak_ptr(tasks_), id] {
        if (auto all = tasks.lock()) all->frames.erase(id);
    });
}

Registration Scheduler::every(double seconds, std::function<void()> callback) {
    const auto id = tasks_->start(seconds, true, std::move(callback));
    return Registration([tasks = std::weak_ptr(tasks_), id] {
        if (auto all = tasks.lock()) all->stop(id);
    });
}

Registration Scheduler::once(double seconds, std::function<void()> callback) {
    const auto id = tasks_->start(seconds, false, std::move(callback));
    return Registration([tasks = std::weak_ptr(tasks_), id] {
        if (auto all = tasks.lock()) all->stop(id);
    });
}

void Scheduler::advance(double seconds) {
    // A callback may destroy the scheduler; this keeps the tasks until the frame is over.
    const auto tasks = tasks_;
    tasks->now += seconds;

    // Callbacks registered during the loop get ids from here on and wait for the next frame.
    const auto lastFrame = tasks->nextId;
    for (auto next = tasks->frames.begin(); next != tasks->frames.end() && next->first < lastFrame;) {
        const auto id = next->first;
        const auto callback = next->second;
        (*callback)(seconds);
        // Searched anew by id, because the callback may have erased its own entry.
        next = tasks->frames.upper_bound(id);
    }

    // Whatever becomes due through these calls waits for the next frame.
    std::vector<std::uint64_t> due;
    // The tolerance absorbs rounding: ten steps of 0.1 add up to slightly less than 1.
    for (const auto& [when, id] : tasks->queue) {
        if (when.first > tasks->now + 1e-9) break;
        due.push_back(id);
    }
    for (const auto id : due) {
        // An earlier callback in this list may have stopped it.
        if (tasks->timers.contains(id)) tasks->fire(id);
    }
}

std::size_t Scheduler::count() const {
    return tasks_->timers.size() + tasks_->frames.size();
}

}  // namespace engine
