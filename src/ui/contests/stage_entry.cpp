/*
 * Opens the window in which a player weighs up a stage before playing it. showStageEntry() fills
 * in what is known at once and ties listeners to the window for what arrives or changes later: the
 * usual earnings, the ranks and the tries left. The start button leads through start() to payment,
 * then to the closing doors, and behind them the map closes and StageMgr starts the stage. The
 * window also goes when a stage begins by any other way.
 */
#include "ui/contests/stage_entry.h"

#include <array>
#include <string>
#include <vector>

#include "app/config/layers.h"
#include "app/contests/busy.h"
#include "app/contests/stage_mgr.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/ui_layers.h"
#include "data/hospital_name.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/contests/stage_doors.h"
#include "ui/contests/stage_map.h"
#include "ui/contests/stage_payment.h"
#include "ui/contests/stage_words.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int above_the_map = 6;
constexpr int unranked = 605025;

// What the stage is about; but nobody should take on patients for whom there is no room.
void describe(Label& description, const StageRow& stage) {
    description.setText(getlang(stage.desc));
    // The first obstacle found replaces the description and ends the search. A kind without a row
    // counts as no obstacle.
    for (const int kind : stage.p) {
        const auto* const patient = PatientRow::get(kind);
        const std::string obstacle = patient ? obstacleToCure(patient->disease) : "";
        if (obstacle.empty()) continue;
        description.setText(obstacle);
        description.setColor(ink::lack);
        return;
    }
}

void showPrizes(Panel& window, const StageRow& stage) {
    constexpr std::array names = {"one", "two", "three"};
    for (int stars = 1; stars <= 3; ++stars) {
        // Stars count from 1, while names and time limits count from 0.
        const auto place = static_cast<std::size_t>(stars) - 1;
        Panel& prize = widget<Panel>(window, names.at(place));
        widget<Label>(prize, "time").setText("≤ " + formatTime(stage.time.at(place), true));
        // The prize depends on the hospital's level and on the stars already held for this stage,
        // so it can differ between players.
        showPrize(prize, stage, stars,
                  stage.prize(stars, HospitalInfo::getInstance().getLevel(),
                              StageMgr::getInstance().starsOf(stage.id)));
    }
}

// The day's own patients are away meanwhile: whoever plays as others do weighs it by this.
void showUsual(Panel& usual, const StageRow& stage) {
    constexpr int stay_away = 692280;
    constexpr double an_hour = 3600;
    const hospital::Hour* const hour = Foresight::getInstance().hours().usual();
    usual.setVisible(hour);
    // Without an estimate the panel is hidden and one is asked for; the found signal brings
    // showStageEntry()'s listener back here.
    if (!hour) return Foresight::getInstance().hurry();
    // The limit for two stars serves as the length of the stage.
    const int seconds = stage.time[1];
    widget<Label>(usual, "words").setText(fillText(stay_away, formatTime(seconds, true)));
    const auto bring = [&](const char* name, int item, double in_an_hour) {
        engine::Node& shown = *usual.find(name);
        showGoods(shown, item, 1);
        // The hourly amount is scaled to the stage's length: 1200 coins an hour over 300 seconds
        // make 100.
        widget<Label>(shown, "amount").setText(roughNumber(in_an_hour * seconds / an_hour));
    };
    bring("coins", money_item, hour->coins);
    bring("lesson", experience_item, learnedInAnHour());
}

void showRecords(Panel& window, const StageMgr::Ranks& ranks) {
    Panel& list = addPopup(window, "ui/ui/challenge_ui_1.layout", 2);
    closeAnywhere(list);
    const auto places = widget<Panel>(list, "places").children();
    // The layout decides how many places there are. Rows without a record are emptied, and records
    // beyond the last row are not shown.
    for (std::size_t i = 0; i < places.size(); ++i) {
        const bool taken = i < ranks.first.size();
        widget<Label>(*places[i], "name").setText(taken ? nameOfHospital(ranks.first[i].name) : "");
        widget<Label>(*places[i], "time").setText(taken ? formatTime(ranks.first[i].seconds, true) : "");
    }
}

void start(Panel& window, int step) {
    // Whoever has forgotten the one that runs is back there, and reads it.
    if (isBusy({Busy::stage})) {
        // Both the entry window and the map are taken away, so that the running stage can be seen
        // again; nothing is paid.
        window.parent()->remove();
        return StageMap::getInstance().close();
    }
    payForStage([window = engine::Handle<Panel>(window), step](bool with_ticket) {
        if (window) window->parent()->remove();
        // The change runs only once the doors are shut, so the agreed price is read now, carried
        // along, and agreed to again right before startStage().
        changeBehindDoors([step, with_ticket, agreed = agreedPrice()] {
            StageMap::getInstance().close();
            agreeTo(agreed);
            StageMgr::getInstance().startStage(step, with_ticket);
        });
    });
}

}  // namespace

// The stage has to outlive the window, because show_usual keeps a reference to it. The handlers
// that need no more than the id copy it.
void showStageEntry(const StageRow& stage) {
    auto& player = StageMgr::getInstance();
    Panel& window =
        addPopup(*UILayers::getInstance().getLayer(window_layer), "ui/ui/challenge_ui.layout", above_the_map);
    const std::string number = std::to_string(stage.id);
    widget<Label>(window, "title").setText(getlang(stage.name));
    widget<Sprite>(window, "picture").setImage("stage/challenge_pic_" + number + ".png");
    describe(widget<Label>(window, "description"), stage);
    widget<Label>(widget<Panel>(window, "one_goal"), "words").setText(goalWords(stage, 0));
    widget<Label>(widget<Panel>(window, "other_goal"), "words").setText(goalWords(stage, 1));
    window.find("sleepers")->setVisible(stage.nods > 0);
    showPrizes(window, stage);
    const auto show_usual = [&usual = widget<Panel>(window, "usual"), &stage] { showUsual(usual, stage); };
    // Called once by hand for what is already known, then again whenever foresight has found
    // something.
    show_usual();
    window.own(Foresight::getInstance().found.listen(show_usual));

    const int best = player.bestTime(stage.id);
    // A best time of zero means that the stage has none yet.
    widget<Label>(widget<Panel>(window, "best"), "value").setText(best ? formatTime(best, true) : "-");
    widget<Label>(widget<Panel>(window, "rank"), "value").setText("");
    auto& records = widget<Button>(window, "records");
    // Stays disabled until ranks for this stage arrive, as there is nothing to list before.
    records.setEnabled(false);
    window.own(player.ranked.listen([&window, &records, step = stage.id](const StageMgr::Ranks& ranks) {
        // The signal is shared by all stages, so an answer for another one, perhaps asked for by
        // an earlier window, must not fill this one.
        if (ranks.step != step) return;
        widget<Label>(widget<Panel>(window, "rank"), "value")
            .setText(ranks.own > 0 ? std::to_string(ranks.own) : std::string(getlang(unranked)));
        records.setEnabled(true);
        // The ranks are copied into the handler, since the reference is good only during the
        // signal.
        records.onClick([&window, ranks] { showRecords(window, ranks); });
    }));
    // Asked only after the listener is in place, so that even an immediate answer is heard.
    player.askForRanks(stage.id);

    auto& begin = widget<Button>(window, "start");
    const auto show_tries = [&player, &begin] {
        widget<Label>(begin, "tries")
            .setText(std::to_string(player.triesLeft()) + "/" + std::to_string(free_stage_tries));
    };
    // Shown at once and again with each change, so that the count stays right while the window is
    // open.
    show_tries();
    window.own(player.tries_changed.listen(show_tries));
    // Whatever began the stage, the window goes. The handle in start() allows for its being gone
    // before payment calls back.
    window.own(player.began.listen([&window] { window.parent()->remove(); }));
    begin.onClick([&window, step = stage.id] { start(window, step); });
    window.arrange();
}
