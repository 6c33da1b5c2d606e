#include <regex>
#include <string>

#include "app/config/dialog_id.h"
#include "app/events/super_pass.h"
#include "app/offers/sales.h"
#include "app/views/windows.h"
#include "data/perks.h"
#include "engine/sprite.h"
#include "hospital_game.h"
#include "ui/windows/dialog_manager.h"

namespace {

// All that can be read there, but for what counts the seconds.
std::string wordsOn(const engine::Node& node) {
    if (!node.visible()) return "";
    std::string words;
    if (const auto* const label = dynamic_cast<const engine::Label*>(&node))
        words = std::regex_replace(label->text(), std::regex("[0-9]+:[0-9:]+|[0-9]+ s"), "-") + "\n";
    for (const engine::Node* const child : node.children()) words += wordsOn(*child);
    return words;
}

void openCars() {
    openWindow(DialogId::car_park);
    engine::widget<engine::Button>(engine::stage().scene(), "tab3").click();
}
void openValuePacks() {
    Sales::getInstance().open(SalesTab::value);
}
void openPass() {
    SuperPass::getInstance().visit();
}

// The game stays open, and with it a window, while something ends for everybody. Then the window says what a
// fresh start does.
class TurningHour : public HospitalGame {
 protected:
    TurningHour() : HospitalGame(30) {}

    // When the next of them is over that fits.
    double endOf(server::Occasion occasion, int activity = 0) {
        const auto& almanac = server_.running.world().almanac;
        auto next = almanac.next(occasion, static_cast<std::int64_t>(server_.now));
        while (activity && next->activity != activity) next = almanac.next(occasion, next->begins);
        return static_cast<double>(next->ends);
    }
    static std::string read(int dialog, const char* part) {
        auto& windows = DialogManager::getInstance();
        return windows.isOpen(dialog) ? wordsOn(*find(part)) : "it has closed";
    }
};

TEST_F(TurningHour, ShowsWhatAFreshStartShows) {
    const struct {
        const char* what;
        double hour;
        int window;
        const char* part;
        void (*open)();
    } ends[] = {{"a sale of cars", endOf(server::Occasion::activity, perk::car_price), DialogId::car_park,
                 "dealer", openCars},
                {"a day", endOf(server::Occasion::race), DialogId::offers, "pages", openValuePacks},
                {"a season", endOf(server::Occasion::season_pass), DialogId::season_pass, "track", openPass}};
    for (const auto& [what, hour, window, part, open] : ends) {
        const auto show = [&, window = window, open = open] {
            play(1);
            open();
            EXPECT_TRUE(until([&] { return DialogManager::getInstance().isOpen(window); })) << what;
            awaitAnswers();
        };
        openAt(hour - 10);
        show();
        play(20);
        const std::string shown = read(window, part);
        openAt(server_.now);
        show();
        EXPECT_EQ(shown, read(window, part)) << what;
    }
}

}  // namespace
