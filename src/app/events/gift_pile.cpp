/*
 * Keeps the queue of gifts that wait to be opened, with one implementation for both kinds. Words
 * gives each kind its requests and message fields, and the read overloads turn records into gifts
 * and contents. The server's list fills the queue, single messages add to its end, and opening
 * works on the front: open only asks, and hearContent removes the gift once the answer is good.
 */
#include "app/events/gift_pile.h"

#include <string_view>

#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// A message, and the field in which it tells of gifts.
struct Told {
    std::string_view message, field;
};
// Left undefined on purpose: a new kind of gift doesn't compile until it has its own Words,
// besides its read overloads.
template <class Gift>
struct Words;
template <>
struct Words<AffixBox> {
    static constexpr std::string_view ask = "get_special_reward_lst", open = "get_special_reward";
    static constexpr Told all = {"get_special_reward_lst_resp", "rt"},
                          one = {"update_special_resp", "s_data"},
                          content = {"get_special_reward_resp", "s_data"};
};
template <>
struct Words<RedPacket> {
    static constexpr std::string_view ask = "red_package", open = "red_package_reward";
    static constexpr Told all = {"red_package_resp", "rs"}, one = {"add_red_package_resp", "rs"},
                          content = {"red_package_reward_resp", "rs"};
};

void read(const Value& record, AffixBox& box) {
    box = {record["id"].text(), record["lv"].whole(), record["model"].whole(), {}};
    for (const auto& [trait, strength] : record["data"]) box.traits[trait.whole()] = strength.whole();
}
void read(const Value& record, RedPacket& packet) {
    packet = {record["id"].text(), record["model"].whole(), record["patient_id"].text()};
}

void read(const Value& inside, AffixBox::Content& content) {
    content = {inside["money"].integer(), inside["exp"].integer(), inside["random_type"].whole(),
               inside["random_num"].whole()};
}
void read(const Value& inside, RedPacket::Content& content) {
    content = {inside["num"].whole()};
}

// What doesn't read is left out.
template <class Gift>
bool append(std::deque<Gift>& gifts, const Value& words) {
    // Checked before emplace_back, so that an unreadable record leaves no blank gift in the queue.
    const Value record = unserialize(words);
    if (record.isTable()) read(record, gifts.emplace_back());
    return record.isTable();
}

}  // namespace

template <class Gift>
void GiftPile<Gift>::begin() {
    using Own = Words<Gift>;
    auto& server = ServerMessages::getInstance();
    listening_ = server.listen(*this, {{Own::all.message, &GiftPile::takeAll},
                                       {Own::one.message, &GiftPile::add},
                                       {Own::content.message, &GiftPile::hearContent}});
    ServerLink::getInstance().send(Own::ask);
}

template <class Gift>
void GiftPile<Gift>::takeAll(const Value& answer) {
    // The answer is the whole list, so the old one goes first. Only changed is emitted; came is
    // kept for single newcomers.
    waiting_.clear();
    const Value list = unserialize(answer[Words<Gift>::all.field]);
    for (const auto& [place, words] : list) append(waiting_, words);
    changed();
}

template <class Gift>
void GiftPile<Gift>::add(const Value& message) {
    if (!append(waiting_, message[Words<Gift>::one.field])) return;
    // Emits came and not changed, so whoever shows the pile has to listen to both. The reference
    // points into waiting_ and lasts only as long as the gift stays there.
    came(waiting_.back());
}

template <class Gift>
void GiftPile<Gift>::open() const {
    // The gift stays in the queue until the answer comes, so a refusal loses nothing.
    if (!waiting_.empty()) sendOnce(Words<Gift>::open, {{"id", waiting_.front().id}});
}

template <class Gift>
void GiftPile<Gift>::hearContent(const Value& answer) {
    const Value inside = unserialize(answer[Words<Gift>::content.field]);
    if (!isDone(answer["ret"]) || !inside.isTable()) return toast(did_not_work);
    // The answer isn't matched by id: it is taken to be about the front gift, which newcomers at
    // the back don't disturb. The queue may be empty by now if a fresh list came in between.
    if (!waiting_.empty()) waiting_.pop_front();
    changed();
    typename Gift::Content content;
    read(inside, content);
    opened(content);
}

// The template's bodies are in a .cpp, so each kind in use must be instantiated here or it won't
// link.
template class GiftPile<AffixBox>;
template class GiftPile<RedPacket>;
