/*
 * Fills three windows about research: the pages with a card for each line, the next level of one
 * line, and what a line treats. A card's buttons open the other two with its room type, from which
 * they look the line up again, and both have a button back to the list. The list is rebuilt whole
 * when research or hospital changes, and between that a timer touches just the running card.
 * Signs, gains, prices and diseases go through the shared helpers at the top.
 */
#include "ui/progress/research_view.h"

#include <algorithm>
#include <string>

#include "app/advisor/on_the_way.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/prices/price_button.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "hospital/cure_chance.h"
#include "ui/patients/disease_facts.h"
#include "ui/progress/research_building.h"
#include "ui/rooms/research_lines.h"
#include "ui/windows/figures.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/tabs.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;
using Line = Research::Line;

namespace {

constexpr const char *layout = "ui/ui/research_ui_1.layout", *pieces = "ui/ui/research_ui_item.layout";
constexpr std::size_t cards_on_page = 8;
constexpr int opens_at = 502200, top_for_now = 520429, top_of_all = 502399, level_text = 520428,
              next_level = 520427, faster = 642220;
constexpr int diseases_treated = 502421, new_diseases = 520425, can_be_treated = 697881,
              no_place_yet = 690653;

Research& research() {
    return Research::getInstance();
}

// Level 0 is a line not begun yet, which shows no level at all.
std::string levelText(const ResearchRow& level) {
    if (!level.level) return "";
    return std::string(getlang(level_text)) + std::to_string(level.level);
}

// The plate is emptied first, because a window can be asked for another line and would otherwise
// pile up plates.
void showSign(engine::Node& card, int room_type, bool pale) {
    auto& plate = widget<Panel>(card, "plate");
    plate.removeChildren();
    plate.adopt(engine::makeFromLayout(pieces, pale ? "grey" : plateOfLine(room_type)));
    widget<Sprite>(card, "sign").setImage(signOfLine(room_type, pale));
}

// With no hospital on show there is nobody to count, so the result is an empty one.
hospital::TreatedMore moreTreated(const ResearchRow& level) {
    const auto* const hospital = OnShow::getInstance().hospital();
    return hospital ? hospital::treatedMore(*hospital, level) : hospital::TreatedMore();
}

// By this, the lines that are open compare. Some levels cure nobody new, but everybody faster.
void showGain(Panel& gain, const ResearchRow& from, const ResearchRow& next) {
    const std::string treated = treatedText(moreTreated(next));
    // The rate counts in hundredths of a percent. From 500 to 750 is 250, shown as 2 percent; a
    // step below 100 comes to 0, and then the gain is hidden unless it treats more.
    const int less_time = (next.cd_rate - from.cd_rate) / 100;
    widget<Sprite>(gain, "what").setImage(treated.empty() ? "kit/icon_clock.png" : "kit/icon_heart.png");
    widget<Label>(gain, "much").setText(treated.empty() ? "-" + asPercent(less_time) : treated);
    gain.setVisible(!treated.empty() || less_time);
}

// One runs at a time: what the next costs matters when it can begin.
void showStart(Button& start, const ResearchRow& reached) {
    // While another research runs, the button names that one instead and gets a price of 0.
    constexpr int after = 690659;
    const auto* const running = research().getLevel();
    widget<Label>(start, "words").setText(running ? fillText(after, getlang(running->tech_name)) : "");
    showPrice(start, {.money = running ? 0 : reached.upgrade_money}, !running);
}

std::optional<Line> lineOf(const std::any& room_type) {
    // The pointer form of any_cast gives null instead of throwing for an empty value or another
    // type. The type has to be exactly int, so whoever opens these windows must pass the room type
    // as an int.
    const auto* const type = std::any_cast<int>(&room_type);
    return type ? research().line(*type) : std::nullopt;
}

// A 0 in the list is an empty place and no disease, so a list of zeros treats nothing, just as an
// empty one does.
bool treatsAnything(const ResearchRow& level) {
    return std::ranges::any_of(level.disease_all, [](int disease) { return disease != 0; });
}

void showTreated(Panel& window, const ResearchRow& level, const char* pattern) {
    auto& treated = widget<Panel>(window, "treated");
    treated.removeChildren();
    showDiseases(treated, level.disease_all, pattern);
}

void backToAll(Panel& window) {
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::research); });
}

}  // namespace

// --- All lines

ResearchView::ResearchView(Panel& window) : window_(window) {
    listening_.push_back(research().changed.listen([this] { show(); }));
    // Another level may open a line.
    keepUp(window, [this] { show(); });
    addDots(window, widget<engine::PageView>(window, "pages"));
    window.every(1, [this] { countDown(); });
    show();
}

void ResearchView::show() {
    auto& pages = widget<engine::PageView>(window_, "pages");
    // Read before the pages are removed, so that a rebuild does not throw the player back to the
    // first page.
    const int page = pages.page();
    pages.content().removeChildren();
    Panel* cards = nullptr;
    std::size_t shown = 0;
    const auto lines = research().lines();
    for (const Line& line : lines) {
        // A page begins at every eighth card. With 11 lines, card 0 opens a \"leaf\" and card 8 a
        // \"last_leaf\", as 3 are left. With 16, card 8 still has 8 to come and gets a full
        // \"leaf\".
        if (shown % cards_on_page == 0) {
            const char* const leaf = lines.size() - shown < cards_on_page ? "last_leaf" : "leaf";
            cards = &widget<Panel>(pages.addPage(engine::makeFromLayout(layout, leaf)), "cards");
        }
        cards->adopt(makeCard(line));
        ++shown;
    }
    pages.arrange();
    pages.showPage(page, 0);
    // The running card was just made anew. Without this it would wait for the next tick to get its
    // time.
    countDown();
    window_.arrange();
}

// Each state uses its own layout, and the early returns below follow from that: a running card
// leaves before lock, top and start are looked up, a closed one not begun leaves before top and
// start. A layout needs just the widgets its path reaches.
engine::NodePtr ResearchView::makeCard(const Line& line) {
    const ResearchRow& reached = *line.reached;
    const int room_type = reached.room_type;
    // A line can also be closed after some levels. It then keeps the common card and its coloured
    // sign.
    const bool not_begun = line.state == Line::State::closed && reached.level == 0;
    const char* pattern = "line";
    if (line.state == Line::State::running) pattern = "running_line";
    if (not_begun) pattern = "closed_line";
    auto card = engine::makeFromLayout(layout, pattern);
    card->setName(std::to_string(room_type));
    widget<Label>(*card, "name").setText(getlang(reached.tech_name));
    showSign(*card, room_type, not_begun);
    widget<Label>(*card, "level").setText(levelText(reached));
    widget<Button>(*card, "info").onClick([room_type] { openWindow(DialogId::research_info, room_type); });

    if (line.state == Line::State::running) {
        // Kept for countDown, which writes time and bar into this card.
        running_ = static_cast<Panel&>(*card);
        widget<Button>(*card, "hurry").onClick([id = std::to_string(reached.id)] {
            openWindow(DialogId::speed_up, SpeedUpTarget{SpeedUpKind::research, id});
        });
        return card;
    }
    // Some lines rest for a hundred levels of the hospital: nobody waits for that.
    constexpr int levels_in_reach = 50;
    const bool is_closed = line.state == Line::State::closed;
    // At hospital level 30, a next level that opens at 80 still shows the lock, while one at 81 or
    // later rests and shows the words for the top so far. The next level is read here for closed
    // lines alone.
    const bool rests = is_closed && !not_begun &&
                       line.next->unlock_lv > HospitalInfo::getInstance().getLevel() + levels_in_reach;
    widget<Panel>(*card, "lock").setVisible(is_closed && !rests);
    if (is_closed) widget<Label>(*card, "opens").setText(fillText(opens_at, line.next->unlock_lv));
    if (not_begun) return card;
    auto& top = widget<Label>(*card, "top");
    top.setVisible(rests || line.state == Line::State::top);
    top.setText(getlang(rests ? top_for_now : top_of_all));
    auto& start = widget<Button>(*card, "start");
    start.setVisible(line.state == Line::State::open);
    // An open line has a next level to compare with; one at its top is not asked for any.
    if (start.visible()) showGain(widget<Panel>(*card, "gain"), reached, *line.next);
    showStart(start, reached);
    start.onClick([room_type] { openWindow(DialogId::research_step, room_type); });
    return card;
}

void ResearchView::countDown() {
    const auto* const from = research().getLevel();
    // Nothing to count when no research runs or its card is gone.
    if (!running_ || !from) return;
    const int left = research().secondsLeft();
    widget<Label>(*running_, "time").setText(clockText(left));
    widget<engine::Bar>(*running_, "done").setPercent(shareDone(*from, left));
}

// --- The next level

ResearchStepView::ResearchStepView(Panel& window) : window_(window) {
    // The worth may be worked out later than the window opens, so it is filled in again whenever
    // something has been found.
    found_ = Foresight::getInstance().found.listen([this] { showWorth(); });
}

// In experience, as all that the player can spend coins on. Where that is nothing yet, such as without a
// room: how many more could be cured.
void ResearchStepView::showWorth() {
    // News can come before the window has been asked for a line.
    if (!next_) return;
    const auto brought = broughtBy({.research = next_->id});
    std::string worth = brought && brought->learned.isWorthIt() ? learnedText(brought->learned) : "";
    const std::string treated = treatedText(moreTreated(*next_));
    // Experience goes first, then the patients that could be treated. If neither has anything to
    // tell, the label is hidden and the window closes up around it.
    if (worth.empty() && !treated.empty()) worth = fillText(can_be_treated, treated);
    widget<Label>(window_, "brings").setText(worth);
    window_.find("brings")->setVisible(!worth.empty());
    window_.arrange();
}

void ResearchStepView::asked(const std::any& room_type, const std::any&) {
    const auto line = lineOf(room_type);
    // A line at its top has no step to show, so the window closes, as it does for an unknown room
    // type.
    if (!line || !line->next) return closeWindow(DialogId::research_step);
    // These refer to the rows themselves and not to the local line. next_ and the start button
    // hold on to them after this method ends, so the rows have to stay where they are.
    const ResearchRow &from = *line->reached, &next = *line->next;
    backToAll(window_);
    widget<Label>(window_, "title").setText(fillText(next_level, getlang(from.tech_name), next.level));
    showSign(window_, from.room_type, false);
    widget<Label>(window_, "level").setText(levelText(from));

    auto& added = widget<Panel>(window_, "added");
    added.removeChildren();
    showDiseases(added, {next.unlock_disease.begin(), next.unlock_disease.end()}, "new_disease");
    // Has to be set before showWorth, which does nothing without it and would otherwise judge the
    // line asked for last.
    next_ = &next;
    showWorth();
    const auto more = moreTreated(next);
    // Without a room on their way, nobody is treated yet.
    const bool has_room = RoomMgr::getInstance().getRoomCountByType(from.room_type) > 0;
    // A room type, or 0 if nothing is lacking. The line's own room comes first; only when that
    // stands does it matter what the new treatments lack.
    const int lacks = has_room ? more.lacks : from.room_type;
    // One that is being built keeps nobody from research.
    const bool is_missing = lacks && !whatIsOnTheWay().rooms.contains(lacks);
    auto& no_place = widget<Panel>(window_, "no_place");
    // At most one of the two hints is seen: without space for the lacking room the offer to make
    // some, otherwise the words that the room is lacking.
    no_place.setVisible(is_missing && !isPlaceLeftFor(lacks));
    auto& lacking = widget<Label>(window_, "lacking");
    lacking.setVisible(is_missing && !no_place.visible());
    lacking.setText(lacking.visible() ? lackText(lacks, RoomLack::room) : "");
    if (no_place.visible())
        widget<Label>(no_place, "words")
            .setText(fillText(no_place_yet, getlang(RoomTypeRow::get(lacks)->name)));
    widget<Button>(no_place, "make_room").onClick([lacks] {
        closeWindow(DialogId::research_step);
        RoomMgr::getInstance().offerPlaceFor(lacks);
    });
    // Reckoned as on the cards: 1000 to 1200 gives 2 percent. The card joins the new diseases in
    // the same panel, so it must come after that has been emptied and filled.
    const int rate = (next.cd_rate - from.cd_rate) / 100;
    if (rate > 0) {
        auto card = engine::makeFromLayout(pieces, "faster");
        widget<Label>(*card, "name").setText(fillText(faster, rate));
        added.adopt(std::move(card));
    }
    showTreated(window_, from, "face");
    // The first level of a line has nothing before it, but a few words of its own.
    const bool is_first = !treatsAnything(from);
    window_.find("known")->setVisible(!is_first);
    auto& about = widget<Label>(window_, "about");
    about.setVisible(is_first);
    about.setText(getlang(from.desc));

    // Time and price of a step stand in the row that is being left, not in the one it leads to.
    // For the same reason the start hands over the reached row.
    widget<Label>(window_, "duration").setText(formatTime(from.upgrade_cd));
    auto& start = widget<Button>(window_, "start");
    showPrice(start, {.money = from.upgrade_money}, !research().getLevel());
    start.onClick([&from] {
        // There it is seen to run.
        openWindow(DialogId::research);
        research().updateResearch(from);
    });
    window_.arrange();
}

// --- What it is

void ResearchInfoView::asked(const std::any& room_type, const std::any&) {
    const auto line = lineOf(room_type);
    if (!line) return closeWindow(DialogId::research_info);
    const ResearchRow& reached = *line->reached;
    backToAll(window_);
    widget<Label>(window_, "title").setText(getlang(reached.tech_name));
    widget<Label>(window_, "description").setText(getlang(reached.desc));
    widget<Label>(window_, "level").setText(levelText(reached));
    showSign(window_, reached.room_type, reached.level == 0);
    // A line that treats nothing yet shows what its next level will bring, under another heading.
    // Without a next level it keeps to its own list.
    const bool not_begun = !treatsAnything(reached) && line->next;
    widget<Label>(window_, "heading").setText(getlang(not_begun ? new_diseases : diseases_treated));
    showTreated(window_, not_begun ? *line->next : reached, "disease");
    // Comes after the diseases are in, since the height depends on them.
    fitTreated();
    window_.arrange();
}

// A line that treats much takes a second row.
void ResearchInfoView::fitTreated() {
    auto &treated = widget<Panel>(window_, "treated"), &known = widget<Panel>(window_, "known");
    // Arranged first, so that the height read below is that of the present diseases.
    treated.arrange();
    constexpr float around = 62;
    // With 140 for the diseases, 140 + 62 - 150 = 52 is added to a frame of 150 and to the window
    // alike. Asked again with the same diseases, the frame is already 202 and nothing is added;
    // fewer diseases give a negative number and shrink both.
    const float more = treated.size().height + around - known.size().height;
    known.setSize({known.size().width, known.size().height + more});
    window_.setSize({window_.size().width, window_.size().height + more});
}
