/*
 * Carries a run of the summer event between the server and the hospital. The guests are drawn here
 * and sent with the chosen star, but they come in only when the server's answer brings them back.
 * Both answers go through read(), which replaces the record, the points and the runs left before
 * anybody is told. Whether a run is on follows from the star in that record, so it has to be read
 * before isOn() is asked.
 */
#include "app/events/summer_run.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/events/event_purse.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

std::string rememberedAs() {
    // The player's id is part of the key, so that several players on one device each keep their
    // own choice.
    return "pelmoragame-summer-star" + app().player_id;
}

void ask() {
    ServerLink::getInstance().send("summer_update");
}

}  // namespace

std::map<std::string, summer::Guest> drawGuests(int hospital_level, int star, engine::Random& chance) {
    constexpr int first_trait = 1000, last_trait = 1006;
    const std::vector<int> kinds = summer::kindsAt(hospital_level);
    std::map<std::string, summer::Guest> guests;
    for (int number = 1; number <= summer::patients; ++number) {
        summer::Guest guest{.kind = chance.oneOf(kinds)};
        for (const int level : summer::traitLevels(star)) {
            // emplace refuses a trait the guest already has, so another is drawn until a new one
            // is found: three levels give three different traits. There are no more than seven
            // numbers to draw from, so a longer list of levels would never come to an end.
            while (!guest.traits.emplace(chance.between(first_trait, last_trait), level).second) {
            }
        }
        guests[summer::nameOfGuest(number)] = std::move(guest);
    }
    return guests;
}

SummerRun::SummerRun() : BringsPatients(PatientEvent::summer) {}

void SummerRun::begin() {
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"summer_start_resp", &SummerRun::onSummerStart},
                                                     {"summer_update_resp", &SummerRun::onSummerUpdate}});
    // There are as many runs as on any day, and what was told of the last guests may count for yesterday.
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    ask();
}

// During a run the server's star counts, not the stored one. Otherwise it is what the device
// remembers, 6 where nothing is stored, brought into range: a stored 0 gives 1.
int SummerRun::star() const {
    constexpr int at_first = 6;
    if (isOn()) return record_.star;
    const auto chosen = static_cast<int>(engine::store().integer(rememberedAs(), at_first));
    return std::clamp(chosen, 1, summer::highest_star);
}

// read() comes here too, so the star of a run that is on becomes the choice for the next. The
// signal goes out even when the star is the same, and read() relies on that.
void SummerRun::choose(int star) {
    engine::store().setInteger(rememberedAs(), std::clamp(star, 1, summer::highest_star));
    engine::store().flush();
    changed();
}

void SummerRun::start() {
    Value guests = Value::table();
    for (const auto& [name, guest] :
         drawGuests(HospitalInfo::getInstance().getLevel(), star(), engine::random())) {
        Value traits = Value::table();
        for (const auto& [trait, level] : guest.traits) traits.set(trait, level);
        // The same shape that letGuestsIn() reads: by the guest's name, its model and a table from
        // trait to level. Nothing changes here until summer_start_resp comes.
        guests.set(name, {{"model_id", guest.kind}, {"s_data", std::move(traits)}});
    }
    sendOnce("summer_start", {{"star", std::to_string(star())}, {"patient_data", std::move(guests)}});
}

// --- What the server tells

void SummerRun::onSummerStart(const Value& message) {
    constexpr int over = 611431, no_more_today = 632457;
    // A refusal ends here and leaves the record and the guests as they were.
    if (!doneOrTold(message["ret"], {{-1, over}, {-2, no_more_today}})) return;
    const Value record = unserialize(message["rt"]);
    read(record);
    // The guests are packed once more inside the record, so letGuestsIn() unpacks them a second
    // time.
    letGuestsIn(record["patient_data"]);
}

void SummerRun::onSummerUpdate(const Value& message) {
    const Value record = unserialize(message["rt"]);
    // After a lost connection, only how the last one has ended is told again: another may be on.
    if (!record["left_num"].exists()) return tellEnd(record);
    read(record);
    // An answer with an action brings new numbers only; the guests in the hospital aren't touched.
    if (message["action"].exists()) return;
    if (!isOn()) return noneIsOn();
    // Those who are still here stay, and what has gone wrong isn't forgotten.
    if (!hasGuests()) letGuestsIn(record["patient_data"]);
}

void SummerRun::read(const Value& record) {
    // Comes first, because isOn() below goes by this star. The purse and the runs left follow
    // before any signal, so that listeners find all of it new.
    record_ = {
        .star = record["star"].whole(), .cured = record["succ"].whole(), .lost = record["failed"].whole()};
    EventPurse::getInstance().setSummerPoints(record["my_score"].integer());
    runs_left_ = record["left_num"].whole();
    if (isOn()) {
        // choose() signals the change itself; the other branch has to do it on its own.
        choose(record_.star);
    } else {
        sendHome();
        changed();
    }
    tellEnd(record);
}

void SummerRun::tellEnd(const Value& record) const {
    // The star of the finished run comes as "level", since "star" is that of the run now on. With
    // level 3, 7 cured and 1 lost the result is worth 21 points, and as 8 is less than the ten
    // guests it was cut short.
    if (record["complete"].whole() == 1)
        ended({record["level"].whole(), record["succ"].whole(), record["failed"].whole()});
}

void SummerRun::letGuestsIn(const Value& guests) {
    std::vector<Guest> all;
    for (const auto& [name, guest] : unserialize(guests)) {
        Guest one{.id = name.text(), .model = guest["model_id"].whole(), .affixes = {}};
        for (const auto& [trait, level] : guest["s_data"]) one.affixes[trait.whole()] = level.whole();
        all.push_back(std::move(one));
    }
    letIn(std::move(all));
}

// The server ends the run with its last guest. Where it doesn't, it has seen somebody go otherwise than the
// game: they come once more.
void SummerRun::second() {
    constexpr int patience = 10;
    // Counts only seconds in a row without guests; a single guest sets it back to 0. The tenth
    // such second asks and starts the count again, so it asks every ten seconds while nobody
    // comes. onSummerUpdate() then lets the guests in, as none are here.
    seconds_alone_ = hasGuests() ? 0 : seconds_alone_ + 1;
    if (seconds_alone_ < patience) return;
    seconds_alone_ = 0;
    ask();
}
