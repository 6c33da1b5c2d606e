#pragma once

#include <string>

#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

namespace engine {
class Label;
class TextField;
}  // namespace engine

// Gives the hospital its name, which then hangs over its door. Whoever can't think of one finds one there.
class HospitalNameView final : public DialogScreen {
 public:
    explicit HospitalNameView(engine::Panel& window);

    // What the guide points at.
    engine::Node& next() const;

 private:
    void show();
    void suggest();
    void submit();
    void onHospitalRenamed(const Value& answer);
    void onHospitalName(const Value& answer);

    engine::Panel& window_;
    engine::TextField& field_;
    engine::Label& sign_;  // already bears what is written
    // Nothing is free before the server has said so.
    bool free_ = false;
    SecondTap paying_;
    std::string name_, suggested_;
    int suggestions_ = 100;
    engine::Registration listening_;
};
