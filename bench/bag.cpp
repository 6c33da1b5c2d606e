// How soon the bag stands when 1,000 kinds of things lie in it, and how long a frame takes while it is
// turned.
#include <algorithm>
#include <string>

#include "app/application.h"
#include "app/config/game_config.h"
#include "app/dataModel/gear_bag.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "figure.h"
#include "shell/desktop.h"
#include "ui/windows/dialog_manager.h"

// Measures how long the bag dialog takes to appear with 1,000 entries, then the slowest frame
// while its pages are turned. The tables, the application and the layers are set up first and the
// list is handed to the bag before the dialog is shown. Frames are run by hand, each one updating
// the engine and drawing it to the canvas, so both kinds of work are in the figures.
int main() {
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}});
    loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
    loadTexts(std::filesystem::path(GAME_RESOURCES) / "data/lang");
    DesktopShell shell({});
    Application application(shell, {.messages = *proto::load(GAME_RESOURCES)});
    UILayerInit::getInstance().InitLayer(engine::stage().scene());

    // Each piece of equipment is a thing of its own.
    Value bag = Value::table();
    const auto models = vexa_table_equip::get_all_data();
    // The modulo starts the models again when they run out, so there must be at least one. Keys
    // run from "1" to "1000".
    for (std::size_t i = 0; i < 1000; ++i)
        bag.set(std::to_string(i + 1), {{"model", models[i % models.size()].id}, {"show", true}});
    GearBag::getInstance().set_bag_list(bag);

    engine::Canvas canvas;
    const auto frame = [&] {
        engine.frame(1.0 / 60);
        canvas.begin(960, 640, 1);
        engine.draw(canvas);
    };
    auto& windows = DialogManager::getInstance();
    // The game has written something before.
    windows.SetDialogVisible(DialogId::SETTING, true);
    frame();
    windows.SetDialogVisible(DialogId::SETTING, false);
    const auto start = Stopwatch::now();
    windows.SetDialogVisible(DialogId::BAG, true);
    frame();
    figure("1,000 things: the bag is open and drawn after", milliseconds(start), "ms", 50);
    // Looked up once the bag has been drawn, and the same button must last through all 30 pages.
    auto& next = engine::widget<engine::Button>(engine::stage().scene(), "next");
    double slowest = 0;
    for (int page = 0; page < 30; ++page) {
        next.click();
        for (int i = 0; i < 20; ++i) {
            // The click itself lies outside the timing. Only the frames after it count, 20 for
            // each page.
            const auto moved = Stopwatch::now();
            frame();
            slowest = std::max(slowest, milliseconds(moved));
        }
    }
    figure("  the slowest frame while 30 pages are turned", slowest, "ms", 16);
    return missedMarks();
}
