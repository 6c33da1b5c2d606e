#pragma once

#include "engine/registration.h"
#include "framework/session.h"
#include "net/interfaces/place_func.h"

// Tells rooms and devices whether they may stand where they are dragged, and whether they may be lifted. The
// rules stand in data/map/placement.h.
class PlaceFunc final : public SessionModule<PlaceFunc>, public interfaces::PlaceFunc {
 public:
    PlaceFunc();

    bool IfCanPlaced(engine::Point position, Tile size) override;
    bool IfRemovable(Tile start, Tile size) override;

 private:
    engine::Registration registration_;
};
