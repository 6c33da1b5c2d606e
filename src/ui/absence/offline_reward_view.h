#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// Welcomes the player back with what the hospital has earned meanwhile, illness by illness.
class OfflineRewardView : public SessionModule<OfflineRewardView> {
 public:
    // Asks what there is, and shows it when the player has time for it.
    void begin();

 private:
    void open();
    void show();
    void showPatients();
    void showGains(bool shining);
    void close();

    engine::Handle<engine::Panel> window_;
    bool refused_ = false;
    std::vector<engine::Registration> listening_;
};
