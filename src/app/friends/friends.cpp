/*
 * Brings together what the shell knows of the player's friends and what the server knows of
 * guests, invitations and the bound account. Guests, friends and invited names are kept as three
 * lists, and an answer replaces its list whole. ask() filters the friends by the invited names, so
 * begin() asks for those early. A visit or an invitation goes out from here and is completed in a
 * callback or an answer.
 */
#include "app/friends/friends.h"

#include <utility>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/toast_tips.h"
#include "app/views/waiting_veil.h"
#include "app/visits/visit_mgr.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

void Friends::begin() {
    using Self = Friends;
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"get_person_guest_resp", &Self::onPersonGuest},
                                                     {"fb_resp", &Self::onFriend},
                                                     {"fb_find_byname_resp", &Self::onFriendFindByName},
                                                     {"fb_get_invide_lst_resp", &Self::onFriendInvited},
                                                     {"fb_add_invide_friend_resp", &Self::onFriendInvited}}));
    // Others who know the player from there find the hospital by it.
    listening_.push_back(shell().onFbLogin.listen([this](const Shell::Friend& own) {
        // Stores the new id and compares the old one in a single step. The server's own answer
        // fills bound_ too, so a login with an account that it already knows sends nothing.
        if (std::exchange(bound_, own.id) == own.id) return;
        ServerLink::getInstance().send("fb_bind", {{"id", own.id}, {"name", own.name}, {"url", own.picture}});
    }));
    ServerLink::getInstance().send("fb_get_bind");
    ServerLink::getInstance().send("fb_get_invide_lst");
}

void Friends::onFriend(const Value& answer) {
    bound_ = answer["id"].text();
}

// --- Guests

void Friends::askForGuests() {
    ServerLink::getInstance().send("get_person_guest");
}

void Friends::onPersonGuest(const Value& answer) {
    // Cleared before reading, so an answer without visits leaves an empty list.
    guests_.clear();
    const Value record = unserialize(answer["rs"]);
    for (const auto& [place, text] : record["visit"]) {
        // Each visit is a serialized text inside a record that was itself serialized, so it's
        // unpacked a second time.
        const Value guest = unserialize(text);
        guests_.push_back({.pid = guest["pid"].text(),
                           .name = guest["name"].text(),
                           .level = guest["lv"].whole(),
                           .head = guest["head"].whole(),
                           .time = guest["time"].integer(),
                           .likes = guest["like"].boolean()});
    }
    guests_came();
}

// --- Friends

bool Friends::ask(Shell::Friends which) {
    auto looking = shell().getInvitedFriend(which, [this, which](std::vector<Shell::Friend> found) {
        friends_ = std::move(found);
        // Only the list for inviting leaves out those already asked. They are compared by name,
        // because invited_ holds names and no ids.
        if (which == Shell::Friends::to_invite)
            std::erase_if(friends_, [this](const Shell::Friend& one) { return invited_.contains(one.name); });
        friends_came();
    });
    // False tells the caller that no search has begun; friends_ stays as it was.
    if (!looking) return false;
    looking_ = std::move(*looking);
    return true;
}

void Friends::visit(const Shell::Friend& known) {
    WaitingVeil::getInstance().playWaiting();
    ServerLink::getInstance().send("fb_find_byname", {{"fb_id", known.id}});
}

void Friends::onFriendFindByName(const Value& answer) {
    constexpr int not_found = 609101;
    // Lifted before the test, so that a friend without a hospital doesn't leave the veil up.
    WaitingVeil::getInstance().clearWaiting();
    if (!answer["pid"].exists()) return toast(not_found);
    VisitMgr::getInstance().visitOtherPlayer(answer["pid"].text(), answer["h_name"].text());
}

void Friends::invite(const std::vector<Shell::Friend>& chosen) {
    constexpr int title = 601505, text = 609102;
    std::string ids;
    Value names = Value::table();
    for (const Shell::Friend& one : chosen) {
        // The shell takes the ids as one text: "7" and "9" become "7,9". The server gets the names
        // instead, which later serve the filter in ask().
        ids += (ids.empty() ? "" : ",") + one.id;
        names.set(one.name, one.name);
    }
    if (ids.empty()) return;
    sending_ = shell().fbGameRequest(
        ids, std::string(getlang(title)), std::string(getlang(text)), [names](bool went_out) {
            if (went_out) ServerLink::getInstance().send("fb_add_invide_friend", {{"rs", serialize(names)}});
        });
}

void Friends::onFriendInvited(const Value& answer) {
    // Serves the question at the start as well as a new invitation, so both answers have to carry
    // the full list.
    invited_.clear();
    for (const auto& [place, name] : unserialize(answer["rs"])) invited_.insert(name.text());
}
