#include "app/unions/union_letters.h"

#include <algorithm>
#include <utility>

#include "app/net_sock.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/protoagent.h"

namespace {

UnionLetters::Letter readLetter(const Value& record) {
    return {.id = record["id"].integer(),
            .sender = record["m_id"].text(),
            .name = record["from"].text(),
            .text = record["txt"].text(),
            .level = record["level"].whole(),
            .title = UnionTitle{record["title"].whole()},
            .head = std::max(1, record["head"].whole()),
            .time = record["time"].integer(),
            .read = record["read"].boolean()};
}

}  // namespace

UnionLetters::UnionLetters() {
    using Self = UnionLetters;
    listening_ =
        protoagent::getInstance().listen(*this, {{"get_msg_resp", &Self::get_msg_resp},
                                                 {"read_msg_resp", &Self::read_msg_resp},
                                                 {"remove_msg_resp", &Self::remove_msg_resp},
                                                 {"removeall_msg_resp", &Self::removeall_msg_resp},
                                                 {"reply_msg_resp", &Self::reply_msg_resp},
                                                 {"shield_persion_resp", &Self::shield_persion_resp}});
}

std::size_t UnionLetters::unread() const {
    return static_cast<std::size_t>(
        std::ranges::count_if(letters_, [](const auto& entry) { return !entry.second.read; }));
}

// --- What the player wants

void UnionLetters::update() {
    net_sock::getInstance().send("get_msg");
}

void UnionLetters::read(const Letter& letter) {
    if (!letter.read) net_sock::getInstance().send("read_msg", {{"msg_id", letter.id}});
}

void UnionLetters::remove(std::int64_t letter) {
    sendOnce("remove_msg", {{"msg_id", letter}});
}

void UnionLetters::removeAll() {
    sendOnce("removeall_msg");
}

void UnionLetters::write(const std::string& player, const std::string& text) {
    sendOnce("reply_msg", {{"m_id", player}, {"msg", text}});
}

void UnionLetters::shield(const std::string& player, const std::string& name) {
    sendOnce("shield_persion", {{"t_pid", player}, {"name", name}});
}

// --- What the server says

void UnionLetters::get_msg_resp(const Value& answer) {
    for (const auto& [id, text] : unserialize(answer["rs"])) {
        Letter letter = readLetter(unserialize(text));
        letters_[letter.id] = std::move(letter);
    }
    changed();
}

void UnionLetters::read_msg_resp(const Value& answer) {
    const auto letter = letters_.find(answer["msg_id"].integer());
    if (letter == letters_.end()) return;
    letter->second.read = true;
    changed();
}

void UnionLetters::remove_msg_resp(const Value& answer) {
    if (isDone(answer["ret"])) letters_.erase(answer["msg_id"].integer());
    changed();
}

void UnionLetters::removeall_msg_resp(const Value& answer) {
    if (isDone(answer["ret"])) letters_.clear();
    changed();
}

void UnionLetters::reply_msg_resp(const Value& answer) {
    constexpr int sent = 630668, their_mailbox_is_full = 630669, not_wanted = 630952, not_sent = 632772;
    const int result = answer["ret"].whole();
    toast(isDone(answer["ret"]) ? sent
          : result == -1        ? their_mailbox_is_full
          : result == -2        ? not_wanted
                                : not_sent);
}

void UnionLetters::shield_persion_resp(const Value& answer) {
    constexpr int is_blocked = 632773;
    if (doneOrTold(answer["ret"])) toast(fillText(is_blocked, answer["name"].text()));
}
