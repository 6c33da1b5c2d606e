#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/node.h"
#include "framework/session.h"

// The box with one button that works without any window: lost connections, maintenance, an outdated version.
// It stands above everything.
class SystemBox : public SessionModule<SystemBox> {
 public:
    static constexpr int retry = 502605;

    // The scene that will show it.
    void initScene(engine::Node& scene) { scene_ = scene; }
    // The button goes on with a paused engine and then does `action`; its words are a text's id. While a box
    // is shown, a second one doesn't open, and this returns false.
    bool openBox(std::function<void()> action, std::string_view text, int button = retry);

 private:
    engine::Handle<> scene_, box_;
};
