/*
 * Shows one tab of the player's belongings as pages of 25 cells, with details of the chosen thing
 * and buttons to sell or use it. showTab() and each change in the belongings or gear lead to
 * refresh(), which reads items_ anew, makes empty sheets and fills those near the page on show.
 * chosen_ is a place in items_, or none, and page and cell both follow from it by division by 25.
 * Whatever replaces items_ must therefore also set chosen_ and rebuild the sheets.
 */
#include "ui/things/bag.h"

#include <algorithm>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/staff/gear_bag.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/possessions.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/help/ways_to_item.h"
#include "ui/staff/exp_book_view.h"
#include "ui/things/bag_facts.h"
#include "ui/things/selling.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/bag_ui.layout";
constexpr int tabs = 3, on_a_page = 25;

// The page must exist: fill() and mark() test the number before they call this.
Panel& thingsOn(engine::PageView& pages, int page) {
    return widget<Panel>(*pages.content().children()[static_cast<std::size_t>(page)], "things");
}

}  // namespace

Bag::Bag(Panel& window)
    : window_(window),
      pages_(widget<engine::PageView>(window, "pages")),
      tabs_(window, "tab", tabs, [this](int tab) { showTab(tab); }) {
    pages_.onPage([this](int page) { turned(page); });
    widget<Button>(window_, "previous").onClick([this] { pages_.showPage(pages_.page() - 1); });
    widget<Button>(window_, "next").onClick([this] { pages_.showPage(pages_.page() + 1); });
    widget<Button>(window_, "sell").onClick([this] { sell(); });
    widget<Button>(window_, "sell_many").onClick([this] { showSellGear(window_); });
    widget<Button>(window_, "use").onClick([this] { use(); });
    // The refresh runs from the scheduler and not inside the announcement. Keeping it in
    // refreshing_ replaces one that still waits, so several changes in a row end in a single
    // rebuild.
    const auto later = [this] { refreshing_ = engine::scheduler().once(0, [this] { refresh(); }); };
    listening_.push_back(Belongings::getInstance().changed.listen(later));
    listening_.push_back(GearBag::getInstance().changed.listen(later));
    // What a book teaches changes as boosters and events begin and end.
    window.every(1, [this] {
        // Only the description is written again; the rest of the details stays as showDetails()
        // left it.
        if (chosen_ == none) return;
        const BagFacts facts = factsOf(items_[static_cast<std::size_t>(chosen_)]);
        widget<Label>(widget<Panel>(window_, "details"), "description").setText(facts.description);
    });
    enlargeGoods(*window.find("details"), 2);
    // Fills the first tab, so items_ is ready by the time asked() searches it.
    showTab(1);
}

// Searches the tab on show for the first item of this model. With no number given, or no match,
// the choice stays as it was.
void Bag::asked(const std::any& item, const std::any&) {
    const auto* const model = std::any_cast<int>(&item);
    const auto found = model ? std::ranges::find(items_, *model, &BagItem::model) : items_.end();
    if (found == items_.end()) return;
    // Chosen before the page turns, so that turned() finds the choice on the new page and doesn't
    // pick that page's first thing instead. Place 30, for example, lies on page 1.
    select(static_cast<int>(found - items_.begin()));
    pages_.showPage(chosen_ / on_a_page, 0);
}

// The old choice is dropped before refresh(), which would otherwise look for it in the new tab's
// list.
void Bag::showTab(int tab) {
    tab_ = tab;
    tabs_.show(tab);
    chosen_ = none;
    refresh();
    if (!items_.empty()) select(0);
}

// What was chosen stays so. When it has gone, nothing is: whoever taps once more must not use up or sell
// something else.
void Bag::refresh() {
    // The id is taken before items_ is replaced, because places shift when something goes: the
    // thing at place 7 is at 6 once an earlier one is sold out.
    const std::string chosen = chosen_ == none ? "" : items_[static_cast<std::size_t>(chosen_)].id;
    const int page = pages_.page();
    items_ = Belongings::getInstance().inBag(static_cast<Belongings::List>(tab_));
    const int count = static_cast<int>(items_.size());
    const auto found = std::ranges::find(items_, chosen, &BagItem::id);
    chosen_ = found != items_.end() ? static_cast<int>(found - items_.begin()) : none;

    pages_.content().removeChildren();
    // Every page gets its sheet at once, though still without cells: 60 things make three. The
    // page count is thus right from the start.
    for (int first = 0; first < count; first += on_a_page)
        pages_.addPage(engine::makeFromLayout(layout, "sheet"));
    pages_.arrange();
    // With nothing chosen the player stays on the same page, or on the last one if there are fewer
    // now. The lower bound of 0 keeps clamp's limits in order when the bag is empty.
    const int shown =
        chosen_ == none ? std::clamp(page, 0, std::max(0, pages_.pageCount() - 1)) : chosen_ / on_a_page;
    pages_.showPage(shown, 0);
    // Called outright, since the sheets are new and empty even when the page number is the same as
    // before.
    turned(shown);
    // Comes after turned(), because the chosen cell can be marked only once its page is filled.
    if (chosen_ != none) return showChosen();
    window_.find("details")->setVisible(false);
    window_.find("nothing")->setVisible(count == 0);
    window_.find("choose")->setVisible(count > 0);
}

// Fills the page at once and its neighbours a moment later. filling_ holds one task, so turning on
// quickly drops the neighbours of the page just left.
void Bag::turned(int page) {
    fill(page);
    // Its neighbours are there before a finger can pull them in.
    filling_ = engine::scheduler().once(0.05, [this, page] {
        fill(page - 1);
        fill(page + 1);
    });
    showPager(widget<Panel>(window_, "pager"), pages_.page(), pages_.pageCount());
    // The choice follows the page: going to page 2 with place 3 chosen selects place 50. That
    // place exists, because a sheet is only made when it has a first thing.
    if (chosen_ != none && chosen_ / on_a_page != page) select(page * on_a_page);
}

// Can be called for any page: numbers out of range, such as the -1 before the first page, and
// pages that already have cells are passed over.
void Bag::fill(int page) {
    if (page < 0 || page >= pages_.pageCount()) return;
    Panel& things = thingsOn(pages_, page);
    if (things.childCount() > 0) return;
    const int first = page * on_a_page;
    const int last = std::min(first + on_a_page, static_cast<int>(items_.size()));
    for (int place = first; place < last; ++place) {
        const BagItem& item = items_[static_cast<std::size_t>(place)];
        auto& cell = static_cast<Button&>(things.adopt(engine::makeFromLayout(layout, "thing")));
        // A single thing shows no count.
        showGoods(cell, item.model, item.num > 1 ? item.num : 0);
        // The place stays right as long as the cell lives, because refresh() removes the cells
        // whenever it replaces items_.
        cell.onClick([this, place] { select(place); });
    }
    // Free cells make up the 25: with 60 things, page 2 holds places 50 to 59 and 15 free cells.
    for (int place = last; place < first + on_a_page; ++place)
        things.adopt(engine::makeFromLayout(layout, "free"));
    static_cast<Panel*>(pages_.content().children()[static_cast<std::size_t>(page)])->arrange();
}

// Place 30 is cell 5 of page 1. Nothing is done for none, for a page that is gone or for one not
// filled yet.
void Bag::mark(int place, bool chosen) {
    if (place == none) return;
    const int page = place / on_a_page;
    if (page >= pages_.pageCount()) return;
    const auto cells = thingsOn(pages_, page).children();
    const auto cell = static_cast<std::size_t>(place % on_a_page);
    if (cell < cells.size()) cells[cell]->find("chosen")->setVisible(chosen);
}

// The old mark goes before chosen_ changes, since it is found through chosen_. Forgetting the
// first tap keeps a sale begun on one thing from being completed on another.
void Bag::select(int place) {
    mark(chosen_, false);
    chosen_ = place;
    second_tap_.forget();
    showChosen();
}

// chosen_ must be a valid place here, as it is used as an index; select() and refresh() see to
// that.
void Bag::showChosen() {
    mark(chosen_, true);
    window_.find("details")->setVisible(true);
    for (const char* const other : {"nothing", "choose"}) window_.find(other)->setVisible(false);
    showDetails(items_[static_cast<std::size_t>(chosen_)]);
}

void Bag::showDetails(const BagItem& item) {
    constexpr int owned = 603219;
    const BagFacts facts = factsOf(item);
    auto& details = widget<Panel>(window_, "details");
    showGoods(details, item.model, 0);
    widget<Label>(details, "name").setText(facts.name);
    widget<Label>(details, "owned").setText(fillText(owned, item.num));
    widget<Label>(details, "description").setText(facts.description);
    details.find("price")->setVisible(facts.can_be_sold);
    details.find("coin")->setVisible(!facts.fetches_gems);
    details.find("gem")->setVisible(facts.fetches_gems);
    widget<Label>(details, "value").setText(formatNumber(Belongings::sellValue(item.model)));

    auto& attributes = widget<Panel>(details, "attributes");
    attributes.removeChildren();
    for (const auto& [text, value, is_lacking] : facts.attributes) {
        engine::Node& line = attributes.adopt(engine::makeFromLayout(layout, "attribute"));
        widget<Label>(line, "text").setText(getlang(text));
        auto& number = widget<Label>(line, "value");
        number.setText(value);
        // The colour never needs setting back, because the lines are made anew each time.
        if (is_lacking) number.setColor(ink::lack);
    }
    details.find("sell")->setVisible(facts.can_be_sold);
    details.find("sell_many")->setVisible(item.type == PackType::equip);
    auto& use = widget<Button>(details, "use");
    // Its text is changed only when there is one; at 0 the button is hidden.
    use.setVisible(facts.use_button != 0);
    if (facts.use_button) use.setText(getlang(facts.use_button));
    window_.arrange();
}

// A stack asks how many; one thing goes with the second tap.
void Bag::sell() {
    // The details, with this button in them, are hidden while nothing is chosen, so chosen_ is a
    // valid index. The item is copied because items_ is replaced when the belongings change.
    const BagItem item = items_[static_cast<std::size_t>(chosen_)];
    if (item.num > 1) return showSellStack(window_, item);
    if (second_tap_.on()) Belongings::getInstance().sell(item, 1);
}

void Bag::use() {
    const BagItem item = items_[static_cast<std::size_t>(chosen_)];
    auto& things = Belongings::getInstance();
    // Equipment and cars aren't used up here: the button tells where to get them. Types without a
    // case of their own are opened.
    switch (item.type) {
        case PackType::equip:
        case PackType::car:
            return WaysToItem::tell(item.model, window_);
        case PackType::experience_book:
            window_.parent()->add<ExpBookView>(item.model);
            return;
        case PackType::other:
            // What it does, and its clock, are seen over the hospital.
            if (item.model == whirlwind || item.model == energy_drink ? things.useAtOnce(item.model)
                                                                      : things.startBooster(item.model))
                closeWindow(DialogId::bag);
            return;
        default:
            return things.open(item);
    }
}
