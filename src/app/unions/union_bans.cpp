/*
 * Keeps the ban list and the log of arrivals and departures as the server last sent them. Requests
 * change nothing here. One handler rewrites the lists and then tells the listeners, while the
 * answers to banning and forgiving lead to no more than a message for the player.
 */
#include "app/unions/union_bans.h"

#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

UnionBans::UnionBans() {
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"get_union_black_resp", &UnionBans::onUnionBan},
                                                     {"add_union_black_resp", &UnionBans::onAddUnionBan},
                                                     {"del_union_black_resp", &UnionBans::onDeleteUnionBan}});
}

void UnionBans::ask(Tab tab) {
    sendOnce("get_union_black", {{"tp", static_cast<int>(tab)}});
}

void UnionBans::ban(const std::string& player) {
    sendOnce("add_union_black", {{"black_pid", player}});
}

void UnionBans::forgive(const std::string& player) {
    sendOnce("del_union_black", {{"black_pid", player}});
}

void UnionBans::onUnionBan(const Value& answer) {
    const auto read = [](const Value& record) {
        return Entry{record["pid"].text(), record["name"].text(), record["lv"].whole()};
    };
    // A list is replaced only if the answer contains it, so an answer with one list leaves the
    // other as it was. The list is serialized, and so is each line in it, hence the two steps of
    // unpacking.
    if (answer["black_list"].exists()) {
        banned_.clear();
        for (const auto& [place, line] : unserialize(answer["black_list"]))
            banned_.push_back(read(unserialize(line)));
    }
    if (answer["log_list"].exists()) {
        passages_.clear();
        for (const auto& [place, line] : unserialize(answer["log_list"])) {
            const Value record = unserialize(line);
            passages_.push_back({read(record), record["action"].whole() == 1, record["add_time"].integer()});
        }
    }
    changed();
    // A tp of 0 is no tab: the lists are then renewed and announced, but asked stays silent.
    if (const int tab = answer["tp"].whole()) asked(Tab{tab});
}

void UnionBans::onAddUnionBan(const Value& answer) {
    constexpr int is_banned = 631655, list_is_full = 631654;
    toast(isDone(answer["ret"]) ? is_banned : list_is_full);
}

// The new list has come before.
void UnionBans::onDeleteUnionBan(const Value& answer) {
    doneOrTold(answer["ret"]);
}
