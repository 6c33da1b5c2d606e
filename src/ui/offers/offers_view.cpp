/*
 * Fills one window with the pages on which offers are sold. The constructor lays out what stays
 * the same and subscribes to changes; after that a chosen tab, a purchase or an outside request
 * all go through show(), which hides the page parts, lets one function fill and reveal its own,
 * and arranges the window last. Goods and prices are worked out anew from the offer's row and the
 * hospital level on each showing. tab_ remembers the page for redraws and for tick(), which runs
 * each second and acts only while a gift card is held.
 */
#include "ui/offers/offers_view.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/events/bonus_days.h"
#include "app/events/season_pass.h"
#include "app/hospital_info.h"
#include "app/prices/price_button.h"
#include "app/things/belongings.h"
#include "app/views/claimed.h"
#include "app/views/goods.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/sales_all_ui.layout";
constexpr int tabs = 6;
constexpr std::size_t cards_on_page = 4;
constexpr int elsewhere = 681012, discount = 681019, for_gear = 681022, once_a_day = 681024,
              opens_at_level = 605030, days_left = 603500, each_day = 603501, next_gift = 603502,
              had_the_last = 690301;

Sales& sales() {
    return Sales::getInstance();
}

int level() {
    return HospitalInfo::getInstance().getLevel();
}

long long usualPrice(const OfferRow& row) {
    const auto goods = goodsIn(row, level());
    // The loop corrects this sum for the day's booster prices, so it holds only as long as
    // costElsewhere() counts a booster at its need_gem. Three boosters with a need_gem of 20 that
    // go for 15 today take 3 * 5 = 15 off.
    long long cost = costElsewhere(goods);
    // On some days, boosters are cheaper there too.
    for (const auto& [item, number] : goods) {
        if (const auto* const booster = RuneRow::get(item))
            cost -= number * (booster->need_gem - Belongings::priceOf(item).gems);
    }
    return cost;
}

// Crossed out, and only where it is less here.
void showElsewhere(engine::Node& offer, const OfferRow& row) {
    const long long cost = usualPrice(row);
    auto& words = widget<Label>(offer, "usual");
    words.setText(fillText(elsewhere, formatNumber(cost)));
    // The size is read after the text is set, because the line has to span the finished words at
    // half their height. Each call adds another line, so this is for a freshly made card.
    const engine::Size size = words.size();
    words.add<engine::Line>(engine::Point{0, size.height / 2}, engine::Point{size.width, size.height / 2},
                            2.f, engine::Color{0xd9, 0x4f, 0x60});
    offer.find("elsewhere")->setVisible(cost > sales().price(row));
}

// The one that saves most; where none does, the largest.
const OfferRow* bestOf(const std::vector<Sales::Offer>& offers) {
    // Pairs compare by their first part, then by the second. A pack at 100 that is usually 150
    // gives 1.5 and beats one at 300 that is usually 330, with 1.1. Whatever saves nothing is held
    // at 1, so among those the higher price decides.
    const auto worth = [](const Sales::Offer& offer) {
        const auto price = static_cast<double>(sales().price(*offer.row));
        return std::pair{std::max(1., static_cast<double>(usualPrice(*offer.row)) / price), price};
    };
    // With fewer than two offers there is nothing to compare, and the null result leaves every
    // card without its mark.
    return offers.size() < 2 ? nullptr : std::ranges::max_element(offers, {}, worth)->row;
}

// Where no card has words below its goods, those have the place.
void showRoom(const std::vector<Panel*>& all) {
    constexpr float lines = 46;
    // Climbs from the goods to their room and from there to the card, so the layouts must keep
    // that nesting. It reads what makeOffer() has made visible, and has to run after it.
    const auto tells = [](const Panel* goods) {
        const engine::Node& card = *goods->parent()->parent();
        const auto seen = [&card](const char* line) { return card.find(line)->visible(); };
        return seen("inside") || seen("elsewhere") || seen("ends");
    };
    // One card with words is enough to leave all of them as they are, which keeps the cards of a
    // list alike.
    if (std::ranges::any_of(all, tells)) return;
    for (Panel* const goods : all) {
        auto& room = static_cast<Panel&>(*goods->parent());
        room.setSize({room.size().width, room.size().height + lines});
        static_cast<Panel&>(*room.parent()).arrange();
    }
}

void sell(engine::Node& card, const OfferRow& row) {
    auto& buy = widget<Button>(card, "buy");
    showPrice(buy, {0, sales().price(row)});
    // The lambda holds a reference to the row, not to the Sales::Offer around it: the offers are
    // local copies that are gone before anybody taps, while the row must outlive the button.
    onSecondTap(buy, [&row] { sales().buy(row); });
}

void addGoods(Panel& place, const std::vector<OfferedGood>& goods) {
    place.removeChildren();
    // A single thing lies in the middle, and four lie two by two.
    auto arrangement = place.arrangement();
    const int number = static_cast<int>(goods.size());
    // In a panel of three columns, one thing gets one column, two get two, four get two, and five
    // get all three.
    arrangement.columns = std::min(arrangement.columns, number == 4 ? 2 : number);
    place.setArrangement(arrangement);
    for (const auto& [item, number] : goods) place.adopt(makeGoods(item, number));
}

// Of two packs one sees which is the larger: nothing stands before it.
void heapUp(engine::Node& card, const OfferRow& offer) {
    auto& heap = widget<engine::Sprite>(card, "heap");
    heap.setImage("offers/heap_" + std::to_string(offer.id) + ".png");
    heap.setVisible(true);
    // The goods are hidden but stay in the card, since showOffers() still collects this panel for
    // showRoom() and enlarge().
    widget<Panel>(card, "goods").setVisible(false);
    if (offer.group() == OfferGroup::crystals) {
        auto& number = widget<Label>(card, "number");
        // The amount is the first entry of num, so a row of this group needs at least one.
        number.setText(formatNumber(offer.num.front()));
        number.setVisible(true);
        return;
    }
    auto& inside = widget<Panel>(card, "inside");
    inside.setVisible(true);
    for (const auto& [item, count] : goodsIn(offer, level())) {
        engine::Node& part = inside.adopt(engine::makeFromLayout(layout, "part"));
        widget<engine::Sprite>(part, "icon").setImage("img/" + iconOf(item));
        widget<Label>(part, "count").setText(shortNumber(count));
    }
}

// As large as their room allows.
void enlarge(const std::vector<Panel*>& all) {
    constexpr float margin = 16;
    for (Panel* const goods : all) {
        // The goods are arranged first so that their size can be measured, and again after the
        // change of scale. In a room of 216 by 116, goods of 100 by 80 allow 200 / 100 = 2 and 100
        // / 80 = 1.25, so they grow by 1.25. Goods larger than the room get a factor below 1 and
        // shrink.
        goods->arrange();
        const engine::Size room = goods->parent()->size(), needed = goods->size();
        const float times =
            std::min({1.6f, (room.width - margin) / needed.width, (room.height - margin) / needed.height});
        for (engine::Node* const one : goods->children()) enlargeGoods(*one, times);
        goods->arrange();
    }
}

const OfferRow& cardOffer(GiftCard card) {
    // The id is the group's number times 100 plus the card's: group 7 and card 2 would make 702.
    // The result is used unchecked, so both cards need a row in the table.
    return *OfferRow::get(static_cast<int>(OfferGroup::cards) * 100 + static_cast<int>(card));
}

std::vector<Sales::Offer> offersOf(OfferGroup group) {
    std::vector<Sales::Offer> offers;
    // An offer whose ends is 0 has no end. One whose time is over is left out here even while
    // sales() still lists it.
    std::ranges::copy_if(sales().offers(), std::back_inserter(offers), [group](const Sales::Offer& offer) {
        return offer.row->group() == group && (!offer.ends || offer.ends > app().server_time);
    });
    return offers;
}

// For whoever hasn't had it, nor outgrown it.
const OfferRow* firstOffer() {
    const auto offers = offersOf(OfferGroup::first);
    return offers.empty() ? nullptr : offers.front().row;
}

// Some have nothing for sale at times.
bool isOpen(SalesTab tab) {
    // The remaining tabs count as open even when their list is empty, which is why show() can fall
    // back on one of them.
    return tab == SalesTab::first     ? firstOffer() != nullptr
           : tab == SalesTab::limited ? !offersOf(OfferGroup::limited).empty()
                                      : true;
}

}  // namespace

OffersView::OffersView(Panel& window)
    : window_(window), tabs_(window, "tab", tabs, [this](int tab) { show(static_cast<SalesTab>(tab)); }) {
    for (const auto& [name, card] : {std::pair{"week", GiftCard::week}, {"month", GiftCard::month}}) {
        auto& panel = widget<Panel>(window, name);
        addGoods(widget<Panel>(panel, "gift"), dailyGift());
        widget<Label>(panel, "days").setText(fillText(each_day, cardOffer(card).days));
    }
    auto& held = widget<Panel>(window, "held");
    addGoods(widget<Panel>(held, "gift"), dailyGift());
    widget<Button>(held, "claim").onClick([&held] {
        // The button is a child of this panel, so the captured reference lasts as long as the
        // button can be clicked.
        stampClaimed(held);
        sales().takeGift();
    });
    widget<Button>(window, "pass").onClick([] { SeasonPass::getInstance().visit(); });
    window.find("tab2")->find("new")->setVisible(sales().hasNews());
    auto& pages = widget<engine::PageView>(window, "pages");
    addDots(window, pages);
    // Whoever has bought something stays on its page.
    const auto again = [this, &pages] {
        // The page has to be read before show(), because showOffers() ends by going back to page
        // 0.
        const int page = pages.page();
        show(tab_);
        pages.showPage(page, 0);
    };
    window.own(sales().changed.listen(again));
    keepUp(window, again);
    window.every(1, [this] { tick(); });
    sales().marked(false);
    // SalesTab::by_itself means that no tab was asked for. Then whoever hasn't paid yet sees the
    // first offer, if there is one, and everybody else the value packs.
    const SalesTab tab = sales().takeTab();
    const bool is_for_a_start = !HospitalInfo::getInstance().hasPaid() && firstOffer();
    show(tab != SalesTab::by_itself ? tab : is_for_a_start ? SalesTab::first : SalesTab::value);
}

void OffersView::asked(const std::any& extra1, const std::any&) {
    // Anything but an int gives null here, and the page that is already open stays. A number out
    // of range goes to the nearest tab: 0 becomes 1, and 9 becomes 6.
    if (const auto* const page = std::any_cast<int>(&extra1))
        show(static_cast<SalesTab>(std::clamp(*page, 1, tabs)));
}

void OffersView::show(SalesTab tab) {
    // This check comes before everything else because showFirst() uses firstOffer() without
    // testing it. It also catches a redraw after the last offer of a tab was bought or ran out;
    // the loop below then hides that tab.
    if (!isOpen(tab)) tab = SalesTab::value;
    for (const SalesTab one : {SalesTab::first, SalesTab::limited})
        window_.find("tab" + std::to_string(static_cast<int>(one)))->setVisible(isOpen(one));
    tab_ = tab;
    tabs_.show(static_cast<int>(tab));
    for (const char* const part : {"list", "first", "cards", "nothing"})
        window_.find(part)->setVisible(false);
    // The cards take all of the page.
    window_.find("pass")->setVisible(tab != SalesTab::cards);
    switch (tab) {
        case SalesTab::limited:
            window_.find("tab2")->find("new")->setVisible(false);
            showOffers(OfferGroup::limited);
            break;
        case SalesTab::value:
            showOffers(OfferGroup::value);
            break;
        case SalesTab::specials:
            showOffers(OfferGroup::specials);
            break;
        case SalesTab::crystals:
            showOffers(OfferGroup::crystals);
            break;
        case SalesTab::cards:
            showCards();
            break;
        default:
            showFirst();
    }
    // Without this call the held card would show an outdated button and time until the next
    // second.
    tick();
    window_.arrange();
}

// --- The first offer: somebody comes to stay, and brings something.

void OffersView::showFirst() {
    const OfferRow& first = *firstOffer();
    auto& page = widget<Panel>(window_, "first");
    page.setVisible(true);
    std::vector<OfferedGood> goods = goodsIn(first, level());
    // The first of the goods must be an employee: its item number is looked up among the staff,
    // unchecked. It is then taken off the list, so that the panel shows only what comes along.
    const auto& somebody = *EmployeeRow::get(goods.front().item);
    goods.erase(goods.begin());
    addGoods(widget<Panel>(page, "goods"), goods);
    widget<Label>(page, "name").setText(getlang(somebody.name));
    widget<Label>(page, "about").setText(getlang(somebody.desc));
    // A rate of 100 is the full price. At 80 the panel appears and speaks of 20 percent.
    const int rate = BonusDays::getInstance().rate(perk::offer_price);
    auto& less = widget<Panel>(page, "discount");
    less.setVisible(rate < 100);
    widget<Label>(less, "words").setText(fillText(discount, asPercent(100 - rate)));
    widget<Label>(page, "star").setText(std::to_string(somebody.star));
    showFigures(page, somebody);
    sell(page, first);
}

// --- Those in rows

void OffersView::showOffers(OfferGroup group) {
    std::vector<Sales::Offer> offers = offersOf(group);
    if (group == OfferGroup::crystals) {
        for (const auto& row : OfferRow::all()) {
            // Every row of this group is put on sale, after whatever sales() offers of it. Only
            // the row is given; the other fields of Sales::Offer keep their defaults.
            if (row.group() == group) offers.push_back({&row});
        }
    }
    window_.find("list")->setVisible(true);
    const bool daily = group == OfferGroup::value || group == OfferGroup::specials;
    widget<Label>(window_, "hint")
        .setText(group == OfferGroup::crystals ? getlang(for_gear)
                 : daily                       ? getlang(once_a_day)
                                               : "");
    auto& pages = widget<engine::PageView>(window_, "pages");
    pages.content().removeChildren();
    // Each pair is the first index of a page and the one after its last, so the second number of
    // the first pair is also how many cards that page holds.
    const auto shelves = pagesOf(offers.size(), cards_on_page);
    // The first is the fullest.
    const bool wide = !shelves.empty() && shelves.front().second < cards_on_page;
    std::vector<Panel*> goods;
    const OfferRow* const best = bestOf(offers);
    for (const auto& [first, end] : shelves) {
        auto page = engine::makeFromLayout(layout, "shelf");
        for (std::size_t i = first; i < end; ++i) {
            engine::Node& card = page->adopt(makeOffer(offers[i], wide ? "wide_offer" : "offer"));
            goods.push_back(&widget<Panel>(card, "goods"));
            card.find("best")->setVisible(offers[i].row == best);
        }
        // Who sells them has the room that is left.
        if (wide && end - first + 1 < cards_on_page) page->adopt(engine::makeFromLayout(layout, "keeper"));
        pages.addPage(std::move(page));
    }
    // Both steps wait until all pages are made, since showRoom() judges the cards together. It
    // must come first: enlarge() measures the rooms that it may have made higher.
    showRoom(goods);
    enlarge(goods);
    pages.showPage(0, 0);
}

engine::NodePtr OffersView::makeOffer(const Sales::Offer& offer, const char* look) const {
    auto card = engine::makeFromLayout(layout, look);
    card->setName(std::to_string(offer.row->id));
    widget<Label>(*card, "name").setText(getlang(offer.row->name));
    addGoods(widget<Panel>(*card, "goods"), goodsIn(*offer.row, level()));
    const OfferGroup group = offer.row->group();
    if (group == OfferGroup::value || group == OfferGroup::crystals) heapUp(*card, *offer.row);
    showElsewhere(*card, *offer.row);
    sell(*card, *offer.row);
    card->find("buy")->setVisible(offer.waits);
    card->find("bought")->setVisible(!offer.waits);
    auto& ends = widget<Panel>(*card, "ends");
    ends.setVisible(offer.ends > 0);
    if (offer.ends) {
        // The end is copied, because the offer is a local of the caller, and the timer belongs to
        // the very panel it writes to. Once the time is over the text stays at zero.
        const auto countDown = [&ends, until = offer.ends] {
            widget<Label>(ends, "time")
                .setText(formatTime(std::max<std::int64_t>(0, until - app().server_time)));
        };
        ends.every(1, countDown);
        countDown();
    }
    return card;
}

// --- The cards

void OffersView::showCards() {
    const bool open = level() >= gift_cards_from_level;
    auto& nothing = widget<Panel>(window_, "nothing");
    widget<Label>(nothing, "words").setText(fillText(opens_at_level, gift_cards_from_level));
    nothing.setVisible(!open);
    window_.find("cards")->setVisible(open);
    const Sales::Card& card = sales().card();
    const bool has_one = card.card != GiftCard::none, for_a_week = card.card == GiftCard::week;
    for (const auto& [name, offered] : {std::pair{"week", GiftCard::week}, {"month", GiftCard::month}}) {
        auto& panel = widget<Panel>(window_, name);
        // Either both cards are for sale or the one that is held is shown, never both. The claim
        // button and the wait for the next gift are left to tick(), which show() calls right after
        // this.
        panel.setVisible(!has_one);
        sell(panel, cardOffer(offered));
    }
    auto& held = widget<Panel>(window_, "held");
    held.setVisible(has_one);
    if (!has_one) return;
    constexpr int week_card = 681020, month_card = 681021;
    widget<engine::Sprite>(held, "picture")
        .setImage(for_a_week ? "card/gift_box_w_cn.png" : "card/gift_box_m_cn.png");
    widget<Label>(held, "name").setText(getlang(for_a_week ? week_card : month_card));
    widget<Label>(held, "days").setText(fillText(days_left, card.days));
}

void OffersView::tick() {
    if (tab_ != SalesTab::cards || sales().card().card == GiftCard::none) return;
    auto& panel = widget<Panel>(window_, "held");
    const bool waits = sales().giftWaits();
    panel.find("claim")->setVisible(waits);
    auto& next = widget<Label>(panel, "next");
    next.setVisible(!waits);
    // A next_gift of 0 means that no further gift comes, and the text says so instead of counting
    // down.
    const std::int64_t comes = sales().card().next_gift;
    next.setText(comes ? std::string(getlang(next_gift)) + formatTime(comes - app().server_time)
                       : std::string(getlang(had_the_last)));
}
