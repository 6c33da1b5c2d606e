/*
 * Opens a picker of wallpapers for one room, and puts up the one chosen or sends a request to buy
 * it. begin stores the room's id, which choose and updateUICell use later to paper the walls. A
 * paper that is owned goes up at once; any other needs gems and a second tap, and goes up when
 * updateUICell is called.
 */
#include "ui/rooms/change_wallpaper.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/config/layers.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/rooms/room_mgr.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/ui/wallpaper.layout";
constexpr int papered = 602751, not_owned = 602753;
constexpr float from_edge = 130;

// The two that everybody has come first.
std::vector<const WallpaperRow*> catalogue() {
    std::vector<const WallpaperRow*> papers;
    for (const auto& paper : WallpaperRow::all()) papers.push_back(&paper);
    // The partition is stable, so free papers come first and both groups keep the order of the
    // table.
    std::ranges::stable_partition(papers, [](const auto* paper) { return paper->price == 0; });
    return papers;
}

}  // namespace

void ChangeWallpaper::begin(const std::string& room_id, int wallpaper) {
    // Removes a picker that is still open, so two never lie over each other.
    Close();
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    office_ID_ = room_id;
    // A first tap from an earlier opening mustn't count as half of a purchase in this one.
    second_tap_.forget();
    auto& veil = layer->add<Veil>();
    dialog_ = veil;
    Panel& window = loadLayout(veil, layout);
    widget<Button>(window, "close").onClick([this] { Close(); });
    auto& cells = widget<Panel>(window, "cells");
    for (const auto* paper : catalogue()) addCell(cells, *paper, wallpaper);
    veil.arrange();
}

void ChangeWallpaper::addCell(Panel& cells, const WallpaperRow& paper, int worn) {
    auto& cell = static_cast<Button&>(cells.adopt(makeFromLayout(layout, "cell")));
    cell.setTag(paper.id);
    // Free papers count as owned without being in the player's list.
    const bool owned =
        !paper.price || std::ranges::count(RoomMgr::getInstance().getWallpapers(), paper.id) > 0;
    widget<Sprite>(cell, "picture").setImage("img/" + std::string(paper.wallpaper_img));
    widget<Sprite>(cell, "worn").setVisible(paper.id == worn);
    widget<Sprite>(cell, "lock").setVisible(!owned);
    cell.onClick([this, &paper, owned] { choose(paper.id, owned); });
    auto& use = widget<Button>(cell, "use");
    use.setVisible(owned && paper.id != worn);
    use.onClick([this, &paper] { choose(paper.id, true); });
    auto& buy = widget<Button>(cell, "buy");
    buy.setVisible(!owned);
    showPrice(buy, {.gems = paper.price});
    buy.onClick([this, &paper] { btnBuy(paper); });
}

void ChangeWallpaper::choose(int wallpaper, bool owned) {
    if (!owned) return toast(not_owned);
    RoomMgr::getInstance().updateWalls(office_ID_, wallpaper);
    // Far from the room, which is what one looks at.
    const Size screen = stage().size();
    const Room* const room = RoomMgr::getInstance().find(office_ID_);
    // On a screen 720 high, a room whose middle is at 500 gets its message at 130, and one at 200
    // gets it at 590. A room that isn't found counts as low.
    const bool is_high =
        room && room->view().toScreen({0, room->view().size().height / 2}).y > screen.height / 2;
    ToastTips::getInstance().addItem(
        getlang(papered), Point{screen.width / 2, is_high ? from_edge : screen.height - from_edge});
    // Comes last, since it takes away the cell whose click led here.
    Close();
}

void ChangeWallpaper::btnBuy(const WallpaperRow& paper) {
    // Gems are checked first, so a tap without enough of them doesn't count as the first of the
    // two.
    if (hasGems(paper.price) && second_tap_.on(paper.id))
        sendOnce("buy_build_wall", {{"w_id", std::to_string(paper.id)}});
}

// It was bought for this room, even when the player has closed the picker since.
void ChangeWallpaper::updateUICell(int wallpaper) {
    RoomMgr::getInstance().updateWalls(office_ID_, wallpaper);
    Close();
}

void ChangeWallpaper::Close() {
    // May be called with no picker open, as begin does the first time.
    if (dialog_) dialog_->remove();
}
