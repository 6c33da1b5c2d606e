/*
 * Sells goods for ad tickets and offers a film that earns more of them. The constructor makes a
 * card for each good of the hospital's level, and show then fills in what can change: tickets,
 * prices, what is left today and the state of the television. A tap on a card goes through choose,
 * which refuses or opens the box of confirm, and the trade itself is left to FilmRewards. Its two
 * signals lead back here: changed draws everything again, exchanged thanks for the good.
 */
#include "ui/films/film_shop_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/films/film_rewards.h"
#include "app/hospital_info.h"
#include "app/views/ink.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/devices.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/staff.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

using Trade = FilmRewards::Trade;

constexpr const char* layout = "ui/ui/video_staff_ui.layout";

// The name ties a card to its good: makeGoods sets it and show finds the card by it, so ids must
// differ within the shop.
std::string nameOf(const FilmShopRow& good) {
    return "good" + std::to_string(good.id);
}

bool canPay(const FilmShopRow& good) {
    return HospitalInfo::getInstance().held(HospitalKey::ad_tickets) >= good.price;
}

// Staff stand on the lower edge of their ground, everything else in its middle.
void showPicture(engine::Node& card, const FilmShopRow& good) {
    const auto* const staff = EmployeeRow::get(good.item);
    card.find("picture")->setVisible(!staff);
    card.find("portrait")->setVisible(staff);
    if (staff) {
        widget<Sprite>(card, "portrait").setImage(portraitOf(*staff));
    } else {
        widget<Sprite>(card, "picture")
            .setImage("img/" + (isDevice(good) ? "build_" + std::to_string(good.item) + ".png"
                                               : std::string(good.image)));
    }
}

// The two tickets are tested first, as they have texts of their own here. Devices bring theirs in
// their row, and the rest is looked up as an item. Staff have no text here: confirm shows their
// figures instead.
int wordsAbout(const FilmShopRow& good) {
    constexpr int one_spin = 631603, more_tries = 632160;
    return good.item == spin_ticket    ? one_spin
           : good.item == stage_ticket ? more_tries
           : isDevice(good)            ? DeviceRow::get(good.item)->desc
                                       : descriptionOfItem(good.item);
}

// Only for a state other than agreed: whatever is neither too_many nor no_room is answered with
// works_here.
void refuse(Trade why) {
    constexpr int too_many = 632212, no_room = 609497, works_here = 632828;
    toast(why == Trade::too_many ? too_many : why == Trade::no_room ? no_room : works_here);
}

}  // namespace

// The goods are chosen once, by the level at opening. A level gained while the shop is open
// changes nothing on the shelf.
FilmShopView::FilmShopView(Panel& window)
    : window_(window), goods_(adGoodsFor(HospitalInfo::getInstance().getLevel())) {
    widget<Button>(window, "watch").onClick([] {
        // The film takes the whole screen.
        closeWindow(DialogId::film_shop);
        FilmRewards::getInstance().toShowAd(Film::tickets);
    });
    // Before the first show, which looks up each card by name and expects to find it.
    makeGoods();
    auto& films = FilmRewards::getInstance();
    listening_.push_back(films.changed.listen([this] { show(); }));
    listening_.push_back(films.exchanged.listen([this](const auto& good) { thank(good); }));
    show();
}

void FilmShopView::makeGoods() {
    auto& shelf = widget<Panel>(window_, "goods");
    for (const auto* const good : goods_) {
        // The cast needs the layout's "good" to be a Button at its root.
        auto& card = static_cast<Button&>(shelf.adopt(engine::makeFromLayout(layout, "good")));
        card.setName(nameOf(*good));
        showPicture(card, *good);
        widget<Label>(card, "name").setText(getlang(good->name));
        card.onClick([this, good] { choose(*good); });
    }
}

void FilmShopView::show() {
    widget<Label>(window_, "tickets")
        .setText(std::to_string(HospitalInfo::getInstance().held(HospitalKey::ad_tickets)));
    for (const auto* const good : goods_) {
        // Cards stay as they are made; only their changing parts are set again.
        engine::Node& card = *window_.find(nameOf(*good));
        auto& price = widget<Label>(card, "price");
        price.setText(std::to_string(good->price));
        price.setColor(canPay(*good) ? ink::plain : ink::too_dear);
        const bool is_staff = EmployeeRow::get(good->item) != nullptr;
        const int left = FilmRewards::getInstance().leftToday(*good);
        // Staff have no daily count on their card. For other goods, 2 left of 3 reads 2/3.
        widget<Label>(card, "left")
            .setText(is_staff ? "" : std::to_string(left) + "/" + std::to_string(good->daily_num));
        card.find("works_here")->setVisible(is_staff && FilmRewards::canExchange(*good) == Trade::works_here);
    }
    showTelevision();
    window_.arrange();
}

// Picture and words weigh the same facts in a different order. For the picture, having had enough
// comes first. For the words, a film on offer comes first and leaves them empty, then a waiting
// reward, and only then the reason why there is no film.
void FilmShopView::showTelevision() {
    constexpr int no_more_today = 630796, in_a_minute = 679840, reward_waits = 679842;
    auto& films = FilmRewards::getInstance();
    const bool is_on = films.offers(Film::tickets), over = films.hasHadEnough(Film::tickets);
    widget<Sprite>(window_, "tv")
        .setImage(std::string("adshop/ad_tv_") +
                  (over    ? "used"
                   : is_on ? "normal"
                           : "noad") +
                  ".png");
    widget<Button>(window_, "watch").setEnabled(is_on);
    widget<Label>(window_, "status")
        .setText(is_on                              ? ""
                 : films.rewardWaits(Film::tickets) ? getlang(reward_waits)
                                                    : getlang(over ? no_more_today : in_a_minute));
}

// The order decides which reason is heard. Staff who already work here are refused before the
// price is looked at, so nobody is sent to collect tickets for them. Missing tickets come before a
// lack of room, and the daily limit is last.
void FilmShopView::choose(const FilmShopRow& good) {
    constexpr int too_few_tickets = 632211, no_more_today = 632410;
    const Trade state = FilmRewards::canExchange(good);
    if (state == Trade::works_here) return refuse(state);
    if (!canPay(good)) return toast(too_few_tickets);
    if (state != Trade::agreed) return refuse(state);
    if (!FilmRewards::getInstance().leftToday(good)) return toast(no_more_today);
    confirm(good);
}

void FilmShopView::confirm(const FilmShopRow& good) {
    constexpr int trade_for_this = 632213;
    // Another finger may have asked about something else.
    if (box_) box_->remove();
    Panel& box = addPopup(window_, "ui/ui/ad_good.layout");
    // The parent of the panel is kept, so that removing it takes the whole popup away and not just
    // its inner panel.
    box_ = *box.parent();
    showPicture(box, good);
    widget<Label>(box, "title").setText(getlang(good.name));
    widget<Label>(box, "words").setText(fillText(trade_for_this, good.price));
    widget<Label>(box, "price").setText(std::to_string(good.price));
    // Of staff one sees what they can do, of all else what it is good for.
    const auto* const staff = EmployeeRow::get(good.item);
    auto& about = widget<Label>(box, "about");
    about.setVisible(!staff);
    if (!staff) about.setText(getlang(wordsAbout(good)));
    box.find("figures")->setVisible(staff);
    if (staff) {
        showFigures(box, *staff);
    } else {
        // It is said in a few words.
        constexpr float shorter = 56;
        // Both lose the same height, so the ground still fits the box. This has to come before the
        // box is arranged.
        for (Panel* const part : {&box, &widget<Panel>(box, "ground")})
            part->setSize({part->size().width, part->size().height - shorter});
    }
    widget<Button>(box, "trade").onClick([this, &good] {
        // Asked again, since the answer may have changed while the box was open. The box goes in
        // either case, and a refusal then gives its reason.
        const Trade state = FilmRewards::canExchange(good);
        box_->remove();
        state == Trade::agreed ? FilmRewards::getInstance().toExchange(good) : refuse(state);
    });
    box.arrange();
}

// Staff close the shop. After that nothing of the view is used, only the good. Gear is tested
// before devices, and what is neither gets the general words.
void FilmShopView::thank(const FilmShopRow& good) {
    constexpr int it_is_yours = 630423, in_the_bag = 632214, in_storage = 609496;
    if (EmployeeRow::get(good.item)) closeWindow(DialogId::film_shop);
    toast(GearRow::get(good.item) ? in_the_bag : isDevice(good) ? in_storage : it_is_yours);
}
