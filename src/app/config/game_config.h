// The buttons around the map, what stands on the map outside the lands, and how rooms are laid
// out inside.
#pragma once

#include <map>
#include <span>
#include <string_view>

#include "app/config/button_id.h"
#include "data/device_types.h"
#include "data/map/room_template.h"
#include "framework/session.h"

// The interior of a room: its layout, and the node in it that is the floor.
struct RoomInterior {
    int id = 0;  // the room type
    std::string_view file;
};

// What the map shows outside the lands: the map's groups of these names hold the places, and an object's type
// picks the variant.
struct SceneObject {
    std::string_view kind;
    std::string_view variant;
    std::string_view frame;
};

class GameConfig : public SessionModule<GameConfig> {
 public:
    // The row with this number, or null.
    static const ButtonType* buttonRows(int button);
    static const ObjectType* deviceType(int device_type);

    static std::span<const ButtonType> buttonRows();
    static std::span<const SceneObject> sceneObjects();

    // Reads how the rooms are laid out inside: once in a game session, before its first room is made.
    void begin();
    // Null for a room type without an interior. A room takes a copy, and keeps in it who has which place.
    const RoomTemplate* getRoomTemplate(int room_type) const;

 private:
    std::map<int, RoomTemplate> templates_;
};
