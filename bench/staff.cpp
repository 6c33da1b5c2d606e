// How soon the staff window stands when 200 people work in the hospital, and turns a page.
#include <string>

#include "app/app.h"
#include "app/application.h"
#include "app/config/game_config.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "figure.h"
#include "framework/serialize.h"
#include "shell/desktop.h"
#include "ui/windows/dialog_manager.h"

// Fills the member list with 200 employees through its response handler, then times the opening of
// the staff window and each of 30 page turns. Every time runs up to the end of a frame, which is
// one engine update and the drawing of its result, so it covers what the player waits for. The
// exit code comes from missedMarks.
int main() {
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}});
    loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
    loadTexts(std::filesystem::path(GAME_RESOURCES) / "data/lang");
    DesktopShell shell({});
    Application application(shell, {.messages = *proto::load(GAME_RESOURCES)});
    UILayerInit::getInstance().InitLayer(engine::stage().scene());

    Value staff = Value::table();
    const auto kinds = vexa_table_employee::get_all_data();
    // i goes round the table, but the list grows only on rows with tp 1, so at least one such row
    // has to exist. The star follows the row: i = 59 gives 60, i = 60 gives 1 again.
    for (std::size_t i = 0; staff.size() < 200; i = (i + 1) % kinds.size()) {
        if (kinds[i].tp == 1)
            staff.set(std::to_string(staff.size() + 1), {{"id", kinds[i].id}, {"star", 1 + i % 60}});
    }
    ModelPlayerMemberInfo::getInstance().get_memberlist_resp({{"rt", serialize(staff)}});

    engine::Canvas canvas;
    const auto frame = [&] {
        engine.frame(1.0 / 60);
        canvas.begin(960, 640, 1);
        engine.draw(canvas);
    };
    auto& windows = DialogManager::getInstance();
    // The game has written something before.
    windows.SetDialogVisible(DialogId::SETTING, true);
    // Without a frame here the settings would never be drawn, and first-time costs would fall into
    // the measured time.
    frame();
    windows.SetDialogVisible(DialogId::SETTING, false);
    const auto start = Stopwatch::now();
    windows.SetDialogVisible(DialogId::DOCTOR, true);
    frame();
    figure("200 staff: their window is open and drawn after", milliseconds(start), "ms", 50);
    auto& next = engine::widget<engine::Button>(engine::stage().scene(), "next");
    double slowest = 0;
    for (int page = 0; page < 30; ++page) {
        const auto turned = Stopwatch::now();
        next.click();
        frame();
        slowest = std::max(slowest, milliseconds(turned));
    }
    figure("  the slowest of 30 pages", slowest, "ms", 16);
    return missedMarks();
}
