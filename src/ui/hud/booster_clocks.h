#pragma once

#include <vector>

#include "app/controls/booster_dial.h"
#include "app/things/belongings.h"
#include "engine/registration.h"
#include "framework/session.h"

// The boosters that run, each with its clock, in the corner beside the builders. A tap tells which it is
// and for how long it will still work.
class BoosterClocks : public SessionModule<BoosterClocks> {
 public:
    void begin();
    // The layout editor needs the whole screen.
    void show(bool shown);

 private:
    struct Clock {
        int rune;
        engine::Handle<BoosterDial> icon;
    };
    void add(const Booster& booster);
    void present(const Booster& booster);
    void tick();
    void arrange(double seconds);
    void explain(int rune);
    void writeTime();
    void act(int rune) const;
    void cheerPatientsUp();

    std::vector<Clock> clocks_;
    engine::Handle<> board_, bubble_, clown_;
    int explained_ = 0;
    std::vector<engine::Registration> listening_;
};
