/*
 * Lays out the cards of one tab at a time and turns a tap or a pull on a card into a purchase or a
 * thing in hand. choose sets the tab and fill rebuilds the strip from a list of ids, so that the
 * place of a card in the strip is also its index in ids_; card, pick and showBest rely on that
 * match. Taps and pulls both end in pick, which sends the id on as a device, a rune or a room
 * type, depending on last_.tab. A change of size, prices, news or best buys comes in through
 * listeners and redraws what it touches.
 */
#include "ui/rooms/build_menu.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/placing/hand.h"
#include "app/progress/foresight.h"
#include "app/progress/research.h"
#include "app/progress/tutorial.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room_mgr.h"
#include "app/views/attention.h"
#include "app/views/windows.h"
#include "data/devices.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/rooms/choices.h"
#include "ui/rooms/purchases.h"
#include "ui/rooms/recent_runes.h"
#include "ui/rooms/research_lines.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/news_plate.h"
#include "ui/windows/popup.h"
#include "ui/windows/scenery.h"

using engine::Button;
using engine::Label;
using engine::widget;

namespace {

constexpr int tabs = 5, room_tabs = 3;
// Kinds of devices: all, four by their number, and the rest.
constexpr int sorts = 6, all_devices = 1, other_devices = 6;

bool isOfSort(const DeviceRow& device, int sort) {
    if (sort == all_devices) return true;
    // The sort is one more than the type_two it stands for: sort 3 takes type_two 2. The last sort
    // takes 5 and above, so a device with type_two 0 shows up only among all.
    return sort == other_devices ? device.type_two >= other_devices - 1 : device.type_two == sort - 1;
}

// The rows of a tab by their order there.
template <class Row, class Belongs>
std::vector<int> inOrder(Belongs belongs) {
    std::vector<const Row*> rows;
    for (const Row& row : Row::all()) {
        if (belongs(row)) rows.push_back(&row);
    }
    // Rows with the same order keep their sequence from the table, so the cards don't change
    // places between two fills.
    std::ranges::stable_sort(rows, {}, [](const Row* row) { return row->order; });
    std::vector<int> ids;
    for (const Row* row : rows) ids.push_back(row->id);
    return ids;
}

std::vector<int> devices(int sort) {
    return inOrder<DeviceRow>([sort](const DeviceRow& device) {
        return device.tp == static_cast<int>(BuildTab::devices) && isOfSort(device, sort);
    });
}

// Those that the player uses most come first.
std::vector<int> runes() {
    std::vector<int> ids = RecentRuneRecord::getInstance().list();
    for (const int rune : inOrder<RuneRow>([](auto&) { return true; })) {
        // A rune already in the recent list isn't added twice. With 7 and 3 recent and 1, 3, 5, 7
        // in the table's order, the result is 7, 3, 1, 5.
        if (std::ranges::count(ids, rune) == 0) ids.push_back(rune);
    }
    return ids;
}

std::vector<int> roomTypes(BuildTab tab) {
    std::vector<int> ids;
    for (const auto& room : RoomTypeRow::all()) {
        // Rooms stay in the sequence of their table, without inOrder. One for which roomPrice
        // gives a false result gets no card.
        if (room.tp == static_cast<int>(tab) && roomPrice(room.id, 0)) ids.push_back(room.id);
    }
    return ids;
}

// Before anything else is told of a room that was built, and treats nobody.
engine::Node* leadToResearch(int room_type) {
    const auto& builds = RoomMgr::getInstance().underConstruction();
    // Both conditions are looked up when this runs, not when the room was taken in hand. Without a
    // room of this type under construction, or with no research left to name, the result is null.
    const bool was_built = std::ranges::any_of(
        builds, [=](const auto& room) { return room.second->getRoomType() == room_type; });
    const std::string needed = Research::getInstance().neededFor(room_type);
    if (!was_built || needed.empty()) return nullptr;
    return tellOfNew(signOfLine(room_type), getlang(RoomTypeRow::get(room_type)->name), needed,
                     [] { openWindow(DialogId::research); });
}

}  // namespace

void buildRoom(int type) {
    RoomMgr::getInstance().createRoom(type);
    if (Research::getInstance().lackedBy(type))
        Attention::getInstance().tell(News::obstacle, [type] { return leadToResearch(type); });
}

BuildMenu::BuildMenu(engine::Panel& window)
    : window_(window),
      tabs_(window, "tab", tabs, [this](int tab) { choose(static_cast<BuildTab>(tab)); }),
      sorts_(window, "sort", sorts, [this](int sort) { chooseSort(sort); }),
      strip_(widget<engine::UIPageView>(window, "strip")) {
    // They would stand over it.
    Hand::getInstance().hidePanels();
    Hand::getInstance().endRow();
    fitScreen();
    window.own(engine::engine().resized.listen([this] { fitScreen(); }));
    strip_.onCard([this](engine::Node& card, int place) {
        // The cast holds because fill puts nothing but BuildCards into the strip. A card turned to
        // its other side turns back on a tap instead of being bought.
        auto& item = static_cast<BuildCard&>(card);
        if (item.showsInfo()) return item.playRotate();
        pick(place);
    });
    strip_.onPullUp([this](int place, const engine::Touch& touch) { pickUp(place, touch); });
    found_ = Foresight::getInstance().found.listen([this] { showBest(); });
    new_types_ = NewRoomTypes::getInstance().changed.listen([this] { countNew(); });
    countNew();
    // Called after found has its listener, so a result announced during the call isn't missed.
    // ids_ is still empty then, and showBest touches no card.
    Foresight::getInstance().hurry();
    choose(firstTab());
    // Another level opens rooms, and on some days furniture and boosters cost something else.
    keepUp(window, [this] {
        // fill scrolls to the start, or to a new room, so the position is read before it and put
        // back after it. The ids stay the same; only the cards are made again, with fresh facts.
        const engine::Point where = strip_.scrolled();
        fill(std::vector(ids_));
        strip_.scrollTo(where);
    });
}

// Where something new waits; but it may wait long until it is built, and who has been there goes on where
// they were. In the tutorial, the way there is part of the lesson.
BuildTab BuildMenu::firstTab() {
    const auto& news = NewRoomTypes::getInstance();
    const int level = HospitalInfo::getInstance().getLevel();
    if (!news.count() || !Tutorial::getInstance().isOver()) return last_.tab;
    // The exchange notes the level even when the player stays on the old tab, so each level leads
    // them at most once. With led_at 4 and level 5, the first opening goes on to the search and
    // the next one returns the last tab. The check above comes first, so a level isn't used up
    // while nothing is new or the tutorial runs.
    if (std::exchange(last_.led_at, level) == level || news.count(last_.tab)) return last_.tab;
    for (int tab = 1; tab <= room_tabs; ++tab) {
        if (news.count(static_cast<BuildTab>(tab))) return static_cast<BuildTab>(tab);
    }
    return last_.tab;
}

void BuildMenu::fitScreen() {
    const float width = widthAlongEdge();
    window_.setSize({width, window_.size().height});
    strip_.setSize({width - 20, strip_.size().height});
    // Beside the tabs, a phone has no room for two.
    constexpr float room_for_both = 1130;
    auto& signs = widget<engine::Panel>(window_, "best_buys");
    auto arrangement = signs.arrangement();
    // A width of 1000 gives one column, and exactly 1130 gives two. The changed arrangement has to
    // be set again before the window is arranged.
    arrangement.columns = width < room_for_both ? 1 : 2;
    signs.setArrangement(arrangement);
    window_.arrange();
    showRoomLeft(window_, strip_);
}

void BuildMenu::asked(const std::any& tab, const std::any& room_type) {
    // The pointer form of any_cast gives null for an empty value or another type instead of
    // throwing. A missing number, or one outside 1 to 5, leads to the diagnosis tab.
    const int* number = std::any_cast<int>(&tab);
    const bool known = number && *number >= 1 && *number <= tabs;
    choose(known ? static_cast<BuildTab>(*number) : BuildTab::diagnosis);
    const int* wanted = std::any_cast<int>(&room_type);
    // Looked up after choose, since card searches the ids that fill has just written.
    engine::Node* const there = wanted ? card(*wanted) : nullptr;
    if (!there) return;
    strip_.reveal(*there);
    // Among its neighbours, the one that the player was sent for.
    constexpr double beat = 0.35;
    constexpr int beats = 6;
    // Six beats of 0.35 up and 0.35 down make 4.2 in all, and the last step leaves the card at its
    // normal size.
    there->run(repeat(beats, sequence(engine::scaleTo(beat, 1.06f), engine::scaleTo(beat, 1))));
}

engine::Node* BuildMenu::card(int room_type) const {
    // For an id that isn't in the tab, the place equals the size of ids_, which is past the last
    // card, and the result is null.
    const auto place = std::ranges::find(ids_, room_type) - ids_.begin();
    const auto cards = strip_.content().children();
    return place < std::ssize(cards) ? cards[static_cast<std::size_t>(place)] : nullptr;
}

engine::Node& BuildMenu::tabOf(int room_type) const {
    return widget<Button>(window_, "tab" + std::to_string(RoomTypeRow::get(room_type)->tp));
}

void BuildMenu::choose(BuildTab tab) {
    // Set before the rest, because chooseSort, fill and showBest read the tab from here. Devices
    // start from the full list on each visit.
    last_.tab = tab;
    tabs_.show(static_cast<int>(tab));
    window_.find("sorts")->setVisible(tab == BuildTab::devices);
    if (tab == BuildTab::devices) return chooseSort(all_devices);
    fill(tab == BuildTab::runes ? runes() : roomTypes(tab));
}

void BuildMenu::chooseSort(int sort) {
    // Another finger may have gone on to the rooms.
    if (last_.tab != BuildTab::devices) return;
    sorts_.show(sort);
    fill(devices(sort));
}

void BuildMenu::fill(const std::vector<int>& ids) {
    // Written before the cards are made, and in the same order, so card finds the right one as
    // soon as the loop is done.
    ids_ = ids;
    strip_.removeAllItems();
    for (const int id : ids_) strip_.addItem(engine::make<BuildCard>(last_.tab, id));
    showBest();
    strip_.arrange();
    strip_.scrollTo({});
    showRoomLeft(window_, strip_);
    const auto news =
        std::ranges::find_if(ids_, [](int id) { return NewRoomTypes::getInstance().isNew(id); });
    // Of several new ones, the first in the strip is brought into view. Its card exists, as the id
    // comes from ids_.
    if (news != ids_.end()) strip_.reveal(*card(*news));
}

// In its tab, a room that is best at something has its medal.
void BuildMenu::showBest() {
    const std::vector<BestBuy> buys = showBestBuys(window_);
    // There, the kinds of devices need the place.
    if (last_.tab == BuildTab::devices) window_.find("best_buys")->setVisible(false);
    // Only the first three tabs hold room types. A device or rune may have the same number as a
    // room and would get its medal.
    if (static_cast<int>(last_.tab) > room_tabs) return;
    for (const int id : ids_) {
        const auto buy = std::ranges::find_if(
            buys, [id](const BestBuy& one) { return one.what == BestBuy::What::room && one.subject == id; });
        const bool is_named = buy != buys.end();
        // Rooms without a best buy are passed on too, with both flags false, so the cards follow
        // when the best buys change.
        showMedals(*card(id), is_named && buy->teaches_most, is_named && buy->is_earned_back_first);
    }
}

void BuildMenu::countNew() {
    for (int tab = 1; tab <= room_tabs; ++tab) {
        auto& button = widget<Button>(window_, "tab" + std::to_string(tab));
        const int count = NewRoomTypes::getInstance().count(static_cast<BuildTab>(tab));
        button.find("new")->setVisible(count > 0);
        widget<Label>(button, "number").setText(std::to_string(count));
    }
}

void BuildMenu::pick(int place) {
    const int id = ids_.at(static_cast<std::size_t>(place));
    // Checked before anything is bought, for pulls as well as taps, since pickUp comes through
    // here.
    if (auto& chosen = static_cast<BuildCard&>(*card(id)); chosen.isLocked()) return chosen.refuse();
    if (last_.tab == BuildTab::devices) return buyDevice(id);
    if (last_.tab == BuildTab::runes) return useRune(window_, id);
    // Neither a device nor a rune, so the id is a room type from one of the first three tabs.
    buildRoom(id);
}

void BuildMenu::pickUp(int place, const engine::Touch& touch) {
    // What is being placed already stays where it is.
    const bool free = Hand::getInstance().isEmpty();
    pick(place);
    if (free) Hand::getInstance().holdNew(touch);
}
