/*
 * Derives the frame names of a room's walls and doors from its wallpaper's sheet. An unknown
 * wallpaper is logged and treated as the plain one.
 */
#include "app/rooms/view/wall_setting.h"

#include "data/rooms.h"
#include "framework/log.h"

WallSetting::Pictures WallSetting::wallPicture(int wallpaper, const std::string& room_colour) {
    const std::string plain = "wall_keshi";
    const auto* const row = WallpaperRow::get(wallpaper);
    if (!row) logError("get_wall_pic get invalid wall_type " + std::to_string(wallpaper));
    const std::string sheet =
        row && row->wallpaper_pvr != plain ? std::string(row->wallpaper_pvr) : plain + "_" + room_colour;
    // Cuts off the plain name and the underscore: "wall_keshi_red" leaves "red". Sheet names in
    // the table need a beginning of that length.
    const std::string paper = sheet.substr(plain.size() + 1);
    return {.paper = paper,
            .sheet = "ui/ui_building/wall/" + sheet,
            .back = paper + "_back",
            .front = paper + "_front",
            .far_door = paper + "_door_far_",
            .near_door = paper + "_door_near_"};
}
