#pragma once

#include <string>

namespace interfaces {

// The picker of wallpapers.
class ChangeWallpaper {
 public:
    // For a room that wears this one now.
    virtual void begin(const std::string& room_id, int wallpaper) = 0;
    // One was bought: the room gets it, and the picker closes.
    virtual void updateUICell(int wallpaper) = 0;

 protected:
    ~ChangeWallpaper() = default;
};

}  // namespace interfaces
