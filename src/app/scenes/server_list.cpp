/*
 * Shows the servers in a window and lets the player pick one. The constructor adds a row for each
 * server that LoginData knows, marks the one at the address from addressToShow() and scrolls to
 * it. A tap goes to choose(), which moves the mark and tells LoginData at once. `chosen_` is the
 * row that carries the mark, or empty if no row matches.
 */
#include "app/scenes/server_list.h"

#include <optional>

#include "app/views/fit_rows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "net/interfaces.h"
#include "net/interfaces/login_data.h"

using engine::widget;
using interfaces::ServerEntry;

namespace {

constexpr const char* layout = "ui/ui/loginserver_ui.layout";
constexpr int above_the_controls = 20;
constexpr float darkness = 177;
constexpr int no_hospital = 606607;

// The server at which the player will look first.
std::string addressToShow(interfaces::LoginData& data) {
    // The player's own choice comes first, then the server played last, then the one for the
    // country, then the newest. With none of them the address is empty.
    if (const auto selected = data.getServerSelected()) return selected->ip;
    const auto records = data.getRecordList();
    if (const auto last = records.find("last"); last != records.end()) return last->second.ip;
    auto server = data.getServerByCountryCode();
    if (!server) server = data.getServerLatest();
    return server ? server->ip : "";
}

void showText(engine::Node& row, const char* label, const std::string& text) {
    widget<engine::Label>(row, label).setText(text);
}

}  // namespace

void ServerList::open(engine::Node& scene) {
    if (engine::Node* old = scene.find("ServerList")) old->remove();
    scene.add<ServerList>().setName("ServerList");
}

ServerList::ServerList() : Veil(darkness) {
    setZ(above_the_controls);
    engine::Panel& window = engine::loadLayout(*this, layout);
    for (const char* button : {"close", "done"}) {
        // Both buttons only close the window: a choice has taken effect by then, and neither takes
        // it back.
        widget<engine::Button>(window, button).onClick([this] {
            run(sequence(engine::wait(0.1), engine::removeNode()));
        });
    }

    auto* data = Services::get<interfaces::LoginData>();
    // The buttons are bound before this, so even an empty window can be closed.
    if (!data) return;
    auto& list = widget<engine::List>(window, "servers");
    const std::string chosen = addressToShow(*data);
    for (const auto& [ip, server] : data->getServerList()) addServer(list, server, chosen);
    fitRows(window, list);
    // Waits until all rows are in and fitted, since both change where the chosen one lies.
    if (chosen_) list.reveal(*chosen_);
}

void ServerList::addServer(engine::List& list, const ServerEntry& server, const std::string& chosen) {
    engine::Node& row = list.addItem(engine::makeFromLayout(layout, "server"));
    constexpr int kinds_of_towns = 12;
    // The new row is already among the children, hence the -1. The first row gets 0 % 12 + 1 = 1,
    // the twelfth 12, and the thirteenth starts over at 1.
    const int town = static_cast<int>(list.content().children().size() - 1) % kinds_of_towns + 1;
    widget<engine::Sprite>(row, "town").setImage("union/house_" + std::to_string(town) + ".png");
    showText(row, "name", server.name);
    showText(row, "location", server.location);
    // Needs no test for null: the constructor adds no rows without LoginData.
    const auto records = Services::get<interfaces::LoginData>()->getRecordList();
    if (const auto record = records.find(server.ip); record != records.end()) {
        showText(row, "hospital", nameOfHospital(record->second.name));
        showText(row, "level", std::to_string(record->second.lv));
    } else {
        showText(row, "hospital", std::string(getlang(no_hospital)));
        row.find("star")->setVisible(false);
    }
    if (server.ip == chosen) {
        chosen_ = row;
        widget<engine::Node>(row, "chosen").setVisible(true);
    }
    // The server is captured by value, because the list it comes from is a copy that is gone after
    // the constructor's loop.
    dynamic_cast<engine::Button&>(row).onClick([this, &row, server] { choose(row, server); });
}

void ServerList::choose(engine::Node& row, const ServerEntry& server) {
    // A tap on the marked row changes nothing, so LoginData and the login scene aren't told again.
    if (chosen_.get() == &row) return;
    if (chosen_) widget<engine::Node>(*chosen_, "chosen").setVisible(false);
    chosen_ = row;
    widget<engine::Node>(row, "chosen").setVisible(true);
    // LoginData passes this on to the login scene's updateInfo(), which shows the name and sets
    // the address while this window is still open.
    if (auto* data = Services::get<interfaces::LoginData>()) data->setServerSelected(server);
}
