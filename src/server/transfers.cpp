/*
 * Lets members of a union hand patients to each other. An offer is a row in `offer` and a card in
 * the union's chat; once somebody takes it, the row gives way to one in `patient_of_others`, which
 * stays until the patient has gone home or has grown old. Requests from a game pass the checks in
 * `send` and `accept` first, while the town's neighbours call `offerPatient` and `takeIn`
 * directly, so those two leave much of the checking to their callers. The feature also says how
 * many such patients to expect, and strikes them off as they leave.
 */
#include "server/transfers.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/chat_rules.h"
#include "data/patients.h"
#include "framework/serialize.h"
#include "server/chat.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/research.h"
#include "server/rooms.h"
#include "server/union_gifts.h"
#include "server/why.h"

namespace server {
namespace {

// Of one kind of patients. A game takes what is beyond its own for one of them.
constexpr int most_faces = 99;
// The union's level adds some.
constexpr int transfers_a_day = 10;

// Holds for handing over and for taking in, each with a count of its own: a perk of 3 allows 13 of
// the one and 13 of the other. The union's level must have a row.
int limitFor(const Union& home) {
    return transfers_a_day + UnionLevelRow::get(home.level)->perks[1];
}

// Null for a kind that doesn't exist or that the player's level hasn't unlocked yet. It binds both
// sides: nobody sends or accepts what couldn't come to them by level.
const PatientRow* kindFor(const Player& player, const Value& kind) {
    const auto* const row = rowIn<PatientRow>(kind);
    return row && row->unlock_level <= held(player, Count::level) ? row : nullptr;
}

// Nothing when there is a trait that no patient has.
std::optional<std::string> traitsIn(const Value& written) {
    constexpr std::size_t most = 3;
    const Value traits = unserialize(written);
    Value known = Value::table();
    // The table is built anew from checked numbers, so that other games get what the server wrote,
    // not the sender's text. One bad trait or a strength outside 1 to 3 spoils the whole.
    for (const auto& [trait, level] : traits) {
        if (!rowIn<AffixRow>(trait) || !numberIn(level, 1, 3)) return {};
        known.set(std::to_string(trait.whole()), level.whole());
    }
    if (known.size() > most) return {};
    // No traits at all is a valid answer and differs from nothing: the text stays empty, and cards
    // and answers then leave out `s_data`.
    return known.size() ? serialize(known) : std::string();
}

// `member` is whoever the card speaks of: the sender when a patient is offered, the taker when one
// is taken in. The `transfer_id` ties both cards to the same offer.
Value cardOf(const Player& member, const Offer& offer) {
    Value card = {{"tp", numbersOf(ChatKind::patient).to_members},
                  {"pid", std::to_string(member.id)},
                  {"name", nameOf(member)},
                  {"level", held(member, Count::level)},
                  {"model_id", offer.patient_kind},
                  {"transfer_id", std::to_string(offer.id)}};
    if (!offer.traits.empty()) card.set("s_data", offer.traits);
    return card;
}

// --- Those who were taken in come on top of the day's ordinary patients.

// Nobody stays for longer than a day, whatever has become of them.
int expected(const Player& player) {
    // A day is the last 24 hours here, not the calendar's, whereas the limits go by `timesToday`.
    return *player.database.first<int>("SELECT count(*) FROM patient_of_others WHERE taker = ? AND time > ?",
                                       player.id, player.now - seconds_a_day);
}

// False when none of them is here. Whoever has caught something else meanwhile passes for one of the others,
// and those of yesterday come last: they have gone with their day.
bool oneLeft(const Player& player, int disease) {
    struct Guest {
        std::int64_t id;
        int kind;
    };
    // The comparison is 0 for those of the last day and 1 for older ones, so the recent come
    // first, each group by age.
    const auto guests = player.database.all<Guest>(
        "SELECT id, kind FROM patient_of_others WHERE taker = ? ORDER BY time <= ?, id", player.id,
        player.now - seconds_a_day);
    if (guests.empty()) return false;
    // A report names only the disease, so kinds are compared by theirs. A kind without a row never
    // matches.
    const auto same = std::ranges::find_if(guests, [&](const Guest& guest) {
        const auto* const kind = PatientRow::get(guest.kind);
        return kind && kind->disease == disease;
    });
    return player.database.run("DELETE FROM patient_of_others WHERE id = ?",
                               (same == guests.end() ? guests.front() : *same).id);
}

// Those who are here, for a game that was closed meanwhile and knows nobody any more.
Value guestsOf(const Player& player) {
    struct Guest {
        int kind;
        std::string traits;
    };
    std::vector<Value> guests;
    // `AND kind` passes over rows with kind 0, since a game couldn't be told whom to show.
    // `expected` still counts them.
    for (const auto& [kind, traits] : player.database.all<Guest>(
             "SELECT kind, traits FROM patient_of_others WHERE taker = ? AND time > ? AND kind ORDER BY id",
             player.id, player.now - seconds_a_day))
        guests.push_back({{"model_id", kind}, {"s_data", traits}});
    return Value::list(std::move(guests));
}

// However the visit ended, the patient is struck off, but only a cure counts as a deed. The result
// says whether anybody taken in was left to strike off.
bool countPatient(const Player& player, const WentHome& patient) {
    const bool was_here = oneLeft(player, patient.disease);
    if (was_here && patient.how == Deed::cured) did(player, Deed::cured_of_others);
    return was_here;
}

// --- Offers and answers.

enum class About { counts, sent, accepted };

// The position of a value in `About` is what the game receives as `a_type`: 0, 1 or 2. Counts are
// read here, so whatever the request changes has to be done before.
void answer(const Player& player, About about, const char* result, const Offer& offer = {}) {
    Value fields = {{"a_type", std::to_string(static_cast<int>(about))},
                    {"ret", result},
                    {"send_num", std::to_string(timesToday(player, Deed::patient_handed_over))},
                    {"accept_num", std::to_string(timesToday(player, Deed::patient_taken_in))},
                    {"sent_ever", times(player, Deed::patient_handed_over)},
                    {"accepted_ever", times(player, Deed::patient_taken_in)}};
    if (offer.patient_kind) fields.set("model_id", std::to_string(offer.patient_kind));
    if (!offer.traits.empty()) fields.set("s_data", offer.traits);
    if (about == About::counts) fields.set("here", guestsOf(player));
    player.send("transfer_patient_info_resp", fields);
}

void send(Player& player, const Value& request) {
    const auto* const kind = kindFor(player, request["model_id"]);
    const auto traits = traitsIn(request["s_data"]);
    const int face = numberIn(request["face"], 0, most_faces).value_or(0);
    // The kind and the traits are checked first, because `offerPatient` uses up one of the day's
    // transfers. A face out of range merely becomes 0.
    const bool may = kind && traits && offerPatient(player, kind->id, *traits, face);
    // Whoever came from the union itself goes on.
    if (may && PatientEvent{request["event"].whole()} == PatientEvent::transferred)
        oneLeft(player, kind->disease);
    answer(player, About::sent, may ? "1" : "-1", {.patient_kind = kind ? kind->id : 0});
}

void accept(Player& player, const Value& request) {
    constexpr const char *done = "1", *gone = "-1", *failed = "-2";
    const auto home = unionOf(player);
    // Without a union the list is empty, so the search below ends in `gone` and `home` is never
    // read. Offers that were taken or are too old end the same way.
    const auto offers = home ? offersIn(player.world, home->id) : std::vector<Offer>();
    const auto offer = std::ranges::find(offers, request["transfer_id"].integer(), &Offer::id);
    if (offer == offers.end()) return answer(player, About::accepted, gone);
    // One's own offer fails without a reason given; the other two tell the player why. `refuse`
    // yields false, which ends the chain.
    const bool may =
        offer->sender != player.id &&
        (kindFor(player, offer->patient_kind) || refuse(player, Why::level_too_low)) &&
        (timesToday(player, Deed::patient_taken_in) < limitFor(*home) || refuse(player, Why::enough_today));
    if (!may) return answer(player, About::accepted, failed);
    // Before the answer, so that its `accept_num` includes this patient. `offer` points into the
    // list read above and outlives the deleted row.
    takeIn(player, *offer);
    answer(player, About::accepted, done, *offer);
}

// The table texts build on each other and hold only in this order: the second copies from
// `transfer`, the last moves its open offers and drops it. Copying the counter in
// `sqlite_sequence` lets numbers go on: after transfer 57 comes offer 58, even if 57 is long gone.
const Feature transfers(
    {.name = "transfers",
     .tables =
         {"CREATE TABLE transfer (id INTEGER PRIMARY KEY AUTOINCREMENT,"
          " home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
          " sender INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
          " kind INTEGER NOT NULL, traits TEXT NOT NULL, time INTEGER NOT NULL,"
          " taker INTEGER REFERENCES hospital ON DELETE CASCADE, gone_home INTEGER NOT NULL DEFAULT 0);"
          "CREATE INDEX transfer_home ON transfer (home, taker);"
          "CREATE INDEX transfer_sender ON transfer (sender);"
          "CREATE INDEX transfer_taker ON transfer (taker, gone_home)",
          // Whoever was taken in stays, even if the union or the sender goes.
          "CREATE TABLE patient_of_others (id INTEGER PRIMARY KEY,"
          " taker INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, time INTEGER NOT NULL);"
          "CREATE INDEX patient_of_others_taker ON patient_of_others (taker);"
          "INSERT INTO patient_of_others SELECT id, taker, time FROM transfer WHERE taker IS NOT NULL AND"
          " NOT gone_home;"
          "DROP INDEX transfer_taker;"
          "ALTER TABLE transfer DROP COLUMN gone_home;"
          "CREATE INDEX transfer_taker ON transfer (taker)",
          // Of those from before nobody knows what they have.
          "ALTER TABLE patient_of_others ADD COLUMN kind INTEGER NOT NULL DEFAULT 0;"
          "ALTER TABLE patient_of_others ADD COLUMN traits TEXT NOT NULL DEFAULT ''",
          // Whoever is offered can be taken in also when the sender has begun anew. No number comes twice.
          "CREATE TABLE offer (id INTEGER PRIMARY KEY AUTOINCREMENT,"
          " home INTEGER NOT NULL REFERENCES players_union ON DELETE CASCADE,"
          " sender INTEGER NOT NULL, kind INTEGER NOT NULL, traits TEXT NOT NULL, time INTEGER NOT NULL);"
          "INSERT INTO sqlite_sequence SELECT 'offer', seq FROM sqlite_sequence WHERE name = 'transfer';"
          "INSERT INTO offer SELECT id, home, sender, kind, traits, time FROM transfer WHERE taker IS NULL;"
          "DROP TABLE transfer;"
          "CREATE INDEX offer_home ON offer (home)"},
     .handlers = {{"transfer_patient_info",
                   [](Player& player, const Value&) { answer(player, About::counts, "1"); }},
                  {"transfer_patient_send", send},
                  {"transfer_patient_accept", accept}},
     .brings = {.event = PatientEvent::transferred,
                .running = nullptr,
                .expected = expected,
                .counts = countPatient}});

}  // namespace

std::vector<Offer> offersIn(World& world, UnionId home) {
    // Older offers merely stop showing; `offerPatient` deletes their rows later.
    return world.database.all<Offer>(
        "SELECT id, sender, kind, traits, time FROM offer WHERE home = ? AND time > ? ORDER BY id", home,
        world.now - seconds_of_transfer);
}

bool canCure(const Player& player, int patient_kind) {
    const auto* const kind = PatientRow::get(patient_kind);
    if (!kind || kind->unlock_level > held(player, Count::level)) return false;
    // Only the room for the treatment itself matters, unlike in `hasCureFor`, which also wants
    // those for the diagnoses.
    const int room_type = getTargetRoom(kind->disease, treatment_step);
    return std::ranges::any_of(roomsOf(player), [&](const Room& room) { return room.type == room_type; }) &&
           !isDiseaseLocked(room_type, kind->disease, researchOf(player, room_type));
}

// The count is the member's but the limit is the union's, so this can drop below 0: 12 handed over
// under a limit of 13 leave -2 in a union that allows 10.
int transfersLeft(const Player& member) {
    const auto home = unionOf(member);
    return home ? limitFor(*home) - static_cast<int>(timesToday(member, Deed::patient_handed_over)) : 0;
}

// Takes the kind and traits as they are: `send` has checked them, and the town picks kinds that
// somebody there can cure.
bool offerPatient(const Player& sender, int patient_kind, const std::string& traits, int face) {
    const auto home = unionOf(sender);
    if (!home) return refuse(sender, Why::is_in_no_union);
    // This both checks the limit and counts the transfer, so it comes after the question of the
    // union and before anything is written.
    if (!didAgain(sender, Deed::patient_handed_over, limitFor(*home)))
        return refuse(sender, Why::enough_today);
    auto& world = sender.world;
    world.database.run("DELETE FROM offer WHERE time < ?", world.now - 2 * seconds_a_day);
    // The card needs the new number, since a game sends it back to accept the offer.
    const auto id = *world.database.first<std::int64_t>(
        "INSERT INTO offer (home, sender, kind, traits, time) VALUES (?, ?, ?, ?, ?) RETURNING id", home->id,
        sender.id, patient_kind, traits, world.now);
    Value card = cardOf(sender, {id, sender.id, patient_kind, traits, world.now});
    // The face goes out with this card only. It isn't stored, so the card in `takeIn` has none.
    card.set("face", face);
    say(world, home->id, card);
    return true;
}

// The taker must be in the union where the offer stands, as `home` is used unchecked. The daily
// limit is up to the caller: `accept` applies it, the neighbours take patients without it.
void takeIn(const Player& taker, const Offer& offer) {
    const auto home = unionOf(taker);
    taker.database.run("DELETE FROM offer WHERE id = ?", offer.id);
    // Neighbours send nobody home, and some games are never opened again.
    taker.database.run("DELETE FROM patient_of_others WHERE time < ?", taker.now - 7 * seconds_a_day);
    // Kind and traits are copied because the offer is gone by now, and `oneLeft` and `guestsOf`
    // need them.
    taker.database.run("INSERT INTO patient_of_others (taker, time, kind, traits) VALUES (?, ?, ?, ?)",
                       taker.id, taker.now, offer.patient_kind, offer.traits);
    did(taker, Deed::patient_taken_in);
    contribute(taker, UnionGift::transfer, 1);
    Value card = cardOf(taker, offer);
    // The same number as on the first card, now marked as over for everybody in the chat.
    card.set("delete", 1);
    say(taker.world, home->id, card);
}

}  // namespace server
