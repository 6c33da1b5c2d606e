/*
 * Shows the ranking of the unions in a race, with the own place beside it. The constructor wires
 * the buttons and timers, hides the card and asks UnionMatch for the ranking; when its ranked
 * signal fires, showAll rebuilds the rows, uncovers the card and ends with showOwnPlace. The
 * countdown runs apart from that, on a timer of its own. The view keeps no copy of the ranking:
 * each redraw reads UnionMatch and UnionMgr afresh, and just the click handlers of a row hold data
 * of their own.
 */
#include "ui/unions/rank_view.h"

#include <algorithm>
#include <array>
#include <string>

#include "app/app.h"
#include "app/unions/union_mgr.h"
#include "app/views/ink.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/union_ranking.layout";
constexpr std::array medals = {"kit/icon_medal_gold.png", "kit/icon_medal_silver.png",
                               "kit/icon_medal_bronze.png"};

UnionMatch& race() {
    return UnionMatch::getInstance();
}
const UnionRecord& own() {
    return UnionMgr::getInstance().getUnionInfo();
}

// Against the last race.
void showChange(engine::Node& row, const UnionMatch::Runner& entry) {
    // Without a place from before, the present one stands in for it, so the difference is 0 and
    // the union counts as unmoved. A smaller place is a better one: 7 before and 4 now gives 7 - 4
    // = 3, a rise.
    const int risen = entry.before.value_or(entry.place) - entry.place;
    auto& steps = widget<Label>(row, "steps");
    // A fall brings its minus sign from to_string, so a rise alone needs a sign added: 3 becomes
    // "+3", -2 stays "-2", and 0 leaves the label empty.
    steps.setText(risen ? (risen > 0 ? "+" : "") + std::to_string(risen) : "");
    steps.setColor(risen > 0 ? ink::gain : ink::lack);
    widget<Sprite>(row, "change")
        .setImage(risen > 0   ? "task/rank_change_up.png"
                  : risen < 0 ? "task/rank_change_down.png"
                              : "task/rank_change_stay.png");
}

// The best that the union has won; gold shines.
void showCup(engine::Node& row, const UnionMatch::Runner& entry) {
    constexpr std::array cups = {"golden_cup_", "silver_cup_", "copper_cup_"};
    // The counts stand in the same order as the pictures above, best first, so the first count
    // above zero is the best cup. Counts of 0, 2 and 5 give index 1, the silver one.
    const auto best = std::ranges::find_if(entry.cups, [](int number) { return number > 0; });
    row.find("cups")->setVisible(best != entry.cups.end());
    if (best == entry.cups.end()) return;
    const auto kind = static_cast<std::size_t>(best - entry.cups.begin());
    auto& cup = widget<Sprite>(row, "cup");
    const engine::Frames frames("task/cups", cups.at(kind));
    // The second of waiting at the end is the pause between two rounds when the gold cup repeats.
    // The other cups run through the sequence once.
    auto shine = engine::sequence(engine::animate(frames, 0.125), engine::wait(1));
    cup.run(kind == 0 ? engine::repeatForever(std::move(shine)) : std::move(shine));
}

}  // namespace

UnionRankView::UnionRankView(Panel& page, Panel& window) : page_(page), window_(window), details_(window) {
    showBadge(*widget<Panel>(page, "standing").find("badge"), own().badge);
    widget<Button>(page, "take").onClick([] { race().claimPlace(); });
    // Listening begins before askForRanking is called below, so the answer can't come unheard.
    ranked_ = race().ranked.listen([this] { showAll(); });
    page.every(1, [this] { showTime(); });
    constexpr double between_looks = 15;
    page.every(between_looks, [] { race().refreshRanking(); });
    // Fills the countdown now, without relying on when the timer first ticks.
    showTime();
    // Stays hidden until the first ranking is there; showAll uncovers it. Otherwise the player
    // would see an empty list and take it for the result.
    page.find("card")->setVisible(false);
    race().askForRanking();
}

void UnionRankView::showAll() {
    auto& list = widget<engine::List>(page_, "list");
    list.clear();
    for (const UnionMatch::Runner& entry : race().ranking()) list.addItem(makeRow(entry));
    list.arrange();
    constexpr int no_medals_yet = 695850, no_race = 609379;
    auto& nobody = widget<Label>(page_, "nobody");
    nobody.setVisible(race().ranking().empty());
    // The text is chosen even while the label is hidden, so it is right whenever the list turns
    // out empty: a race that runs has no medals yet, otherwise there is no race.
    nobody.setText(getlang(own().race.runs ? no_medals_yet : no_race));
    page_.find("card")->setVisible(true);
    showOwnPlace();
}

engine::NodePtr UnionRankView::makeRow(const UnionMatch::Runner& entry) {
    auto row = engine::makeFromLayout(layout, entry.isOwn() ? "own" : "other");
    // Places 1 to 3 show a medal, and from 4 on the number shows in its stead. Places have to
    // begin at 1, since the picture is found at place - 1.
    const bool has_medal = entry.place <= static_cast<int>(medals.size());
    row->find("medal")->setVisible(has_medal);
    row->find("place")->setVisible(!has_medal);
    if (has_medal) widget<Sprite>(*row, "medal").setImage(medals[static_cast<std::size_t>(entry.place) - 1]);
    widget<Label>(*row, "place").setText(std::to_string(entry.place));
    showChange(*row, entry);
    showBadge(*row->find("badge"), entry.badge);
    widget<Label>(*row, "name").setText(shownText(entry.name));
    showCup(*row, entry);
    // The handlers of the row take copies, the whole entry here and the id below: the ranking that
    // entry refers to may be replaced before anybody taps.
    widget<Button>(*row, "cups").onClick([this, entry] { showCups(entry); });
    widget<Label>(*row, "medals").setText(formatNumber(entry.medals));
    // The cast isn't checked, so the root of both templates, "own" and "other", has to be a
    // Button.
    static_cast<Button&>(*row).onClick([this, id = entry.union_id] { details_.show(id); });
    return row;
}

void UnionRankView::showOwnPlace() {
    constexpr std::array words = {609376, 609377, 609378};
    constexpr int other_place = 609476, take = 609114, taken = 603103;
    const auto& [place, gems, is_claimed] = race().ownPlace();
    // Not for whoever has no share.
    const bool has_won = !own().race.runs && place && gems;
    // The two panels exclude each other: the claim shows when no race runs and there are both a
    // place and gems, and the standing shows in all other cases.
    page_.find("standing")->setVisible(!has_won);
    page_.find("claim")->setVisible(has_won);
    widget<Label>(widget<Panel>(page_, "standing"), "place").setText(place ? std::to_string(*place) : "-");
    if (!has_won) return;
    // The place is known to exist from here on, as has_won asks for it. Place 2 takes the second
    // of the words and the picture numbered 2; place 7 takes the "4to10" picture and a text with
    // the 7 filled in.
    const bool on_the_podium = *place <= static_cast<int>(words.size());
    widget<Sprite>(page_, "prize")
        .setImage("task/rank_claim_no_" + (on_the_podium ? std::to_string(*place) : "4to10") + ".png");
    widget<Label>(page_, "words")
        .setText(on_the_podium ? std::string(getlang(words[static_cast<std::size_t>(*place) - 1]))
                               : fillText(other_place, std::to_string(*place)));
    widget<Label>(page_, "gems").setText("+" + std::to_string(gems));
    auto& button = widget<Button>(page_, "take");
    button.setText(getlang(is_claimed ? taken : take));
    button.setEnabled(!is_claimed);
    page_.arrange();
}

void UnionRankView::showTime() {
    constexpr int ends_in = 609373, no_race = 609379;
    // Never below zero, even when the server time has passed the end. A race that still counts as
    // running with 0 left shows the text for no race.
    const auto left = std::max<std::int64_t>(0, own().race.ends - app().server_time);
    widget<Label>(page_, "ends")
        .setText(own().race.runs && left ? fillText(ends_in, formatTime(left))
                                         : std::string(getlang(no_race)));
}

void UnionRankView::showCups(const UnionMatch::Runner& entry) {
    Panel& box = addPopup(window_, "ui/ui/union_cups.layout");
    widget<Label>(box, "name").setText(shownText(entry.name));
    constexpr std::array places = {"first", "second", "third"};
    // Relies on entry.cups being in the order of places: index 0 goes to "first", 1 to "second", 2
    // to "third".
    for (std::size_t place = 0; place < places.size(); ++place)
        widget<Label>(box, places[place]).setText(std::to_string(entry.cups[place]));
    closeAnywhere(box);
}
