/*
 * Once a second, compares what patients, staff and emergencies call for now with the calls already
 * ringing: those without a reason hang up, matching ones are refreshed, and new ones ring unless
 * their topic is quiet. Thanks, likes, special patients and the bill come in as events instead,
 * from the hospital, the server or the daily bill, and pass through the same add(). All pauses are
 * measured against second_, which look() alone advances here. The player's answers find a call by
 * its id, silence its topic where it could come straight back, and remove it.
 */
#include "app/advisor/phone_calls.h"

#include <algorithm>
#include <ranges>

#include "app/advisor/complaints.h"
#include "app/agreement.h"
#include "app/app.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/prices/paying.h"
#include "app/progress/daily_bill.h"
#include "app/progress/foresight.h"
#include "app/server_link.h"
#include "app/views/attention.h"
#include "app/views/toast_tips.h"
#include "data/patient_gifts.h"
#include "data/patients.h"
#include "data/purposes.h"
#include "data/staff_rules.h"
#include "data/workplaces.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/store.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "net/server_messages.h"

using hospital::Hospital;
using hospital::Person;

namespace {

constexpr int fed_up = 20;  // morale
// Both in seconds: the first is how long a topic rests once the player has dealt with it, the
// second how long thanks ring while the player is able to answer.
constexpr int quiet = 180, praise_waits = 180;
// A call is an occasion: after each, so long nobody calls who only says thank you, or would like to come.
constexpr int between_occasions = 240;
// Whoever has hung up doesn't ring again at once.
constexpr int a_minute = 60;
// Of the first rooms a new player hears from the guide.
constexpr int guide_speaks_first = 120;
// The first emergency lets a player settle in, and the next ones are no daily grind.
constexpr int first_emergency = 300, next_emergency = 900;
constexpr int too_poor = 600152;

// These kinds are derived anew from the present state every second, so a missing one means that
// its reason is gone. The others are reported once, and their absence from such a list says
// nothing.
bool endsByItself(const PhoneCall& event) {
    return event.kind == PhoneCall::no_room || event.kind == PhoneCall::no_research ||
           event.kind == PhoneCall::raise || event.kind == PhoneCall::emergency;
}

}  // namespace

std::vector<PhoneCall> callsIn(const Hospital& hospital, const OnTheWay& on_the_way) {
    std::vector<PhoneCall> calls;
    // Callers with the same need share one call: three patients who lack the same room type give
    // one entry with three ids in `who`. Lacking research is compared by disease instead. Raises
    // are never merged, because each is answered for one member.
    const auto add = [&calls](const Person& person, PhoneCall call) {
        const auto same = std::ranges::find_if(calls, [&call](const PhoneCall& other) {
            return call.kind == other.kind && call.kind != PhoneCall::raise &&
                   (call.kind == PhoneCall::no_room ? call.room_type == other.room_type
                                                    : call.disease == other.disease);
        });
        if (same != calls.end()) return same->who.push_back(person.id);
        call.who = {person.id};
        calls.push_back(std::move(call));
    };
    for (const Person& person : hospital.people) {
        // Whoever is already on the way out no longer asks for anything, so a call ends when its
        // last caller turns to go.
        if (person.isGoing()) continue;
        if (person.isStaff()) {
            const hospital::Staff& staff = hospital.staff(person.id);
            const bool officer = staff.kind && staff.kind->isOfficer();
            // Low morale is enough without an explicit wish: at 20 a member calls, at 21 only if
            // wants_raise is set. Officers never do.
            if (!officer && (staff.wants_raise || staff.morale <= fed_up))
                add(person, {.kind = PhoneCall::raise});
        } else if (const Lack lack = lackOf(hospital, person, on_the_way); lack != Lack::nothing) {
            const hospital::Patient& patient = hospital.patient(person.id);
            add(person, {.kind = lack == Lack::room ? PhoneCall::no_room : PhoneCall::no_research,
                         .room_type = neededRoom(patient),
                         .disease = patient.m,
                         .model = person.model});
        }
    }
    return calls;
}

// The key under which pauses are kept and calls are matched from one second to the next. It must
// not depend on the id for the kinds that are derived anew, as those get an id only in add(). An
// emergency has a single topic, however many patients it brings.
PhoneCalls::Topic PhoneCalls::topicOf(const PhoneCall& event) {
    switch (event.kind) {
        case PhoneCall::no_room:
            return {event.kind, std::to_string(event.room_type)};
        case PhoneCall::no_research:
            return {event.kind, std::to_string(event.disease)};
        case PhoneCall::raise:
            return {event.kind, event.member};
        case PhoneCall::emergency:
            return {event.kind, ""};
        default:
            return {event.kind, std::to_string(event.id)};
    }
}

void PhoneCalls::begin() {
    // Filled in before the first look(), so these topics start out quiet as if they had just been
    // answered.
    quiet_until_[{PhoneCall::emergency, ""}] = first_emergency;
    for (const int room : first_rooms)
        quiet_until_[{PhoneCall::no_room, std::to_string(room)}] = guide_speaks_first;
    listening_.push_back(OnShow::getInstance().happened.listen([this](const auto& happenings) {
        if (!app().isMyCity) return;
        for (const hospital::Happening& one : happenings) hear(one);
    }));
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"strategy_list_resp", &PhoneCalls::onPhoneList},
                {"strategy_update_resp", &PhoneCalls::onPhoneUpdate},
                {"get_praise_num_resp", &PhoneCalls::onPraiseCount},
                {"speical_patient_count_resp", &PhoneCalls::onSpecialPatientCount}}));
    listening_.push_back(DailyBill::getInstance().paid.listen([this] { addBill(); }));
    listening_.push_back(OnShow::getInstance().asks.listen([this](hospital::Conditions& now) {
        // While the phone rests, it is as if the day had had all of them.
        constexpr int all = 1'000'000;
        // Each new call, of whatever kind, restarts this rest: one added at second 100 makes both
        // counts read a million until second 340, when the real ones return.
        now.affix_patients = second_ < rests_until_ ? all : specialPatients();
        now.praises = second_ < rests_until_ ? all : praises();
    }));
    listening_.push_back(HospitalTime::getInstance().day_began.listen([this] { beginDay(); }));
    listening_.push_back(engine::scheduler().every(1, [this] { look(); }));
    ServerLink::getInstance().send("strategy_list");
    askForToday();
}

void PhoneCalls::askForToday() {
    ServerLink::getInstance().send("get_praise_num");
    ServerLink::getInstance().send("speical_patient_count");
}

// Whoever is on the phone counts for the new one.
void PhoneCalls::beginDay() {
    thanked_ = cured_with_traits_ = 0;
    askForToday();
}

// --- Who calls

void PhoneCalls::hear(const hospital::Happening& happening) {
    // Nothing is added to the calls here. The offer enters through addStored(), like those of
    // earlier days, and so carries the id by which the server knows it.
    if (const auto* const offer = std::get_if<hospital::Offer>(&happening)) {
        Value affixes = Value::table();
        for (const auto& [affix, level] : offer->affixes) affixes.set(std::to_string(affix), level);
        // It may wait until tomorrow: it calls once the server has made a note of it.
        ServerLink::getInstance().report(
            "strategy_add", {{"id", "ci_" + std::to_string(app().server_time)},
                             {"t", static_cast<int>(PhoneCall::special_patient)},
                             {"m", serialize({{"model", offer->model}, {"data", std::move(affixes)}})}});
    } else if (const auto* const thanks = std::get_if<hospital::Praise>(&happening)) {
        // praises() includes thanks that are still ringing, so several waiting at once can't
        // exceed the daily number.
        if (praises() < praises_a_day)
            add({.kind = PhoneCall::praise, .disease = thanks->m, .model = thanks->model});
    } else if (const auto* const left = std::get_if<hospital::Left>(&happening)) {
        if (left->ending == hospital::cured && purposeOf(left->event).is_own && !left->affixes.empty())
            ++cured_with_traits_;
    }
}

void PhoneCalls::onPhoneList(const Value& answer) {
    for (const auto& [sid, stored] : unserialize(answer["rt"])) addStored(sid.text(), stored);
}

void PhoneCalls::onPhoneUpdate(const Value& answer) {
    addStored(answer["s_id"].text(), answer);
}

void PhoneCalls::onPraiseCount(const Value& answer) {
    thanked_ = answer["num"].whole();
}

void PhoneCalls::onSpecialPatientCount(const Value& answer) {
    cured_with_traits_ = answer["count"].whole();
}

void PhoneCalls::endPraise() {
    ServerLink::getInstance().report("praise_used");
    ++thanked_;
}

void PhoneCalls::addStored(const std::string& sid, const Value& stored) {
    // The list and the updates may name the same entry, so one that is already ringing is passed
    // over. Kinds other than the two below are ignored.
    if (sid.empty() || std::ranges::count(events_, sid, &PhoneCall::sid)) return;
    const int kind = stored["t"].whole();
    if (kind == PhoneCall::special_patient) return addPatient(sid, unserialize(stored["m"]));
    if (kind == PhoneCall::likes)
        add({.kind = PhoneCall::likes,
             .liked = stored["rate"].whole(),
             .money = stored["m"].whole(),
             .sid = sid});
}

void PhoneCalls::addPatient(const std::string& sid, const Value& details) {
    PhoneCall event{.kind = PhoneCall::special_patient, .model = details["model"].whole(), .sid = sid};
    const auto* const kind = PatientRow::get(event.model);
    if (!kind) return logError("a patient of the unknown kind " + details["model"].text() + " wants to come");
    event.disease = kind->disease;
    for (const auto& [affix, level] : details["data"]) event.affixes[affix.whole()] = level.whole();
    add(std::move(event));
}

// Most have the same few diseases: what was said longest ago comes next, and first what fits theirs. A day
// has only a few of them, so the device keeps it.
int PhoneCalls::thanksFor(int disease) {
    // A text that was never said counts as 0, and among equals the first wins. With nothing
    // stored, the disease's own words come first and get 1, then 601402 gets 2, and so on; after
    // all five, the disease's own are the oldest again.
    std::vector<int> words{601402, 601403, 601404, 601405};
    if (const auto* const row = DiseaseRow::get(disease)) words.insert(words.begin(), row->thanks);
    const std::string key = app().player_id + "_thanks";
    if (said_last_.empty()) {
        for (const auto& [text, when] : unserialize(engine::store().text(key)))
            said_last_[text.whole()] = when.whole();
    }
    const int next = *std::ranges::min_element(words, {}, [this](int text) { return said_last_[text]; });
    // The lookups above have entered every candidate, so there is a maximum even on the first
    // call. The numbers only give an order, not a time.
    said_last_[next] = 1 + std::ranges::max(said_last_ | std::views::values);
    Value said = Value::table();
    for (const auto& [text, when] : said_last_) said.set(std::to_string(text), when);
    engine::store().setText(key, serialize(said));
    engine::store().flush();
    return next;
}

void PhoneCalls::add(PhoneCall event) {
    event.id = ++last_id_;
    if (event.kind == PhoneCall::praise) event.words = thanksFor(event.disease);
    // It is known by the time that the player answers.
    if (event.kind == PhoneCall::emergency) Foresight::getInstance().emergency(event.model);
    events_.push_back(std::move(event));
    rests_until_ = second_ + between_occasions;
    changed();
    rings();
}

// In another city or while rebuilding, second_ stands still, and with it every pause and the age
// of each call. letGo() has to run before anything is added: it takes out of `calls` what is
// already ringing, which would otherwise be added again each second.
void PhoneCalls::look() {
    const Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital || !app().isMyCity || app().isModify) return;
    ++second_;
    std::vector<PhoneCall> calls = callers(*hospital);
    if (letGo(calls)) changed();
    for (PhoneCall& call : calls) {
        // A quiet call is dropped, not queued. If its reason still holds once the pause is over,
        // callers() brings it up again.
        const auto quiet = quiet_until_.find(topicOf(call));
        if (quiet == quiet_until_.end() || second_ >= quiet->second) add(std::move(call));
    }
}

std::vector<PhoneCall> PhoneCalls::callers(const Hospital& hospital) const {
    std::vector<PhoneCall> calls = callsIn(hospital, whatIsOnTheWay());
    for (PhoneCall& call : calls) {
        // A raise has exactly one caller, so the first is the member meant. topicOf() needs this
        // text, so it has to be set before letGo() compares.
        if (call.kind == PhoneCall::raise) call.member = OnShow::getInstance().textOf(call.who.front());
    }
    // Without this entry a ringing emergency finds no match in letGo() and hangs up, so closing
    // the doors also ends it.
    if (!hospital.conditions.patients_may_come) return calls;
    if (const int patients = Emergencies::getInstance().calling())
        calls.push_back({.kind = PhoneCall::emergency, .model = patients});
    return calls;
}

// Those whose reason is gone hang up. What is left of `calls` is new.
bool PhoneCalls::letGo(std::vector<PhoneCall>& calls) {
    // Whoever says thank you waits until the player has a hand free.
    const bool can_answer = Attention::getInstance().mayHear();
    const auto hangsUp = [&](PhoneCall& event) {
        // The age isn't raised either, so the 180 seconds count only while the player can hear.
        if (event.kind == PhoneCall::praise && !can_answer) return false;
        ++event.seconds;
        if (event.kind == PhoneCall::praise && event.seconds >= praise_waits) {
            // Thanks that nobody took still use up one of the day's.
            endPraise();
            return true;
        }
        if (!endsByItself(event)) return false;
        const auto same = std::ranges::find(calls, topicOf(event), &topicOf);
        if (same == calls.end()) {
            int& until = quiet_until_[topicOf(event)];
            // The maximum keeps a longer pause: a topic quiet until second 500 stays so if it
            // hangs up at 400, though 400 + 60 is less.
            until = std::max(until, second_ + a_minute);
            return true;
        }
        // Patients come and go during a call, so its callers are brought up to date while its id
        // and age stay. As it doesn't pass through add(), it doesn't ring again.
        event.who = std::move(same->who);
        event.model = same->model;
        calls.erase(same);
        return false;
    };
    return std::erase_if(events_, hangsUp) > 0;
}

// The pointer leads into events_, so it must not be used after the call is removed.
const PhoneCall* PhoneCalls::find(int id) const {
    const auto found = std::ranges::find(events_, id, &PhoneCall::id);
    return found == events_.end() ? nullptr : &*found;
}

int PhoneCalls::callOf(hospital::Id patient) const {
    const auto found = std::ranges::find_if(events_, [patient](const PhoneCall& event) {
        // For a raise, `who` holds a member of staff, not a patient. 0 stands for no call.
        return event.kind != PhoneCall::raise && std::ranges::count(event.who, patient);
    });
    return found == events_.end() ? 0 : found->id;
}

// Follows such patients through their stages: still on the phone, in the hospital, cured. One who
// leaves uncured drops out of the sum and makes room for another that day.
int PhoneCalls::specialPatients() const {
    auto count =
        cured_with_traits_ + std::ranges::count(events_, PhoneCall::special_patient, &PhoneCall::kind);
    if (const Hospital* const hospital = OnShow::getInstance().hospital()) {
        for (const Person& person : hospital->people) {
            if (!person.isPatient() || person.isGoing()) continue;
            const hospital::Patient& patient = hospital->patient(person.id);
            count += purposeOf(patient.event).is_own && !patient.affixes.empty();
        }
    }
    return static_cast<int>(count);
}

int PhoneCalls::praises() const {
    return thanked_ + static_cast<int>(std::ranges::count(events_, PhoneCall::praise, &PhoneCall::kind));
}

void PhoneCalls::remove(int id) {
    if (std::erase_if(events_, [id](const PhoneCall& event) { return event.id == id; })) changed();
}

// --- What the player decides

void PhoneCalls::promise(int id) {
    const PhoneCall* const event = find(id);
    if (!event) return;
    // The topic is read from the event, so this has to come before remove(). Without the pause the
    // next look() would ring again at once, since the reason usually still holds.
    quiet_until_[topicOf(*event)] = second_ + quiet;
    remove(id);
}

void PhoneCalls::sendAway(int id) {
    const PhoneCall* const event = find(id);
    if (!event) return;
    if (Hospital* const hospital = OnShow::getInstance().own()) {
        // The patients go first, because promise() removes the event that holds their ids.
        for (const hospital::Id patient : event->who) getOutPatient(*hospital, patient, hospital::sent_away);
    }
    promise(id);
}

// False means that the call goes on, for want of coins or because canSpare() refused. True also
// covers a call that has ended meanwhile, when there is nothing left to pay.
bool PhoneCalls::raise(int id) {
    const PhoneCall* const event = find(id);
    if (!event) return true;
    const int price = raisePrice(HospitalInfo::getInstance().getLevel());
    if (HospitalInfo::getInstance().getCoins() < price) {
        toast(too_poor);
        return false;
    }
    if (!canSpare(price)) return false;
    agreeTo({.money = price});
    ServerLink::getInstance().send("member_place_update", {{"mem_id", event->member}, {"salary", price}});
    promise(id);
    return true;
}

void PhoneCalls::dismiss(int id) {
    const PhoneCall* const event = find(id);
    if (!event) return;
    ServerLink::getInstance().send("memberfire", {{"id", event->member}});
    // The pause also keeps a member who is still in the hospital at the next look() from calling
    // about a raise again.
    promise(id);
}

void PhoneCalls::takeThanks(int id, int item) {
    if (!find(id)) return;
    ServerLink::getInstance().report("inspection_reward",
                                     {{"action_type", "6"}, {"item_id", std::to_string(item)}});
    // Counted before the call goes, so that praises() doesn't dip: with two thanked and one
    // ringing it is 3, and afterwards three thanked and none ringing is 3 as well.
    endPraise();
    remove(id);
}

// Only who has really come, or was refused, is crossed off the server's list.
void PhoneCalls::answerPatient(int id, bool accepted) {
    const PhoneCall* const event = find(id);
    if (!event) return;
    // At the end of those everybody goes: whoever is wanted comes after it.
    if (accepted && (isBusy({Busy::stage, Busy::tournament}) || !letIn(event->model, event->affixes))) return;
    // Reached by a refusal or a successful letIn(). Otherwise both the call and the server's entry
    // stay, and the player can try again later.
    ServerLink::getInstance().report("strategy_remove", {{"id", event->sid}});
    remove(id);
}

void PhoneCalls::answerEmergency(int id, bool accepted) {
    const PhoneCall* const event = find(id);
    if (!event) return;
    // Counts from the answer, whether yes or no: answered at second 1000, the next one can't ring
    // before 1900.
    quiet_until_[topicOf(*event)] = second_ + next_emergency;
    if (accepted) Emergencies::getInstance().create(event->model, false);
    remove(id);
}

// The server knows how many have been thanked for, and what they are worth.
void PhoneCalls::thankForLikes(int likes) {
    // No call is added here: one about likes starts only in addStored(), with the rate and money
    // that the server gives.
    ServerLink::getInstance().send("strategy_add", {{"id", std::to_string(app().server_time)},
                                                    {"t", static_cast<int>(PhoneCall::likes)},
                                                    {"rate", likes}});
}

void PhoneCalls::takeLikes(int id) {
    const PhoneCall* const event = find(id);
    if (!event) return;
    // An entry left on the server's list would be added anew the next time that list arrives.
    ServerLink::getInstance().report("strategy_remove", {{"id", event->sid}});
    remove(id);
}

void PhoneCalls::addBill() {
    // One bill at a time: if the last one is still unread, a new payment adds no second call.
    if (!std::ranges::count(events_, PhoneCall::bill, &PhoneCall::kind)) add({.kind = PhoneCall::bill});
}

void PhoneCalls::readBill(int id) {
    // The bill opens even if no call with this id is left.
    remove(id);
    DailyBill::getInstance().open();
}
