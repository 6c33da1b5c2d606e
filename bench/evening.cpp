// A whole first evening, played by somebody who plays sensibly: how soon each level comes, what is earned,
// cured and lost, and how long there is nothing to do.
//
//     build/game/bench/bench_evening [MINUTES [DIR]]
//
// With a folder, the hospital stays there: build/game/hospital --data DIR goes on in it.
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "evening/newcomer.h"
#include "figure.h"
#include "start.h"

namespace {

bool click(const char* widget) {
    engine::Node* const node = engine::stage().scene().find(widget);
    if (!node || !node->shown()) return false;
    dynamic_cast<engine::Button&>(*node).click();
    return true;
}

void playEvening(const std::filesystem::path& folder, double minutes) {
    Options options;
    options.data = folder;
    options.language = "en";
    engine::Engine engine(
        {.resources = {GAME_RESOURCES, GAME_ART}, .data = folder, .date = 1'700'000'000, .seed = 1});
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage(options.language);
    engine.texts = [](int id) { return std::string(getlang(id)); };
    Game game(options);

    std::optional<Newcomer> newcomer;
    bool started = false;
    double began = 0;
    int level = 1, said = 0;
    std::map<int, double> reached;
    const auto walk = [&] {
        const double minute = (engine::clock().now() - began) / 60;
        std::printf("%7.1f %6d %9lld %6d %5d  %s\n", minute, level,
                    static_cast<long long>(HospitalInfo::getInstance().GetMoney()), newcomer->cured,
                    newcomer->lost, newcomer->savesFor().c_str());
        std::fflush(stdout);
    };
    engine::RunSettings run;
    run.headless = true;
    run.waits = [&] { return game.busy(); };
    run.beside = [&] {
        game.update();
        if (!newcomer) {
            click("guest");
            started = started || click("play");
            if (!started || !app().login || !app().inMainScene) return;
            newcomer.emplace();
            began = engine::clock().now();
            run.seconds = began + minutes * 60;
            std::puts(" minute  level     coins  cured  lost  saves for");
        }
        newcomer->play();
        const double minute = (engine::clock().now() - began) / 60;
        if (const int now = HospitalInfo::getInstance().GetLevel(); now > level) {
            level = now;
            walk();
            reached[level] = minute;
        }
        if (minute >= said + 10) {
            said += 10;
            walk();
        }
    };
    const auto start = Stopwatch::now();
    engine::run(engine, run);
    for (const auto& [wanted, mark] : std::map<int, double>{{2, 3}, {5, 30}, {10, 240}}) {
        if (mark <= minutes)
            figure(("to level " + std::to_string(wanted)).c_str(),
                   reached.contains(wanted) ? reached[wanted] : minutes, "min", mark);
    }
    figure("longest time without anything to do", newcomer->longestWait() / 60, "min", 15);
    figure("how much faster than a player", minutes * 60'000 / milliseconds(start), "x");
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const bool stays = count > 2;
    const std::filesystem::path folder =
        stays ? words[2] : std::filesystem::temp_directory_path() / ("hospital-" + engine::randomHex(8));
    playEvening(folder, count > 1 ? std::atof(words[1]) : 240);
    if (!stays) std::filesystem::remove_all(folder);
    return missedMarks();
}
