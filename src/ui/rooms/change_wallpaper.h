#pragma once

#include <string>

#include "app/views/second_tap.h"
#include "engine/node.h"
#include "framework/session.h"
#include "net/interfaces.h"
#include "net/interfaces/change_wallpaper.h"

namespace engine {
class Panel;
}
struct WallpaperRow;

// The picker in which a room gets another wallpaper. Those that the player doesn't own can be bought there.
class ChangeWallpaper final : public SessionModule<ChangeWallpaper>, public interfaces::ChangeWallpaper {
 public:
    ChangeWallpaper() : registration_(Services::registerInterface<interfaces::ChangeWallpaper>(*this)) {}

    void begin(const std::string& room_id, int wallpaper) override;
    void updateUICell(int wallpaper) override;
    void Close();

 private:
    void addCell(engine::Panel& cells, const WallpaperRow& paper, int worn);
    void choose(int wallpaper, bool owned);
    void btnBuy(const WallpaperRow& paper);

    std::string office_ID_;
    SecondTap second_tap_;
    engine::Handle<> dialog_;
    engine::Registration registration_;
};
