#pragma once

#include <functional>
#include <memory>

namespace engine {

// A thread beside the game that does one piece of work after the other. Without any it doesn't start; what
// still waits when it ends is left undone.
class Worker {
 public:
    Worker();
    ~Worker();
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    void add(std::function<void()> work);

 private:
    struct Queue;
    std::unique_ptr<Queue> queue_;
};

}  // namespace engine
