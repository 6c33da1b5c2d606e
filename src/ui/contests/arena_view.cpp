/*
 * Fills the tournament window from TournamentMgr and hands the player's choices back to it. The
 * constructor wires the buttons once; afterwards each changed signal redraws all tabs through
 * showAll(), and a timer redraws just the times every second. Scores, quests and ranks are not
 * copied into the view, so each method reads the manager's present state. Starting a door and
 * trying it again share two checks, for other activities and for the time left in the match, and a
 * new try must then be paid for.
 */
#include "ui/contests/arena_view.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/contests/tournament_mgr.h"
#include "app/controls/confirm_boxes.h"
#include "app/display.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/goods.h"
#include "app/views/offer_unless.h"
#include "app/views/open_while.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/tournament.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/contests/arena_facts.h"
#include "ui/contests/arena_help.h"
#include "ui/windows/set_out.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/jjc_ui.layout";
// Tabs count from 1, as do the doors and tiers below; the widget names are built from these
// numbers.
constexpr int tabs = 3;

TournamentMgr& arena() {
    return TournamentMgr::getInstance();
}

// In which the player fights, or has last fought.
int presentTier() {
    // The list of places and the zones use this tier, so between matches they still describe the
    // group that has finished. showTiers() marks info.tier instead.
    const TournamentInfo& info = arena().getTournamentInfo();
    return arena().getIsMatchBegin() ? info.tier : info.last_tier;
}

// The end of the match ends what goes on behind its doors: whoever comes so late is asked before the try, or
// the gems for another one, are gone.
void inTime(Panel& window, int door, std::function<void()> play) {
    constexpr int too_little_time = 697890, start = 502632;
    const int left = arena().getMatchOverTime(), takes = tournament::behind(door).seconds;
    // Exactly enough time counts as enough: with a door that takes 300 seconds, 300 left plays at
    // once and 299 asks first.
    if (left >= takes) return play();
    // The question comes with a condition, that the match has time left, since a yes after its end
    // would be of no use.
    openWhile(NoticeBox::show(window, fillText(too_little_time, formatTime(left), formatTime(takes)),
                              std::string(getlang(start)), std::move(play), {}, ConfirmBox::red),
              [] { return arena().getMatchOverTime() > 0; });
}

// There is no room for a hundred more: the player reads so before they pay for another try.
bool isBusyOtherwise() {
    // A tournament quest is not in this list. showDoor() deals with that case by hiding the start
    // buttons and giving the retry buttons a reason.
    return isBusy({Busy::editor, Busy::stage, Busy::emergency, Busy::summer, Busy::union_quest});
}

void open(Panel& window, int door) {
    if (isBusyOtherwise()) return;
    // The door is captured by value because the player may answer long after this function has
    // returned.
    inTime(window, door, [door] {
        arena().accept(door);
        closeWindow(DialogId::tournament);
    });
}

void playAgain(Panel& window, int door) {
    constexpr Price price{.gems = tournament::retry_price};
    if (isBusyOtherwise()) return;
    // The steps are nested so that gems go last: first the question about time, then the agreement
    // to the price, then afford(), and retry() only from its callback.
    inTime(window, door,
           agreeing(price, [door, price] { afford(price, [door](bool) { arena().retry(door); }); }));
}

void tellOfBoxes() {
    constexpr int first_to_come = 690102, next_at_second = 630702, next_at_third = 630703, best = 630704;
    const int score = arena().getTournamentInfo().score;
    // Tested from the highest threshold down, and a score equal to a threshold has reached it:
    // exactly boxes[1] points give the text about the third box.
    toast(score >= tournament::boxes[2]   ? best
          : score >= tournament::boxes[1] ? next_at_third
          : score >= tournament::boxes[0] ? next_at_second
                                          : first_to_come);
}

}  // namespace

TournamentView::TournamentView(Panel& window)
    : window_(window), tabs_(window, "tab", tabs, [this](int tab) { showViewByTag(tab); }) {
    widget<Sprite>(window, "sweeper").run(engine::loop("jjc/maintain", 1. / 12));
    widget<Button>(window, "help").onClick([&window] { TournamentHelpView::show(window); });
    widget<Button>(window, "box").onClick(tellOfBoxes);
    for (int door = 1; door <= static_cast<int>(tournament::doors.size()); ++door) {
        // The handlers are set once for each door, whatever its state; showDoor() later decides
        // which of the buttons can be seen.
        auto& card = widget<Panel>(window, "door" + std::to_string(door));
        widget<Button>(card, "start").onClick([&window, door] { open(window, door); });
        widget<Button>(card, "retry").onClick([&window, door] { playAgain(window, door); });
    }
    // Kept in a member because the listener captures this.
    changed_ = arena().changed.listen([this] { showAll(); });
    window.every(1, [this] { showTimes(); });
    constexpr double between_news = 60;
    window.every(between_news, [] { arena().askForNews(); });
    showViewByTag(1);
    // The window is first drawn from what the manager already knows, and only then is news asked
    // for; a later changed signal redraws it.
    showAll();
    arena().askForNews();
}

void TournamentView::showViewByTag(int tab) {
    tabs_.show(tab);
    // The other tabs are only hidden, not taken down, so showAll() can fill them whichever one is
    // in front.
    for (int other = 1; other <= tabs; ++other)
        window_.find("tab_" + std::to_string(other))->setVisible(other == tab);
}

void TournamentView::showAll() {
    showScore();
    showDoors();
    showTiers();
    showPlaces();
    showZones();
    showTimes();
}

// Runs every second and at the end of showAll(), so it only sets texts and visibility and builds
// no widgets.
void TournamentView::showTimes() {
    constexpr int not_yet = 630045, starts_in = 630046;
    const int left = arena().getMatchOverTime();
    // The server tells only some seconds later that it is over.
    const bool runs = arena().getIsMatchBegin() && left > 0;
    window_.find("match")->setVisible(runs);
    window_.find("pause")->setVisible(!runs);
    widget<Label>(window_, "clock").setText(formatTime(left));
    const int until_next = arena().getMatchBeginTime();
    // Zero means that no beginning is known or due, and leaves the label empty.
    widget<Label>(window_, "next").setText(until_next ? fillText(starts_in, formatTime(until_next)) : "");
    widget<Label>(window_, "time").setText(runs ? formatTime(left) : std::string(getlang(not_yet)));
    // No door stays open for longer than the match. There is room for one unit.
    constexpr int minute = 60;
    for (int door = 1; door <= static_cast<int>(tournament::doors.size()); ++door) {
        // The time is cut down to whole minutes unless it is shorter than one. A door of 600
        // seconds with 200 left in the match shows 200 - 20 = 180 seconds, but with 45 left it
        // shows all 45.
        const int open = std::min(left, tournament::behind(door).seconds);
        widget<Label>(*window_.find("door" + std::to_string(door)), "minutes")
            .setText(formatTime(open < minute ? open : open - open % minute));
    }
}

// --- The doors

void TournamentView::showScore() {
    // Capped, so that neither the progress bar nor the box on its track can run past the end.
    const int score = std::min(arena().getTournamentInfo().score, tournament::most_points);
    showProgress(widget<Panel>(window_, "points"), {.now = score, .needed = tournament::most_points});
    // The box waits where it can be won, and then goes along with the points.
    auto& track = widget<Panel>(window_, "track");
    auto& box = widget<Button>(track, "box");
    widget<Sprite>(box, "picture").setImage(boxFor(score));
    // The box stays pale until the score reaches the first threshold.
    box.setOpacity(score >= tournament::boxes[0] ? 255 : 150);
    // The score as a share of the track, but never less than the first box's share. If 100 were
    // the most points and 20 the first threshold, a score of 10 would give 0.2 and one of 50 would
    // give 0.5.
    const float along = static_cast<float>(std::max(score, tournament::boxes[0])) / tournament::most_points;
    constexpr float on_the_bar = 19;
    // Half the box's width is taken off to centre it on that share: 0.5 on a track 400 wide with a
    // box 60 wide gives an offset of 170.
    track.setSpot(box, {.horizontal = engine::Spot::Edge::low,
                        .vertical = engine::Spot::Edge::low,
                        .offset = {along * track.size().width - box.size().width / 2, on_the_bar}});
    track.arrange();
}

void TournamentView::showDoors() {
    for (int door = 1; door <= static_cast<int>(tournament::doors.size()); ++door) showDoor(door);
}

// Decides what a door's card offers from three facts: whether the door opens now, whether it was
// ever played, and whether a quest exists, behind this door or another.
void TournamentView::showDoor(int door) {
    const TournamentInfo& info = arena().getTournamentInfo();
    const auto& quest = arena().getQuestInfo();
    // Doors count from 1 but the table from 0; at() throws if the table has no entry for the door.
    const auto& tries = info.doors.at(static_cast<std::size_t>(door - 1));
    auto& card = widget<Panel>(window_, "door" + std::to_string(door));
    const bool opens = info.opens(door), runs = quest && quest->door == door;
    widget<Label>(card, "points").setText("+" + std::to_string(tournament::behind(door).points));
    card.find("best")->setVisible(tries.played > 0);
    widget<Label>(card, "score").setText(formatNumber(tries.score));
    constexpr int round_runs = 630105, another_first = 692500;
    // A door never played shows its lock when it is not its turn, and also when it is but a quest
    // is going on. With a quest behind door 2, an unplayed door 3 is locked, while door 1, already
    // played, keeps its retry button.
    card.find("lock")->setVisible(!tries.played && (!opens || quest));
    // Names the door before this one, so door 3 refers to door 2. A door locked merely by the
    // running quest gets no text here.
    widget<Label>(card, "first").setText(opens ? "" : fillText(another_first, door - 1));
    card.find("running")->setVisible(runs);
    card.find("start")->setVisible(opens && !quest);
    auto& retry = widget<Button>(card, "retry");
    // For doors already played that no longer open by themselves; the one being played shows its
    // running mark instead.
    retry.setVisible(!opens && tries.played && !runs);
    // While a quest exists the button gets the text that explains why not; 0 stands for no
    // obstacle.
    offerUnless(retry, quest ? round_runs : 0);
    showPrice(retry, {.gems = tournament::retry_price});
}

// --- The tiers

void TournamentView::showTiers() {
    // The lowest tier has no box, hence the null, which showTiers() tests before it builds a
    // picture's name. The order must follow the tiers.
    constexpr const char* boxes[tournament::tiers] = {nullptr, "silver", "gold", "platinum", "diamond"};
    const TournamentInfo& info = arena().getTournamentInfo();
    for (int tier = 1; tier <= tournament::tiers; ++tier) {
        auto& card = widget<Panel>(window_, "tier" + std::to_string(tier));
        const bool is_present = tier == info.tier;
        card.find("card")->setVisible(is_present);
        card.find("present")->setVisible(is_present);
        // The rewards need an entry for each tier, even an empty one, since at() throws when one
        // is lacking.
        const auto& goods = info.rewards.at(static_cast<std::size_t>(tier - 1));
        card.find("beginning")->setVisible(goods.empty());
        const char* const box = boxes[tier - 1];
        card.find("box")->setVisible(box);
        // Only the present tier of a player who has fought gets the picture ending in _c; the
        // others get _n.
        if (box)
            widget<Sprite>(card, "box")
                .setImage(std::string("jjc/jjc_1_") + box +
                          (is_present && info.has_fought ? "_c.png" : "_n.png"));
        auto& rewards = widget<Panel>(card, "rewards");
        // This runs again with every change, so the goods of the last time must go first or they
        // would pile up.
        rewards.removeChildren();
        for (const TournamentReward& reward : goods) {
            engine::Node& thing = rewards.adopt(makeGoods(reward.item, reward.num));
            thing.setScale(0.83f);
        }
        card.arrange();
    }
}

// --- The group

void TournamentView::showPlaces() {
    auto& list = widget<engine::List>(window_, "places");
    const auto& ranks = arena().getRankInfo();
    const auto own = std::ranges::find_if(ranks, &TournamentRankEntry::isOwn);
    // Must be read before clear(), after which the list would look new every time.
    const bool is_new = !list.content().childCount();
    list.clear();
    for (const TournamentRankEntry& entry : ranks) addPlace(entry);
    list.arrange();
    window_.find("no_places")->setVisible(ranks.empty());
    // The player sees first who is next to them.
    constexpr float row = 68, rows_above = 3;
    // Scrolls only when the list held no rows before, so a later change does not pull the player
    // away from where they are reading. Index 10 gives 68 * (10 - 3) = 476, which leaves three
    // rows above the player's own.
    if (is_new && own != ranks.end())
        list.scrollTo({0, row * (static_cast<float>(own - ranks.begin()) - rows_above)});
}

void TournamentView::addPlace(const TournamentRankEntry& entry) {
    constexpr int level = 630032, medals = 3;
    const int tier = presentTier();
    // The tier matters as well as the rank: in the last tier no row is marked as rising, and in
    // the first none as falling.
    const bool rises = entry.rank <= tournament::last_who_rises && tier < tournament::tiers,
               falls = entry.rank >= tournament::first_who_falls && tier > 1;
    // The player's own row keeps its own look even where it would rise or fall. The four names are
    // parts of the window's layout file.
    const char* const kind = entry.isOwn() ? "own" : rises ? "rises" : falls ? "falls" : "stays";
    auto row = engine::makeFromLayout(layout, kind);
    const bool has_medal = entry.rank <= medals;
    auto& medal = widget<Sprite>(*row, "medal");
    medal.setVisible(has_medal);
    // Ranks 1 to 3 get a medal in place of the number, and there is a picture only for these.
    if (has_medal) medal.setImage("jjc/jjc_3_jp" + std::to_string(entry.rank) + ".png");
    widget<Label>(*row, "rank").setText(has_medal ? "" : std::to_string(entry.rank));
    widget<Sprite>(*row, "picture").setImage(headPicture(entry.head));
    widget<Label>(*row, "name").setText(nameOfHospital(entry.name));
    widget<Label>(*row, "level").setText(fillText(level, entry.level));
    widget<Label>(*row, "score").setText(formatNumber(entry.score));
    if (!entry.isOwn()) {
        // The pid and the name are copied into the handlers, as the entry is only borrowed for
        // this call. The own row gets no handlers.
        widget<Button>(*row, "face").onClick([pid = entry.pid] { openWindow(DialogId::player, pid); });
        widget<Button>(*row, "visit").onClick([pid = entry.pid, name = entry.name] { setOut(pid, name); });
    }
    // The list is not arranged here; showPlaces() does that once, after the last row.
    widget<engine::List>(window_, "places").addItem(std::move(row));
}

// Nobody rises above the last tier, or falls below the first.
void TournamentView::showZones() {
    constexpr int my_rank = 630030;
    const int tier = presentTier();
    widget<Sprite>(*window_.find("tab_3"), "shield").setImage(shieldOf(tier, true));
    widget<Label>(window_, "cup").setText(getlang(matchOfTier(tier)));
    // These two bounds split the group into three zones. In a group of 100 where 20 rise and
    // falling starts at 81, they are 20 and 80, giving 1-20, 21-80 and 81-100. In the last tier
    // risen is 0, and in the first safe is the whole group, which leaves the rising or the falling
    // zone empty.
    const int risen = tier < tournament::tiers ? tournament::last_who_rises : 0,
              safe = tier > 1 ? tournament::first_who_falls - 1 : tournament::places_in_a_group;
    const auto show = [this](const char* name, int leads_to, int first, int last) {
        engine::Node& zone = *window_.find(name);
        zone.setVisible(first <= last);
        // Leaves before the shield is looked up: for an empty zone leads_to is a tier below the
        // first or above the last.
        if (first > last) return;
        widget<Sprite>(zone, "shield").setImage(shieldOf(leads_to));
        widget<Label>(zone, "ranks").setText(std::to_string(first) + "-" + std::to_string(last));
    };
    show("rising", tier + 1, 1, risen);
    show("staying", tier, risen + 1, safe);
    show("falling", tier - 1, safe + 1, tournament::places_in_a_group);
    const auto& ranks = arena().getRankInfo();
    const auto own = std::ranges::find_if(ranks, &TournamentRankEntry::isOwn);
    // A player who is not among the ranks reads dashes.
    widget<Label>(window_, "rank_of_own")
        .setText(fillText(my_rank, own == ranks.end() ? "--" : std::to_string(own->rank)));
}
