#include <regex>
#include <string>

#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "engine/widgets/label.h"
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

// The game stays open, with a window, while something ends for everybody. Then it shows what a fresh start
// does.
class TurningHour : public HospitalGame {
 protected:
    TurningHour() : HospitalGame(30) {}

    std::string wordsOf(int dialog) {
        openWindow(dialog);
        EXPECT_TRUE(until([&] { return DialogManager::getInstance().isOpen(dialog); })) << dialog;
        awaitAnswers();
        return read(dialog);
    }
    std::string read(int dialog) {
        EXPECT_TRUE(DialogManager::getInstance().isOpen(dialog)) << dialog;
        return wordsOn(engine::stage().scene());
    }
};

TEST_F(TurningHour, ShowsWhatAFreshStartShows) {
    constexpr double thursday = 1'700'697'600, season_ends = 1'706'486'400;
    const struct {
        const char* what;
        double hour;
        std::vector<int> windows;
    } ends[] = {{"a sale", thursday, {DialogId::CARVIEW}}};
    for (const auto& [what, hour, windows] : ends) {
        for (const int window : windows) {
            openAt(hour - 10);
            const std::string before = wordsOf(window);
            play(20);
            const std::string after = read(window);
            openAt(server_.now);
            EXPECT_EQ(after, wordsOf(window)) << what;
        }
    }
}

}  // namespace
