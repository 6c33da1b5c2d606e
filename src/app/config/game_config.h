// The layout behind each window and button, what stands on the map outside the lands, and how rooms are laid
// out inside.
#pragma once

#include <map>
#include <span>
#include <string_view>

#include "app/config/button_id.h"
#include "app/config/dialog_id.h"
#include "data/device_types.h"
#include "data/map/room_template.h"
#include "framework/session.h"

// The interior of a room: its layout, and the node in it that is the floor.
struct ConstructionModel {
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
    static const DialogType* Get_UI_DIALOG_TYPE(int dialog);
    static const ButtonType* Get_UI_BTN_TYPE(int button);
    static const ObjectType* Get_OBJECTS_TYPE(int device_type);

    static std::span<const ButtonType> Get_UI_BTN_TYPE();
    static std::span<const SceneObject> Get_OBJECTS_IN_SCENE();

    // Reads how the rooms are laid out inside: once in a game session, before its first room is made.
    void Init();
    // Null for a room type without an interior. A room takes a copy, and keeps in it who has which place.
    const RoomTemplate* GetOfficeInfoByType(int room_type) const;

 private:
    std::map<int, RoomTemplate> templates_;
};
