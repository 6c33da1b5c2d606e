/*
 * Draws the members' home page: the union's progress to its next level, what the levels bring, and
 * the player's own contribution and keys. The constructor wires buttons and listeners, then draws
 * once. Later a change of the union redraws the whole page, and a change of the player's
 * contribution or keys just the player's part. The buttons for the givers and the log send a
 * request; the panel opens when the answer fires its listener.
 */
#include "ui/unions/home_page.h"

#include <algorithm>
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_mgr.h"
#include "app/views/greetings.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/help/window_help.h"
#include "ui/unions/home_panels.h"
#include "ui/unions/key_boxes.h"
#include "ui/unions/union_signs.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/union_home.layout";

// What each level is worth to the members: its text and sign, its place in UnionLevelRow, and how it is
// counted.
enum class Perk { more, number, percent };
// The order is that of the rows on the page, while place is the index into the perks of a
// UnionLevelRow. The two differ: the third row reads index 3, the fourth index 2.
constexpr struct {
    int words;
    const char* sign;
    std::size_t place;
    Perk kind;
} perks[] = {{631556, "patient", 0, Perk::more}, {631557, "ambulance", 1, Perk::more},
             {631558, "warning", 3, Perk::more}, {631559, "helicopter", 2, Perk::number},
             {631560, "wheel", 4, Perk::number}, {631561, "cross", 5, Perk::percent}};
constexpr int level_of_union = 631538;

// A plain number stays as it is, such as 5; the other kinds get a plus before them, such as +5.
std::string figure(Perk kind, int value) {
    if (kind == Perk::number) return formatNumber(value);
    return "+" + (kind == Perk::percent ? asPercent(value) : formatNumber(value));
}

UnionGifts& gifts() {
    return UnionGifts::getInstance();
}

const UnionRecord& home() {
    return UnionMgr::getInstance().getUnionInfo();
}

// Needs a union whose level is in the table. showAll() checks that there is a union before it
// calls the methods that use this.
const UnionLevelRow& levelRow() {
    return *UnionLevelRow::get(home().level);
}

// The last level has no needs that could be met.
const UnionLevelRow* nextLevel() {
    // Null after the last level; the progress bars and the buttons to donate and upgrade are
    // hidden on that sign.
    return UnionLevelRow::get(home().level + 1);
}

}  // namespace

UnionHomePage::UnionHomePage(Panel& page, UnionPages& pages) : page_(page), window_(pages.window()) {
    constexpr int how_to_give = 631547, lines = 6;
    widget<Button>(page, "donate").onClick([this] { askForDonation(window_); });
    widget<Button>(page, "upgrade").onClick([] { gifts().upgrade(); });
    widget<Button>(page, "givers").onClick([] { gifts().askForGivers(); });
    widget<Button>(page, "log").onClick([] { gifts().askForLog(); });
    widget<Button>(page, "boxes").onClick([this] { showKeyBoxes(window_); });
    widget<Button>(page, "quests").onClick([] { openWindow(DialogId::union_quests); });
    // Six texts follow one another from 631547: the first is passed by itself at the end, the
    // other five as a start, 631548, and a count.
    explainWith(widget<Button>(page, "about"), how_to_give + 1, lines - 1, how_to_give);
    for (const auto& [mark, points] : {std::pair{"silver", silver_key_score}, {"gold", gold_key_score}}) {
        auto& key = widget<Button>(page, mark);
        widget<Label>(key, "points").setText(std::to_string(points));
        key.onClick([] {
            constexpr int after_the_race = 631545;
            if (home().race.runs) toast(after_the_race);
        });
    }
    listening_.push_back(UnionMgr::getInstance().changed.listen([this] { showAll(); }));
    listening_.push_back(gifts().givers.listen([this](const auto& all) { showGivers(window_, all); }));
    listening_.push_back(gifts().log.listen([this](const UnionGifts::Log& log) { showLog(window_, log); }));
    for (const HospitalKey key : {HospitalKey::union_contribution, HospitalKey::union_keys_1,
                                  HospitalKey::union_keys_2, HospitalKey::union_keys_3}) {
        listening_.push_back(
            HospitalInfo::getInstance().listen(key, [this](std::int64_t, int) { showOwn(); }));
    }
    // The keys stand here.
    Greetings::getInstance().drop(Greeting::union_key);
    // The listeners for the keys stand by now, so counts that change through this call reach
    // showOwn().
    gifts().collectKeys();
    showAll();
}

void UnionHomePage::asked(const std::any&, const std::any&) {
    showKeyBoxes(window_);
}

void UnionHomePage::showAll() {
    // The player has just left.
    if (!home().exists()) return;
    showUnion();
    showPerks();
    showOwn();
}

// --- The union

void UnionHomePage::showUnion() {
    showBadge(*page_.find("badge"), home().badge);
    widget<Label>(page_, "name").setText(shownText(home().name));
    widget<Label>(page_, "level").setText(fillText(level_of_union, std::to_string(home().level)));
    // Each pair is what the union has and what its level asks for. With full experience and 80 of
    // 100 gems, a player of sufficient level can donate, but nobody can upgrade; once the last 20
    // are given, it is the other way round.
    const Tally experience = {home().cur_exp, levelRow().exp}, gems = {home().cur_gold, levelRow().diamond};
    for (const auto& [name, tally] : {std::pair{"experience", experience}, {"gems", gems}}) {
        auto& towards = widget<Panel>(page_, name);
        towards.setVisible(nextLevel());
        showProgress(widget<Panel>(towards, "share"), tally);
    }
    auto& donate = widget<Button>(page_, "donate");
    donate.setVisible(nextLevel());
    donate.setEnabled(HospitalInfo::getInstance().getLevel() >= union_founding_level && !gems.isFull());
    auto& upgrade = widget<Button>(page_, "upgrade");
    upgrade.setVisible(nextLevel());
    upgrade.setEnabled(experience.isFull() && gems.isFull());
}

void UnionHomePage::showPerks() {
    constexpr int next_level = 631555;
    auto& title = widget<Label>(page_, "next_level");
    title.setVisible(nextLevel());
    title.setText(fillText(next_level, std::to_string(home().level + 1)));
    auto& rows = widget<Panel>(page_, "perks");
    rows.removeChildren();
    for (const auto& [words, sign, place, kind] : perks) {
        // What a later level brings says which one.
        const auto has_it = [place = place](const UnionLevelRow& row) { return row.perks[place] > 0; };
        // The first row with a value above 0 tells which level brings the perk. A perk that no
        // level brings is left out.
        const auto first = std::ranges::find_if(UnionLevelRow::all(), has_it);
        if (first == UnionLevelRow::all().end()) continue;
        const bool is_ahead = first->id > home().level;
        auto& row = rows.adopt(engine::makeFromLayout(layout, is_ahead ? "perk_ahead" : "perk"));
        // In a union of level 3, a perk that starts at level 5 shows that level's value and
        // number. A perk already held shows its present value, and a greater one to come beside
        // it: 4 now and 6 next give "+6" for Perk::more. On the last level next equals now, so
        // that label stays empty.
        const int now = (is_ahead ? *first : levelRow()).perks[place],
                  next = nextLevel() ? nextLevel()->perks[place] : now;
        widget<engine::Sprite>(row, "sign").setImage("kit/icon_" + std::string(sign) + ".png");
        widget<Label>(row, "words").setText(fillText(words, now));
        widget<Label>(row, "next")
            .setText(is_ahead     ? fillText(level_of_union, std::to_string(first->id))
                     : next > now ? figure(kind, next)
                                  : "");
    }
    page_.arrange();
}

// --- The player

void UnionHomePage::showOwn() {
    constexpr int given = 631541, towards_next = 631542, race_points = 631544;
    const auto contribution = HospitalInfo::getInstance().held(HospitalKey::union_contribution);
    const auto& grade = MemberGradeRow::of(contribution);
    showGrade(page_, contribution);
    widget<Label>(page_, "given").setText(fillText(given, formatNumber(contribution)));
    // Addresses are compared, so of() has to hand out a row of this same table. The highest grade
    // has no further goal and shows "-" with a full bar; below it, 300 of 500 fills 60 percent.
    const bool is_highest = &grade == &MemberGradeRow::all().back();
    widget<Label>(page_, "next_grade")
        .setText(fillText(towards_next,
                          formatNumber(contribution) + "/" + (is_highest ? "-" : formatNumber(grade.exp))));

    widget<engine::Bar>(page_, "grade_bar")
        .setPercent(is_highest ? 100 : Tally{contribution, grade.exp}.percent());

    const int points = home().race.points;
    widget<Label>(page_, "week").setText(fillText(race_points, formatNumber(points)));
    // Points beyond the gold key's score are cut off, so that the bar ends at 100. If that score
    // were 200, 150 points would give 75.
    widget<engine::Bar>(page_, "points")
        .setPercent(100.f * static_cast<float>(std::min(points, gold_key_score)) / gold_key_score);
    // A key not yet reached is dimmed, but can still be tapped for its hint.
    widget<Button>(page_, "silver").setOpacity(points >= silver_key_score ? 255 : 130);
    widget<Button>(page_, "gold").setOpacity(points >= gold_key_score ? 255 : 130);
    int keys = 0;
    for (int box = 1; box <= union_boxes; ++box) keys += UnionGifts::keysFor(box);
    widget<Label>(page_, "keys").setText(std::to_string(keys));
    page_.arrange();
}
