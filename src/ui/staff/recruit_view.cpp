/*
 * Offers the applicants of three professions, works out what each would bring, and hires them.
 * showRecruitByType() is the centre: new lists, the tabs, the opening request and the callback
 * given to keepUp all end there, and it rebuilds the cards from the roster. For each profession it
 * finds the room in need, rates every candidate for it, sorts them and marks the best. The tap on
 * a card goes to hire(), which checks the limit of staff, the coins to be kept and the player's
 * intention before anything is sent. The clock runs beside all this and asks for new lists when
 * theirs are too old.
 */
#include "ui/staff/recruit_view.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/tips_control.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/main_quests.h"
#include "app/progress/tutorial.h"
#include "app/progress/usual_staff.h"
#include "app/progress/wages.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/second_tap.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/applicants.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "framework/session.h"
#include "hospital/cure_chance.h"
#include "hospital/lines.h"
#include "hospital/staffing.h"
#include "net/server_messages.h"
#include "ui/rooms/choices.h"
#include "ui/staff/skill_signs.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/figures.h"
#include "ui/windows/keep_up.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int kinds = 3;
constexpr int staff_is_complete = 607022;

// Who they are, which room they make better, and whose work they would do.
std::string wordsAbout(const EmployeeRow& candidate, const std::optional<BestPlace>& place) {
    constexpr int for_a_room = 609435, better_than = 699951;
    std::string words(getlang(candidate.desc));
    // The room's type is the skill without its last two digits: 2103 gives 21. Who has no such
    // room gets no line about it.
    if (const auto* const room = RoomTypeRow::get(candidate.skill / 100))
        words += "\n" + fillText(for_a_room, getlang(room->name));
    // Null when the place has nobody to replace, or when that member can't be found in the roster;
    // then the comparison is left out.
    const auto* const other = place ? StaffRoster::getInstance().find(place->instead_of) : nullptr;
    if (other) words += "\n" + fillText(better_than, other->name()) + ": " + learnedText(place->more);
    return words;
}

// The room for which it asks for somebody just now, or null.
const RoomTypeRow* roomOfTutorial() {
    auto& guide = Tutorial::getInstance();
    // Once the tutorial is over an empty task stands in, which asks for nobody.
    const TutorialTask task = guide.isOver() ? TutorialTask{} : guide.next();
    return task.what == "recruit" ? RoomTypeRow::get(task.room) : nullptr;
}

std::optional<int> jobOfTutorial() {
    const auto* const room = roomOfTutorial();
    return room ? std::optional(room->employs) : std::nullopt;
}

// Whom the board at the lower edge asks for.
std::optional<int> jobOfQuest() {
    const auto& quests = MainQuests::getInstance();
    const auto* const quest = quests.quest();
    // A quest that is done but still on the board no longer counts, nor does one without a target.
    const bool asks = quest && !quests.isDone() && QuestGoal{quest->tp} == QuestGoal::employ && quest->target;
    return asks ? std::optional(quest->target) : std::nullopt;
}

Price priceOf(const EmployeeRow& candidate) {
    // The price goes by the stars with which they would start here, not only by their row.
    return applicantPrice(candidate, StaffRoster::getInstance().starOfRecruit(candidate));
}

// To them everybody is dear.
bool isNew() {
    constexpr int until_level = 10;
    // Level 9 is still new, level 10 is not.
    return HospitalInfo::getInstance().getLevel() < until_level;
}

// The dearest of a list take a second tap, if the purse feels them.
struct DearRecruits : SessionModule<DearRecruits> {
    SecondTap tap;

    // Dear means at least half the dearest price of the list and at least a tenth of the coins.
    // With 10000 as the dearest and 40000 coins, 5000 needs the second tap; with 60000 coins it
    // doesn't, as ten times 5000 is less. What the coins can't pay is left out, and so are new
    // players.
    static bool has(const EmployeeRow& candidate) {
        long long dearest = 0;
        for (const EmployeeRow* const one : StaffRoster::getInstance().getRecruitListByType(candidate.tp))
            dearest = std::max(dearest, priceOf(*one).money);
        // Taken as long long, so that ten times a large price doesn't overflow.
        const long long price = priceOf(candidate).money, coins = HospitalInfo::getInstance().getCoins();
        return !isNew() && 2 * price >= dearest && 10 * price >= coins && price <= coins;
    }
};

bool isWithinReach(const EmployeeRow& candidate) {
    const Price price = priceOf(candidate);
    const auto& purse = HospitalInfo::getInstance();
    // Whoever has been hired from the list is out of reach too, though the card is still there.
    return purse.getCoins() >= price.money && purse.getGems() >= price.gems &&
           !std::ranges::count(StaffRoster::getInstance().getRecruited(), candidate.id);
}

// Where nobody works: first where most patients wait. In a grown hospital somebody always rests, and is back
// in a moment; newcomers don't know that.
std::vector<const Room*> emptyRooms() {
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return {};
    std::vector<const hospital::Room*> empty;
    if (isNew()) {
        for (const hospital::Room& room : hospital->rooms) {
            // Somebody on the way fills a room as much as somebody in it, or two would be hired
            // for one place.
            if (room.isAvailable() && room.profession && room.memberIds.empty() &&
                !getOnWayNum(*hospital, room.id, false))
                empty.push_back(&room);
        }
        // The longest line comes first, and rooms with equal lines keep the order of the hospital.
        // missingJob() and needFor() rely on it, since they take the first that fits.
        std::ranges::stable_sort(empty, std::greater(),
                                 [](const auto* room) { return room->patients_in_line.size(); });
    } else {
        for (const auto& vacancy : vacancies(*hospital)) {
            if (!vacancy.comes_back) empty.push_back(hospital->rooms.find(vacancy.room));
        }
    }
    std::vector<const Room*> rooms;
    for (const hospital::Room* const one : empty) {
        // The rooms found are those of the simulation; the window needs the game's own, found by
        // their id as text. One without a counterpart is passed over.
        if (const auto* const room = RoomMgr::getInstance().find(OnShow::getInstance().rooms.textOf(one->id)))
            rooms.push_back(room);
    }
    return rooms;
}

std::optional<int> missingJob() {
    constexpr int cleaners = 3;
    // An empty room goes before the dirt. A cleaner is missing only when there is litter and not
    // one cleaner on the staff.
    if (const auto rooms = emptyRooms(); !rooms.empty()) return rooms.front()->row().employs;
    const auto* const hospital = OnShow::getInstance().own();
    const bool is_dirty = hospital && !hospital->litter.empty() &&
                          StaffRoster::getInstance().getMemberListByType(cleaners).empty();
    return is_dirty ? std::optional(cleaners) : std::nullopt;
}

// Where somebody new would help most, and how many patients more in an hour than whoever works there.
struct Help {
    int room_type = 0, patients = 0;
};

// Tries the newcomer in each room of their profession that treats patients, or just in `only` if
// it is given. With is_empty nobody's work is subtracted, so all that the newcomer does counts as
// gain.
Help bestHelp(const StaffMember& newcomer, const Room* only, bool is_empty) {
    const auto& on_show = OnShow::getInstance();
    const auto& regulars = UsualStaff::getInstance().regulars();
    Help best;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        const auto* const there = on_show.own() ? on_show.own()->rooms.find(on_show.rooms.idOf(id)) : nullptr;
        if (!there || there->profession != newcomer.kind.tp || !treatsPatients(there->type) ||
            (only && only != room.get()))
            continue;
        const auto helped = [&](const StaffMember& who) {
            return hospital::helpedInAnHour(*on_show.own(), regulars, there->id, who);
        };
        // Compared with whoever usually works there, not with who is in the room at this moment,
        // so a rest doesn't make a room look vacant.
        const hospital::Id regular = regulars.in(*on_show.own(), *there);
        const bool is_somebodys = !is_empty && on_show.own()->people.find(regular);
        // A newcomer who helps 14 in an hour where the regular helps 9 brings 5; in a room that is
        // nobody's, all 14.
        const int more =
            helped(newcomer) - (is_somebodys ? helped(on_show.own()->staff(regular).member()) : 0);
        // Only a real gain gets in, and of equal ones the first stays. If nobody gains, room_type
        // and patients remain 0, which benefitOf() takes as nothing.
        if (more > best.patients) best = {there->type, more};
    }
    return best;
}

}  // namespace

// The steps go from refusal to payment: limit of staff, coins that others need, the player's
// intention, then the price. The candidate is captured by reference in the last step, so it has to
// be a row that outlives the call, as those of the table do.
void hire(const EmployeeRow& candidate) {
    const auto* const limits = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
    // With a limit of 20, the twentieth is still hired and the twenty-first is refused. A level
    // without a row sets no limit.
    const auto staff = StaffRoster::getInstance().getMembers().size();
    if (limits && static_cast<int>(staff) >= limits->max_staff)
        return toast(fillText(staff_is_complete, limits->max_staff));
    // Whom the first rooms need: one with more stars may still take the coins for the others.
    const bool is_asked_for = Tutorial::getInstance().asksFor(candidate.tp);
    const int set_aside = is_asked_for ? wageSetAside(candidate.tp) : 0;
    const Price price = priceOf(candidate);
    const bool others_are_missing = Tutorial::getInstance().coinsNeeded() > set_aside;
    // What was set aside for this very profession may be spent on it. At a price of 500 with 300
    // set aside, only 200 must be to spare.
    if (others_are_missing && !canSpare(price.money - set_aside)) return;
    // One of the two checks is asked, never both: the second tap for the dear, the general one for
    // the rest.
    const bool is_meant = DearRecruits::has(candidate) ? DearRecruits::getInstance().tap.on(candidate.id)
                                                       : isMeant(price.money);
    if (!is_meant) return;
    affordFirst(price, [&candidate](bool in_gems) {
        Value request{{"id", candidate.id}};
        if (in_gems) request.set("t", true);
        sendOnce("get_recruit", request);
        closeWindow(DialogId::recruit);
    });
}

RecruitView::RecruitView(Panel& window)
    : window_(window), tabs_(window, "tab", kinds, [this](int type) { showRecruitByType(type); }) {
    auto& staff = StaffRoster::getInstance();
    listening_.push_back(staff.listed.listen([this] {
        countDown();
        // Those that are as old as before are asked for again, a second later.
        asked_for_lists_ = false;
        showRecruitByType(last_.type);
    }));
    // What somebody would bring depends on the level, and on who works here.
    keepUp(window, [this] { showRecruitByType(last_.type); });
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"recruit_gold_resp", &RecruitView::onRecruitGold}}));
    auto& refresh = widget<Button>(window, "refresh");
    showPrice(refresh, {.gems = new_lists_price});
    refresh.onClick([this] { buyLists(); });
    // Not every shop may sell other chances.
    refresh.setVisible(app().channel != "china");
    auto& help = widget<Button>(window, "help");
    help.onClick([&help] { TipsControl::getInstance().explain(TipsControl::Help::staff_skills, help); });
    window.every(1, [this] { countDown(); });
    countDown();
    int job = last_.type;
    // Each later one overrules those before it: a missing job gives way to the quest, and both to
    // the tutorial. Those that ask for nothing leave the choice as it was.
    for (const auto& asked : {missingJob(), jobOfQuest(), jobOfTutorial()}) job = asked.value_or(job);
    showRecruitByType(job);
}

void RecruitView::asked(const std::any& type, const std::any& room_id) {
    // The pointer form of any_cast gives null for an empty or different type, so both arguments
    // may be left out. Callers have to pass exactly a std::string and an int.
    const auto* const room = std::any_cast<std::string>(&room_id);
    // Set before the list is shown, because needFor() reads it. Without a room it is emptied, so
    // that a request from an earlier opening doesn't linger.
    room_id_ = room ? *room : "";
    // Keeps to the three tabs: 0 becomes 1, and 7 becomes 3.
    if (const auto* const wanted = std::any_cast<int>(&type)) last_.type = std::clamp(*wanted, 1, kinds);
    showRecruitByType(last_.type);
}

RecruitView::Need RecruitView::needFor(int type) const {
    // No room gives 0, which is none of the tabs, so an unknown room_id_ matches nothing.
    const auto employs = [](const Room* room) { return room ? room->row().employs : 0; };
    const auto rooms = emptyRooms();
    const Room* const asks = RoomMgr::getInstance().find(room_id_);
    // The room from which the window was opened comes first, even if somebody works there;
    // is_empty then tells the two cases apart. Otherwise the first empty room of the profession is
    // taken, and without one the need has no room.
    if (employs(asks) == type) return {asks, std::ranges::count(rooms, asks) > 0};
    const auto first = std::ranges::find(rooms, type, employs);
    return first == rooms.end() ? Need() : Need{*first, true};
}

void RecruitView::showNeed(const Need& need) {
    constexpr int best_for = 690658, nobody_works_in = 692260, speed_counts = 692102, cure_counts = 692103;
    const auto* const first = roomOfTutorial();
    // While the tutorial asks for a room only its words count, and only on the tab of its
    // profession; an empty room elsewhere is not mentioned.
    const bool is_any = first ? first->employs == last_.type : need.room != nullptr;
    auto& words = widget<Label>(window_, "for_room");
    words.setVisible(is_any);
    if (!is_any) return;
    words.setText(first
                      ? std::string(getlang(isReception(first->id) ? speed_counts : cure_counts))
                      : fillText(need.is_empty ? nobody_works_in : best_for, getlang(need.room->row().name)));
    // The words about a room and the best purchases exclude each other. showRecruitByType() fills
    // the latter only when these words are hidden.
    window_.find("best_buys")->setVisible(false);
}

// What is learned by their stars. Before these count, and of whoever only fills an empty room, how many
// patients more they help.
RecruitView::Benefit RecruitView::benefitOf(const EmployeeRow& candidate, const Need& need) {
    constexpr int helps = 692261;
    const int star = StaffRoster::getInstance().starOfRecruit(candidate);
    const Price price = priceOf(candidate);
    // From level 10 on it counts what the candidate would learn in the best place, per coin. A
    // price in gems makes the worth 0, since it can't be set against coins; the words still
    // appear.
    if (!isNew()) {
        const auto place = bestPlaceFor(candidate.tp, star, need.room ? need.room->getRoomId() : "");
        if (place)
            return {learnedText({.experience = place->more.experience}), place->kind,
                    price.gems ? 0 : place->more.byCoin(price.money), place};
        // With no better place the candidate brings nothing, unless a room stands empty: then it
        // goes on to the patients.
        if (!need.is_empty) return {};
    }
    // Until the first rooms work, the guide says what counts.
    if (roomOfTutorial()) return {};
    const Help help = bestHelp({.kind = candidate, .star = star}, need.room, need.is_empty);
    if (!help.patients) return {};
    // The patients are passed as experience so that byCoin() weighs them against the price too.
    // Within a list, the cheaper of two equally helpful ones comes first.
    return {fillText(helps, help.patients), help.room_type,
            LearnedMore{.experience = static_cast<double>(help.patients)}.byCoin(price.money)};
}

void RecruitView::showRecruitByType(int type) {
    // First of all, since showNeed() and wayTo() read it. It also lets the later callbacks return
    // to the tab that the player saw last.
    last_.type = type;
    refresh_.forget();
    tabs_.show(type);
    const Need need = needFor(type);
    showNeed(need);
    auto& cards = widget<Panel>(window_, "candidates");
    cards.removeChildren();
    auto candidates = StaffRoster::getInstance().getRecruitListByType(type);
    // The smaller of the two sizes, so the list is only ever cut and never filled up with null
    // pointers.
    candidates.resize(std::min<std::size_t>(candidates.size(), applicants_in_list));
    std::map<const EmployeeRow*, Benefit> benefits;
    // Worked out once for each, since the sort asks for the worth many times and the cards need
    // the words again.
    for (const EmployeeRow* const one : candidates) benefits[one] = benefitOf(*one, need);
    const auto worthOf = [&](const EmployeeRow* one) {
        const bool is_hired = std::ranges::count(StaffRoster::getInstance().getRecruited(), one->id) > 0;
        // Whoever is hired already counts for nothing, so they sink in the list and can't get the
        // medal for being first.
        return is_hired ? 0. : benefits[one].worth;
    };
    // Newcomers, and whoever has an empty room, see first whom they can pay.
    const bool is_needed_now = isNew() || need.is_empty;
    std::ranges::stable_sort(candidates, std::greater(), [&](const EmployeeRow* one) {
        // The pair is compared from the left. When somebody is needed now, a candidate within
        // reach and worth 0.2 stands before one worth 0.9 who is too dear; otherwise the first
        // half is false for all, and the worth decides. Equal ones keep the order of the list.
        return std::pair(is_needed_now && isWithinReach(*one), worthOf(one));
    });
    // For a room, who is best there; else whoever teaches most of all that could be bought, if anybody does.
    const bool is_for_room = window_.find("for_room")->visible();
    // showBestBuys() also fills its part of the window, so it must not be called when the words
    // about a room are there.
    const std::vector<BestBuy> buys = is_for_room ? std::vector<BestBuy>() : showBestBuys(window_);
    const bool is_first_best =
        !candidates.empty() && worthOf(candidates.front()) > 0 && (is_for_room || !isNew());
    // The best purchase goes before the first of the list. 0 is no applicant, so then no card is
    // marked.
    const int best = !buys.empty() ? buys.front().applicant : is_first_best ? candidates.front()->id : 0;
    for (const EmployeeRow* const candidate : candidates) {
        engine::Node& card = cards.adopt(makeCard(*candidate, benefits[candidate]));
        const bool is_best = candidate->id == best;
        for (const char* const part : {"frame", "rays", "medal"}) card.find(part)->setVisible(is_best);
        constexpr float beside_medal = 128;
        if (is_best) widget<Label>(card, "name").setWidestLine(beside_medal);
    }
    window_.find("nobody")->setVisible(candidates.empty());
    // The description was opened from a card that has just been replaced.
    description_.close();
    window_.arrange();
}

// Gives the node to point at: the tab, if another profession is shown, else the hire button of the
// best candidate. If no card can be hired from, it stays with the tab.
engine::Node& RecruitView::wayTo(int type) const {
    auto& tab = widget<Button>(window_, "tab" + std::to_string(type));
    if (type != last_.type) return tab;
    // Of those whom newcomers can afford, who is best at what counts there: they hire whom the hand points
    // at.
    const auto* const room = roomOfTutorial();
    const bool is_for_desk = room && isReception(room->id);
    engine::Node* way = &tab;
    std::pair best{0, 0};
    for (engine::Node* const card : widget<Panel>(window_, "candidates").children()) {
        engine::Node* const button = card->find("hire");
        // The name of a card is the candidate's id, as makeCard() sets it; any other name would
        // break this.
        const auto& candidate = *EmployeeRow::get(std::stoi(card->name()));
        // Negative stars put the fewest first, and only among equals does the rate decide: one
        // star with a rate of 30 beats two stars with 90, but loses to one star with 40. At a
        // reception speed counts, elsewhere care.
        const std::pair worth{-candidate.star, is_for_desk ? candidate.speed_rate : candidate.care_rate};
        // The first visible button is taken without comparison. It has to be, because negative
        // stars are less than the 0 that best begins with.
        if (!button->visible() || (way != &tab && worth <= best)) continue;
        best = worth;
        way = button;
    }
    return *way;
}

engine::NodePtr RecruitView::makeCard(const EmployeeRow& candidate, const Benefit& benefit) {
    auto node = engine::makeFromLayout("ui/ui/recruit_ui.layout", "candidate");
    auto& card = static_cast<Panel&>(*node);
    card.setName(std::to_string(candidate.id));
    widget<Sprite>(card, "portrait").setImage(portraitOf(candidate));
    auto& about = widget<Button>(card, "about");
    // The place is copied, since the benefit belongs to a map that ends with showRecruitByType(),
    // long before a tap.
    about.onClick([this, &candidate, &about, place = benefit.place] {
        description_.toggle(window_, about, wordsAbout(candidate, place));
    });
    auto& staff = StaffRoster::getInstance();
    // Stands for the member they would become, with the stars they would start with, so name and
    // figures look as they will after hiring.
    RosterMember member;
    member.kind = &candidate;
    member.star = staff.starOfRecruit(candidate);
    widget<Label>(card, "name").setText(member.name());
    widget<Label>(card, "star").setText(std::to_string(member.star));
    showFigures(card, member);
    // Whoever cleans treats nobody.
    const bool treats = candidate.tp != static_cast<int>(hospital::Kind::cleaner);
    for (const char* const figure : {"cure", "charm"}) card.find(figure)->setVisible(treats);
    const auto& hired = staff.getRecruited();
    const bool is_hired = std::ranges::count(hired, candidate.id) > 0;
    // By this one figure, they compare with each other and with whatever else the coins could do.
    const bool brings_something = benefit.room != 0, could_teach = starsTeach(candidate.tp);
    // One of three is visible on each card: what they bring, that they are no better than those
    // here, or their character. Who is hired shows the character, whatever they would have
    // brought.
    card.find("worth")->setVisible(brings_something && !is_hired);
    card.find("no_better")->setVisible(!brings_something && could_teach && !is_hired);
    auto& character = widget<Label>(card, "character");
    character.setText(getlang(candidate.desc));
    character.setVisible(is_hired || (!brings_something && !could_teach));
    if (brings_something) {
        widget<Label>(card, "benefit").setText(benefit.words);
        // Reached only with a room type other than 0, which came from a room that exists, so the
        // row is there.
        widget<Label>(card, "place").setText(getlang(RoomTypeRow::get(benefit.room)->name));
    }
    showOwnSkill(card, candidate);
    auto& button = widget<Button>(card, "hire");
    button.setVisible(!is_hired);
    button.onClick([&candidate] { hire(candidate); });
    card.find("hired")->setVisible(is_hired);
    showPrice(button, priceOf(candidate), brings_something || !could_teach);
    return node;
}

// It counts from when the present lists were dealt. When it ends, the server has new ones.
void RecruitView::countDown() {
    const auto& staff = StaffRoster::getInstance();
    // Without a duration from the server the usual one is taken.
    const int total = staff.cd ? staff.cd : seconds_between_lists;
    // The later of the two known times counts, so a stale one can't set the clock back.
    const std::int64_t passed = std::max(staff.now, app().server_time) - staff.refreshTime;
    // With 600 in total, 650 passed gives 0 and -5 gives 600. It is clamped while still 64 bits
    // wide, so the cast to int loses nothing.
    const auto left = static_cast<int>(std::clamp<std::int64_t>(total - passed, 0, total));
    widget<Label>(window_, "clock").setText(clockText(left));
    // The clock ticks each second and stays at 0 until the answer is there. The flag lets one
    // request out and holds back the rest, until new lists clear it.
    if (!left && !std::exchange(asked_for_lists_, true)) ServerLink::getInstance().send("get_recruitlist");
}

void RecruitView::buyLists() {
    // The gems are checked first: without enough of them refresh_ isn't even asked, and the tap
    // doesn't count towards it.
    if (hasGems(new_lists_price) && refresh_.on()) sendOnce("recruit_gold");
}

// The new lists have come before it.
void RecruitView::onRecruitGold(const Value& answer) {
    // Success needs nothing here, as the listener on the lists has drawn them already; only an
    // answer without a result is told to the player.
    if (!answer["result"].exists()) toast(did_not_work);
}
