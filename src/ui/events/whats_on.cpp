/*
 * Works out which recurring events are open to the player and tells of each edition once. today()
 * gathers them from their modules; tell() compares that with what it saw before, signals a change
 * and queues a greeting for each one the device doesn't remember yet. begin() has the modules'
 * signals call tell(), while found() marks as known whatever the player opens unprompted. What is
 * known is kept in the device's store by player and name, with the edition as its value.
 */
#include "ui/events/whats_on.h"

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/contests/busy.h"
#include "app/contests/tournament_mgr.h"
#include "app/events/bonus_days.h"
#include "app/events/event_purse.h"
#include "app/events/season_pass.h"
#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/map/entry_building.h"
#include "app/unions/union_mgr.h"
#include "app/views/greetings.h"
#include "app/views/open_while.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/tournament.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "ui/events/season_place.h"
#include "ui/windows/dialog_manager.h"
#include "ui/windows/popup.h"

using engine::Label;
using engine::widget;

namespace {

// It is over, but what was collected can still be spent.
constexpr int time_to_trade = 681116;

// Both are text ids: the title, and the words on the card of an event that runs.
struct Words {
    int title, why;
};

constexpr Words wordsFor(Season season) {
    switch (season) {
        case Season::summer:
            return {681109, 681110};
        case Season::easter:
            return {681107, 681108};
        case Season::mid_autumn:
            return {681111, 681112};
        case Season::party:
            return {630606, 630607};
        case Season::christmas:
            return {681113, 681114};
        case Season::red_packets:
            return {681115, 632231};
    }
    return {};
}

// Name and edition together tell two rounds of the same event apart, and tell() compares lists of
// these.
std::string nameOf(const WhatsOn::Occasion& occasion) {
    return occasion.name + occasion.edition;
}
std::vector<std::string> namesOf(const std::vector<WhatsOn::Occasion>& all) {
    std::vector<std::string> names;
    for (const WhatsOn::Occasion& occasion : all) names.push_back(nameOf(occasion));
    return names;
}

// The edition isn't part of the key, so a new round overwrites the old one and the store holds one
// entry per name and player.
std::string keyOf(const WhatsOn::Occasion& occasion) {
    return app().player_id + "_knows_" + occasion.name;
}

// The clocks of game and server are never quite the same.
std::string editionBy(std::int64_t end) {
    constexpr std::int64_t hour = 3600;
    // Rounds to the nearest hour, so ends worked out a few seconds apart give the same edition:
    // 7190 and 7210 both become 2.
    return std::to_string((end + hour / 2) / hour);
}

void remember(const WhatsOn::Occasion& occasion) {
    engine::store().setText(keyOf(occasion), occasion.edition);
    // Flushed at once, so that the player isn't told again if the game stops right after.
    engine::store().flush();
}

// A bubble introduces what has a building (ui/hud/new_function_bubbles.h).
bool isIntroduced(const WhatsOn::Occasion& occasion) {
    // A greeting of its own rules this out, even if the window has an entry on the map.
    return !occasion.greet && std::ranges::count(entryTypes(), occasion.window, &EntryType::dialog);
}

// Whether the player has still to hear of it.
bool isNews(const WhatsOn::Occasion& occasion) {
    const std::string known = engine::store().text(keyOf(occasion));
    // With something in the store, or without a building to introduce it, only the edition counts.
    // Otherwise this is the first meeting and the bubble does the telling, so the edition is noted
    // silently. Asking can therefore write to the store.
    if (!known.empty() || !isIntroduced(occasion)) return known != occasion.edition;
    remember(occasion);
    return false;
}

// The board of notices stands in every hospital.
std::function<void()> atHome(std::function<void()> open) {
    return [open = std::move(open)] {
        // Checked when the player taps, not when the occasion is made. The editor is asked about
        // first, so somebody who is editing gets no toast about being away from home.
        if (!isBusy({Busy::editor}) && isHomeOrTold()) open();
    };
}

WhatsOn::Occasion inWindow(const char* name, int title, int window, const char* picture, std::int64_t until) {
    return {name, editionBy(until), title, window, atHome([window] { openWindow(window); }), picture, until};
}

bool mayFight() {
    return HospitalInfo::getInstance().getLevel() >= tournament::from_level;
}

WhatsOn::Occasion matchUntil(std::int64_t until) {
    return inWindow("tournament", 609820, DialogId::tournament, "jjc/jjcrukou_start.png", until);
}
WhatsOn::Occasion raceUntil(std::int64_t until) {
    return inWindow("race", 609372, DialogId::union_quests, "task/task_building.png", until);
}
WhatsOn::Occasion passUntil(std::int64_t until) {
    auto pass = inWindow("pass", 681103, DialogId::season_pass, "superpass/super_entry.png", until);
    // The pass is entered through its own module instead of by opening the window directly; the
    // window id still serves found().
    pass.open = atHome([] { SeasonPass::getInstance().visit(); });
    return pass;
}

}  // namespace

// The list is built anew on each call, so callers compare names and editions instead of keeping
// references. Events of the year come first, then the tournament, the race and the pass.
std::vector<WhatsOn::Occasion> WhatsOn::today() {
    std::vector<Occasion> all;
    const Seasons& seasons = Seasons::getInstance();
    for (const Season season : all_seasons) {
        if (!isOfUse(season)) continue;
        const bool runs = seasons.runs(season);
        const auto ends =
            app().server_time + (runs ? seasons.secondsLeft(season) : seasons.secondsToSpend(season));
        // The suffix makes the time for spending an edition of its own, so a player who knew of
        // the running event is told once more when it is over.
        all.push_back({std::string(nameOf(season)), editionBy(ends) + (runs ? "" : " is over"),
                       runs ? wordsFor(season).title : time_to_trade, windowOf(season),
                       atHome([season] { openWindow(windowOf(season)); }), pictureOf(season), ends,
                       [season] { WhatsOn::getInstance().showCard(season); }});
    }
    const auto& arena = TournamentMgr::getInstance();
    if (arena.getIsMatchBegin() && mayFight())
        all.push_back(matchUntil(app().server_time + arena.getMatchOverTime()));
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    // The race gives its end as a point in time; the others give the seconds left, which are added
    // to the server's clock.
    if (own.exists() && own.race.runs && own.race.takes_part) all.push_back(raceUntil(own.race.ends));
    const SeasonPass& pass = SeasonPass::getInstance();
    if (pass.isOpen() && pass.getTimeLeft() > 0)
        all.push_back(passUntil(app().server_time + pass.getTimeLeft()));
    return all;
}

// Here until holds the beginning. An event of the year comes back without window or actions, as
// there is nothing to open yet, and an unknown name or one not meant for this player gives
// nothing.
std::optional<WhatsOn::Occasion> WhatsOn::later(std::string_view name, std::int64_t begins) {
    if (name == "tournament" && mayFight()) return matchUntil(begins);
    if (name == "race" && UnionMgr::getInstance().getUnionInfo().exists()) return raceUntil(begins);
    for (const Season season : all_seasons) {
        if (name == nameOf(season))
            return Occasion{.name = std::string(name),
                            .title = wordsFor(season).title,
                            .picture = pictureOf(season),
                            .until = begins};
    }
    return std::nullopt;
}

void WhatsOn::begin() {
    const auto look = [this] { tell(); };
    listening_.push_back(Seasons::getInstance().changed.listen(look));
    listening_.push_back(EventPurse::getInstance().changed.listen(look));
    listening_.push_back(TournamentMgr::getInstance().changed.listen(look));
    listening_.push_back(UnionMgr::getInstance().changed.listen(look));
    listening_.push_back(SeasonPass::getInstance().changed.listen(look));
    // The level is watched because it decides whether the tournament and the events of the year
    // are open at all.
    listening_.push_back(
        HospitalInfo::getInstance().listen(HospitalKey::level, [this](std::int64_t, int) { tell(); }));
    // Bonus days aren't in today(), so tell() wouldn't notice them; the signal is passed straight
    // on.
    listening_.push_back(BonusDays::getInstance().changed.listen([this] { changed(); }));
    listening_.push_back(DialogManager::getInstance().opened.listen([this](int window) { found(window); }));
    tell();
}

void WhatsOn::tell() {
    std::vector<Occasion> news = today();
    // The signal goes out only when the set itself differs, so the many signals that lead here
    // don't redraw anything needlessly.
    if (auto names = namesOf(news); names != on_) {
        on_ = std::move(names);
        changed();
    }
    std::erase_if(news, [](const Occasion& occasion) { return !isNews(occasion); });
    auto names = namesOf(news);
    // With the same news as before, the greetings already queued stay as they are. Otherwise all
    // of them are dropped and queued afresh, which also takes out those that are over or already
    // known.
    if (names == news_) return;
    news_ = std::move(names);
    auto& greetings = Greetings::getInstance();
    greetings.drop(Greeting::occasion);
    for (const Occasion& occasion : news) {
        greetings.add(Greeting::occasion, [this, occasion] {
            // The order matters. Once remembered, the occasion is no longer news when its window
            // opens and found() runs. Taking it out of news_ keeps that list equal to what the
            // next tell() works out, so the remaining greetings aren't queued again.
            remember(occasion);
            std::erase(news_, nameOf(occasion));
            occasion.greet ? occasion.greet() : occasion.open();
        });
    }
}

// Nobody is told of what they have found by themselves.
void WhatsOn::found(int window) {
    if (window == DialogId::notices || window == DialogId::events)
        Greetings::getInstance().drop(Greeting::activity);
    bool is_any = false;
    for (const Occasion& occasion : today()) {
        if (occasion.window != window || !isNews(occasion)) continue;
        remember(occasion);
        is_any = true;
    }
    // Telling again takes the greeting for what was just found out of the queue.
    if (is_any) tell();
}

void WhatsOn::showCard(Season season) {
    constexpr int shop_stays = 681117;
    constexpr float darkness = 177;
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    // A second card replaces the first. The handle holds the veil, the parent of the card, so
    // removing it takes both away.
    if (card_) card_->remove();
    engine::Panel& card = addPopup(*layer, "ui/ui/4th_1_ui.layout", 1, darkness);
    engine::Node& veil = *card.parent();
    card_ = veil;
    const Seasons& seasons = Seasons::getInstance();
    const auto [title, why] = wordsFor(season);
    const bool runs = seasons.runs(season);
    widget<engine::Sprite>(card, "banner").setImage("event/" + std::string(nameOf(season)) + "_banner.png");
    widget<Label>(card, "title").setText(getlang(runs ? title : time_to_trade));
    widget<Label>(card, "words")
        .setText(runs ? std::string(getlang(why))
                      : fillText(shop_stays, formatTime(seasons.secondsToSpend(season))));
    widget<engine::Button>(card, "shop").onClick([&veil, season] {
        openWindow(windowOf(season));
        veil.remove();
    });
    // The phase is captured as the card opens. When the event passes from running to spending, the
    // condition fails, as the words on the card would no longer be true.
    openWhile(veil, [season, phase = seasons.phase(season)] {
        return Seasons::getInstance().phase(season) == phase;
    });
}
