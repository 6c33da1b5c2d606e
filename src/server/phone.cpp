// What waits on the hospital's phone for the player to decide, as far as it outlives the day's play.
#include <string>

#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/likes.h"

namespace server {
namespace {

// A reward for likes, and a patient who asks to come: its details are a text.
constexpr int likes = 1003, special_patient = 1004;

constexpr std::size_t longest_name = 30, longest_details = 300;
constexpr int most_calls = 20;

struct Call {
    std::int64_t id;
    int kind;
    std::string about, details;
    std::int64_t rate;
};

// The id of the call isn't among these fields: sendAll makes it the key of the list, and add puts
// it in as "s_id". Numbers go out as text.
Value described(const Call& call) {
    return {{"t", std::to_string(call.kind)},
            {"id", call.about},
            {"room_id", "0"},
            {"m", call.details},
            {"rate", std::to_string(call.rate)}};
}

void sendAll(Player& player, const Value&) {
    Value list = Value::table();
    for (const Call& call : player.database.all<Call>(
             "SELECT id, kind, about, details, rate FROM phone_call WHERE player = ?", player.id))
        list.set(std::to_string(call.id), described(call));
    player.send("strategy_list_resp", {{"rt", std::move(list)}});
}

void add(Player& player, const Value& request) {
    Call call = {0, request["t"].whole(), request["id"].text(), request["m"].text(),
                 request["rate"].integer()};
    const bool is_known = call.kind == likes || call.kind == special_patient;
    const int calls =
        *player.database.first<int>("SELECT count(*) FROM phone_call WHERE player = ?", player.id);
    // Both lengths are in bytes. With 19 calls stored a twentieth still fits; with 20 the request
    // is dropped, and the game gets no answer.
    if (!is_known || call.about.size() > longest_name || call.details.size() > longest_details ||
        calls >= most_calls)
        return;
    // The details and the rate that the game sent are replaced here, so the reward is the server's
    // and not the request's. A promise of 0 ends it before anything is stored.
    if (call.kind == likes) {
        call.details = std::to_string(reward_for_likes);
        call.rate = promiseLikesReward(player);
        if (!call.rate) return;
    }
    // AUTOINCREMENT gives no id a second time, so a late request to remove an old call can't hit a
    // newer one.
    call.id = *player.database.first<std::int64_t>(
        "INSERT INTO phone_call (player, kind, about, details, rate) VALUES (?, ?, ?, ?, ?) RETURNING id",
        player.id, call.kind, call.about, call.details, call.rate);
    Value answer = described(call);
    answer.set("s_id", std::to_string(call.id));
    player.send("strategy_update_resp", answer);
}

// The row is deleted and its kind read in one statement, and only if the call belongs to this
// player. A repeated request finds no row, so the kind is empty, equals nothing, and the likes are
// paid for once. The sum is the constant, not what the stored details say.
void remove(Player& player, const Value& request) {
    const auto kind =
        player.database.first<int>("DELETE FROM phone_call WHERE id = ? AND player = ? RETURNING kind",
                                   request["id"].integer(), player.id);
    if (kind == likes) exchange(player, {{Count::money, reward_for_likes}}, Reason::likes);
}

const Feature phone({
    .name = "phone",
    .tables = {"CREATE TABLE phone_call (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, kind INTEGER NOT NULL,"
               " about TEXT NOT NULL, details TEXT NOT NULL, rate INTEGER NOT NULL);"
               "CREATE INDEX phone_call_player ON phone_call (player)",
               // Of members of staff, who ring anew in each game.
               "DELETE FROM phone_call WHERE kind = 924"},
    .handlers = {{"strategy_list", sendAll}, {"strategy_add", add}, {"strategy_remove", remove}},
});

}  // namespace
}  // namespace server
