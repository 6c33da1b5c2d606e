/*
 * Keeps the list of who came and went, as the server tells it. refresh() asks, at most once in ten
 * seconds, and the answer replaces the whole list before changed is raised.
 */
#include "app/progress/staff_history.h"

#include <algorithm>
#include <string_view>

#include "app/app.h"
#include "app/server_link.h"
#include "data/staff.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// The words are matched letter by letter as the server writes them, so their spelling must stay.
// An unknown one gives 0.
int textOf(std::string_view event) {
    constexpr struct {
        std::string_view event;
        int text;
    } events[] = {{"recuilt", 601016}, {"fire", 601017}, {"exit", 601018}, {"dead", 601019}};
    const auto* const found = std::ranges::find(events, event, [](const auto& row) { return row.event; });
    return found == std::end(events) ? 0 : found->text;
}

}  // namespace

StaffHistory::StaffHistory()
    : listening_(ServerMessages::getInstance().listen(
          *this, {{"get_member_count_resp", &StaffHistory::onMemberCount}})) {}

void StaffHistory::refresh() {
    constexpr int fresh = 10;
    if (app().server_time < asked_at_ + fresh) return;
    // Counts from the asking, not from the answer: asked at 100, it asks again from 110 on.
    asked_at_ = app().server_time;
    ServerLink::getInstance().send("get_member_count");
}

void StaffHistory::onMemberCount(const Value& answer) {
    entries_.clear();
    for (const auto& [place, text] : unserialize(answer["rs"])) {
        // Each entry is itself serialized text inside the serialized list, hence the second
        // unserialize.
        const Value entry = unserialize(text);
        const auto* const who = EmployeeRow::get(entry["id"].whole());
        if (!who) continue;
        const int star = entry["star"].exists() ? entry["star"].whole() : who->star;
        entries_.push_back({who, textOf(entry["name"].bytes()), star, entry["time"].integer()});
    }
    // Entries of the same second keep the server's order.
    std::ranges::stable_sort(entries_, {}, &Entry::time);
    changed();
}
