#pragma once

#include <string>
#include <vector>

#include "data/map/tile.h"
#include "engine/registration.h"
#include "framework/session.h"

class Room;

// Where a new room fits nowhere, standing ones move up a little, with everybody in them. The player sees it
// at once; the server hears of it together with the new room's own place, and without that they go back.
class MakingWay : public SessionModule<MakingWay> {
 public:
    bool canHelp(const Room& wanted) const { return !whoMoves(wanted).empty(); }
    // False when that doesn't help either.
    bool begin(const Room& wanted);
    void tellServer() const;
    // The room stands there for good.
    void agreed(const std::string& room_id);

 private:
    struct Stand {
        std::string room;
        Tile start;
        Side door = Side::none;
    };
    std::vector<Stand> whoMoves(const Room& wanted) const;
    static void slide(const Stand& there);
    void goBack();

    // Where they stood before.
    std::vector<Stand> before_;
    engine::Registration watching_;
};
