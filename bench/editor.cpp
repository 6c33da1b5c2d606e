// How soon the layout editor puts a full hospital away, and brings it back.
#include <algorithm>
#include <string>

#include "app/devices/device_mgr.h"
#include "app/editor/editor_data.h"
#include "app/rooms/room_mgr.h"
#include "engine/engine.h"
#include "figure.h"
#include "framework/serialize.h"
#include "full_hospital.h"
#include "lone_game.h"
#include "net/server_messages.h"

int main(int, char**) {
    LoneGame game;
    openGrounds(game.engine);

    auto& rooms = RoomMgr::getInstance();
    auto& devices = DeviceMgr::getInstance();
    Tiles ground = wholeGround();
    ServerMessages::getInstance().dispatch("build_info_resp", {{"rs", serialize(everyRoom(ground, 40))}});
    while (!rooms.isAllConstructionsCreated()) game.engine.frame(1.0 / 60);
    ServerMessages::getInstance().dispatch("device_list_resp", {{"dl", serialize(everyDevice(ground, 300))}});
    const auto standing = [&] { return rooms.getAllRooms().size() + devices.getAllDevices().size(); };
    const std::size_t all = standing();
    require(all > 300, "the hospital isn't full");

    app().isModify = true;
    auto& editor = EditorData::getInstance();
    auto start = Stopwatch::now();
    devices.pack();
    rooms.pack();
    int frames = 0;
    for (; !rooms.getAllRooms().empty(); ++frames) game.engine.frame(1.0 / 60);
    // With one more the editor knows that all are away.
    game.engine.frame(1.0 / 60);
    // A frame is shown for a 60th of a second at least, however little it has to do.
    const double away = std::max(milliseconds(start), (frames + 1) * 1000.0 / 60);
    start = Stopwatch::now();
    editor.rebuild();
    game.engine.frame(1.0 / 60);
    const double back = milliseconds(start);
    // Statues stay where they are.
    figure((std::to_string(all) + " rooms and devices are put away").c_str(), away, "ms");
    figure((std::to_string(standing()) + " of them are back").c_str(), back, "ms");
    figure("  both", away + back, "ms", 2000);
    require(standing() == all, "some of them are lost");
    return verdict();
}
