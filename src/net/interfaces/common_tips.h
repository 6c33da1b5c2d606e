#pragma once

#include <functional>
#include <string>

namespace interfaces {

// The box with one button that works without any window: lost connections, and notices of the server. A
// second one doesn't open while one is shown.
class CommonTips {
 public:
    static constexpr int retry = 502605;

    // The button goes on with a paused engine, and then does `action`. Its words are a text's id.
    virtual void openBox(std::function<void()> action, const std::string& text, int button = retry) = 0;

 protected:
    ~CommonTips() = default;
};

}  // namespace interfaces
