/*
 * Decides what a cured patient leaves behind, a box or a red packet or both, and hands out the
 * contents when the player opens them. leaveGift draws and stores a row, then tells the game; the
 * handlers list the rows and open them. Opening deletes the row and pays for what the deletion
 * returned, so the same gift is paid once. What a packet holds is fixed when it is left, while the
 * worth of a box is worked out when it is opened.
 */
#include "server/patient_gifts.h"

#include <cstdint>
#include <iterator>
#include <vector>

#include "data/draw.h"
#include "data/items.h"
#include "data/patient_gifts.h"
#include "data/progress.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/prizes.h"
#include "server/union.h"
#include "server/why.h"

namespace server {
namespace {

// The counters on the screen go no further.
constexpr int most_kept = 99;
// The sizes of the two kinds of rolls: a chance of 250 is 2.5 percent in hundredths.
constexpr int percent = 100, hundredths = 10000;

// Null when the roll lies beyond all rows.
template <class Row>
const Row* drawFrom(const Player& player, int out_of, int Row::*chance = &Row::chance) {
    // The column with the chances can be chosen, because TraitBoxRow has two: its chance is for
    // patients with traits, from_any for the others.
    const auto& rows = Row::all();
    const auto drawn = drawRow(rows, player.world.random.between(1, out_of), chance);
    return drawn == std::end(rows) ? nullptr : &*drawn;
}

bool isLucky(const Player& player, int chance) {
    // The roll begins at 1, so a chance of 0 never wins and one of 100 always does.
    return player.world.random.between(1, percent) <= chance;
}

template <class Gift>
Value listOf(const std::vector<Gift>& gifts) {
    std::vector<Value> words;
    // Each gift is serialized by itself and the list once more around them, so the game gets a
    // list of strings. The describe that fits is found by the type of the gift, though both are
    // declared further down.
    for (const Gift& gift : gifts) words.emplace_back(serialize(describe(gift)));
    return serialize(Value::list(std::move(words)));
}

// --- Boxes

struct Box {
    std::int64_t id;
    int kind, level;
    std::string traits;
};

Value describe(const Box& box) {
    // The traits are stored as text and unpacked here, so that they become a table within the box
    // instead of a string.
    return {{"id", box.id}, {"lv", box.level}, {"model", box.kind}, {"data", unserialize(box.traits)}};
}

// The level of the one that the patient leaves; 0 for none.
int drawBox(const Player& player, const CuredPatient& patient) {
    // The traits of a patient settle the level, and the roll only decides whether the box is left.
    // Without traits, one roll decides both, and only from a certain level of the player on.
    if (!patient.traits.empty()) {
        const int level = levelOfBox(patient.traits);
        return isLucky(player, TraitBoxRow::get(level)->chance) ? level : 0;
    }
    if (held(player, Count::level) < traits_from_level) return 0;
    const auto* const box = drawFrom<TraitBoxRow>(player, hundredths, &TraitBoxRow::from_any);
    return box ? box->id : 0;
}

void leaveBox(const Player& player, const CuredPatient& patient) {
    constexpr int big = 7;
    const int level = drawBox(player, patient);
    if (!level) return;
    // Asked after the draw, so the player hears of the limit only when a box would really have
    // come. That box is lost.
    if (player.database.first<int>("SELECT count(*) FROM trait_box WHERE player = ?", player.id) >= most_kept)
        return player.send("max_limit_resp");
    // Stays an empty table for a patient without traits, so there is something to unpack later in
    // any case.
    Value traits = Value::table();
    for (const auto& [trait, strength] : patient.traits) traits.set(trait, strength);
    const auto box = player.database.first<Box>(
        "INSERT INTO trait_box (player, kind, level, traits) VALUES (?, ?, ?, ?)"
        " RETURNING id, kind, level, traits",
        player.id, patient.kind, level, serialize(traits));
    if (level >= big) did(player, Deed::big_box_received);
    player.send("update_special_resp", {{"s_data", serialize(describe(*box))}});
}

void tellBoxes(Player& player, const Value&) {
    const auto boxes = player.database.all<Box>(
        "SELECT id, kind, level, traits FROM trait_box WHERE player = ? ORDER BY id", player.id);
    player.send("get_special_reward_lst_resp", {{"rt", listOf(boxes)}});
}

void openBox(Player& player, const Value& request) {
    // Taking and reading are one step. A second request for the same box finds nothing, and
    // neither does one for a box of another player.
    const auto level =
        player.database.first<int>("DELETE FROM trait_box WHERE id = ? AND player = ? RETURNING level",
                                   request["id"].integer(), player.id);
    if (!level) {
        refuse(player, Why::was_taken_before);
        return player.send("get_special_reward_resp", {{"ret", "-1"}});
    }
    // One of a newer game's holds at least as much as the largest.
    const auto* const known = TraitBoxRow::get(*level);
    const auto& worth = known ? *known : TraitBoxRow::all().back();
    const auto& praise = *MissionPayRow::get(static_cast<int>(held(player, Count::level)));
    // Both are a percentage of the thanks at the player's present level: thanks of 200 and a worth
    // of 150 give 300. Fractions are cut off.
    const int money = praise.thank_money * worth.money / percent;
    // Multiplied in 64 bits, since the product before the division could be too large for an int.
    const int experience = static_cast<int>(1LL * praise.thank_exp * worth.exp / percent);
    Value inside{{"id", request["id"]}, {"money", money}, {"exp", experience}};
    std::vector<Change> gains = {{Count::money, money}, {Count::experience, experience}};
    // The same contents stand in three places: inside is what the game shows, gains is what is
    // booked, prizes goes to untilSeen. Whatever is added has to be added to all three.
    std::vector<Prize> prizes = {{money_item, money}, {experience_item, experience}};
    if (isLucky(player, worth.extra)) {
        // A second roll, which may still find nothing when the chances of the rows add up to less
        // than 100.
        if (const auto* const extra = drawFrom<TraitBoxExtraRow>(player, percent)) {
            gains.push_back({item(extra->item), extra->num});
            prizes.push_back({extra->item, extra->num});
            inside.set("random_type", extra->item);
            inside.set("random_num", extra->num);
        }
    }
    exchange(player, gains, Reason::none);
    did(player, Deed::box_opened, 1, *level);
    player.send("get_special_reward_resp", {{"ret", "1"}, {"s_data", serialize(inside)}},
                untilSeen(player, prizes));
}

// --- Red packets

struct Packet {
    std::int64_t id;
    int kind;
};

Value describe(const Packet& packet) {
    // The gems are left out: the game hears of them when the packet is opened.
    return {{"id", packet.id}, {"model", packet.kind}};
}

void leavePacket(const Player& player, const CuredPatient& patient) {
    if (!player.world.almanac.running(Occasion::red_packets, player.done)) return;
    const auto* const packet = drawFrom<RedPacketRow>(player, hundredths);
    // The rows are counted only when a packet was drawn. At the limit it is dropped without a
    // message, unlike a box.
    if (!packet || player.database.first<int>("SELECT count(*) FROM red_packet WHERE player = ?",
                                              player.id) >= most_kept)
        return;
    // The id of the drawn row is the number of gems. It is stored with the packet, so later
    // changes to the table don't touch it.
    Value told = describe(*player.database.first<Packet>(
        "INSERT INTO red_packet (player, kind, gems) VALUES (?, ?, ?) RETURNING id, kind", player.id,
        patient.kind, packet->id));
    // Goes only into this message; the stored packet doesn't know its patient.
    told.set("patient_id", patient.id);
    player.send("add_red_package_resp", {{"rs", serialize(told)}});
}

void tellPackets(Player& player, const Value&) {
    const auto packets = player.database.all<Packet>(
        "SELECT id, kind FROM red_packet WHERE player = ? ORDER BY id", player.id);
    player.send("red_package_resp", {{"rs", listOf(packets)}});
}

void openPacket(Player& player, const Value& request) {
    // As with boxes, the deletion returns the gems, and only for a packet that is there and
    // belongs to this player.
    const auto gems =
        player.database.first<int>("DELETE FROM red_packet WHERE id = ? AND player = ? RETURNING gems",
                                   request["id"].integer(), player.id);
    if (!gems) {
        refuse(player, Why::was_taken_before);
        return player.send("red_package_reward_resp", {{"ret", "-1"}});
    }
    exchange(player, {{Count::gems, *gems}}, Reason::none);
    did(player, Deed::packet_opened);
    player.send("red_package_reward_resp", {{"ret", "1"}, {"rs", serialize(Value{{"num", *gems}})}},
                untilSeen(player, {{gem_item, *gems}}));
}

const Feature patient_gifts({
    .name = "patient_gifts",
    .tables = {"CREATE TABLE trait_box (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " level INTEGER NOT NULL, traits TEXT NOT NULL);"
               "CREATE INDEX trait_box_player ON trait_box (player);"
               "CREATE TABLE red_packet (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " gems INTEGER NOT NULL);"
               "CREATE INDEX red_packet_player ON red_packet (player)"},
    .handlers = {{"get_special_reward_lst", tellBoxes},
                 {"get_special_reward", openBox},
                 {"red_package", tellPackets},
                 {"red_package_reward", openPacket}},
});

}  // namespace

int mostWithTraits(const Player& player) {
    const auto home = unionOf(player);
    // The leading colons reach the function of the same name outside the namespace; without them
    // this one would hide it. No union counts as level 0.
    return ::mostWithTraits(static_cast<int>(held(player, Count::level)), home ? home->level : 0);
}

void leaveGift(const Player& player, const CuredPatient& patient) {
    // The two draws don't depend on each other: a patient can leave both, and a full store of
    // boxes doesn't keep a packet away.
    leaveBox(player, patient);
    leavePacket(player, patient);
}

}  // namespace server
