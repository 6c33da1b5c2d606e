#pragma once

#include <vector>

#include "app/map/entry_building.h"
#include "engine/registration.h"
#include "framework/session.h"

// The unions' building on the map carries the marks of their window: somebody would like to join, or has
// written. Whoever comes back is told so, too.
class UnionBuilding : public SessionModule<UnionBuilding> {
 public:
    void begin();

 private:
    void show();

    engine::Handle<engine::Sprite> sign_;
    std::vector<engine::Registration> listening_;
};
