/*
 * Fills a panel with the shop of one season: purses of collected currency, a shelf of goods and
 * the time left. The constructor builds the cards once, and show() later rewrites only what can
 * change on them, when the purse, the season or keepUp() calls for it. A tap on a card opens a box
 * through showGood(), and its trade button leads to take(), which ends in a purchase, a refusal or
 * an offer to pay with gems. Both kinds of popup share the handle box_, so one replaces the other.
 */
#include "ui/events/event_shop.h"

#include <array>
#include <string>

#include "app/config/dialog_id.h"
#include "app/events/event_purse.h"
#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/ink.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/devices.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/help/window_help.h"
#include "ui/staff/staff_facts.h"
#include "ui/vehicles/car_dealer.h"
#include "ui/windows/keep_up.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/event_shop.layout";

// What differs from season to season. The name is also the start of the card's pattern: "easter"
// is the shop and "easter_good" one of its cards. Places in currency that a season does not fill
// are null, so read only as many as it has kinds.
struct Look {
    const char* name;  // of its patterns in the layout
    std::array<const char*, 4> currency;
    int missing;  // what is said when some of it is
    // How the event goes: its first line, how many, and a title.
    int help, lines, title;
    int dialog;
};

// The looks are static, so the reference stays valid after the call. A season without a case of
// its own gets the summer look.
const Look& lookOf(Season season) {
    static const Look summer{"summer",        {"summer/summer_star.png"}, 632472, 632451, 4, 609501,
                             DialogId::summer};
    static const Look easter{"easter",
                             {"easter/egg_red_small.png", "easter/egg_green_small.png",
                              "easter/egg_blue_small.png", "easter/egg_yellow_small.png"},
                             609507,
                             609502,
                             4,
                             609501,
                             DialogId::easter_shop};
    static const Look mid_autumn{"mid_autumn", {"midautumn/moon_cake_icon.png"}, 631520, 631522, 4,
                                 609501,       DialogId::mid_autumn_shop};
    static const Look party{"party", {"event/party_ticket.png"}, 630615, 630621, 4,
                            630620,  DialogId::party_shop};
    static const Look christmas{"christmas", {"christmas/christmas_sock.png"}, 603519, 603519, 1,
                                603518,      DialogId::christmas_shop};
    switch (season) {
        case Season::easter:
            return easter;
        case Season::mid_autumn:
            return mid_autumn;
        case Season::party:
            return party;
        case Season::christmas:
            return christmas;
        default:
            return summer;
    }
}

// All four colours cost the same: one egg stands for them.
const char* priceSign(Season season) {
    return season == Season::easter ? "event/eggs.png" : lookOf(season).currency[0];
}

std::string priceOf(const EventGood& good) {
    // The price is meant for each kind: with four kinds and a price of 50 the text is "4 x 50",
    // with a single kind just "50".
    const auto kinds = currencyOf(good.season).kinds;
    const std::string of_each = formatNumber(good.price);
    return kinds > 1 ? std::to_string(kinds) + " x " + of_each : of_each;
}

std::string pictureOf(const EventGood& good) {
    switch (good.kind) {
        case GoodsKind::vehicle:
            // This calls the overload for a vehicle's row, not this function again. The row is
            // dereferenced at once, so a good of this kind must name an existing vehicle.
            return pictureOf(*VehicleRow::get(good.thing));
        case GoodsKind::item:
            return "img/" + iconOf(good.thing);
        default:
            return "event/good_" + std::to_string(good.thing) + ".png";
    }
}

// Staff stand on the lower edge, everything else in the middle.
void showPicture(engine::Node& card, const EventGood& good) {
    const bool is_staff = good.kind == GoodsKind::staff;
    auto &picture = widget<Sprite>(card, "picture"), &portrait = widget<Sprite>(card, "portrait");
    // Card and box layouts hold both sprites, and exactly one of them is visible.
    picture.setVisible(!is_staff);
    portrait.setVisible(is_staff);
    if (is_staff) {
        portrait.setImage(portraitOf(*EmployeeRow::get(good.thing)));
    } else {
        picture.setImage(pictureOf(good));
    }
}

std::string nameOf(const EventGood& good) {
    // The number depends on the hospital's level, which is why show() writes the names anew each
    // time. Three pieces give the name followed by " x3", a single one the bare name.
    const auto number = numberIn(good, HospitalInfo::getInstance().getLevel());
    const std::string name(getlang(good.name));
    return number > 1 ? name + " x" + formatNumber(number) : name;
}

int descriptionOf(const EventGood& good) {
    // A description of 0 means the good has no text of its own, and the item's text stands in.
    return good.description ? good.description : descriptionOfItem(good.thing);
}

// After its end there are some days to spend the rest.
std::string timeOf(Season season) {
    constexpr int closes_in = 632455;
    const Seasons& seasons = Seasons::getInstance();
    // Only the grace phase gets the second part, the time left for spending.
    if (seasons.phase(season) != SeasonPhase::grace) return seasons.timeText(season);
    return seasons.timeText(season) + " · " + fillText(closes_in, formatTime(seasons.secondsToSpend(season)));
}

std::string takenOf(const EventGood& good) {
    // With 2 bought of at most 5 the label reads "2/5". A limit of 0 leaves it empty.
    if (!good.most) return "";
    return std::to_string(EventPurse::getInstance().bought(good)) + "/" + std::to_string(good.most);
}

}  // namespace

EventShop::EventShop(Panel& window, Panel& place, Season season)
    : window_(window), goods_(goodsOf(season)), season_(season) {
    const Look& look = lookOf(season);
    explainWith(widget<Button>(window, "help"), look.help, look.lines, look.title);
    // This has to come before makeGoods() and show(), as both look for their parts inside shop_.
    shop_ = static_cast<Panel*>(&place.adopt(engine::makeFromLayout(layout, look.name)));
    makeGoods();
    show();
    // The callbacks capture this, so their registrations are kept in a member of the shop.
    listening_.push_back(EventPurse::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(Seasons::getInstance().changed.listen([this] { keepHours(); }));
    keepUp(window, [this] { show(); });
    // New staff are in the player's hand: they need to see the hospital.
    listening_.push_back(EventPurse::getInstance().taken.listen([this](const EventGood& good) {
        if (good.kind == GoodsKind::staff) closeWindow(lookOf(season_).dialog);
    }));
    // Only the clock is rewritten each second; the cards wait for a real change.
    shop_->every(1, [this] { widget<Label>(*shop_, "time_left").setText(timeOf(season_)); });
}

// Once it closes, nothing can be spent here any more.
void EventShop::keepHours() {
    // Any other change of phase, such as the one into grace, just redraws the shop.
    if (Seasons::getInstance().phase(season_) != SeasonPhase::closed) return show();
    // The refusal concerns the whole shop and no single good, so an empty one is passed.
    tellRefusal({}, EventTrade::Outcome::over);
    closeWindow(lookOf(season_).dialog);
}

void EventShop::makeGoods() {
    auto& shelf = widget<Panel>(*shop_, "goods");
    // The click handlers keep references to these elements. That works because goods_ is const and
    // its elements never move; iterating over a copy here would leave the handlers dangling.
    for (const EventGood& good : goods_) {
        auto& card = static_cast<Button&>(
            shelf.adopt(engine::makeFromLayout(layout, std::string(lookOf(season_).name) + "_good")));
        // show() finds the card again by this name: good number 7 is "good7". The numbers must
        // therefore differ within one shop.
        card.setName("good" + std::to_string(good.number));
        showPicture(card, good);
        widget<Sprite>(card, "icon").setImage(priceSign(season_));
        card.onClick([this, &good] { showGood(good); });
    }
}

void EventShop::showPurses(Panel& purses, const char* pattern) const {
    const Collected has = EventPurse::getInstance().has(season_);
    // The panel is emptied first, because this runs again with every change of the purse and would
    // otherwise add a second row of purses.
    purses.removeChildren();
    for (std::size_t kind = 0; kind < currencyOf(season_).kinds; ++kind) {
        engine::Node& purse = purses.adopt(engine::makeFromLayout(layout, pattern));
        widget<Sprite>(purse, "icon").setImage(lookOf(season_).currency[kind]);
        widget<Label>(purse, "amount").setText(formatNumber(has[kind]));
    }
}

void EventShop::show() {
    showPurses(widget<Panel>(*shop_, "purses"), "purse");
    widget<Label>(*shop_, "time_left").setText(timeOf(season_));
    for (const EventGood& good : goods_) {
        engine::Node& card = *shop_->find("good" + std::to_string(good.number));
        widget<Label>(card, "name").setText(nameOf(good));
        const EventTrade offer = EventPurse::getInstance().offer(good);
        auto& price = widget<Label>(card, "price");
        price.setText(priceOf(good));
        // The colour alone tells whether the purse covers the price. The card can be tapped either
        // way, since take() deals with a shortage.
        price.setColor(offer.isCovered() ? ink::plain : ink::caption);
        widget<Label>(card, "taken").setText(takenOf(good));
        card.find("works_here")->setVisible(offer.outcome == EventTrade::Outcome::works_here);
    }
    // Arranging comes last, when all texts have their new lengths.
    window_.arrange();
}

void EventShop::showGood(const EventGood& good) {
    // A box that is still open is removed before the handle moves on to the new one; afterwards
    // nothing here could reach it.
    if (box_) box_->remove();
    Panel& box = addPopup(window_, "ui/ui/event_good.layout");
    // The handle refers to the popup's parent, so removing it takes the box along.
    box_ = *box.parent();
    showPicture(box, good);
    widget<Label>(box, "title").setText(nameOf(good));
    widget<Label>(box, "description").setText(getlang(descriptionOf(good)));
    widget<Label>(box, "taken").setText(takenOf(good));
    const auto* const staff = good.kind == GoodsKind::staff ? EmployeeRow::get(good.thing) : nullptr;
    box.find("figures")->setVisible(staff != nullptr);
    if (staff) {
        showFigures(box, *staff);
    } else {
        // It is said in a few words.
        constexpr float shorter = 76;
        // The box and its ground lose the same height and keep fitting each other: 400 points
        // would become 324.
        for (Panel* const part : {&box, &widget<Panel>(box, "ground")})
            part->setSize({part->size().width, part->size().height - shorter});
    }
    widget<Button>(box, "trade").onClick([this, &good] { take(good); });
    showTrade(box, good);
    // The box itself owns this listener, because the callback writes into the box and must not run
    // after it is gone.
    box.own(EventPurse::getInstance().changed.listen([this, &box, &good] { showTrade(box, good); }));
}

// Runs when the box opens and again with each change of the purse, so whatever it shows or hides
// is set both ways. A good that sells out while the box is open swaps the button for the grey
// words.
void EventShop::showTrade(Panel& box, const EventGood& good) const {
    auto& trade_button = widget<Button>(box, "trade");
    const EventTrade offer = EventPurse::getInstance().offer(good);
    showPriceIn(trade_button, priceSign(season_), priceOf(good), offer.isCovered());
    showPurses(widget<Panel>(box, "purses"), "flat_purse");
    // Where there is nothing to trade, grey words say why.
    constexpr int sold_out = 679844, works_here = 679602;
    const bool is_hired = offer.outcome == EventTrade::Outcome::works_here;
    const bool is_had = is_hired || offer.outcome == EventTrade::Outcome::sold_out;
    auto& why_not = widget<Button>(box, "why_not");
    // The words for sold out are also set when a trade is possible, but then the next line hides
    // them.
    why_not.setText(getlang(is_hired ? works_here : sold_out));
    why_not.setVisible(is_had);
    trade_button.setVisible(!is_had);
    box.arrange();
}

void EventShop::take(const EventGood& good) {
    // The offer is asked for afresh, as the purse may have changed since the box was drawn.
    const EventTrade offer = EventPurse::getInstance().offer(good);
    // Being short is handled ahead of the other refusals, because it can still end in a purchase
    // with gems.
    if (offer.outcome == EventTrade::Outcome::short_of_it) return offerGems(good, offer);
    if (offer.outcome != EventTrade::Outcome::agreed) return tellRefusal(good, offer.outcome);
    EventPurse::getInstance().take(good);
    if (box_) box_->remove();
}

void EventShop::offerGems(const EventGood& good, const EventTrade& offer) {
    // Nobody sells socks.
    if (!offer.gems) {
        // An offer of 0 gems means that the shortage cannot be bought off. A toast says what is
        // missing, and the box of the good stays open.
        constexpr float below_the_box = 70;
        return ToastTips::getInstance().addItem(
            getlang(lookOf(season_).missing), engine::Point{engine::stage().size().width / 2, below_the_box});
    }
    if (box_) box_->remove();
    Panel& box = addPopup(window_, "ui/ui/event_missing.layout");
    box_ = *box.parent();
    widget<Label>(box, "words").setText(getlang(lookOf(season_).missing));
    for (std::size_t kind = 0; kind < offer.missing.size(); ++kind) {
        // Kinds that suffice are left out: if 0, 5, 0 and 2 eggs are missing, only the green and
        // the yellow ones are listed.
        if (!offer.missing[kind]) continue;
        engine::Node& thing = widget<Panel>(box, "things")
                                  .adopt(engine::makeFromLayout("ui/ui/event_missing.layout", "missing"));
        widget<Sprite>(thing, "icon").setImage(lookOf(season_).currency[kind]);
        widget<Label>(thing, "number").setText(formatNumber(offer.missing[kind]));
    }
    auto& buy = widget<Button>(box, "buy");
    showPrice(buy, {.gems = offer.gems});
    // The gems are copied, since offer is a local of take() and gone by the time of the tap. The
    // good may stay a reference, as it lives in goods_.
    buy.onClick([this, &good, gems = offer.gems] {
        // If this fails, nothing is taken and the box stays for another try.
        if (!hasGems(gems)) return;
        EventPurse::getInstance().take(good);
        box_->remove();
    });
    box.arrange();
}

template <Season season>
EventShopWindow<season>::EventShopWindow(Panel& window)
    : shop_(window, widget<Panel>(window, "shop"), season) {}

// The constructor is defined here and not in the header, so each season with a window of its own
// needs a line here; without it the program would not link.
template class EventShopWindow<Season::easter>;
template class EventShopWindow<Season::mid_autumn>;
template class EventShopWindow<Season::party>;
template class EventShopWindow<Season::christmas>;
