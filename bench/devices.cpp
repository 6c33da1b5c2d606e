// How soon 300 devices stand, and what a frame costs while nobody uses them.
#include <string>

#include "app/devices/device_mgr.h"
#include "engine/engine.h"
#include "figure.h"
#include "framework/serialize.h"
#include "full_hospital.h"
#include "lone_game.h"
#include "net/server_messages.h"

namespace {

// Times a bare game's frame first, then sends it one list of 300 devices as if the server had
// answered, and times until a frame has passed with all of them standing. The same frame is then
// timed again.
constexpr std::size_t many = 300;

}  // namespace

int main(int, char**) {
    LoneGame game;
    openGrounds(game.engine);
    const auto frame = [&] { game.engine.frame(1.0 / 60); };
    const double before = bestOf(10, 1000, frame);

    auto& devices = DeviceMgr::getInstance();
    Tiles ground = wholeGround();
    const Value list = everyDevice(ground, many);
    const auto start = Stopwatch::now();
    ServerMessages::getInstance().dispatch("device_list_resp", {{"dl", serialize(list)}});
    frame();
    require(devices.getAllDevices().size() == many, "not all of them stand");
    const std::string all = std::to_string(devices.getAllDevices().size()) + " devices";
    figure((all + " stand after").c_str(), milliseconds(start), "ms", 1000);
    // The earlier reading is taken off, so what the empty grounds cost isn't blamed on the
    // devices.
    figure("  what they add to a frame", bestOf(10, 1000, frame) - before, "ms", 0.01);
    return verdict();
}
