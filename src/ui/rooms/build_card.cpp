/*
 * Builds a card for a room type, a device or a rune, with a front and a back that turn into each
 * other. The constructor lets factsOf() gather the figures, and fill() writes them into the
 * layout. For rooms, showWorth() then adds what another one would bring, and does so again
 * whenever Foresight reports something found. The widgets also hold state: whether `lock`, `time`
 * and `back` are visible is read back by other methods, so fill() has to run before them.
 */
#include "ui/rooms/build_card.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "app/advisor/complaints.h"
#include "app/config/dialog_id.h"
#include "app/events/bonus_days.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/research.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room_mgr.h"
#include "app/views/goods.h"
#include "app/views/ink.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/care_rules.h"
#include "data/device_types.h"
#include "data/devices.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/perks.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/shake_head.h"
#include "hospital/cure_chance.h"
#include "hospital/devices.h"
#include "ui/rooms/purchases.h"
#include "ui/rooms/research_lines.h"
#include "ui/windows/figures.h"

using engine::Button;
using engine::Label;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int staff_needed = 505017, in_stock = 603106;
constexpr int receives = 677103, diagnoses = 677104, cures = 677105, needs_care = 677106;
constexpr int can_be_treated = 697881, with_research = 699953, times_dearer = 691812;
// In seconds, for each half of the turn: the card is narrowed for 0.1 and widened for 0.1.
constexpr double quarter_turn = 0.1;

// What a device is good for: one sign, and how much.
struct Good {
    const char* sign = "";
    // Empty for a device without any such use; fill() then hides the whole sign.
    std::string much = {};
};
// Treats the device as if it stood alone, and keeps the largest of its four figures. With 2 for
// plants and 5 for mood the card says +5 beside the sign for mood; of equal figures the one listed
// first wins.
Good goodOf(const DeviceRow& device) {
    constexpr int seat_round = 10;  // seconds
    const std::array one{PlacedDevice{.type = device.id}};
    const Comfort around = comfortOf(one);
    const Needs good = hospital::goodOf(device.kind());
    const std::pair<int, const char*> all[] = {{around.plants, "kit/icon_plant.png"},
                                               {around.air, "kit/icon_warmth.png"},
                                               {good.mood, "kit/icon_mood.png"},
                                               {good.drink, "kit/icon_thirst.png"}};
    const auto [much, sign] = *std::ranges::max_element(all, {}, &std::pair<int, const char*>::first);
    if (!much) return {};
    // A seat works over time, so its figure is given per ten seconds; other kinds get the bare
    // number.
    const std::string every = device.kind() == DeviceKind::seat ? "/" + formatTime(seat_round) : "";
    return {sign, "+" + std::to_string(much) + every};
}

}  // namespace

// What a card says, whatever stands on it.
struct BuildCard::Facts {
    int name = 0, desc = 0;
    std::string purpose;
    Price price;
    int seconds = 0;  // until a room can treat somebody, or for which a rune works
    int unlock_lv = 0, unlock_desc = 0;
    int profession = 0, staff = 0;
    const ResearchRow* lacks = nullptr;  // the research without which it treats nobody
    int held = 0;                        // runes in the bag are shown instead of a price
    int rate = 100;                      // what it costs today, in percent
    int owned = 0, waiting = 0;          // such rooms, and patients before them
    long long times_dearer = 1;          // than the first of them
    hospital::TreatedMore treated = {};  // by the first of them
    Good good = {};                      // of a device
};

// Each tab has its own table, and the id must be one of that table, as the row is used without a
// check. What a branch doesn't set keeps its default, which fill() takes as nothing to show: a
// room, for one, keeps a rate of 100 and so never carries the sign of a sale.
BuildCard::Facts BuildCard::factsOf(BuildTab tab, int id) {
    if (tab == BuildTab::devices) {
        const auto& row = *DeviceRow::get(id);
        return {.name = row.name,
                .desc = row.desc,
                .purpose = row.time > 0 ? fillText(needs_care, formatTime(row.time)) : "",
                .price = devicePrice(id),
                .unlock_lv = row.unlock_lv,
                .unlock_desc = row.unlock_desc,
                .rate = BonusDays::getInstance().rate(perk::device_price),
                .good = goodOf(row)};
    }
    if (tab == BuildTab::runes) {
        const auto& row = *RuneRow::get(id);
        return {.name = row.name,
                .desc = row.desc,
                .price = runePrice(id),
                .seconds = row.time,
                .held = runesHeld(id),
                .rate = BonusDays::getInstance().rate(perk::booster_price)};
    }
    const auto& row = *RoomTypeRow::get(id);
    // The price depends on how many there are already, so this is the price of the next one, not
    // of the first.
    const auto price = roomPrice(id, RoomMgr::getInstance().getRoomCountByType(id));
    const long long first = roomPrice(id, 0).value_or(Price{}).money;
    const auto* const hospital = OnShow::getInstance().own();
    // One goes on while the other does.
    const auto* const lacks = Research::getInstance().lackedBy(id);
    // Rounded up: 61 seconds become 120, while 60 stay 60. The card then shows the longer of this
    // and the building time, not their sum.
    const int research_time = lacks ? (lacks->upgrade_cd + 59) / 60 * 60 : 0;  // in whole minutes
    // Reception is tested first, so it is named as such whatever its `tp` is. A type that matches
    // nothing gets 0, and with it an empty purpose.
    const int purpose = isReception(id) ? receives : row.tp == 1 ? diagnoses : row.tp == 2 ? cures : 0;
    return {.name = row.name,
            .desc = row.desc,
            .purpose = purpose ? std::string(getlang(purpose)) : "",
            .price = price.value_or(Price{}),
            .seconds = std::max(row.build_cd, research_time),
            .unlock_lv = row.unlock_lv,
            .unlock_desc = row.unlock_desc,
            .profession = row.employs,
            .staff = row.lang_id,
            .lacks = lacks,
            .owned = RoomMgr::getInstance().getRoomCountByType(id),
            .waiting = hospital ? waitingFor(*hospital, id) : 0,
            .times_dearer = price && first ? price->money / first : 1,
            .treated = hospital ? hospital::treatedMoreWith(*hospital, id) : hospital::TreatedMore()};
}

// room_type_ is 0 for devices and runes. That 0 also serves as the mark by which later steps leave
// out what concerns only rooms.
BuildCard::BuildCard(BuildTab tab, int id)
    : room_type_(tab == BuildTab::devices || tab == BuildTab::runes ? 0 : id) {
    engine::Panel& layout = engine::loadLayout(*this, "ui/ui/build_item.layout");
    setSize(layout.size());
    layout.setPosition({layout.size().width / 2, layout.size().height / 2});
    card_ = &widget<engine::Panel>(layout, "card");
    widget<Sprite>(*card_, "picture")
        .setImage((tab == BuildTab::runes ? "img/bag_rune_" : "img/build_") + std::to_string(id) + ".png");
    widget<Button>(*card_, "info").onClick([this] { playRotate(); });
    card_->find("new")->setVisible(NewRoomTypes::getInstance().isNew(id));
    const Facts facts = factsOf(tab, id);
    fill(facts);
    if (!room_type_) return;
    // Set before showWorth(), which may need it through useOfAnother(). fill() has to come earlier
    // too, since it sets cost_ and the visibility of `time`.
    waiting_ = facts.waiting;
    found_ = Foresight::getInstance().found.listen([this] { showWorth(); });
    showWorth();
}

// Writes both sides in one go, whichever is visible, so that turning the card needs no new figures
// except the patients.
void BuildCard::fill(const Facts& facts) {
    const std::string name(getlang(facts.name));
    widget<Label>(*card_, "name").setText(name);
    widget<Label>(*card_, "back_name").setText(name);
    widget<Label>(*card_, "purpose").setText(facts.purpose);
    card_->find("purpose")->setVisible(!facts.purpose.empty());
    widget<Label>(*card_, "description").setText(getlang(facts.desc));
    const bool by_staff = facts.staff != 0;
    card_->find("staff")->setVisible(by_staff);
    if (by_staff) {
        widget<Label>(*card_, "staff")
            .setText(std::string(getlang(staff_needed)) + std::string(getlang(facts.staff)));
    }
    card_->find("doctor")->setVisible(facts.profession == 1);
    card_->find("nurse")->setVisible(facts.profession == 2);

    const int research = facts.lacks ? facts.lacks->upgrade_money : 0;
    // Includes the research still lacking: a room for 3000 with research for 2000 is shown, and
    // later weighed against its gain, as 5000.
    cost_ = facts.price.money + research;
    // Just one of three is shown: the stock goes before gems, and gems before coins.
    const bool held = facts.held > 0, for_gems = !held && facts.price.gems > 0;
    for (const char* part : {"gems", "gem"}) card_->find(part)->setVisible(for_gems);
    for (const char* part : {"money", "coin"}) card_->find(part)->setVisible(!held && !for_gems);
    card_->find("store")->setVisible(held);
    widget<Label>(*card_, "cost")
        .setText(held ? fillText(in_stock, facts.held) : formatNumber(for_gems ? facts.price.gems : cost_));
    // The rate is what remains to be paid: at 80 the sign says 20 off, at 100 it is hidden. What
    // lies in the bag costs nothing now, so it shows no sale.
    card_->find("sale")->setVisible(!held && facts.rate < 100);
    widget<Label>(*card_, "off").setText("-" + asPercent(100 - facts.rate));
    const bool locked = facts.unlock_lv > HospitalInfo::getInstance().getLevel();
    const bool is_good = !facts.good.much.empty() && !locked;
    card_->find("good")->setVisible(is_good);
    if (is_good) widget<Sprite>(*card_, "good_sign").setImage(facts.good.sign);
    widget<Label>(*card_, "good_much").setText(facts.good.much);
    // showWorth() reads this visibility back: a room whose time is hidden gets no figures about
    // its worth.
    card_->find("time")->setVisible(facts.seconds > 0 && !locked);
    widget<Label>(*card_, "duration").setText(formatTime(facts.seconds));
    card_->find("lock")->setVisible(locked);
    const auto count = [this](const char* what, int number) {
        card_->find(what)->setVisible(number > 0);
        // Looked up inside its own part, because `owned` and `waiting` each have a child called
        // `number`.
        widget<Label>(*card_->find(what), "number").setText(std::to_string(number));
    };
    // Takes the place of the count of owned rooms. The factor comes from a whole division, so a
    // next room at 1900 after a first at 1000 gives 1 and isn't called dearer; at 3000 it gives 3.
    const bool is_dearer = facts.times_dearer > 1 && !facts.lacks;
    count("owned", is_dearer ? 0 : facts.owned);
    card_->find("dearer")->setVisible(is_dearer);
    // The text speaks of the room to be bought: with two owned it is given 3, and then the factor.
    widget<Label>(*card_, "times")
        .setText(fillText(times_dearer, facts.owned + 1, static_cast<int>(facts.times_dearer)));
    count("waiting", locked || facts.lacks ? 0 : facts.waiting);
    auto& lacks = widget<Button>(*card_, "lacks");
    lacks.setVisible(!locked && facts.lacks);
    widget<Label>(*card_, "research").setText(fillText(with_research, formatNumber(research)));
    lacks.onClick([] { openWindow(DialogId::research); });
    const std::string treated = treatedText(facts.treated);
    const bool is_now = facts.treated.from_level <= HospitalInfo::getInstance().getLevel();
    // Only for what can be treated at the present level. `brings` below has no such condition, and
    // so also tells of what comes with a later level.
    card_->find("treats")->setVisible(!treated.empty() && is_now && !locked && !lacks.visible());
    widget<Label>(*card_->find("treats"), "more").setText(treated);
    card_->find("brings")->setVisible(!treated.empty());
    widget<Label>(*card_, "brings").setText(fillText(can_be_treated, treated));
    // It keeps its colours: this is what one plays for.
    constexpr float pale = 170, full = 255;
    widget<Sprite>(*card_, "picture").setOpacity(locked ? pale : full);
    if (locked) widget<Label>(*card_, "unlock").setText(fillText(facts.unlock_desc, facts.unlock_lv));
    // Both sides are arranged last, when their texts and the visibility of their parts are
    // settled.
    widget<engine::Panel>(*card_, "back").arrange();
    widget<engine::Panel>(*card_, "front").arrange();
}

// Where it brings no experience: what it is good for all the same, in a word or two.
std::string BuildCard::useOfAnother() const {
    constexpr int enough = 691806, less_waiting = 691807, new_illnesses = 691808, fits_nowhere = 677101;
    // The order matters: a room that fits nowhere is told so even if it would be the first of its
    // type, and the queue counts only when there is one already.
    if (!isPlaceLeftFor(room_type_)) return std::string(getlang(fits_nowhere));
    constexpr double some = 1.5;
    constexpr int many = 3;
    if (!RoomMgr::getInstance().getRoomCountByType(room_type_)) return std::string(getlang(new_illnesses));
    const double line = Foresight::getInstance().hours().lineBefore(room_type_).value_or(0);
    // Either sign of a queue is enough. A line of 1.2 with 3 patients waiting promises less
    // waiting; the same line with 2 says that there are enough. A line that isn't known counts as
    // 0.
    return std::string(getlang(line >= some || waiting_ >= many ? less_waiting : enough));
}

// What another one brings: the same figure on both sides, on the front in a few letters.
void BuildCard::showWorth() {
    constexpr int hour = 606457;
    // What the first lounge brings, nobody has found out.
    const bool is_known =
        treatsPatients(room_type_) ||
        (makesCures(room_type_) && RoomMgr::getInstance().getRoomCountByType(room_type_) > 0);
    const bool is_offered = is_known && card_->find("time")->visible();
    // What fits nowhere brings nothing: that is known at once.
    const auto brought = !is_offered                  ? std::nullopt
                         : isPlaceLeftFor(room_type_) ? broughtBy(anotherRoom(room_type_))
                                                      : std::optional(HourBrought());
    auto& gain = widget<engine::Panel>(*card_, "gain");
    gain.setVisible(brought.has_value());
    auto& words = widget<Label>(*card_, "worth");
    words.setVisible(brought.has_value());
    if (!brought) return;
    auto& much = widget<Label>(gain, "much");
    const bool teaches{brought->learned};
    gain.find("unit")->setVisible(teaches);
    constexpr float beside_unit = 66, alone = 84;
    // The unit takes part of the width, so the figure gets 66 beside it and 84 without it. It is
    // set before the text that has to fit.
    much.setWidestLine(teaches ? beside_unit : alone);
    // Rounded to a whole number before it is shortened: 12.6 counts as 13.
    much.setText(teaches ? "+" + shortNumber(std::llround(brought->learned.experience)) + "/" +
                               std::string(getlang(hour))
                         : useOfAnother());
    words.setText(teaches ? worthText(*brought, cost_) : useOfAnother());
    for (Label* const label : {&much, &words}) label->setColor(teaches ? ink::gain : ink::plain);
    // Who works there is seen on the front.
    card_->find("staff")->setVisible(false);
    // Needed again after fill(), because parts have been shown or hidden and texts changed since.
    for (const char* const side : {"front", "back"}) widget<engine::Panel>(*card_, side).arrange();
}

// Answers from the sign, and so for the level the hospital had when fill() ran.
bool BuildCard::isLocked() const {
    return card_->find("lock")->visible();
}

// Meant for a locked card: fill() writes the text of `unlock`, which is repeated here above the
// tap, only when the card is locked.
void BuildCard::refuse() {
    engine::engine().refused();
    engine::shakeHead(*card_);
    ToastTips::getInstance().addAboveTap(widget<Label>(*card_, "unlock").text());
}

bool BuildCard::showsInfo() const {
    return card_->find("back")->visible();
}

// Most of those who need such a room, now or with one of the next levels.
void BuildCard::showPatients() {
    constexpr std::size_t most = 4;
    constexpr int soon = 10;
    auto& patients = widget<engine::Panel>(*card_, "patients");
    const int level = HospitalInfo::getInstance().getLevel();
    std::vector<std::pair<double, int>> ill;
    // Looks at the present level first and ten levels ahead only if nobody was found: at level 7
    // it tries 7, then 17, and stops. For devices and runes the type is 0, and the list stays
    // empty.
    for (int later = level; ill.empty() && room_type_ && later <= level + soon; later += soon) {
        for (const auto& [disease, part] : hospital::diseasesThatCome(later)) {
            bool needs_it = false;
            // One matching step is enough, and a disease that comes to this room in several steps
            // is still listed once.
            for (int step = 1; step <= treatment_step; ++step)
                needs_it |= getTargetRoom(disease, step) == room_type_;
            // The share is negated so that the plain ascending sort puts the most frequent first;
            // equal shares are ordered by the number of the disease.
            if (needs_it) ill.emplace_back(-part, disease);
        }
    }
    std::ranges::sort(ill);
    std::vector<int> diseases;
    for (const auto& [part, disease] : ill) diseases.push_back(disease);
    // The minimum keeps resize() from growing the list, which would add zeros as diseases: seven
    // become four, two stay two.
    diseases.resize(std::min(diseases.size(), most));
    // The faces are built anew each time the back is about to show, so those of the last time must
    // go first.
    patients.removeChildren();
    showDiseases(patients, diseases, "small_face");
    patients.setVisible(!diseases.empty());
    widget<engine::Panel>(*card_, "back").arrange();
}

void BuildCard::playRotate() {
    // Only on the way to the back, and before the turn begins, so that the faces are there when
    // the sides change.
    if (!showsInfo()) showPatients();
    // No second turn can be started from the button while this one runs; the last step enables it
    // again.
    widget<Button>(*card_, "info").setEnabled(false);
    // The sides are swapped when the card has no width, so the change itself isn't seen.
    card_->run(sequence(engine::scaleTo(quarter_turn, 0, 1), engine::call([this] {
                            const bool info = !showsInfo();
                            card_->find("back")->setVisible(info);
                            card_->find("front")->setVisible(!info);
                        }),
                        engine::scaleTo(quarter_turn, 1, 1),
                        engine::call([this] { widget<Button>(*card_, "info").setEnabled(true); })));
}
