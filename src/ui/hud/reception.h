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
    // Since the hospital is on show; the bell hangs there once the player has been received.
    double seconds_ = 0;
    bool received_ = false, is_new_ = false;
    std::size_t counted_ = 0;
    // How many open by themselves, one after the other, while the player is broke.
    std::size_t coming_ = 0;
    engine::Registration receiving_;
    std::vector<engine::Registration> listening_;
};
