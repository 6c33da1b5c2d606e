/*
 * Turns the purchases that pay best into cards, and a tap on one into the way there. choices()
 * puts a book first and then what bestBuys() gives, while showBestBuys() fills two places of a
 * window from namedBuys(). Both build their cards with choiceOf(), so the same purchase has the
 * same sign, badge and figures in either. Its tap ends in leadTo(), which opens the window where
 * the thing can be had. No state is kept here: coins, level and rooms are read anew at each call.
 */
#include "ui/rooms/choices.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/room_dialog_target.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/rooms/room_facts.h"
#include "ui/rooms/room_ways.h"
#include "ui/windows/figures.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

using What = BestBuy::What;

// The amount is rounded to a whole number before it is shortened: 12.6 reaches shortNumber() as
// 13.
std::string plus(double amount) {
    constexpr int hour = 606457;
    return "+" + shortNumber(std::llround(amount)) + "/" + std::string(getlang(hour));
}

// For a hire, subject 1 gives the doctor and any other the nurse. For all else the subject is part
// of the picture's name: 102 gives cdbar/cdicon_102.png.
std::string signOf(const BestBuy& buy) {
    if (buy.what == What::hire) return buy.subject == 1 ? "kit/icon_doctor.png" : "kit/icon_nurse.png";
    return "cdbar/cdicon_" + std::to_string(buy.subject) + ".png";
}

Choice choiceOf(const BestBuy& buy) {
    const bool is_upgrade = buy.what == What::upgrade;
    // What is earned back first tells its hours and leaves `learned` empty, even if it also
    // teaches most; all others tell their experience and leave the hours at 0. The tap holds its
    // own copy of the purchase, because the Choice outlives the list it was made from.
    return {.sign = signOf(buy),
            .badge = is_upgrade                   ? badgeOf(buy.level)
                     : buy.what == What::research ? "kit/icon_book.png"
                                                  : "kit/plus.png",
            .name = nameOf(buy),
            .teaches_most = buy.teaches_most,
            .is_earned_back_first = buy.is_earned_back_first,
            .learned = buy.is_earned_back_first ? "" : plus(buy.more.experience),
            .hours = buy.is_earned_back_first ? earnedBackIn(buy.cost, buy.coins) : 0,
            .cost = buy.cost,
            .room_id = is_upgrade ? buy.room_id : "",
            .leads_to = [buy] { leadTo(buy); }};
}

// They cost nothing any more.
void addBooks(std::vector<Choice>& all) {
    const auto reader = bestReader();
    const RosterMember* const member = reader ? StaffRoster::getInstance().find(reader->member_id) : nullptr;
    // Without a reader, or with one who is not on the roster, the list simply has no book.
    if (!member) return;
    // The cost stays at its default of 0, which makes showChoice() write the word for free and
    // hide the coin.
    all.push_back(
        {.sign = "kit/icon_book.png",
         .name = member->name(),
         .learned = plus(reader->more.experience),
         .leads_to = [id = reader->member_id] { openWindow(DialogId::staff, id, PointAt::books); }});
}

}  // namespace

// choices() does not ask this itself, but showBestBuys() does.
bool mayCompare() {
    constexpr int from_level = 3;
    return HospitalInfo::getInstance().getLevel() >= from_level;
}

std::vector<Choice> choices() {
    constexpr std::size_t most = 4;
    std::vector<Choice> all;
    addBooks(all);
    for (const BestBuy& buy : bestBuys()) {
        // A book counts towards the four, so with one there is room for three purchases. Those
        // that come later in the order of bestBuys() are left out.
        if (all.size() < most) all.push_back(choiceOf(buy));
    }
    return all;
}

std::string wordsAboutBest(const Choice& choice) {
    constexpr int most_for_its_price = 699954;
    // Being earned back first goes before teaching most when a choice is both; with neither, the
    // words are empty.
    if (choice.is_earned_back_first) return earnedBackText(choice.hours);
    return std::string(choice.teaches_most ? getlang(most_for_its_price) : "");
}

void showChoice(engine::Panel& card, const Choice& choice) {
    constexpr int free = 603105, back_in = 699100;
    const bool is_bought = choice.cost > 0;
    // A label without words is hidden, so a card that is filled again shows nothing of the choice
    // before.
    const auto write = [&card](const char* name, const std::string& words) {
        widget<Label>(card, name).setText(words);
        card.find(name)->setVisible(!words.empty());
    };
    widget<Sprite>(card, "sign").setImage(choice.sign);
    card.find("badge")->setVisible(!choice.badge.empty());
    // An empty name is never set as a picture: the sprite keeps its old one, but is hidden.
    if (!choice.badge.empty()) widget<Sprite>(card, "badge").setImage(choice.badge);
    write("name", choice.name);
    write("learned", choice.learned);
    card.find("star")->setVisible(!choice.learned.empty());
    write("costs", is_bought ? formatNumber(choice.cost) : std::string(getlang(free)));
    card.find("coin")->setVisible(is_bought);
    // The colour is set in both cases, since the card may have been filled before. A price that
    // equals the coins can be paid and stays plain: 500 of 500 is plain, 501 of 500 is not.
    widget<Label>(card, "costs")
        .setColor(choice.cost > HospitalInfo::getInstance().getCoins() ? ink::lack : ink::plain);
    write("earned_back", choice.is_earned_back_first ? earnedBackText(choice.hours, back_in) : "");
    showMedals(card, choice.teaches_most, choice.is_earned_back_first);
}

void showMedals(engine::Node& card, bool teaches_most, bool is_earned_back_first) {
    card.find("teaches_most")->setVisible(teaches_most);
    card.find("is_earned_back_first")->setVisible(is_earned_back_first);
    // The parent of `medals` has to be a Panel, as the cast does not check it. It is arranged
    // last, when both medals have their new visibility.
    static_cast<engine::Panel*>(card.find("medals")->parent())->arrange();
}

std::vector<BestBuy> showBestBuys(engine::Node& window) {
    constexpr std::array places = {"first", "second"};
    auto& signs = widget<engine::Panel>(window, "best_buys");
    // Below the level for comparing, the list is empty: that hides the whole panel, and the caller
    // gets the empty list too.
    const std::vector<BestBuy> buys = mayCompare() ? namedBuys() : std::vector<BestBuy>();
    signs.setVisible(!buys.empty());
    for (std::size_t place = 0; place < places.size(); ++place) {
        auto& sign = widget<Button>(signs, places[place]);
        sign.setVisible(place < buys.size());
        // Places beyond the end of the list are hidden and skipped, so the index below stays
        // within it. With one purchase, `second` goes.
        if (!sign.visible()) continue;
        const BestBuy& buy = buys[place];
        showChoice(sign, choiceOf(buy));
        sign.onClick([buy] { leadTo(buy); });
    }
    return buys;
}

void leadTo(const BestBuy& buy) {
    switch (buy.what) {
        case What::upgrade: {
            // True means that the player was led to a builder instead, and the upgrade window must
            // not open as well.
            if (leadToBusyBuilder()) return;
            // The room is looked up at the tap, as it may have changed or gone since the card was
            // filled. The window then gets its present look.
            const Room* const room = RoomMgr::getInstance().find(buy.room_id);
            if (!room) return;
            lookAt(*room);
            return openWindow(DialogId::room_upgrade, RoomDialogTarget{buy.room_id, room->view().look()});
        }
        case What::hire:
            return openWindow(DialogId::recruit, buy.subject);
        case What::room:
            return leadToRoom(buy.subject, true);
        case What::research:
            return openWindow(DialogId::research_step, buy.subject);
        case What::land:
            return openWindow(DialogId::unlock_land, buy.land);
    }
}
