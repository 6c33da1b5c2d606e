/*
 * Shows what is stored as pages of ten cells, followed by a cell that sells the next place.
 * storedThings gathers rooms and devices into one list, in which each entry carries the function
 * that takes it out again, so the cells needn't know which kind they hold. fill rebuilds the pages
 * from that list, once at the start and again whenever the warehouse has grown.
 */
#include "ui/rooms/warehouse.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/devices/device_mgr.h"
#include "app/placing/warehouse.h"
#include "app/rooms/room_mgr.h"
#include "app/views/windows.h"
#include "data/devices.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/tabs.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr char layout[] = "ui/ui/warehouse_ui.layout";
constexpr int cells_a_page = 10;

// A room, or all devices of a type.
struct Thing {
    int type = 0, name = 0, count = 1;
    std::function<void()> take;
};

std::vector<Thing> storedThings() {
    std::vector<Thing> things;
    for (const auto& [id, room] : RoomMgr::getInstance().getStoredBuildings()) {
        const auto* const row = RoomTypeRow::get(room.tp);
        things.push_back(
            {room.tp, row ? row->name : 0, 1, [id = id] { RoomMgr::getInstance().loadFromStorage(id); }});
    }
    // Devices are stacked by type: three of one type give a single cell with "x3", and a tap asks
    // for the type. Rooms get a cell each and are taken out by id.
    for (const auto& [type, ids] : DeviceMgr::getInstance().getStoredDevices()) {
        things.push_back({type, DeviceRow::get(type)->name, static_cast<int>(ids.size()),
                          [type = type] { DeviceMgr::getInstance().loadFromStorage(type); }});
    }
    return things;
}

engine::NodePtr cell(const Thing& thing) {
    auto made = engine::makeFromLayout(layout, "thing");
    auto& button = static_cast<Button&>(*made);
    widget<engine::Sprite>(button, "picture").setImage("store/store_" + std::to_string(thing.type) + ".png");
    widget<Label>(button, "name").setText(getlang(thing.name));
    widget<Label>(button, "count").setText(thing.count > 1 ? "x" + std::to_string(thing.count) : "");
    // The function is copied, since the list it comes from is gone once fill returns.
    button.onClick([take = thing.take] {
        closeWindow(DialogId::warehouse);
        take();
    });
    return made;
}

}  // namespace

WarehouseView::WarehouseView(engine::Panel& window)
    : window_(window), pages_(widget<engine::PageView>(window, "pages")) {
    addDots(window, pages_);
    // The listener uses this view, so its registration is kept as a member.
    grown_ = Warehouse::getInstance().grown.listen([this] { fill(); });
    fill();
}

// A cell for every place, one to buy the next, and the rest of the shelf.
void WarehouseView::fill() {
    const auto things = storedThings();
    // The page is read before the content is removed, so that the player returns to it after the
    // refill.
    const int stored = static_cast<int>(things.size()), shown = pages_.page();
    // A full one may hold more than it has places for.
    const int places = std::max(Warehouse::getInstance().capacity(), stored);
    pages_.content().removeChildren();
    // The bound includes places itself, as the cell for buying stands there. With 9 places it is
    // the tenth cell of one sheet; with 10 it opens a second sheet, followed by nine "later"
    // cells.
    for (int first = 0; first <= places; first += cells_a_page) {
        auto& sheet = static_cast<engine::Panel&>(pages_.addPage(engine::makeFromLayout(layout, "sheet")));
        auto& shelf = widget<engine::Panel>(sheet, "things");
        for (int place = first; place < first + cells_a_page; ++place) {
            shelf.adopt(place < stored    ? cell(things[static_cast<std::size_t>(place)])
                        : place < places  ? engine::makeFromLayout(layout, "place")
                        : place == places ? buyCell()
                                          : engine::makeFromLayout(layout, "later"));
        }
        sheet.arrange();
    }
    pages_.arrange();
    pages_.showPage(shown, 0);
    widget<Label>(window_, "free").setText(std::to_string(Warehouse::getInstance().getRemainingSpace()));
    window_.arrange();
}

engine::NodePtr WarehouseView::buyCell() {
    auto made = engine::makeFromLayout(layout, "buy");
    auto& button = static_cast<Button&>(*made);
    // Follows from the capacity, not from the number of cells, which may be higher when more is
    // stored. Each refill makes this cell anew, so the price keeps up with a bought place.
    const Price price{.gems = warehouseSlotPrice(Warehouse::getInstance().capacity())};
    widget<Label>(button, "price").setText(formatNumber(price.gems));
    button.own(button.clicking.listen([price] { agreeTo(price); }));
    onSecondTap(button, [] { Warehouse::getInstance().buyPlace(); });
    return made;
}
