/*
 * Fills two windows about a room, one with what its next level brings and costs, the other with
 * what it does now, and starts the upgrade. A room enters through asked; the upgrade window keeps
 * it in target_ and rebuilds itself from that in show, also when the player picks another room
 * there. Order matters in show: the figures are gathered, showGain may take one of them as its
 * headline, the rest become tiles, and the window is sized once its contents stand. Confirming
 * closes the window and hands the room's id to RoomMgr.
 */
#include "ui/rooms/room_upgrade.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/better_rooms.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_mgr.h"
#include "app/views/goods.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/rooms/room_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/keep_up.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int to_level = 606102, top_level = 606305, needs_level = 606302;
constexpr int at_level = 606300, only_one = 677107;
// Above and below the room and its facts.
constexpr float title_height = 54, patients_height = 136, margin = 36;

// The level in the row is itself enough: unlock 12 opens at hospital level 12.
bool unlocked(const RoomLevelRow& level) {
    return HospitalInfo::getInstance().getLevel() >= level.unlock;
}

// The window is as high as what it tells about the room, which stands beside it.
void fitFacts(engine::Panel& window, float further_facts, float below) {
    // The lines under "attributes" are counted, so they must be added before. Five of them with
    // 146 for further facts make 310 + 146 = 456; a single one makes 208 and is raised to 230.
    // With 136 below, the five need a window 54 + 456 + 136 = 646 high.
    constexpr float line = 62, least = 230;
    const auto lines = static_cast<float>(window.find("attributes")->childCount());
    const float high = std::max(least, lines * line + further_facts);
    auto& room = *window.find("room");
    room.setSize({room.size().width, high});
    window.setSize({window.size().width, title_height + high + below});
}

// Up to four facts stand beside each other, below the room.
void fitTiles(engine::Panel& window, bool has_price) {
    // Both the tiles and the list of others must be filled before, as their children are counted.
    // Five tiles take four columns and (5 + 3) / 4 = 2 lines; with a price and no others that
    // makes 290 + 138 + 92 = 520.
    constexpr float room = 290, line = 69, price = 92, none = 26, others_line = 50;
    constexpr int in_a_row = 4;
    auto& tiles = widget<engine::Panel>(window, "attributes");
    const int count = static_cast<int>(tiles.childCount());
    auto arrangement = tiles.arrangement();
    arrangement.columns = std::clamp(count, 1, in_a_row);
    tiles.setArrangement(arrangement);
    const auto lines = static_cast<float>((count + in_a_row - 1) / in_a_row);
    const float others = window.find("others")->childCount() > 0 ? others_line : 0;
    window.setSize({window.size().width, room + lines * line + others + (has_price ? price : none)});
}

RoomFigure cureFigure(const CureRates& rates, bool has_next) {
    constexpr int chance_of_a_cure = 606416;
    const int change = rates.next - rates.now;
    return {.label = chance_of_a_cure,
            .icon = "kit/icon_heart.png",
            .now = asPercent(rates.now),
            .next = has_next ? asPercent(rates.next) : "",
            .gain = "+" + asPercent(change),
            .change = change};
}

// Whence the experience comes that the large figure promises: each cure teaches more.
RoomFigure lessonFigure(const LearnedMore& more) {
    constexpr int a_cure = 606105;
    // With 200 learned now and 5 percent more, the change is 10 and the next value 210. The
    // figure's own change is a fixed 1, so it counts as changed however small the gain is.
    const double now = learnedNow(), change = now * more.percent / 100;
    return {.label = a_cure,
            .icon = "img/exp_3832.png",
            .now = shortNumber(std::llround(now)),
            .next = shortNumber(std::llround(now + change)),
            .gain = "+" + roughNumber(change),
            .change = 1};
}

}  // namespace

void RoomUpgrade::confirm(const std::string& room_id) {
    const auto skip = Builders::getInstance().getBusyRoom();
    // Gems are needed when no builder is idle and there is a busy room whose job can be ended; the
    // price is read from skip only then. If hasGems says no, the upgrade isn't sent from here.
    const bool must_pay = Builders::getInstance().getIdleNum() == 0 && skip;
    if (!must_pay || hasGems(skip->price)) RoomMgr::getInstance().upgrade(room_id);
}

// --- The windows

RoomUpgradeView::RoomUpgradeView(engine::Panel& window) : window_(window) {
    keepUp(window, [this] { show(); });
}

void RoomUpgradeView::asked(const std::any& target, const std::any&) {
    // A target of another type leaves the last room in place, which is then shown again.
    if (const auto* room = std::any_cast<RoomDialogTarget>(&target)) target_ = *room;
    show();
}

void RoomUpgradeView::show() {
    const auto* type = RoomTypeRow::get(target_.look.type);
    const auto* now = RoomLevelRow::of(target_.look.type, target_.look.level);
    if (!type || !now) return;
    // Null when there is nothing further to offer. A level that is found may still be locked for
    // this hospital, so unlocked is asked again below.
    const auto* next =
        roomUpgrade(target_.look.type, target_.look.level, HospitalInfo::getInstance().getLevel());
    widget<Label>(window_, "title")
        .setText(next ? fillText(to_level, getlang(type->name), next->level())
                      : std::string(getlang(top_level)));
    // Copies, since values are zeroed below and the table's rows must stay whole. At the top level
    // both start from the same row.
    RoomLevelRow shown = *now, later = next ? *next : *now;
    // What is learned here is told of the whole hospital, by which rooms compare; and what is added to the
    // cure, by how likely that becomes.
    const HourBrought brought = next ? moreByUpgrade(target_.room_id) : HourBrought();
    const auto rates = cureRates(target_.room_id);
    shown.exp = later.exp = 0;
    if (rates) shown.ability = later.ability = 0;
    std::vector<RoomFigure> figures = figuresOf(next ? later : shown, shown, next ? &later : nullptr);
    // Both insertions go to the front, so the order becomes lesson, cure, then the rest. showGain
    // searches from the front, so this order decides which changed figure it finds.
    if (rates) figures.insert(figures.begin(), cureFigure(*rates, next));
    if (brought.learned.isWorthIt() && treatsPatients(target_.look.type))
        figures.insert(figures.begin(), lessonFigure(brought.learned));
    const std::vector<Choice> all = choices();
    window_.find("now")->setVisible(next != nullptr);
    // Has to come before the tiles are made: a figure that becomes the headline is erased from
    // figures, or it would stand there twice.
    showGain(figures, next, brought, all);
    auto& tiles = widget<engine::Panel>(window_, "attributes");
    tiles.removeChildren();
    for (const RoomFigure& figure : figures) addFigure(tiles, figure, "tile");
    showOthers(next && mayCompare() ? all : std::vector<Choice>());
    fitTiles(window_, next != nullptr);
    auto& before = widget<engine::Panel>(window_, "before");
    before.removeChildren();
    if (next) showRoom(before, target_.look);
    showUpgraded(next ? next->level() : target_.look.level);
    widget<engine::Sprite>(window_, "now").setImage(badgeOf(target_.look.level));
    widget<engine::Sprite>(window_, "later").setImage(badgeOf(next ? next->level() : target_.look.level));

    window_.find("price")->setVisible(next != nullptr);
    if (next) {
        widget<Label>(window_, "duration").setText(formatTime(next->cd));
        window_.find("need")->setVisible(!unlocked(*next));
        widget<Label>(window_, "unlock").setText(fillText(needs_level, next->unlock));
        // Stands only at an unlocked level, so it and the line about the needed level never show
        // together.
        window_.find("only")->setVisible(isOnlyOne() && type->employs != 0 && unlocked(*next));
        widget<Label>(window_, "only").setText(fillText(only_one, getlang(type->name)));
        auto& confirm = widget<Button>(window_, "confirm");
        showPrice(confirm, {.money = next->cost});
        confirm.setEnabled(unlocked(*next));
        confirm.onClick([id = target_.room_id] {
            closeWindow(DialogId::room_upgrade);
            RoomUpgrade::confirm(id);
        });
    }
    window_.arrange();
}

// What is new in it is marked, and comes and goes a few times.
void RoomUpgradeView::showUpgraded(int later) {
    // The later level is drawn at once and stays for 1.4 seconds, then the present one for 0.5,
    // three times over: 5.7 seconds that end on the later level. An earlier run is stopped first,
    // or it would go on drawing the room shown before.
    constexpr int changing = 1, times = 3;
    constexpr double as_it_is = 0.5, as_it_will_be = 1.4;
    auto& place = widget<engine::Panel>(window_, "room");
    const int now = target_.look.level;
    // What this returns holds its own copy of the look, since it runs again after the method has
    // returned, when target_ may be another room.
    const auto at = [&place, now, look = target_.look](int level) {
        return [&place, now, look, level] {
            RoomLook then = look;
            then.level = level;
            place.removeChildren();
            showRoom(place, then, now);
        };
    };
    at(later)();
    place.stop(changing);
    if (later == now) return;
    place.run(engine::repeat(times, engine::sequence(engine::wait(as_it_will_be), engine::call(at(now)),
                                                     engine::wait(as_it_is), engine::call(at(later)))),
              changing);
}

// What else the coins could do: each is best at something else.
void RoomUpgradeView::showOthers(const std::vector<Choice>& all) {
    constexpr std::size_t most = 2;
    auto& list = widget<engine::Panel>(window_, "others");
    list.removeChildren();
    for (const Choice& one : all) {
        if (one.room_id == target_.room_id) continue;
        // The heading is a child too: after the first row there are 2 children, after the second
        // 3, so two rows at most follow it. It comes with the first row, so without a choice the
        // list stays empty and fitTiles adds no height.
        if (list.childCount() > most) break;
        if (list.childCount() == 0)
            list.adopt(engine::makeFromLayout("ui/ui/construct_upgrade_ui.layout", "also"));
        auto& row = static_cast<Button&>(
            list.adopt(engine::makeFromLayout("ui/ui/construct_upgrade_ui.layout", "purchase")));
        showChoice(row, one);
        row.onClick([this, one] {
            // Looked up at the tap, not when the row was made. A room that is found becomes the
            // target of this same window; otherwise the window closes and leads_to takes over, if
            // the choice has one.
            const Room* const room = RoomMgr::getInstance().find(one.room_id);
            if (room) {
                target_ = {one.room_id, room->view().look()};
                show();
            } else if (one.leads_to) {
                closeWindow(DialogId::room_upgrade);
                one.leads_to();
            }
        });
    }
}

// There is no other of its kind.
bool RoomUpgradeView::isOnlyOne() const {
    // What the types serve as is compared, so a room of another type can also be a second of this
    // kind. The room itself is left out by its id.
    const int kind = servesAs(target_.look.type);
    return std::ranges::none_of(RoomMgr::getInstance().getAllRooms(), [&](const auto& other) {
        return other.first != target_.room_id && servesAs(other.second->getRoomType()) == kind;
    });
}

// What the room gains to look at is small: one figure says in large letters what the next one brings, and
// beside it stands what that is good for. Rooms compare by what is learned; where that is next to nothing, it
// says why, and what patients pay stands there, or else what changes.
void RoomUpgradeView::showGain(std::vector<RoomFigure>& figures, const RoomLevelRow* next,
                               const HourBrought& brought, const std::vector<Choice>& all) {
    constexpr int hour = 606457, only_the_best = 699981, hardly_any = 699982;
    const auto& [more, coins, fewer_deaths] = brought;
    const double hours = next ? earnedBackIn(next->cost, coins) : 0;
    const bool earns = coins > 0 && hours < soon_earned_back;
    // What matters most comes first.
    const auto change = std::ranges::find_if(figures, [](const RoomFigure& one) { return one.change != 0; });
    // One of three reasons is enough. In the last branch below the first two have failed, so
    // change is sure to point at a figure there. Without a next level the part is hidden and
    // figures stays whole.
    const bool has_gain = next && (more.isWorthIt() || earns || change != figures.end());
    window_.find("gains")->setVisible(has_gain);
    if (!has_gain) return;
    const auto write = [this](const std::string& sign, const std::string& words) {
        widget<engine::Sprite>(window_, "gain_sign").setImage(sign);
        widget<Label>(window_, "gain").setText(words);
    };
    if (more.isWorthIt()) {
        write("img/exp_3832.png", learnedText(more));
    } else if (earns) {
        write("kit/icon_coin.png",
              "+" + formatNumber(std::llround(coins)) + "/" + std::string(getlang(hour)));
    } else {
        write(change->icon, std::string(getlang(change->label)) + " " + change->now + " → " + change->next);
        // From here on change is invalid, and the figure no longer becomes a tile.
        figures.erase(change);
    }
    // Words about this room as one of the choices come first; without them, the time until the
    // cost is earned back. If the upgrade brings coins but too little learning, a line is added:
    // hardly_any when it teaches something or no other room is of its kind, else only_the_best.
    const auto best = std::ranges::find(all, target_.room_id, &Choice::room_id);
    std::string note = best != all.end() ? wordsAboutBest(*best) : "";
    if (note.empty() && earns) note = earnedBackText(hours);
    // Whoever pays here could also teach.
    if (!more.isWorthIt() && coins > 0)
        note += (note.empty() ? "" : "\n") +
                std::string(getlang(more || isOnlyOne() ? hardly_any : only_the_best));
    widget<Label>(window_, "note").setText(note);
    window_.find("note")->setVisible(!note.empty());
}

RoomInfoView::RoomInfoView(engine::Panel& window) : window_(window) {}

void RoomInfoView::asked(const std::any& target, const std::any&) {
    const auto* room = std::any_cast<RoomDialogTarget>(&target);
    const auto* type = room ? RoomTypeRow::get(room->look.type) : nullptr;
    if (!type) return;
    const auto write = [this](const char* name, std::string_view text) {
        widget<Label>(window_, name).setText(std::string(text));
    };
    write("title", getlang(type->name));
    write("level", fillText(at_level, room->look.level));
    write("type", getlang(type->type_desc));
    write("description", getlang(type->desc));
    window_.find("staff_line")->setVisible(type->lang_id != 0);
    if (type->lang_id) write("staff", getlang(type->lang_id));
    window_.find("plate")->setVisible(room->look.level > 0);
    if (const auto* level = RoomLevelRow::of(room->look.type, room->look.level)) {
        // A copy, in which the table's experience gives way to what this very room brings, rounded
        // to a whole number.
        RoomLevelRow now = *level;
        now.exp = static_cast<int>(std::lround(broughtByRoom(room->room_id).experience));
        auto& lines = widget<engine::Panel>(window_, "attributes");
        lines.removeChildren();
        if (const auto rates = cureRates(room->room_id))
            addFigure(lines, cureFigure(*rates, false), "attribute");
        for (const RoomFigure& figure : figuresOf(now, now, nullptr)) addFigure(lines, figure, "attribute");
    }

    auto& patients = widget<engine::Panel>(window_, "patients");
    for (const int portrait : type->image) {
        if (portrait == 0) continue;
        auto& picture =
            patients.add<engine::Sprite>("model/image/patient_" + std::to_string(portrait) + ".png");
        picture.setRoom({60, 60});
    }
    const bool any = patients.childCount() > 0;
    window_.find("patients_line")->setVisible(any);
    constexpr float type_and_words = 146;
    // Comes after the facts, which it counts, and before showRoom, so that the panel has its
    // height by then. Without patients 36 is left below instead of 136.
    fitFacts(window_, type_and_words, any ? patients_height : margin);
    showRoom(widget<engine::Panel>(window_, "room"), room->look);
    window_.arrange();
}
