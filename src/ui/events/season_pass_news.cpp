/*
 * Starts the season pass and brings its news to the map. begin() hangs a sign on the building,
 * registers showComplete() for finished quests and looks once a second whether the sign and the
 * reminder still have a cause; remind() asks for the reminder itself. Building, plate and reminder
 * all lead to pass().visit(), and what waits is read from SeasonPass each time, with no copy kept
 * here.
 */
#include "ui/events/season_pass_news.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/events/season_pass.h"
#include "app/map/objects_loader.h"
#include "app/views/attention.h"
#include "app/views/greetings.h"
#include "app/views/heralds.h"
#include "data/day.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/store.h"
#include "ui/windows/news_plate.h"

using engine::widget;

namespace {

SeasonPass& pass() {
    return SeasonPass::getInstance();
}

// Something to be had for a tap.
bool hasGifts() {
    return pass().claimable() > 0 || std::ranges::any_of(pass().quests(), &PassQuest::is_finished);
}

}  // namespace

void SeasonPassNews::begin() {
    pass().begin();
    // Without the building sign_ stays empty, and showSign() does nothing.
    if (EntryBuilding* const building = ObjectsLoader::getInstance().building("superpass")) {
        building->onTap([] { pass().visit(); });
        sign_ = building->addSign("dailylogin/present_waits.png",
                                  {building->size().width / 2, building->size().height - 8});
    }
    showing_ = Attention::getInstance().show(News::pass, showComplete);
    ticking_ = engine::scheduler().every(1, [this] {
        // The reminder may wait its turn while the player collects the last gift or the season
        // ends, and then has nothing left to warn of.
        if (!hasGifts() || !pass().getTimeLeft()) Greetings::getInstance().drop(Greeting::pass_ends);
        showSign();
    });
}

void SeasonPassNews::remind() {
    constexpr int title = 681103, words = 632567, show_me = 630608;
    constexpr std::int64_t day = seconds_a_day;
    const std::string key = app().player_id + "_pass_reminder";
    const auto today = app().server_time / day;
    // The store keeps the day on which it was last shown, so a second call on that day ends here;
    // exactly three days left still counts.
    if (!pass().isOpen() || !hasGifts() || pass().getTimeLeft() > 3 * day ||
        engine::store().integer(key) == today)
        return;
    Greetings::getInstance().add(Greeting::pass_ends, [key, today] {
        engine::store().setInteger(key, today);
        engine::store().flush();
        // Part of a day counts as a whole one: one second left gives 1, two days and a second give
        // 3.
        ConfirmBox::show(*app().cur_scene,
                         {.title = std::string(getlang(title)),
                          .text = fillText(words, (pass().getTimeLeft() + day - 1) / day),
                          .choices = {{std::string(getlang(show_me)), [] { pass().visit(); }}},
                          .centered = false});
    });
}

void SeasonPassNews::showSign() {
    if (!sign_) return;
    Heralds::getInstance().show(Herald::season_pass, *sign_, app().isMyCity && pass().isOpen() && hasGifts());
}

engine::Node* SeasonPassNews::showComplete(int id) {
    // What was collected meanwhile is no news, nor is what counted for the last season.
    const auto* const quest = PassQuestRow::get(id);
    // Rows are compared by address: a quest matches when it points to the very row that get()
    // returned.
    const bool waits = std::ranges::any_of(
        pass().quests(), [quest](const PassQuest& one) { return one.is_finished && one.kind == quest; });
    if (!waits || !pass().isOpen()) return nullptr;
    return raisePlate(
        "ui/pass_news.layout",
        [quest](engine::Panel& plate) {
            widget<engine::Sprite>(plate, "icon").setImage("superpass/" + std::string(quest->quest_img));
            widget<engine::Label>(plate, "words").setText(PassQuest{.kind = quest}.words());
            widget<engine::Label>(plate, "score").setText("+" + std::to_string(quest->quest_score));
        },
        [] { pass().visit(); });
}
