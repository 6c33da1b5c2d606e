#pragma once

#include "engine/registration.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// The research building on the grounds. While a research runs, its roof is in motion and the time left stands
// above it; a tap on that offers to hurry or to cancel. Otherwise a bulb says that one could begin.
class ResearchBuilding : public SessionModule<ResearchBuilding> {
 public:
    // When the grounds are there.
    void begin();

 private:
    struct Part {
        engine::Handle<engine::Sprite> sprite;
        const char* frames;
        double frame_seconds;
        bool there_and_back;
    };

    void refresh();
    void celebrate(int room_type);
    void move(bool moves);
    void showCd();
    void standClear();
    void countDown();
    void askToCancel();

    engine::Handle<engine::Sprite> building_, bulb_;
    std::vector<Part> parts_;
    engine::Handle<engine::Panel> clock_;
    bool moving_ = false, clock_hidden_ = false;
    std::vector<engine::Registration> listening_;
};
