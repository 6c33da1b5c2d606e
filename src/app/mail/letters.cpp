/*
 * Keeps the player's letters in step with the server. After begin has registered the handlers, it
 * starts a timer that drops expired letters each second, and asks for the list. An answer with the
 * list replaces all letters, while claims wait in claimed_ and are matched to their answers by
 * order alone. When the last claim is answered, the list is asked for again, and its arrival ends
 * the waiting that holds back take and takeAll.
 */
#include "app/mail/letters.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/reward_animate.h"
#include "data/lang.h"
#include "data/letters.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/json.h"
#include "net/server_messages.h"

namespace {

constexpr int from_the_hospital = 632434;

std::vector<Value> readList(const Value& json) {
    std::vector<Value> list;
    // Lists come as JSON inside a field; only their entries count, not their places.
    for (const auto& [place, entry] : parseJson(json.bytes())) list.push_back(entry);
    return list;
}

MailRecord readLetter(const Value& record) {
    const auto kind = static_cast<Enclosed>(record["tp"].whole());
    return {.id = record["id"].text(),
            .is_for_all = record["tp_target"].text() == "0",
            .words = record["lang"].whole(),
            .about = record["about"].text(),
            .title_cn = record["title_cn"].text(),
            .text_cn = record["txt_cn"].text(),
            .title_en = record["title_en"].text(),
            .text_en = record["txt_en"].text(),
            .over_time = record["over_time"].integer(),
            .item = itemEnclosed(kind, record["reward_item"].whole()),
            .num = record["num"].integer()};
}

}  // namespace

std::string MailRecord::title() const {
    // Letters with a row share one title; only their text differs.
    if (words) return std::string(getlang(from_the_hospital));
    return readsChinese() ? title_cn : title_en;
}

std::string MailRecord::text() const {
    const auto* const row = LetterRow::get(words);
    // Without a row for its words, the letter shows the text it brought.
    if (row) return about.empty() ? std::string(getlang(row->text)) : fillText(row->text, about);
    return readsChinese() ? text_cn : text_en;
}

std::int64_t MailRecord::secondsLeft() const {
    // Never below 0: with over_time 1000 and a server time of 1200 it gives 0, the very value that
    // dropOld looks for.
    return std::max<std::int64_t>(0, over_time - app().server_time);
}

void Letters::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_sys_reward_lst_resp", &Letters::onLetterRewardList},
                {"get_sys_reward_resp", &Letters::onLetterReward},
                {"email_update_resp", &Letters::onEmailUpdate}});
    passing_ = engine::scheduler().every(1, [this] { dropOld(); });
    ask();
}

const MailRecord* Letters::find(const std::string& id) const {
    const auto found = std::ranges::find(letters_, id, &MailRecord::id);
    // Points into letters_, so it is good only until the list is sorted, thinned out or replaced.
    return found == letters_.end() ? nullptr : &*found;
}

std::size_t Letters::unread() const {
    return static_cast<std::size_t>(
        std::ranges::count_if(letters_, [this](const MailRecord& letter) { return !isRead(letter); }));
}

// --- What the player does

void Letters::ask() const {
    ServerLink::getInstance().send("get_sys_reward_lst");
}

void Letters::read(const MailRecord& letter) {
    // The insertion tells whether the id is new, so the server hears of a letter only once.
    if (!read_.insert(letter.id).second) return;
    ServerLink::getInstance().send("read_email", {{"id", letter.id}});
    // Comes after the sending: the letter may be one of letters_, and sorting can put another one
    // in its place.
    sort();
    changed();
}

void Letters::claim(const MailRecord& letter) {
    constexpr int for_all = 1, for_one = 2;
    // Item and number are copied, because the letter may be gone from the list when the answer
    // comes.
    claimed_.push_back({letter.id, letter.item, letter.num});
    ServerLink::getInstance().send("get_sys_reward",
                                   {{"type", letter.is_for_all ? for_all : for_one}, {"id", letter.id}});
}

void Letters::take(const MailRecord& letter) {
    // Sets the flag and looks at its old value in one step, so a second tap claims nothing.
    if (std::exchange(waits_, true)) return;
    claim(letter);
    coverUntilAnswered();
}

void Letters::takeAll() {
    if (waits_) return;
    for (const MailRecord& letter : letters_) {
        if (!letter.item) continue;
        // Set only when there is something to claim: no answer would come to end the waiting
        // otherwise.
        waits_ = true;
        claim(letter);
    }
    coverUntilAnswered();
}

// The mailbox shows the first of them: mere words hide no gift, and old ones nothing new.
void Letters::sort() {
    // Gifts come first, read or not, then unread words, then read ones. The sort is stable, so
    // letters of the same rank keep the order they had.
    std::ranges::stable_sort(letters_, {}, [this](const MailRecord& letter) {
        return letter.item ? 0 : isRead(letter) ? 2 : 1;
    });
}

// Nobody is called to a letter that the server no longer has.
void Letters::dropOld() {
    // Tells the listeners only when a letter really went, not every second.
    if (std::erase_if(letters_, [](const MailRecord& letter) { return letter.secondsLeft() == 0; }))
        changed();
}

// --- What the server says

void Letters::onLetterRewardList(const Value& answer) {
    letters_.clear();
    // What was opened while the list was on its way stays read.
    for (const Value& id : readList(answer["read_lst"])) read_.insert(id.text());
    std::vector<Value> records = readList(answer["rt"]);
    // Brings letters of one kind together. The kinds are compared as text, so 10 stands before 2;
    // sort() then keeps this order within each rank.
    std::ranges::stable_sort(records, {}, [](const Value& record) { return record["tp"].text(); });
    for (const Value& record : records) letters_.push_back(readLetter(record));
    sort();
    waits_ = false;
    changed();
}

// The list that comes then shows how things stand, also when it was refused.
void Letters::onLetterReward(const Value& answer) {
    // Nobody waits for it any more.
    if (claimed_.empty()) return ask();
    // The answer is taken to be for the oldest claim. The claim is moved out before its place is
    // removed, so its values are still there below.
    const auto [id, item, num] = std::move(claimed_.front());
    claimed_.pop_front();
    // A refused claim leaves the queue too, but is not marked as paid.
    if (doneOrTold(answer["ret"])) {
        paid_.insert(id);
        RewardAnimate::getInstance().showReward(item, num);
    }
    // After three claims, the first two answers end here and the third asks for the list.
    if (!claimed_.empty()) return;
    ask();
    coverUntilAnswered();
}

// Whoever is reading another one goes on.
void Letters::onEmailUpdate(const Value&) {
    ask();
}
