/*
 * Fills the shelves of a store tab by tab and turns taps on the cards into requests to the server.
 * showType() rebuilds everything: goodsOf() picks and sorts the rows, makeCard() makes a card for
 * each, and the cards are spread over pages. A tap on the buy button goes to buy(), which checks
 * the means and the second tap before sendPurchase(); whoever lacks mooncakes is led to
 * offerGems() instead. Nothing is marked as bought here, as ownership is read from ExpansionMgr
 * whenever a card is made.
 */
#include "ui/grounds/expansion_view.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/map/expansion_mgr.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/chest_show.h"
#include "app/views/open_while.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/expansion_ui.layout";
constexpr const char* moon_cake = "midautumn/moon_cake_icon.png";
constexpr int tabs = 4;
constexpr std::size_t cards_on_page = 4;
constexpr int in_use = 607000, invited = 607002, owned = 607003;
constexpr int points_missing = 631520, confirm = 600463;

// Gives pointers into the table, not copies, and the buttons of the cards go on using those rows
// after this list is gone.
std::vector<const ExpansionRow*> goodsOf(int tab) {
    std::vector<const ExpansionRow*> goods;
    for (const ExpansionRow& expansion : ExpansionRow::all()) {
        if (expansion.type == tab && isOffered(expansion, HospitalInfo::getInstance().getLevel()))
            goods.push_back(&expansion);
    }
    // Sorts the pointers by the sequence of the rows they point to. The sort is not stable, so
    // rows with the same sequence have no fixed order among themselves.
    std::ranges::sort(goods, {}, &ExpansionRow::sequence);
    return goods;
}

// Asks for the phase of the festival anew at each call, so the answer can differ between the
// making of a card and the tap on it.
bool costsMoonCakes(const ExpansionRow& expansion) {
    return costsMoonCakes(expansion, Seasons::getInstance().phase(Season::mid_autumn));
}

void send(const char* request, int expansion) {
    sendOnce(request, {{"id", std::to_string(expansion)}});
}

// Should the festival end meanwhile, nobody pays gems for what was offered for cakes.
void sendPurchase(const ExpansionRow& expansion) {
    // The currency is worked out at the moment of sending and goes along with the id, so the
    // request says what the price was taken to be.
    sendOnce("get_expansion_buy",
             {{"id", std::to_string(expansion.id)}, {"cakes", costsMoonCakes(expansion)}});
}

// What the chances are with an equipment box.
void showRates(Panel& window) {
    Panel& rates = addPopup(window, "ui/ui/box_rate.layout");
    // Chances are counted from 0 and the panels from 1: equipment_box_chances[0] goes into
    // "grade1".
    for (std::size_t grade = 0; grade < equipment_box_chances.size(); ++grade) {
        widget<Label>(widget<Panel>(rates, "grade" + std::to_string(grade + 1)), "chance")
            .setText(asPercent(equipment_box_chances[grade]));
    }
    rates.arrange();
}

}  // namespace

ExpansionView::ExpansionView(Panel& window)
    : window_(window), tabs_(window, "tab", tabs, [this](int tab) { showType(tab); }) {
    addDots(window, widget<engine::PageView>(window, "pages"));
    // What cost mooncakes costs gems after the festival.
    window.own(Seasons::getInstance().changed.listen([this] { showType(tab_); }));
    // Comes last, since it uses the tabs and the page view that are set up above.
    showType(1);
}

void ExpansionView::asked(const std::any& extra1, const std::any&) {
    // Anything but an int leaves the tab as it is. Numbers out of range go to the nearest tab: 0
    // opens 1, and 9 opens 4.
    if (const auto* tab = std::any_cast<int>(&extra1)) showType(std::clamp(*tab, 1, tabs));
}

void ExpansionView::showType(int tab) {
    tab_ = tab;
    // A first tap on an old card must not count for the new one, whose price may be in another
    // currency by now.
    second_taps_.clear();
    tabs_.show(tab);
    auto& pages = widget<engine::PageView>(window_, "pages");
    // The old cards go before new pages are added, or a tab would show its goods after those of
    // the last one.
    pages.content().removeChildren();
    const auto goods = goodsOf(tab);
    // One or two goods have patterns of their own; three or more share the common one.
    const char* const card = goods.size() == 1 ? "single" : goods.size() == 2 ? "one_of_two" : "expansion";
    // Each range includes first and leaves out end: from 4 to 6, goods 4 and 5 go on the page.
    for (const auto& [first, end] : pagesOf(goods.size(), cards_on_page)) {
        auto page = engine::makeFromLayout(layout, "shelf");
        for (std::size_t i = first; i < end; ++i) page->adopt(makeCard(card, *goods[i]));
        pages.addPage(std::move(page));
    }
    pages.showPage(0, 0);
    // Without dots the cards stand in the middle.
    using enum engine::Spot::Edge;
    constexpr float below_tabs = 14;
    // The cast is not checked, so the layout has to keep the page view directly inside a Panel.
    static_cast<Panel*>(pages.parent())
        ->setSpot(pages,
                  pages.pageCount() > 1 ? engine::Spot{middle, high, {0, -below_tabs}} : engine::Spot{});
    window_.arrange();
}

// The caller gets the card and has to put it into the tree, as showType() does with adopt(). The
// handlers keep a reference to the row, so only a row that outlives the card may be passed, such
// as one from the table.
engine::NodePtr ExpansionView::makeCard(const char* pattern, const ExpansionRow& expansion) {
    auto card = engine::makeFromLayout(layout, pattern);
    card->setName(std::to_string(expansion.id));
    widget<Label>(*card, "name").setText(getlang(expansion.name));
    widget<Label>(*card, "desc").setText(getlang(expansion.desc));
    widget<Sprite>(*card, "picture").setImage("expansion_store/" + std::string(expansion.img));

    const auto& own = ExpansionMgr::getInstance();
    const ExpansionKind kind = kindOf(expansion);
    const bool worn = kind == ExpansionKind::scene && own.getData().current_scene == expansion.id;
    // Only a scene can be put on, and only one that is owned and not the current one.
    const bool usable = kind == ExpansionKind::scene && own.owns(expansion.id) && !worn;
    auto& buy_button = widget<Button>(*card, "buy");
    // A row without a price counts as costing 0.
    const int price = expansion.price.value_or(0);
    if (costsMoonCakes(expansion)) {
        // The last argument tells whether the cakes suffice: at a price of 300 it is true with 300
        // cakes and false with 299.
        showPriceIn(buy_button, moon_cake, formatNumber(price),
                    HospitalInfo::getInstance().getMoonCakes() >= price);
    } else {
        showPrice(buy_button, {.gems = price});
    }
    auto& use_button = widget<Button>(*card, "use");
    auto& done = widget<Button>(*card, "done");
    // Exactly one of the three buttons is visible: buy for what is not owned, use for an owned
    // scene that is not worn, done for whatever else is owned. An owned scene that is worn thus
    // shows done with the words of in_use.
    buy_button.setVisible(!own.owns(expansion.id));
    use_button.setVisible(usable);
    done.setVisible(own.owns(expansion.id) && !usable);
    done.setText(getlang(worn ? in_use : kind == ExpansionKind::visitor ? invited : owned));
    buy_button.onClick([this, &expansion] { buy(expansion); });
    use_button.onClick([&expansion] { send("get_switch_scene", expansion.id); });

    auto& info = widget<Button>(*card, "info");
    info.setVisible(expansion.id == equipment_box);
    info.onClick([this] { showRates(window_); });
    return card;
}

// --- Buying

void ExpansionView::buy(const ExpansionRow& expansion) {
    const bool scene = kindOf(expansion) == ExpansionKind::scene;
    // While a chest show is running, nothing but scenes can be bought.
    if (!scene && ChestShow::getInstance().running()) return;
    const int price = expansion.price.value_or(0);
    if (costsMoonCakes(expansion)) {
        // With a price of 500 and 420 cakes, 80 are missing and offerGems() takes over; with 500
        // or more the purchase goes on below.
        const int missing = price - HospitalInfo::getInstance().getMoonCakes();
        if (missing > 0) return offerGems(expansion, missing);
    } else if (!hasGems(price)) {
        return;
    }
    // Each id has its own SecondTap, made at the first tap, so taps on two different cards do not
    // add up to one purchase.
    if (second_taps_[expansion.id].on()) sendPurchase(expansion);
}

// Each missing cake costs one gem: for 80 missing ones the box shows 80 as its caption and asks 80
// gems.
void ExpansionView::offerGems(const ExpansionRow& expansion, int missing) {
    engine::Node& box = ConfirmBox::show(window_, {.text = std::string(getlang(points_missing)),
                                                   .picture = moon_cake,
                                                   .caption = std::to_string(missing),
                                                   .choices = {{.text = std::string(getlang(confirm)),
                                                                .action =
                                                                    [&expansion, missing] {
                                                                        // The gems are checked when the player confirms, not
                                                                        // when the box opens, for the amount that was
                                                                        // missing at the opening.
                                                                        if (hasGems(missing))
                                                                            sendPurchase(expansion);
                                                                    },
                                                                .look = ConfirmBox::blue,
                                                                .price = {.gems = missing}}}});
    // Ties the box to the price in cakes: once the thing costs gems, an offer to make up for cakes
    // has no more sense.
    openWhile(box, [&expansion] { return costsMoonCakes(expansion); });
}
