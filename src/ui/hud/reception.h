#pragma once

#include <cstddef>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"

// Receives whoever comes to the hospital: the first greeting opens by itself, the others wait behind a bell
// that counts them.
class Reception {
 public:
    explicit Reception(engine::Panel& hud);

 private:
    void receive();
    void hear();
    void show();

    engine::Handle<engine::Panel> hud_;
    bool received_ = false;
    std::size_t counted_ = 0;
    std::vector<engine::Registration> listening_;
};
