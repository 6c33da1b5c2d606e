/*
 * Holds the player's mailbox as a local copy of the server's. Wishes only send requests; the copy
 * changes when an answer comes, and changed then lets views read it again. A fetched mailbox
 * replaces the whole copy, while answers about reading and removing touch what is already there.
 * Writing and blocking leave it alone and end in a toast.
 */
#include "app/unions/union_letters.h"

#include <algorithm>
#include <utility>

#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

UnionLetters::Letter readLetter(const Value& record) {
    // A head below 1 becomes 1, the same as the default of a letter.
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
        ServerMessages::getInstance().listen(*this, {{"get_msg_resp", &Self::onMessage},
                                                     {"read_msg_resp", &Self::onReadMessage},
                                                     {"remove_msg_resp", &Self::onRemoveMessage},
                                                     {"removeall_msg_resp", &Self::onRemoveAllMessage},
                                                     {"reply_msg_resp", &Self::onReplyMessage},
                                                     {"shield_persion_resp", &Self::onShieldPerson}});
}

// Counted anew at each call, so there is no counter to keep in step with the mailbox.
std::size_t UnionLetters::unread() const {
    return static_cast<std::size_t>(
        std::ranges::count_if(letters_, [](const auto& entry) { return !entry.second.read; }));
}

// --- What the player wants

void UnionLetters::update() {
    // Plain send instead of sendOnce, which refuses while an answer is still awaited.
    ServerLink::getInstance().send("get_msg");
}

void UnionLetters::read(const Letter& letter) {
    // The letter counts as unread until onReadMessage marks it. One already read costs no request.
    if (!letter.read) ServerLink::getInstance().send("read_msg", {{"msg_id", letter.id}});
}

void UnionLetters::remove(std::int64_t letter) {
    sendOnce("remove_msg", {{"msg_id", letter}});
}

void UnionLetters::removeAll() {
    // The highest id comes first in the map, so it is the newest known: of 12, 9 and 7, 12 is
    // sent. Without the check, begin() of an empty mailbox would be dereferenced.
    if (!letters_.empty()) sendOnce("removeall_msg", {{"newest", letters_.begin()->first}});
}

void UnionLetters::write(const std::string& player, const std::string& text) {
    sendOnce("reply_msg", {{"m_id", player}, {"msg", text}});
}

void UnionLetters::shield(const std::string& player, const std::string& name) {
    // The toast in onShieldPerson takes its name from the answer, not from this call.
    sendOnce("shield_persion", {{"t_pid", player}, {"name", name}});
}

// --- What the server says

// These are all: an old one may have made room for the newest.
void UnionLetters::onMessage(const Value& answer) {
    letters_.clear();
    for (const auto& [id, text] : unserialize(answer["rs"])) {
        Letter letter = readLetter(unserialize(text));
        // Filed under the id inside the record, not under the key of the list. If an id came
        // twice, the later record would win.
        letters_[letter.id] = std::move(letter);
    }
    changed();
}

void UnionLetters::onReadMessage(const Value& answer) {
    const auto letter = letters_.find(answer["msg_id"].integer());
    // The mailbox may have been replaced since the request, and the letter may be gone with it.
    if (letter == letters_.end()) return;
    letter->second.read = true;
    changed();
}

void UnionLetters::onRemoveMessage(const Value& answer) {
    // An id that is no longer there is no problem for erase. After a failure changed is raised
    // too, with the mailbox as it was.
    if (isDone(answer["ret"])) letters_.erase(answer["msg_id"].integer());
    changed();
}

void UnionLetters::onRemoveAllMessage(const Value& answer) {
    if (isDone(answer["ret"])) letters_.clear();
    changed();
}

void UnionLetters::onReplyMessage(const Value& answer) {
    constexpr int is_sent = 630668, their_mailbox_is_full = 630669, not_wanted = 630952, not_sent = 632772;
    const int result = answer["ret"].whole();
    // Success is tested first, then the two refusals with a text of their own. Any other result
    // shares the general one.
    toast(isDone(answer["ret"]) ? is_sent
          : result == -1        ? their_mailbox_is_full
          : result == -2        ? not_wanted
                                : not_sent);
    // A refused letter gives a toast but no signal, so a listener can tell the two apart.
    if (isDone(answer["ret"])) sent();
}

void UnionLetters::onShieldPerson(const Value& answer) {
    constexpr int is_blocked = 632773;
    if (doneOrTold(answer["ret"])) toast(fillText(is_blocked, nameOfHospital(answer["name"].text())));
}
