#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

struct EmergencyReward;

namespace engine {
class Panel;
}

// While an emergency runs, a badge at the top of the screen counts; when it is over, a card says what it has
// brought, and the player takes it.
class EmergencyPopups : public SessionModule<EmergencyPopups> {
 public:
    EmergencyPopups();

 private:
    void showBadge();
    void makeBadge();
    void countDown();
    void showReward();
    void claim();
    void closeReward();
    void showPlates(const EmergencyReward& reward) const;

    engine::Handle<engine::Panel> badge_, reward_;
    int card_ = 0;  // the land card that it brings
    std::vector<engine::Registration> listening_;
};
