/*
 * Shows what the hospital earned while its player was away, and lets the player take it or pay
 * gems to double it. begin() subscribes to OfflineRewards and DailyBill; an arrival queues a
 * greeting, and that greeting opens the window. The buttons only make requests: the window
 * redraws, celebrates or closes when the matching signal comes back. show() rebuilds everything
 * from the current earnings, so it may run any number of times while window_ is set.
 */
#include "ui/absence/offline_reward_view.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/better_rooms.h"
#include "app/progress/daily_bill.h"
#include "app/progress/disease_record.h"
#include "app/progress/foresight.h"
#include "app/progress/offline_rewards.h"
#include "app/sound/sound_manager.h"
#include "app/views/goods.h"
#include "app/views/greetings.h"
#include "app/views/patient_views.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/remedies.h"
#include "ui/windows/popup.h"
#include "ui/windows/two_taps.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/offline_profits_ui.layout";
constexpr int how_it_was = 696250, bill_is_open = 695440;
// By the name that it has on the phone's bill.
constexpr int bill_was_paid = 690502, bill_title = 601300;
// The most columns there are, and also the most groups that still get the large cells.
constexpr std::size_t in_a_row = 10;

OfflineRewards& rewards() {
    return OfflineRewards::getInstance();
}

void shine(engine::Node& thing) {
    auto& light = addFlash(thing, "gamble/gamble_listen", 1.0 / 24);
    light.setPosition({thing.size().width / 2, thing.size().height / 2});
}

// Over the whole window, for a moment.
void celebrateDouble(Panel& window) {
    // The sprite below names one of these frames, so they are loaded first.
    engine::spriteFrames().load("offline/double_offline.plist");
    auto& twice = window.add<Sprite>("#double_offline_1");
    twice.setPosition({window.size().width / 2, window.size().height / 2});
    twice.setOpacity(0);
    // The fade of 0.5 seconds runs beside the 11 frames, which take about 0.46. After one more
    // second the sprite removes itself, so nobody has to keep hold of it.
    twice.run(together(engine::fadeIn(0.5),
                       sequence(animate(engine::framesOf("double_offline_%d", 1.0 / 24, 1, 11)),
                                engine::wait(1), engine::removeNode())));
    SoundManager::getInstance().playSound(SoundId::upgraded);
}

// Nobody knows by the number whether it is much: so long it takes to learn that at play.
std::string asMuchAs(long long experience) {
    constexpr int as_much_as = 692281;
    // With 200 learned in an hour, 300 are worth 90 minutes, handed to formatTime as 5400 seconds.
    // The lower bound of 1 keeps a rate of zero from dividing; less than a minute gives no text.
    const double minutes = 60 * static_cast<double>(experience) / std::max(learnedInAnHour(), 1.);
    return minutes < 1 ? "" : fillText(as_much_as, formatTime(60 * std::llround(minutes)));
}

bool mostGotWell(const Earnings::Patients& alike) {
    // Exactly half is enough: 3 of 6 count as most, 2 of 5 don't. Doubling the cured avoids a
    // division, so that nobody having come is no special case.
    return 2 * alike.cured >= alike.came;
}

// Why so few of them got well, and what helps; no words when most did.
struct Lack {
    // Empty words mean that nothing is lacking. Test these and not the reason: two of the answers
    // below have words but leave why at none.
    std::string words;
    LeaveReason why = LeaveReason::none;
    int room_type = 0;
};

Lack adviceFor(LeaveReason why, int room_type, int disease) {
    return {adviceText(why, room_type, disease), why, room_type};
}

// The first cause that fits wins, so the order matters: an obstacle to any cure comes before
// missing staff, a poor chance and a long line. The words at the end are left for a disease to
// which none of these applies.
Lack lackFor(int disease, const Earnings::Patients& alike) {
    constexpr int never_cured = 692602, rarely_cured = 691813, likely = 70;
    constexpr double long_line = 2;
    if (mostGotWell(alike)) return {};
    if (!obstacleToCure(disease).empty()) return adviceFor(LeaveReason::no_room, 0, disease);
    if (!DiseaseRecord::getInstance().cureRate(disease)) return {std::string(getlang(never_cured))};
    const DiseaseRow& row = *DiseaseRow::get(disease);
    // No chance at all means that staff is missing; a chance of 69 is blamed on the cure itself,
    // while 70 goes on to the lines.
    const auto chance = expectedCureRate(disease);
    if (!chance) return adviceFor(LeaveReason::no_staff, row.heal, disease);
    if (*chance < likely) return adviceFor(LeaveReason::failed_cure, row.heal, disease);
    // The first step with a line of two hours or more gives the advice, even if a later one is
    // longer. A room with no known line counts as 0.
    for (const CureStep& step : stepsOf(row)) {
        if (Foresight::getInstance().hours().lineBefore(step.room_type).value_or(0) >= long_line)
            return adviceFor(LeaveReason::waiting, step.room_type, disease);
    }
    // Without the player, they are cured as often as with them.
    return {std::string(getlang(rarely_cured))};
}

// From head to foot; where most got well, they jump for joy, one after the other. Every second one looks the
// other way.
void showFigure(Panel& place, const Earnings::Patients& alike, std::size_t number) {
    const bool well = mostGotWell(alike);
    std::string picture = portraitOf(alike.kind, well);
    constexpr std::string_view portraits = "model/image/", figures = "model/proud/";
    // Only the folder is exchanged, so the file keeps its name. A portrait from another folder is
    // used as it is.
    if (picture.starts_with(portraits)) picture.replace(0, portraits.size(), figures);
    auto& figure = place.add<Sprite>(picture);
    place.setSpot(figure, {.free = true});
    figure.setFlipped(number % 2);
    figure.setAnchor({0.5f, 0});
    if (!well) return;
    // Figure 7 starts after 0.6 seconds, since 7 % 5 is 2. From then on a round takes the same
    // 1.82 seconds for everyone, two moves and a wait of 1.5, so the figures stay apart as they
    // started.
    constexpr double jump = 0.16, apart = 0.3;
    constexpr std::size_t in_turn = 5;
    figure.run(
        sequence(engine::wait(apart * static_cast<double>(number % in_turn)),
                 engine::repeatForever(sequence(engine::moveBy(jump, {0, 16}), engine::moveBy(jump, {0, -16}),
                                                engine::wait(apart * in_turn)))));
}

// Those who are hardly ever cured wear a mark, and a tap tells why.
void showWhatLacks(engine::Node& patient, const std::string& why) {
    patient.find("lacking")->setVisible(!why.empty());
    // The text is captured as a copy, because the groups it comes from are gone by the time of a
    // tap.
    widget<Button>(patient, "lacking").onClick([why] { toast(why); });
}

}  // namespace

// Subscribes to everything first and starts the rewards last, so that no signal sent from there on
// is missed.
void OfflineRewardView::begin() {
    listening_.push_back(rewards().arrived.listen([this] {
        // Another night may have passed with the window open.
        if (window_) return show();
        // Dropping the waiting greeting first leaves a single one, however many arrivals come
        // before it is opened.
        Greetings::getInstance().drop(Greeting::absence);
        Greetings::getInstance().add(Greeting::absence, [this] { open(); });
    }));
    listening_.push_back(rewards().doubled.listen([this] {
        if (!window_) return;
        show();
        // show() has just filled the gains without a shine, so this has to come after it to fill
        // them again with one.
        showGains(true);
        celebrateDouble(*window_);
    }));
    listening_.push_back(DailyBill::getInstance().changed.listen([this] {
        if (window_) show();
    }));
    listening_.push_back(rewards().taken.listen([this] { close(); }));
    // Nothing closes here; it only lets the close button close the window from now on, instead of
    // asking for the rewards again.
    listening_.push_back(rewards().refused.listen([this] { refused_ = true; }));
    rewards().begin();
}

void OfflineRewardView::open() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // A greeting may come when there is no layer for windows, or when the window stands already;
    // neither may build a second one.
    if (!layer || window_) return;
    // A refusal counts for one opening only: the next time, the close button tries to take the
    // rewards again.
    refused_ = false;
    SoundManager::getInstance().playSound(SoundId::welcome);
    Panel& window = addPopup(*layer, layout, 0, 204);
    window_ = window;
    widget<Button>(window, "claim").onClick([] { rewards().take(); });
    // Nobody leaves it behind by mistake. What can't be taken now waits for the next time.
    widget<Button>(window, "close").onClick([this] { refused_ ? close() : rewards().take(); });
    // The price is asked for at the second tap, not kept from when the button was drawn.
    onSecondTap(widget<Button>(window, "double"), [] {
        if (hasGems(rewards().doublingPrice())) rewards().makeDouble();
    });
    show();
}

void OfflineRewardView::close() {
    // May be called with no window open, as the rewards can be taken without one. The panel goes
    // along with its parent.
    if (window_) window_->parent()->remove();
}

// Needs window_ to be set: open() does so before calling, and the listeners check it.
void OfflineRewardView::show() {
    constexpr int minute = 60;
    const auto seconds = rewards().seconds();
    const Earnings& earned = rewards().earnings();
    // Cut down to whole minutes: 3725 seconds are told as 3720.
    widget<Label>(*window_, "words")
        .setText(fillText(how_it_was, formatTime(seconds - seconds % minute), earned.came, earned.cured));
    std::string bills;
    // Else the purse would be emptier than it was, and nobody would say why.
    if (const auto bill = DailyBill::getInstance().justPaid())
        bills = fillText(bill_was_paid, getlang(bill_title), formatNumber(bill));
    // Both bills can stand here at once; the line break is added only when the paid one is there
    // already.
    if (const auto bill = DailyBill::getInstance().unpaid())
        bills += (bills.empty() ? "" : "\n") + fillText(bill_is_open, formatNumber(bill));
    auto& bill = widget<Label>(*window_, "bill");
    bill.setVisible(!bills.empty());
    bill.setText(bills);
    auto& twice = widget<Button>(*window_, "double");
    showPrice(twice, {0, rewards().doublingPrice()});
    twice.setVisible(!rewards().isDoubled() && !rewards().earnings().isEmpty());
    // The experience in the earnings is the single amount, so it is doubled here once the rewards
    // are: 150 are then told as the time for 300.
    widget<Label>(*window_, "worth").setText(asMuchAs(earned.experience * (rewards().isDoubled() ? 2 : 1)));
    showPatients();
    showGains(false);
}

// Whoever needs something comes first, and what would have helped most of them stands below.
void OfflineRewardView::showPatients() {
    struct Group {
        int disease;
        Earnings::Patients alike;
        Lack lack;
        // Without words there is nothing to advise, so such a group counts as 0 and sorts to the
        // back. With them, 10 who came and 3 cured make 7.
        int lost() const { return lack.words.empty() ? 0 : alike.came - alike.cured; }
    };
    std::vector<Group> groups;
    for (const auto& [disease, alike] : rewards().earnings().diseases)
        groups.push_back({disease, alike, lackFor(disease, alike)});
    // Stable, so that groups with equal losses keep the order of the earnings and don't change
    // places at a redraw.
    std::ranges::stable_sort(groups, std::greater(), &Group::lost);

    auto& patients = widget<Panel>(*window_, "patients");
    // show() comes here again at a redraw, and the old cells would stay beside the new ones.
    patients.removeChildren();
    const bool few = groups.size() <= in_a_row;
    auto arrangement = patients.arrangement();
    // 4 groups get 4 columns and 14 get 10, in rows; the lower bound keeps one column when there
    // are none. Up to 5 groups stand widely apart.
    arrangement.columns = static_cast<int>(std::clamp<std::size_t>(groups.size(), 1, in_a_row));
    arrangement.gap = groups.size() <= in_a_row / 2 ? 50 : 2;
    patients.setArrangement(arrangement);
    for (const Group& group : groups) {
        auto cell = engine::makeFromLayout(layout, few ? "large_patient" : "patient");
        // The cell is adopted only further down, so the count of children is still this figure's
        // own number, starting at 0. It decides which way the figure looks and when it jumps.
        showFigure(widget<Panel>(*cell, "figure"), group.alike, patients.childCount());
        widget<Label>(*cell, "cured")
            .setText(std::to_string(group.alike.cured) + "/" + std::to_string(group.alike.came));
        showWhatLacks(*cell, group.lack.words);
        patients.adopt(std::move(cell));
    }
    // The groups are sorted, so if the first has lost nobody, none has. The check for empty must
    // come first, as front() needs a group.
    const bool all_well = groups.empty() || !groups.front().lost();
    window_->find("lack")->setVisible(!all_well);
    if (!all_well) {
        const auto& [disease, alike, lack] = groups.front();
        widget<Label>(*window_, "who").setText(getlang(DiseaseRow::get(disease)->name));
        widget<Label>(*window_, "why").setText(lack.words);
        // The callback takes the rewards, and the signal that they were taken then closes this
        // window.
        offerRemedy(widget<Button>(*window_, "remedy"), lack.why, lack.room_type, disease,
                    [] { rewards().take(); });
    }
    window_->arrange();
}

void OfflineRewardView::showGains(bool shining) {
    auto& gains = widget<engine::List>(*window_, "gains");
    // Emptied first, since a doubling fills the list twice in a row.
    gains.clear();
    for (const auto& [item, number] : rewards().gains()) {
        auto goods = makeGoods(item, number);
        if (shining) shine(*goods);
        gains.addItem(std::move(goods));
    }
    gains.arrange();
}
