#pragma once

#include <functional>
#include <utility>

namespace engine {

// What one gets back for registering a callback: keep it as a member, and the callback ends with you.
// It may outlive whatever it was registered with.
class [[nodiscard]] Registration {
 public:
    Registration() = default;
    explicit Registration(std::function<void()> end) : end_(std::move(end)) {}
    Registration(Registration&& other) noexcept : end_(std::exchange(other.end_, nullptr)) {}
    Registration& operator=(Registration&& other) noexcept {
        if (this != &other) {
            end();
            end_ = std::exchange(other.end_, nullptr);
        }
        return *this;
    }
    ~Registration() { end(); }

    // Ends the callback now; a second time it does nothing.
    void end() {
        if (auto end = std::exchange(end_, nullptr)) end();
    }
    explicit operator bool() const { return static_cast<bool>(end_); }

 private:
    std::function<void()> end_;
};

}  // namespace engine
