#include "ui/rooms/warehouse.h"

#include <iterator>
#include <string>

#include "app/config/game_config.h"
#include "app/net_sock.h"
#include "app/rooms/constructs_mgr.h"
#include "app/views/paying.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "framework/pending.h"
#include "net/interfaces.h"
#include "net/protoagent.h"
#include "ui/windows/tabs.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr char layout[] = "ui/ui/warehouse_ui.json";
constexpr int cells_a_page = 10;

const std::map<std::string, StoredRoom>& storedRooms() {
    return ConstructsMgr::getInstance().getStoragedBuildings();
}

}  // namespace

// --- The places

void warehouse::init_socket_listener() {
    interface_ = EventDelegate::registerInterface<interfaces::warehouse>(*this);
    listening_ =
        protoagent::getInstance().listen(*this, {{"get_storage_resp", &warehouse::get_storage_resp},
                                                 {"add_storage_resp", &warehouse::add_storage_resp}});
    net_sock::getInstance().send("get_storage");
}

int warehouse::getRemainingSpace() {
    pending("DeviceMgr::getStoragedDevices");
    return std::max(0, capacity_ - static_cast<int>(storedRooms().size()));
}

bool warehouse::isDeviceTakenGrid(int) {
    pending("DeviceMgr::getStoragedDevices");
    return false;
}

void warehouse::buyPlace() {
    if (hasGems(warehouseSlotPrice(capacity_))) net_sock::getInstance().send("add_storage");
}

void warehouse::get_storage_resp(const Value& answer) {
    if (answer["n"].exists()) capacity_ = answer["n"].whole();
}

void warehouse::add_storage_resp(const Value& answer) {
    if (!answer["ret"].exists()) return toast("Increase storage FAILED.");
    get_storage_resp(answer);
    grown();
}

// --- The window

WarehouseView::WarehouseView(engine::Panel& window)
    : window_(window), pages_(widget<engine::PageView>(window, "pages")) {
    pages_.onPage([this](int) { showPlace(); });
    grown_ = warehouse::getInstance().grown.listen([this] { fill(); });
    fill();
}

// A cell for every place, one to buy the next, and the rest of the shelf.
void WarehouseView::fill() {
    const int places = warehouse::getInstance().capacity(), shown = pages_.page();
    pages_.content().removeChildren();
    for (int first = 0; first <= places; first += cells_a_page) {
        auto& sheet = static_cast<engine::Panel&>(pages_.addPage(engine::makeFromLayout(layout, "sheet")));
        auto& things = widget<engine::Panel>(sheet, "things");
        for (int place = first; place < first + cells_a_page; ++place) {
            things.adopt(place < places    ? cell(place)
                         : place == places ? buyCell()
                                           : engine::makeFromLayout(layout, "later"));
        }
        sheet.arrange();
    }
    pages_.arrange();
    pages_.showPage(shown, 0);
    widget<Label>(window_, "free").setText(std::to_string(warehouse::getInstance().getRemainingSpace()));
    showPlace();
}

engine::NodePtr WarehouseView::cell(int place) {
    const auto& rooms = storedRooms();
    if (place >= static_cast<int>(rooms.size())) return engine::makeFromLayout(layout, "place");
    const StoredRoom& stored = std::next(rooms.begin(), place)->second;
    auto made = engine::makeFromLayout(layout, "thing");
    auto& button = static_cast<Button&>(*made);
    widget<engine::Sprite>(button, "picture").setImage("store/store_" + std::to_string(stored.tp) + ".png");
    if (const auto* type = vexa_table_build::get_data(stored.tp))
        widget<Label>(button, "name").setText(getlang(type->name));
    button.onClick([id = stored.id] {
        closeWindow(DialogId::WAREHOUSE);
        ConstructsMgr::getInstance().loadFromStorage(id);
    });
    return made;
}

engine::NodePtr WarehouseView::buyCell() {
    auto made = engine::makeFromLayout(layout, "buy");
    auto& button = static_cast<Button&>(*made);
    widget<Label>(button, "price")
        .setText(std::to_string(warehouseSlotPrice(warehouse::getInstance().capacity())));
    onSecondTap(button, [&button] {
        // Until the answer has built the pages anew.
        button.setEnabled(false);
        warehouse::getInstance().buyPlace();
    });
    return made;
}

void WarehouseView::showPlace() {
    showDots(widget<engine::Panel>(window_, "dots"), pages_);
    window_.arrange();
}
