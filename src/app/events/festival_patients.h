#pragma once

#include <cstdint>

#include "engine/registration.h"
#include "framework/session.h"

// At mid-autumn somebody who has eaten too many mooncakes comes now and then, beside the ordinary patients.
class FestivalPatients : public SessionModule<FestivalPatients> {
 public:
    void begin();

 private:
    void look();

    // When the last one came. The first greets the player, who may only look in for some minutes.
    std::int64_t last_ = 0;
    engine::Registration ticking_, conditions_;
};
